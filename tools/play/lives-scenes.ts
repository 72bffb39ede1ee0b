/** People and when they play. The hours are those of the game's day. */
export interface Habit {
  name: string;
  /** Without an alliance, in the one with the most lands, with one of their own, or with a friend's. */
  side: 'alone' | 'join' | 'found' | { friend: string };
  visits: readonly (readonly [hour: number, minutes: number])[];
  /** First day of play. */
  from?: number;
  /** Days on which they stay away, the last one not included. */
  away?: readonly [number, number];
  /** Whose alliance they fight before any other. */
  foe?: string;
  /** They want the world's capital. */
  ambitious?: boolean;
  /** They begin with the richest lands of the map, three at once. */
  greedy?: boolean;
}

const TEN = [[19, 10]] as const;
const TWO_HOURS = [
  [12, 40],
  [19, 80],
] as const;

/** A group around its first member, who looks in at much the same hour. */
const group = (count: number, name: string, minutes: number, foe?: string): Habit[] =>
  Array.from({ length: count }, (_, i) => ({
    name: `${name} ${i + 1}`,
    side: i ? { friend: `${name} 1` } : 'found',
    visits: [[17 + (i % 5), minutes]],
    ambitious: true,
    ...(foe && { foe }),
  }));

/** Who plays in the first world; the second one has simulated commanders only. */
export const SCENES: Readonly<Record<string, readonly Habit[]>> = {
  nobody: [],
  alone: [{ name: 'Solange', side: 'alone', visits: TEN }],
  ten: [{ name: 'Dina', side: 'join', visits: TEN }],
  greedy: [{ name: 'Avide', side: 'found', visits: TEN, greedy: true }],
  hours: [{ name: 'Hector', side: 'join', visits: TWO_HOURS, ambitious: true }],
  back: [{ name: 'Renaud', side: 'join', visits: TEN, away: [10, 24] }],
  late: [{ name: 'Tania', side: 'join', visits: TEN, from: 28 }],
  friends: group(20, 'Amie', 15),
  rivals: [...group(5, 'Rouge', 20, 'Bleue 1'), ...group(5, 'Bleue', 20, 'Rouge 1')],
};
