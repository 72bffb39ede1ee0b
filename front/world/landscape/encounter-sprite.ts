/** What an encounter looks like, on the map and in its lists. */
import type { Encounter } from '../../snapshot.ts';
import { creatureCells, encounterArt, type EncounterArt, giants, OTHER_CREATURE } from './tables.ts';

/** Sheet, cell and colour of its picture. */
export function encounterSprite({ id, kind, name }: Pick<Encounter, 'id' | 'kind' | 'name'>): EncounterArt {
  const art = encounterArt[kind];
  if (kind === 'boss') return Object.hasOwn(giants, name) ? giants[name]! : art;
  if (kind !== 'creature') return art;
  const slot = id.slice(id.lastIndexOf('-') + 1);
  return ['mobs', Object.hasOwn(creatureCells, slot) ? creatureCells[slot]! : OTHER_CREATURE, art[2]];
}
