/*
 * Validates the freight part of a world and throws at the first breach. The players' shipping
 * records come first, then the shared board, then the trucks with their marches and teams, and
 * last the duels, which go to the league's own check. It also writes: archived duels that name an
 * unknown commander are dropped before the rest of the archive is judged. Trucks and marches are
 * compared in both directions, so neither may exist without the other.
 */
import { isList, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { everyone } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { isArenaHero } from '../league/engine.ts';
import type { ArenaFighter } from '../league/records.ts';
import * as league from '../league/save-check.ts';
import { cargo, goodsOf, fresh, pool, share } from './offers.ts';
import type { FreightTruck, ShippingRecord } from './records.ts';
import { marchOf } from './road.ts';
import { DUEL, type Good, HISTORY, MAX_DUELS, MAX_TRUCKS, OFFERS, REROLLS, TOP_GRADE, TROOPS } from './tables.ts';

/**
 * The assertion signature narrows types for the code after a call, so later lines can use fields
 * without testing them again.
 */
function demand(ok: unknown): asserts ok {
  if (!ok) throw new Error('Invalid cargo');
}

/** Checks trucks, their marches and their duels. */
export function check(w: World, s: EngineServices): void {
  for (const p of w.players) checkRecord(fresh(p));
  const board = pool(w);
  demand(isWhole(board.seed, 0) && isWhole(board.turn, 0) && Number.isFinite(board.think));
  demand(isList(board.trucks, MAX_TRUCKS) && isList(board.archive, MAX_DUELS));
  const commanders = everyone(w);
  const known = new Set(commanders.map((p) => p.id));
  // A rival that left the campaign takes its duels along; they could no longer be shown.
  board.archive = board.archive.filter((g) => g?.ids?.every((id) => known.has(id!)));

  // Shared by all checkTruck calls: owners and raiders go into one set, so a commander can have
  // one part in one truck at a time.
  const engaged = new Set<string>();
  for (const x of board.trucks) checkTruck(w, x, engaged, s);
  for (const m of w.marches) {
    if (m.kind !== 'freight' && m.kind !== 'intercept') continue;
    demand(board.trucks.some((x) => x.id === m.truck && (m.kind === 'freight' || x.raider === m.id)));
  }
  const live = board.trucks.flatMap((x) => x.fight ?? []);
  for (const g of [...live, ...board.archive]) {
    demand(g.cargo === true && g.stage === 0 && /^cargo\d+$/.test(g.id));
  }
  const players = commanders.map(({ id }) => ({ id }));
  league.check({ players, league: { live, invitations: [], archive: board.archive } });
}

function checkRecord(record: ShippingRecord): void {
  demand(isWhole(record.roll, 0, REROLLS) && isList(record.used, OFFERS));
  demand(record.used.every((id) => typeof id === 'string') && Number.isFinite(record.ready));
  demand(isWhole(record.delivered, 0) && isWhole(record.raids, 0) && isList(record.history, HISTORY));
}

function checkTruck(w: World, x: FreightTruck, engaged: Set<string>, s: EngineServices): void {
  demand(x && /^truck\d+$/.test(x.id) && w.tiles[x.tile] && !engaged.has(x.owner));
  engaged.add(x.owner);
  const m = marchOf(w, x, 'freight');
  demand(m && m.regular === TROOPS && m.grade === x.grade && m.id === x.owner && m.tile === x.tile);
  demand(Number.isFinite(x.end) && m.end === x.end && x.end > m.start);
  // A robbed truck must also be spent, while a spent one need not have been robbed.
  demand(typeof x.spent === 'boolean' && typeof x.robbed === 'boolean' && (x.spent || !x.robbed));
  demand(isWhole(x.grade, 0, TOP_GRADE) && isCargo(x));
  checkTeam(x.team, s);
  if (x.raider === null) {
    demand(!x.fight);
    return;
  }
  const chase = marchOf(w, x, 'intercept');
  const { contact } = x;
  // The owner is already in the set, so this also refuses a truck raided by its own owner.
  demand(Number.isFinite(contact) && !x.spent && !engaged.has(x.raider));
  engaged.add(x.raider);
  demand(chase && chase.regular === TROOPS && chase.id === x.raider && chase.tile === x.tile);
  demand(chase.carrier === x.owner && chase.contact === contact && contact! > chase.start);
  // With contact at 100 the chase must end at 140, and the truck may not arrive before that.
  demand(chase.end === contact! + DUEL && x.end >= chase.end);
  checkTeam(x.rivals, s);
  if (!x.fight) return;
  // Seat 0 belongs to the raider and seat 1 to the owner.
  demand(x.fight.start === contact && x.fight.ids?.[0] === x.raider && x.fight.ids[1] === x.owner);
}

function checkTeam(team: ArenaFighter[] | undefined, s: EngineServices): void {
  demand(isList(team, 5) && team.length);
  for (const u of team) {
    demand(u && isArenaHero(u.id) && Object.hasOwn(s.heroes, u.id));
    for (const n of [u.hp, u.attack, u.skill, u.tempo]) demand(isWhole(n, 0) && n > 0);
  }
}

/** The headquarters may have risen since the departure, so the cargo of any level will do. */
function isCargo(x: FreightTruck): boolean {
  if (!isRecord(x.loot)) return false;
  const size = Object.keys(x.loot).length;
  for (let hq = 1; hq <= 25; hq++) {
    const goods = goodsOf(cargo(x.grade, hq));
    // After a robbery the expected amount is what remains once the share is taken off.
    const fits = ([good, amount]: [Good, number]) => x.loot[good] === (x.robbed ? amount - share(amount) : amount);
    // The equal count rules out additional goods, and one level must explain all amounts together.
    if (goods.length === size && goods.every(fits)) return true;
  }
  return false;
}
