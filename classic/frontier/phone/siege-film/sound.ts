/** What a siege sounds like. */
import { createAudio, type SoundEvent } from '../../../quaddle/audio.ts';
import type { CombatEvent, SiegeCombat } from '../../battles/siege/rules.ts';
import { muteSiegeAudio, siegeSound } from './audio.ts';

const VOLUME = 0.7;
/** A step longer than this is a jump, s. */
const JUMP = 0.55;
/** The mixer's field, and where the camps stand in it. */
const FIELD = 1280;
const PLACE = { attack: 380, defense: 900 };

/** Makes sieges audible after a press; false when the browser refuses. */
export async function unlockSiegeAudio(): Promise<boolean> {
  if (!siegeSound.handle) {
    siegeSound.handle = createAudio();
    siegeSound.handle.setVolume(VOLUME);
  }
  return siegeSound.handle.unlock();
}

function cue({ kind, side, hero }: CombatEvent): SoundEvent[] {
  const x = PLACE[side];
  if (kind === 'burst') return [{ type: 'burst', x: FIELD - x }];
  if (kind === 'hit') return [{ type: 'shot', kind: hero ? 'cannon' : 'enemy', x }];
  return kind === 'shield' ? [{ type: 'shield', x }] : [];
}

/** Plays what has happened since the last frame. A jump, a pause or a late frame plays nothing: no backlog ever does. */
export function playSiege(combat: SiegeCombat, t: number, audible: boolean): void {
  const { handle, heard } = siegeSound;
  if (!audible || !handle) {
    if (siegeSound.playing) muteSiegeAudio();
    return;
  }
  if (heard === null || t < heard || t - heard > JUMP) {
    muteSiegeAudio();
    siegeSound.heard = t;
    return;
  }
  siegeSound.heard = t;
  siegeSound.playing = true;
  const cues = combat.events.filter((event) => event.t > heard && event.t <= t && event.amount).flatMap(cue);
  if (cues.length) handle.update({}, cues, true);
}
