/*
 * Runs the territory season's share of an engine step: deadlines kept in w.tarrowen decide whether
 * there is work, and a full pass then serves convoy, crown, passages, embassies, income and wars.
 * One supply network is built per pass and handed to the steps that need it. Income pays the
 * season's priority first, then passages, linked cities and the reigning side.
 */
import * as commandPost from '../../alliance/command-post/fronts.ts';
import * as embassy from '../../alliance/embassy/envoys.ts';
import { everyone, tileOf } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { convoyCouncil, resolveConvoy, startConvoy } from '../convoy/rules.ts';
import { SEASON_MARGIN } from '../convoy/tables.ts';
import { holder, network, type SupplyNetwork } from '../network/rules.ts';
import { advancePaths, payPassages } from '../passages/rules.ts';
import { invest } from '../projects/rules.ts';
import { planTick } from '../war/plans.ts';
import { pulses, rivalWar, settle } from '../war/rules.ts';
import { crown, reigns } from './crown.ts';
import { credit, memberOf, projectLevel } from '../../ground/sides.ts';
import { priorityOf, seasonalSites } from './rules.ts';
import { regionOf } from '../../ground/geography.ts';
import { CITY_CORES, CROWN_EPS, CROWN_POINTS, EPS, INCOME_EVERY, PROJECT_GAINS, REGIONAL_MIN } from './tables.ts';

/** Time from a war that the computers declared, or could not declare, to their next attempt. */
const NEXT_WAR = 2100;
const RETRY_WAR = 180;

/** The territory season's share of every step: it works once a second, or when something falls due. */
export function tick(w: World, s: EngineServices): void {
  const state = w.tarrowen;
  const due = (time: number) => time <= w.time + EPS;
  // Stands before the early return, so a convoy ends on the step where it falls due, not at the
  // next one-second pass.
  if (state.convoy && due(state.convoy.end)) resolveConvoy(w, s);
  // The last pass belongs to the step that closes the season.
  const works =
    due(state.next) ||
    w.left <= CROWN_EPS ||
    due(state.nextIncome) ||
    (!state.reigning && reigns(w)) ||
    state.wars.some(({ next, end }) => due(next) || due(end));
  if (!works) return;
  state.next = w.time + 1;

  const net = network(w);
  if (!state.convoy && w.players.length && w.left > SEASON_MARGIN && due(state.nextConvoy)) startConvoy(w);
  if (state.convoy && due(state.convoy.think)) convoyCouncil(w, s);
  crown(w, net, s);
  advancePaths(w, net, s);
  embassy.tick(w, s, net);
  commandPost.tick(w, net, s);
  if (due(state.nextIncome)) {
    income(w, net, s);
    invest(w, s, net);
    // Counts from the old deadline, so late steps cause no drift: an income due at 120 and paid at
    // 120.4 leaves 240 as the next. If that is still overdue, the next step works again.
    state.nextIncome += INCOME_EVERY;
  }
  // A settled war leaves the list.
  for (const war of state.wars.slice()) {
    // Operations run before settle, so a city hold that completes in the war's last pass still
    // adds its points to the total.
    planTick(w, war, net, s);
    pulses(w, war, net);
    if (due(war.end)) settle(w, war, s);
  }
  if (due(state.nextWar) && w.players.length) state.nextWar = w.time + (rivalWar(w, s) ? NEXT_WAR : RETRY_WAR);
}

function income(w: World, net: SupplyNetwork, s: EngineServices): void {
  payPriority(w, net, s);
  payPassages(w, net, s);
  payCities(w, net);
  const { hold } = w.tarrowen;
  if (!hold || !reigns(w)) return;
  const camp = memberOf(w, hold.id);
  // Rounded down, and the rest goes unpaid: seven members get 17 each, 119 of the 120 points.
  for (const p of camp) s.score(w, p, Math.floor(CROWN_POINTS / camp.length), 'crownPoints');
}

function payPriority(w: World, net: SupplyNetwork, s: EngineServices): void {
  const { cap, points, cores } = priorityOf(w);
  for (const p of everyone(w)) {
    const count = Math.min(cap, seasonalSites(w, p, net));
    if (!count) continue;
    if (points) {
      s.score(w, p, count * points);
      credit(w, p, 'points', count * points);
    }
    if (cores) {
      p.cores += count * cores;
      credit(w, p, 'cores', count * cores);
    }
  }
}

/** A linked city pays its whole side, once the side holds enough of the region around it. */
function payCities(w: World, net: SupplyNetwork): void {
  // Pays per city, so two linked cities in a sufficiently held region pay twice. With trade at
  // level 2, each gives a member 2 crystals, 16 food and 16 metal.
  for (const site of net.sites) {
    const tile = tileOf(w, site);
    if (tile.kind !== 'city' || !net.linked.has(site)) continue;
    const side = holder(net, tile)!;
    if (net.teams.get(side)!.regions[regionOf(w, tile)]! < REGIONAL_MIN) continue;
    for (const p of memberOf(w, side)) {
      const trade = PROJECT_GAINS.trade * projectLevel(w, p, 'trade');
      p.cores += CITY_CORES;
      p.food += trade;
      p.metal += trade;
    }
  }
}
