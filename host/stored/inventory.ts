/** What people have built, as a stored game tells it: for whoever compares two versions of the game. */
import Database from 'better-sqlite3';
import type { World } from '../../classic/frontier/ground/records.ts';
import { unpack } from '../store/packing.ts';

type Fields = Record<string, any>;

/**
 * Joins the lists of each place by id and files the result under names, so that two inventories
 * can be compared as plain values. The file is opened for reading only, which also works while a
 * server runs on it.
 */
export function inventory(path: string): { worlds: Fields; players: Fields; campaign: Fields } {
  const db = new Database(path, { readonly: true });
  // The order matters: ids and armies are joined into texts below, which would differ if rows came
  // in another order.
  const rows = (place: number, list: string): Fields[] =>
    db
      .prepare<[number, string], string>('SELECT row FROM world_rows WHERE place = ? AND list = ? ORDER BY id')
      .pluck()
      .all(place, list)
      .map((row) => JSON.parse(row) as Fields);
  // Takes the latest copy where there is one, otherwise the last good one.
  const campaigns = (table: string): [string, World][] =>
    db
      .prepare<[], { id: string; copy: Buffer }>(`SELECT id, coalesce(latest, good) AS copy FROM ${table} ORDER BY id`)
      .all()
      .map(({ id, copy }) => [id, JSON.parse(unpack(copy)) as World]);

  const worlds: Fields = {};
  const players: Fields = {};
  const cities = new Map(campaigns('city_worlds'));
  // The condition leaves out rows whose place is 0.
  for (const place of db.prepare<[], number>('SELECT DISTINCT place FROM world_rows WHERE place').pluck().all()) {
    const world = rows(place, 'about')[0]!.name as string;
    const names = new Map(rows(place, 'alliances').map(({ id, name }) => [id, name as string]));
    const purses = new Map(rows(place, 'purses').map((purse) => [purse.id, purse]));
    const armies = rows(place, 'armies').map(({ player, sector, lent }) => ({ player, sector, count: lent.count }));
    const commanders = rows(place, 'commanders');
    const lands: Record<string, number[]> = {};
    // Land without an owner is skipped. An alliance that holds 3 and 8 ends up with the text "3
    // 8".
    for (const { id, owner } of rows(place, 'lands')) if (owner) (lands[names.get(owner)!] ??= []).push(id);
    // These sums count every commander, also those without an account, whom the loop below leaves
    // out.
    worlds[world] = {
      commanders: commanders.length,
      gold: commanders.reduce((sum, { id }) => sum + purses.get(id)!.gold, 0),
      merit: commanders.reduce((sum, { id }) => sum + purses.get(id)!.merit, 0),
      armies: armies.length,
      soldiers: armies.reduce((sum, { count }) => sum + count, 0),
      lands: Object.fromEntries(Object.entries(lands).map(([name, ids]) => [name, ids.join(' ')])),
    };
    for (const { id, account, name, alliance, rank } of commanders) {
      if (!account) continue;
      const { gold, merit } = purses.get(id)!;
      // The city's id is made of 1, the place and the commander's id: commander 7 of place 2 has
      // "1.2.7". Its world lists players by name, so the commander's own entry is picked out by
      // that.
      players[name] = {
        world,
        gold,
        merit,
        alliance: `${names.get(alliance)} R${rank}`,
        armies: armies
          .filter(({ player }) => player === id)
          .map(({ sector, count }) => `${count} for ${sector}`)
          .join(', '),
        city: town(cities.get(`1.${place}.${id}`)!)[name],
      };
    }
  }
  // Only the first campaign by id is told, and there must be one.
  const [[, campaign]] = campaigns('campaigns') as [[string, World]];
  db.close();
  return { worlds, players, campaign: town(campaign) };
}

/** Each commander's levels, without what was never built. */
const town = ({ players }: World): Fields =>
  Object.fromEntries(
    players.map(({ name, buildings, heroes }) => {
      // Level 0 counts as never built: a wall of 3 and a mill of 0 give "wall 3".
      const levels = Object.entries({ ...buildings, ...heroes }).filter(([, level]) => level);
      return [name, levels.map((entry) => entry.join(' ')).join(', ')];
    }),
  );
