/*
 * Derives two pictures of the territory season from the world: one for everybody, and one for a
 * single commander. The public one combines stored season state with figures taken from the supply
 * network, and cuts from each war side what only that side may know. The private one adds the
 * operation and objective of the commander's own side, its project donors, and the convoy escorts
 * that the commander could send at this moment.
 */
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import {
  type EmbassyPrivateView,
  type EmbassyPublicView,
  privateDiplomacy,
  publicDiplomacy,
} from '../../alliance/embassy/view.ts';
import {
  type JointPrivateView,
  type JointPublicRow,
  privateJoint,
  publicJoint,
} from '../../alliance/joint-front/rules.ts';
import { faction } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import {
  convoyQuote,
  type ConvoyStanding,
  convoyStandings,
  convoyUnits,
  inTime,
  type SupplyConvoy,
} from '../convoy/rules.ts';
import type { Pace } from '../expansion/tables.ts';
import { network, type NetworkTeam, type SupplyNetwork } from '../network/rules.ts';
import { privatePath, type PrivatePaths, type SeasonPaths } from '../passages/rules.ts';
import type { ProjectDonor } from '../projects/rules.ts';
import type { AllianceWar, WarPlan, WarSide } from '../war/plans.ts';
import { review, type SeasonReviewView } from './archive.ts';
import { sideOf, warOf } from '../../ground/sides.ts';
import type { TarrowenState } from './rules.ts';

/**
 * A field added to WarSide becomes public unless it is left out both here and in publicSide, which
 * does the actual removal.
 */
type PublicSide = Omit<WarSide, 'taken' | 'bases' | 'plan'>;
export type PublicWar = Omit<AllianceWar, 'sides'> & { sides: [PublicSide, PublicSide] };

/** The territory season as everybody sees it. */
export interface TarrowenPublicView extends Pick<
  TarrowenState,
  'hold' | 'crowned' | 'nextIncome' | 'nextConvoy' | 'deliveries' | 'history'
> {
  joint: JointPublicRow[];
  expansion: Pace;
  embassy: EmbassyPublicView;
  paths: Pick<SeasonPaths, 'routes'>;
  need: number;
  sites: readonly number[];
  isolated: readonly number[];
  teams: Readonly<NetworkTeam>[];
  /** Archived seasons, newest first, and when the newest one closed. */
  archived: number[];
  /**
   * Absent, not null, while no season has been archived.
   */
  lastEnd?: number;
  convoy: (SupplyConvoy & { standings: ConvoyStanding[] }) | null;
  wars: PublicWar[];
}

/** An escort that the commander could send now. */
export interface ConvoyOption {
  army: number;
  count: number;
  arrival: number;
  influence: number;
}

export interface TarrowenPrivateView {
  joint: JointPrivateView | null;
  embassy: EmbassyPrivateView;
  paths: PrivatePaths;
  /** The side's chosen objective. */
  objective: number | null;
  donors: ProjectDonor[];
  /** The side's operation in its war. */
  plan: WarPlan | null;
  /**
   * Empty without a convoy, when the commander already has units at it, with too few free troops,
   * or when no escort would arrive in time.
   */
  options: ConvoyOption[];
  review: SeasonReviewView | null;
}

/**
 * A caller that already has this moment's network can pass it to save building another. Hold,
 * deliveries, history and others are handed out as the state's own objects, not copies, so
 * changing the result would change the season.
 */
export function wall(w: World, net: SupplyNetwork = network(w)): TarrowenPublicView {
  const { hold, crowned, nextIncome, nextConvoy, deliveries, history, paths, seasons, convoy, wars } = w.tarrowen;
  return {
    joint: publicJoint(w),
    expansion: w.expansion,
    embassy: publicDiplomacy(w),
    paths: { routes: paths.routes },
    need: net.need,
    sites: net.sites,
    isolated: net.isolated,
    teams: [...net.teams.values()],
    hold,
    crowned,
    nextIncome,
    nextConvoy,
    deliveries,
    history,
    archived: seasons.map(({ season }) => season),
    ...(seasons[0] && { lastEnd: seasons[0].at }),
    convoy: convoy && { ...convoy, standings: convoyStandings(w, convoy) },
    wars: wars.map((war) => ({ ...war, sides: [publicSide(war.sides[0]), publicSide(war.sides[1])] })),
  };
}

/** What a side has taken and plans stays its own. */
const publicSide = ({ taken: _t, bases: _b, plan: _p, ...side }: WarSide): PublicSide => side;

export function view(w: World, p: Commander, s: EngineServices): TarrowenPrivateView {
  const side = sideOf(p);
  // Objective and donors belong to the alliance, or to the commander who has none. The lookup may
  // find nothing, hence the fallbacks to null and an empty list below.
  const entity = p.alliance ? faction(w, p.alliance) : p;
  const war = warOf(w.tarrowen.wars, side);
  return {
    joint: privateJoint(w, p),
    embassy: privateDiplomacy(w, p),
    paths: privatePath(w, p),
    objective: entity?.objective ?? null,
    donors: (entity && 'projectDonors' in entity && entity.projectDonors) || [],
    plan: war?.sides.find(({ id }) => id === side)?.plan ?? null,
    options: convoyOptions(w, p, s),
    review: review(w, p) ?? null,
  };
}

/** The escorts that the commander could send now and that would arrive in time. */
function convoyOptions(w: World, p: Commander, s: EngineServices): ConvoyOption[] {
  const { convoy } = w.tarrowen;
  if (!convoy || convoyUnits(w, convoy).some(({ id }) => id === p.id)) return [];
  const free = s.free(w, p);
  if (free < MIN_TROOPS) return [];
  // Offers the minimum, half and all of the free troops; the set drops equal counts. With exactly
  // MIN_TROOPS free one choice remains, and with twice that number two remain, since half equals
  // the minimum.
  const counts = new Set([MIN_TROOPS, Math.max(MIN_TROOPS, Math.floor(free / 2)), free]);
  const options: ConvoyOption[] = [];
  for (const army of [0, 1, 2]) {
    if (!s.canSend(w, p, army)) continue;
    for (const count of counts) {
      // Quoted for each pair of army and count, so one army may keep some sizes and lose others
      // that would come too late. At most nine options result.
      const { arrival, influence } = convoyQuote(w, p, army, count, s);
      if (inTime(convoy, arrival)) options.push({ army, count, arrival, influence });
    }
  }
  return options;
}
