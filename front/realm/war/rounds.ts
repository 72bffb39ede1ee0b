/** Saturday's rounds: what players reserve and engage for them, and how one follows another. */
import { mix } from '../../../shared/random-stream.ts';
import type { RoundPlan } from '../../snapshot.ts';
import { OBJECTIVES } from '../../war/rules.ts';
import { HOSTS, LARGEST_ORDER, MERIT, MOST_POWER, ROUND_HOURS, ROUNDS, servesElsewhere } from '../../war/tables.ts';
import { freeSoldiers, type Lent, sendHome } from '../city/city.ts';
import { DAY, dayAt, HOUR, weekAt, weekday } from '../clock.ts';
import { exert } from '../economy/ventures.ts';
import { among, optional, exact, whole } from '../fields.ts';
import { dissolve, muster } from '../map/armies.ts';
import { pay } from '../people/commanders.ts';
import { about, edit, insert, list, listBy, read, type Realm, remove, type World, worlds } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { Orders, Scene, Turn } from '../subject.ts';
import { baseOf } from './outbreak.ts';
import { editFighter, fighterAt, isMember, ONLY, type War, warNow } from './records.ts';
import { OBJECTIVE_SECTORS } from './tables.ts';

/** A round lasts as long as a wave of the outbreak. */
export const ROUND = ROUND_HOURS * HOUR;
export const SATURDAY = 6;
const FRIDAY = 5;
/** Paid for each operation and engagement. */
export const GOLD = 6;

export const saturdayOf = (war: Pick<War, 'start'>): number => war.start + (SATURDAY - 1) * DAY;

/** Power that soldiers of this worth add to an objective: many add less and less. */
export const powerOf = (worth: number): number => Math.min(MOST_POWER, Math.ceil(Math.sqrt(worth)));

/**
 * Power that a commander's soldiers can still add to the present round. Whoever is no reference member fights, too, but all
 * of them together add little: else accounts made on Friday night would decide Saturday.
 */
export function roomFor(world: World, player: number, war: Readonly<War>): number {
  const isGuest = (id: number): boolean => {
    const row = world.commanders[id];
    return !row || !isMember(world, row, war);
  };
  if (!isGuest(player)) return MOST_POWER;
  const added = list(world, 'fighters')
    .filter(({ id, week }) => week === war.week && isGuest(id))
    .flatMap(({ deployments }) => deployments.filter(({ slot }) => slot === windowAt(war)))
    .reduce((sum, { power }) => sum + power, 0);
  return Math.max(0, Math.min(MOST_POWER, Math.ceil(baseOf(world) / HOSTS) - added));
}

/** The round that is fought now, 0 to 3. */
export const windowAt = (war: Readonly<War>): number => Math.min(ROUNDS - 1, Math.max(0, war.rounds - 1));

/** Changes when what an engagement counts on changes: the round and its entry. */
export const roundRevision = (war: Readonly<War>): string =>
  `${war.week + 1}-${windowAt(war)}-${war.entry[windowAt(war)] ?? 0}`;

/** What the invader's votes say now; relay or gate, and the relay without a majority. */
export function plannedEntry(realm: Realm, war: Readonly<War>, viewer: number, slot: number): number {
  if (war.entry[slot] !== undefined) return war.entry[slot];
  const invader = war.invader < 0 ? viewer : war.invader;
  if (!invader) return mix(ROUNDS * war.week + slot) % 2;
  const votes = realm.worlds[invader]?.campaigns[ONLY]?.entries ?? [];
  return (votes[2 * slot + 1] ?? 0) > (votes[2 * slot] ?? 0) ? 1 : 0;
}

const serves = (world: World, player: number, week: number): boolean => {
  const row = world.fighters[player];
  const isIn = row?.week === week && (row.count > 0 || row.entries.some((entry) => entry >= 0));
  return isIn || listBy(world, 'reserves', 'player', player).some((order) => order.week === week);
};

/**
 * Whoever plays in several worlds fights for the first one that they serve in a week, not on both sides. Names that one
 * if it is another than this.
 */
export function servedElsewhere({ realm, world, me, time }: Turn): string | undefined {
  const seat = realm.common.seats[me.account];
  if (!seat) return undefined;
  const week = weekAt(realm, time);
  const others = worlds(realm).filter(({ id }) => id !== world.id);
  const other = others.find((place) => serves(place, seat.commanders[place.id] ?? 0, week));
  return other && about(other).name;
}

export function mustServeHere(turn: Turn): void {
  const other = servedElsewhere(turn);
  if (other) refuse(servesElsewhere(other));
}

/** Books a part in the week, with its pay. */
export function partake(scene: Scene, player: number, gold = 0, merit = 0): void {
  const { realm, world, time } = scene;
  const row = editFighter(world, player, weekAt(realm, time), dayAt(realm, time));
  row.count += 1;
  row.total += 1;
  pay(world, player, GOLD + gold, MERIT + merit);
  exert(scene, player);
}

/** Soldiers go to an objective for the rest of the round. */
function engage(scene: Scene, war: Readonly<War>, player: number, choice: number, lent: Lent): void {
  const { realm, world, time } = scene;
  const slot = windowAt(war);
  const power = Math.min(powerOf(lent.power), roomFor(world, player, war));
  edit(world, 'campaigns', ONLY).effort[OBJECTIVES * slot + choice]! += power;
  const row = editFighter(world, player, weekAt(realm, time), dayAt(realm, time));
  row.deployments.push({ slot, choice, power, units: lent.count });
  partake(scene, player);
  // Hundreds of simulated detachments would only hide the others on the map.
  if (!read(world, 'commanders', player).account) return sendHome(world, player, { soldiers: lent });
  muster(world, {
    player,
    phase: 'war',
    sector: OBJECTIVE_SECTORS[choice]!,
    lent,
    plan: ['balance', 'balance', 'balance'],
    depart: time,
    due: saturdayOf(war) + (slot + 1) * ROUND,
    travel: 0,
  });
}

/** A round begins in one world, or the last one has ended: the last round's soldiers go home, the reserved ones leave. */
export function changeRound(scene: Scene, slot: number): void {
  const { realm, world, time } = scene;
  for (const { id } of listBy(world, 'armies', 'phase', 'war')) dissolve(world, id);
  const war = warNow(realm, world.id, time);
  for (const { id, player, slot: planned, choice, lent, week } of list(world, 'reserves')) {
    if (planned > slot && week === war?.week) continue;
    remove(world, 'reserves', id);
    if (war && week === war.week && planned === slot && slot < ROUNDS) engage(scene, war, player, choice, lent);
    else sendHome(world, player, { soldiers: lent });
  }
}

const reserveOf = (world: World, player: number, slot: number) =>
  listBy(world, 'reserves', 'player', player).find((row) => row.slot === slot);

const startOf = (war: Readonly<War>, slot: number): number => saturdayOf(war) + slot * ROUND;

/** The rounds that can still be prepared: from Friday on. */
export function plansFor({ realm, world, me, time }: Turn): RoundPlan[] {
  const war = warNow(realm, world.id, time);
  if (!war || weekday(realm, time) < FRIDAY) return [];
  const { entries } = fighterAt(world, me.id, war.week, dayAt(realm, time));
  return Array.from({ length: ROUNDS }, (_, slot) => slot)
    .filter((slot) => startOf(war, slot) > time)
    .map((slot) => {
      const order = reserveOf(world, me.id, slot);
      return {
        slot,
        due: startOf(war, slot),
        entry: plannedEntry(realm, war, world.id, slot),
        ...(entries[slot]! >= 0 && { vote: entries[slot] as 0 | 1 }),
        ...(order && { order: { units: order.lent.count, choice: order.choice } }),
      };
    });
}

/** The war of this week, if this round of it can still be prepared. */
function preparing(turn: Turn, start: number, slot: number): Readonly<War> {
  const { realm, world, time } = turn;
  const war = warNow(realm, world.id, time);
  must(war && war.start === start, 'Cette semaine de guerre est terminée.');
  must(weekday(realm, time) >= FRIDAY, 'Les manches se préparent à partir de vendredi.');
  must(startOf(war, slot) > time, 'Cette manche a déjà commencé.');
  mustServeHere(turn);
  return war;
}

const roundField = { start: whole(), slot: whole(0, ROUNDS - 1) };

export const roundOrders: Orders = {
  'war.entry': {
    fields: { ...roundField, choice: among(0, 1) },
    apply(turn, { start, slot, choice }) {
      const { realm, world, me, time } = turn;
      const war = preparing(turn, start, slot);
      must([-1, world.id].includes(war.invader), 'Seul le monde envahisseur choisit son entrée.');
      const row = editFighter(world, me.id, war.week, dayAt(realm, time));
      const { entries } = edit(world, 'campaigns', ONLY);
      const former = row.entries[slot]!;
      if (former >= 0) entries[2 * slot + former]! -= 1;
      entries[2 * slot + choice]! += 1;
      row.entries[slot] = choice;
    },
  },
  'war.plan': {
    fields: { ...roundField, choice: whole(0, OBJECTIVES - 1), troops: whole(1, LARGEST_ORDER) },
    ask(turn, { start, slot, troops }) {
      const { world, me } = turn;
      preparing(turn, start, slot);
      const back = reserveOf(world, me.id, slot)?.lent;
      const most = Math.min(LARGEST_ORDER, freeSoldiers(world, me) + (back?.count ?? 0));
      must(
        troops <= most,
        most ? `Tu peux réserver ${most} soldats au plus.` : 'Pas de soldats disponibles dans la cité.',
      );
      return { soldiers: { count: troops, squad: null, ...(back && { back }) } };
    },
    apply(turn, { start, slot, choice }, lent) {
      const { world, me } = turn;
      const { week } = preparing(turn, start, slot);
      const old = reserveOf(world, me.id, slot);
      if (old) remove(world, 'reserves', old.id);
      insert(world, 'reserves', { player: me.id, week, slot, choice, lent: lent! });
    },
  },
  'war.cancel': {
    fields: roundField,
    apply(turn, { start, slot }) {
      const { world, me } = turn;
      preparing(turn, start, slot);
      const order = reserveOf(world, me.id, slot);
      must(order, 'Cet ordre est déjà annulé.');
      remove(world, 'reserves', order.id);
      sendHome(world, me.id, { soldiers: order.lent });
    },
  },
};

interface Engagement {
  start?: number;
  slot?: number;
  choice?: number;
  troops?: number;
  projection?: string;
  roundRevision?: string;
  expectedPower?: number;
}

export const engagementFields = {
  choice: optional(whole(0, OBJECTIVES - 1)),
  troops: optional(whole(1, LARGEST_ORDER)),
  projection: optional(exact()),
  roundRevision: optional(exact()),
  expectedPower: optional(whole()),
};

/** Soldiers whom a commander can still send into the present round. */
export function troopsFor({ realm, world, me, time }: Turn, war: Readonly<War> | undefined): number {
  if (!war || weekday(realm, time) !== SATURDAY || !war.rounds) return 0;
  return Math.min(LARGEST_ORDER, freeSoldiers(world, me));
}

export const hasEngaged = ({ realm, world, me, time }: Turn, war: Readonly<War>): boolean =>
  fighterAt(world, me.id, war.week, dayAt(realm, time)).deployments.some(({ slot }) => slot === windowAt(war));

function fighting(turn: Turn, { start, slot, roundRevision: seen, choice }: Engagement): Readonly<War> {
  const { realm, world, time } = turn;
  const war = warNow(realm, world.id, time);
  must(war && war.start === start && weekday(realm, time) === SATURDAY && war.rounds, 'Aucune manche n’est en cours.');
  must(slot === windowAt(war) && (!seen || seen === roundRevision(war)), 'La manche a changé. Vérifie les objectifs.');
  must(choice !== undefined, 'Choisis un objectif.');
  mustServeHere(turn);
  must(!hasEngaged(turn, war), 'Tu as déjà engagé tes troupes dans cette manche.');
  return war;
}

export function askForTroops(turn: Turn, fields: Engagement) {
  fighting(turn, fields);
  const { troops } = fields;
  const free = freeSoldiers(turn.world, turn.me);
  must(troops, 'Choisis un effectif.');
  must(
    troops <= free,
    free ? `Il te reste ${free} soldats.` : 'Aucune unité disponible. Vérifie la garnison de ta ville.',
  );
  return { soldiers: { count: troops, squad: null } };
}

export function fight(turn: Turn, fields: Engagement, lent: Lent): void {
  const war = fighting(turn, fields);
  const { expectedPower } = fields;
  const room = roomFor(turn.world, turn.me.id, war);
  must(
    !expectedPower || expectedPower === Math.min(powerOf(lent.power), room),
    room < MOST_POWER
      ? 'Les renforts de cette manche ont changé. Vérifie l’impact.'
      : 'La puissance de tes soldats a changé. Vérifie l’impact.',
  );
  engage(turn, war, turn.me.id, fields.choice!, lent);
}
