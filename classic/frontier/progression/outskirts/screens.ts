/*
 * Draws the two dialogs for the districts around the city and turns taps in them into selections,
 * orders or navigation. `home` lists the districts by road; `page` shows the selected one, with a
 * rescue form at level 0 and a restoration form from level 1. The chosen district and army live in
 * `phone.chosen.outskirts`, which taps write and the next drawing reads. Prices come from
 * `rules.ts` as a preview: no stock or level changes here, the taps only send orders.
 */
import './panel.css';
import { fastButtons } from '../../phone/development/fast-buttons.ts';
import { armyName, firstFreeArmy } from '../../phone/kit/armies.ts';
import { icon } from '../../phone/kit/icons.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { closeDialog, locateSite, track } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { howTo, picture, plaque } from '../../phone/kit/pieces.ts';
import { canPay } from '../../phone/kit/stocks.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import * as sorties from '../sorties/screens.ts';
import { select } from './panel.ts';
import { access, needed, repair } from './rules.ts';
import { type District, EFFECTS, MAX_LEVEL, OPENING_LEVEL, ROAD_LENGTH, SITES, SPLENDID } from './tables.ts';

/** Seconds of the season that a rescue needs. */
const RESCUE_SECONDS = 31;

/** Golden beacons on a road. */
const BEACONS = 3;

/**
 * One name per road, in the order of `SITES`: the position here times `ROAD_LENGTH` gives the
 * road's first district.
 */
const ROADS: readonly (readonly [fr: string, en: string])[] = [
  ['Route de l’eau', 'Water road'],
  ['Route des cimes', 'Summit road'],
  ['Route du ciel', 'Sky road'],
  ['Route de la victoire', 'Victory road'],
];

/**
 * Level 0 takes the lost sheet, levels 1 to 3 the ordinary one, and 4 and 5 the elite one. The
 * district index picks the picture within the sheet.
 */
function look(site: number, level: number): string {
  const sheet = level === 0 ? 'outskirts-lost' : level < SPLENDID ? 'outskirts' : 'outskirts-elite';
  return picture(sheet, site);
}

const outskirts = (phone: Phone) => phone.m.outskirts;
const levelOf = (phone: Phone, site: number): number => outskirts(phone).levels[site]!;
const levelText = (level: number): string => `${t('Niv. ', 'Lv. ')}${level}`;

/**
 * Covers this district alone, while `bonus` in the rules sums all districts of an effect. The
 * water tower gives 3 per level, so level 2 reads +6.
 */
function bonusText(site: number, level: number): string {
  const { effect, amount } = SITES[site]!;
  return `${t(...EFFECTS[effect])} +${amount * level}`;
}

/** Some bonuses are too long to stand beside a name on a phone. */
const bonusRow = (name: string, text: string): string => row(`${name}<br>${text}`);

/** What keeps a district out of reach; empty for an open road. */
function obstacle(phone: Phone, site: number): string {
  // Must agree with `access`, which decides the same question without giving a reason. The first
  // district of a road has remainder 0 and skips this test; district 4 (4 % 3 = 1) waits for
  // district 3 to reach level 2. This reason is shown before a missing headquarters level.
  if (site % ROAD_LENGTH && levelOf(phone, site - 1) < OPENING_LEVEL) {
    return `${label(SITES[site - 1])} · ${levelText(OPENING_LEVEL)}`;
  }
  const { hq } = SITES[site]!;
  return phone.m.buildings.hq < hq ? `${t('QG ', 'HQ ')}${hq}` : '';
}

/**
 * Shows the running job whichever district is selected, and its tap leads to the district under
 * work.
 */
function restoration(phone: Phone): string {
  const { job } = outskirts(phone);
  return job ? go('ouSelect', `${label(SITES[job.site])} · ${clock(job.end - phone.v.time)}`, job.site) : '';
}

// The roads.

function districtButton(phone: Phone, _: District, site: number): string {
  const level = levelOf(phone, site);
  // A freed district shows its level; an occupied one shows its obstacle, or the call to rescue
  // when nothing stands in the way.
  const state = level ? levelText(level) : obstacle(phone, site) || t('À libérer', 'Rescue');
  const ready = !level && access(phone.m, site);
  const text = `${look(site, level)}<b>${label(SITES[site])}</b><small>${state}</small>`;
  return button('ouSelect', text, { id: site, look: ready ? 'ready' : '' });
}

function home(phone: Phone): string {
  // Level 0 is falsy, so this counts districts at level 1 or more.
  const freed = outskirts(phone).levels.filter(Boolean).length;
  const districts = SITES.map((_, site) => districtButton(phone, _, site));
  const road = (name: (typeof ROADS)[number], i: number) => {
    // Road 1 takes districts 3 to 5.
    const part = districts.slice(i * ROAD_LENGTH, (i + 1) * ROAD_LENGTH);
    return panel(`<h3>${t(...name)}</h3><div class="ou-road">${part.join('')}</div>`);
  };
  return `
    ${plaque(
      picture('outskirts', 3),
      title(t('La ceinture de la ville', 'Around the city'), `${freed} / ${SITES.length}`) +
        meter(freed / SITES.length),
    )}
    ${restoration(phone)}
    ${ROADS.map(road).join('')}
    ${howTo(
      t(
        `Sauve les équipes derrière les portes dorées et bats le gardien. Rénove chaque quartier au niveau ${OPENING_LEVEL} pour ouvrir la route suivante. Les quatre routes sont indépendantes.`,
        `Rescue the crews at the gold markers and beat the guardian. Restore each district to level ${OPENING_LEVEL} to open the next stretch. The four roads are independent.`,
      ),
    )}
  `;
}

// An occupied district.

function departure(phone: Phone): string {
  const { selected } = phone.chosen.outskirts;
  // Too little of the season is left for a rescue to finish, so the button is disabled whatever
  // the army's state.
  const late = phone.v.left < RESCUE_SECONDS;
  const reason = sorties.reason(phone, phone.chosen.outskirts.army);
  const choice = ({ army: index }: { army: number }) =>
    button('ouArmy', `<b>${armyName(phone, index)}</b><small>${sorties.formation(phone, index)}</small>`, {
      id: index,
      pressed: index === phone.chosen.outskirts.army,
    });
  // The end of the season outranks the army's own reason, since changing the army would not help.
  const text = () => {
    if (late) return t('Attends la prochaine saison', 'Wait for next season');
    return reason || t('Libérer le quartier', 'Free district');
  };
  return `
    <div class="vr-three">${phone.m.armies.map(choice).join('')}</div>
    ${sorties.box(phone, phone.chosen.outskirts.army)}
    ${control(phone, 'ouFree', text(), { id: selected, disabled: late || reason !== '' })}
  `;
}

function rescue(phone: Phone): string {
  const { selected } = phone.chosen.outskirts;
  // A negative army means none is chosen yet. The default is stored while drawing, before
  // `departure` reads it for the pressed button, the formation box and the order; an army picked
  // by tap is kept on later drawings.
  if (phone.chosen.outskirts.army < 0) phone.chosen.outskirts.army = firstFreeArmy(phone);
  const reason = obstacle(phone, selected);
  // Any expedition of this player counts, whichever district or stage it is for.
  const battle = phone.v.battles.find((entry) => entry.id === phone.m.id && entry.expedition);
  // An obstacle comes before a running battle, and the departure form appears only when there is
  // neither.
  const action = () => {
    if (reason) return `<p class="vr-note"><b>${t('Requis · ', 'Requires · ')}${reason}</b></p>`;
    if (battle)
      return button('ouWatch', t('Combat en cours', 'Battle in progress'), { id: battle.army, look: 'vr-go vr-wide' });
    return departure(phone);
  };
  return panel(`
    <h3>${t('Mission de sauvetage', 'Rescue mission')}</h3>
    <p>${t(
      'Passe par les portes marquées d’une balise dorée et vaincs le gardien. Tes troupes reviennent sans pertes.',
      'Take the gates marked with a gold beacon and defeat the guardian. All troops return safely.',
    )}</p>
    ${row(t('Équipes à sauver', 'Crews required'), `<b>${needed(selected)} / ${BEACONS}</b>`)}
    ${bonusRow(t('Bonus permanent', 'Permanent bonus'), `<b>${bonusText(selected, 1)}</b>`)}
    ${inWorld(phone, `district.${SITES[selected]!.effect}`)}
    ${action()}
  `);
}

// A freed district.

function underway(phone: Phone): string {
  const { selected } = phone.chosen.outskirts;
  // `restore` calls this only while a job exists, hence the assertion. The job may belong to
  // another district than the selected one; the speed-up buttons then stay hidden.
  const job = outskirts(phone).job!;
  // Elapsed share of the job: start 100, end 250 and time 160 give 60 / 150 = 0.4.
  const done = (phone.v.time - job.start) / (job.end - job.start);
  return `
    ${restoration(phone)}
    <div class="time">${meter(done)}</div>
    ${job.site === selected ? fastButtons(phone, 'district') : ''}
  `;
}

function offer(phone: Phone, cost: NonNullable<ReturnType<typeof repair>>): string {
  const { selected } = phone.chosen.outskirts;
  // Restoring from level 1 or 2 costs no cores, so that row is dropped.
  const stocks = (['food', 'metal', 'cores'] as const).filter((key) => cost[key] > 0);
  const line = (key: (typeof stocks)[number]) => {
    // Rounded up because stocks can be fractional: 53.2 food against a price of 54 shows a lack of
    // 1.
    const lack = Math.ceil(cost[key] - phone.m[key]);
    const state = lack > 0 ? `<b class="vr-low">−${n(lack)}</b>` : '<i class="vr-check">✓</i>';
    return row(`<span class="vr-num ${key}">${icon(key)}${n(phone.m[key])} / ${n(cost[key])}</span>`, state);
  };
  // The required headquarters level grows with the district: at tier 1, leaving level 1 takes 1 +
  // 2 × 1 − 1 = 2, and leaving level 2 takes 4.
  const short = phone.m.buildings.hq < cost.hq;
  const text = short ? `${t('QG requis · ', 'HQ required · ')}${cost.hq}` : t('Rénover', 'Restore');
  return `
    ${row(t('Durée', 'Duration'), `<b>${clock(cost.seconds)}</b>`)}
    ${stocks.map(line).join('')}
    ${control(phone, 'ouRepair', text, { id: selected, disabled: !canPay(phone, cost) })}
  `;
}

function restore(phone: Phone, level: number): string {
  const { selected } = phone.chosen.outskirts;
  // Null at the highest level. The assertion in `next` holds because `next` runs only below
  // `MAX_LEVEL`, and `page` comes here only from level 1 up.
  const cost = repair(phone.m, selected);
  // A function, so that neither the price nor the bonus of a level beyond the last is worked out.
  // A job on any district replaces the offer, as one crew serves them all.
  const next = () => `
    ${bonusRow(t('Après travaux', 'After restoration'), `<b class="vr-good">${bonusText(selected, level + 1)}</b>`)}
    ${outskirts(phone).job ? underway(phone) : offer(phone, cost!)}
    ${tiny(
      t(
        `Une équipe municipale rénove un quartier à la fois, même hors ligne. Le bâtiment change d’apparence au niveau ${SPLENDID}.`,
        `One city crew restores one district at a time, even offline. Its appearance changes at level ${SPLENDID}.`,
      ),
    )}
  `;
  return panel(`
    ${bonusRow(t('Bonus actuel', 'Current bonus'), `<b>${bonusText(selected, level)}</b>`)}
    ${inWorld(phone, `district.${SITES[selected]!.effect}`)}
    ${level < MAX_LEVEL ? next() : `<b class="vr-good">${t('Quartier entièrement restauré', 'Fully restored')}</b>`}
  `);
}

function page(phone: Phone): string {
  const { selected } = phone.chosen.outskirts;
  const level = levelOf(phone, selected);
  const state = level ? `${t('Niveau ', 'Level ')}${level}` : t('Occupé', 'Occupied');
  return `
    ${plaque(look(selected, level), `<b>${label(SITES[selected])} · ${state}</b>`)}
    ${level ? restore(phone, level) : rescue(phone)}
    ${go('ouLocate', t('Situer dans ma ville', 'Find in my city'))}
    ${go('ouHome', t('Toutes les routes', 'All roads'))}
  `;
}

/** Closes the dialog and goes along with an army. */
function follow(phone: Phone, index: number): void {
  closeDialog(phone);
  track(phone, index);
}

export const dialogs: Screens['dialogs'] = {
  ouHome: home,
  ouSite: page,
};

/**
 * Keys match the names given to the buttons above. District and army ids are converted with
 * `Number` before use as indexes.
 */
export const taps: Screens['taps'] = {
  ouSelect: (phone, id) => select(phone, Number(id)),
  ouArmy(phone, id) {
    phone.chosen.outskirts.army = Number(id);
  },
  ouLocate: (phone) => locateSite(phone, SITES[phone.chosen.outskirts.selected]!),
  ouRepair: (phone, id) => phone.send({ type: 'restoreSite', site: Number(id) }),
  // The army is read from the stored choice, as the button carries only the district. The view
  // then follows that army without looking at a result of the order.
  ouFree(phone, id) {
    phone.send({ type: 'freeSite', site: Number(id), army: phone.chosen.outskirts.army });
    follow(phone, phone.chosen.outskirts.army);
  },
  ouWatch: (phone, id) => follow(phone, Number(id)),
};
