import { createHash } from 'node:crypto';
import { tenth } from '../../../shared/arithmetic.ts';
import { mix } from '../../../shared/random-stream.ts';
import { percent } from '../../outbreak/rules.ts';
import type { WarDraw, WarWorld } from '../../snapshot.ts';
import { INVADER, OBJECTIVES, type Rounds, roundScore } from '../../war/rules.ts';
import { EXPECTED, ROUNDS, SCORE } from '../../war/tables.ts';
import { about, type Realm, type World, worlds } from '../record.ts';
import type { Setting } from '../subject.ts';
import { baseOf, infected } from './outbreak.ts';
import { ONLY, type War } from './records.ts';

/** What players see is what decides, so the score is made of the rounded figures and rounded itself. */
function scored(
  side: Pick<WarWorld, 'id' | 'name' | 'infection' | 'average' | 'completion' | 'base' | 'effort'>,
): WarWorld {
  const infection = tenth(side.infection);
  const average = tenth(side.average);
  const completion = tenth(side.completion);
  const score = tenth(
    (SCORE.average / 100) * (100 - average) +
      (SCORE.final / 100) * (100 - infection) +
      (SCORE.operations / 100) * completion,
  );
  return { ...side, infection, average, completion, score, battle: 0 };
}

const effortOf = (world: World): readonly number[] =>
  world.campaigns[ONLY]?.effort ?? Array<number>(ROUNDS * OBJECTIVES).fill(0);

function ofWorld(world: World, time: number): WarWorld {
  const row = infected(world);
  const base = baseOf(world);
  return scored({
    id: world.id,
    name: about(world).name,
    infection: row?.level ?? 0,
    average: row?.hours ? row.sum / row.hours : (row?.level ?? 0),
    completion: percent((100 * (row?.operations ?? 0)) / (EXPECTED * base)),
    base,
    effort: [...effortOf(world)],
  });
}

/** How far the echo strays from the mean, points of infection. */
const STRAY = 4;

/**
 * The other side of a world without a partner: it is as ill and as strong as all worlds are on average, but spreads its
 * power over the objectives in an order of its own.
 */
function echo(realm: Realm, time: number, week: number): WarWorld {
  const all = worlds(realm).map((world) => ofWorld(world, time));
  const mean = (value: (side: WarWorld) => number): number =>
    all.reduce((sum, side) => sum + value(side), 0) / Math.max(1, all.length);
  const stray = STRAY * ((mix(week + 77) % 201) / 100 - 1);
  const effort = Array.from({ length: ROUNDS * OBJECTIVES }, (_, i) => {
    const round = Math.floor(i / OBJECTIVES);
    const power = mean((side) =>
      side.effort.slice(OBJECTIVES * round, OBJECTIVES * (round + 1)).reduce((sum, part) => sum + part, 0),
    );
    const place = (i + mix(OBJECTIVES * week + round)) % OBJECTIVES;
    return Math.round((power * (place + 1)) / 10);
  });
  return scored({
    id: 0,
    name: 'L’écho',
    infection: percent(mean(({ infection }) => infection) + stray),
    average: percent(mean(({ average }) => average) + stray),
    completion: mean(({ completion }) => completion),
    base: Math.max(1, Math.round(mean(({ base }) => base))),
    effort,
  });
}

/** The mean changes with every new world, and what is closed must not. */
function echoOf(realm: Realm, { week, rounds, echo: kept }: Readonly<War>, time: number): WarWorld {
  const now = echo(realm, time, week);
  if (!kept) return now;
  const open = OBJECTIVES * Math.max(0, rounds - 1);
  return { ...kept, effort: [...kept.effort.slice(0, open), ...now.effort.slice(open)] };
}

/** Both sides of a war as they stand, the smaller world first. */
export function sidesOf(realm: Realm, war: Readonly<War>, time: number): [WarWorld, WarWorld] {
  if (war.ending) return [...war.ending.sides];
  const side = (id: number): WarWorld =>
    realm.worlds[id] ? ofWorld(realm.worlds[id], time) : echoOf(realm, war, time);
  const [low, high] = [side(war.low), side(war.high)];
  const closed = Math.max(0, war.rounds - 1);
  for (let round = 0; round < closed; round++) {
    const { points } = roundScore(roundsOf(war, low, high), round);
    low.battle += points[0];
    high.battle += points[1];
  }
  return [low, high];
}

/** What a tally of rounds reads, from the first side's view. */
const roundsOf = ({ invader, entry }: Readonly<War>, self: WarWorld, enemy: WarWorld): Rounds => ({
  self,
  enemy,
  role: invader === self.id ? INVADER : '',
  entry,
});

const sha256 = (text: string): string => createHash('sha256').update(text, 'utf8').digest('hex');

/** What players need to check the draw. */
export function drawOf({ seed, start, low, high, invader, tied }: Readonly<War>): WarDraw {
  const commitment = sha256(seed);
  if (invader < 0) return { legacy: false, commitment, seed: '', tied: false, selected: 0, proof: '' };
  const proof = sha256([seed, start, low, high].join('/'));
  return { legacy: false, commitment, seed, tied, selected: drawn(proof, low, high), proof };
}

/** The last digit decides: even for the smaller world, odd for the larger. */
const drawn = (proof: string, low: number, high: number): number => (parseInt(proof.at(-1)!, 16) % 2 ? high : low);

/** Who contained better: by score, then by the infection at the end, then by the common effort, then by the draw. */
export function containment({ realm, time }: Setting, war: Readonly<War>): Pick<War, 'invader' | 'tied' | 'echo'> {
  const [low, high] = sidesOf(realm, war, time);
  const echo = !low.id && { echo: low };
  const lead = low.score - high.score || high.infection - low.infection || low.completion - high.completion;
  if (lead) return { invader: lead > 0 ? low.id : high.id, tied: false, ...echo };
  const { seed, start } = war;
  return { invader: drawn(sha256([seed, start, low.id, high.id].join('/')), low.id, high.id), tied: true, ...echo };
}

export const nameOf = (realm: Realm, id: number): string => realm.worlds[id]?.about[ONLY]?.name ?? 'L’écho';

const points = (n: number): string => `${n}`.replace('.', ',');

/** One sentence for both worlds. */
export function summaryOf(realm: Realm, war: Readonly<War>): string {
  const { winner, sides } = war.ending!;
  const [first, second] = winner === sides[1].id ? [sides[1], sides[0]] : sides;
  // Named, for whoever wins Saturday has often contained less.
  const contained = `Confinement : ${first.name} ${points(first.score)}, ${second.name} ${points(second.score)}.`;
  if (winner < 0) return `${first.name} et ${second.name} sont restés chez eux. ${contained}`;
  const how =
    first.battle === second.battle
      ? `l’emporte par son confinement, ${first.battle} partout en guerre`
      : `l’emporte ${first.battle} à ${second.battle}`;
  const role = war.invader === winner ? `envahit ${second.name} et` : `repousse ${second.name} et`;
  return `${nameOf(realm, winner)} ${role} ${how}. ${contained}`;
}

/** Low side first, or own side first. */
export const facing = <T extends { id: number }>(own: number, [low, high]: readonly [T, T]): [self: T, enemy: T] =>
  low.id === own ? [low, high] : [high, low];

export const roleOf = ({ invader }: Readonly<War>, own: number): string =>
  invader < 0 ? '' : invader === own ? INVADER : 'Défense';
