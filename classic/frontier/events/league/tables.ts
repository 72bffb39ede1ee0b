/** Ticks of a match at most: ten a second, forty seconds. */
export const LIMIT = 400;

export const TICKS_PER_SECOND = 10;

/** Percent that a power gains when it is cast by hand. */
export const MANUAL = 20;

/** Stages of the hero league. */
export const STAGES = 30;

/** Inputs that a match records; one last yield may follow. */
export const INPUTS = 160;

/** Late hits are stronger from the tick after this one, so that few matches run into the time limit. */
export const LATE = 290;

/** Events that a frame keeps, and the age in ticks at which one leaves it. */
export const EVENTS = 30;
export const EVENT_AGE = 10;

/** Health, attack, skill and tempo of a stored fighter. */
export const MAX_STAT = 10_000_000;

/** Seconds that a friendly challenge waits for its answer. */
export const INVITATION = 60;

/** Matches that each commander finds again in the archive. */
export const ARCHIVED = 3;
/** Those of eight commanders. */
export const MAX_ARCHIVE = 8 * ARCHIVED;

/** Stages of one division. */
export const DIVISION_STAGES = 5;

/** Six divisions, from the first stages to the last. */
export const DIVISIONS = [
  { fr: 'Cour des recrues', en: 'Recruit yard' },
  { fr: 'Canyon rouge', en: 'Red canyon' },
  { fr: 'Couronne de glace', en: 'Ice crown' },
  { fr: 'Fête impériale', en: 'Imperial festival' },
  { fr: 'Varrow améthyste', en: 'Amethyst varrow' },
  { fr: 'Palais du ciel', en: 'Sky palace' },
] as const;
