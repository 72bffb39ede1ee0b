/*
 * Carries the weekly contest between two worlds from opening to payout, and supplies its orders,
 * its screen state and the choices of simulated commanders. `hourTogether` drives the course: it
 * opens a war row for each world, settles from Saturday who invades, begins the rounds that are
 * due and, after the last one, stores the ending and pays the fighters. The war row is common to
 * both worlds, while each world holds its own campaign and fighter rows. `actionsFor` links the
 * rest: the screen shows its list, simulated commanders choose from it, and every order except a
 * battle is checked against it before it changes anything.
 */
import { ballot, ids as SITES, mine, village } from '../outbreak/rules.ts';
import type { WarAction, WarState, WarWorld } from '../snapshot.ts';
import { forecast, INVADER, roundScore } from '../war/war-score.ts';
import { contribute } from './alliance/contributions.ts';
import { pick, roll, rollWhole } from './chance.ts';
import { freeSoldiers, noteOf } from './city.ts';
import { DAY, dayAt, isNewWeek, WEEK, weekAt, weekday, WEEKS_IN_SEASON, weekStart } from './clock.ts';
import { pay } from './commanders.ts';
import { exact, optional, whole } from './fields.ts';
import { honour } from './honours.ts';
import { baseOf, infected, intervene, outbreakFor, relieve, repair, revisionOf, targetOf } from './outbreak.ts';
import { pairWorlds } from './pairing.ts';
import { edit, insert, keep, list, type Realm, remove, type World, worlds } from './record.ts';
import { must, refuse } from './refusal.ts';
import { announce } from './rooms.ts';
import type { Habit, Look, Orders, Scene, Stage, Turn, View } from './subject.ts';
import {
  type Campaign,
  type Ending,
  editFighter,
  type Fighter,
  fighterAt,
  OBJECTIVES,
  ONLY,
  ROUNDS,
  seasonOf,
  type War,
  warNow,
  warOf,
} from './war-records.ts';
import {
  askForTroops,
  changeRound,
  engagementFields,
  fight,
  GOLD,
  hasEngaged,
  partake,
  plannedEntry,
  plansFor,
  powerOf,
  ROUND,
  roundOrders,
  roundRevision,
  SATURDAY,
  saturdayOf,
  troopsFor,
  windowAt,
} from './war-rounds.ts';
import { containment, drawOf, sidesOf } from './war-scores.ts';
import { seasonContent } from './war-content.ts';
import { OBJECTIVE_SECTORS } from './war-tables.ts';

export { type CommonTables, commonTables, type Tables, tables } from './war-records.ts';

const SUNDAY = 7;
const WEDNESDAY = 3;
/** Until this day everybody can take part in the chapter's choice. */
const STORY_DAYS = 4;
/**
 * Stands beside the job kinds 0 to 2 in a fighter's `today` list, so `kind < BOSS` there means
 * that a real job was done.
 */
const BOSS = 3;
/** Blows that the week's boss takes, and lessons of the season's technology, for each reference member. */
const BOSS_LIFE = 1.1;
/**
 * Goals are rounded up: a base of 7 gives ceil(10.5) = 11 lessons, and ceil(7.7) = 8 blows for the
 * boss.
 */
const STUDY = 1.5;
/** What a blow calms beside a whole operation, and what the last one does for the world, in percent of all members. */
const BLOW = 0.4;
/**
 * Multiplied by the base before it reaches `relieve`, whereas `BLOW` is passed as it is. With a
 * base of 20 the last blow adds 7 to its own 0.4.
 */
const VICTORY = 0.35;
const IMPROVED = 1.15;
/** Sunday's pay: for everybody who took part, for the victory, and when two members of an alliance took part. */
const SPOILS = 20;
const PRIZE = 10;
const TOGETHER = 2;
/** What the site that won Wednesday's vote adds to a repair. */
const RELIEF_PAY = 2;
/**
 * Counted in weeks, with the limit itself kept: in week 20 a war of week 8 stays and one of week 7
 * is removed.
 */
const REMEMBERED = 12;
const LEADERS = 10;
const MINUTE = 60_000;
/** Where sites and world stand on average when every simulated commander who thinks of it helps. */
const ALARM = 50;

const contentAt = (realm: Realm, week: number) => seasonContent(realm, seasonOf(week));
const chapterOf = (realm: Realm, week: number) => contentAt(realm, week).chapters[week % WEEKS_IN_SEASON];

// The week's course ---------------------------------------------------------------------------------------------------

const NO_EFFORT = (): number[] => Array<number>(ROUNDS * OBJECTIVES).fill(0);

/** A world's own part of the week; a new season keeps only its relics. */
function openCampaign(realm: Realm, world: World, week: number): void {
  const old = world.campaigns[ONLY];
  // `openWars` runs on every call of `hourTogether`, so a campaign of the current week must be
  // left alone or its votes, hits and lessons would be lost.
  if (old?.week === week) return;
  // Also true for a world without any campaign. The lessons then start at 0; inside a season they
  // are carried from week to week.
  const isNew = !old || seasonOf(old.week) !== seasonOf(week);
  const relics = old?.relics ?? [];
  let heritage = old?.heritage ?? -1;
  // The season that has just ended turns its legacy vote into a relic. A tie goes to the first
  // choice: votes of 3 and 3 give 0, votes of 3 and 4 give 1. In other weeks the earlier
  // `heritage` is carried on, with -1 for none yet.
  if (old && isNew) {
    heritage = old.legacy[1] > old.legacy[0] ? 1 : 0;
    relics.push({ season: seasonOf(old.week), name: contentAt(realm, old.week).legacies[heritage].relic });
  }
  // A world has a single campaign row, under the id `ONLY`, so the old one makes room before the
  // new one is inserted.
  if (old) remove(world, 'campaigns', ONLY);
  insert(world, 'campaigns', {
    id: ONLY,
    week,
    effort: NO_EFFORT(),
    entries: Array<number>(2 * ROUNDS).fill(0),
    hits: 0,
    study: isNew ? 0 : old.study,
    story: [0, 0],
    legacy: [0, 0],
    relics: [...relics],
    heritage,
  });
}

/** Every world has a war this week; one that came too late for a partner fights the echo. */
export function openWars({ realm, time, secret }: Stage): void {
  const week = weekAt(realm, time);
  for (const world of worlds(realm)) {
    openCampaign(realm, world, week);
    // One row serves both worlds. When the loop reaches the second world of a pair, the war
    // inserted for the first is found here and no second one is made.
    if (warOf(realm, world.id, week)) continue;
    const { rival } = world.about[ONLY];
    // The rival counts only if its world exists and it has no war this week. Otherwise the
    // opponent is 0, the echo, which has no world of its own.
    const other = realm.worlds[rival] && !warOf(realm, rival, week) ? rival : 0;
    // World 5 with rival 3 gives low 3 and high 5; without a partner it gives low 0 and high 5. An
    // `invader` of -1 means undecided, which is distinct from 0, the echo.
    insert(realm.common, 'wars', {
      week,
      start: weekStart(realm, time),
      low: Math.min(world.id, other),
      high: Math.max(world.id, other),
      seed: secret(),
      invader: -1,
      tied: false,
      rounds: 0,
      entry: [],
    });
  }
}

/**
 * Gives undefined for an id without a world, such as the echo's. Callers test for it and skip that
 * side.
 */
const sceneOf = (stage: Stage, id: number): Scene | undefined =>
  stage.realm.worlds[id] && { ...stage, world: stage.realm.worlds[id] };

const nameOf = (realm: Realm, id: number): string => realm.worlds[id]?.about[ONLY].name ?? 'L’écho';

function tellBoth(stage: Stage, war: Readonly<War>, line: string): void {
  for (const id of [war.low, war.high]) {
    const scene = sceneOf(stage, id);
    if (scene) announce(scene, line);
  }
}

/** Begins the next round, or ends the last one. */
function nextRound(stage: Stage, war: Readonly<War>): void {
  const { realm } = stage;
  // `rounds` before the increase is the index of the round that now begins. When it equals
  // `ROUNDS` there is none left to begin, and this call closes the last one.
  const slot = war.rounds;
  const entry = slot < ROUNDS ? plannedEntry(realm, war, 0, slot) : -1;
  const row = edit(realm.common, 'wars', war.id);
  // A negative entry means that there is nothing to record, so `entry` can hold fewer items than
  // rounds have begun.
  if (entry >= 0) row.entry.push(entry);
  // Counts the rounds begun, plus one for the close of the last, so it ends at `ROUNDS + 1`. Code
  // that wants the last closed round therefore subtracts 2.
  row.rounds = slot + 1;
  for (const id of [war.low, war.high]) {
    const scene = sceneOf(stage, id);
    if (scene) changeRound(scene, slot);
  }
  // Comes after `changeRound` has run for both worlds and the count is raised, so the result is
  // taken from a finished last round.
  if (slot === ROUNDS) settle(stage, war);
}

/**
 * Can be called repeatedly within a week: existing wars are kept, the invader is decided once, and
 * only missing rounds are begun. Pairing comes before `openWars`, because that reads each world's
 * `rival` when it creates the rows.
 */
export function hourTogether(stage: Stage): void {
  const { realm, time } = stage;
  const week = weekAt(realm, time);
  if (isNewWeek(realm, time)) {
    pairWorlds(realm, week);
    for (const { id, week: old } of list(realm.common, 'wars')) {
      if (old < week - REMEMBERED) remove(realm.common, 'wars', id);
    }
  }
  openWars(stage);
  if (weekday(realm, time) < SATURDAY) return;
  // Wars with an ending are left out, which keeps a second payout from happening on Sunday.
  for (const war of list(realm.common, 'wars').filter((row) => row.week === week && !row.ending)) {
    // Containment is compared once, at the first run from Saturday on. The stored invader then
    // stays fixed for all the rounds, whatever the infection does later.
    if (war.invader < 0) {
      const result = containment(stage, war);
      Object.assign(edit(realm.common, 'wars', war.id), result);
      const other = war.low === result.invader ? war.high : war.low;
      tellBoth(
        stage,
        war,
        `${nameOf(realm, result.invader)} a mieux contenu la varrow et envahit ${nameOf(realm, other)}.`,
      );
    }
    // Rounds due by now: 1 as soon as Saturday starts, and floor(2.5) + 1 = 3 after two and a half
    // rounds. The cap of `ROUNDS + 1` includes the step that settles the war.
    const due = Math.min(ROUNDS + 1, Math.floor((time - saturdayOf(war)) / ROUND) + 1);
    // After a late run this catches up one round at a time, so none is skipped. The loop ends
    // because the edit in `nextRound` shows through `war`.
    while (war.rounds < due) nextRound(stage, war);
  }
}

/**
 * Rows of an earlier week and rows with a `count` of 0 are left out, so they earn neither pay nor
 * the hero's place.
 */
const fightersOf = (world: World, week: number): readonly Readonly<Fighter>[] =>
  list(world, 'fighters').filter((row) => row.week === week && row.count > 0);

/** Sunday's first moment: who won, who did most, and everybody's pay. */
function settle(stage: Stage, war: Readonly<War>): void {
  const { realm, time } = stage;
  const sides = sidesOf(realm, war, time);
  const [low, high] = sides;
  // Effort by either world is enough. Without any there is no winner, even though the invader was
  // already chosen.
  const fought = sides.some(({ effort }) => effort.some((power) => power > 0));
  const lead = low.battle - high.battle;
  // Equal battle points go to the invader, the world that did better at containment. So 12 to 12
  // is a win for the invader, and -1 is kept for a war in which nobody fought.
  const winner = fought ? (lead > 0 ? low.id : lead < 0 ? high.id : war.invader) : -1;
  // Keeps the order of `sides`, low first, which `history` relies on when it picks a hero by
  // index. On equal counts the earlier row stays, and a side without a fighter or a known
  // commander gets an empty name.
  const heroes = sides.map(({ id }) => {
    const world = realm.worlds[id];
    const best =
      world &&
      fightersOf(world, war.week).reduce<Readonly<Fighter> | null>(
        (top, row) => (!top || row.count > top.count ? row : top),
        null,
      );
    return best ? (world.commanders[best.id]?.name ?? '') : '';
  });
  const ending: Ending = { winner, sides, heroes };
  // Has to be stored before `tellBoth` below, since `summaryOf` reads the ending from the war row.
  edit(realm.common, 'wars', war.id).ending = ending;
  for (const { id } of sides) {
    const scene = sceneOf(stage, id);
    if (scene) reward(scene, war.week, winner === id);
  }
  tellBoth(stage, war, summaryOf(realm, war));
}

function reward({ realm, world, time }: Scene, week: number, won: boolean): void {
  // Fighters whose commander is gone are dropped first, because both loops below read
  // `world.commanders[id]` without a check.
  const fighters = fightersOf(world, week).filter(({ id }) => world.commanders[id]);
  const sides = new Map<number, number>();
  for (const { id } of fighters) {
    const { alliance } = world.commanders[id];
    sides.set(alliance, (sides.get(alliance) ?? 0) + 1);
  }
  for (const { id, count, deployments } of fighters) {
    const { alliance } = world.commanders[id];
    // An alliance of 0 means none, so commanders without one get no team prize, however many of
    // them fought.
    const team = alliance && sides.get(alliance)! >= TOGETHER ? PRIZE : 0;
    const global = SPOILS + (won ? PRIZE : 0);
    const row = editFighter(world, id, weekAt(realm, time), dayAt(realm, time));
    // Newest first, two at most. On Sunday the first entry is the week just closed, and the second
    // is still needed for the report of the week before.
    row.past = [{ week, global, team, personal: count, deployments }, ...row.past].slice(0, 2);
    row.wars += 1;
    // For a winner with a `count` of 4 and an ally who also fought: 20 + 10, then 10 for the team,
    // then 4, makes 44. The row sums up the same amount that `pay` hands over.
    row.gold += global + team + count;
    pay(world, id, global + team + count);
  }
}

/**
 * Writes the decimal comma of French: 57.5 becomes "57,5".
 */
const points = (n: number): string => `${n}`.replace('.', ',');

/** One sentence for both worlds. */
export function summaryOf(realm: Realm, war: Readonly<War>): string {
  // Needs a settled war; callers check for `ending` or have just stored it.
  const { winner, sides } = war.ending!;
  // Puts the winner first. With no winner, -1 matches neither side and the stored order stays.
  const [first, second] = winner === sides[1].id ? [sides[1], sides[0]] : sides;
  const contained = `Confinement ${points(first.score)} à ${points(second.score)}.`;
  if (winner < 0) return `${first.name} et ${second.name} sont restés chez eux. ${contained}`;
  // Equal points with a winner can only come from the tie rule in `settle`, so the sentence then
  // names containment as the reason.
  const how =
    first.battle === second.battle
      ? `l’emporte par son confinement, ${first.battle} partout en guerre`
      : `l’emporte ${first.battle} à ${second.battle}`;
  const role = war.invader === winner ? `envahit ${second.name} et` : `repousse ${second.name} et`;
  return `${nameOf(realm, winner)} ${role} ${how}. ${contained}`;
}

/**
 * Removes fighter and reserve rows whose commander no longer exists. Fighter rows are keyed by the
 * commander's id, reserves by an id of their own with the commander in `player`. `leaders` depends
 * on this, as it reads the commander's name without a check.
 */
export function mend({ world }: Scene): void {
  for (const { id } of list(world, 'fighters')) if (!world.commanders[id]) remove(world, 'fighters', id);
  for (const { id, player } of list(world, 'reserves')) if (!world.commanders[player]) remove(world, 'reserves', id);
}

// What a commander can do ---------------------------------------------------------------------------------------------

const studyGoal = (base: number): number => Math.ceil(STUDY * base);
const bossLife = (base: number): number => Math.ceil(BOSS_LIFE * base);
const hasTechnology = (campaign: Readonly<Campaign> | undefined, base: number): boolean =>
  !!campaign && campaign.study >= studyGoal(base);

interface Situation {
  war: Readonly<War>;
  campaign: Readonly<Campaign>;
  fighter: Readonly<Fighter>;
  base: number;
  day: number;
}

/**
 * Gives undefined when the world has no war now, or when its campaign belongs to another week.
 * `actionsFor` then offers nothing, so an order has already failed in `mustBeOffered` before
 * `operate`, `strike` or `once` read the result as present.
 */
function situation({ realm, world, me, time }: Turn): Situation | undefined {
  const war = warNow(realm, world.id, time);
  const campaign = world.campaigns[ONLY];
  if (!war || campaign?.week !== war.week) return undefined;
  const fighter = fighterAt(world, me.id, war.week, dayAt(realm, time));
  return { war, campaign, fighter, base: baseOf(world, time), day: weekday(realm, time) };
}

/** Everything that the commander can do now: the screen's buttons, and what an order is checked against. */
function actionsFor(turn: Turn): WarAction[] {
  const now = situation(turn);
  if (!now) return [];
  const { war, campaign, fighter, base, day } = now;
  const { start, week } = war;
  const { jobs, legacies } = contentAt(turn.realm, week);
  const chapter = chapterOf(turn.realm, week);
  const actions: WarAction[] = [];
  // `kind`, `start` and `slot` are what `mustBeOffered` compares, so changing their meaning here
  // invalidates the buttons of pages that are already open. `choice` is added only for actions
  // that have one.
  const offer = (label: string, kind: string, slot: number, choice?: number): void => {
    actions.push({ action: 'war.play', label, data: { kind, start, slot, ...(choice !== undefined && { choice }) } });
  };
  if (day < SATURDAY) {
    // The slot holds both day and job: the third job on Wednesday is 3 × 2 + 2 = 8, and `operate`
    // gets the job back as 8 % 3 = 2. A button kept from another day therefore no longer matches.
    jobs[day - 1].forEach((label, kind) => {
      if (!fighter.today.includes(kind)) offer(label, 'event', 3 * (day - 1) + kind);
    });
    // The boss can be struck once a day, after at least one of that day's jobs, and only while
    // blows are still needed.
    const hasWorked = fighter.today.some((kind) => kind < BOSS);
    if (hasWorked && !fighter.today.includes(BOSS) && campaign.hits < bossLife(base)) {
      offer(`Affronter ${chapter.boss}`, 'boss', day);
    }
    if (!hasTechnology(campaign, base) && !fighter.done.includes('tech')) {
      offer(`Étudier les balises à cristaux · ${campaign.study} / ${studyGoal(base)}`, 'tech', day);
    }
  }
  if (day === SATURDAY && troopsAllowed(turn, war)) {
    chapter.objectives.forEach((label, choice) => offer(label, 'battle', windowAt(war), choice));
  }
  if (day === SUNDAY && !fighter.done.includes('repair')) offer('Réparer les quartiers', 'repair', day);
  if (day <= STORY_DAYS && !fighter.done.includes('story')) {
    chapter.choices.forEach(({ label }, choice) => offer(label, 'story', day, choice));
  }
  // True in the last week of a season, on every day of it. The next season's first campaign then
  // reads these votes.
  if (week % WEEKS_IN_SEASON === WEEKS_IN_SEASON - 1 && !fighter.done.includes('legacy')) {
    legacies.forEach(({ label }, choice) => offer(label, 'legacy', day, choice));
  }
  return actions;
}

/**
 * Needs a round that has begun, and a commander who has not yet engaged according to `hasEngaged`.
 * `state` uses the same test, so the troop number on the screen and the battle buttons agree.
 */
const troopsAllowed = (turn: Turn, war: Readonly<War>): boolean => war.rounds > 0 && !hasEngaged(turn, war);

interface Play {
  kind: string;
  start?: number;
  slot?: number;
  choice?: number;
  foyer?: number;
  forecast?: string;
  priority?: number;
}

/** One of the day's three jobs, on one site. */
function operate(turn: Turn, { slot, foyer, forecast: seen, priority }: Play): void {
  const { world, me } = turn;
  const { fighter, campaign, base, day, war } = situation(turn)!;
  const row = infected(world)!;
  // The revision is the state of the sites for which the player saw a forecast. If they have
  // changed since, the order is refused before anything is written; an order without a forecast
  // skips this check.
  must(!seen || seen === revisionOf(row), 'Les foyers ont changé. Vérifie la prévision, puis confirme.');
  const site = foyer ?? targetOf(row);
  must(SITES.includes(site), 'Choisis un des treize foyers.');
  const kind = slot! % 3;
  const vote = priority ? ballot(fighter, day, site) : 0;
  // Reaching the study goal makes each later job 15 percent stronger, for the whole world.
  const strength = hasTechnology(campaign, base) ? IMPROVED : 1;
  const receipt = intervene(turn, me.id, { site, kind, priority: vote, strength });
  const own = editFighter(world, me.id, war.week, dayAt(turn.realm, turn.time));
  // Blocks the same job for the rest of the day and opens the way to the boss.
  own.today.push(kind);
  own.last = receipt;
  // Written only when a vote was cast, so a later job without one does not erase an earlier vote.
  if (vote) own.vote = vote;
  partake(turn, me.id);
  honour(world, me.id, 'containment');
  contribute(turn, me.id, 1);
}

function strike(turn: Turn): void {
  const { world, me, realm, time } = turn;
  const { base, war } = situation(turn)!;
  editFighter(world, me.id, war.week, dayAt(realm, time)).today.push(BOSS);
  const campaign = edit(world, 'campaigns', ONLY);
  campaign.hits += 1;
  relieve(world, base, BLOW);
  partake(turn, me.id);
  // With a base of 7 the goal is 8: the first seven blows stop here, and the eighth goes on to the
  // victory. From then on `actionsFor` offers no more blows at that base.
  if (campaign.hits < bossLife(base)) return;
  relieve(world, base, VICTORY * base);
  announce(turn, `${chapterOf(turn.realm, war.week).boss} est vaincu. L’infection recule partout.`);
}

/** Something that each commander does once a week. */
function once(turn: Turn, { kind, choice }: Play): void {
  const { world, me, realm, time } = turn;
  const { war } = situation(turn)!;
  // The kind's own name is the mark that `actionsFor` looks for, so the two spellings must stay
  // equal.
  editFighter(world, me.id, war.week, dayAt(realm, time)).done.push(kind);
  if (kind === 'repair') {
    // The site chosen by the world's vote decides the extra pay: `mine` raises the first amount
    // given to `partake`, `village` the second, and any other result neither.
    const { choice: relieved } = outbreakFor(turn, me.id, 0, undefined)!;
    repair(world);
    return partake(turn, me.id, relieved === mine ? RELIEF_PAY : 0, relieved === village ? RELIEF_PAY : 0);
  }
  const campaign = edit(world, 'campaigns', ONLY);
  if (kind === 'tech') campaign.study += 1;
  else if (kind === 'story') campaign.story[choice!] += 1;
  else campaign.legacy[choice!] += 1;
  partake(turn, me.id);
}

/** Old pages and second clicks send what is not offered any more. */
function mustBeOffered(turn: Turn, { kind, start, slot, choice }: Play): void {
  // Builds the offers anew from the current state, so day, week and earlier acts are all checked
  // again. On Wednesday the jobs have slots 6 to 8, and Tuesday's slot 4 is refused. An order
  // without `start` or `slot` fails too, which is why `operate` may rely on `slot`.
  const isOffered = actionsFor(turn).some(
    ({ data }) =>
      data.kind === kind &&
      data.start === start &&
      data.slot === slot &&
      (data.choice === undefined || data.choice === choice),
  );
  must(isOffered, 'Cette opération n’est plus proposée.');
}

export const orders: Orders = {
  ...roundOrders,
  'war.play': {
    fields: {
      kind: exact(20),
      start: optional(whole()),
      slot: optional(whole(0, 99)),
      foyer: optional(whole(1)),
      forecast: optional(exact()),
      priority: optional(whole()),
      ...engagementFields,
    },
    // Only a battle asks for troops; `apply` then gets them as `lent`. For the other kinds the
    // answer is null.
    ask: (turn, fields) => (fields.kind === 'battle' ? askForTroops(turn, fields) : null),
    apply(turn, fields, lent) {
      // Battles leave before `mustBeOffered`, so their conditions are up to `fight`.
      if (fields.kind === 'battle') return fight(turn, fields, lent!);
      mustBeOffered(turn, fields);
      if (fields.kind === 'event') return operate(turn, fields);
      if (fields.kind === 'boss') return strike(turn);
      if (['tech', 'repair', 'story', 'legacy'].includes(fields.kind)) return once(turn, fields);
      return refuse('Opération inconnue.');
    },
  },
};

// What is seen --------------------------------------------------------------------------------------------------------

/** Low side first, or own side first. */
const facing = <T extends { id: number }>(own: number, [low, high]: readonly [T, T]): [self: T, enemy: T] =>
  low.id === own ? [low, high] : [high, low];

const roleOf = ({ invader }: Readonly<War>, own: number): string =>
  invader < 0 ? '' : invader === own ? INVADER : 'Défense';

/**
 * Equal totals are ordered by the lower id, which keeps the list steady between two readings.
 */
const leaders = (world: World, season: number, time: number): WarState['leaders'] =>
  keep(world, 'war leaders', time, MINUTE, () =>
    list(world, 'fighters')
      .filter((row) => row.season === season && row.total > 0)
      .toSorted((a, b) => b.total - a.total || a.id - b.id)
      .slice(0, LEADERS)
      .map(({ id, total }) => ({ name: world.commanders[id].name, n: total })),
  );

/**
 * Counts sites at level 60 or more, and gives 0 when the world has no outbreak row.
 */
const sitesInCrisis = (world: World): number => infected(world)?.sites.filter(({ level }) => level >= 60).length ?? 0;

/**
 * Compares containment scores until Friday, battle points on Saturday and the stored winner on
 * Sunday.
 */
function statusOf(world: World, war: Readonly<War>, day: number, self: WarWorld, enemy: WarWorld): string {
  if (day < SATURDAY) {
    const crisis = sitesInCrisis(world);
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
  const score = `${self.battle} à ${enemy.battle}`;
  if (day === SATURDAY) {
    // `rounds` includes the round still open: at 1 nothing has been decided, and at 3 two rounds
    // have closed.
    if (war.rounds < 2) return 'La première manche décidera des premiers points.';
    return self.battle === enemy.battle
      ? `${score} après ${war.rounds - 1} manches.`
      : `${self.battle > enemy.battle ? self.name : enemy.name} mène, ${Math.max(self.battle, enemy.battle)} à ${Math.min(self.battle, enemy.battle)}.`;
  }
  const winner = war.ending?.winner ?? -1;
  return winner < 0
    ? 'Personne n’a combattu samedi.'
    : winner === self.id
      ? `${self.name} a gagné la semaine.`
      : `${enemy.name} a gagné la semaine.`;
}

function journalOf(realm: Realm, week: number, day: number, campaign: Readonly<Campaign> | undefined): string[] {
  const { journal, choices } = chapterOf(realm, week);
  const [yes, no] = campaign?.story ?? [0, 0];
  // The three journal entries appear from days 2, 4 and 7.
  const lines = [2, 4, SUNDAY].flatMap((from, i) => (day >= from ? [journal[i]] : []));
  // The outcome of the vote goes in at place 2, so on Sunday it stands between the second and
  // third entries. A tie takes the first choice, and without votes there is no line.
  if (day > STORY_DAYS && yes + no > 0) lines.splice(2, 0, choices[no > yes ? 1 : 0].outcome);
  return lines;
}

/** What Saturday's closed rounds have taken: the last result of each objective. */
function occupied(realm: Realm, war: Readonly<War>, [low, high]: [WarWorld, WarWorld]): WarState['occupation'] {
  // Index of the last closed round: 3 rounds begun gives slot 1. Below 0 no round has closed, so
  // nothing is occupied.
  const slot = war.rounds - 2;
  if (slot < 0) return [];
  // The low world is put as `self` whoever is looking, so a positive sign below means that the low
  // world holds the objective. A sign of 0 leaves it with nobody.
  const rounds = { self: low, enemy: high, role: war.invader === low.id ? INVADER : '', entry: war.entry };
  const { signs } = roundScore(rounds, slot);
  return signs.flatMap((sign, i) =>
    sign
      ? [
          {
            territory: OBJECTIVE_SECTORS[i],
            name: chapterOf(realm, war.week).objectives[i],
            world: (sign > 0 ? low : high).id,
            until: war.start + WEEK,
          },
        ]
      : [],
  );
}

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

function lastWeek(
  realm: Realm,
  own: number,
  week: number,
  fighter: Readonly<Fighter> | undefined,
): WarState['lastWeek'] {
  const war = warOf(realm, own, week - 1);
  if (!war?.ending) return undefined;
  // The sides come from the stored ending, so the report shows the numbers of that moment.
  const [self, enemy] = facing(own, [war.ending.sides[0], war.ending.sides[1]]);
  // Searched by week rather than by place, because from the payout on Sunday the newest entry
  // belongs to the current week.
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
 * A war made up for display and not stored, used while the world has none. With 0 rounds it allows
 * no troops and shows no occupation, and its opponent is the echo.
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
  const sides = sidesOf(realm, war, time);
  const [self, enemy] = facing(world.id, sides);
  const base = baseOf(world, time);
  const troops = troopsAllowed(look, war) ? troopsFor(look, war) : 0;
  const spoils = fighter.past[0];
  const garrison = list(world, 'armies').find(({ player, phase }) => player === me.id && phase === 'war');
  const deployed = fighter.deployments.at(-1);
  // Before Saturday there is no running round, so the first window is shown.
  const window = day < SATURDAY ? 0 : windowAt(war);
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
    journal: journalOf(realm, week, day, campaign),
    previous:
      campaign && campaign.heritage >= 0
        ? contentAt(realm, week - WEEKS_IN_SEASON).legacies[campaign.heritage].memory
        : '',
    // The chapters begin again with every season.
    replay: week >= WEEKS_IN_SEASON,
    count: fighter.count,
    powers: day === SATURDAY ? (noteOf(world, me)?.worth ?? []).slice(0, troops).map(powerOf) : [],
    troops,
    available: freeSoldiers(world, me),
    roundRevision: day === SATURDAY ? roundRevision(war) : '',
    plans: plansFor(look),
    actions: actionsFor(look),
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

// Simulated commanders ------------------------------------------------------------------------------------------------

/** From 0 to 1: they come when it burns, so that a quiet week leaves something to do for people. */
const urgency = (world: World): number => {
  // With sites at 30 on average and the world at 20 this gives 0.1 + 25 / 50 = 0.6. The 0.1 keeps
  // a few coming even when nothing is infected.
  const { sites, level } = infected(world)!;
  const sick = sites.reduce((sum, site) => sum + site.level, 0) / sites.length;
  return 0.1 + (sick + level) / 2 / ALARM;
};

/** Treats where it burns most, or marks and supplies somewhere around; on Wednesday some help convoy or refuge. */
function job({ world }: Turn, action: WarAction, day: number) {
  const sites = infected(world)!.sites.toSorted((a, b) => b.level - a.level || a.id - b.id);
  const special = day === WEDNESDAY && roll(world) < 0.4;
  // Off the special case, half of the rolls choose among the three worst sites and the others
  // among all of them. This is why the list is sorted by level first.
  const foyer = special
    ? roll(world) < 0.5
      ? mine
      : village
    : sites[rollWhole(world, roll(world) < 0.5 ? 3 : sites.length)].id;
  // Only the special case sets a priority, which `operate` turns into a vote for that site.
  return { action: 'war.play' as const, ...action.data, foyer, ...(special && { priority: foyer }) };
}

/** Goes where the soldiers change the result, if that is anywhere; else where many points are. */
function engagement(turn: Turn, actions: readonly WarAction[]) {
  const { realm, world, me, time } = turn;
  const war = warNow(realm, world.id, time)!;
  const troops = Math.min(troopsFor(turn, war), 10 + rollWhole(world, 40));
  // Without soldiers to send, this commander does nothing in this turn.
  if (!troops) return null;
  const [self, enemy] = facing(world.id, sidesOf(realm, war, time));
  const powers = noteOf(world, me)!.worth.slice(0, troops).map(powerOf);
  const rounds = { self, enemy, role: roleOf(war, world.id), entry: war.entry, window: windowAt(war), powers };
  // Keeps the objectives whose sign would rise with these troops, from losing to level or from
  // level to winning for instance. An objective without a forecast drops out.
  const turning = actions.filter(({ data }) => {
    const { current, after } = forecast(rounds, data.choice!, troops) ?? {};
    return after && after.signs[data.choice!] > current!.signs[data.choice!];
  });
  // When such an objective exists, a roll below 0.6 takes the last of them. Otherwise any offered
  // battle may be picked, so the simulated commanders do not all go to one place.
  const { data } = turning.length && roll(world) < 0.6 ? turning.at(-1)! : pick(world, actions);
  return { action: 'war.play' as const, ...data, troops };
}

export const habits: readonly Habit[] = [
  {
    weight: {
      collaborative: 6,
      regular: 6,
      scientist: 6,
      intensive: 6,
      casual: 6,
      industrial: 5,
      conqueror: 5,
      explorer: 5,
    },
    choose(turn) {
      const actions = actionsFor(turn);
      if (!actions.length) return null;
      if (actions.some(({ data }) => data.kind === 'battle')) {
        return engagement(
          turn,
          actions.filter(({ data }) => data.kind === 'battle'),
        ) as never;
      }
      const day = weekday(turn.realm, turn.time);
      // Urgency holds commanders back only before Saturday; Sunday's repair is chosen whatever the
      // infection.
      if (day < SATURDAY && roll(turn.world) > urgency(turn.world)) return null;
      const action = pick(turn.world, actions);
      return (action.data.kind === 'event' ? job(turn, action, day) : { action: 'war.play', ...action.data }) as never;
    },
  },
];
