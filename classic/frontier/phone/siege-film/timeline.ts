/** How a recorded siege went: both camps' life as a curve, what each army did, and the moments worth a jump. */
import type { CombatEvent, SiegeCombat, SiegePools, SiegeSide } from '../../battles/siege/rules.ts';
import { button } from '../kit/markup.ts';
import { decimal, esc, lang, n, t } from '../kit/text.ts';
import { fraction, SIDES } from './formation.ts';

/** The chart's box, and its lines for 100, 50 and 0 %. */
export const CHART_WIDTH = 300;
/**
 * Life runs from y = 8 when full to y = 88 when empty, with one half at 48. That leaves 8 units
 * above and below, so thick lines are not cut off at the edge.
 */
const CHART_HEIGHT = 96;
const FULL = 8;
const EMPTY = 88;

const COLORS = { attack: '#69e5ff', defense: '#ffac60' };

export const sideName = (side: SiegeSide): string =>
  side === 'attack' ? t('Attaque', 'Attack') : t('Défense', 'Defense');

/** What one army did. */
interface Contribution {
  side: SiegeSide;
  army: number;
  name: string;
  damage: number;
  /**
   * Healing and shields add up here, everything else with an amount counts as damage.
   */
  support: number;
  /** Its strongest action. */
  peak: CombatEvent;
}

interface Breakdown {
  groups: Contribution[];
  /** The last time the other camp took the lead. */
  lead: CombatEvent | null;
  moments: CombatEvent[];
}

/**
 * A share that is not a number counts as 0, so comparisons and curves stay finite.
 */
const health = (pools: SiegePools, side: SiegeSide): number => fraction(pools, side) || 0;
/**
 * Gives 1 when the attackers lead, -1 when the defenders do and 0 for a tie. Shares are compared,
 * not points, so a small camp can lead a large one.
 */
const ahead = (pools: SiegePools): number => Math.sign(health(pools, 'attack') - health(pools, 'defense'));

/**
 * Plain hits would flood the list; one appears only when it carries a special mark.
 */
const isMoment = ({ kind, pair, link, relay, jam }: CombatEvent): boolean =>
  kind !== 'hit' || !!(pair || link || relay || jam);

function nameOf(combat: SiegeCombat, { side, id, army }: CombatEvent): string {
  const camp = side === 'attack' ? combat.attackers : combat.defenders;
  // The exact army is preferred. If it is not listed, any unit with the same id lends its name,
  // and failing that the name is empty.
  const unit = camp.find((one) => one.id === id && one.army === army) ?? camp.find((one) => one.id === id);
  return unit?.name ?? '';
}

export function breakdown(combat: SiegeCombat): Breakdown {
  const groups = new Map<string, Contribution>();
  const moments: CombatEvent[] = [];
  let lead: CombatEvent | null = null;
  // `leader` remembers the last camp that was ahead, starting from the initial pools where they
  // exist.
  let leader = ahead(combat.initial ?? combat);
  for (const event of combat.events) {
    const { side, id, army, kind, amount, t: at } = event;
    if (!SIDES.includes(side) || !Number.isFinite(at)) continue;
    const next = ahead(event);
    // A tie neither counts as a change nor erases the leader. The sequence 1, 0, -1 records the
    // event at -1, while 1, 0, 1 records nothing. After an even start, the first camp ahead is no
    // change either.
    if (next && leader && next !== leader) lead = event;
    leader = next || leader;
    // Collected before the filter below, or arrivals and orders would never reach the list of
    // moments.
    if (isMoment(event)) moments.push(event);
    // Written as a negation so that a missing or NaN amount is skipped too.
    if (kind === 'arrival' || kind === 'order' || !(amount > 0)) continue;
    // One id can fight on several armies, so the army is part of the key.
    const key = `${side} ${id} ${army}`;
    const group = groups.get(key) ?? { side, army, name: nameOf(combat, event), damage: 0, support: 0, peak: event };
    groups.set(key, group);
    group[kind === 'heal' || kind === 'shield' ? 'support' : 'damage'] += amount;
    // Among equal amounts the earliest stays the peak.
    if (amount > group.peak.amount) group.peak = event;
  }
  return { groups: [...groups.values()], lead, moments };
}

/** A camp's life as a line in steps. */
export function path(combat: SiegeCombat, side: SiegeSide): string {
  // Times are held inside the box: in a siege of 60 s, 15 s lies at 75.00 and anything past the
  // end at 300.00.
  const x = (at: number) =>
    Math.min(CHART_WIDTH, Math.max(0, (CHART_WIDTH * at) / Math.max(0.01, combat.duration))).toFixed(2);
  const y = (pools: SiegePools) => (EMPTY - (EMPTY - FULL) * health(pools, side)).toFixed(2);
  let line = `M0 ${y(combat.initial ?? combat)}`;
  for (const event of combat.events) {
    // Across first, then down or up: life holds its old level until the event and changes at once.
    // Events without finite numbers are left out, since NaN would spoil the path.
    if (Number.isFinite(event.t) && Number.isFinite(event[side])) line += `H${x(event.t)}V${y(event)}`;
  }
  // The last level is carried to the right edge, even if the final event came earlier.
  return `${line}H${CHART_WIDTH}`;
}

// Markup.

export const seconds = (at: number): string =>
  `${decimal(at, { minimumFractionDigits: 1, maximumFractionDigits: 1 })} s`;

const textOf = (event: CombatEvent): string => esc(event[lang()] || event.fr || sideName(event.side));

/**
 * The id is the exact time, not the rounded one on the label; the tap handler subtracts the
 * lead-in.
 */
const jump = (at: number, markup: string): string =>
  button('srJump', markup, { id: at, look: 'vr-wide vr-open sf-jump' });

const momentButton = (event: CombatEvent): string =>
  jump(event.t, `<b>${seconds(event.t)}</b><span class="vr-flex">${textOf(event)}</span>`);

function groupButton({ side, army, name, damage, support, peak }: Contribution): string {
  // Armies count from 0, so army 0 reads № 1; -1 marks the garrison.
  const unit = army === -1 ? t('Garnison', 'Garrison') : `№ ${army + 1}`;
  return jump(
    peak.t,
    `<span class="vr-flex"><span><b class="sf-${side}">${sideName(side)}</b> · ${esc(name)} · ${unit}</span>
    <small>${n(damage)}${t(' dégâts · ', ' damage · ')}${n(support)}${t(' soutien', ' support')}</small></span>`,
  );
}

/**
 * The box is stretched to the page's width, and the slider covers the same span in seconds.
 */
const chart = (combat: SiegeCombat): string => `
  <div class="sf-key"><span class="sf-attack">${t('Attaque', 'Attack')}</span><span class="sf-defense">${t('Défense', 'Defence')}</span></div>
  <div class="sf-chart">
    <svg viewBox="0 0 ${CHART_WIDTH} ${CHART_HEIGHT}" preserveAspectRatio="none" aria-hidden="true" fill="none">
      <path stroke="#ffffff2e" d="M0 ${FULL}H${CHART_WIDTH}M0 ${(FULL + EMPTY) / 2}H${CHART_WIDTH}M0 ${EMPTY}H${CHART_WIDTH}"/>
      <path stroke="${COLORS.attack}" stroke-width="2.7" d="${path(combat, 'attack')}"/>
      <path stroke="${COLORS.defense}" stroke-width="2.7" stroke-dasharray="6 2" d="${path(combat, 'defense')}"/>
      <path data-sf="cursor" stroke="#fff" stroke-width="2" d="M0 0V${CHART_HEIGHT}"/>
    </svg>
    <input type="range" data-sr-seek min="0" max="${combat.duration}" step="0.01" aria-label="${t('Explorer la courbe de vie', 'Explore health timeline')}">
  </div>`;

/** The chart of a recording, with a button for everything worth seeing again. */
export function analysis(combat: SiegeCombat): string {
  const { groups, lead, moments } = breakdown(combat);
  const section = (heading: string, body: string, note = '') =>
    `<section class="sf-list"><h3>${heading}</h3>${note && `<p>${note}</p>`}<div class="vr-links">${body}</div></section>`;
  return `<div class="sf-analysis">
    <h2>${t('Déroulement du siège', 'Siege timeline')}</h2>
    ${chart(combat)}
    <p>${t('Vie restante en pourcentage. Glisse sur le graphique pour arrêter la reprise au moment choisi.', 'Remaining health percentage. Drag on the chart to pause the replay at that moment.')}</p>
    ${lead ? section(t('Dernier changement de meneur', 'Last lead change'), momentButton(lead)) : ''}
    ${section(
      t('Contribution des armées', 'Army contributions'),
      groups.map(groupButton).join(''),
      t(
        'Touche une armée pour revoir sa plus forte action. Les soutiens incluent les soins et les boucliers.',
        'Tap an army to replay its strongest action. Support includes healing and shields.',
      ),
    )}
    ${moments.length ? section(t('Ordres, pouvoirs et renforts', 'Orders, powers and reinforcements'), moments.map(momentButton).join('')) : ''}
  </div>`;
}
