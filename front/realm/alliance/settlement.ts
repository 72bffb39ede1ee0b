import { CAPITAL, city, SECTORS } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { pick, rollWhole } from '../chance.ts';
import { landsOf } from '../map/territories.ts';
import type { Commander } from '../people/commanders.ts';
import { populate } from '../people/population.ts';
import { edit } from '../record.ts';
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
const CLEARING = 4;

const distance = (a: number, b: number): number =>
  Math.max(Math.abs(((a - 1) % 25) - ((b - 1) % 25)), Math.abs(Math.floor((a - 1) / 25) - Math.floor((b - 1) / 25)));

/**
 * First lands of an alliance: a few that touch each other, around its leader's home or near it. Every other alliance
 * settles beside the one before, so that they soon have something to fight for.
 */
function settle({ world }: Scene, leader: Readonly<Commander>, rival: number): void {
  const home = landsOf(world, rival)[0]?.id ?? city([leader.id, leader.name, 0, leader.slot, 0]).sector;
  const isFree = (id: number): boolean =>
    !world.lands[id].owner &&
    distance(id, CAPITAL) > CLEARING &&
    neighbours(id).every((next) => [0, leader.alliance].includes(world.lands[next].owner));
  const sectors = Array.from({ length: SECTORS }, (_, i) => i + 1);
  const start = sectors.filter(isFree).sort((a, b) => distance(a, home) - distance(b, home) || a - b)[0];
  if (!start) return;
  edit(world, 'lands', start).owner = leader.alliance;
  for (let n = 1; n < FIRST_LANDS; n++) {
    const around = landsOf(world, leader.alliance)
      .flatMap((land) => neighbours(land.id))
      .filter(isFree);
    if (around.length) edit(world, 'lands', pick(world, around)).owner = leader.alliance;
  }
}

/** The people of a new world: simulated commanders, most of them in a few alliances that hold their first lands. */
export function inhabit(scene: Scene, count: number): void {
  const { world } = scene;
  const people = populate(scene, count);
  const active = people.filter(({ behaviour }) => behaviour !== 'inactive');
  const alliances = Math.min(ALLIANCES, Math.floor(active.length / MEMBERS));
  for (let n = 0; n < alliances; n++) {
    const [leader, ...others] = active.splice(0, MEMBERS - 1 + rollWhole(world, 3));
    const [name, badge] = BANNERS[((world.id - 1) * ALLIANCES + n) % BANNERS.length];
    found(scene, leader.id, name, badge);
    others.forEach((member, i) => enter(world, member.id, leader.alliance, i < 2 ? 4 : i < 4 ? 3 : 1));
    settle(scene, leader, n % 2 && leader.alliance - 1);
  }
}
