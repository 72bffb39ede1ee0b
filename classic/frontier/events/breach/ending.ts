/**
 * The last moment of a breach. The host sends no picture of it: a breach that is over is gone. So the page plays on from the
 * last picture towards what the result tells, for as long as one watches.
 */
import { clamp } from '../../../../shared/arithmetic.ts';
import type { BreachEnemy, BreachView, DefenseResult } from './records.ts';
import { fx } from './rules.ts';
import { END } from './tables.ts';
import { strike } from './waves.ts';

type LiveBreach = NonNullable<BreachView['live']>;

export interface Ending {
  /** The last picture, with the wall as it stands in the end, and with the blows that are still to come. */
  b: LiveBreach;
  won: boolean;
  /** The wall gives way, and whoever is left runs through. */
  broken: boolean;
  /** Play time of the end. */
  at: number;
  /** Who falls before a wall that held: those who have struck it, and those who are shot on their way. */
  strikers: BreachEnemy[];
  shot: BreachEnemy[];
}

/** What the last picture and the result tell about the moment between them, and about the one after. */
export function endingOf(last: LiveBreach, { at, won }: DefenseResult): Ending {
  const walked = Math.max(0, at - Math.max(last.time, last.freezeUntil));
  const enemies = last.enemies.map((e) => ({ ...e, y: Math.min(1, e.y + e.speed * walked) }));
  const near = enemies.filter(({ y }) => y > 1 - END.near);
  const b = { ...last, enemies, barriers: [...last.barriers], effects: [...last.effects], time: at + END.crash };
  for (const e of near) strike(b, e);
  const broken = !won && b.hp <= END.weak * b.max;
  // Whoever was called home leaves everybody where he stands.
  if (!won && !broken) return { b: { ...last, enemies }, won, broken, at, strikers: [], shot: [] };
  const shot = won ? enemies.filter((e) => !near.includes(e)) : [];
  b.time = at + END.shot;
  for (const { lane, y, hp } of shot) fx(b, 'kill', lane, y, hp);
  // The result knows better than a picture that came before the last blow.
  const hp = broken ? 0 : Math.max(1, b.hp);
  return { b: { ...b, hp, time: last.time }, won, broken, at, strikers: won ? near : [], shot };
}

/** The breach so many seconds after its end. */
export function playOn({ b, at, broken, strikers, shot }: Ending, age: number): LiveBreach {
  const run = broken ? END.run * Math.max(0, age - END.crash) ** 2 : 0;
  // Whoever is about to strike the wall swings back first.
  const swing = END.swing * Math.sin(Math.PI * clamp(age / END.crash, 0, 1));
  const gone = [...(age > END.shot ? shot : []), ...(age > END.crash + END.bursts ? strikers : [])];
  const enemies = b.enemies
    .filter((e) => !gone.includes(e))
    .map((e) => ({ ...e, speed: 0, y: e.y + run - (strikers.includes(e) ? swing : 0) }));
  return { ...b, time: at + age, enemies };
}

/** The end that a frame shows, and the seconds since. */
interface Moment {
  end: Ending | undefined;
  age: number;
}

/** How far the gate of a lane has closed, 0 to 1: after a victory, one after the other. */
export const closed = ({ end, age }: Moment, lane: number): number =>
  end?.won ? clamp((age - END.closes - 0.09 * lane) / END.closing, 0, 1) ** 2 : 0;

/** Whoever has struck a wall that held turns white before he is gone. */
export const bursts = ({ end, age }: Moment, { id }: BreachEnemy): boolean =>
  age > END.crash && !!end?.strikers.some((e) => e.id === id);

/** Seconds since the wall of a lane broke, negative until then: first where it was struck, then beside that. */
export const fallen = ({ end, age }: Moment, lane: number): number =>
  end?.broken ? age - END.crash - 0.1 * Math.abs(lane - (end.b.enemies[0]?.lane ?? 1)) : -1;

/** How high a defender jumps, as a share of his size, and how far he has fallen to the ground, 0 to 1. */
export function posture(moment: Moment, lane: number, k: number): { lift: number; lies: number } {
  const joy = moment.end?.won ? Math.max(0, moment.age - END.cheers) : 0;
  return {
    lift: 0.6 * Math.min(1, 6 * joy) * (1 - 0.5 * joy) * Math.abs(Math.sin(8 * joy + 0.7 * k)),
    lies: clamp(fallen(moment, lane) / 0.45, 0, 1) ** 2,
  };
}
