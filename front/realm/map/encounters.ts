import { inTurn } from '../../../shared/arithmetic.ts';
import type { Encounter, EncounterKind, EscortRecord, HuntCaptain, HuntRecord, RunStatus } from '../../snapshot.ts';
import { center, COLUMNS, SECTORS } from '../../ground/geometry.ts';
import { TRAILS } from '../../ground/travel.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { among, between, type Checks, listOf, number, optional, type Test, text, whole } from '../checks.ts';
import { sendHome } from '../city/city.ts';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { type Moment, schedule } from '../moments.ts';
import { pay } from '../people/commanders.ts';
import { edit, insert, list, listBy, read, remove, type Row, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Habit, Look, Scene, Turn, View } from '../subject.ts';
import { homeOf } from './armies.ts';
import { PROMISES, SLOTS, STORIES } from './encounter-tables.ts';
import { column } from './lands.ts';
import { boost, countIntervention, isFeatured } from './objective.ts';
import { openTrails } from './trails.ts';

/** Something to meet on the map: a creature, a convoy, a village, or the pack at a frontier. */
export interface Meeting extends Row {
  kind: EncounterKind;
  /** Place among the living ones; no two share it. */
  slot: number;
  /** Index of its name and line. */
  story: number;
  sector: number;
  x: number;
  y: number;
  start: number;
  end: number;
  /** Commanders who took part with success, in their order. */
  winners: number[];
  /** When a creature moves, and where to; 0 when it stays. */
  moveAt: number;
  next: number;
  /** Only of a frontier defence: the sector that the pack comes from. */
  source?: number;
  /** End of the trails and of the depot that its winners opened, or 0. */
  open?: number;
  /** Who has had a share of its depot. */
  served?: number[];
  /** The first winner's way through the fight, one list a wave, which others can join. */
  track?: number[][];
}

/** A commander's present or last run in a hunt or an escort. */
export interface Attempt extends Row {
  player: number;
  meeting: number;
  status: RunStatus;
  seed: number;
  token: string;
  /** When it began, and until when it must be finished. */
  begun?: number;
  until: number;
  /** Where it began. */
  sector: number;
  gold: number;
  life: number;
  /** Of a hunt. */
  formation?: string;
  captain?: HuntCaptain;
  track?: number[][];
  kills?: number;
  /** Of an escort. */
  crates?: number;
}

export interface Tables {
  meetings: Meeting;
  attempts: Attempt;
}

const track = optional(listOf(listOf(number)));
const kinds = among<EncounterKind>('creature', 'boss', 'convoy', 'village', 'ruins', 'resource', 'frontier');

export const tables: Checks<Tables> = {
  meetings: {
    kind: kinds,
    slot: whole,
    story: whole,
    sector: between(1, SECTORS),
    x: number,
    y: number,
    start: whole,
    end: whole,
    winners: listOf(whole),
    moveAt: whole,
    next: whole,
    source: optional(whole),
    open: optional(whole),
    served: optional(listOf(whole)),
    track,
  },
  attempts: {
    player: whole,
    meeting: whole,
    status: among<RunStatus>('active', 'won', 'lost'),
    seed: whole,
    token: text,
    begun: optional(whole),
    until: whole,
    sector: whole,
    gold: whole,
    life: whole,
    formation: optional(text),
    captain: optional(((value) => typeof value === 'object' && value !== null) as Test<HuntCaptain>),
    track,
    kills: optional(whole),
    crates: optional(whole),
  },
};

/** All encounters change together this often. */
const ROTATION = 6 * HOUR;
const STAY = 30 * MINUTE;
/** What stands for a radar's signal in the city. */
const SIGNALS: readonly EncounterKind[] = ['creature', 'boss', 'frontier', 'ruins'];
/** Encounters near somebody's home lie within so many sectors of it. */
const NEAR = 3;
/** People count as there when they were seen this lately. */
const PRESENT = 2 * DAY;

/** The sector beside this one in the same row, towards a direction. */
function beside(sector: number, direction: 1 | -1): number {
  const next = column(sector) + direction;
  return next < 0 || next >= COLUMNS ? sector - direction : sector + direction;
}

/** Where in its sector an encounter stands, clear of the land's own picture and of its cities. */
function spot(kind: EncounterKind, sector: number): { x: number; y: number } {
  const { x, y } = center(sector);
  // Creatures walk to and fro around the middle.
  if (kind === 'creature') return { x, y: y + 8 };
  return kind === 'boss' ? { x, y: y - 6 } : { x: x + (sector % 2 ? 8 : -8), y: y + 1 };
}

/** Homes of people who were here lately; on an empty server of everybody. */
export function peopleHomes({ world, time }: Scene): { x: number; y: number }[] {
  const people = list(world, 'commanders').filter(
    ({ id, account }) => account && read(world, 'purses', id).seen > time - PRESENT,
  );
  return (people.length ? people : list(world, 'commanders').slice(0, 50)).map(homeOf);
}

/** Every other encounter is near somebody who plays, the others are anywhere. */
function newPlace(world: World, slot: number, homes: { x: number; y: number }[], taken: Set<number>): number {
  for (;;) {
    let sector = 1 + rollWhole(world, SECTORS);
    if (slot % 2 && homes.length && roll(world) < 0.9) {
      const home = pick(world, homes);
      const away = (): number => rollWhole(world, 2 * NEAR + 1) - NEAR;
      const x = Math.floor(home.x / 20) + away();
      const y = Math.floor(home.y / 25) + away();
      if (x < 0 || x >= COLUMNS || y < 0 || y >= SECTORS / COLUMNS) continue;
      sector = 1 + x + COLUMNS * y;
    }
    if (taken.has(sector)) continue;
    taken.add(sector);
    return sector;
  }
}

/** Old encounters go, new ones come. */
function rotate(scene: Scene): void {
  const { world, time } = scene;
  for (const { id, kind } of list(world, 'meetings')) if (kind !== 'frontier') forget(world, id);
  const end = (Math.floor(time / ROTATION) + 1) * ROTATION;
  const homes = peopleHomes(scene);
  const taken = new Set<number>();
  SLOTS.forEach((kind, slot) => {
    const sector = newPlace(world, slot, homes, taken);
    const story = rollWhole(world, STORIES[kind].length);
    const at = { sector, ...spot(kind, sector), start: time, end, winners: [], moveAt: 0, next: 0 };
    const meeting = insert(world, 'meetings', { kind, slot, story, ...at });
    // One after the other, so that something always moves.
    if (kind === 'creature') wander(world, meeting.id, time + (slot % 3) * (STAY / 3) + STAY / 3);
  });
}

export function forget(world: World, id: number): void {
  remove(world, 'meetings', id);
  for (const attempt of listBy(world, 'attempts', 'meeting', id)) remove(world, 'attempts', attempt.id);
}

/** Plans a creature's next move, unless it goes before. */
function wander(world: World, id: number, moveAt: number): void {
  const { sector, end } = read(world, 'meetings', id);
  const stays = moveAt >= end;
  const next = stays ? 0 : beside(sector, roll(world) < 0.5 ? -1 : 1);
  Object.assign(edit(world, 'meetings', id), { moveAt: stays ? 0 : moveAt, next });
  if (!stays) schedule(world, moveAt, 'wander', id);
}

function move({ world }: Scene, { target, at }: Readonly<Moment>): void {
  const meeting = world.meetings[target];
  if (meeting?.moveAt !== at) return;
  const { next } = meeting;
  Object.assign(edit(world, 'meetings', target), { sector: next, ...spot('creature', next) });
  wander(world, target, at + STAY);
}

export const moments = { wander: move };

export const fresh = rotate;

export function hour(scene: Scene): void {
  if (scene.time % ROTATION === 0 || !list(scene.world, 'meetings').some(({ kind }) => kind !== 'frontier')) {
    rotate(scene);
  }
}

// Taking part --------------------------------------------------------------------------------------------------------

/** Its name for players: the slot stands at the end. */
export const nameOf = ({ id, slot, kind }: Readonly<Meeting>): string =>
  kind === 'frontier' ? `frontier-${id}` : `${id}-${slot}`;

/** The encounter that a player means, as long as it lasts. */
export function meetingNamed({ world, time }: Scene, name: string): Readonly<Meeting> {
  const id = Number(name.startsWith('frontier-') ? name.slice(9) : name.split('-')[0]);
  const meeting = world.meetings[id];
  must(meeting && nameOf(meeting) === name && meeting.end > time, 'Cette rencontre est terminée.');
  return meeting;
}

/**
 * Books a commander's success and pays what everybody gets for it; gold that a game's run earned comes on top. Whoever
 * completes the shared goal brings the premium to all before, and those who follow get theirs at once.
 */
export function succeed(scene: Scene, id: number, player: number): void {
  const { realm, world, time } = scene;
  const { kind, sector, winners } = read(world, 'meetings', id);
  must(!winners.includes(player), 'Participation déjà enregistrée.');
  const { goal, gold, premium, merit, goods } = PROMISES[kind];
  const all = [...winners, player];
  edit(world, 'meetings', id).winners = all;
  const featured = isFeatured(realm, time, kind);
  pay(world, player, gold + (featured ? boost(scene) : 0), merit);
  if (goods) sendHome(world, player, { goods });
  if (SIGNALS.includes(kind)) sendHome(world, player, { journal: 'solvedWorld' });
  if (featured) countIntervention(scene);
  if (all.length >= goal && premium) for (const one of all.length === goal ? all : [player]) pay(world, one, premium);
  if (kind === 'creature' || kind === 'boss') openTrails(world, sector, time + TRAILS.hunt * HOUR);
  const trail = [TRAILS.defence, TRAILS.together][all.length - 1];
  if (kind !== 'frontier' || trail === undefined) return;
  const open = time + trail * HOUR;
  edit(world, 'meetings', id).open = open;
  openTrails(world, sector, open);
}

/** Encounters that need no game: one visit, and it is done. */
export function visit(turn: Turn, name: string, sector: number): void {
  const meeting = meetingNamed(turn, name);
  must(['village', 'ruins', 'resource'].includes(meeting.kind), 'Cette rencontre se joue. Ouvre-la sur la carte.');
  must(meeting.sector === sector, 'Cette rencontre a changé de secteur.');
  succeed(turn, meeting.id, turn.me.id);
}

// What players see ---------------------------------------------------------------------------------------------------

const left = ({ until }: Readonly<Attempt>, time: number): number => Math.max(0, until - time);

function hunt(attempt: Readonly<Attempt>, time: number): HuntRecord {
  const { status, seed, token, sector, gold, life, formation = 'line', captain, track: echo, kills = 0 } = attempt;
  const record: HuntRecord = { status, seed, formation, remaining: left(attempt, time), sector, gold, kills, life };
  if (status === 'active') record.token = token;
  if (captain) record.captain = captain;
  if (echo) record.echo = echo;
  return record;
}

function escort(attempt: Readonly<Attempt>, time: number): EscortRecord {
  const { status, seed, token, gold, life, crates = 0 } = attempt;
  const record: EscortRecord = { status, seed, remaining: left(attempt, time), crates, life, gold };
  if (status === 'active') record.token = token;
  return record;
}

/** An encounter as a player sees it, with their own run in it. */
export function describe({ realm, world, me, time }: Look, meeting: Readonly<Meeting>): Encounter {
  const { id, kind, story, sector, x, y, end, winners, moveAt, next } = meeting;
  const [name, description] = inTurn(STORIES[kind], story);
  const { label, goal, reward } = PROMISES[kind];
  const mine = winners.includes(me.id);
  const encounter: Encounter = {
    id: nameOf(meeting),
    kind,
    name,
    description,
    reward,
    label,
    sector,
    x,
    y,
    end,
    goal,
    progress: winners.length,
    done: winners.length >= goal,
    can: !mine,
    reason: mine ? 'Participation enregistrée' : '',
    mine,
    featured: isFeatured(realm, time, kind),
  };
  if (next) Object.assign(encounter, { moveAt, nextSector: next });
  const attempt = listBy(world, 'attempts', 'player', me.id).find((row) => row.meeting === id);
  // A run that was not finished in time has never been.
  if (!attempt || (attempt.status === 'active' && attempt.until <= time)) return encounter;
  if (kind === 'convoy') encounter.escort = escort(attempt, time);
  else encounter.hunt = hunt(attempt, time);
  // The defender reads the whole gain, the shared premium included.
  if (kind === 'frontier' && mine && encounter.done) encounter.hunt!.gold += PROMISES.frontier.premium;
  return encounter;
}

export const view: View = {
  world: (look) => ({
    encounters: list(look.world, 'meetings')
      .filter(({ kind, end }) => kind !== 'frontier' && end > look.time)
      .map((meeting) => describe(look, meeting)),
  }),
};

// Simulated commanders -----------------------------------------------------------------------------------------------

export const habits: readonly Habit[] = [
  {
    weight: { explorer: 4, collaborative: 2, regular: 1, casual: 1, industrial: 1, scientist: 2, intensive: 2 },
    choose({ world, me, time }) {
      const open = list(world, 'meetings').filter(
        ({ kind, end, winners }) =>
          // They begin what others can finish.
          ['village', 'ruins', 'resource'].includes(kind) &&
          end > time &&
          winners.length < 2 &&
          !winners.includes(me.id),
      );
      if (!open.length) return null;
      const meeting = pick(world, open);
      return { action: 'world.encounter', id: nameOf(meeting), sector: meeting.sector };
    },
  },
];
