import { inTurn } from '../../../shared/arithmetic.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { DAY, HOUR, isNewDay } from '../clock.ts';
import { schedule } from '../moments.ts';
import { edit, list, read, type Realm, worlds } from '../record.ts';
import type { Scene } from '../subject.ts';
import { admit, type Commander, fold } from './commanders.ts';
import {
  actsOf,
  type Behaviour,
  FIRST_NAMES,
  MIX,
  type PopulationProfile,
  RHYTHM,
  SECOND_NAMES,
  WAKING,
} from './simulated.ts';

const firstNames = FIRST_NAMES.split(' ');
const secondNames = SECOND_NAMES.split(' ');
/** Kind of the moment at which a simulated commander acts. */
export const ACT = 'act';

const namesOf = (realm: Realm): Set<string> =>
  new Set(worlds(realm).flatMap((place) => list(place, 'commanders').map(({ name }) => fold(name))));

/** Two names that nobody bears together, then with a number. A first name alone is left to people. */
function newName({ world, nameTaken }: Scene, known: Set<string>, given = ''): string {
  for (let tries = 0; ; tries++) {
    const name = `${given || pick(world, firstNames)} ${pick(world, secondNames)}`;
    const full = tries < 60 ? name : `${name} ${2 + rollWhole(world, 98 * tries)}`;
    if (known.has(fold(full)) || nameTaken(full)) continue;
    known.add(fold(full));
    return full;
  }
}

/** Simulated commanders once had only a first name, if it was free; and one that was set aside has missed its turn. */
export function mend(scene: Scene): void {
  const { realm, world, time } = scene;
  const short = list(world, 'commanders').filter(({ behaviour, name }) => behaviour && !name.includes(' '));
  const known = short.length ? namesOf(realm) : new Set<string>();
  for (const { id, name } of short) edit(world, 'commanders', id).name = newName(scene, known, name);
  const awake = new Set(list(world, 'moments').flatMap(({ kind, target }) => (kind === ACT ? target : [])));
  for (const { id, behaviour } of list(world, 'commanders')) {
    if (behaviour && RHYTHM[behaviour].acts && !awake.has(id)) schedule(world, time + rollWhole(world, HOUR), ACT, id);
  }
}

/** When the commander acts next: spread over the day, more in the evening than at night. */
export function nextAct({ world, time }: Scene, id: number, behaviour: Behaviour): number {
  const pause = (DAY / actsOf(id, behaviour)) * (0.5 + roll(world));
  const hour = Math.floor((time % DAY) / HOUR);
  return Math.round(time + pause / Math.max(0.25, WAKING[hour]!));
}

/** Lets simulated commanders join the world. */
export function populate(scene: Scene, count: number, profile: PopulationProfile = 'mixed'): Commander[] {
  const { realm, world, time } = scene;
  const known = namesOf(realm);
  return Array.from({ length: count }, (_, i) => {
    const behaviour = profile === 'mixed' ? inTurn(MIX, i) : profile;
    const hq = 1 + rollWhole(world, 2 + RHYTHM[behaviour].growth);
    const commander = admit(scene, { account: 0, name: newName(scene, known), behaviour, hq });
    // The first act comes within the pause, so that a new world does not sleep.
    if (RHYTHM[behaviour].acts) {
      const wait = Math.round((nextAct(scene, commander.id, behaviour) - time) * roll(world));
      schedule(world, time + wait, ACT, commander.id);
    }
    return commander;
  });
}

/** Above this level a headquarters grows at half the pace, above twice the level at a third. */
const SLOWER = 10;
const MAX_LEVEL = 40;

/** Gold that they keep from day to day; half of the rest goes into their towns, as a player's does. */
const SAVINGS = 500;

/** Once a day they spend at home what they have saved, and some of them raise their headquarters. */
export function hour({ realm, world, time }: Scene): void {
  if (!isNewDay(realm, time)) return;
  for (const { id, behaviour, hq } of list(world, 'commanders')) {
    if (!behaviour) continue;
    const spare = read(world, 'purses', id).gold - SAVINGS;
    if (spare > 0) edit(world, 'purses', id).gold -= Math.ceil(spare / 2);
    if (hq >= MAX_LEVEL) continue;
    const chance = RHYTHM[behaviour].growth / 7 / (1 + hq / SLOWER);
    if (chance && roll(world) < chance) edit(world, 'commanders', id).hq += 1;
  }
}
