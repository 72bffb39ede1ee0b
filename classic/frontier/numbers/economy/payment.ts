/**
 * What many features settle alike: what a commander pays, whom a ticket brings, and the season's points. Most features
 * get `pay`, `score` and `tally` in the engine's `services`. What things cost stands in `prices.ts`.
 */
import type { Commander, Cost, World } from '../../ground/records.ts';
import { credit } from '../../ground/sides.ts';
import type { LedgerCounter } from '../../territory/season/rules.ts';
import { everyone, faction, factions, owns } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import { rand } from '../../../../shared/random-stream.ts';
import { type BuildingId, BUILDINGS, HEROES, heroOf } from '../../ground/vocabulary.ts';
import { PARAGONS } from '../../progression/paragons/tables.ts';
import { DUPLICATE_SHARDS, SR_CHANCE, SSR_CHANCE } from './tables.ts';

/** A cost; parts left out are free, requirements left out are met. */
type Price = Partial<Cost>;

/** Takes food, metal and crystals, or leaves a notice that says what is missing. Shards are the caller's. */
export function pay(w: Pick<World, 'time'>, p: Commander, cost: Price | null | undefined): boolean {
  const missing = cost?.requires?.find(({ level, have }) => have < level);
  if (missing) {
    const { fr, en } = BUILDINGS[missing.id as BuildingId];
    return tell(
      w,
      p,
      `Termine d’abord ${fr} au niveau ${missing.level}.`,
      `Finish ${en} at level ${missing.level} first.`,
    );
  }
  if (!cost || !affordable(p, cost)) {
    return tell(w, p, 'Vérifie le niveau du QG et tes ressources.', 'Check headquarters level and resources.');
  }
  p.food -= cost.food ?? 0;
  p.metal -= cost.metal ?? 0;
  p.cores -= cost.cores ?? 0;
  return true;
}

const affordable = (p: Commander, { land = 1, lab = 1, hq = 1, food = 0, metal = 0, cores = 0 }: Price): boolean =>
  p.land >= land &&
  p.buildings.lab >= lab &&
  p.buildings.hq >= hq &&
  p.food >= food &&
  p.metal >= metal &&
  p.cores >= cores;

/** One ticket, one hero. Always takes two draws from the world's stream. */
export function recruit(w: World, p: Commander, guaranteed = false): boolean {
  if (p.tickets < 1) return false;
  p.tickets -= 1;
  const draw = rand(w);
  const rarity = guaranteed || draw < SSR_CHANCE ? 'SSR' : draw < SR_CHANCE ? 'SR' : 'R';
  const pool = Object.keys(HEROES).filter(
    (id) => heroOf(id).rarity === rarity && (owns(p, id) || !Object.hasOwn(PARAGONS, id)),
  );
  const id = pool[Math.floor(rand(w) * pool.length)]!;
  const known = owns(p, id);
  if (known) {
    p.shards[id]! += DUPLICATE_SHARDS;
  } else {
    p.heroes[id] = 1;
    p.stars[id] = 1;
  }
  w.serial += 1;
  p.lastRecruit = { id, shards: known ? DUPLICATE_SHARDS : 0, serial: w.serial };
  return true;
}

/** Makes every alliance's score the sum of its members'. Runs after each change of membership. */
export function tally(w: World): void {
  for (const alliance of factions(w)) alliance.score = 0;
  for (const p of everyone(w)) {
    const alliance = faction(w, p.alliance);
    if (alliance) alliance.score += p.score;
  }
}

/** Season points for a commander and its alliance; with a kind, the territory's ledger counts them too. */
export function score(w: World, p: Commander, n: number, kind?: LedgerCounter): void {
  p.score += n;
  const alliance = faction(w, p.alliance);
  if (alliance) alliance.score += n;
  if (kind) credit(w, p, kind, n);
}
