import type { March } from '../../battles/march/rules.ts';
import { everyone, player } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { tarrowenTargets } from '../../territory/network/rules.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import { sideEntity, sideOf } from '../../ground/sides.ts';
import type { Camp, CityAward, CityColumn, CityOffensive, CityResult } from './rules.ts';
import { LOG_LIMIT, phases } from './tables.ts';

export function isColumn(m: Pick<March, 'kind'>): boolean {
  return m.kind === phases.forming || m.kind === phases.march || m.kind === phases.fight;
}

/** The offensive's columns in the order of their commitment, of one camp or of both. */
export function columnsOf(w: Pick<World, 'marches'>, war: CityOffensive, camp?: Camp): CityColumn[] {
  return w.marches.filter((m) => m.cityId === war.id && (!camp || m.citySide === camp)) as CityColumn[];
}

export function campOf(war: CityOffensive, p: Pick<Commander, 'id' | 'alliance'>): Camp | null {
  const side = sideOf(p);
  if (side === war.attack) return 'attack';
  return side === war.defense ? 'defense' : null;
}

/** Everybody whose side attacks or defends. */
export function people(w: World, war: CityOffensive): Commander[] {
  return everyone(w).filter((p) => campOf(war, p));
}

/** The city is still a legal target of the attack's leader. Its own columns, which make the tile busy, are left out. */
export function connected(w: World, war: CityOffensive): boolean {
  const leader = player(w, war.leader);
  if (!leader) return false;
  const marches = w.marches.filter(({ cityId }) => cityId !== war.id);
  return tarrowenTargets({ ...w, marches }, leader).includes(war.tile);
}

/** Brings a column home from wherever it stands. */
export function release(w: World, column: March, s: EngineServices): void {
  if (column.kind === phases.forming) {
    w.marches = w.marches.filter((m) => m !== column);
    return;
  }
  // On the road it turns back like a reinforcement: home after the time it has travelled.
  if (column.kind === phases.march) column.kind = 'reinforce';
  s.sendHome(w, column);
}

export function cancel(w: World, war: CityOffensive, reason: 'cut' | 'short', s: EngineServices): void {
  const [fr, en] =
    reason === 'cut'
      ? ['Offensive annulée · route ou villes perdues', 'Offensive cancelled · road or required cities lost']
      : ['Offensive annulée · deux formations requises', 'Offensive cancelled · two formations required'];
  for (const p of people(w, war)) if (!p.bot) s.report(w, p, fr, en);
  close(w, war, reason, [], s);
}

/** Logs the offensive's result, ends it and sends everybody home. */
export function close(
  w: World,
  war: CityOffensive,
  result: CityResult['result'],
  awards: CityAward[],
  s: EngineServices,
): void {
  const { cityFront } = w;
  const name = (side: string) => sideEntity(w, side)?.name ?? null;
  cityFront.log.unshift({
    id: war.id,
    season: w.season,
    tile: war.tile,
    result,
    turns: war.turns,
    attack: name(war.attack),
    defense: name(war.defense),
    awards,
  });
  cityFront.log.length = Math.min(cityFront.log.length, LOG_LIMIT);
  cityFront.wars = cityFront.wars.filter((other) => other !== war);
  for (const column of columnsOf(w, war)) {
    release(w, column, s);
    if (result === 'attack' || column.citySide === 'defense') continue;
    withdrawals.note(w, player(w, column.id)!, war.tile, result !== 'defense');
  }
}
