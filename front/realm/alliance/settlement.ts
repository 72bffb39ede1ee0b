import { inTurn } from '../../../shared/arithmetic.ts';
import { CAPITAL, city, SECTORS } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { pick, rollWhole } from '../chance.ts';
import { wardensOf } from '../map/lands.ts';
import { landsOf } from '../map/territories.ts';
import type { Commander } from '../people/commanders.ts';
import { populate } from '../people/population.ts';
import { edit, read } from '../record.ts';
import type { Scene } from '../subject.ts';
import { enter, found } from './alliances.ts';

/** Banners of the first alliances, by the world's number, so that two worlds never share one; signs that every font has. */
const BANNERS = [
  ['Les Veilleurs d’Ambre', '✦'],
  ['Compagnie du Gué', '⚓'],
  ['Pacte de Cendre', '▲'],
  ['La Haute Garde', '◆'],
  ['Ligue des Serres', '❖'],
  ['L’Ordre du Fanal', '★'],
  ['Les Loups du Givre', '☾'],
  ['Cercle des Sondeurs', '✚'],
  ['Les Mains de Fer', '⚒'],
  ['Fraternité d’Onde', '≈'],
  ['Les Passeurs', '➤'],
  ['Conclave des Ronces', '✿'],
] as const;

const ALLIANCES = 6;
const MEMBERS = 8;
const FIRST_LANDS = 3;
/** Sectors around the capital that nobody holds at the start. */
const CLEARING = 2;

const distance = (a: number, b: number): number =>
  Math.max(Math.abs(((a - 1) % 25) - ((b - 1) % 25)), Math.abs(Math.floor((a - 1) / 25) - Math.floor((b - 1) / 25)));

/** First lands lie so near their leader's home. */
const AROUND = 2;
/** Alliances begin so near the capital that they can come there within a season. */
const REACH = 8;

const homeOf = ({ id, name, slot }: Readonly<Commander>): number => city([id, name, 0, slot, 0]).sector;

/** First lands of an alliance: a few that touch each other, around its leader's home and towards a rival's, if it has one. */
function settle({ world }: Scene, leader: Readonly<Commander>, rival: number): void {
  const home = homeOf(leader);
  const remote = (id: number): number => Math.max(0, distance(id, home) - AROUND) + distance(id, rival) / SECTORS;
  const isFree = (id: number): boolean =>
    !read(world, 'lands', id).owner &&
    !wardensOf(world, id) &&
    distance(id, CAPITAL) > CLEARING &&
    neighbours(id).every((next) => [0, leader.alliance].includes(read(world, 'lands', next).owner));
  const sectors = Array.from({ length: SECTORS }, (_, i) => i + 1);
  const start = sectors.filter(isFree).sort((a, b) => remote(a) - remote(b) || a - b)[0];
  if (!start) return;
  edit(world, 'lands', start).owner = leader.alliance;
  for (let n = 1; n < FIRST_LANDS; n++) {
    const around = landsOf(world, leader.alliance)
      .flatMap((land) => neighbours(land.id))
      .filter(isFree);
    if (around.length) edit(world, 'lands', pick(world, around)).owner = leader.alliance;
  }
}

/**
 * Alliances stand all over the map, but every other one beside the one before, so that they soon have something to fight
 * for.
 */
function chooseLeader(free: readonly Readonly<Commander>[], homes: readonly number[]): Readonly<Commander> {
  const gap = (one: Readonly<Commander>): number => Math.min(...homes.map((home) => distance(homeOf(one), home)));
  if (homes.length % 2) {
    const near = (one: Readonly<Commander>): number => distance(homeOf(one), homes.at(-1)!);
    return free.reduce((best, one) => (near(one) < near(best) ? one : best));
  }
  const central = free.filter((one) => distance(homeOf(one), CAPITAL) <= REACH);
  return (central.length ? central : free).reduce((best, one) => (gap(one) > gap(best) ? one : best));
}

/** The people of a new world: simulated commanders, most of them in a few alliances that hold their first lands. */
export function inhabit(scene: Scene, count: number): void {
  const { world } = scene;
  const people = populate(scene, count);
  const active = people.filter(({ behaviour }) => behaviour !== 'inactive');
  const alliances = Math.min(ALLIANCES, Math.floor(active.length / MEMBERS));
  const homes: number[] = [];
  for (let n = 0; n < alliances; n++) {
    const leader = chooseLeader(active, homes);
    homes.push(homeOf(leader));
    active.splice(active.indexOf(leader), 1);
    const others = active.splice(0, MEMBERS - 2 + rollWhole(world, 3));
    const [name, badge] = inTurn(BANNERS, (world.id - 1) * ALLIANCES + n);
    found(scene, leader.id, name, badge);
    others.forEach((member, i) => enter(world, member.id, leader.alliance, i < 2 ? 4 : i < 4 ? 3 : 1));
    settle(scene, leader, n % 2 ? homes[n - 1]! : homeOf(leader));
  }
}
