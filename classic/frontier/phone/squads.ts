import type { Shell } from './state.ts';
import type { FormationEffects } from '../engine/armies.ts';

/** Squads, their bonuses and their editor. */
export interface SquadsScreen {
  /** The bonuses of a list of heroes; with the rules behind them when `teach` is set. */
  synergy(heroes: string[], teach?: boolean): string;
  /** Front and support rows; `cell` gives the markup of a place. */
  rankBoard(cell: (place: number) => string): string;
  /** What the next place in a squad needs. */
  nextSlot(): string;
  squads(): string;
  resolveSharedHeroes(): string;
  teamEditor(): string;
  bonds(): string;
  bondCard(bond: number): string;
  /** Faces in two rows. */
  miniRanks(heroes: string[]): string;
  /** A face and a name. */
  mini(hero: string): string;
  editButton(army: number): string;
  /** Opens the editor on an army, with these heroes or its own. */
  editTeam(army: number, heroes?: string[]): void;
  /** The edited squad with this hero in the chosen place. */
  previewTeam(hero: string): string[];
  previewRank(effects: FormationEffects): number;
}

// stand-in: squads
export function squadsScreen(_shell: Shell): SquadsScreen {
  return {
    synergy: () => '',
    rankBoard: () => '',
    nextSlot: () => '',
    squads: () => '',
    resolveSharedHeroes: () => '',
    teamEditor: () => '',
    bonds: () => '',
    bondCard: () => '',
    miniRanks: () => '',
    mini: () => '',
    editButton: () => '',
    editTeam: () => undefined,
    previewTeam: () => [],
    previewRank: () => 0,
  };
}
