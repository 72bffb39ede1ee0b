import { type PowerKind, powerOf } from '../../battles/powers/tables.ts';

/** The light behind a hero, by the kind of their power, in the order of the stages' pictures. */
const TINTS: Record<PowerKind, string> = {
  wave: '#ffc453',
  shield: '#72ddff',
  heal: '#6bffc2',
  strike: '#bdacff',
  fury: '#ff8a65',
  haste: '#a7edff',
};

export const tint = (hero: string): string => TINTS[powerOf(hero).kind];

/** The cell of `power-stages` and `crests` that belongs to the hero's power. */
export const stageCell = (hero: string): number => Object.keys(TINTS).indexOf(powerOf(hero).kind);
