import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { EnvoyOffer, FinishedOffer, Obstacle, Pact } from './rules.ts';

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

export function publicDiplomacy(_w: World): EmbassyPublicView {
  return { pacts: [] }; // stand-in: embassy
}

export function privateDiplomacy(_w: World, _p: Commander, _s: EngineServices): EmbassyPrivateView {
  return { chief: false, peers: [], offers: [], log: [] }; // stand-in: embassy
}

/** The embassy's part of the load check. Creates a missing embassy, calls `fail` for the first broken rule. */
export function checkDiplomacy(_w: World, _fail: () => never): void {
  // stand-in: embassy
}
