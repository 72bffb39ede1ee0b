/** A troop branch. Not to be mistaken for a hero's class, which the hero catalogue also calls a branch. */
export type Branch = 'infantry' | 'armor' | 'air';

interface Corps {
  fr: string;
  en: string;
  /** Building id of the school that trains the branch. */
  site: 'infantry' | 'armory' | 'airfield';
  /** The branch it counters in a siege. */
  beats: Branch;
}

/** The three branches. Their order settles ties wherever specialists are chosen. */
export const CORPS: Record<Branch, Corps> = {
  infantry: { fr: 'Infanterie', en: 'Infantry', site: 'infantry', beats: 'air' },
  armor: { fr: 'Blindés', en: 'Armor', site: 'armory', beats: 'infantry' },
  air: { fr: 'Aviation', en: 'Air wing', site: 'airfield', beats: 'armor' },
};

/** School level that each grade (I to VI) asks for. The headquarters must stand one level higher from grade II on. */
export const TIERS = [1, 4, 8, 12, 17, 22];

/** Metal per point of training work. */
export const TRAINING_METAL: Record<Branch, number> = { infantry: 1.5, armor: 3, air: 2.5 };
