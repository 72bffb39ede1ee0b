import { sectorName } from '../../ground/geography.ts';
import { player, teamOf, tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { isScored } from '../../territory/season/rules.ts';
import { frontBonus } from '../command-post/fronts.ts';
import { cancel, close, columnsOf, connected } from './columns.ts';
import type { Camp, CityAward, CityColumn, CityOffensive } from './rules.ts';
import {
  CONTROL,
  COUNTER,
  GARRISON,
  LOSSES,
  MOVES,
  POINTS,
  RESERVE,
  SUPPORT,
  SUPPORTERS,
  SUPPORT_REWARD,
  TURN,
  TURNS,
  WALL,
  phases,
} from './tables.ts';

/** Garrison and walls of the city as it stands now. They count until contact. */
export function fortify(w: World, war: CityOffensive, s: EngineServices): void {
  const tile = tileOf(w, war.tile);
  war.fort = Math.round(GARRISON * s.defense(w, tile));
  war.wallBonus = WALL * (tile.level - 1);
}

/** Contact at the end of the approach, and the start of each battle phase. */
export function beginTurn(w: World, war: CityOffensive, s: EngineServices): void {
  if (war.phase === 'march') {
    if (!connected(w, war)) {
      cancel(w, war, 'cut', s);
      return;
    }
    fortify(w, war, s);
    war.outposts = {
      attack: frontBonus(w, war.attack, war.tile),
      defense: frontBonus(w, war.defense, war.tile),
    };
  }
  war.phase = 'fight';
  war.start = w.time;
  war.end = w.time + TURN;
  war.votes = [];
  war.fallback = [move(w, s), move(w, s)];
  const columns = columnsOf(w, war);
  for (const column of columns) {
    column.kind = phases.fight;
    column.from = war.tile;
    column.start = war.start;
    column.end = war.end;
  }
  decideComputers(w, war, columns, s);
}

function move(w: World, s: EngineServices): number {
  return Math.floor(MOVES * s.rand(w));
}

/** Computers choose before any human can vote, and know no more than the last public result. */
function decideComputers(w: World, war: CityOffensive, columns: readonly CityColumn[], s: EngineServices): void {
  const round = war.turns.length;
  const last = war.turns.at(-1);
  const decided = new Set<string>();
  for (const { id, citySide } of columns) {
    if (decided.has(id) || !player(w, id)?.bot) continue;
    decided.add(id);
    // After the first phase they often play what would have countered their opponent.
    const opponent = last && (citySide === 'attack' ? last.d : last.a);
    const choice = opponent !== undefined && s.rand(w) < 0.45 ? (opponent + 1) % MOVES : move(w, s);
    war.votes.push({ id, choice });
    if (war.spent.includes(id)) continue;
    if (round === TURNS - 1 || s.rand(w) < (round === 0 ? 1 / 3 : 1 / 2)) war.boost.push(id);
  }
}

/** The move a camp has decided: most votes, a tie goes to its earliest committed member. Null without votes. */
export function ballot(war: Pick<CityOffensive, 'votes'>, columns: readonly { id: string }[]): number | null {
  const counts = Array.from({ length: MOVES }, () => 0);
  const choices: number[] = [];
  for (const id of new Set(columns.map((column) => column.id))) {
    const vote = war.votes.find((entry) => entry.id === id);
    if (!vote) continue;
    counts[vote.choice]!++;
    choices.push(vote.choice);
  }
  const most = Math.max(...counts);
  return choices.find((choice) => counts[choice] === most) ?? null;
}

/** Power of a camp's columns. Several columns of one commander count as one supporter. */
export function force(columns: readonly { id: string; power: number }[]): number {
  const commanders = new Set(columns.map(({ id }) => id)).size;
  const power = columns.reduce((sum, column) => sum + column.power, 0);
  return Math.round(power * (1 + SUPPORT * Math.min(SUPPORTERS, commanders - 1)));
}

/** What outposts and walls make of a camp's power. */
function factor(war: CityOffensive, camp: Camp): number {
  const outposts = 1 + (war.outposts?.[camp] ?? 0) / 100;
  return camp === 'attack' ? outposts : outposts * (1 + war.wallBonus / 100);
}

/** Power of attack and defense before the moves. The garrison takes no bonus. */
export function sides(
  war: CityOffensive,
  attackers: readonly { id: string; power: number }[],
  defenders: readonly { id: string; power: number }[],
): { power: number; guard: number } {
  return {
    power: Math.round(force(attackers) * factor(war, 'attack')),
    guard: war.fort + Math.round(force(defenders) * factor(war, 'defense')),
  };
}

const counters = (move: number, other: number) => (move + 2) % MOVES === other;

/** Decides a battle phase, then opens the next one or settles the battle. */
export function resolveTurn(w: World, war: CityOffensive, s: EngineServices): void {
  const attackers = columnsOf(w, war, 'attack');
  const defenders = columnsOf(w, war, 'defense');
  const boosted = (columns: readonly CityColumn[]) =>
    columns.map(({ id, power }) => ({ id, power: war.boost.includes(id) ? power * RESERVE : power }));
  const boosts = (columns: readonly CityColumn[]) =>
    war.boost.filter((id) => columns.some((column) => column.id === id)).length;
  const { power, guard } = sides(war, boosted(attackers), boosted(defenders));
  const [first, second] = war.fallback ?? [0, 0];
  const a = ballot(war, attackers) ?? first;
  const d = ballot(war, defenders) ?? second;
  const attackPower = Math.round(counters(a, d) ? power * COUNTER : power);
  const defensePower = Math.round(counters(d, a) ? guard * COUNTER : guard);
  war.turns.push({
    a,
    d,
    attackPower,
    defensePower,
    influence: Math.round((POINTS * attackPower) / (attackPower + defensePower)),
    attackBoost: boosts(attackers),
    defenseBoost: boosts(defenders),
  });
  war.spent.push(...war.boost);
  war.boost = [];
  if (war.turns.length < TURNS) beginTurn(w, war, s);
  else settle(w, war, war.turns.reduce((sum, { influence }) => sum + influence, 0) > CONTROL, s);
}

/** What a commander brings home: his first column and the casualties of all. */
interface Share {
  column: CityColumn;
  dead: number;
  wounded: number;
}

/** Casualties, capture, rewards and reports of a decided battle. */
export function settle(w: World, war: CityOffensive, won: boolean, s: EngineServices): void {
  const tile = tileOf(w, war.tile);
  const power = s.defense(w, tile);
  const shares = new Map<string, Share>();
  for (const column of columnsOf(w, war)) {
    const victory = (column.citySide === 'attack') === won;
    const { dead, wounded } = s.casualties(
      w,
      player(w, column.id)!,
      column,
      column.count,
      victory ? LOSSES.won : LOSSES.lost,
    );
    const share = shares.get(column.id);
    if (share) {
      share.dead += dead;
      share.wounded += wounded;
    } else {
      shares.set(column.id, { column, dead, wounded });
    }
  }

  let loot: CityAward['loot'] = null;
  if (won) {
    const army = columnsOf(w, war, 'attack').find(({ id }) => id === war.leader)!.army;
    loot = s.awardTerritory(w, player(w, war.leader)!, tile, { army, power }, 0, '', '', false) ?? null;
  }

  const awards: CityAward[] = [];
  for (const [id, { column, dead, wounded }] of shares) {
    const p = player(w, id)!;
    const victory = (column.citySide === 'attack') === won;
    const claim = won && id === war.leader;
    if (victory) recordParticipation(w, war, p, column.citySide);
    const bonus = victory && !claim && paySupport(w, war, p, column.army, s);
    if (p.bot) continue;
    awards.push({ id, dead, wounded, victory, bonus, claim, loot: claim ? loot : null });
    const [fr, en] = claim ? lootText(loot) : bonus ? SUPPORT_TEXT : ['', ''];
    const sector = sectorName(war.tile, w.w);
    s.report(
      w,
      p,
      `${victory ? 'Victoire' : 'Défaite'} à ${sector} · ${wounded} blessés, ${dead} pertes${fr}`,
      `${victory ? 'Victory' : 'Defeat'} at ${sector} · ${wounded} wounded, ${dead} lost${en}`,
    );
  }
  close(w, war, won ? 'attack' : 'defense', awards, s);
}

const SUPPORT_TEXT = [
  ` · +${SUPPORT_REWARD.cores} cristaux, +${SUPPORT_REWARD.points} points`,
  ` · +${SUPPORT_REWARD.cores} crystals, +${SUPPORT_REWARD.points} points`,
];

function lootText(loot: CityAward['loot']): string[] {
  if (!loot) return [' · Butin déjà obtenu', ' · Loot already collected'];
  const { food, metal, cores } = loot;
  return [
    ` · +${food} vivres, +${metal} métal, +${cores} cristaux`,
    ` · +${food} food, +${metal} metal, +${cores} crystals`,
  ];
}

/** A victor took part in his alliance's wars; a defender only in those against the attacking side. */
function recordParticipation(w: World, war: CityOffensive, p: Commander, camp: Camp): void {
  for (const allianceWar of w.tarrowen.wars) {
    if (!isScored(w, allianceWar)) continue;
    if (camp === 'defense' && !allianceWar.sides.some(({ id }) => id === war.attack)) continue;
    const own = allianceWar.sides.find(({ id }) => id === p.alliance);
    if (own && !own.active.includes(p.id)) own.active.push(p.id);
  }
}

/** Pays a victor once a season and city. */
function paySupport(w: World, war: CityOffensive, p: Commander, army: number, s: EngineServices): boolean {
  const { paid } = w.cityFront;
  if (paid.some(({ id, tile }) => id === p.id && tile === war.tile)) return false;
  paid.push({ id: p.id, tile: war.tile });
  p.cores += SUPPORT_REWARD.cores;
  s.score(w, p, SUPPORT_REWARD.points);
  s.experience(p, teamOf(p, army), SUPPORT_REWARD.experience);
  return true;
}
