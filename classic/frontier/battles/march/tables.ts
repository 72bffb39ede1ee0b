/** Play seconds that a guard stays who was asked for, and that a harvest takes. */
export const REQUESTED_GUARD = 180;
export const HARVEST = 30;
