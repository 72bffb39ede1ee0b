/** Why a siege ended as it did. */
import { STANCES } from '../../battles/garrison/tables.ts';
import { PAIRS } from '../../progression/prestige/tables.ts';
import { honorsReport } from '../../progression/prestige/screens.ts';
import type { SeatPrivate } from '../../engine/snapshots.ts';
import { own } from '../kit/lookups.ts';
import { button, panel, title } from '../kit/markup.ts';
import { esc, label, lang, n, t } from '../kit/text.ts';
import { seconds, sideName } from './timeline.ts';

type Replay = SeatPrivate['replays'][number];
/**
 * The attackers' shape serves for both camps, so one key in `totals` can read either side.
 */
type Totals = Replay['review']['attack'];

/** "+12", "−3" or "0". */
export const signed = (value: number): string => `${value > 0 ? '+' : value < 0 ? '−' : ''}${Math.abs(value)}`;

function totals({ attack, defense }: Replay['review']): string {
  // Links and their bonus appear or vanish together. One camp's link is enough to show both rows,
  // with 0 for the other camp.
  const links = attack.links + defense.links > 0;
  const line = (key: keyof Totals, name: string, shown = true) =>
    shown ? `<tr><td>${n(attack[key])}</td><th scope="row">${name}</th><td>${n(defense[key])}</td></tr>` : '';
  return `<table class="sf-table">
    <thead><tr><th scope="col">${sideName('attack')}</th><td></td><th scope="col">${sideName('defense')}</th></tr></thead>
    <tbody>
      ${line('damage', t('Dégâts', 'Damage'))}
      ${line('healed', t('Soins', 'Healing'))}
      ${line('shield', t('Boucliers', 'Shields'))}
      ${line('blocked', t('Neutralisés', 'Prevented'), attack.blocked + defense.blocked > 0)}
      ${line('links', t('Duos', 'Links'), links)}
      ${line('extra', t('Bonus de duo', 'Link bonus'), links)}
    </tbody>
  </table>`;
}

/**
 * The impact is printed as signed amounts, not as percentages like the stance line during the
 * siege.
 */
function stance({ stanceImpact: impact }: Replay): string {
  if (!impact) return '';
  return `<p>${t('Posture du QG', 'HQ stance')} · <b>${label(STANCES[impact.stance])}</b><br>
    ${t('Variation des volées de la garnison', 'Change to defensive volleys')} · ${signed(impact.outgoing)}<br>
    ${t('Variation des dégâts subis', 'Change to incoming damage')} · ${signed(impact.incoming)}</p>`;
}

function maneuvers({ review, outcome }: Replay): string {
  const line = ({ side, pair, amount }: NonNullable<typeof review.maneuvers>[number]) =>
    `<p>${sideName(side)} · <b>${label(own(PAIRS, pair))}</b> · ${n(amount)}</p>`;
  // A review without maneuvers counts as an empty list. The honours are appended either way, and a
  // missing outcome passes undefined marks.
  return (review.maneuvers ?? []).map(line).join('') + honorsReport(outcome?.marks, undefined, null);
}

function personal({ side, personal: mine }: Replay['review']): string {
  // Without a side the reader had no part in the siege, so there is nothing personal to tell.
  if (!side) return '';
  // Relay counts may be missing from a recording; as 0 they simply drop the relay line.
  const { orders, net, powers, links, sent = 0, received = 0 } = mine;
  const duos = links ? ` · ${n(links)} ${t('duos', 'links')}` : '';
  const relays =
    sent || received
      ? `<br>${t('Relais transmis', 'Relays passed')} · ${n(sent)} · ${t('Reçus', 'Received')} · ${n(received)}`
      : '';
  // Depends on orders given, not on their effect: a net of 0 is still shown as "0" to whoever gave
  // one.
  const effect = orders ? `<br>${t('Effet net de tes ordres', 'Net impact of your orders')} · ${signed(net)}` : '';
  return `<p>${t('Tes pouvoirs', 'Your powers')} · <b>${n(powers)} points</b>${duos}${relays}${effect}</p>`;
}

function highlight({ peak }: Replay['review'], seek: boolean): string {
  if (!peak) return '';
  const watch = `▶ ${t('Revoir ce moment', 'Watch this moment')}`;
  // Falls back to French when the reader's language has no text. The button carries the moment's
  // time as its id, which tells the film where to jump.
  return `<p>${t('Temps fort', 'Highlight')} · <b>${seconds(peak.t)}</b><br>${esc(peak[lang()] || peak.fr)}</p>
    ${seek ? button('siegeSeek', watch, { id: peak.t, look: 'vr-blue vr-wide' }) : ''}`;
}

/** A siege's report; `compact` is one line, `seek` adds a jump to the highlight. Empty without a review. */
export function siegeDebrief(record: Replay | undefined, compact = false, seek = false): string {
  // Covers both a missing record and a record without a review, so callers may pass the result of
  // a failed search.
  const review = record?.review;
  if (!review) return '';
  const { attack, defense } = review;
  // The short form returns before any section is built, giving damage as attack / defence, and
  // links only if there were some.
  if (compact) {
    const links = attack.links + defense.links;
    const duos = links ? ` · ${n(links)} ${t('duos', 'links')}` : '';
    return `<p class="vr-tiny">${t('Dégâts', 'Damage')} · ${n(attack.damage)} / ${n(defense.damage)}${duos}</p>`;
  }
  // Sections with nothing to tell return an empty string, so they can be joined here without
  // checks.
  return panel(`
    ${title(t('Rapport du siège', 'Siege report'), t('Bilan des deux camps', 'Battle breakdown'))}
    ${totals(review)}
    ${stance(record)}
    ${maneuvers(record)}
    ${personal(review)}
    ${highlight(review, seek)}
  `);
}
