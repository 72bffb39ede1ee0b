/**
 * The long run of the main front: two full worlds live through a season of war while people of all kinds order at random.
 * Everything is stored as the host stores it. Each game day the store is opened as after a restart: it must hold the same
 * worlds, whole and without a flaw, and they must go on in the same way.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { arrived, cityOfAccount, deliveryFor, hearOf } from '../../front/realm/city/books.ts';
import { type CityNote, freeSoldiers } from '../../front/realm/city/city.ts';
import { founded, grantWish, unpack } from '../../front/realm/city/in-memory.ts';
import { DAY, dayAt, MINUTE } from '../../front/realm/clock.ts';
import { type Env, setting } from '../../front/realm/env.ts';
import { dump, openSecrets, person, testEnv } from '../../front/realm/fixture.ts';
import { armiesAt } from '../../front/realm/map/armies.ts';
import { simulatedTown } from '../../front/realm/map/town.ts';
import { CAPACITY, seated } from '../../front/realm/people/commanders.ts';
import { populate } from '../../front/realm/people/population.ts';
import {
  type Actor,
  advance,
  type Answer,
  freshRealm,
  openRealm,
  order,
  present,
  type Realm,
  snapshot,
  takeChanges,
} from '../../front/realm/realm.ts';
import { list, listBy, type World, worlds } from '../../front/realm/record.ts';
import type { ActionRequest, Branch, StateSnapshot } from '../../front/snapshot.ts';
import { openRows } from '../../host/front/rows.ts';
import { openDatabase } from '../../host/store/database.ts';
import { type Page, PLAYED, randomOrder } from './commander.ts';
import { dice } from './dice.ts';

interface SeasonPlan {
  seed?: number;
  days?: number;
  /** People who play, half of them in each world; simulated commanders fill the places that are left. */
  people?: number;
  /** Commanders of each world. */
  crowd?: number;
  tell?: (line: string) => void;
}

interface Season {
  /** Orders given, and those accepted by name. */
  sent: number;
  accepted: Map<string, number>;
  /** Orders that nobody ever got through, with the last refusal. */
  missing: string[];
  /** Kilobytes of the store by day. */
  sizes: number[];
  /** What must never happen. */
  faults: string[];
}

/** People look in this often a day, and give so many orders each time. */
const VISITS = 4;
const ORDERS = 6;
const STEP = 10 * MINUTE;
/** Between two looks of a visit: a game of skill ends meanwhile. */
const GAME = MINUTE / 2;

/** Tables that a day's line names. */
const LARGEST = 14;

/** Soldiers that a city trains in a day. */
const TRAINED = 6;

const BRANCHES: readonly Branch[] = ['guard', 'assault', 'scout'];

/** What a city of so many days shows beyond its stocks: teams, captains, works to shorten, a town. */
function grown(note: CityNote, id: number, day: number): CityNote {
  const hq = Math.min(25, 1 + Math.floor(day / 2));
  const hero = (n: number) => ({
    id: `hero${n}`,
    name: `Héros ${n}`,
    portrait: n,
    level: 1 + day,
    skill: BRANCHES[n % 3]!,
    stars: 1,
    ability: 1,
    gear: 1,
    armor: 1,
    scanner: 1,
  });
  const target = (key: string) => [{ key, name: key, seconds: 9e5 }];
  return {
    ...note,
    squads: [0, 1, 2].map((army) => ({
      army,
      name: `Escouade ${army + 1}`,
      heroes: [hero(army)],
      ids: [`hero${army}`],
      ready: true,
      active: !army,
      absent: [],
      front: 1,
      attack: 1,
      gather: 1,
      branches: [{ branch: BRANCHES[army]! }],
      bonds: [],
      factor: 1,
    })),
    captains: [{ id: 'hero0', name: 'Héros 0', level: 1 + day, portrait: 0, skill: 'guard', power: 3 }],
    stocks: {
      ...note.stocks,
      itemTargets: { build: target('mill/2'), study: target('walls/2'), module: target('hero0/gear') },
    },
    buildings: { hq, lab: hq, mill: hq, barracks: hq, hospital: hq, foundry: hq },
    looks: simulatedTown({ id, name: '', hq } as never),
  };
}

export function playSeason({ seed = 1, days = 42, people = 100, crowd = CAPACITY, tell }: SeasonPlan = {}): Season {
  const d = dice(seed);
  const season: Season = { sent: 0, accepted: new Map(), missing: [], sizes: [], faults: [] };
  const refusals = new Map<string, string>();
  const fault = (text: string): void => {
    if (season.faults.includes(text)) return;
    season.faults.push(text);
    tell?.(`FAULT ${text}`);
  };
  const env: Env = {
    ...testEnv(),
    secret: openSecrets(seed),
    fault: (error, where) => fault(`${where}: ${(error as Error).stack ?? String(error)}`),
  };
  const folder = mkdtempSync(join(tmpdir(), 'season-'));
  const { db, close } = openDatabase(folder);
  const rows = openRows(db);
  let realm = freshRealm(env);
  const store = (): void => rows.write(takeChanges(realm));

  const actors = Array.from({ length: people }, (_, i) => person(i + 1, `Maud ${i + 1}`, i === 0));
  /** Soldiers that each account's cities ever had, by world. */
  const enlisted = new Map<string, number>();

  /** The city takes in what waits for it and tells of itself, as when its page is open. */
  function wake({ account }: Actor): void {
    const city = cityOfAccount(realm, account);
    if (!city) return;
    const world = realm.worlds[city.world]!;
    const now = present(realm, env.now);
    const { parcels, teams } = deliveryFor(realm, city);
    const key = `${city.world}/${city.commander}`;
    const row = world.cities[city.commander];
    const day = dayAt(realm, now);
    let note = parcels.filter(({ id }) => id > (row?.parcel ?? 0)).reduce(unpack, row?.note ?? founded());
    const trained = row ? TRAINED * (day - dayAt(realm, row.at)) : 0;
    enlisted.set(key, (enlisted.get(key) ?? note.free) + trained);
    note = grown(unpack(note, { soldiers: { count: trained, power: trained, roster: {} } }), city.commander, day);
    for (const squad of note.squads) squad.ready = !teams.some(({ army }) => army === squad.army);
    const last = parcels.at(-1)?.id ?? row?.parcel ?? 0;
    hearOf(realm, city, note, now, last);
    // A copy is only checked later: until then the parcels wait.
    if (d.chance(0.7)) arrived(realm, city, last);
    store();
  }

  function send(request: ActionRequest, actor: Actor): Answer {
    let answer = order(realm, actor, request, env);
    if ('ask' in answer) {
      wake(actor);
      const { ask, world, commander } = answer;
      const city = grantWish(realm.worlds[world]!.cities[commander]!.note, ask);
      answer = 'refused' in city ? city : order(realm, actor, request, env, city);
    }
    store();
    return answer;
  }

  /** Big parts that a page keeps, by account. */
  const held = new Map<number, StateSnapshot>();
  function look(actor: Actor): Page {
    const old = held.get(actor.account);
    const keys = { map: old?.mapKey, battles: old?.battlesKey, cities: old?.citiesKey };
    const page = JSON.parse(snapshot(realm, actor, env, { held: keys })) as Page;
    page.social.territories ??= old!.social!.territories;
    page.world.battles ??= old!.world!.battles;
    page.world.cities ??= old!.world!.cities;
    held.set(actor.account, page);
    return page;
  }

  const purses = (world: World): number =>
    [...list(world, 'purses'), ...list(world, 'treasuries')].reduce((sum, { gold }) => sum + gold, 0);
  /** Gold only changes hands. */
  const TRANSFERS = ['social.donate', 'social.help'];

  function play(actor: Actor): void {
    wake(actor);
    const page = look(actor);
    for (let n = 0; n < ORDERS; n++) {
      const request = randomOrder(page, d);
      const { action } = request;
      const { world } = seated(realm, actor.account)!;
      const gold = TRANSFERS.includes(action) ? purses(world) : 0;
      const answer = send(request, actor);
      season.sent++;
      if ('done' in answer) season.accepted.set(action, (season.accepted.get(action) ?? 0) + 1);
      if ('refused' in answer) refusals.set(action, answer.refused);
      else if (gold && gold !== purses(world)) fault(`${action}: gold ${gold} became ${purses(world)}`);
    }
  }

  /** Whoever is besieged comes to the wall, besides those who look in anyway. */
  function visitors(): Set<Actor> {
    const share = (people * VISITS * STEP) / DAY;
    const found = new Set(Array.from({ length: Math.floor(share + d.roll()) }, () => d.pick(actors)));
    for (const world of worlds(realm)) {
      for (const { sector } of list(world, 'sieges')) {
        for (const { player } of armiesAt(world, sector)) {
          const { account } = world.commanders[player]!;
          if (account && seated(realm, account)!.world === world) found.add(actors[account - 1]!);
        }
      }
    }
    return found;
  }

  function pass(duration: number): void {
    env.now += duration;
    advance(realm, env);
    store();
  }

  function step(length: number): void {
    const there = visitors();
    for (const actor of there) play(actor);
    pass(GAME);
    for (const actor of there) play(actor);
    pass(length - GAME);
  }

  /** Opens the store as a host that starts, and lets both worlds live on for a while. */
  function restart(): void {
    const { realm: copy, aside } = openRealm(rows.all(), env);
    for (const { place, table, id, why } of aside) fault(`set aside: ${place}/${table}/${id} ${why}`);
    for (const { place, table, id, row } of takeChanges(copy)) fault(`mended: ${place}/${table}/${id} ${row}`);
    same(realm, copy, 'the store');
    const later = env.now + 2 * 60 * MINUTE;
    const [was, is] = [realm, copy].map((one) => {
      const own = { ...env, now: later, secret: openSecrets(seed + later) };
      advance(one, own);
      return one;
    }) as [Realm, Realm];
    same(was, is, 'two hours after a restart');
    env.now = later;
    realm = copy;
    store();
    held.clear();
  }

  function same(a: Realm, b: Realm, what: string): void {
    const [one, other] = [dump(a), dump(b)];
    for (const key of new Set([...one.keys(), ...other.keys()])) {
      if (one.get(key) !== other.get(key))
        return fault(`${what}: ${key} differs\n  ${one.get(key)}\n  ${other.get(key)}`);
    }
  }

  const sizes = db.prepare<[], { list: string; kb: number }>(
    'SELECT list, sum(length(row)) / 1024 AS kb FROM world_rows GROUP BY list ORDER BY kb DESC',
  );

  for (const world of worlds(realm)) {
    const places = crowd - list(world, 'commanders').length - people / 2;
    if (places > 0) populate({ ...setting(realm, env, env.now), world }, Math.floor(places));
  }
  store();
  for (const actor of actors) send({ action: 'join', world: 1 + (actor.account % 2) }, actor);
  try {
    const first = dayAt(realm, env.now);
    while (dayAt(realm, env.now) < first + days) {
      const today = dayAt(realm, env.now);
      const started = performance.now();
      const orders = season.sent;
      while (dayAt(realm, env.now) === today) step(STEP);
      for (const flaw of flaws(realm, enlisted)) fault(`day ${today + 1}: ${flaw}`);
      restart();
      const tables = sizes.all();
      season.sizes.push(tables.reduce((sum, { kb }) => sum + kb, 0));
      const seconds = Math.round((performance.now() - started) / 1000);
      const largest = tables.slice(0, LARGEST).map((table) => `${table.list} ${table.kb}`);
      tell?.(
        `day ${today + 1}: ${season.sent - orders} orders, ${seconds} s, ${season.sizes.at(-1)} KB: ${largest.join(', ')}`,
      );
    }
  } finally {
    close();
    rmSync(folder, { recursive: true });
  }
  season.missing = PLAYED.filter((action) => !season.accepted.has(action)).map(
    (action) => `${action} (${refusals.get(action) ?? 'never given'})`,
  );
  return season;
}

/** What doesn't hold in a realm that is sound. */
export function flaws(realm: Realm, enlisted = new Map<string, number>()): string[] {
  const found: string[] = [];
  const must = (holds: unknown, text: string): void => {
    if (!holds) found.push(text);
  };
  for (const world of worlds(realm)) {
    const people = list(world, 'commanders');
    must(new Set(people.map(({ slot }) => slot)).size === people.length, `${world.id}: two cities on one place`);
    const away = new Map<number, number>();
    for (const { player, lent } of [...list(world, 'armies'), ...list(world, 'reserves')])
      away.set(player, (away.get(player) ?? 0) + lent.count);
    for (const commander of people) {
      const { id, alliance, rank, account } = commander;
      const out = away.get(id) ?? 0;
      must(!!alliance === !!rank, `${world.id}/${id}: rank ${rank} in alliance ${alliance}`);
      must(!alliance || world.alliances[alliance], `${world.id}/${id}: alliance ${alliance} is gone`);
      if (!account) must(world.purses[id]!.away === out, `${world.id}/${id}: ${out} soldiers out, booked otherwise`);
      const all = enlisted.get(`${world.id}/${id}`);
      if (account && all !== undefined) {
        const here = freeSoldiers(world, commander);
        must(here + out === all, `${world.id}/${id}: ${here} soldiers at home and ${out} out of ${all}`);
      }
    }
    for (const { id } of list(world, 'alliances')) {
      const leaders = listBy(world, 'commanders', 'alliance', id).filter(({ rank }) => rank === 5);
      must(leaders.length === 1, `${world.id}: alliance ${id} has ${leaders.length} leaders`);
    }
    const moments = new Set(list(world, 'moments').map(({ kind, target, at }) => `${kind}/${target}/${at}`));
    const now = realm.common.game[1]!.time;
    for (const { at, kind, target } of list(world, 'moments')) must(at >= now, `${kind} of ${target} was forgotten`);
    for (const { id, phase, due } of list(world, 'armies')) {
      const kind = { out: 'arrival', return: 'homecoming' }[phase as 'out'];
      must(!kind || moments.has(`${kind}/${id}/${due}`), `${world.id}: army ${id} never gets there`);
    }
  }
  const { common } = realm;
  const held = new Set(list(common, 'talks').flatMap(({ lines, pinned }) => [...lines, pinned]));
  for (const { id } of list(common, 'messages')) must(held.has(id), `message ${id} stands in no room`);
  return found;
}
