import { initDiplomacy } from '../../alliance/embassy/rules.ts';
import { checkJoint } from '../../alliance/joint-front/rules.ts';
import type { World } from '../../engine/records.ts';
import { FIRST_CONVOY } from '../convoy/tables.ts';
import { initPaths } from '../passages/rules.ts';
import { HISTORY_LIMIT, INCOME_EVERY } from './tables.ts';

/** Opens the territory season on a new map. */
export function initTarrowen(w: World): void {
  // stand-in: territory season
  w.expansion ??= 'standard';
  const old: World['tarrowen'] | undefined = w.tarrowen;
  const { time } = w;
  w.tarrowen = {
    next: time,
    nextIncome: time + INCOME_EVERY,
    nextWar: time + 900,
    nextConvoy: time + FIRST_CONVOY,
    convoy: null,
    deliveries: [],
    hold: null,
    crowned: [],
    wars: [],
    history: old?.history?.slice(0, HISTORY_LIMIT) ?? [],
    seasons: old?.seasons ?? [],
    tracked: time,
    partial: w.left < w.duration,
    tracksPoints: w.left >= w.duration,
    stats: [],
    wins: [],
    reigns: [],
    reigning: null,
  } as unknown as World['tarrowen'];
  initPaths(w);
  checkJoint(w);
  initDiplomacy(w);
}

/** The territory season's load check. */
export function validateTarrowen(_w: World): void {
  // stand-in: territory season
}
