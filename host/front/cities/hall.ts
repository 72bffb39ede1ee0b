/**
 * What a city does for the strategic world around it. Its thread calls this between two steps; a wish that cannot be met
 * throws the sentence for the player.
 */
import { act } from '../../../classic/frontier/engine/act.ts';
import type { Order } from '../../../classic/frontier/engine/commands.ts';
import { AMONG_OTHERS } from '../../../classic/frontier/engine/orders/neighbours.ts';
import { owns } from '../../../classic/frontier/ground/lookups.ts';
import { tell } from '../../../classic/frontier/ground/messages.ts';
import {
  itemTargets,
  mobilizeWorld,
  previewWorld,
  returnWorld,
  strategicTeams,
  useCityItem,
} from '../../../classic/frontier/engine/main-front-transfers.ts';
import type { Commander, Courier, World, WorldTeam } from '../../../classic/frontier/ground/records.ts';
import { type BuildingId, BUILDINGS, HEROES, TECH } from '../../../classic/frontier/ground/vocabulary.ts';
import { useWorldJournal, worldDeed, worldLoad } from '../../../classic/frontier/missions/journal/city-mode.ts';
import { districtFree, inField } from '../../../classic/frontier/numbers/armies.ts';
import { income } from '../../../classic/frontier/numbers/economy/income.ts';
import { projects } from '../../../classic/frontier/progression/construction-crews.ts';
import { skyline } from '../../../classic/frontier/progression/plaza/rules.ts';
import { hasten } from '../../../classic/frontier/progression/timed-tasks.ts';
import * as provinces from '../../../classic/frontier/territory/provinces/rules.ts';
import { territoryChanged } from '../../../classic/frontier/territory/season/crown.ts';
import type { Delivery } from '../../../front/realm/city/books.ts';
import type { CityNote, CityWish, Deed, Goods, Lent, Team } from '../../../front/realm/city/city.ts';
import type { HuntCaptain, ItemTarget, SquadHero, WorldSquad } from '../../../front/snapshot.ts';
import { SURPLUS } from '../../../shared/city-numbers.ts';

/** The one seat of such a city, unless its commander came from elsewhere. */
export const SEAT = 'commander';

/** What the strategic side hears with every copy of the city. */
export interface Report {
  note: CityNote;
  /** The copy holds all parcels up to this number. */
  parcel: number;
  /** A battle runs, so the city stays awake. */
  fighting: boolean;
}

/** Buildings that put a surplus aside for whoever collects it. */
const PRODUCERS = { mill: 'food', foundry: 'metal', quarry: 'metal' } as const;

/** Orders that a page may still send again, perhaps after its device has slept for long. */
const ORDERS_KEPT = 200;
/** Longer lists of what soldiers are worth help nobody. */
const MOST_WORTH = 400;
const MOST_POWER = 10;

/** Makes a commander the citizen of two worlds. */
export function moveIn(w: World, p: Commander): Courier {
  useWorldJournal(w, p);
  return (p.courier ??= { parcel: 0, orders: [], surplus: {} });
}

/** Whether an order is new; from now on it is known. */
export function isNew({ orders }: Courier, id: string): boolean {
  if (orders.includes(id)) return false;
  orders.push(id);
  if (orders.length > ORDERS_KEPT) orders.shift();
  return true;
}

/** Carries out an order of the city's own screens; what happens among others happens on the main front's map. */
export function obey(w: World, p: Commander, command: Order): boolean {
  if (!AMONG_OTHERS.has(command.type)) return act(w, p.id, command);
  tell(
    w,
    p,
    'Ta cité est seule sur ces terres. Donne cet ordre sur la carte du monde.',
    'Your city stands alone on this land. Give this order on the world map.',
  );
  return true;
}

/** A city holds its headquarters and nothing else. Earlier versions let it conquer the empty land around it. */
export function giveBack(w: World): void {
  for (const p of w.players) {
    const taken = w.tiles.filter(({ id, owner }) => owner === p.id && id !== p.home);
    for (const tile of taken) {
      provinces.changed(w, tile);
      Object.assign(tile, { owner: null, level: 1 });
    }
    if (taken.length) territoryChanged(w);
    if (p.alliance) act(w, p.id, { type: 'leave' });
  }
}

/** Takes in what came home, each parcel once and in the order of their numbers. */
export function receive(w: World, p: Commander, { parcels, teams, fast }: Delivery): void {
  const courier = moveIn(w, p);
  for (const parcel of parcels) {
    if (parcel.id <= courier.parcel) continue;
    courier.parcel = parcel.id;
    if (parcel.soldiers) comeHome(p, parcel.soldiers);
    const { goods, journal, times } = parcel;
    if (goods) unload(p, journal === 'harvestedWorld' ? { ...goods, ...worldLoad(w, p, goods) } : goods);
    if (journal) worldDeed(w, p, journal satisfies Deed, times);
  }
  station(w, p, teams);
  if (!fast) delete p.fastTimers;
  else if (!p.fastTimers) {
    p.fastTimers = true;
    hasten(p, w.time);
  }
}

function comeHome(p: Commander, lent: Lent): void {
  // A city that lost its past never sent them.
  if ((p.worldAway ?? 0) >= lent.count) returnWorld(p, lent);
  p.worldTeams = p.worldTeams?.filter(({ army }) => army !== lent.team?.army);
}

function unload(p: Commander, goods: Goods): void {
  for (const kind of ['food', 'metal', 'cores', 'tickets'] as const) p[kind] += goods[kind] ?? 0;
}

/** Notes which teams serve in the world. A hero is never in two places, whatever the other side believes. */
function station(w: World, p: Commander, teams: readonly WorldTeam[]): void {
  p.worldTeams = [];
  for (const team of teams) {
    const gone = inField(w, p);
    if (!team.ids.some((id) => gone.includes(id))) p.worldTeams.push(team);
  }
}

/** Does all that an order of the strategic world wants. After an error the caller drops this world. */
export function grant(w: World, p: Commander, { soldiers, item }: CityWish): Lent | undefined {
  if (item) useItem(w, p, item);
  return soldiers && lend(w, p, soldiers);
}

function lend(w: World, p: Commander, { count, squad, back }: NonNullable<CityWish['soldiers']>): Lent {
  if (back) comeHome(p, back);
  const team = squad ? teamOf(p, squad.army) : undefined;
  const { power, roster } = mobilizeWorld(w, p, count, squad);
  if (team) p.worldTeams = [...(p.worldTeams ?? []), { army: team.army, ids: team.ids, phase: 'out' }];
  return { count, power, roster, ...(team && { team }) };
}

function teamOf(p: Commander, army: number): Team | undefined {
  const ids = p.formations[army];
  return ids && { army, name: p.formationPlans?.[army]?.name ?? '', ids: [...ids], heroes: ids.map(heroOf(p)) };
}

const heroOf =
  (p: Commander) =>
  (id: string): SquadHero => {
    const { fr, branch } = HEROES[id]!;
    return {
      id,
      name: fr,
      portrait: Object.keys(HEROES).indexOf(id),
      level: p.heroes[id]!,
      skill: branch,
      stars: p.stars[id]!,
      ability: p.skills[id]!,
      gear: p.gear[id]!,
      armor: p.armor[id]!,
      scanner: p.scanner[id]!,
    };
  };

function captainOf(p: Commander, id: string): HuntCaptain {
  const { name, level, portrait, skill, stars } = heroOf(p)(id);
  return { id, name, level, portrait, skill, power: Math.min(MOST_POWER, stars + Math.floor(level / 2)) };
}

/** A work's name outside: waking moves its start and end, but not the level that it leads to. */
const workName = (id: string, levels: Record<string, number>): string => `${id}/${(levels[id] ?? 0) + 1}`;

const targetsOf = (w: World, p: Commander): Record<'build' | 'study' | 'module', (ItemTarget & { own: string })[]> => {
  const { build, study, module } = itemTargets(w, p);
  const named = (levels: Record<string, number>) => (target: ItemTarget) => ({
    ...target,
    own: target.key,
    key: workName(target.key.split('/')[0]!, levels),
  });
  return {
    build: build.map(named(p.buildings)),
    study: study.map(named(p.research)),
    module: module.map((target) => ({ ...target, own: target.key })),
  };
};

function useItem(w: World, p: Commander, { id, target }: NonNullable<CityWish['item']>): void {
  const open = id === 'build' || id === 'study' || id === 'module' ? targetsOf(w, p)[id] : [];
  useCityItem(w, p, id, open.find(({ key }) => key === target)?.own);
}

/** All that the strategic side knows of the city until the next copy. */
export function report(w: World, p: Commander): Report {
  return { note: noteOf(w, p), parcel: p.courier?.parcel ?? 0, fighting: w.battles.length > 0 };
}

function noteOf(w: World, p: Commander): CityNote {
  const free = districtFree(w, p);
  const worth = Array.from({ length: Math.min(free, MOST_WORTH) }, (_, n) => previewWorld(w, p, n + 1, null).power);
  const squads = strategicTeams(w, p).map((team): WorldSquad => ({
    ...team,
    heroes: team.ids.map(heroOf(p)),
    active: team.army === p.formation,
    branches: team.branches.map(({ branch }) => ({ branch })),
  }));
  const { build, study, module } = targetsOf(w, p);
  const open = (targets: (ItemTarget & { own: string })[]) => targets.map(({ own: _own, ...target }) => target);
  return {
    free,
    worth,
    squads,
    captains: Object.keys(HEROES)
      .filter((id) => owns(p, id))
      .map((id) => captainOf(p, id)),
    stocks: {
      food: Math.floor(p.food),
      metal: Math.floor(p.metal),
      cores: p.cores,
      tickets: p.tickets,
      itemTargets: { build: open(build), study: open(study), module: open(module) },
      jobs: jobsOf(w, p),
      wounded: p.wounded.count,
      healing: p.healing?.count ?? 0,
      last: p.reports[0]?.fr ?? '',
    },
    hourly: hourly(w, p),
    buildings: { ...p.buildings },
    looks: skyline(p),
  };
}

function hourly(w: World, p: Commander): number {
  const { food, metal } = income(w, p);
  return Math.round(30 * (food + metal));
}

export const worksUnderWay = ({ players: [p] }: World): number => (p ? projects(p).length + (p.study ? 1 : 0) : 0);

function jobsOf(w: World, p: Commander): { name: string; seconds: number }[] {
  const works = projects(p).map(({ id, end }) => ({ name: BUILDINGS[id as BuildingId]?.fr ?? id, end }));
  if (p.study) works.push({ name: TECH[p.study.id]?.fr ?? p.study.id, end: p.study.end });
  if (p.training) works.push({ name: 'Entraînement', end: p.training.end });
  return works.map(({ name, end }) => ({ name, seconds: Math.max(0, Math.ceil(end - w.time)) }));
}

/** The surpluses that can be collected, and the seconds until the others. */
export function surplus(w: World, p: Commander) {
  const harvest: Record<string, { resource: string; amount: number }> = {};
  const harvestWait: Record<string, number> = {};
  for (const [id, resource] of Object.entries(PRODUCERS)) {
    const level = p.buildings[id] ?? 0;
    if (!level) continue;
    const wait = (p.courier?.surplus[id] ?? -Infinity) + 60 * SURPLUS.minutes - w.clock;
    if (wait > 0) harvestWait[id] = Math.ceil(wait);
    else harvest[id] = { resource, amount: SURPLUS.each * level };
  }
  return { harvest, harvestWait };
}

/** Collects a building's surplus; false when there is none. */
export function collect(w: World, p: Commander, id: unknown): boolean {
  const { harvest } = surplus(w, p);
  if (typeof id !== 'string' || !Object.hasOwn(harvest, id)) return false;
  p[PRODUCERS[id as keyof typeof PRODUCERS]] += harvest[id]!.amount;
  moveIn(w, p).surplus[id] = w.clock;
  return true;
}
