/*
 * Draws the tower pages: the list of ten houses, one tower with its floors and rivals, and the
 * rest between two fights. Pages are built as markup from phone.m, which holds the game state, and
 * phone.chosen.spire, which holds the selection. Taps change the selection or send an order, and
 * the engine decides what comes of it. Rivals, boons and expected rewards come from the same rule
 * functions that the engine uses. A climb under way replaces the floor page and locks the houses,
 * so no second one can be begun.
 */
import './panel.css';
import { HEROES } from '../../ground/vocabulary.ts';
import { art, heroName, unspoken } from '../../phone/kit/heroes.ts';
import { icon } from '../../phone/kit/icons.ts';
import { button, go, meter, panel, shortcuts, title } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { armed, control, sendConfirmed, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { label, n, t } from '../../phone/kit/text.ts';
import { BONDS } from '../../progression/paragons/tables.ts';
import { armies, faces, meeting, power } from '../league/lineup-screens.ts';
import { watchClimb } from '../league/panel.ts';
import type { ArenaMatch, Bout } from '../league/records.ts';
import { picturesAt, picturesOf, sideOf } from '../league/renderer.ts';
import * as heirloom from './heirloom-screens.ts';
import { progress } from './panel.ts';
import { choices, reward, rivals, type TowerRun } from './rules.ts';
import { type BoonId, boons, DAILY_BONUSES, DAILY_DUST, effects, FLOORS, RECOVERY, ROUNDS } from './tables.ts';

const { sparks } = heirloom;

const houseName = (house: number): string => label(BONDS[house]);
const floorName = (floor: number): string => `${t('Étage ', 'Floor ')}${floor}`;
const fightName = (fight: number): string => `${t('Combat ', 'Fight ')}${fight}`;

// The climb under way.

const BOON_ICONS: Record<BoonId, string> = {
  camp: 'heal',
  return: 'heal',
  charge: 'bolt',
  aegis: 'armor',
  speed: 'flag',
  power: 'gear',
};

/**
 * The boon's id becomes the button's id, which spNext sends on as the choice.
 */
function boon(phone: Phone, id: BoonId): string {
  const [fr, en, textFr, textEn] = boons[id];
  const content = `${icon(BOON_ICONS[id])}<span class="vr-flex"><b>${t(fr, en)}</b><small>${t(textFr, textEn)}</small></span>`;
  return button('spNext', content, { id, look: 'sp-boon', disabled: unavailable(phone) });
}

/**
 * The page between two fights: who stands, who has fallen, the boons on offer and the way out.
 */
function rest(phone: Phone, run: TowerRun, name: string): string {
  // A missing or zero health marks the fighter as down and gives an empty meter.
  const health = ({ id, dressed, current = 0, hp }: TowerRun['team'][number]) =>
    `<div class="sp-health${current ? '' : ' down'}">${unspoken(art(id, '', dressed))}<div><b>${heroName(id)}</b> <small>${n(current)} / ${n(hp)}</small>${meter(current / hp)}</div></div>`;
  // Armed under the key of this climb, the same key that spEnd confirms with. The label then asks
  // for confirmation.
  const leaving = armed(phone, run.key);
  const leave = leaving
    ? t('Confirmer la fin de cette ascension ?', 'End this climb?')
    : t('Quitter cet étage', 'Leave this floor');
  // The round counts fights won, so after the first win the page announces fight 2 of 3. Fallen
  // heroes are left out of the scene but keep their line in the health list.
  return `
    <section class="lg-meeting sp-camp">
      <div class="lg-field">${picture('tower-fields', run.house)}<span class="lg-tag">${t('Repos avant le combat ', 'Rest before fight ')}${run.round + 1} / ${ROUNDS}</span>
        ${standing(run.team.filter(({ current }) => current).map(({ id }) => id))}</div>
      <div class="lg-caption"><b>${name}</b><span>${t(
        `Les survivants ont récupéré ${100 * RECOVERY} % de leur vie maximale. Choisis une faveur pour continuer.`,
        `Survivors recovered ${100 * RECOVERY}% of their maximum health. Choose a boon to go on.`,
      )}</span></div>
    </section>
    <div class="sp-boons">${choices(run)
      .map((id) => boon(phone, id))
      .join('')}</div>
    ${panel(run.team.map(health).join(''))}
    ${control(phone, 'spEnd', leave, { look: leaving ? 'vr-wide vr-danger' : 'vr-wide' })}
  `;
}

/**
 * Empty without a climb, the rest page between fights, and otherwise a button that leads to the
 * live fight. Both the home page and the floor page show it.
 */
function active(phone: Phone): string {
  const { run } = phone.m.spire;
  if (!run) return '';
  const name = `${houseName(run.house)} · ${floorName(run.floor)}`;
  if (!run.live) return rest(phone, run, name);
  return button('lgSpire', `▶ ${name} · ${fightName(run.round + 1)}/${ROUNDS}`, {
    id: run.live.id,
    look: 'vr-go vr-wide',
  });
}

// The ten towers.

/** Heroes side by side on their floor. */
const standing = (ids: readonly string[]): string =>
  `<span class="sp-standing">${ids.map((id) => picture(...sideOf(id))).join('')}</span>`;

/**
 * One tower with its heroes and the floors cleared. It is locked during any climb, also one in
 * another house.
 */
function house(phone: Phone, i: number): string {
  const cleared = phone.m.spire.cleared[i]!;
  const content = `
    <span class="sp-field">${picture('tower-fields', i)}${standing(BONDS[i]!.heroes)}</span>
    <span class="sp-name"><b>${houseName(i)}</b>${meter(cleared / FLOORS)}<small>${cleared} / ${FLOORS}</small></span>`;
  return button('spHouse', content, { id: i, look: 'sp-house', disabled: !!phone.m.spire.run });
}

/**
 * A finished fight to watch again. The defaults cover a match without house or round, and the
 * prize appears just on the fight that cleared a floor.
 */
function past({ id, house: i = 0, floor, round = 0, winner, prize }: ArenaMatch): string {
  const won = winner === 0;
  const outcome = `<b class="${won ? 'vr-good' : 'vr-low'}">${won ? t('Victoire', 'Win') : t('Échec', 'Loss')}</b>`;
  const text = `<span class="vr-flex">▶ ${houseName(i)} · ${floor} / ${round + 1} · ${outcome}</span>${prize ? `<small>${sparks(prize.dust)}</small>` : ''}`;
  return button('lgSpire', text, { id, look: 'vr-wide vr-open' });
}

function home(phone: Phone): string {
  const { m } = phone;
  const { archive, run } = m.spire;
  const bonuses = `${t('Bonus quotidiens restants', 'Daily bonuses left')} · ${m.spireDaily}/${DAILY_BONUSES} (+${DAILY_DUST} ✦)`;
  const intro = t(
    'Trois combats de suite avec une copie de ton escouade : les blessures restent, aucune troupe n’est perdue. Les éclats renforcent les héritages de tes héros.',
    'Three fights in a row with a copy of your squad: injuries carry over, no troops are lost. Sparks strengthen your heroes’ heirlooms.',
  );
  // The introduction gives way once a climb is under way.
  return `
    ${active(phone)}
    <section class="sp-purse"><div><b>${t('Tours des lignées', 'Lineage towers')} · ${progress(phone)}</b><small>${sparks(m.heirlooms.dust)}</small></div>${go('spItems', t('Héritages', 'Heirlooms'))}</section>
    <p class="vr-note">${bonuses}</p>
    ${run ? '' : `<p class="vr-tiny">${intro}</p>`}
    <div class="sp-houses">${BONDS.map((_, i) => house(phone, i)).join('')}</div>
    ${shortcuts(archive.map(past).join(''))}
  `;
}

// One tower.

type Climb = Pick<TowerRun, 'house' | 'floor' | 'round' | 'team'>;

/** A fight of a climb. */
const duel = ({ house, floor, round, team }: Climb): Bout => ({
  spire: true,
  house,
  floor,
  round,
  stage: 0,
  teams: [team, rivals(house, floor, round, { heroes: HEROES })],
});

/**
 * With three floors cleared this is 4; with all cleared it stays at the last floor.
 */
const topOf = ({ m, chosen }: Phone): number => Math.min(FLOORS, m.spire.cleared[chosen.spire.house]! + 1);

/** The climb that the player has chosen, before its first fight. */
function chosenClimb(phone: Phone): Climb {
  const { house, floor, army } = phone.chosen.spire;
  const top = topOf(phone);
  // Floor 0 stands for the highest open one, and a choice above it is lowered to it. A formation
  // without a team gives an empty squad, which disables the start.
  return { house, floor: Math.min(top, floor || top), round: 0, team: phone.m.arena.teams[army] ?? [] };
}

/**
 * Shows the chosen tower before a climb, with the floors, the formations and all three fights to
 * come. During a climb it shows that instead.
 */
function floorPage(phone: Phone): string {
  const { m, chosen } = phone;
  if (m.spire.run) return active(phone);
  const { army } = chosen.spire;
  const top = topOf(phone);
  const climb = chosenClimb(phone);
  const { house: i, floor, team } = climb;
  // The view serves as both clock and player here. This is a forecast: a day change or another
  // cleared floor before the last win alters the payment.
  const { dust } = reward({ clock: m.calendar }, m, { house: i, floor, team });
  // Rivals depend on house, floor and round alone, so all three fights can be shown before the
  // start.
  const fights = Array.from({ length: ROUNDS }, (_, round) => rivals(i, floor, round, { heroes: HEROES }));
  // Cleared floors carry a tick and stay open for a replay; those above the top are disabled.
  const level = (at: number) =>
    button('spChoose', `${at <= m.spire.cleared[i]! ? '✓ ' : ''}${at}`, {
      id: at,
      pressed: at === floor,
      disabled: at > top,
    });
  const caption = `<b>${houseName(i)} · ${floorName(floor)} / ${FLOORS}</b><span>${t('Prime prévue', 'Expected reward')} · <b>${sparks(dust)}</b></span>`;
  // An empty squad cannot start, in line with the rule that refuses a climb without fighters.
  return `
    ${meeting(duel(climb), caption)}
    ${panel(`
      <div class="sp-floors">${Array.from({ length: FLOORS }, (_, k) => level(k + 1)).join('')}</div>
      ${armies(phone, 'spArmy', army)}
    `)}
    <div class="vr-sticky">${control(phone, 'spStart', t('Commencer les trois combats', 'Begin three fights'), { id: floor, disabled: !team.length })}</div>
    ${panel(`
      <div class="sp-kin">${faces(BONDS[i]!.heroes.map((id) => ({ id })))}<p class="vr-tiny">${t(
        'Chaque héros de la lignée apporte un éclat supplémentaire.',
        'Each lineage hero adds one spark.',
      )}</p></div>
      ${title(t('Particularité adverse', 'Opponent trait'), label(effects[i]))}
      ${fights
        .map((foes, k) => `<div class="sp-fight"><b>${fightName(k + 1)}</b>${power(foes)}${faces(foes)}</div>`)
        .join('')}
    `)}
  `;
}

export const dialogs: Screens['dialogs'] = {
  spHome: home,
  spFloor: floorPage,
  spItems: heirloom.items,
  spItem: heirloom.item,
};

/** The fight that the climb under way leads to. */
const next = ({ m }: Phone): Bout | null => m.spire.run && (m.spire.run.live ?? duel(m.spire.run));

/**
 * Names the tower backgrounds for the home page.
 */
export const ahead: Screens['ahead'] = { spHome: picturesAt('tower-fields') };

/**
 * Gives the pictures of the fight that each page may lead to.
 */
export const fights: Screens['fights'] = {
  spHome(phone) {
    const fight = next(phone);
    return fight ? picturesOf(fight) : [];
  },
  // Without a climb, the first fight of the current selection is taken.
  spFloor: (phone) => picturesOf(next(phone) ?? duel(chosenClimb(phone))),
};

/**
 * The heirloom taps are merged in, since their pages belong to the same set of dialogs.
 */
export const taps: Screens['taps'] = {
  ...heirloom.taps,
  // An id that is no house number finds no entry and is ignored. Floor 0 selects the highest open
  // floor of the new house, and the formation starts from the player's current one.
  spHouse(phone, id) {
    const i = Number(id);
    if (!BONDS[i]) return;
    Object.assign(phone.chosen.spire, { house: i, floor: 0, army: phone.m.formation });
    openDialog(phone, 'spFloor');
  },
  // Stored as it comes; chosenClimb limits it to the open floors when it is read.
  spChoose(phone, id) {
    phone.chosen.spire.floor = Number(id);
  },
  spArmy(phone, id) {
    phone.chosen.spire.army = Number(id);
  },
  // The bout is built from the selection before the order goes out and is then passed to
  // watchClimb. The order takes the floor from the button, which floorPage has already limited.
  spStart(phone, id) {
    const { house: i, army } = phone.chosen.spire;
    const fight = duel(chosenClimb(phone));
    phone.send({ type: 'spireStart', house: i, floor: Number(id), army });
    watchClimb(phone, fight);
  },
  // Key and round name the rest at which the boon was chosen, and the engine refuses any other.
  // The bout is built beforehand, from the team without the new boon; its rivals do not depend on
  // the boon.
  spNext(phone, id) {
    const { run } = phone.m.spire;
    if (!run) return;
    const fight = duel(run);
    phone.send({ type: 'spireNext', id: run.key, round: run.round, boon: id });
    watchClimb(phone, fight);
  },
  // Ending needs two presses. Since the confirmation is tied to the climb's key, one armed for an
  // earlier climb does not count for this one.
  spEnd(phone) {
    const { run } = phone.m.spire;
    if (run) sendConfirmed(phone, run.key, { type: 'spireEnd', id: run.key });
  },
};
