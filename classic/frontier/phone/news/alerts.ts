/*
 * Chooses the warnings shown at the head of the screen and above dialogs. Everything is derived
 * afresh from the phone's snapshot, with no state kept here. warAlert reduces all rallies to one
 * chip by urgency and falls back to a city vote, alerts sets league and freight chips beside it,
 * and sheetWarning repeats only the threat to the own headquarters. A battle or placement on the
 * screen silences the rally warnings.
 */
import type { CityWarRow } from '../../alliance/city-war/view.ts';
import type { RallyView } from '../../battles/rally/rules.ts';
import * as freight from '../../events/freight/panel.ts';
import { baseAt, canJoin, coords, friendly, player, relevant } from '../kit/board.ts';
import { countdown } from '../kit/jobs.ts';
import { button } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { clock, esc, t } from '../kit/text.ts';

const chip = (action: string, text: string, look = '', id: string | number = '') =>
  button(action, text, { id, look: `vr-alert ${look}`.trim() });

const targetOf = (phone: Phone, rally: RallyView) => baseAt(phone, rally.tile);
const isOurs = (phone: Phone, rally: RallyView) => friendly(phone, targetOf(phone, rally));
/**
 * A group counts as waiting only until the seat is among its members.
 */
const waits = (phone: Phone, rally: RallyView) =>
  canJoin(phone, rally) && !rally.members.some(({ id }) => id === phone.m.id);
/**
 * Time left until impact, or until the rally's end when no impact time is given.
 */
const impact = (phone: Phone, rally: RallyView) => clock((rally.impact ?? rally.end) - phone.v.time);

/** Rallies against the seat or its allies, and groups that wait for it. */
export const pendingOrders = (phone: Phone): RallyView[] =>
  phone.v.rallies.filter((rally) => isOurs(phone, rally) || waits(phone, rally));

/** Battles for a city in which the seat has not voted, soonest end first. */
export function pendingVotes(phone: Phone): CityWarRow[] {
  // An order must belong to this war, be joined, and hold no vote by this seat. The filter yields
  // a new array, so sorting leaves the snapshot's list as it was.
  const { orders } = phone.m.cities;
  const undecided = (war: CityWarRow) =>
    war.phase === 'fight' &&
    orders.some(({ id, joined, votes }) => id === war.id && joined && !votes.some((vote) => vote.id === phone.m.id));
  return phone.v.cities.wars.filter(undecided).sort((a, b) => a.end - b.end);
}

/** The attack on the own headquarters; a fight before one that is on its way. */
function homeRally(phone: Phone): RallyView | undefined {
  const rallies = phone.v.rallies.filter(({ tile }) => tile === phone.m.home);
  return rallies.find(({ combat }) => combat) ?? rallies[0];
}

const absorbed = (phone: Phone) => !!(phone.battle || phone.placement);

function voteChip(phone: Phone): string {
  // Votes are offered on the base tab only, and just the one that ends soonest; an empty list
  // leaves vote undefined.
  const [vote] = phone.tab === 'base' ? pendingVotes(phone) : [];
  if (!vote) return '';
  const text = `${t('Vote de bataille', 'Battle vote')} · ${coords(phone, vote.tile)} · <time>${countdown(phone, vote)}</time> ›`;
  return chip('cwOpen', text, 'invite', vote.tile);
}

export function warAlert(phone: Phone): string {
  const { rallies } = phone.v;
  if (absorbed(phone)) return '';
  const home = homeRally(phone);
  // The own headquarters comes before a threatened ally, and an ally before an invitation.
  const rally = home ?? rallies.find((rally) => isOurs(phone, rally)) ?? rallies.find((rally) => waits(phone, rally));
  // With a rally on the home tile, only that one can count as live. A fight elsewhere then does
  // not hide the countdown to the impact at home.
  const live = home ? home.combat && home : rallies.find((entry) => entry.combat && relevant(phone, entry));
  if (live) {
    const text = `▶ ${t('Combat en direct', 'Live battle')} · ${esc(targetOf(phone, live)?.name)} · <time>${countdown(phone, live)}</time>`;
    return chip('watchSiege', text, 'danger', live.id);
  }
  if (home) {
    const text = `${t('Défendre mon QG', 'Defend my HQ')} · Impact ≈ <time>${impact(phone, home)}</time> ›`;
    return chip('stronghold', text, 'danger', phone.m.home);
  }
  // Votes come last, when no rally threatens or waits and no relevant fight is live.
  if (!rally) return voteChip(phone);
  const threatened = isOurs(phone, rally);
  const title = threatened ? t('Base menacée', 'Base under threat') : t('Invitation de groupe', 'Rally invitation');
  const text = `${title} · ${esc(targetOf(phone, rally)?.name)} · <time>${countdown(phone, rally)}</time> ›`;
  return chip('front', text, threatened ? 'danger' : '');
}

function leagueChip(phone: Phone): string {
  const { live, invite } = phone.m.arena;
  // A running match hides any invitation.
  if (live) return chip('lgWatch', `▶ ${t('Duel en direct', 'Live match')}`, '', live.id);
  // This test also covers having no invitation, since undefined differs from the seat's id.
  if (invite?.to !== phone.m.id) return '';
  const text = `${t('Défi', 'Challenge')} · ${esc(player(phone, invite.from)?.name)} · <time>${countdown(phone, invite)}</time> ›`;
  return chip('gdInvite', text, 'invite');
}

/** The chips at the head of the screen. */
export function alerts(phone: Phone): string {
  const main = warAlert(phone);
  // The league dialogs keep only the war chip, which leaves out the link to the match already at
  // hand.
  if (absorbed(phone) || phone.dialog === 'lgHome' || phone.dialog === 'lgFight') return main;
  const chips = [main, leagueChip(phone), freight.alert(phone)].filter(Boolean);
  // The wrapper is used from two chips on; a single chip stands alone, and none gives an empty
  // string.
  return chips.length > 1 ? `<div class="vr-alerts">${chips.join('')}</div>` : (chips[0] ?? '');
}

/** The threat shown on top of every dialog. */
export function sheetWarning(phone: Phone): string {
  // The warning would lead to the very dialog that is open, so it is dropped there.
  const atHome = phone.dialog === 'stronghold' && phone.tile === phone.m.home;
  const rally = absorbed(phone) || atHome ? undefined : homeRally(phone);
  if (!rally) return '';
  if (rally.combat) {
    const text = `▶ ${t('Défendre en direct', 'Defend live')} · <time>${countdown(phone, rally)}</time>`;
    return chip('watchSiege', text, 'danger', rally.id);
  }
  const text = `${t('QG menacé', 'HQ under attack')} · ≈ <time>${impact(phone, rally)}</time> ›`;
  return chip('stronghold', text, 'danger', phone.m.home);
}
