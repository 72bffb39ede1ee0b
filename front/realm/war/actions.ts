/** What a commander can do in the war, and what simulated ones do. */
import { ballot, ids as SITES, mine, RELIEF_PAY, village } from '../../outbreak/rules.ts';
import type { ActionRecord, WarAction } from '../../snapshot.ts';
import { CONTAINED } from '../../social/rules.ts';
import { forecast, roundScore } from '../../war/rules.ts';
import { LARGEST_ORDER, TECHNOLOGY } from '../../war/tables.ts';
import { contribute } from '../alliance/contributions.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { announce } from '../chat/rooms.ts';
import { noteOf, sendHome } from '../city/city.ts';
import { dayAt, weekday, WEEKS_IN_SEASON } from '../clock.ts';
import { exact, optional, whole } from '../fields.ts';
import { honour } from '../people/honours.ts';
import { edit, type World } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { Habit, Orders, Turn } from '../subject.ts';
import { chapterOf, contentAt } from './content.ts';
import { baseOf, infected, intervene, outbreakFor, relieve, repair, revisionOf, targetOf } from './outbreak.ts';
import { type Campaign, editFighter, type Fighter, fighterAt, ONLY, type War, warNow } from './records.ts';
import {
  askForTroops,
  engagementFields,
  fight,
  hasEngaged,
  mustServeHere,
  partake,
  powerOf,
  roundOrders,
  SATURDAY,
  troopsFor,
  windowAt,
} from './rounds.ts';
import { facing, roleOf, sidesOf } from './scores.ts';

const SUNDAY = 7;
const WEDNESDAY = 3;
/** The job that treats a site. */
const TREAT = 1;
/** Until this day everybody can take part in the chapter's choice. */
export const STORY_DAYS = 4;
const BOSS = 3;
/** Blows that the week's boss takes, and lessons of the season's technology, for each reference member. */
const BOSS_LIFE = 1.1;
const STUDY = 1.5;
/** What a blow calms beside a whole operation, and what the last one does for the world, in percent of all members. */
const BLOW = 0.4;
const VICTORY = 0.35;
/** Where sites and world stand on average when every simulated commander who thinks of it helps. */
const ALARM = 50;

const studyGoal = (base: number): number => Math.ceil(STUDY * base);
export const bossLife = (base: number): number => Math.ceil(BOSS_LIFE * base);
export const hasTechnology = (campaign: Readonly<Campaign> | undefined, base: number): boolean =>
  !!campaign && (campaign.learned || campaign.study >= studyGoal(base));

interface Situation {
  war: Readonly<War>;
  campaign: Readonly<Campaign>;
  fighter: Readonly<Fighter>;
  base: number;
  day: number;
}

function situation({ realm, world, me, time }: Turn): Situation | undefined {
  const war = warNow(realm, world.id, time);
  const campaign = world.campaigns[ONLY];
  if (!war || campaign?.week !== war.week) return undefined;
  const fighter = fighterAt(world, me.id, war.week, dayAt(realm, time));
  return { war, campaign, fighter, base: baseOf(world), day: weekday(realm, time) };
}

/** Everything that the commander can do now: the screen's buttons, and what an order is checked against. */
export function actionsFor(turn: Turn): WarAction[] {
  const now = situation(turn);
  if (!now) return [];
  const { war, campaign, fighter, base, day } = now;
  const { start, week } = war;
  const { jobs, legacies, technology } = contentAt(turn.realm, week);
  const chapter = chapterOf(turn.realm, week);
  const actions: WarAction[] = [];
  const offer = (label: string, kind: string, slot: number, choice?: number): void => {
    actions.push({ action: 'war.play', label, data: { kind, start, slot, ...(choice !== undefined && { choice }) } });
  };
  if (day < SATURDAY) {
    jobs[day - 1]!.forEach((label, kind) => {
      if (!fighter.today.includes(kind)) offer(label, 'event', 3 * (day - 1) + kind);
    });
    const hasWorked = fighter.today.some((kind) => kind < BOSS);
    if (hasWorked && !fighter.today.includes(BOSS) && campaign.hits < bossLife(base)) {
      offer(`Affronter ${chapter.boss}`, 'boss', day);
    }
    if (!hasTechnology(campaign, base) && !fighter.done.includes('tech')) {
      offer(`Étudier « ${technology} » · ${campaign.study} / ${studyGoal(base)}`, 'tech', day);
    }
  }
  if (day === SATURDAY && troopsAllowed(turn, war)) {
    chapter.objectives.forEach((label, choice) => offer(label, 'battle', windowAt(war), choice));
  }
  if (day === SUNDAY && !fighter.done.includes('repair')) offer('Réparer les quartiers', 'repair', day);
  if (day <= STORY_DAYS && !fighter.done.includes('story')) {
    chapter.choices.forEach(({ label }, choice) => offer(label, 'story', day, choice));
  }
  if (week % WEEKS_IN_SEASON === WEEKS_IN_SEASON - 1 && !fighter.done.includes('legacy')) {
    legacies.forEach(({ label }, choice) => offer(label, 'legacy', day, choice));
  }
  return actions;
}

export const troopsAllowed = (turn: Turn, war: Readonly<War>): boolean => war.rounds > 0 && !hasEngaged(turn, war);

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
  must(!seen || seen === revisionOf(row), 'Les foyers ont changé. Vérifie la prévision, puis confirme.');
  const site = foyer ?? targetOf(row);
  must(SITES.includes(site), 'Choisis un des treize foyers.');
  const kind = slot! % 3;
  const vote = priority ? ballot(fighter, day, site) : 0;
  const strength = hasTechnology(campaign, base) ? (100 + TECHNOLOGY) / 100 : 1;
  const receipt = intervene(turn, me.id, { site, kind, priority: vote, strength });
  const own = editFighter(world, me.id, war.week, dayAt(turn.realm, turn.time));
  own.today.push(kind);
  own.last = receipt;
  if (vote) own.vote = vote;
  partake(turn, me.id);
  honour(world, me.id, 'containment');
  contribute(turn, me.id, CONTAINED);
  if (kind === TREAT) sendHome(world, me.id, { journal: 'treatedWorld' });
}

function strike(turn: Turn): void {
  const { world, me, realm, time } = turn;
  const { base, war } = situation(turn)!;
  editFighter(world, me.id, war.week, dayAt(realm, time)).today.push(BOSS);
  const campaign = edit(world, 'campaigns', ONLY);
  campaign.hits += 1;
  relieve(world, base, BLOW);
  partake(turn, me.id);
  if (campaign.hits < bossLife(base)) return;
  relieve(world, base, VICTORY * base);
  announce(turn, `${chapterOf(turn.realm, war.week).boss} s’incline. L’infection recule partout.`);
}

/** Something that each commander does once a week. */
function once(turn: Turn, { kind, choice }: Play): void {
  const { world, me, realm, time } = turn;
  const { war, base } = situation(turn)!;
  editFighter(world, me.id, war.week, dayAt(realm, time)).done.push(kind);
  if (kind === 'repair') {
    const { choice: relieved } = outbreakFor(turn, me.id, 0, undefined)!;
    repair(world);
    return partake(turn, me.id, relieved === mine ? RELIEF_PAY : 0, relieved === village ? RELIEF_PAY : 0);
  }
  const campaign = edit(world, 'campaigns', ONLY);
  if (kind === 'tech') {
    campaign.study += 1;
    campaign.learned = hasTechnology(campaign, base);
  } else if (kind === 'story') campaign.story[choice!]! += 1;
  else campaign.legacy[choice!]! += 1;
  partake(turn, me.id);
}

/** Old pages and second clicks send what is not offered any more. */
function mustBeOffered(turn: Turn, { kind, start, slot, choice }: Play): void {
  const isOffered = actionsFor(turn).some(
    ({ data }) =>
      data.kind === kind &&
      data.start === start &&
      data.slot === slot &&
      (data.choice === undefined || data.choice === choice),
  );
  must(isOffered, 'Cette opération n’est plus proposée.');
  mustServeHere(turn);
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
    ask: (turn, fields) => (fields.kind === 'battle' ? askForTroops(turn, fields) : null),
    apply(turn, fields, lent) {
      if (fields.kind === 'battle') return fight(turn, fields, lent!);
      mustBeOffered(turn, fields);
      if (fields.kind === 'event') return operate(turn, fields);
      if (fields.kind === 'boss') return strike(turn);
      if (['tech', 'repair', 'story', 'legacy'].includes(fields.kind)) return once(turn, fields);
      return refuse('Opération inconnue.');
    },
  },
};

// Simulated commanders ------------------------------------------------------------------------------------------------

/** From 0 to 1: they come when it burns, so that a quiet week leaves something to do for people. */
const urgency = (world: World): number => {
  const { sites, level } = infected(world)!;
  const sick = sites.reduce((sum, site) => sum + site.level, 0) / sites.length;
  return 0.1 + (sick + level) / 2 / ALARM;
};

/** Treats where it burns most, or marks and supplies somewhere around; on Wednesday some help convoy or refuge. */
function job({ world }: Turn, action: WarAction, day: number) {
  const sites = infected(world)!.sites.toSorted((a, b) => b.level - a.level || a.id - b.id);
  const special = day === WEDNESDAY && roll(world) < 0.4;
  const foyer = special
    ? roll(world) < 0.5
      ? mine
      : village
    : pick(world, roll(world) < 0.5 ? sites.slice(0, 3) : sites).id;
  return { action: 'war.play' as const, ...action.data, foyer, ...(special && { priority: foyer }) };
}

/** Goes where the soldiers change the result, if that is anywhere; else where many points are. `called` ones give all. */
function engagement(turn: Turn, actions: readonly WarAction[], called: boolean) {
  const { realm, world, me, time } = turn;
  const war = warNow(realm, world.id, time)!;
  const troops = Math.min(troopsFor(turn, war), called ? LARGEST_ORDER : 10 + rollWhole(world, 40));
  if (!troops) return null;
  const [self, enemy] = facing(world.id, sidesOf(realm, war, time));
  const powers = noteOf(world, me)!.worth.slice(0, troops).map(powerOf);
  const rounds = { self, enemy, role: roleOf(war, world.id), entry: war.entry, window: windowAt(war), powers };
  const turning = actions.filter(({ data }) => {
    const { current, after } = forecast(rounds, data.choice!, troops) ?? {};
    return after && after.signs[data.choice!]! > current!.signs[data.choice!]!;
  });
  const { data } = turning.length && (called || roll(world) < 0.6) ? turning.at(-1)! : pick(world, actions);
  return { action: 'war.play' as const, ...data, troops };
}

/** Points of containment that call everybody to arms; and of Saturday's forty, so that what people won stays won. */
const ALARMING = 3;
const NARROW = 4;

/** Whether the other world does clearly better; on Saturday, as if the present round closed now. */
function isBehind({ realm, world, time }: Turn): boolean {
  const war = warNow(realm, world.id, time);
  if (!war) return false;
  const [self, enemy] = facing(world.id, sidesOf(realm, war, time));
  if (!war.rounds || war.ending) return self.score < enemy.score - ALARMING;
  const { points } = roundScore({ self, enemy, role: roleOf(war, world.id), entry: war.entry }, windowAt(war));
  return self.battle + points[0] < enemy.battle + points[1] - NARROW;
}

/** What a simulated commander does in the war; `called` ones do not wait until it burns. */
function serve(turn: Turn, called: boolean): ActionRecord | null {
  const actions = actionsFor(turn);
  const battles = actions.filter(({ data }) => data.kind === 'battle');
  if (battles.length) return engagement(turn, battles, called);
  const day = weekday(turn.realm, turn.time);
  if (!actions.length || (day < SATURDAY && !called && roll(turn.world) > urgency(turn.world))) return null;
  const action = pick(turn.world, actions);
  return action.data.kind === 'event' ? job(turn, action, day) : { action: 'war.play', ...action.data };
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
    choose: (turn) => serve(turn, isBehind(turn)),
  },
  {
    weight: {
      collaborative: 14,
      regular: 14,
      scientist: 14,
      intensive: 14,
      casual: 14,
      industrial: 14,
      conqueror: 14,
      explorer: 14,
    },
    choose: (turn) => (isBehind(turn) ? serve(turn, true) : null),
  },
];
