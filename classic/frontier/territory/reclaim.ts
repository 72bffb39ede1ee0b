/*
 * Handles an invasion of one tile, costing it a fortification level or its owner. The former owner
 * is looked up first, since the transfer overwrites `tile.owner` and the closing message still
 * needs him.
 */
import { player } from '../ground/lookups.ts';
import { tell } from '../ground/messages.ts';
import type { Tile, World } from '../ground/records.ts';
import * as provinces from './provinces/rules.ts';
import { territoryChanged } from './season/crown.ts';

/** An invasion arrives: it wears a fortification down, or takes the sector. */
export function captureAI(w: World, tile: Tile): void {
  const p = player(w, tile.owner);
  if (tile.level > 1) {
    tile.level -= 1;
    if (p) tell(w, p, 'Une fortification a repoussé une invasion.', 'A fortification stopped an invasion.');
    return;
  }
  provinces.changed(w, tile);
  tile.owner = 'ai';
  // Runs after the transfer, so that the holds are judged with the sector already lost.
  territoryChanged(w);
  if (p) tell(w, p, 'La varrow a repris un secteur.', 'The varrow reclaimed a sector.');
}
