import type { SquadContext } from '../../phone/context.ts';
import type { FormationPlan } from './rules.ts';

/** A squad being edited; one for each army at most. */
export interface FormationCopy {
  army: number;
  /** Heroes in the order of their places. */
  ids: string[];
  /** The place being filled, from 0. */
  slot: number;
  plan: FormationPlan;
  /** Monotonic milliseconds of a save that waits for its answer; 0 when none. */
  pending: number;
  swap: boolean;
  options: boolean;
  tip: string;
  filter: string;
}

export interface FormationEditor {
  /** Drops every copy. */
  reset(): void;
  /** The army's copy, or a new one with these heroes; `fresh` drops all copies first. */
  start(army: number, heroes: string[], fresh?: boolean): FormationCopy;
  /** Army tabs, board, settings, comparison and save. */
  head(copy: FormationCopy): string;
  /** The candidates in their order, each drawn by `card`. */
  roster(copy: FormationCopy, heroes: string[], card: (hero: string) => string): string;
  click(action: string, id: string, copy: FormationCopy): boolean;
  /** The snapshot shows what the copy asked for. */
  confirmed(copy: FormationCopy): boolean;
  /** A copy that still differs from its army. */
  unsaved(): FormationCopy | undefined;
}

// stand-in: squad editor
export function formationsPhone(_ui: SquadContext): FormationEditor {
  return {
    reset: () => undefined,
    start: (army, ids) => ({
      army,
      ids,
      slot: 0,
      plan: { name: '', style: 'assault', exclusive: false, presets: {} },
      pending: 0,
      swap: false,
      options: false,
      tip: '',
      filter: 'all',
    }),
    head: () => '',
    roster: () => '',
    click: () => false,
    confirmed: () => false,
    unsaved: () => undefined,
  };
}
