/**
 * Everything that can be worn on a head, by name. `presses` says how hair lies under it (`flat`, `helmet` or `hood`), `hides`
 * that no face is seen.
 */
import { CROWNS } from './crowns.js';
import { EXTRAS } from './extras.js';
import { HATS } from './hats.js';
import { HELMETS } from './helmets.js';
import { HOODS } from './hoods.js';

export const GEAR = { ...HATS, ...HELMETS, ...HOODS, ...CROWNS, ...EXTRAS };
