/** Time an invitation stays open for a partner, in seconds. */
export const WINDOW = 110;
/** An alliance gets no new invitation until this long after its last one. */
export const REST = 300;
/** A finished pair stays on the public map this long. */
export const RECENT = 80;
/** Time a march and its lane battle may need after the window; also what a season must still hold. */
export const ROAD = 45;
/** A computer follow-up may be chosen this long after a pair concluded. */
export const FOLLOW = 210;
export const HISTORY = 12;
/** Results shown to a commander. */
export const SHOWN = 4;
export const SKIP_LIMIT = 8;
/** Below this headquarters level a human's sectors are left alone. */
export const SAFE_HEADQUARTERS = 6;
/** War points that one capture can earn. */
export const WAR_POINTS = [1, 3, 6, 8] as const;
