import { interruptPosts } from '../../alliance/command-post/fronts.ts';
import { faction } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { holds, network, type NetworkTeam, ruling, type SupplyNetwork } from '../network/rules.ts';
import { memberOf, sideName } from '../../ground/sides.ts';
import { CORONATION, CROWN_EPS, HOLD, NEUTRAL } from './tables.ts';

/** The crown has been held long enough to reign. */
export function reigns(w: Pick<World, 'time' | 'tarrowen'>): boolean {
  const { hold } = w.tarrowen;
  return hold !== null && w.time + CROWN_EPS >= hold.start + HOLD;
}

/** Starts or ends the hold of the crown, and answers who holds it now. */
function retaining(w: World, net: SupplyNetwork): Readonly<NetworkTeam> | undefined {
  let team: Readonly<NetworkTeam> | undefined;
  for (const candidate of net.teams.values()) {
    if (!ruling(net, candidate)) continue;
    team = candidate;
    break;
  }
  const state = w.tarrowen;
  if (team?.id !== state.hold?.id) {
    reign(w, null);
    state.hold = team ? { id: team.id, start: w.time } : null;
  }
  return team;
}

/** Puts a side on the throne, or nobody, and books the time of the reign that ends. */
export function reign(w: World, side: string | null): void {
  const state = w.tarrowen;
  const { reigning } = state;
  if ((reigning?.id ?? null) === side) return;
  if (reigning) {
    const record = state.reigns.find(({ id }) => id === reigning.id);
    if (record) record.duration += Math.max(0, w.time - reigning.start);
    state.reigning = null;
  }
  if (side === null) return;
  if (!state.reigns.some(({ id }) => id === side)) {
    state.reigns.push({ id: side, name: sideName(w, side), duration: 0 });
  }
  const complete = (state.hold?.start ?? w.time) + HOLD;
  state.reigning = { id: side, start: Math.min(w.time, Math.max(complete, state.tracked)) };
}

/** The crown's share of a territory pass: hold, reign, and the coronation of a side's first reign. */
export function crown(w: World, net: SupplyNetwork, s: EngineServices): void {
  const team = retaining(w, net);
  const side = team && reigns(w) ? team.id : null;
  reign(w, side);
  const { crowned } = w.tarrowen;
  if (side === null || crowned.includes(side)) return;

  crowned.push(side);
  const camp = memberOf(w, side);
  // Whoever was crowned with another side this season leaves his share unpaid.
  const points = Math.floor(CORONATION.points / camp.length);
  const { cores, tickets } = CORONATION;
  for (const p of camp) {
    if (p.crownedSeason === w.season) continue;
    p.crownedSeason = w.season;
    s.score(w, p, points, 'crownPoints');
    p.cores += cores;
    p.tickets += tickets;
    if (p.bot) continue;
    s.missionEvent(w, p, 'coronation');
    s.report(
      w,
      p,
      `Couronnement · +${points} points, +${cores} cristaux, +${tickets} billets`,
      `Coronation · +${points} points, +${cores} crystals, +${tickets} tickets`,
    );
  }
}

/**
 * To be called after every change of ownership: the holds of crown, outposts and war fronts start and end with the
 * capture itself, not with the next pass.
 */
export function territoryChanged(w: World): void {
  const net = network(w);
  interruptPosts(w, net);
  retaining(w, net);
  for (const { front, sides } of w.tarrowen.wars) {
    for (const { id, plan } of sides) {
      if (plan?.id === 'hold' && !plan.done && !(front !== null && holds(w, net, id, front))) plan.since = null;
    }
  }
}

/** To be called after every change of membership, and when a save is loaded. */
export function realignTerritory(w: World): void {
  const survives = (side: string) => side.startsWith('solo:') || faction(w, side) !== undefined;
  const { paths, convoy } = w.tarrowen;
  if (paths) paths.teams = paths.teams.filter(({ id }) => survives(id));
  const front = w.cityFront;
  if (front?.cooldowns) {
    front.cooldowns = front.cooldowns.filter(
      ({ id, until, seats }) => until > w.time && (survives(id) || (seats?.length ?? 0) > 0),
    );
  }
  if (convoy && convoy.owner !== NEUTRAL && !memberOf(w, convoy.owner).length) {
    convoy.owner = NEUTRAL;
    convoy.name = '◇';
  }
  territoryChanged(w);
}
