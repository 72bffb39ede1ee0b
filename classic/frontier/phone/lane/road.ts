/** The column stays this far from the road's edges. */
export const EDGE = 0.08;

/** An aim within the road. */
export const onRoad = (x: number): number => Math.min(1 - EDGE, Math.max(EDGE, x));
