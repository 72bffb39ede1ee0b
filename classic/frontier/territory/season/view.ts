import type { EmbassyPrivateView, EmbassyPublicView } from '../../alliance/embassy/view.ts';
import type { JointPrivateView, JointPublicRow } from '../../alliance/joint-front/rules.ts';
import { publicDiplomacy, privateDiplomacy } from '../../alliance/embassy/view.ts';
import { privateJoint, publicJoint } from '../../alliance/joint-front/rules.ts';
import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { ConvoyStanding, SupplyConvoy } from '../convoy/rules.ts';
import type { Pace } from '../expansion/tables.ts';
import { network } from '../network/rules.ts';
import type { NetworkTeam, SupplyNetwork } from '../network/rules.ts';
import { privatePath } from '../passages/rules.ts';
import type { PrivatePaths, SeasonPaths } from '../passages/rules.ts';
import type { ProjectDonor } from '../projects/rules.ts';
import type { AllianceWar, WarPlan, WarSide } from '../war/plans.ts';
import type { SeasonReviewView } from './archive.ts';
import type { TarrowenState } from './rules.ts';

export type PublicWar = Omit<AllianceWar, 'sides'> & {
  sides: Omit<WarSide, 'taken' | 'bases' | 'plan'>[];
};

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
  options: ConvoyOption[];
  review: SeasonReviewView | null;
}

export function tarrowenView(w: World, net: SupplyNetwork = network(w)): TarrowenPublicView {
  // stand-in: territory season
  const { hold, crowned, nextIncome, nextConvoy, deliveries, history, paths } = w.tarrowen;
  return {
    joint: publicJoint(w),
    expansion: w.expansion ?? 'standard',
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
    archived: [],
    convoy: null,
    wars: [],
  };
}

export function tarrowenPrivate(w: World, p: Commander, s: EngineServices): TarrowenPrivateView {
  // stand-in: territory season
  return {
    joint: privateJoint(w, p),
    embassy: privateDiplomacy(w, p, s),
    paths: privatePath(w, p, s),
    objective: null,
    donors: [],
    plan: null,
    options: [],
    review: null,
  };
}
