import type { Phone } from '../../phone/kit/phone.ts';
import { scrollTop } from '../../phone/kit/navigation.ts';
import { t } from '../../phone/kit/text.ts';
import type { Handover } from './rules.ts';
import { STAFFING } from './tables.ts';

export type CouncilTab = 'team' | 'front' | 'log';

interface Choice {
  tab: CouncilTab;
  /** The member whose duties are open; empty when none. */
  member: string;
  /** City and approaches for the next outposts. */
  site: number | null;
  posts: number[];
  /** The last leadership offer to the seat that was seen. */
  offer: string;
  /** Campaign, season, alliance, seat and leader that all this was chosen for. */
  scope: string;
}

export const fresh = (): Choice => ({ tab: 'team', member: '', site: null, posts: [], offer: '', scope: '' });

export const councilName = (): string => t('Conseil d’alliance', 'Alliance council');
export const headings = () => ({ twCommand: councilName() });

/** The offer of the leadership that waits for the seat's answer. */
export function offered({ m, v }: Phone): Handover | null {
  const handover = m.command?.handover;
  return handover && handover.to === m.id && handover.end > v.time ? handover : null;
}

/** Takes every snapshot. */
export function receive(phone: Phone): void {
  const { m, v } = phone;
  const choice = phone.chosen.commandPost;
  const seat = `${[v.campaign, v.season, m.alliance, m.id].join('/')}/`;
  const scope = `${seat}${m.command?.leader}`;
  if (scope !== choice.scope) {
    // Another leader turns no page: whoever has just taken command was reading one.
    const tab = choice.scope.startsWith(seat) ? choice.tab : m.command?.front ? 'front' : 'team';
    Object.assign(choice, fresh(), { offer: choice.offer, scope, tab });
  }
  const offer = offered(phone);
  if (!offer || offer.id === choice.offer) return;
  // Whoever was about to confirm something else reads this first.
  choice.offer = offer.id;
  if (phone.dialog !== 'twCommand') return;
  phone.armed = '';
  scrollTop(phone);
}

/** An outpost of the open front waits for the seat. */
function vacancy({ m, v }: Phone): boolean {
  const front = m.command?.front;
  if (!front || front.end - v.time < STAFFING) return false;
  return front.posts.some(({ id }) => id === null) && !front.posts.some(({ id }) => id === m.id);
}

/** Matters of the council that wait for the commander, 0 to 2. */
export const pending = (phone: Phone): number => Number(!!offered(phone)) + Number(vacancy(phone));

export const screens = () => import('./screens.ts');
