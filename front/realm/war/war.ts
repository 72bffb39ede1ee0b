/** The course of the weekly war: pairing, Saturday's rounds, result and pay. */
import type { WarWorld } from '../../snapshot.ts';
import { OBJECTIVES } from '../../war/rules.ts';
import { ROUNDS, SPOILS } from '../../war/tables.ts';
import { announce } from '../chat/rooms.ts';
import { dayAt, isNewWeek, weekAt, weekday, weekStart } from '../clock.ts';
import { pay } from '../people/commanders.ts';
import { about, edit, insert, list, read, remove, type World, worlds } from '../record.ts';
import type { Scene, Setting } from '../subject.ts';
import { hasTechnology } from './actions.ts';
import { contentAt } from './content.ts';
import { baseOf } from './outbreak.ts';
import { pairWorlds } from './pairing.ts';
import { type Ending, editFighter, type Fighter, ONLY, seasonOf, type War, warOf } from './records.ts';
import { changeRound, plannedEntry, ROUND, SATURDAY, saturdayOf } from './rounds.ts';
import { containment, nameOf, sidesOf, summaryOf } from './scores.ts';

export { type CommonTables, commonTables, type Tables, tables } from './records.ts';
export { habits, orders } from './actions.ts';
export { summaryOf } from './scores.ts';
export { view } from './view.ts';

/** So many members of an alliance earn what is paid for fighting together. */
const TOGETHER = 2;
const REMEMBERED = 12;

const NO_EFFORT = (): number[] => Array<number>(ROUNDS * OBJECTIVES).fill(0);

/** A world's own part of the week; a new season keeps only its relics. */
function openCampaign({ realm, time }: Setting, world: World, week: number): void {
  const old = world.campaigns[ONLY];
  if (old?.week === week) return;
  const isNew = !old || seasonOf(old.week) !== seasonOf(week);
  const relics = [...(old?.relics ?? [])];
  let heritage = old?.heritage ?? -1;
  if (old && isNew) {
    heritage = old.legacy[1] > old.legacy[0] ? 1 : 0;
    relics.push({ season: seasonOf(old.week), name: contentAt(realm, old.week).legacies[heritage]!.relic });
  }
  if (old) remove(world, 'campaigns', ONLY);
  insert(world, 'campaigns', {
    id: ONLY,
    week,
    effort: NO_EFFORT(),
    entries: Array<number>(2 * ROUNDS).fill(0),
    hits: 0,
    study: isNew ? 0 : old.study,
    learned: !isNew && hasTechnology(old, baseOf(world)),
    story: [0, 0],
    legacy: [0, 0],
    relics,
    heritage,
  });
}

/** A world that came too late for a partner fights the echo. */
function openMissing(setting: Setting): void {
  const { realm, time, secret } = setting;
  const week = weekAt(realm, time);
  for (const world of worlds(realm)) {
    openCampaign(setting, world, week);
    if (warOf(realm, world.id, week)) continue;
    const { rival } = about(world);
    const other = realm.worlds[rival] && !warOf(realm, rival, week) ? rival : 0;
    insert(realm.common, 'wars', {
      week,
      start: weekStart(realm, time),
      low: Math.min(world.id, other),
      high: Math.max(world.id, other),
      seed: secret(),
      invader: -1,
      tied: false,
      rounds: 0,
      entry: [],
    });
  }
}

const sceneOf = (setting: Setting, id: number): Scene | undefined =>
  setting.realm.worlds[id] && { ...setting, world: setting.realm.worlds[id] };

function tellBoth(setting: Setting, war: Readonly<War>, line: string): void {
  for (const id of [war.low, war.high]) {
    const scene = sceneOf(setting, id);
    if (scene) announce(scene, line);
  }
}

/** Begins the next round, or ends the last one. In a `missed` one nobody fought: its world is younger. */
function nextRound(setting: Setting, war: Readonly<War>, missed: boolean): void {
  const { realm, time } = setting;
  const slot = war.rounds;
  const entry = slot < ROUNDS ? plannedEntry(realm, war, 0, slot) : -1;
  const [{ effort }] = sidesOf(realm, war, time);
  const row = edit(realm.common, 'wars', war.id);
  const closed = OBJECTIVES * (slot - 1);
  if (row.echo) row.echo.effort = missed ? effort.fill(0, closed, closed + OBJECTIVES) : effort;
  if (entry >= 0) row.entry.push(entry);
  row.rounds = slot + 1;
  for (const id of [war.low, war.high]) {
    const scene = sceneOf(setting, id);
    if (scene) changeRound(scene, slot);
  }
  if (slot === ROUNDS) settle(setting, war);
}

export function hourTogether(setting: Setting): void {
  const { realm, time } = setting;
  const week = weekAt(realm, time);
  if (isNewWeek(realm, time)) {
    pairWorlds(realm, week);
    for (const { id, week: old } of list(realm.common, 'wars')) {
      if (old < week - REMEMBERED) remove(realm.common, 'wars', id);
    }
  }
  openWars(setting);
}

/** Every world has a war this week, and Saturday's rounds are as far as the day. */
export function openWars(setting: Setting): void {
  const { realm, time } = setting;
  const week = weekAt(realm, time);
  openMissing(setting);
  if (weekday(realm, time) < SATURDAY) return;
  for (const war of list(realm.common, 'wars').filter((row) => row.week === week && !row.ending)) {
    if (war.invader < 0) {
      const result = containment(setting, war);
      Object.assign(edit(realm.common, 'wars', war.id), result);
      const other = war.low === result.invader ? war.high : war.low;
      tellBoth(
        setting,
        war,
        `${nameOf(realm, result.invader)} a mieux contenu la varrow et envahit ${nameOf(realm, other)}.`,
      );
    }
    const due = Math.min(ROUNDS + 1, Math.floor((time - saturdayOf(war)) / ROUND) + 1);
    const begun = war.rounds;
    while (war.rounds < due) nextRound(setting, war, war.rounds > begun);
  }
}

const fightersOf = (world: World, week: number): readonly Readonly<Fighter>[] =>
  list(world, 'fighters').filter((row) => row.week === week && row.count > 0);

/** Sunday's first moment: who won, who did most, and everybody's pay. */
function settle(setting: Setting, war: Readonly<War>): void {
  const { realm, time } = setting;
  const sides = sidesOf(realm, war, time);
  const [low, high] = sides;
  const fought = sides.some(({ effort }) => effort.some((power) => power > 0));
  const lead = low.battle - high.battle;
  const winner = fought ? (lead > 0 ? low.id : lead < 0 ? high.id : war.invader) : -1;
  const heroOf = ({ id }: WarWorld): string => {
    const world = realm.worlds[id];
    const best =
      world &&
      fightersOf(world, war.week).reduce<Readonly<Fighter> | null>(
        (top, row) => (!top || row.count > top.count ? row : top),
        null,
      );
    return best ? (world.commanders[best.id]?.name ?? '') : '';
  };
  const ending: Ending = { winner, sides, heroes: [heroOf(low), heroOf(high)] };
  edit(realm.common, 'wars', war.id).ending = ending;
  for (const { id } of sides) {
    const scene = sceneOf(setting, id);
    if (scene) reward(scene, war.week, winner === id);
  }
  tellBoth(setting, war, summaryOf(realm, war));
}

function reward({ realm, world, time }: Scene, week: number, won: boolean): void {
  const fighters = fightersOf(world, week).filter(({ id }) => world.commanders[id]);
  const sides = new Map<number, number>();
  for (const { id } of fighters) {
    const { alliance } = read(world, 'commanders', id);
    sides.set(alliance, (sides.get(alliance) ?? 0) + 1);
  }
  for (const { id, count, deployments } of fighters) {
    const { alliance } = read(world, 'commanders', id);
    const team = alliance && sides.get(alliance)! >= TOGETHER ? SPOILS.together : 0;
    const global = SPOILS.all + (won ? SPOILS.victory : 0);
    const row = editFighter(world, id, weekAt(realm, time), dayAt(realm, time));
    row.past = [{ week, global, team, personal: count, deployments }, ...row.past].slice(0, 2);
    row.wars += 1;
    row.gold += global + team + count;
    pay(world, id, global + team + count);
  }
}

export function mend({ world, time }: Scene): void {
  // Stored before it was noted that a world keeps what it has learned.
  const campaign = world.campaigns[ONLY];
  if (campaign && !campaign.learned && hasTechnology(campaign, baseOf(world))) {
    edit(world, 'campaigns', ONLY).learned = true;
  }
  for (const { id } of list(world, 'fighters')) if (!world.commanders[id]) remove(world, 'fighters', id);
  for (const { id, player } of list(world, 'reserves')) if (!world.commanders[player]) remove(world, 'reserves', id);
}
