/** What a city lends to the main front and takes back, and what items bought there do in it. */
import { owns, teamOf } from '../ground/lookups.ts';
import { sum } from '../../../shared/arithmetic.ts';
import { CRATE, TOOL_MINUTES } from '../../../shared/city-numbers.ts';
import type { Commander, World } from '../ground/records.ts';
import { adjust, selectRoster, type SpecialistRoster, unitStats } from '../progression/specialists/rules.ts';
import { projects } from '../progression/construction-crews.ts';
import {
  canSend,
  districtFree,
  fieldFactor,
  type FormationEffects,
  formationEffects,
  withSquad,
  type GearSlot,
  idle,
  inField,
  lvl,
  protection,
  squadFor,
  validArmy,
} from '../numbers/armies.ts';
import { progress, workKey } from '../numbers/daily-challenges.ts';
import { MAX_GEAR } from '../numbers/economy/tables.ts';
import { complete } from './production.ts';
import { BUILDINGS, GEAR, HEROES, heroOf, TECH } from '../ground/vocabulary.ts';

// The host calls these for a city played from the main front. They are no commands: a request that cannot be met
// throws a text for the player and changes nothing.

/** A preset as the main front may borrow it. */
interface StrategicTeam extends Pick<FormationEffects, 'front' | 'attack' | 'gather' | 'branches'> {
  army: number;
  /** Name of the preset's plan, or empty. */
  name: string;
  ids: string[];
  /** Heroes of the preset who are already in the field. */
  absent: string[];
  factor: number;
  ready: boolean;
  /** Percent of each active bond. */
  bonds: number[];
}

/** Troops lent to the main front. */
interface WorldTransfer {
  count: number;
  power: number;
  roster: SpecialistRoster;
}

/** What an item bought on the main front can act on; the key names one exact job or slot level. */
interface ItemTarget {
  key: string;
  name: string;
  /** Of a running job. */
  seconds?: number;
}

/** A soldier of the city is worth at most this much on the main front. */
const MAX_WORTH = 2;

function teamFactor(p: Commander, army: number): number {
  const team = squadFor(p, army);
  const lead = sum(team.squad.map((id) => Math.min(15, lvl(team, id))));
  const scanners = sum(team.squad.map((id) => p.scanner[id]!));
  const { gather } = formationEffects(team.squad);
  return fieldFactor(team) * Math.sqrt(protection(team)) * (1 + 0.012 * lead + 0.005 * gather + 0.005 * scanners);
}

function strategicTeam(w: World, p: Commander, army: number, gone: readonly string[]): StrategicTeam {
  const ids = teamOf(p, army);
  const { front, attack, gather, bonds, branches } = formationEffects(ids);
  return {
    army,
    name: p.formationPlans?.[army]?.name ?? '',
    ids: [...ids],
    absent: ids.filter((id) => gone.includes(id)),
    factor: teamFactor(p, army),
    ready: canSend(w, p, army),
    front,
    attack,
    gather,
    bonds: bonds.map((bond) => bond.percent),
    branches,
  };
}

export function strategicTeams(w: World, p: Commander): StrategicTeam[] {
  const gone = inField(w, p);
  return p.formations.map((_, army) => strategicTeam(w, p, army, gone));
}

/** A preset by army and heroes; null sends troops without heroes, and left out the active squad leads. */
type TeamChoice = { army: number; ids: readonly string[] } | null;

/** Army and strength factor of a choice. */
function leadership(w: World, p: Commander, choice: TeamChoice | undefined): [army: number, factor: number] {
  if (choice === undefined) return [0, fieldFactor(p)];
  if (choice === null) return [0, fieldFactor(withSquad(p, []))];
  const { army, ids } = choice;
  if (!validArmy(army)) throw new Error('Choisis une escouade valide.');
  if (!canSend(w, p, army)) throw new Error('Ces héros sont déjà en mission. Choisis une autre escouade.');
  const preset = teamOf(p, army);
  if (!Array.isArray(ids) || ids.length !== preset.length || preset.some((id, i) => id !== ids[i])) {
    throw new Error('La formation a changé. Vérifie les héros avant le départ.');
  }
  return [army, teamFactor(p, army)];
}

/** What `count` troops would be worth on the main front. */
export function previewWorld(w: World, p: Commander, count: number, choice?: TeamChoice): WorldTransfer {
  if (!Number.isSafeInteger(count) || count < 1 || count > districtFree(w, p)) {
    throw new Error('Effectif indisponible dans la cité.');
  }
  const [army, factor] = leadership(w, p, choice);
  const roster = selectRoster(p, idle(w, p), army, count);
  const worth = Math.min(MAX_WORTH, unitStats(p, army, roster, count).power * factor);
  return { count, power: Math.round(count * worth), roster };
}

/** Lends the troops. Each transfer is given back once to `returnWorld`. */
export function mobilizeWorld(w: World, p: Commander, count: number, choice?: TeamChoice): WorldTransfer {
  const transfer = previewWorld(w, p, count, choice);
  for (const [key, count] of Object.entries(transfer.roster)) {
    if ((p.regiments[key] ?? 0) < count) throw new Error('Régiment indisponible.');
  }
  adjust(p.regiments, transfer.roster, -1);
  p.troops -= count;
  p.worldAway = (p.worldAway ?? 0) + count;
  return transfer;
}

export function returnWorld(p: Commander, { count, roster }: Pick<WorldTransfer, 'count' | 'roster'>): void {
  const lent = p.worldAway ?? 0;
  if (!(lent >= count)) throw new Error('Retour de district incohérent.');
  p.worldAway = lent - count;
  p.troops += count;
  adjust(p.regiments, roster);
}

type Job = Parameters<typeof workKey>[0];

const slots = Object.keys(GEAR) as GearSlot[];

const gearKey = (hero: string, slot: GearSlot, level: number): string => [hero, slot, level].join('/');

type ItemKind = 'build' | 'study' | 'module';

export function itemTargets(w: World, p: Commander): Record<ItemKind, ItemTarget[]> {
  const running = (jobs: readonly Job[], names: Record<string, { fr: string }>): ItemTarget[] =>
    jobs
      .filter((job) => job.end > w.time)
      .map((job) => ({
        key: workKey(job),
        name: Object.hasOwn(names, job.id) ? names[job.id]!.fr : job.id,
        seconds: Math.ceil(job.end - w.time),
      }));

  const gone = inField(w, p);
  const module = Object.keys(HEROES)
    .filter((id) => owns(p, id) && !gone.includes(id))
    .flatMap((id) =>
      slots
        .filter((slot) => p[slot][id]! < MAX_GEAR)
        .map((slot) => {
          const level = p[slot][id]!;
          const name = `${heroOf(id).fr} · ${GEAR[slot].fr} ${level} → ${level + 1}`;
          return { key: gearKey(id, slot, level), name };
        }),
    );
  return { build: running(projects(p), BUILDINGS), study: running(p.study ? [p.study] : [], TECH), module };
}

/** Uses an item of the main front. When it throws, the host keeps the item. */
export function useCityItem(w: World, p: Commander, id: string, target?: unknown): void {
  if (id === 'ration') {
    p.food += CRATE.food;
    p.metal += CRATE.metal;
    return;
  }
  const open = id === 'build' || id === 'study' || id === 'module' ? itemTargets(w, p)[id] : [];
  if (!open.some((entry) => entry.key === target)) {
    throw new Error('Cible indisponible ou déjà modifiée. Ton objet est conservé.');
  }
  if (id === 'module') {
    const [hero, slot] = (target as string).split('/') as [string, GearSlot];
    p[slot][hero]! += 1;
    progress(p, 'hero');
    return;
  }
  // A building and a study may share their name and times.
  const jobs = id === 'build' ? projects(p) : p.study ? [p.study] : [];
  const job = jobs.find((entry) => workKey(entry) === target);
  if (job) job.end = Math.max(w.time, job.end - 60 * TOOL_MINUTES);
  complete(w, p, w.time);
}
