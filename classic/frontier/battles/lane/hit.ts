import type { World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from './rules.ts';
import { pick } from '../../ground/lookups.ts';
import { missionEvent } from '../../missions/journal/rules.ts';
import { guardianDamage } from '../expedition/rules.ts';
import { impact } from '../powers/rules.ts';
import { hitTitan } from '../titan/rules.ts';

/** The one way damage reaches an object; answers the damage really dealt. */
export function hit(w: World, b: LaneBattle, o: LaneObject, damage: number): number {
  if (b.titan && o.kind === 'boss') {
    const dealt = hitTitan(w, b, damage);
    impact(b, o, dealt);
    return dealt;
  }
  const dealt = Math.min(o.hp, b.expedition ? throughFront(b, o, damage) : damage);
  if (dealt <= 0) return 0;
  o.hp -= dealt;
  impact(b, o, dealt);
  const human = pick(w.players, b.id);
  if (human) missionEvent(w, human, 'battleDamage', dealt, { tile: b.tile });
  return dealt;
}

/** The favoured branch hits harder; a raised shield lets little through. */
function throughFront(b: LaneBattle, o: LaneObject, damage: number): number {
  const run = b.expedition!;
  const shield = o.kind === 'boss' && run.armored ? 0.15 : 1;
  return guardianDamage(b, o, Math.round(damage * run.bonus * shield));
}
