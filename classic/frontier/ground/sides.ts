/** Sides of the territory season: who they are, how they stand, and what their commanders did for them. */
import type { LedgerCounter, SeasonLedgerRow } from '../territory/season/rules.ts';
import type { ProjectId } from '../territory/season/tables.ts';
import { everyone, faction, factions, player } from './lookups.ts';
import type { Alliance, Commander, Realm, Seat, World } from './records.ts';

type Member = Pick<Commander, 'id' | 'alliance'>;

/** Before the id of a commander who is a side of his own. */
export const SOLO = 'solo:';

/** Sides are what the territory season counts: an alliance, or a commander without one. */
export function sideOf(p: Member): string;
export function sideOf(p: Member | null | undefined): string | undefined;
export function sideOf(p: Member | null | undefined): string | undefined {
  return p ? p.alliance || SOLO + p.id : undefined;
}

/** Every commander of a side, in the order of all loops over commanders. */
export function memberOf<P extends Member>(w: { players: P[]; bots?: P[] }, side: string): P[] {
  return everyone(w).filter((p) => sideOf(p) === side);
}

type Sides<P> = Pick<Realm, 'alliances' | 'botAlliances'> & { players: P[]; bots?: P[] };

/** The alliance or the independent commander behind a side. */
export function sideEntity<P extends Seat>(w: Sides<P>, side: string): Alliance | P | undefined {
  if (!side.startsWith(SOLO)) return faction(w, side);
  const p = player(w, side.slice(SOLO.length));
  return p?.alliance ? undefined : p;
}

export function sideName(w: Sides<Seat>, side: string): string {
  return sideEntity(w, side)?.name ?? '—';
}

/** Level of a project of the commander's alliance; 0 for an independent. */
export function projectLevel(
  w: Pick<Realm, 'alliances' | 'botAlliances'>,
  p: Pick<Commander, 'alliance'>,
  id: ProjectId,
): number {
  return (p.alliance && faction(w, p.alliance)?.projects?.[id]?.level) || 0;
}

/** Every side by season score, the winner first. Equal scores keep alliances ahead of independents. */
export function seasonOrder<P extends Seat>(w: Sides<P>): (Alliance | P)[] {
  return [...factions(w), ...everyone(w).filter((p) => !p.alliance)].sort((a, b) => b.score - a.score);
}

/** The commander's row in the season ledger, opened on first use. */
export function ledger(w: World, id: string): SeasonLedgerRow {
  const { stats } = w.tarrowen;
  const known = stats.find((row) => row.id === id);
  if (known) return known;
  const row = { id, captures: 0, sieges: 0, defenses: 0, convoys: 0, wars: 0, points: 0, cores: 0 };
  stats.push(row);
  return row;
}

export function credit(w: World, p: Pick<Commander, 'id'>, counter: LedgerCounter, n: number): void {
  const row = ledger(w, p.id);
  row[counter] = (row[counter] ?? 0) + n;
}

/** The war that a side fights. */
export const warOf = <W extends { sides: readonly { id: string }[] }>(
  wars: readonly W[],
  side: string,
): W | undefined => wars.find(({ sides }) => sides.some(({ id }) => id === side));
