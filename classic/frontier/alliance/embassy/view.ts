import { everyone } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { sideName, sideOf } from '../../ground/sides.ts';
import { seatOnline } from '../command-post/presence.ts';
import {
  blocked,
  chief,
  conflicts,
  cooling,
  type EnvoyOffer,
  type FinishedOffer,
  type Obstacle,
  obstacle,
  type Pact,
} from './rules.ts';
import { LOG_SHOWN } from './tables.ts';

export interface EmbassyPublicView {
  pacts: Pact[];
}

/** Another side that the viewer could deal with. */
export interface EmbassyPeer {
  id: string;
  name: string;
  /** Its leader. */
  recipient: string;
  chief: string;
  bot: boolean;
  /** He is not connected, so nobody may answer. */
  away: boolean;
  /** Why the viewer cannot make an offer of that kind now; empty when he can, or when he does not lead. */
  reasons: Record<EnvoyOffer['kind'], Obstacle>;
  /** Play time at which the rest for that kind ends, or 0. */
  waits: Record<EnvoyOffer['kind'], number>;
}

export interface EmbassyPrivateView {
  /** The viewer leads his side. */
  chief: boolean;
  peers: EmbassyPeer[];
  /** Offers that name the viewer, each with what stands against accepting it. */
  offers: (EnvoyOffer & { reason: Obstacle })[];
  log: FinishedOffer[];
}

export function publicDiplomacy(w: World): EmbassyPublicView {
  return { pacts: w.tarrowen.embassy.pacts.filter(({ end }) => end > w.time) };
}

export function privateDiplomacy(w: World, p: Commander): EmbassyPrivateView {
  const { offers, log } = w.tarrowen.embassy;
  const side = sideOf(p)!;
  const leads = chief(w, side) === p;
  const own = offers.filter(({ from, to }) => from === p.id || to === p.id);
  const fights = leads || own.length ? conflicts(w) : [];
  const peers: EmbassyPeer[] = [];
  for (const id of new Set(everyone(w).map((other) => sideOf(other)!))) {
    const leader = id === side ? undefined : chief(w, id);
    if (!leader) continue;
    const reason = (kind: EnvoyOffer['kind']) => (leads ? blocked(w, side, id, kind, fights) : '');
    const wait = (kind: EnvoyOffer['kind']) => (leads && cooling(w, side, id, kind)?.end) || 0;
    peers.push({
      id,
      name: sideName(w, id),
      recipient: leader.id,
      chief: leader.name,
      bot: leader.bot === true,
      away: !leader.bot && seatOnline(w, leader.id) === false,
      reasons: { trade: reason('trade'), peace: reason('peace') },
      waits: { trade: wait('trade'), peace: wait('peace') },
    });
  }
  return {
    chief: leads,
    peers,
    offers: own.map((offer) => ({ ...offer, reason: obstacle(w, offer.a, offer.b, offer.kind, fights) })),
    log: log.filter(({ from, to }) => from === p.id || to === p.id).slice(0, LOG_SHOWN),
  };
}
