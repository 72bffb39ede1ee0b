/** How alliances stand to each other: what one declares, and what holds when both say the same. */
import type { Relation } from '../../snapshot.ts';
import { relations } from '../../social/tables.ts';
import { announceTo, linesOf } from '../chat/rooms.ts';
import { DAY } from '../clock.ts';
import { among, whole } from '../fields.ts';
import { edit, insert, listBy, read } from '../record.ts';
import { must } from '../refusal.ts';
import type { Orders, Scene, Turn } from '../subject.ts';
import { consider, isSimulated } from './admissions.ts';
import { declared, leader, relation, RELATIONS } from './alliances.ts';
import { note, noteBy } from './chronicle.ts';
import { authorized } from './treasury.ts';

/** Both sides of a proposal in one number: whoever is asked, times this, and whoever asks. */
export const PAIR = 1_000_000;

/** The other side's officers hear of it, once a day from each alliance, however often it changes its mind. */
function propose(scene: Scene, from: number, to: number, kind: Relation): void {
  const { realm, world, time } = scene;
  // Its name alone could pass for the game's own words: "Zoé exclut tout le monde".
  const opening = `Alliance ${read(world, 'alliances', from).name} · `;
  const isTold = linesOf(realm, `officers/${world.id}/${to}`).some(
    ({ player, at, text }) => !player && at > time - DAY && text.startsWith(opening),
  );
  if (isTold) return;
  announceTo(scene, to, `${opening}position déclarée : ${relations[kind]}. Répondez sous Pactes.`, 'officers');
}

/** A member says how the own alliance stands to another; when both say the same, it holds. */
export function declare(turn: Turn, to: number, kind: Relation): void {
  const { world, me } = turn;
  const from = me.alliance;
  const before = relation(world, from, to);
  const known = listBy(world, 'treaties', 'from', from).find((treaty) => treaty.to === to);
  if (known) edit(world, 'treaties', known.id).kind = kind;
  else insert(world, 'treaties', { from, to, kind });
  const after = relation(world, from, to);
  if (after === before) {
    if (kind !== 'neutral') propose(turn, from, to, kind);
    return;
  }
  noteBy(turn, `${relations[after]} · ${read(world, 'alliances', to).name}`);
  note(turn, to, `${relations[after]} · ${read(world, 'alliances', from).name}`);
}

export const orders: Orders = {
  'social.treaty': {
    fields: { id: whole(1), kind: among(...RELATIONS) },
    apply(turn, { id: other, kind }) {
      const { world } = turn;
      const alliance = authorized(turn, 'manage');
      must(world.alliances[other] && other !== alliance.id, 'Cette alliance n’existe plus.');
      must(declared(world, alliance.id, other) !== kind, 'C’est déjà votre position.');
      declare(turn, other, kind);
      if (isSimulated(world, leader(world, other)!.id)) consider(turn, 'proposed', other * PAIR + alliance.id);
    },
  },
};
