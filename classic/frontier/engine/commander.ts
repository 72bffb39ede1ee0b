import type { Commander, World } from '../ground/records.ts';
import * as journeys from '../missions/journeys/save-check.ts';
import { initializeProgression } from '../progression/commander-record.ts';
import * as residents from '../progression/residents/rules.ts';
import * as sorties from '../progression/sorties/rules.ts';
import * as provinces from '../territory/provinces/rules.ts';
import { missions, refreshEvents } from '../numbers/daily-challenges.ts';
import { levels } from '../ground/lookups.ts';
import { startingTown } from '../numbers/town-plots.ts';
import { BUILDINGS, HEROES, TECH } from '../ground/vocabulary.ts';

/** Seconds in which rivals leave a new commander alone. */
const GRACE = 180;

/** Fields that hold one number per hero. */
const HERO_FIELDS = ['heroes', 'stars', 'skills', 'gear', 'armor', 'scanner', 'shards'] as const;

/** A fresh commander: a human seat, a rival or a settler. The caller names it and gives it its sector. */
export function commander(w: World, id: string, home: number): Commander {
  const p = {
    id,
    home,
    garrison: { stance: 'balanced', priority: [] },
    alliance: null,
    reports: [],
    cohesionClaims: [],
    replayIds: [],
    selectedReplay: null,
    guardReady: 0,
    rallyReady: 0,
    shieldUntil: 0,
    raidsAfter: w.time + GRACE,
    score: 0,
    wins: 0,
    food: 240,
    metal: 220,
    cores: 16,
    troops: 28,
    buildings: levels(startingTown(), 1),
    heroes: { nova: 1, bram: 1, iris: 0, volt: 0, nyx: 0, atlas: 0 },
    squad: ['nova', 'bram'],
    job: null,
    training: null,
    missions: missions(),
    notice: null,
  } as unknown as Commander;
  sorties.check(p);
  initialize(w, p);
  provinces.fresh(p);
  upgradeTown(p, true);
  initializeProgression(p);
  journeys.check(p);
  residents.check(p);
  return p;
}

/** Research, presets, equipment and daily rewards; also for commanders older than these. */
export function initialize(w: World, p: Commander): void {
  p.research = levels(TECH);
  p.researchFocus = {};
  p.study = null;
  p.specialty = null;
  p.specialtyUntil = 0;
  p.formations = [[...p.squad], p.squad.slice(0, 1), p.squad.slice(-1)];
  p.formation = 0;
  for (const field of ['gear', 'armor', 'scanner', 'skills', 'shards'] as const) p[field] = levels(HEROES);
  p.looted = [];
  p.stars = Object.fromEntries(Object.entries(p.heroes).map(([id, level]) => [id, level > 0 ? 1 : 0]));
  p.tickets = 5;
  p.lastRecruit = null;
  p.lastDaily = -2;
  p.streak = 0;
  p.land = Math.max(1, Math.ceil(p.buildings.hq / 5));
  p.offline = null;
  refreshEvents(w, p);
}

/** Gives a commander the starting town's plan and every key of the building and hero maps. */
export function upgradeTown(p: Commander, fresh = false): void {
  p.layout = startingTown();
  p.buildings = { ...levels(BUILDINGS), ...p.buildings };
  for (const field of HERO_FIELDS) p[field] = { ...levels(HEROES), ...p[field] };
  for (const id of ['rex', 'mei']) {
    p.heroes[id] = Math.max(1, p.heroes[id]);
    p.stars[id] = Math.max(1, p.stars[id]);
  }
  if (!fresh) return;
  p.formations[1] = ['rex'];
  p.formations[2] = ['mei'];
}
