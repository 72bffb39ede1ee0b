import { inTurn } from '../../../shared/arithmetic.ts';
import { FAST_WAIT } from '../../../shared/city-numbers.ts';
import { passLevel } from '../../economy/rules.ts';
import {
  affinity,
  FAVOUR,
  PACE_BEHIND,
  PASS_XP,
  routes,
  sources,
  TALENT_RANKS,
  TECH_GOLD,
  TOP_SUPPORT,
  TOP_TECH,
} from '../../economy/tables.ts';
import type { EconomyState } from '../../snapshot.ts';
import { between, type Checks, flag, listOf, recordOf, shape, text, upTo, whole } from '../checks.ts';
import { noteOf } from '../city/city.ts';
import { dayAt, WEEKS_IN_SEASON } from '../clock.ts';
import { type Commander } from '../people/commanders.ts';
import { edit, insert, read, type Realm, type Row, type World, worlds } from '../record.ts';
import type { Scene, Setting, Turn } from '../subject.ts';
import { contentOf } from './content.ts';
import { STORIES, type Story } from './stories.ts';
import { cartography, FIRST_ROLE, FIRST_THEME, ROLES, shareOf, TALENTS } from './tables.ts';

/** A commander's expeditions, under the commander's number; made with the first step. */
export interface Venture extends Row {
  total: number;
  commandXP: number;
  /** End of the shared rest. */
  ready: number;
  role: number;
  switchAt: number;
  /** -1 before the first choice. */
  talent: number;
  talentAt: number;
  theme: string;
  /** Finished levels of cartography, and when the next one ends (0 without). */
  tech: number;
  research: number;
  relics: string[];
  stars: number;
  /** The next five are about this season. */
  season: number;
  xp: number;
  premium: boolean;
  /** Levels of the pass whose chest was opened. */
  opened: number[];
  studies: Record<string, number>;
  /** Closed chests of former seasons. */
  waiting: Waiting[];
  /** The rest is about this day, counted from the game's first. */
  day: number;
  sorties: number;
  /** Actions of the day, and those since the contract was accepted. */
  activity: number;
  progress: number;
  /** Accepted difficulty, or -1. */
  choice: number;
  done: boolean;
  /** Orders that were paid. */
  claimed: number[];
}

export interface Waiting {
  season: number;
  level: number;
  stars: number;
}

export interface Tables {
  ventures: Venture;
}

const isIndex = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= -1;

export const tables: Checks<Tables> = {
  ventures: {
    total: whole,
    commandXP: whole,
    ready: whole,
    role: between(0, ROLES.length - 1),
    switchAt: whole,
    talent: between(-1, TALENTS.length - 1),
    talentAt: whole,
    theme: text,
    tech: upTo(TOP_TECH),
    research: whole,
    relics: listOf(text),
    stars: whole,
    season: whole,
    xp: upTo(PASS_XP),
    premium: flag,
    opened: listOf(whole),
    studies: recordOf(whole),
    waiting: listOf(shape<Waiting>({ season: whole, level: whole, stars: whole })),
    day: whole,
    sorties: whole,
    activity: whole,
    progress: whole,
    choice: isIndex,
    done: flag,
    claimed: listOf(whole),
  },
};

const SEASON_DAYS = 7 * WEEKS_IN_SEASON;
export const seasonAt = (realm: Realm, time: number): number => Math.floor(dayAt(realm, time) / SEASON_DAYS) + 1;
export const seasonDay = (realm: Realm, time: number): number => dayAt(realm, time) % SEASON_DAYS;

const NEW_DAY = { sorties: 0, activity: 0, progress: 0, choice: -1, done: false };

const beginner = (id: number): Venture => ({
  id,
  total: 0,
  commandXP: 0,
  ready: 0,
  role: FIRST_ROLE,
  switchAt: 0,
  talent: -1,
  talentAt: 0,
  theme: FIRST_THEME.id,
  tech: 0,
  research: 0,
  relics: [],
  stars: 0,
  season: 0,
  xp: 0,
  premium: false,
  opened: [],
  studies: {},
  waiting: [],
  day: 0,
  ...NEW_DAY,
  claimed: [],
});

/** The record as it stands now: days and seasons end by themselves, and so does a research. */
export function ventureOf({ realm, world, time }: Scene, player: number): Readonly<Venture> {
  const row: Venture = { ...(world.ventures[player] ?? beginner(player)) };
  const season = seasonAt(realm, time);
  if (row.season !== season) {
    row.waiting = [...row.waiting, ...closedChests(row)];
    Object.assign(row, { season, xp: 0, premium: false, opened: [], studies: {} });
  }
  const day = dayAt(realm, time);
  if (row.day !== day) Object.assign(row, { day, ...NEW_DAY, claimed: [] });
  if (row.research && row.research <= time) {
    row.tech += 1;
    row.research = 0;
  }
  return row;
}

/** The same, to be changed at once. */
export function editVenture(scene: Scene, player: number): Venture {
  const { world } = scene;
  const now = ventureOf(scene, player);
  if (!world.ventures[player]) return insert(world, 'ventures', structuredClone(now));
  return Object.assign(edit(world, 'ventures', player), structuredClone(now));
}

const closedChests = ({ season, xp, premium, opened }: Readonly<Venture>): Waiting[] =>
  Array.from({ length: passLevel(xp) }, (_, n) => n + 1)
    .filter((level) => !opened.includes(level))
    .map((level) => ({ season, level, stars: premium ? 1 : 0 }));

/** The pass moves faster for whoever is behind its even pace. */
export const catchesUp = ({ realm, time }: Scene, xp: number): boolean =>
  xp < Math.floor((PASS_XP * seasonDay(realm, time)) / SEASON_DAYS);

/** An action counts for the day's orders, the contract and the pass. Nobody looks at a simulated commander's. */
export function exert(scene: Scene, player: number): void {
  if (!scene.world.commanders[player]?.account) return;
  const row = editVenture(scene, player);
  row.activity += 1;
  if (row.choice >= 0 && !row.done) row.progress += 1;
  climb(scene, row);
}

export const climb = (scene: Scene, row: Venture): void => {
  row.xp = Math.min(PASS_XP, row.xp + (catchesUp(scene, row.xp) ? PACE_BEHIND : 1));
};

export const storyOf = (realm: Realm, time: number): Story => inTurn(STORIES, seasonDay(realm, time));

const TIMES = ' × ';

/** Each season brings the relics of the one before: whoever wins one again has two of it. */
export function keepRelic(relics: string[], name: string): void {
  const place = relics.findIndex((entry) => entry.split(TIMES)[0] === name);
  const kept = relics[place];
  if (!kept) relics.push(name);
  else relics[place] = `${name}${TIMES}${Number(kept.split(TIMES)[1] ?? 1) + 1}`;
}

// Gains ---------------------------------------------------------------------------------------------------------------

export const talentRank = (total: number): number => TALENT_RANKS.filter((sorties) => total >= sorties).length;
const unlocked = ({ hq }: Readonly<Commander>): number => Math.min(routes.length, Math.max(1, hq));

/** Levels of the city that support a sortie for one more gold, and for one more merit. */
const GOLD_SUPPORT = 6;
const MERIT_SUPPORT = 12;

export function levelsOf(world: World, me: Readonly<Commander>): Record<(typeof sources)[number][0], number> {
  const buildings = noteOf(world, me)?.buildings ?? {};
  return Object.fromEntries(sources.map(([id]) => [id, buildings[id] ?? 0])) as ReturnType<typeof levelsOf>;
}

/** What one more sortie brings on each open route. */
export function missionsOf(turn: Turn, row: Readonly<Venture>): EconomyState['missions'] {
  const { realm, world, me } = turn;
  const content = contentOf(realm);
  const support = Object.values(levelsOf(world, me)).reduce((sum, level) => sum + Math.min(TOP_SUPPORT, level), 0);
  const talent = TALENTS[row.talent];
  const bonus = { gold: TECH_GOLD * row.tech, merit: 0 };
  const add = (part: { gold: number; merit: number } | undefined, times: number): void => {
    bonus.gold += (part?.gold ?? 0) * times;
    bonus.merit += (part?.merit ?? 0) * times;
  };
  add({ gold: Math.floor(support / GOLD_SUPPORT), merit: Math.floor(support / MERIT_SUPPORT) }, 1);
  add(talent, talentRank(row.total));
  for (const study of content.studies) add(study, row.studies[study.id] ?? 0);
  const share = shareOf(row.sorties);
  return content.routes.slice(0, unlocked(me)).map(({ gold, merit }, id) => {
    const favoured = affinity[row.role] === id;
    const reduced = (n: number): number => Math.max(1, Math.round(n * share));
    return {
      id,
      name: routes[id]!.name,
      gold: reduced(gold + bonus.gold + (favoured ? FAVOUR.gold : 0)),
      merit: reduced(merit + bonus.merit + (favoured ? FAVOUR.merit : 0)),
    };
  });
}

export function restOf(realm: Realm, { talent, total }: Readonly<Venture>): number {
  return Math.max(1, contentOf(realm).rest - (TALENTS[talent]?.rest ?? 0) * talentRank(total));
}

/** Waits of an administrator's fast mode, ms. */
const FAST = 1000 * FAST_WAIT;
export const isFast = (realm: Realm, { account }: Readonly<Commander>): boolean =>
  realm.common.seats[account]?.fast ?? false;
export const waitOf = ({ realm, me }: Turn, duration: number): number => (isFast(realm, me) ? FAST : duration);

/** Fast mode begins: a rest or a research of this account that runs ends as if it had been begun now, in that mode. */
export function hasten({ realm, time }: Setting, account: number): void {
  const soon = time + FAST;
  for (const world of worlds(realm)) {
    const row = world.ventures[realm.common.seats[account]?.commanders[world.id] ?? 0];
    if (!row) continue;
    const { ready, research } = row;
    Object.assign(edit(world, 'ventures', row.id), {
      ready: Math.min(ready, soon),
      research: Math.min(research, soon),
    });
  }
}

/** Levels of command that take ten more each than the one before; the others come at one pace, a few a week. */
const STEEP = 5;
const EACH = 30;

/** Command experience at which a level ends. */
export const experienceFor = (level: number): number =>
  5 * Math.min(level, STEEP) * (Math.min(level, STEEP) + 1) + EACH * Math.max(0, level - STEEP);

export function commandLevel(xp: number): number {
  let level = 1;
  while (xp >= experienceFor(level)) level += 1;
  return level;
}

/** Levels that laboratory and headquarters rise between two of cartography, which lasts as long as the city grows. */
const PACE = 3;

/** Cartography's next level, or null at the end. */
export function projectOf(turn: Turn, row: Readonly<Venture>): EconomyState['projects'][number] | null {
  if (row.tech >= TOP_TECH) return null;
  const { hq, lab } = levelsOf(turn.world, turn.me);
  const needed = 1 + PACE * row.tech;
  const why = [
    [row.research > 0, 'Une recherche est déjà en cours.'],
    [lab < needed, `Laboratoire niv. ${needed} requis`],
    [hq < needed, `QG niv. ${needed} requis`],
    [read(turn.world, 'purses', turn.me.id).gold < cartography(row.tech).cost, 'Il te manque de l’or.'],
  ] as const;
  const reason = why.find(([holds]) => holds)?.[1] ?? '';
  return { id: 'tech', level: row.tech, ...cartography(row.tech), reason };
}
