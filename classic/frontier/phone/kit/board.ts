/** Small questions about the board and whoever plays on it. */
import type { PhoneSnapshot } from '../../../frames.ts';
import type { RallyView } from '../../battles/rally/rules.ts';
import type { PublicAlliance, PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import { sectorName } from '../../ground/geography.ts';
import { TILES } from '../../ground/vocabulary.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import { once, own } from './lookups.ts';
import type { Operation, Phone } from './phone.ts';
import { clock, esc, label, t } from './text.ts';

type Board = Pick<Phone, 'v' | 'm'>;

const playersOf = once((v: PhoneSnapshot) => new Map(v.players.map((player) => [player.id, player])));
const alliancesOf = once((v: PhoneSnapshot) => new Map(v.alliances.map((alliance) => [alliance.id, alliance])));

export const player = ({ v }: Board, id: string | null | undefined): PublicCommander | undefined =>
  id ? playersOf(v).get(id) : undefined;

/** Markup. */
export const playerName = (board: Board, id: string): string => esc(player(board, id)?.name ?? '—');

export const alliance = ({ v }: Board, id: string | null | undefined): PublicAlliance | undefined =>
  id ? alliancesOf(v).get(id) : undefined;

/** Play time left until a moment, "1:05:00". */
export const until = ({ v }: Pick<Board, 'v'>, time: number): string => clock(time - v.time);

// Sectors.

/** A sector's name, "B4". */
export const coords = ({ v }: Board, sector: number): string => sectorName(sector, v.w);

/** The name of a terrain kind. */
export const terrain = (kind: string | undefined): string => label(own(TILES, kind));

const held = once((tiles: PhoneSnapshot['tiles']) => {
  const counts = new Map<string, number>();
  for (const { owner } of tiles) if (owner) counts.set(owner, (counts.get(owner) ?? 0) + 1);
  return counts;
});

/** Sectors that a commander holds. */
export const holdings = ({ v }: Board, owner: string): number => held(v.tiles).get(owner) ?? 0;

/** Marches that only pass through the board. */
const INDEPENDENT = new Set(['hunt', 'convoy', 'freight', 'intercept', 'signal', 'survey', 'breach', 'bastion']);

export const isMarch = (order: Operation): order is PublicMarch => 'kind' in order;

/** The operation does not fight for the sector it travels to. */
export const independent = (order: Operation): boolean => isMarch(order) && INDEPENDENT.has(order.kind);

const disputed = once((v: PhoneSnapshot) => {
  const fights = v.battles.filter((battle) => !battle.expedition && !battle.titan);
  const marches = v.marches.filter((march) => march.kind !== 'return' && !independent(march));
  return new Set([...fights, ...marches].map(({ tile }) => tile));
});

/** Somebody fights for the sector or marches on it. */
export const contested = ({ v }: Board, sector: number): boolean => disputed(v).has(sector);

/** Seconds until an army of the seat may go back to a sector that it has just left. */
export const toWait = ({ v, m }: Board, sector: number): number => withdrawals.left(m.withdrawals, v.time, sector);

/** Why none may go there now; else empty. */
export function withdrawn(board: Board, sector: number): string {
  const seconds = toWait(board, sector);
  return seconds ? t(...withdrawals.reason(seconds)) : '';
}

// Headquarters and their friends.

/** The commander whose headquarters stands on the sector. */
export const baseAt = ({ v }: Board, sector: number): PublicCommander | undefined =>
  v.players.find(({ home }) => home === sector);

/** The seat itself or an ally. */
export const friendly = ({ m }: Board, who: PublicCommander | undefined): boolean =>
  !!who && (who.id === m.id || (!!m.alliance && who.alliance === m.alliance));

export const botAllies = (phone: Board): PublicCommander[] =>
  phone.v.players.filter((who) => who.bot && friendly(phone, who));

/** The alliance's name, and whether a computer plays. Not escaped, for the search. */
export const factionName = (phone: Board, who: Pick<PublicCommander, 'alliance' | 'bot'>): string =>
  (alliance(phone, who.alliance)?.name ?? t('Indépendant', 'Independent')) + (who.bot ? ` · ${t('IA', 'AI')}` : '');

export const faction = (phone: Board, who: PublicCommander): string => esc(factionName(phone, who));

/** Soldiers who guard a headquarters, or march there to do so. */
export const isGuard = ({ kind }: PublicMarch): boolean => kind === 'guard' || kind === 'reinforce';

// Rallies.

/** A forming group of the seat's alliance. */
export const canJoin = ({ m }: Board, rally: RallyView | undefined): boolean =>
  !!rally?.group && rally.phase === 'forming' && !!m.alliance && rally.alliance === m.alliance;

/** The rally concerns the seat or an ally. */
export const relevant = (phone: Board, rally: RallyView): boolean =>
  friendly(phone, baseAt(phone, rally.tile)) || friendly(phone, player(phone, rally.leader));
