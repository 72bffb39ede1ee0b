/*
 * Stores named markers on sectors, either private to a player or shared with an alliance, and
 * shows each player both sets. One field decides which: an alliance of 0 makes a pin private.
 * Pinning and unpinning check rank and ownership, and an hourly sweep drops pins whose player or
 * alliance no longer exists.
 */
import { SECTORS } from '../../ground/geometry.ts';
import { OFFICER } from '../../social/rules.ts';
import { between, type Checks, text, whole } from '../checks.ts';
import { line, whole as wholeField } from '../fields.ts';
import { insert, list, listBy, remove, type Row, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Orders, Scene, View } from '../subject.ts';
import { landName } from './lands.ts';

export interface Pin extends Row {
  player: number;
  sector: number;
  label: string;
  /** The alliance that shares it, or 0. */
  alliance: number;
}

export interface Tables {
  pins: Pin;
}

export const tables: Checks<Tables> = {
  pins: { player: whole, sector: between(1, SECTORS), label: text, alliance: whole },
};

/** Of one's own, and of an alliance. */
const MOST = 20;

const own = (world: World, player: number): Readonly<Pin>[] =>
  listBy(world, 'pins', 'player', player).filter(({ alliance }) => !alliance);

/**
 * Without the test for 0, a player outside any alliance would be given everybody's private pins,
 * since those carry alliance 0.
 */
const shared = (world: World, alliance: number): readonly Readonly<Pin>[] =>
  alliance ? listBy(world, 'pins', 'alliance', alliance) : [];

export const orders: Orders = {
  'world.pin': {
    fields: { sector: wholeField(1, 500), label: line(40), shared: (value) => (value === 'yes' ? value : null) },
    // Holds only for a shared pin with a typed label; an empty one is replaced by the land's name,
    // which the player did not write.
    speaks: (_turn, { label, shared: forAll }) => !!forAll && !!label,
    apply({ world, me }, { sector, label, shared: forAll }) {
      must(!forAll || (me.alliance && me.rank >= OFFICER), `Les repères d’alliance demandent le rang ${OFFICER}.`);
      const alliance = forAll ? me.alliance : 0;
      // The limit counts one set at a time: 20 private pins do not keep an officer from adding a
      // shared one.
      const pins = alliance ? shared(world, alliance) : own(world, me.id);
      must(pins.length < MOST, `${MOST} repères au plus. Retires-en un d’abord.`);
      const name = label || landName(sector);
      insert(world, 'pins', { player: me.id, sector, label: name, alliance });
    },
  },
  'world.unpin': {
    fields: { id: wholeField(1) },
    apply({ world, me }, { id }) {
      const pin = world.pins[id];
      must(pin, 'Ce repère n’existe plus.');
      // For a shared pin, authorship counts only within the same alliance; there, officers may
      // also remove the pins of others.
      const isMine = pin.player === me.id;
      // Whoever has left takes nothing along.
      const may = pin.alliance ? pin.alliance === me.alliance && (isMine || me.rank >= OFFICER) : isMine;
      must(may, 'Ce repère appartient à l’alliance.');
      remove(world, 'pins', id);
    },
  },
};

/** Pins of alliances that are gone. */
export function mend({ world }: Scene): void {
  for (const { id, alliance, player } of list(world, 'pins')) {
    if (!world.commanders[player] || (alliance && !world.alliances[alliance])) remove(world, 'pins', id);
  }
}

export const hour = mend;

export const view: View = {
  world: ({ world, me }) => ({
    pins: [...own(world, me.id), ...shared(world, me.alliance)].map(({ id, sector, label, alliance, player }) => ({
      id,
      sector,
      label,
      alliance,
      player,
    })),
  }),
};
