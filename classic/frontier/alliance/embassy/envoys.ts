/*
 * Runs the computer leaders' side of diplomacy once per pass. Each pass first prunes offers, then
 * answers those that have waited long enough, and at a set interval lets one computer alliance
 * propose something. Judging only reads the world; changes go through answerOffer, finish and
 * propose, so computer leaders meet the same checks as people. The embassy record holds the shared
 * state: open offers, the time of the next proposal and the turn counter.
 */
import { inTurn } from '../../../../shared/arithmetic.ts';
import { faction, player } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../../territory/network/rules.ts';
import { sideEntity, sideOf } from '../../ground/sides.ts';
import {
  answerOffer,
  chief,
  type EnvoyOffer,
  finish,
  obstacle,
  otherGood,
  propose,
  prune,
  type Terms,
} from './rules.ts';
import { ANSWER_AFTER, BORDER, type Outcome, RESERVE, SURPLUS, TURN_EVERY } from './tables.ts';

/** With fewer troops at home than this, a computer leader welcomes peace. */
const WEAK = 20;

/** The embassy's share of a territory pass: offers lapse, computer leaders answer and propose. */
export function tick(w: World, s: EngineServices, net: SupplyNetwork): void {
  prune(w, s);
  const { embassy } = w.tarrowen;
  // Closing an offer puts a new array into embassy.offers, so this loop keeps walking the list it
  // started with. Entries closed meanwhile are caught in answerAsComputer.
  for (const offer of embassy.offers) {
    if (w.time - offer.start >= ANSWER_AFTER) answerAsComputer(w, offer, net, s);
  }
  if (w.time < embassy.next) return;
  // The next turn is set before anything is tried, so a turn without a possible proposal also
  // waits the full interval.
  embassy.next = w.time + TURN_EVERY;
  const alliances = w.botAlliances ?? [];
  if (alliances.length) approach(w, inTurn(alliances, embassy.turn++), s);
}

function answerAsComputer(w: World, offer: EnvoyOffer, net: SupplyNetwork, s: EngineServices): void {
  const p = player(w, offer.to);
  // An earlier answer of this pass may have closed the offer.
  if (!p?.bot || !w.tarrowen.embassy.offers.includes(offer)) return;
  // An offer judged acceptable can still fail in answerOffer, for instance when a pact has too
  // little season left. It is then closed as busy instead of being tried again on each pass.
  const reason = judgment(w, p, offer, net, s);
  if (reason) finish(w, offer, reason, s);
  else if (!answerOffer(w, p, offer, 'accept', s)) finish(w, offer, 'busy', s);
}

/** Why a computer leader refuses the offer, or null. */
export function judgment(
  w: World,
  p: Commander,
  offer: EnvoyOffer,
  net: SupplyNetwork,
  s: EngineServices,
): Outcome | null {
  if (offer.kind === 'trade') {
    const available = p[otherGood(offer.give)];
    if (available - offer.ask < RESERVE) return 'reserves';
    // Equal amounts are refused when the leader already has plenty of the offered good. With 500
    // food and 300 metal, 100 food for 100 metal is too dear, as 500 > 1.35 × 300 = 405.
    const dear = offer.send < offer.ask || (offer.send === offer.ask && p[offer.give] > 1.35 * available);
    return dear ? 'price' : null;
  }
  if (obstacle(w, offer.a, offer.b, 'peace')) return 'busy';
  // A proposer with 900 points presses a leader with 1000, since 900 ≥ 870. Pressure is tested
  // before distance and ambition, so it overrides both.
  const pressed =
    (sideEntity(w, offer.a)?.score ?? 0) >= 0.87 * (sideEntity(w, offer.b)?.score ?? 0) ||
    Boolean(faction(w, offer.b)?.war) ||
    s.free(w, p) < WEAK;
  if (pressed) return null;
  if (border(w, offer.a, offer.b) > BORDER) return 'quiet';
  const ambitious = offer.duration === 600 || offer.b === 'ash' || net.teams.get(offer.a)?.capital === true;
  return ambitious ? 'front' : null;
}

/** One proposal turn: the alliance offers its nearest human rivals a pact when it needs one, else a small trade. */
function approach(w: World, alliance: Alliance, s: EngineServices): void {
  const p = player(w, alliance.leader);
  if (!p) return;
  const side = alliance.id;
  const rivals = [...new Set(w.players.map((rival) => sideOf(rival)!))]
    .filter((id) => {
      const leader = id === side ? undefined : chief(w, id);
      return leader && !leader.bot && !leader.resting;
    })
    .map((id) => ({ id, distance: border(w, side, id), score: sideEntity(w, id)?.score ?? 0 }))
    .sort((a, b) => (a.distance === b.distance ? b.score - a.score : a.distance - b.distance));
  const offer = (target: string, deal: Terms) =>
    propose(w, p, { type: 'envoy', season: w.season, side, target, recipient: chief(w, target)!.id, ...deal }, s);

  for (const { id, distance, score } of rivals) {
    if (w.tarrowen.embassy.offers.some(({ b }) => b === id)) continue;
    const uneasy = Boolean(alliance.war) || score >= 0.85 * alliance.score || s.free(w, p) < WEAK;
    // The first successful proposal ends the turn. A refused peace offer falls through to a trade
    // with the same rival, whatever the distance.
    if (uneasy && distance <= BORDER && offer(id, { kind: 'peace', duration: 300 })) return;
    const give = p.food >= p.metal ? 'food' : 'metal';
    if (p[give] >= SURPLUS && offer(id, { kind: 'trade', give, send: 50, ask: 50 })) return;
  }
}

/** The smallest Manhattan distance between the lands of two sides. */
function border(w: World, a: string, b: string): number {
  // Stays Infinity when either side owns no tile, which rules out a pact offer. Neighbouring tiles
  // are 1 apart, so the search stops there.
  const land = (side: string) => w.tiles.filter(({ owner }) => owner && sideOf(player(w, owner)) === side);
  const there = land(b);
  let nearest = Infinity;
  for (const from of land(a)) {
    for (const to of there) {
      nearest = Math.min(nearest, Math.abs(from.x - to.x) + Math.abs(from.y - to.y));
    }
    if (nearest <= 1) break;
  }
  return nearest;
}
