/** The war as one commander sees it. */
import type { WarState, WarWorld } from '../../snapshot.ts';
import { INVADER, roundScore } from '../../war/rules.ts';
import { MOST_POWER, ROUNDS } from '../../war/tables.ts';
import { freeSoldiers, worthOf } from '../city/city.ts';
import { DAY, dayAt, MINUTE, WEEK, weekAt, weekday, WEEKS_IN_SEASON, weekStart } from '../clock.ts';
import { armiesOf } from '../map/armies.ts';
import { keep, list, read, type Realm, type World } from '../record.ts';
import type { Look, View } from '../subject.ts';
import { actionsFor, bossLife, hasTechnology, STORY_DAYS, troopsAllowed } from './actions.ts';
import { chapterOf, contentAt } from './content.ts';
import { baseOf, infected, outbreakFor } from './outbreak.ts';
import { type Campaign, type Fighter, fighterAt, ONLY, seasonOf, type War, warNow, warOf } from './records.ts';
import {
  GOLD,
  plansFor,
  powerOf,
  roomFor,
  ROUND,
  roundRevision,
  SATURDAY,
  saturdayOf,
  servedElsewhere,
  troopsFor,
  windowAt,
} from './rounds.ts';
import { drawOf, facing, roleOf, sidesOf, summaryOf } from './scores.ts';
import { OBJECTIVE_SECTORS } from './tables.ts';

/**
 * Weekdays count from 1 for Monday, which is why SATURDAY is 6 and Saturday begins five days after
 * the start of the war. Sunday is the day of the last journal line and the day under which a
 * finished week is shown.
 */
const SUNDAY = 7;
const LEADERS = 10;

/**
 * Ranks by operations and engagements of the whole season, not of the week. Equal totals go to the
 * lower id, so the order does not flicker: totals of 9 for id 4, 12 for id 7 and 9 for id 2 give
 * 7, 2, 4. The cut comes after sorting, or the best could be missing.
 */
const leaders = (world: World, season: number, time: number): WarState['leaders'] =>
  keep(world, 'war leaders', time, MINUTE, () =>
    list(world, 'fighters')
      .filter((row) => row.season === season && row.total > 0)
      .toSorted((a, b) => b.total - a.total || a.id - b.id)
      .slice(0, LEADERS)
      .map(({ id, total }) => ({ name: read(world, 'commanders', id).name, n: total })),
  );

/**
 * A level of exactly 60 counts already. A world without an infected row has no sites to count and
 * gives 0.
 */
const sitesInCrisis = (world: World): number => infected(world)?.sites.filter(({ level }) => level >= 60).length ?? 0;

/**
 * Each part of the week has its own measure: containment scores until Friday, points of closed
 * rounds on Saturday, and on Sunday the recorded ending, which is not computed again here.
 */
function statusOf(world: World, war: Readonly<War>, day: number, self: WarWorld, enemy: WarWorld): string {
  if (day < SATURDAY) {
    const crisis = sitesInCrisis(world);
    // Comparing with === works because scores are already rounded to tenths: worlds that show the
    // same figure are also equal here, and nobody leads by an invisible fraction.
    const lead =
      self.score === enemy.score
        ? 'Les deux mondes sont à égalité'
        : self.score > enemy.score
          ? `${self.name} mène`
          : `${enemy.name} mène`;
    const sites =
      crisis > 1 ? `${crisis} foyers sont en crise` : crisis ? 'Un foyer est en crise' : 'Aucun foyer n’est en crise';
    return `${lead}. ${sites}.`;
  }
  // Own side first, which does no harm because the text is used for a tie only. When somebody
  // leads, the larger number is put first instead: 3 for self and 5 for the enemy reads "5 à 3"
  // after the enemy's name.
  const score = `${self.battle} à ${enemy.battle}`;
  if (day === SATURDAY) {
    // `rounds` counts the rounds that have begun, and the latest is still being fought. With 3
    // begun, 2 are closed, the same number that sidesOf adds up for `battle`. Before the first one
    // this is -1, which the next check covers, too.
    const closed = war.rounds - 1;
    if (closed < 1) return 'La première manche décidera des premiers points.';
    return self.battle === enemy.battle
      ? `${score} après ${closed} manche${closed > 1 ? 's' : ''}.`
      : `${self.battle > enemy.battle ? self.name : enemy.name} mène, ${Math.max(self.battle, enemy.battle)} à ${Math.min(self.battle, enemy.battle)}.`;
  }
  // A war without an ending and one that nobody won both become -1. The test has to be for a
  // negative number, not for a falsy one: the echo has id 0 and can win.
  const winner = war.ending?.winner ?? -1;
  return winner < 0
    ? 'Personne n’a combattu samedi.'
    : winner === self.id
      ? `${self.name} a gagné la semaine.`
      : `${enemy.name} a gagné la semaine.`;
}

/** How the choice stands is told only to whoever has voted. */
function journalOf(
  { realm }: Look,
  day: number,
  { week, done }: Readonly<Fighter>,
  campaign: Readonly<Campaign> | undefined,
): string[] {
  const { journal, choices } = chapterOf(realm, week);
  const [yes, no] = campaign?.story ?? [0, 0];
  // Expects options and counts in the same order and reads just the first two of each.
  const votes = ([a, b]: readonly { label: string }[], [one, other]: readonly number[]): string =>
    `${a!.label} ${one}, ${b!.label} ${other}`;
  // Lines add up over the week: none on Monday, one from Tuesday, two from Thursday, three on
  // Sunday.
  const lines = [2, 4, SUNDAY].flatMap((from, i) => (day >= from ? [journal[i]!] : []));
  // Position 2 puts the outcome after the lines of Tuesday and Thursday and before Sunday's, so
  // the journal stays in order of time. The vote lines are appended later for the same reason.
  if (day > STORY_DAYS && yes + no > 0) lines.splice(2, 0, choices[no > yes ? 1 : 0].outcome);
  if (day <= STORY_DAYS && done.includes('story')) {
    lines.push(`Ta voix est comptée · ${votes(choices, [yes, no])}. Le monde décide vendredi.`);
  }
  if (campaign && done.includes('legacy')) {
    const legacy = votes(contentAt(realm, week).legacies, campaign.legacy);
    lines.push(`Ta voix pour l’héritage est comptée · ${legacy}. La saison suivante s’en souviendra.`);
  }
  return lines;
}

/** What Saturday's closed rounds have taken: the last result of each objective. */
function occupied(realm: Realm, war: Readonly<War>, [low, high]: [WarWorld, WarWorld]): WarState['occupation'] {
  // Index of the last closed round: one less for counting from 0, one less for the round still
  // open. With 4 begun it is 2; with 1 begun it is negative, and nothing is occupied yet.
  const slot = war.rounds - 2;
  if (slot < 0) return [];
  // The lower side is always `self` here, whoever is looking, so a positive sign means `low`
  // below. Passing the sides in the viewer's order would give the territories to the wrong world.
  const rounds = { self: low, enemy: high, role: war.invader === low.id ? INVADER : '', entry: war.entry };
  const { signs } = roundScore(rounds, slot);
  return signs.flatMap((sign, i) =>
    sign
      ? [
          {
            territory: OBJECTIVE_SECTORS[i]!,
            name: chapterOf(realm, war.week).objectives[i]!,
            world: (sign > 0 ? low : high).id,
            until: war.start + WEEK,
          },
        ]
      : [],
  );
}

/**
 * Reads the wars of the whole realm, keeps the finished ones of this world and reverses the stored
 * order. Heroes are stored as a pair, the low side's first.
 */
function history(realm: Realm, own: number): WarState['history'] {
  return list(realm.common, 'wars')
    .filter(({ low, high, ending }) => ending && (low === own || high === own))
    .toReversed()
    .map((war) => ({
      season: seasonOf(war.week),
      week: (war.week % WEEKS_IN_SEASON) + 1,
      hero: war.ending!.heroes[war.low === own ? 0 : 1],
      summary: summaryOf(realm, war),
    }));
}

/**
 * Needs a finished war of the week before, else there is nothing to tell. Whoever took no part
 * still sees the result, with no deployments and 0 gold, since the spoils are searched by week and
 * not taken from the latest entry.
 */
function lastWeek(
  realm: Realm,
  own: number,
  week: number,
  fighter: Readonly<Fighter> | undefined,
): WarState['lastWeek'] {
  const war = warOf(realm, own, week - 1);
  if (!war?.ending) return undefined;
  const [self, enemy] = facing(own, war.ending.sides);
  const spoils = fighter?.past.find((past) => past.week === war.week);
  return {
    start: war.start,
    season: seasonOf(war.week),
    week: (war.week % WEEKS_IN_SEASON) + 1,
    day: SUNDAY,
    window: ROUNDS - 1,
    role: roleOf(war, own),
    entry: war.entry,
    objectives: [...chapterOf(realm, war.week).objectives],
    self,
    enemy,
    deployments: spoils?.deployments ?? [],
    summary: summaryOf(realm, war),
    gold: spoils ? spoils.global + spoils.team + spoils.personal : 0,
  };
}

/**
 * Lets the view work in a week without a war. Low id 0 belongs to no world, so sidesOf sets the
 * echo against this one; invader -1 leaves the role open, and 0 rounds mean no points, no
 * occupation and no troops to send.
 */
const quiet = (realm: Realm, world: World, time: number): Readonly<War> => ({
  id: 0,
  week: weekAt(realm, time),
  start: weekStart(realm, time),
  low: 0,
  high: world.id,
  seed: '',
  invader: -1,
  tied: false,
  rounds: 0,
  entry: [],
});

function state(look: Look): WarState {
  const { realm, world, me, time } = look;
  const war = warNow(realm, world.id, time) ?? quiet(realm, world, time);
  const { week, start } = war;
  const day = weekday(realm, time);
  const chapter = chapterOf(realm, week);
  const campaign = world.campaigns[ONLY];
  const fighter = fighterAt(world, me.id, week, dayAt(realm, time));
  // Kept in low and high order for occupied(), while the next line turns the same two objects
  // round for the viewer.
  const sides = sidesOf(realm, war, time);
  const [self, enemy] = facing(world.id, sides);
  const base = baseOf(world);
  const troops = troopsAllowed(look, war) ? troopsFor(look, war) : 0;
  // Zero on other days, which leaves `powers` empty. On Saturday zero is a real answer, guests
  // having used up their share, so `room` is sent then, too.
  const room = day === SATURDAY ? roomFor(world, me.id, war) : 0;
  const spoils = fighter.past[0];
  // An engagement musters this army and changeRound dissolves it, so it exists only while its
  // round lasts. The last deployment is the one that belongs to it, and the march needs both.
  const garrison = armiesOf(world, me.id).find(({ phase }) => phase === 'war');
  const deployed = fighter.deployments.at(-1);
  const window = day < SATURDAY ? 0 : windowAt(war);
  const elsewhere = servedElsewhere(look);
  // `nextAt` is the end of the present round on Saturday, so window 1 gives two rounds after its
  // start; on other days it is the next midnight of the war's calendar, day 3 giving the start of
  // day 4. Whoever serves another world gets neither plans nor actions, matching the refusal in
  // mustServeHere.
  return {
    start,
    day,
    season: seasonOf(week),
    week: (week % WEEKS_IN_SEASON) + 1,
    window,
    role: roleOf(war, world.id),
    entry: war.entry,
    objectives: [...chapter.objectives],
    self,
    enemy,
    deployments: fighter.deployments,
    phase: day < SATURDAY ? 'Contenir l’infection' : day === SATURDAY ? 'Guerre des mondes' : 'Bilan de la semaine',
    nextAt: day === SATURDAY ? saturdayOf(war) + (window + 1) * ROUND : start + day * DAY,
    now: time,
    story: chapter.story,
    chapter: chapter.name,
    title: chapter.title,
    status: statusOf(world, war, day, self, enemy),
    journal: journalOf(look, day, fighter, campaign),
    previous:
      campaign && campaign.heritage >= 0
        ? contentAt(realm, week - WEEKS_IN_SEASON).legacies[campaign.heritage]!.memory
        : '',
    // Without a new story the chapters of the last season begin again.
    replay: week >= WEEKS_IN_SEASON && contentAt(realm, week) === contentAt(realm, week - WEEKS_IN_SEASON),
    count: fighter.count,
    ...(elsewhere && { elsewhere }),
    // Without room there is nothing to foresee.
    powers: room ? worthOf(world, me, troops).map((worth) => Math.min(powerOf(worth), room)) : [],
    ...(room < MOST_POWER && day === SATURDAY && { room }),
    troops,
    available: freeSoldiers(world, me),
    roundRevision: day === SATURDAY ? roundRevision(war) : '',
    plans: elsewhere ? [] : plansFor(look),
    actions: elsewhere ? [] : actionsFor(look),
    outbreak: outbreakFor(look, me.id, fighter.vote, fighter.last),
    ...(day < SATURDAY && campaign && { boss: { name: chapter.boss, hits: campaign.hits, target: bossLife(base) } }),
    technology: hasTechnology(campaign, base) ? contentAt(realm, week).technology : '',
    gold: GOLD,
    ...(spoils && { loot: { global: spoils.global, team: spoils.team, personal: spoils.personal } }),
    lastWeek: lastWeek(realm, world.id, week, fighter),
    history: history(realm, world.id),
    leaders: leaders(world, seasonOf(week), time),
    relics: campaign?.relics ?? [],
    occupation: occupied(realm, war, sides),
    landmark: chapter.landmark,
    ...(garrison &&
      deployed && { march: { territory: garrison.sector, units: garrison.lent.count, power: deployed.power } }),
    draw: drawOf(war),
  };
}

export const view: View = { war: state };
