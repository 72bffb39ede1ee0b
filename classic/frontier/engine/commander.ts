import type { Commander, World } from '../ground/records.ts';
import { progression } from '../progression/commander-record.ts';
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

/** Records that features open when a human takes the seat; rivals have none of them. */
type Opened =
  | 'governor'
  | 'factory'
  | 'plan'
  | 'outskirts'
  | 'plaza'
  | 'astrolabe'
  | 'prestige'
  | 'veterans'
  | 'heirlooms'
  | 'front'
  | 'laneReports'
  | 'elite'
  | 'league'
  | 'shipping'
  | 'spire'
  | 'cup';

/** A fresh commander: a human seat, a rival or a settler. The caller names it and gives it its sector. */
export function commander(w: World, id: string, home: number): Commander {
  const start = {
    // The others come with `upgradeTown`.
    buildings: levels(startingTown(), 1) as Commander['buildings'],
    heroes: { nova: 1, bram: 1, iris: 0, volt: 0, nyx: 0, atlas: 0 },
    squad: ['nova', 'bram'],
  };
  const fresh: Omit<Commander, Opened | 'name' | 'color' | 'layout'> = {
    id,
    home,
    garrison: { stance: 'balanced', priority: [] },
    alliance: null,
    leaveAsked: null,
    boundUntil: 0,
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
    job: null,
    training: null,
    missions: missions(),
    notice: null,
    sorties: sorties.fresh(),
    paths: {},
    residents: {},
    ...start,
    ...development(w, start),
    ...progression(),
  };
  const p = fresh as Commander;
  provinces.fresh(p);
  upgradeTown(p, true);
  return p;
}

/** Research, presets, equipment and daily rewards of a commander who has none yet. */
export function development(w: World, { squad, heroes, buildings }: Pick<Commander, 'squad' | 'heroes' | 'buildings'>) {
  const today: Pick<Commander, 'eventDay' | 'events'> = { eventDay: -1, events: [] };
  refreshEvents(w, today);
  return {
    ...today,
    research: levels(TECH),
    researchFocus: {},
    study: null,
    specialty: null,
    specialtyUntil: 0,
    formations: [[...squad], squad.slice(0, 1), squad.slice(-1)],
    formation: 0,
    gear: levels(HEROES),
    armor: levels(HEROES),
    scanner: levels(HEROES),
    skills: levels(HEROES),
    shards: levels(HEROES),
    looted: [],
    stars: Object.fromEntries(Object.entries(heroes).map(([id, level]) => [id, level > 0 ? 1 : 0])),
    tickets: 5,
    lastRecruit: null,
    lastDaily: -2,
    streak: 0,
    land: Math.max(1, Math.ceil(buildings.hq / 5)),
    offline: null,
  };
}

/** Gives a commander the starting town's plan and every key of the building and hero maps. */
export function upgradeTown(p: Commander, fresh = false): void {
  p.layout = startingTown();
  p.buildings = { ...levels(BUILDINGS), ...p.buildings };
  for (const field of HERO_FIELDS) p[field] = { ...levels(HEROES), ...p[field] };
  for (const id of ['rex', 'mei']) {
    p.heroes[id] = Math.max(1, p.heroes[id]!);
    p.stars[id] = Math.max(1, p.stars[id]!);
  }
  if (!fresh) return;
  p.formations[1] = ['rex'];
  p.formations[2] = ['mei'];
}
