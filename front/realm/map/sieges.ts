import type { Attack, RampartThreat, SiegeSide, WorldBattleReport } from '../../snapshot.ts';
import { CAPITAL, SECTORS } from '../../ground/geometry.ts';
import { siegeEnded, takenBy, terrainOrder } from '../../ground/siege-orders.ts';
import { REST_MINUTES } from '../../ground/tarrowen.ts';
import { REPORTS } from '../../world/siege/tables.ts';
import { conquered } from '../alliance/contributions.ts';
import { governor } from '../alliance/government.ts';
import { announce } from '../chat/rooms.ts';
import { between, type Checks, flag, listOf, number, type Test, whole } from '../checks.ts';
import { sendHome } from '../city/city.ts';
import { MINUTE } from '../clock.ts';
import { type Finished, finished } from '../finished.ts';
import { type Moment, schedule } from '../moments.ts';
import { edit, insert, list, listBy, read, remember, remove, type Row, type World } from '../record.ts';
import type { Scene, View } from '../subject.ts';
import { armiesAt, type Army, sideOf, type SiegeRun, turnBack } from './armies.ts';
import { tell, tellAll } from './news.ts';
import { type Fighter, resolve } from './siege-combat.ts';
import { blockOf, hand, landsOf, wardensAt } from './territories.ts';

/** An alliance stands before a land that it does not hold. Whoever arrives within the minute fights together. */
export interface Siege extends Row {
  sector: number;
  alliance: number;
  due: number;
}

/** A report, kept as long as it is among the latest of a player who took part. */
export interface Battle extends Row, Omit<WorldBattleReport, 'id'> {}

export interface Tables {
  sieges: Siege;
  battles: Battle;
}

const rows = listOf(((value) => typeof value === 'object' && value !== null) as Test<never>);

export const tables: Checks<Tables> = {
  sieges: { sector: between(1, SECTORS), alliance: whole, due: whole },
  battles: {
    sector: between(1, SECTORS),
    at: whole,
    won: flag,
    atk: number,
    def: number,
    fort: whole,
    endurance: number as Test<number | undefined>,
    attack: rows,
    guards: rows,
    rounds: rows,
  },
};

/** From the first arrival to the result. */
export const SIEGE = MINUTE;
/** For whoever lost, before the way home. */
const REST = REST_MINUTES * MINUTE;
/**
 * What may still end a siege that has begun; a border or a pause no longer can, nor that others take the land first: else
 * two friends hold it for ever by taking it from each other.
 */
const CLOSED = ['alliance', 'calendar', 'capital', 'limit', 'pact'];

export const siegeOf = (world: World, sector: number, alliance: number): Readonly<Siege> | undefined =>
  listBy(world, 'sieges', 'sector', sector).find((siege) => siege.alliance === alliance);

/** The sieges that a garrison sees from its walls. */
export const siegesAgainst = (world: World, { phase, sector }: Readonly<Army>): readonly Readonly<Siege>[] =>
  phase === 'guard' ? listBy(world, 'sieges', 'sector', sector) : [];

/** What a run's percent is worth to this army. */
export const gamePoints = ({ lent }: Readonly<Army>, { bonus = 0 }: SiegeRun): number =>
  Math.round((lent.power * bonus) / 100);

/** When the siege will end that an army marches to or stands in; 0 when there will be none. */
export function assaultEnd({ realm, world, time }: Scene, army: Readonly<Army>): number {
  if (!['out', 'siege'].includes(army.phase)) return 0;
  const { sector, due } = army;
  const side = sideOf(world, army);
  const siege = siegeOf(world, sector, side);
  const { code, until } = blockOf(realm, world, side, sector, time);
  if (siege ? [...CLOSED, 'owned'].includes(code) : code && code !== 'delay') return 0;
  // Whoever comes during the pause after a capture waits before the walls.
  return siege && siege.due >= due ? siege.due : Math.max(due, until) + SIEGE;
}

/** Who marches on an alliance's lands or besieges them: one entry for each side before a land, the first result first. */
export function attacksOn(scene: Scene, alliance: number): Attack[] {
  const { world } = scene;
  const found = new Map<string, Attack>();
  for (const { id: sector } of landsOf(world, alliance)) {
    for (const army of armiesAt(world, sector)) {
      const until = assaultEnd(scene, army);
      if (!until) continue;
      const { id, name: enemy } = read(world, 'alliances', sideOf(world, army));
      const { count } = army.lent;
      const known = found.get(`${sector}/${id}`);
      if (!known) found.set(`${sector}/${id}`, { sector, enemy, count, until });
      else Object.assign(known, { count: known.count + count, until: Math.min(known.until, until) });
    }
  }
  return [...found.values()].sort((a, b) => a.until - b.until);
}

/** The rampart games that an army's commander can play. */
export const threatsTo = (world: World, army: Readonly<Army>): RampartThreat[] =>
  siegesAgainst(world, army).map(({ id, alliance, due }) => {
    const run = army.ramparts.find(({ siege }) => siege === id);
    const threat: RampartThreat = { enemy: alliance, until: due, seed: run?.seed ?? 0 };
    if (run?.token) threat.token = run.token;
    return run?.score === undefined
      ? threat
      : { ...threat, score: run.score, bonus: run.bonus ?? 0, points: gamePoints(army, run) };
  });

/** An army stands before the walls. The first of its alliance opens the siege, which may have to wait. */
export function besiege({ world, time }: Scene, army: number, alliance: number, start = time): void {
  const { sector } = read(world, 'armies', army);
  let siege = siegeOf(world, sector, alliance);
  if (!siege) {
    siege = insert(world, 'sieges', { sector, alliance, due: start + SIEGE });
    schedule(world, siege.due, 'siege', siege.id);
  }
  Object.assign(edit(world, 'armies', army), { phase: 'siege', depart: time, due: siege.due });
}

const besiegers = (world: World, { sector, alliance }: Readonly<Siege>): Readonly<Army>[] =>
  armiesAt(world, sector).filter((army) => army.phase === 'siege' && sideOf(world, army) === alliance);

/** The garrison forgets a siege that is over. */
function lift(world: World, { id, sector }: Readonly<Siege>): void {
  remove(world, 'sieges', id);
  for (const army of armiesAt(world, sector)) {
    if (!army.ramparts.some(({ siege }) => siege === id)) continue;
    const left = army.ramparts.filter(({ siege }) => siege !== id);
    edit(world, 'armies', army.id).ramparts = left;
  }
}

/** Who holds the walls against others. */
function garrisonOf(world: World, sector: number): readonly Readonly<Army>[] {
  const { owner } = read(world, 'lands', sector);
  return armiesAt(world, sector).filter((army) => army.phase === 'guard' && owner && sideOf(world, army) === owner);
}

/** A siege ends without a fight. */
function callOff(scene: Scene, siege: Readonly<Siege>): void {
  const { world } = scene;
  const { sector, alliance } = siege;
  lift(world, siege);
  if (read(world, 'lands', sector).owner === alliance) return;
  tellAll(scene, garrisonOf(world, sector), `${siegeEnded(sector)} Ta garnison tient la position.`);
}

/** After an army has left: without besiegers there is no siege. */
export function liftEmpty(scene: Scene, sector: number): void {
  for (const siege of listBy(scene.world, 'sieges', 'sector', sector)) {
    if (!besiegers(scene.world, siege).length) callOff(scene, siege);
  }
}

function fighter(world: World, army: Readonly<Army>, run: SiegeRun | undefined, game: 'assault' | 'rampart'): Fighter {
  const { count, power, team } = army.lent;
  const side: SiegeSide = {
    player: army.player,
    name: read(world, 'commanders', army.player).name,
    count,
    power: Math.round(power),
    heroes: (team?.heroes ?? []).map(({ name, skill, portrait }) => ({ name, skill, portrait })),
  };
  const points = run ? gamePoints(army, run) : 0;
  if (run?.score !== undefined) side[game] = { score: run.score, bonus: run.bonus ?? 0, points };
  return { side, plan: army.plan, points };
}

/** Whoever holds a stronghold for nobody fights by its ground, as the militia does. */
function wardens(scene: Scene, sector: number): Fighter[] {
  const count = wardensAt(scene, sector);
  const order = terrainOrder(sector);
  const side: SiegeSide = { player: 0, name: 'Garnison', count, power: count, heroes: [] };
  return count ? [{ side, plan: [order, order, order], points: 0 }] : [];
}

/** An army holds the land that it stands on. */
export function settle({ world, time }: Scene, army: number): void {
  const row = Object.assign(edit(world, 'armies', army), { phase: 'guard', depart: time, due: time });
  delete row.assault;
}

/** Whoever is still on the way to a land that others have just taken has no business there any more. */
function turnLate(scene: Scene, sector: number): void {
  const { realm, world, time } = scene;
  const winner = read(world, 'alliances', read(world, 'lands', sector).owner).name;
  for (const army of armiesAt(world, sector)) {
    const { code, text } = blockOf(realm, world, sideOf(world, army), sector, time);
    if (army.phase === 'siege' ? !CLOSED.includes(code) : army.phase !== 'out' || code !== 'protected') continue;
    turnBack(scene, army.id);
    tell(scene, army.player, `${takenBy(sector, winner)} ${text} Tes soldats font demi-tour.`);
  }
  for (const siege of listBy(world, 'sieges', 'sector', sector)) {
    if (!besiegers(world, siege).length) lift(world, siege);
  }
}

/** Nobody fights: the land is the besiegers' own by now, or closed. */
function standDown(scene: Scene, siege: Readonly<Siege>, attackers: readonly Readonly<Army>[], why: string): void {
  const { sector, alliance } = siege;
  const isOurs = read(scene.world, 'lands', sector).owner === alliance;
  callOff(scene, siege);
  for (const { id } of attackers) {
    if (isOurs) settle(scene, id);
    else turnBack(scene, id);
  }
  tellAll(
    scene,
    attackers,
    isOurs ? `Tes soldats gardent le secteur ${sector}.` : `${siegeEnded(sector)} ${why} Tes soldats rentrent.`,
  );
}

/** The winners move in. */
function capture(
  scene: Scene,
  { sector, alliance }: Readonly<Siege>,
  attackers: readonly Readonly<Army>[],
  garrison: readonly Readonly<Army>[],
): void {
  const { world, time } = scene;
  const players = attackers.map(({ player }) => player);
  const former = read(world, 'lands', sector).owner;
  hand(world, sector, alliance, time);
  if (sector === CAPITAL) {
    const { name } = read(world, 'alliances', alliance);
    announce(scene, `La capitale change de mains · ${name}. ${governor(world)!.name} gouverne le monde.`);
  }
  conquered(scene, sector, former, players);
  const together = new Set(players).size > 1;
  for (const { id, player } of attackers) {
    settle(scene, id);
    sendHome(world, player, { journal: 'wonWorld' });
    if (together) sendHome(world, player, { journal: 'alliedWorld' });
  }
  for (const { id } of garrison) turnBack(scene, id, REST);
  turnLate(scene, sector);
}

/** Only one land is free to choose: with the first one, an alliance's sieges end that do not touch it. */
function endSecondChoices(scene: Scene, alliance: number): void {
  const { realm, world, time } = scene;
  if (landsOf(world, alliance).length > 1) return;
  for (const siege of list(world, 'sieges').filter((one) => one.alliance === alliance)) {
    const { code, text } = blockOf(realm, world, alliance, siege.sector, time);
    if (code === 'border') standDown(scene, siege, besiegers(world, siege), text);
  }
}

function fight(scene: Scene, siege: Readonly<Siege>, attackers: readonly Readonly<Army>[]): void {
  const { world, time } = scene;
  const { sector } = siege;
  const { level } = read(world, 'lands', sector);
  const garrison = garrisonOf(world, sector);
  const rampartOf = ({ ramparts }: Readonly<Army>) => ramparts.find((run) => run.siege === siege.id);
  const attack = attackers.map((army) => fighter(world, army, army.assault, 'assault'));
  const guards = [
    ...wardens(scene, sector),
    ...garrison.map((army) => fighter(world, army, rampartOf(army), 'rampart')),
  ];
  const outcome = resolve(sector, level, attack, guards);
  report(world, {
    sector,
    at: time,
    fort: level,
    ...outcome,
    attack: attack.map(({ side }) => side),
    guards: guards.map(({ side }) => side),
  });
  lift(world, siege);
  const { won, atk, def } = outcome;
  const [score, defence] = [`${atk} contre ${def}`, `${def} contre ${atk}`];
  if (won) {
    capture(scene, siege, attackers, garrison);
    const risk = read(world, 'lands', sector).raided ? ' Cette terre n’est pas protégée : garde-la bien.' : '';
    tellAll(scene, attackers, `Secteur ${sector} conquis, ${score}. Tes soldats tiennent la position.${risk}`);
    tellAll(
      scene,
      garrison,
      `Secteur ${sector} perdu, ${defence}. Ta garnison rentre après ${REST_MINUTES} min de repos.`,
    );
    endSecondChoices(scene, siege.alliance);
  } else {
    for (const { id } of attackers) turnBack(scene, id, REST);
    tellAll(
      scene,
      attackers,
      `Assaut repoussé au secteur ${sector}, ${score}. Tes soldats rentrent après ${REST_MINUTES} min de repos.`,
    );
    tellAll(scene, garrison, `Secteur ${sector} défendu, ${defence}.`);
  }
}

/** A siege's minute is over. */
function decide(scene: Scene, { target, at }: Readonly<Moment>): void {
  const { realm, world, time } = scene;
  const siege = world.sieges[target];
  if (!siege || siege.due !== at) return;
  const { sector, alliance } = siege;
  const attackers = besiegers(world, siege);
  const { code, text } = blockOf(realm, world, alliance, sector, time);
  if (code === 'owned' || !attackers.length || CLOSED.includes(code)) standDown(scene, siege, attackers, text);
  else fight(scene, siege, attackers);
}

export const moments = { siege: decide };

const fought = ({ attack, guards }: Readonly<Battle>): number[] => [
  ...new Set([...attack, ...guards].map(({ player }) => player)),
];

/** Latest reports of each player, newest first. */
const reports = (world: World): Map<number, Readonly<Battle>[]> =>
  remember(world, 'battles by player', ['battles'], () => {
    const found = new Map<number, Readonly<Battle>[]>();
    for (const battle of list(world, 'battles').toReversed()) {
      for (const player of fought(battle)) {
        const own = found.get(player);
        if (!own) found.set(player, [battle]);
        else if (own.length < REPORTS) own.push(battle);
      }
    }
    return found;
  });

/** Keeps a report for the people who fought, and lets go of what none of them can see any more. */
function report(world: World, battle: Omit<Battle, 'id'>): void {
  const isPerson = (player: number): boolean => !!world.commanders[player]?.account;
  if (![...battle.attack, ...battle.guards].some(({ player }) => isPerson(player))) return;
  insert(world, 'battles', battle);
  const all = reports(world);
  for (const old of list(world, 'battles')) {
    if (!fought(old).some((player) => isPerson(player) && all.get(player)?.includes(old)))
      remove(world, 'battles', old.id);
  }
}

/** Armies whose siege was set aside go home; a siege without its moment gets a new one. */
export function mend(scene: Scene): void {
  const { world } = scene;
  const planned = new Set(list(world, 'moments').flatMap(({ kind, target }) => (kind === 'siege' ? target : [])));
  for (const { id, due } of list(world, 'sieges')) if (!planned.has(id)) schedule(world, due, 'siege', id);
  for (const army of list(world, 'armies')) {
    if (army.phase === 'siege' && !siegeOf(world, army.sector, sideOf(world, army))) turnBack(scene, army.id);
  }
}

export const view: View = {
  world: ({ world, me }) => ({
    battles: remember(world, `battles/${me.id}`, ['battles'], (): Finished<WorldBattleReport[]> =>
      finished((reports(world).get(me.id) ?? []).map((battle) => ({ ...battle }))),
    ),
  }),
};
