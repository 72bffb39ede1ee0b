import * as embassy from '../../alliance/embassy/rules.ts';
import * as jointFront from '../../alliance/joint-front/rules.ts';
import { faction, factions } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { FIRST_CONVOY } from '../convoy/tables.ts';
import * as passages from '../passages/rules.ts';
import type { AllianceWar } from '../war/plans.ts';
import { freshSide } from '../war/rules.ts';
import type { TarrowenState } from './rules.ts';
import { HISTORY_LIMIT, INCOME_EVERY, WAR_LENGTH } from './tables.ts';
/** Time to the season's first war of the computer alliances. */
const FIRST_WAR = 900;

/** Opens the territory season on a new map; war history and archives stay. */
export function fresh(w: World): void {
  const { time } = w;
  const old: TarrowenState | undefined = w.tarrowen;
  const whole = w.left >= w.duration;
  w.expansion ??= 'standard';
  const fresh: Omit<TarrowenState, 'paths' | 'joint' | 'embassy'> = {
    next: time,
    nextIncome: time + INCOME_EVERY,
    nextWar: time + FIRST_WAR,
    nextConvoy: time + FIRST_CONVOY,
    convoy: null,
    deliveries: [],
    hold: null,
    crowned: [],
    wars: [],
    history: old?.history?.slice(0, HISTORY_LIMIT) ?? [],
    seasons: old?.seasons ?? [],
    tracked: time,
    partial: !whole,
    tracksPoints: whole,
    stats: [],
    wins: [],
    reigns: [],
    reigning: null,
  };
  // The three parts left out are opened by their own features.
  w.tarrowen = fresh as TarrowenState;
  passages.fresh(w);
  jointFront.check(w);
  embassy.fresh(w);

  for (const p of w.players) {
    delete p.reviewSeason;
    delete p.reviewUntil;
  }
  for (const side of [...factions(w), ...w.players] as (Alliance | (Commander & { truceUntil?: number }))[]) {
    delete side.objective;
    delete side.truceUntil;
  }
  for (const alliance of factions(w)) adoptDuel(w, alliance);
}

/** Carries a duel of an older save over as a war that only runs out. */
function adoptDuel(w: World, alliance: Alliance): void {
  const { war } = alliance;
  const { wars } = w.tarrowen;
  if (!war || wars.some(({ sides }) => sides.some(({ id }) => id === alliance.id))) return;
  const enemy = faction(w, war.id);
  if (enemy?.war?.id !== alliance.id) {
    alliance.war = null;
    return;
  }
  // No longer than a war may last, or the campaign would not load again.
  const end = Math.min(Math.max(war.end, w.time), w.time + WAR_LENGTH);
  war.end = end;
  enemy.war.end = end;
  const sides: AllianceWar['sides'] = [freshSide(alliance.id), freshSide(enemy.id)];
  wars.push({ start: w.time, end, next: end, front: null, sides, legacy: true });
}
