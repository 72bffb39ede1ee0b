/**
 * Lets people with habits live through two seasons in the two standard worlds, with a real city behind each of them, and
 * tells by week whether there was still something to do: whether anybody spoke, fought, governed and won.
 */
import { sum } from '../../shared/arithmetic.ts';
import { CAPITAL } from '../../front/ground/geometry.ts';
import { DAY, HOUR, WEEK, weekAt, WEEKS_IN_SEASON } from '../../front/realm/clock.ts';
import type { Env } from '../../front/realm/env.ts';
import { openSecrets, person as actor, testEnv } from '../../front/realm/fixture.ts';
import { factsOf, FORTRESS_RATE } from '../../front/realm/map/lands.ts';
import { landsOf } from '../../front/realm/map/territories.ts';
import { advance, freshRealm, game, type Realm } from '../../front/realm/realm.ts';
import { list, type World } from '../../front/realm/record.ts';
import { warOf } from '../../front/realm/war/records.ts';
import { sidesOf } from '../../front/realm/war/scores.ts';
import { dice } from './dice.ts';
import { newcomer, type Person, type Stage, turnOf, visit } from './lives-person.ts';
import { SCENES } from './lives-scenes.ts';

/** What happened in the first world in a week. */
export interface Week {
  /** Remarks of simulated commanders, and how many said again in a room what was said there in the last day. */
  messages: number;
  repeated: number;
  /** Lands that changed from one alliance to another. */
  taken: number;
  /** Alliances that took the capital, in their order. */
  holders: number[];
  objective: { progress: number; goal: number };
  /** Lead of the first world when Saturday begins, and whether it won. */
  lead: number;
  won: boolean;
  /** Days on which an agreement between two alliances held. */
  treaties: number;
  /** The season's best merits among simulated commanders. */
  merits: number[];
  people: Life[];
}

interface Life {
  gold: number;
  merit: number;
  /** Levels of all heroes and of their equipment. */
  heroes: number;
  gear: number;
  headquarters: number;
  lands: number;
  /** Capitals and fortresses among them. */
  strongholds: number;
  /** Hours between two goals, on average. */
  pause: number;
}

const STEP = 3 * HOUR;
const PEACEFUL = ['allied', 'coalition', 'pact', 'trade', 'truce'];

const quiet = (): Week => ({
  messages: 0,
  repeated: 0,
  taken: 0,
  holders: [],
  objective: { progress: 0, goal: 0 },
  lead: 0,
  won: false,
  treaties: 0,
  merits: [],
  people: [],
});

/** Notes what has changed since the last look. */
function observer(realm: Realm, world: World): { look: (week: Week) => void } {
  const owners = new Map(list(world, 'lands').map(({ id, owner }) => [id, owner]));
  const said = new Map<string, number>();
  let heard = 0;
  return {
    look(week) {
      for (const { id, owner } of list(world, 'lands')) {
        const before = owners.get(id);
        if (owner === before) continue;
        owners.set(id, owner);
        if (before && owner) week.taken += 1;
        if (id === CAPITAL && owner) week.holders.push(owner);
      }
      for (const { id, world: home, player, room, text, at } of list(realm.common, 'messages')) {
        if (id <= heard) continue;
        heard = id;
        if (home !== world.id || !world.commanders[player]?.behaviour) continue;
        const line = `${room}/${text.replace(/\d+/, '#')}`;
        week.messages += 1;
        if ((said.get(line) ?? -Infinity) > at - DAY) week.repeated += 1;
        said.set(line, at);
      }
    },
  };
}

function lifeOf(scene: Stage, person: Person): Life {
  const { world, me } = turnOf(scene, person);
  const { gold, merit } = world.purses[me.id]!;
  const commander = person.city!.players[0]!;
  const lands = me.alliance ? landsOf(world, me.alliance) : [];
  const goals = person.goals.filter((at) => at > scene.env.now - WEEK).length;
  return {
    gold,
    merit,
    heroes: sum(Object.values(commander.heroes)),
    gear: sum([commander.gear, commander.armor, commander.scanner].flatMap((levels) => Object.values(levels))),
    headquarters: world.alliances[me.alliance]?.level ?? 0,
    lands: lands.length,
    strongholds: lands.filter(({ id }) => factsOf(world)[id - 1]!.rate >= FORTRESS_RATE).length,
    pause: goals ? WEEK / HOUR / goals : WEEK / HOUR,
  };
}

/** Merit that the simulated commanders have won since the season began. */
function seasonMerits(world: World, before: ReadonlyMap<number, number>): number[] {
  const won = list(world, 'purses')
    .filter(({ id }) => world.commanders[id]!.behaviour)
    .map(({ id, merit }) => merit - (before.get(id) ?? 0))
    .sort((a, b) => b - a);
  return won.slice(0, 5);
}

export function playLives(name: string, weeks: number, seed: number, tell?: (week: Week, n: number) => void): Week[] {
  const env: Env = { ...testEnv(), secret: openSecrets(seed) };
  const realm = freshRealm(env);
  const world = realm.worlds[1]!;
  const people = SCENES[name]!.map((habit, i) => newcomer(habit, actor(i + 1, habit.name)));
  const scene: Stage = { realm, env, dice: dice(seed) };
  const { start } = game(realm);
  const { look } = observer(realm, world);
  let week = quiet();
  let merits = new Map<number, number>();
  const pass = (to: number): void => {
    while (env.now < to) {
      env.now = Math.min(to, env.now + STEP);
      advance(realm, env);
      look(week);
    }
  };
  const isThere = ({ habit: { from = 0, away } }: Person, day: number): boolean =>
    day >= from && !(away && day >= away[0] && day < away[1]);

  return Array.from({ length: weeks }, (_, n) => {
    week = quiet();
    if (n % WEEKS_IN_SEASON === 0) merits = new Map(list(world, 'purses').map(({ id, merit }) => [id, merit]));
    for (let day = 7 * n; day < 7 * n + 7; day++) {
      const midnight = start + day * DAY;
      const visits = people
        .filter((person) => isThere(person, day))
        .flatMap((person) => person.habit.visits.map(([hour, minutes]) => ({ person, hour, minutes })))
        .toSorted((a, b) => a.hour - b.hour);
      for (const { person, hour, minutes } of visits) {
        pass(midnight + hour * HOUR);
        visit(scene, person, minutes);
        look(week);
      }
      if (day % 7 === 4) {
        pass(midnight + DAY - HOUR);
        const [own, other] = sidesOf(realm, warOf(realm, world.id, n)!, env.now);
        week.lead = own.score - other.score;
      }
      const treaties = list(world, 'treaties').filter(
        ({ from, to, kind }) =>
          from < to &&
          PEACEFUL.includes(kind) &&
          list(world, 'treaties').some((row) => row.from === to && row.to === from && row.kind === kind),
      );
      week.treaties += treaties.length;
      // The last hour of the week still belongs to it.
      pass(midnight + DAY - 1);
    }
    const { progress, goal } = world.quests[weekAt(realm, env.now) + 1]!;
    week.objective = { progress, goal };
    week.merits = seasonMerits(world, merits);
    week.people = people.filter(({ city }) => city).map((person) => lifeOf(scene, person));
    pass(start + (n + 1) * WEEK);
    week.won = warOf(realm, world.id, n)?.ending?.winner === world.id;
    tell?.(week, n + 1);
    return week;
  });
}

// What the command prints ---------------------------------------------------------------------------------------------

const COLUMNS: readonly [title: string, cell: (week: Week) => string | number | undefined][] = [
  ['messages', ({ messages, repeated }) => (repeated ? `${messages} (${repeated})` : messages)],
  ['lands taken', ({ taken }) => taken],
  ['capital to', ({ holders }) => holders.join(' ')],
  ['objective', ({ objective }) => `${objective.progress}/${objective.goal}`],
  ['on Friday', ({ lead }) => lead.toFixed(1)],
  ['war', ({ won }) => (won ? 'won' : 'lost')],
  ['treaties', ({ treaties }) => (treaties / 7).toFixed(1)],
  ['best merits of the season', ({ merits }) => merits.join(' ')],
  ['gold', ({ people }) => people[0]?.gold],
  ['merit', ({ people }) => people[0]?.merit],
  ['heroes', ({ people }) => people[0]?.heroes],
  ['gear', ({ people }) => people[0]?.gear],
  ['alliance', ({ people }) => people[0]?.headquarters],
  ['lands', ({ people }) => people[0]?.lands],
  ['rich', ({ people }) => people[0]?.strongholds],
  ['hours to a goal', ({ people }) => people[0]?.pause.toFixed(0)],
];
const line = (cells: readonly (string | number | undefined)[]): string =>
  cells.map((cell = '', i) => String(cell).padStart(i ? Math.max(8, 2 + COLUMNS[i - 1]![0].length) : 4)).join('');

const range = (figures: readonly number[]): string => `${Math.min(...figures)} to ${Math.max(...figures)}`;

function summary(weeks: readonly Week[]): string {
  const count = (holds: (week: Week) => boolean): string => `${weeks.filter(holds).length} of ${weeks.length}`;
  const crowned = weeks.findIndex(({ holders }) => holders.length);
  const changes = weeks.flatMap(({ holders }) => holders);
  return [
    `messages ${range(weeks.map(({ messages }) => messages))}`,
    `lands taken ${range(weeks.map(({ taken }) => taken))}`,
    crowned < 0 ? 'no capital' : `capital first in week ${crowned + 1}, ${changes.length} changes of hands`,
    `objectives ${count(({ objective }) => objective.progress >= objective.goal)}`,
    `wars ${count(({ won }) => won)}`,
  ].join(' · ');
}

/** Weeks in which the world stood still. */
const lulls = (name: string, weeks: readonly Week[]): string[] =>
  weeks.flatMap(({ messages, taken }, i) => [
    ...(messages ? [] : [`${name}, week ${i + 1}: nobody spoke.`]),
    ...(taken ? [] : [`${name}, week ${i + 1}: no land changed hands.`]),
  ]);

interface Telling {
  weeks: number;
  seed: number;
  /** One of `SCENES`; all without it. */
  scene?: string;
  tell: (text: string) => void;
}

/** Plays one scene or all of them, prints a line a week, and says what must not happen. */
export function tellLives({ weeks, seed, scene, tell }: Telling): string[] {
  return (scene ? [scene] : Object.keys(SCENES)).flatMap((name) => {
    tell(`\n${name}\n${line(['week', ...COLUMNS.map(([title]) => title)])}`);
    const lived = playLives(name, weeks, seed, (week, n) => tell(line([n, ...COLUMNS.map(([, cell]) => cell(week))])));
    tell(summary(lived));
    return lulls(name, lived);
  });
}
