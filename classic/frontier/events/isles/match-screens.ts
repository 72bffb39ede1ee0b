/** A match being played: the map, the two groups, and what they may be told. */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { button, meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { clock, esc, n, t } from '../../phone/kit/text.ts';
import { captain, entryCode, seats, sideTag } from './lobby-screens.ts';
import { name } from './panel.ts';
import type { StormAbility, StormEvent } from './records.ts';
import { isDocked, lightning, route, value } from './rules.ts';
import {
  APART,
  BEACONS,
  CLAIM,
  DOCKS,
  EFFECTS,
  ELIGIBLE,
  HEALING,
  HOME,
  names,
  PATIENCE,
  POINTS,
  SITES,
  SPIRE,
  STORM_STAY,
  teams,
  WORTH,
} from './tables.ts';
import type { StormPrivate, StormPublic } from './view.ts';

type Seat = NonNullable<StormPrivate['me']>;
type Group = StormPublic['units'][number];

/** Events that the log shows. */
const NEWEST = 6;

export const siteName = (site: number): string => t(names[site]!.fr, names[site]!.en);
/**
 * Ports are tested first because the letters cover sites 1 to 5 only: site 1 gives A and site 5
 * gives E.
 */
const code = (site: number): string => (site === HOME[0] ? '●' : site === HOME[1] ? '◆' : 'ABCDE'[site - 1]!);
/**
 * The route includes its starting site, so the text begins with the letter of `from`.
 */
const way = (from: number, to: number): string => route(from, to).map(code).join(' → ');
/**
 * Rounds up, so a wait of 2.1 reads "3 s" and zero appears only when the time is over. A moment
 * already past gives 0, not a negative number.
 */
const seconds = (time: number): string => `${Math.max(0, Math.ceil(time))} s`;

/**
 * Asks for three fields of a round, so a smaller object that has them will do.
 */
export function scores(
  { scores: [azure, coral], phase, end }: Pick<StormPublic, 'scores' | 'phase' | 'end'>,
  now: number,
): string {
  const middle = phase === 'result' ? t('Fin', 'Final') : clock(end - now);
  // The bar's share belongs to side 0: 30 against 10 gives 75%. At 0 to 0 the division would yield
  // NaN, so the bar starts at 50%.
  return `<header class="si-score">
    <div>${sideTag(0)}<b>${n(azure)}</b></div><time>${middle}</time><div><b>${n(coral)}</b>${sideTag(1)}</div>
    <i style="--share:${azure + coral ? (100 * azure) / (azure + coral) : 50}%"></i>
  </header>`;
}

function map({ chosen }: Phone): string {
  // Empty buttons laid over the canvas. The renderer places its islands by the same `POINTS`, as
  // percentages of the field, so both must keep using that table. A button's id is its position
  // there, which is the site number.
  const sites = POINTS.map(([x, y], site) =>
    button('siSite', '', {
      id: site,
      spoken: siteName(site),
      pressed: site === chosen.isles.selected,
      attributes: `style="left:${x}%;top:${y}%"`,
    }),
  );
  return `<div class="ev-field si-map">
    <canvas data-art="storm" role="img" aria-label="${name()}"></canvas>
    <div class="si-sites">${sites.join('')}</div>
  </div>`;
}

/**
 * The countdown is what remains of the current stay: 10 s into it, `STORM_STAY` minus 10 is left,
 * and at an exact multiple the full stay is shown again. The arrow is left out when the next stay
 * strikes the same island.
 */
function weather(r: StormPublic): string {
  const here = lightning(r);
  const next = lightning(r, r.t + STORM_STAY);
  const left = clock(STORM_STAY - (r.t % STORM_STAY));
  return `<p class="si-storm">ϟ ${siteName(here)} · +${WORTH.storm}/s · ${left}${next === here ? '' : ` → ${code(next)}`}</p>`;
}

const GROUPS: (readonly [fr: string, en: string])[] = [
  ['I · Éclaireurs', 'I · Scouts'],
  ['II · Garde', 'II · Guard'],
];

/** Where a group is, and where it is bound for. */
function position(u: Group, goal: number, t0: number): string {
  // `goal` is passed in apart from the group because it comes from the player's private data.
  const bound = ` · ${t('Cap ', 'Bound for ')}${code(goal)}`;
  // Tested before sailing, so a sunk group shows its return whatever `to` holds.
  if (u.hp <= 0) return `${t('Retour ', 'Return ')}${seconds(u.back - t0)}${bound}`;
  // Compared with null because 0 is a valid site number. The remaining way is counted from `to`,
  // the next landfall, and the seconds are those of the present crossing, not of the whole voyage.
  if (u.to !== null) return `${code(u.at)} → ${way(u.to, goal)} · ${seconds(u.end - t0)}`;
  // Hit points can be fractions. Rounding up keeps a group with 0.3 left from reading as 0 while
  // it is still afloat.
  return `${code(u.at)} · ${n(Math.ceil(u.hp))} ${t('PV', 'HP')}${goal === u.at ? '' : bound}`;
}

/**
 * The order here is the order of the buttons; the number picks the crest in the 'crests' picture.
 */
const CASTS: [skill: StormAbility, crest: number, name: readonly [fr: string, en: string]][] = [
  ['ward', 1, ['Bouclier', 'Shield']],
  ['restore', 2, ['Soins', 'Heal']],
  ['rally', 5, ['Élan', 'Surge']],
];

function casts(phone: Phone, r: StormPublic, me: Seat, u: Group): string {
  // `at` keeps the island last left while a group sails, so the number alone doesn't prove that it
  // is there. Ports are excluded because they aren't in `SITES`.
  const ready = SITES.includes(u.at) && isDocked(u, u.at);
  // Includes the group itself and the groups of other captains on its side.
  const friends = r.units.filter((v) => v.side === u.side && isDocked(v, u.at));
  const { branch } = me.kit;
  // Figures follow the captain's branch: guard improves the heal, assault lengthens the surge, and
  // other branches get the common values.
  const effects: Record<StormAbility, string> = {
    ward: `−${EFFECTS.ward} %`,
    restore: `+${EFFECTS.restore[branch === 'guard' ? 'guard' : 'others']} ${t('PV', 'HP')}`,
    rally: `+${EFFECTS.rally} % · ${EFFECTS.lasts[branch === 'assault' ? 'assault' : 'others']} s`,
  };
  // The wait comes first, since it applies wherever the group lies. `cool` belongs to the seat, so
  // both groups share it.
  const state = () => {
    if (me.cool > r.t) return `${t('Aptitude dans ', 'Ability in ')}${seconds(me.cool - r.t)}`;
    return ready
      ? `${t('Soutiens tes alliés sur ', 'Support allies at ')}${siteName(u.at)}`
      : t('Aptitudes sur une île occupée par ton groupe', 'Abilities require your group on a scoring island');
  };
  // Healing is also barred when all friends here have full strength. With 100 and 72 it stays
  // open, so an unhurt group can still heal a damaged ally beside it.
  const list = CASTS.map(([skill, crest, text]) =>
    control(phone, 'siCast', `${picture('crests', crest)}<span>${t(...text)}</span><small>${effects[skill]}</small>`, {
      id: skill,
      look: 'ev-plate ev-power',
      disabled: !ready || me.cool > r.t || (skill === 'restore' && friends.every(({ hp }) => hp >= 100)),
    }),
  );
  return `<p class="si-hint">${state()}</p><div class="vr-three">${list.join('')}</div>`;
}

function destination(phone: Phone, me: Seat, u: Group): string {
  const { selected, k } = phone.chosen.isles;
  // Goals are indexed by group number, in step with `k`.
  const goal = me.goals[k]!;
  // The port of the other side: side 0 gets `HOME[1]`, side 1 gets `HOME[0]`. No order can be
  // given to it.
  const refuge = selected === HOME[1 - u.side];
  const text = () => {
    if (refuge) return t('Port adverse protégé', 'Enemy port protected');
    if (selected === goal) return `${t('Destination actuelle · ', 'Current destination · ')}${siteName(selected)}`;
    // A group under way finishes its crossing first, so the previewed route starts at `to`; a
    // docked one starts where it lies.
    return `${t('Envoyer vers ', 'Send to ')}${siteName(selected)}<small>${way(u.to ?? u.at, selected)}</small>`;
  };
  // The hint appears only if an order can be given now and would have to wait for landfall.
  const later = u.to !== null && selected !== goal && !refuge;
  return `
    ${control(phone, 'siGo', text(), { id: selected, disabled: refuge || selected === goal })}
    ${later ? `<p class="si-hint">${t('Le nouvel ordre prend effet à la prochaine île.', 'New orders take effect at the next island.')}</p>` : ''}
  `;
}

function signals(phone: Phone, r: StormPublic, me: Seat): string {
  const { selected } = phone.chosen.isles;
  const { signal } = me;
  const wait = me.ping > r.t;
  // A signal has to be checked against the clock: one that ends at 118 shows 6 s at 112 and
  // vanishes at 118. Its button uses the same action as the map, so pressing it selects the marked
  // island.
  const shown =
    signal && signal.end > r.t
      ? button(
          'siSite',
          `⚑ ${esc(r.seats[signal.seat]?.name)} · ${siteName(signal.tile)} · ${seconds(signal.end - r.t)}`,
          { id: signal.tile, look: 'vr-wide ev-plate si-plain' },
        )
      : '';
  const mark = `⚑ ${t('Signaler ', 'Mark ')}${code(selected)}${wait ? ` · ${seconds(me.ping - r.t)}` : ''}`;
  // Ports can't be marked, and neither can anything while the seat's wait runs. The id of `siAuto`
  // is the state asked for, not the present one: 1 hands over to the AI, 0 takes control back.
  return `${shown}<div class="vr-two">
    ${control(phone, 'siPing', mark, { id: selected, look: 'ev-plate si-plain', disabled: wait || !SITES.includes(selected) })}
    ${control(phone, 'siAuto', me.auto ? t('Reprendre la main', 'Take control') : t('Confier à l’IA', 'Enable AI'), {
      id: me.auto ? 0 : 1,
      look: 'ev-plate si-plain',
      pressed: me.auto,
    })}
  </div>`;
}

function orders(phone: Phone, r: StormPublic, me: Seat): string {
  const { k } = phone.chosen.isles;
  const own = r.units.filter((u) => u.seat === me.index);
  const groups = own.map((u) =>
    button(
      'siUnit',
      `<b>${t(...GROUPS[u.k]!)}</b><span>${position(u, me.goals[u.k]!, r.t)}</span>${meter(u.hp / 100)}`,
      { id: u.k, look: 'ev-plate si-group', pressed: u.k === k },
    ),
  );
  // Works because units come two for each seat, scouts before guard, so after filtering the
  // position equals `k`. Without such a group the destination and abilities are left out, while
  // signals remain.
  const u = own[k];
  return `
    <div class="vr-two">${groups.join('')}</div>
    ${u ? destination(phone, me, u) + casts(phone, r, me, u) : ''}
    ${signals(phone, r, me)}
  `;
}

// Beside the orders.

const holder = (owner: number): string => (owner === -1 ? t('Neutre', 'Neutral') : sideTag(owner as 0 | 1));

function law(site: number): string {
  if (HOME.includes(site))
    return t(
      `Port inviolable. Les détachements y récupèrent ${HEALING.port} PV par seconde.`,
      `Safe harbor. Groups recover ${HEALING.port} HP per second here.`,
    );
  // This number is written as a word by a separate helper for each language, so it follows `WORTH`
  // without further edits.
  if (site === SPIRE)
    return t(
      `La flèche vaut ${spelled(WORTH.spire)} points par seconde.`,
      `The spire earns ${inEnglish(WORTH.spire)} points per second.`,
    );
  // The second saved is part of the text itself; a change to the crossing rule has to be repeated
  // here.
  if (BEACONS.includes(site))
    return t(
      'Chaque phare actif raccourcit tes traversées d’une seconde.',
      'Each active beacon shortens crossings by one second.',
    );
  return DOCKS.includes(site)
    ? t(
        `Chaque chantier actif rend ${HEALING.dock} PV par seconde aux groupes immobiles hors combat.`,
        `Each active dock restores ${HEALING.dock} HP per second to idle groups outside combat.`,
      )
    : '';
}

function island(phone: Phone, r: StormPublic): string {
  const { selected } = phone.chosen.isles;
  const site = r.sites[selected]!;
  // The sign of the charge names the leading side, positive for side 0: a charge of -4 shows
  // Coral's tag and the number 4. At zero nobody leads and no tag appears.
  const leader = site.charge ? `${sideTag(site.charge > 0 ? 0 : 1)} ` : '';
  // Takes in both sides, but leaves out groups that are still sailing here.
  const here = r.units.filter((u) => isDocked(u, selected));
  const crews = here.map((u) => {
    const who = `${sideTag(u.side)} · ${esc(r.seats[u.seat]?.name)} ${u.k ? 'II' : 'I'}`;
    return row(who, `${n(Math.ceil(u.hp))} ${t('PV', 'HP')}`);
  });
  // A contested island shows that in place of its holder. Ports don't score, so they get no row
  // for control.
  return panel(`
    ${row(`<b>${code(selected)} · ${siteName(selected)}</b>`, site.contested ? `<b class="vr-gold">${t('Disputé', 'Contested')}</b>` : holder(site.owner))}
    ${SITES.includes(selected) ? row(t('Contrôle', 'Control'), `${leader}${Math.abs(site.charge)} / ${CLAIM} · +${value(r, selected)}/s`) : ''}
    ${crews.join('')}
    ${tiny(law(selected))}
  `);
}

const participation = (phone: Phone, me: Seat): string =>
  panel(`
    ${tiny(t('Ta participation', 'Your participation'))}
    ${row(t(`Ordres espacés de ${APART} s`, `Orders ${APART} s apart`), `<b>${me.orders} / ${ELIGIBLE.orders}</b>`)}
    ${row(t('Présence cumulée sur les îles', 'Combined time on islands'), `<b>${me.held} / ${ELIGIBLE.held} s</b>`)}
    ${captain(phone, me.kit, me.kit.captain ?? 0, false)}
    ${tiny(
      t(
        `Un ordre manuel reprend tes deux groupes. Après ${PATIENCE} s de déconnexion, l’IA joue pour toi et te rend la main à ton retour.`,
        `A manual order takes back both groups. After ${PATIENCE} s of disconnection, the AI plays for you and hands back when you return.`,
      ),
    )}
  `);

/**
 * Typed as a full record, so a new event type won't compile until it has a name in both languages.
 */
const EVENTS: Record<StormEvent['type'], readonly [fr: string, en: string]> = {
  storm: ['Orage', 'Storm'],
  capture: ['Prise', 'Captured'],
  lost: ['Perte', 'Lost'],
  ward: ['Bouclier', 'Shield'],
  restore: ['Soins', 'Healing'],
  rally: ['Élan', 'Surge'],
};

function log(r: StormPublic): string {
  // Events are kept newest first, so cutting from the front gives the latest ones.
  const lines = r.events.slice(0, NEWEST).map(({ type, side, tile, t: at }) => {
    const who = side === -1 ? 'ϟ' : sideTag(side);
    return row(`${who} · ${t(...EVENTS[type])} · ${siteName(tile)}`, clock(at));
  });
  // The pace is read from `rookie`: -1 means that no side plays as a learner and shows the
  // strategic name, and either side shows the beginner's.
  return panel(`
    ${row(tiny(t('Journal de bataille', 'Battle log')), `<small>${entryCode(r.rookie === -1 ? 'normal' : 'calm')}</small>`)}
    ${lines.join('')}
    <div class="vr-rows">${seats(r)}</div>
  `);
}

/**
 * Expects a storm in the world data. A viewer without a seat gets the map, island and log, but
 * neither orders nor participation. The score's clock runs on `v.time`, whereas the waits for
 * groups and abilities count from the round's resolved second `r.t`.
 */
export function match(phone: Phone): string {
  const { v, m } = phone;
  const r = v.storm!;
  const { me } = m.storm;
  return `<div class="vr-fight live ev-live si-live">
      ${scores(r, v.time)}
      ${map(phone)}
      <div class="si-orders">
        ${weather(r)}
        ${me ? orders(phone, r, me) : `<p class="si-hint">${t('Spectateur', 'Spectator')}</p>`}
      </div>
    </div>
    ${island(phone, r)}
    ${me ? participation(phone, me) : ''}
    ${log(r)}`;
}

/**
 * Takes -1, 0 or 1. The cast to 0 just satisfies the type checker; the lookup still uses the real
 * number.
 */
export const winnerName = (winner: number): string =>
  winner === -1
    ? t('Égalité', 'Draw')
    : `${t('Victoire · ', 'Victory · ')}${t(teams[winner as 0].fr, teams[winner as 0].en)}`;
