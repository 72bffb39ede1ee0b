import * as cityWar from '../../alliance/city-war/panel.ts';
import * as commandPost from '../../alliance/command-post/panel.ts';
import * as room from '../../alliance/room/panel.ts';
import type { SeasonWinner } from '../../ground/records.ts';
import { sideOf, warOf } from '../../ground/sides.ts';
import { button } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { caption, picture } from '../../phone/kit/pieces.ts';
import { esc, n, t } from '../../phone/kit/text.ts';
import type { SeasonReviewView } from '../season/archive.ts';
import type { PlanId, ProjectId } from '../season/tables.ts';
import type { PublicWar } from '../season/view.ts';

export type HubTab = 'map' | 'war' | 'projects' | 'rank';

interface Choice {
  tab: HubTab;
  /** The city or capital whose road shows; null leaves it to the next move. */
  site: number | null;
  /** The alliance whose declaration of war waits for its second press. */
  rival: string;
  /** The war operation that waits for its second press. */
  operation: PlanId | '';
  /** Units to pay at once, by project. */
  packs: Partial<Record<ProjectId, number>>;
  /** The army shown for the convoy. */
  army: number | null;
  /** Season and side that all this was chosen for, and the start of the side's war then. */
  scope: string;
  war: number | null;
  /** The season whose results show; 0 when none. */
  season: number;
  review: SeasonReviewView | null;
  /** The season whose review the host was thanked for. */
  received: number;
  /** The table of points by source is open. */
  expanded: boolean;
}

const undecided = { rival: '', operation: '' } as const;
const unscoped = { ...undecided, tab: 'map', site: null, packs: {} } as const;

export const fresh = (): Choice => ({
  ...unscoped,
  packs: {},
  army: null,
  scope: '',
  war: null,
  season: 0,
  review: null,
  received: 0,
  expanded: false,
});

export const headings = () => ({
  twWorld: 'Tarrowen',
  twConvoy: t('Convoi', 'Convoy'),
  twResults: t('Bilan de saison', 'Season results'),
});

/** The war that the seat's side fights. */
export function ownWar({ v }: Pick<Phone, 'v'>): PublicWar | undefined {
  return warOf(v.tarrowen.wars, sideOf(v.me));
}

/** Takes every snapshot. */
export function receive(phone: Phone): void {
  room.receive(phone);
  commandPost.receive(phone);
  cityWar.receive(phone);
  keepScope(phone);
  keepReview(phone);
}

/** Another season, side or war drops what was chosen for the last one. */
function keepScope(phone: Phone): void {
  const { hub } = phone.chosen;
  const scope = `${phone.v.season}/${sideOf(phone.m)}`;
  if (scope !== hub.scope) Object.assign(hub, unscoped, { scope, packs: {} });
  const war = ownWar(phone)?.start ?? null;
  if (war !== hub.war) Object.assign(hub, undecided, { war });
}

/** The host sends a season's review with every snapshot until it is told that it came. */
function keepReview(phone: Phone): void {
  const { hub } = phone.chosen;
  const { review } = phone.m.tarrowen;
  if (!review) {
    hub.received = 0;
    return;
  }
  // It answers an older question; a newer one is on its way.
  if (hub.season && review.season !== hub.season) return;
  if (hub.season) hub.review = review;
  if (hub.received === review.season) return;
  hub.received = review.season;
  phone.send({ type: 'seasonReview', id: '' });
}

// The results of a past season.

export function openReview(phone: Phone, season: number | undefined): void {
  const { hub } = phone.chosen;
  if (!season) return;
  if (season !== hub.season) hub.expanded = false;
  hub.season = season;
  if (hub.review?.season !== season) phone.send({ type: 'seasonReview', id: String(season) });
  openDialog(phone, 'twResults');
}

/** Opens the results of the season that has ended. */
export const rollover = (phone: Phone): void => openReview(phone, phone.v.tarrowen.archived[0]);

/** The way to a season's results. */
export function reviewCard({ season, name, score }: SeasonWinner): string {
  const tag = `${t('Saison ', 'Season ')}${season} · ${t('Bilan', 'Results')}`;
  const winner = score > 0 ? `${esc(name)} · ${n(score)} pts` : t('Sans vainqueur', 'No winner');
  return button('twReview', caption(picture('seasons', 1), tag, winner), { id: season, look: 'vr-launch' });
}

/** Seconds for which the city shows the results of the season that has just closed. */
const NEWS = 90;

export function endCard({ v }: Phone): string {
  const { archived, lastEnd } = v.tarrowen;
  const [newest] = v.history;
  const isNews = newest && archived.includes(newest.season) && v.time - (lastEnd ?? -Infinity) < NEWS;
  return isNews ? reviewCard(newest) : '';
}

export const screens = () => import('./screens.ts');
