import type { SoundEvent } from '../../../quaddle/audio.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { Breach } from '../../events/breach/records.ts';
import { type ArenaCue, cue as arenaCue } from '../../events/league/panel.ts';
import { unavailable } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';

/** What the next snapshot is compared with: one battle of one kind, at one time. */
type Heard =
  | ({ kind: 'arena' } & ArenaCue)
  | { kind: 'breach'; key: string; at: number; played: number }
  | {
      kind: 'lane';
      key: string;
      at: number;
      burst: number | null;
      cast: number | undefined;
      count: number;
      /** Battle time of the last shot that was played. */
      shot: number;
    };

/** A link that stood still this long has nothing to tell: seconds of battle, and ticks of the arena. */
const LONGEST_GAP = 0.7;
const LONGEST_ARENA_GAP = 16;
/** Kills at the breach and shots on the lane are not heard more often, s. */
const KILL_EVERY = 0.65;
const SHOT_EVERY = 0.45;
const FRESH_SHOT = 0.25;

/** The mixer's field. */
const FIELD = 1280;
const LANES = 3;
const LOUD = ['blast', 'leak', 'freeze'];

const goesOn = (now: number, before: number, gap: number): boolean => now > before && now - before <= gap;

/** The same battle as at the last snapshot, if it has only moved on a little. */
function previous<Kind extends Heard['kind']>(phone: Phone, kind: Kind, key: string, at: number, gap = LONGEST_GAP) {
  const last = phone.lastCue as Heard | null;
  const same = phone.laneSound && last?.kind === kind && last.key === key && goesOn(at, last.at, gap);
  return same ? (last as Heard & { kind: Kind }) : null;
}

function arena(phone: Phone): SoundEvent | null {
  const cue = arenaCue(phone);
  const last = cue && previous(phone, 'arena', cue.key, cue.at, LONGEST_ARENA_GAP);
  phone.lastCue = cue && { kind: 'arena', ...cue };
  return last && cue ? { type: cue.strong ? 'burst' : 'hit', x: cue.x } : null;
}

function breach(phone: Phone, { id, time, effects }: Pick<Breach, 'id' | 'time' | 'effects'>): SoundEvent | null {
  const last = previous(phone, 'breach', id, time);
  const heard = { kind: 'breach', key: id, at: time, played: playedBefore(phone, id) };
  phone.lastCue = heard;
  if (!last) return null;
  const news = effects.filter(({ at }) => at > last.at);
  const loud = news.find(({ kind }) => LOUD.includes(kind));
  const kill = time - last.played >= KILL_EVERY ? news.find(({ kind }) => kind === 'kill') : undefined;
  const effect = loud ?? kill;
  if (!effect) return null;
  heard.played = time;
  return { type: loud ? 'burst' : 'hit', x: ((effect.lane + 0.5) * FIELD) / LANES };
}

function playedBefore(phone: Phone, id: string): number {
  const last = phone.lastCue as Heard | null;
  return last?.kind === 'breach' && last.key === id ? last.played : -Infinity;
}

function lane(phone: Phone, battle: LaneBattleView): SoundEvent | null {
  const { key, t, burstAt, cast, count, shot } = battle;
  const last = previous(phone, 'lane', key, t);
  const heard = { kind: 'lane', key, at: t, burst: burstAt, cast: cast?.at, count, shot: last?.shot ?? -Infinity };
  phone.lastCue = heard;
  if (!last) return null;
  const x = battle.x * FIELD;
  const struck = cast?.at !== last.cast && (cast?.kind === 'strike' || cast?.kind === 'wave');
  if ((burstAt !== null && burstAt !== last.burst) || struck) return { type: 'burst', x };
  if (count < last.count) return { type: 'hit', x };
  if (!shot || shot.at - last.shot < SHOT_EVERY || t - shot.at >= FRESH_SHOT) return null;
  heard.shot = shot.at;
  return { type: 'shot', kind: 'enemy', x };
}

function cue(phone: Phone): SoundEvent | null {
  const { dialog, film, battle } = phone;
  const audible = !unavailable(phone) && !phone.root.ownerDocument?.hidden && !film;
  const live = phone.m.breach?.live;
  if (audible && dialog === 'lgFight') return arena(phone);
  if (audible && dialog === 'bdHome' && live) return breach(phone, live);
  if (audible && battle) return lane(phone, battle);
  phone.mix?.stop();
  phone.lastCue = null;
  return null;
}

/** Compares this snapshot with the one before, and plays what happened. */
export function laneAudio(phone: Phone): void {
  const event = cue(phone);
  if (event) phone.mix?.update({}, [event], true);
}
