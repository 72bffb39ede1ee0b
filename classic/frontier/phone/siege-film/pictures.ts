import { arenaOf } from '../../battles/siege/ground.ts';
import type { SiegeCombat } from '../../battles/siege/rules.ts';
import type { PublicCommander } from '../../engine/snapshots.ts';
import { eraFor } from '../../progression/eras/rules.ts';
import { ERAS } from '../../progression/eras/tables.ts';

const isFortress = (fortress: number | null): fortress is number =>
  Number.isInteger(fortress) && fortress! >= 0 && fortress! < ERAS.length;

/** The picture of the ground on which a siege is fought. */
export const groundOf = ({ fortress, arena }: Pick<SiegeCombat, 'fortress' | 'arena'>): string =>
  isFortress(fortress) ? `siege-era-${fortress}` : arena === 'caldera' || arena === 'glacier' ? arena : 'rampart';

/** What armies are drawn with on any ground. */
export const ARMIES = ['fighters', 'legends', 'paragon-side', 'crests', 'distinctions'];

/** Everything that a siege on this ground is drawn with. */
export const picturesOn = (ground: string): string[] => [ground, ...ARMIES];

/** What a siege against this commander will be drawn with. */
export const picturesAgainst = ({ bot, hq, alliance }: PublicCommander): string[] =>
  picturesOn(groundOf({ fortress: bot ? null : eraFor(hq), arena: arenaOf(alliance) }));
