/** An order may arrive so long after its answer was given up, ms. Pressed again until then, it is still the same one. */
export const LATEST = 600_000;
