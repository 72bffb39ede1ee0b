/** Times of the games of skill: rules play them, the server waits for them, and texts promise them. */

/** How long a whole run lasts, seconds. */
export const SECONDS = { assault: 18, escort: 25, hunt: 30, rampart: 15 };

/** A siege must last this much longer, or a run is not begun; an assault is steered and confirmed in it. Milliseconds. */
export const NEEDED = { assault: 20_000, rampart: 1000 * SECONDS.rampart };

/** The best scores, and what they add to a detachment's power, percent. */
export const PERFECT = { assault: 120, rampart: 10 };
export const FULL_BONUS = 30;

/** An escort, a hunt and a raid must be finished so long after their start. */
export const FINISH = { minutes: 10, told: 'dix minutes' };
