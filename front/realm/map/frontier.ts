/*
 * Runs the defence of alliance borders: packs appear on a schedule, simulated commanders may help
 * against them, and winners leave a depot that hands out goods. A pack is an ordinary meeting of
 * kind frontier, so winning it goes through succeed, which sets the time until which its depot is
 * open. The hourly step brings a new pack when the last has ended, drops old ones and then lets
 * helpers act. A depot can outlast its pack, so the view reports the two separately.
 */
import { DEPOT } from '../../ground/encounters.ts';
import type { FrontierDefense } from '../../snapshot.ts';
import { center, SECTORS } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { sendHome } from '../city/city.ts';
import { HOUR } from '../clock.ts';
import { exact } from '../fields.ts';
import { schedule } from '../moments.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, insert, list, listBy, read, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Look, Orders, Scene, View } from '../subject.ts';
import { STORIES } from './encounter-tables.ts';
import { describe, forget, type Meeting, nameOf, peopleHomes, succeed } from './encounters.ts';

/** A new pack comes this often, at 05:00 and 17:00. */
const PACE = 12 * HOUR;
/**
 * Shifts the twelve-hour grid on which packs end. At hour 6 the end is (0 + 1) * 12 + 5 = 17; at
 * hour 3 the division rounds down to -1, which gives 5.
 */
const FIRST = 5 * HOUR;
/** Names of winners that the card has room for. */
const NAMED = 5;
/** Chance an hour that a simulated commander answers the call. */
const HELP = 0.3;

/** All defences that are still remembered, the newest first. */
const defences = (world: World): Readonly<Meeting>[] => listBy(world, 'meetings', 'kind', 'frontier').toReversed();

/** A land on an alliance's border, near somebody who plays, and the side that the pack comes from. */
function frontierNear(scene: Scene): { sector: number; source: number } {
  const { world } = scene;
  const home = pick(world, peopleHomes(scene));
  const away = (sector: number): number => Math.hypot(center(sector).x - home.x, center(sector).y - home.y);
  // Neighbouring sectors with a different owner, neutral land included; a land that has none is
  // not on a border.
  const wild = (sector: number): number[] => {
    const { owner } = read(world, 'lands', sector);
    return neighbours(sector).filter((id) => read(world, 'lands', id).owner !== owner);
  };
  const borders = list(world, 'lands')
    .filter(({ id, owner }) => owner && wild(id).length)
    .sort((a, b) => away(a.id) - away(b.id));
  // One of the four nearest borders is drawn, so that packs vary. Without any owned border, the
  // whole map is open to the draw.
  const sector = borders.length ? pick(world, borders.slice(0, 4)).id : 1 + rollWhole(world, SECTORS);
  // Empty only when the sector was drawn from the whole map; any neighbour then serves as the
  // source.
  const sides = wild(sector);
  return { sector, source: pick(world, sides.length ? sides : neighbours(sector)) };
}

function appear(scene: Scene): void {
  const { world, time } = scene;
  const { sector, source } = frontierNear(scene);
  // The pack stands off the centre of the defended sector, towards its source. A source straight
  // to the right moves it by 7 in x and leaves y alone, as Math.sign gives 0 there.
  const [from, to] = [center(source), center(sector)];
  insert(world, 'meetings', {
    kind: 'frontier',
    slot: 0,
    story: rollWhole(world, STORIES.frontier.length),
    sector,
    source,
    x: to.x + 7 * Math.sign(from.x - to.x),
    y: to.y + 8 * Math.sign(from.y - to.y),
    start: time,
    end: (Math.floor((time - FIRST) / PACE) + 1) * PACE + FIRST,
    winners: [],
    moveAt: 0,
    next: 0,
    open: 0,
    served: [],
  });
}

/** The first person in a new world finds something to defend at once. */
export function arrive(scene: Scene, { account }: Readonly<Commander>): void {
  // Even a remembered pack that has ended counts, so this acts only where no defence is on record.
  if (account && !defences(scene.world).length) appear(scene);
}

/** The first pack comes as soon as people have settled. */
export function fresh({ world, time }: Scene): void {
  schedule(world, time, 'pack', 0);
}

export const moments = { pack: attack };

/**
 * Both the scheduled moment and the hourly step come here. The test of the latest pack keeps a
 * second from appearing while one is still running.
 */
function attack(scene: Scene): void {
  const [latest] = defences(scene.world);
  if (!latest || latest.end <= scene.time) appear(scene);
}

export function hour(scene: Scene): void {
  const { world, time } = scene;
  // First, so that a new pack is among the two remembered below and can already be answered in
  // this same hour.
  attack(scene);
  // The latest two are remembered, others as long as their depot is open.
  for (const { id, open = 0 } of defences(world).slice(2)) if (open <= time) forget(world, id);
  answer(scene);
}

/** Nobody waits alone: where somebody began a common fight, a simulated commander may finish it, or begin one. */
function answer(scene: Scene): void {
  const { world, time } = scene;
  for (const { id, kind, winners, end } of list(world, 'meetings')) {
    // With two winners or more, no simulated commander joins in.
    if (!['frontier', 'boss', 'convoy'].includes(kind) || end <= time || winners.length > 1) continue;
    const begun = winners.some((player) => world.commanders[player]?.account);
    // The chance is 0.3 an hour once a person with an account has won, and 0.3 / 6 = 0.05
    // otherwise.
    if (roll(world) > (begun ? HELP : HELP / 6)) continue;
    const helpers = list(world, 'commanders').filter(
      ({ id: helper, behaviour }) => behaviour && behaviour !== 'inactive' && !winners.includes(helper),
    );
    // Books the success directly, without a run, so pay, premium and trails follow as for anybody
    // else.
    if (helpers.length) succeed(scene, id, pick(world, helpers).id);
  }
}

function frontier(look: Look): FrontierDefense | undefined {
  const { world, time } = look;
  const [meeting, before] = defences(world);
  // A pack that has ended leaves the card, though its depot may still be open.
  if (!meeting || meeting.end <= time) return undefined;
  const { winners, source = meeting.sector, start, open = 0, track } = meeting;
  const defence: FrontierDefense = {
    ...describe(look, meeting),
    kind: 'frontier',
    source,
    start,
    until: open,
    echo: !!track,
    defenders: winners.slice(0, NAMED).flatMap((id) => world.commanders[id]?.name ?? []),
  };
  if (before) defence.previous = { sector: before.sector, progress: before.winners.length, until: before.open ?? 0 };
  return defence;
}

function depots({ world, me, time }: Look) {
  // Defences come newest first, so of two open depots in one sector the newer is shown. Closed
  // ones are filtered out before the sector is noted, so they hide nothing; add returns the set,
  // which counts as true.
  const seen = new Set<number>();
  return defences(world)
    .filter(({ sector, open = 0 }) => open > time && !seen.has(sector) && seen.add(sector))
    .map((meeting) => {
      const mine = !!meeting.served?.includes(me.id);
      const can = !mine && me.hq > 0;
      const reason = mine ? 'Tu as reçu ta part.' : can ? '' : 'Fonde d’abord ta cité.';
      return { id: nameOf(meeting), sector: meeting.sector, until: meeting.open!, mine, can, reason };
    });
}

export const orders: Orders = {
  'world.depot': {
    fields: { id: exact() },
    apply({ world, me, time }, { id }) {
      const depot = defences(world).find((meeting) => nameOf(meeting) === id);
      must(depot && (depot.open ?? 0) > time, 'Ce dépôt est fermé.');
      const served = depot.served ?? [];
      must(!served.includes(me.id), 'Tu as déjà reçu ta part.');
      must(me.hq > 0, 'Fonde d’abord ta cité.');
      // The share is tied to the defence and not to its opening time: whoever was served during
      // the first hours gets nothing more when a second winner keeps the depot open longer.
      edit(world, 'meetings', depot.id).served = [...served, me.id];
      sendHome(world, me.id, { goods: DEPOT });
    },
  },
};

export const view: View = { world: (look) => ({ frontier: frontier(look), depots: depots(look) }) };
