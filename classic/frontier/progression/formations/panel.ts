import { teamOf } from '../../ground/lookups.ts';
import type { PortraitDrag } from '../../phone/heroes/portrait-drag.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { blankPlan, type FormationPlan, readPlan } from './rules.ts';

/** A squad being edited; one for each army at most. */
export interface FormationCopy {
  army: number;
  /** Heroes in the order of their places. */
  ids: string[];
  /** The place being filled, from 0. */
  slot: number;
  /** Edited in place; the name is what was typed. */
  plan: FormationPlan;
  /** Monotonic milliseconds of a save that waits for its answer; 0 when none. */
  pending: number;
  /** Two taps exchange two places; the first one is `slot`. */
  swap: boolean;
  /** The settings are open. */
  options: boolean;
  /** What the last action did. */
  tip: string;
  /** `all`, `free` or a branch. */
  filter: string;
}

export const same = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

interface Choice {
  /** One for each army that was opened, in that order. */
  copies: FormationCopy[];
  /** The copy on the screen. */
  shown: FormationCopy | null;
  drag: PortraitDrag | null;
  /** Monotonic milliseconds until which taps on places are ignored after a drop. */
  settled: number;
}

export const fresh = (): Choice => ({ copies: [], shown: null, drag: null, settled: 0 });

export const saved = (phone: Phone, army: number) => teamOf(phone.m, army);
export const storedPlan = (phone: Phone, army: number) => readPlan(phone.m.formationPlans?.[army]) ?? blankPlan();
export const changed = (phone: Phone, copy: FormationCopy) =>
  !same(copy.ids, saved(phone, copy.army)) || !same(readPlan(copy.plan), storedPlan(phone, copy.army));

/** The snapshot shows what the copy asked for. */
export const confirmed = (phone: Phone, copy: FormationCopy): boolean => !changed(phone, copy);

/** The first copy that still differs from its army. */
export const unsaved = (phone: Phone): FormationCopy | undefined =>
  phone.chosen.formations.copies.find((copy) => changed(phone, copy));

export const screens = () => import('./screens.ts');
