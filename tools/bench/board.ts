import type { World } from '../../classic/frontier/ground/records.ts';
import { midSeason } from '../play/board.ts';

let text: string | undefined;

/** The board of all figures: a full one in mid-season, with every army out. Every caller gets a copy of his own. */
export const fullBoard = (): World => JSON.parse((text ??= JSON.stringify(midSeason(7)))) as World;
