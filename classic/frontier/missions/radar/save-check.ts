/*
 * Validates the radar part of a world and throws at the first commander whose log or marches break
 * the rules. Each log is created if absent, then checked along with the marches still heading to a
 * signal or surveying one.
 */
import type { World } from '../../ground/records.ts';
import type { March } from '../../battles/march/rules.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { CLUES, SIGNALS, TROOPS_PER_RANK } from './tables.ts';
import { fresh, MAX_OFFERS, type RadarLog, RECENT } from './rules.ts';

const isChoice = (choice: unknown): boolean => choice === 0 || choice === 1;

const isKind = (kind: unknown): boolean => isWhole(kind, 0, SIGNALS.length - 1);

/**
 * Observatory ids start with `obs:` and are refused in `used`; `collect` drops them too, since it
 * keeps just the ids of the current ordinary board.
 */
const isLog = ({ clues, cleared, observatories, used, recent }: RadarLog): boolean =>
  isWhole(clues, 0, CLUES) &&
  isWhole(cleared, 0) &&
  isWhole(observatories, 0) &&
  Array.isArray(used) &&
  used.length <= MAX_OFFERS &&
  used.every((id) => typeof id === 'string' && /^sig:\d+:\d+:\d+$/.test(id)) &&
  Array.isArray(recent) &&
  recent.length <= RECENT &&
  recent.every((entry) => isRecord(entry) && isKind(entry.kind) && isChoice(entry.choice) && isRecord(entry.loot));

/**
 * Holds at both stages: a survey copies its march, so target tile and troops stay the same.
 */
const isMission = ({ signal, tile, regular }: March): boolean =>
  isRecord(signal) &&
  isKind(signal.kind) &&
  isChoice(signal.choice) &&
  typeof signal.id === 'string' &&
  /^(sig|obs):[\d:]+$/.test(signal.id) &&
  signal.tile === tile &&
  isWhole(signal.rank, 1, 3) &&
  regular === TROOPS_PER_RANK * signal.rank;

/** Load check; creates missing logs. */
export function check(w: World): void {
  for (const p of w.players) {
    const sent = w.marches.filter(({ id, kind }) => id === p.id && (kind === 'signal' || kind === 'survey'));
    // Fewer ids than marches means that two of them carry the same signal.
    const ids = new Set(sent.map((march) => march.signal?.id));
    const sound = isRecord(fresh(p)) && isLog(fresh(p)) && sent.every(isMission) && ids.size === sent.length;
    if (!sound) throw new Error('Invalid Varrow radar');
  }
}
