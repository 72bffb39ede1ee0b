import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../../territory/network/rules.ts';

/** One move of a pair. */
export interface JointLeg {
  id: string;
  tile: number;
  army: number;
  state: 'moving' | 'won' | 'lost' | 'withdrawn';
  /** War points of the capture. */
  warPoints?: number;
  /** The sector at the conclusion: held and linked, held only, or not held. */
  link?: 'linked' | 'cut' | 'outside';
}

/** A computer commander's open invitation to its alliance's humans; times in play seconds. */
export interface JointInvitation {
  id: string;
  side: string;
  start: number;
  end: number;
  /** The city or capital that the pair works toward. */
  goal: number;
  /** The sector offered to the humans. */
  target: number;
  /** The target does not depend on the lead's capture. */
  parallel: boolean;
  /** The pair extends the region of a disputed city. */
  regional?: boolean;
  /** Sectors left on the road when the invitation was made. */
  before?: number | null;
  lead: JointLeg;
  wing: JointLeg | null;
  /** Humans who declined. */
  skip: string[];
}

export interface JointResult {
  id: string;
  side: string;
  at: number;
  goal: number;
  lead: JointLeg;
  wing: JointLeg | null;
  /** Sectors of the pair that are held and linked. */
  held: number;
  /** The goal itself is linked, or may now be attacked. */
  reached: boolean;
  open: boolean;
  /** An outpost front was opened for the pair. */
  posts: boolean;
  before?: number | null;
  after: number | null;
  /** Humans who had declined. */
  silent?: string[];
  /** The computer's next move on the same road, and its last change. */
  follow?: JointLeg;
  updated?: number;
}

export interface JointBoard {
  active: JointInvitation[];
  /** Newest first. */
  history: JointResult[];
  /** Alliance to the play time before which it gets no new invitation. */
  next: Record<string, number>;
}

export interface JointPlan {
  tile: number;
  goal: number;
  target: number;
  parallel: boolean;
  regional?: boolean;
  before?: number | null;
}

export interface FollowPlan {
  /** The result that the move continues. */
  h: JointResult;
  tile: number;
}

export interface JointPublicRow {
  id: string;
  side: string;
  legs: Pick<JointLeg, 'id' | 'tile' | 'army' | 'state'>[];
  follow?: true;
  held?: number;
}

export interface JointPrivateView {
  current: Pick<
    JointInvitation,
    'id' | 'start' | 'end' | 'parallel' | 'regional' | 'goal' | 'lead' | 'target' | 'wing'
  > | null;
  past: (Omit<JointResult, 'silent'> & { muted: boolean })[];
}

/** A move of the computer commander that humans of its alliance could accompany. `candidates` are ranked, best first. */
export function jointPlan(
  _w: World,
  _p: Commander,
  _net: SupplyNetwork,
  _candidates: readonly number[],
  _preferred: number | null | undefined,
  _s: EngineServices,
): JointPlan | null {
  return null; // stand-in: joint offensives
}

/** Announces the plan once the computer's march has left. */
export function invite(_w: World, _p: Commander, _plan: JointPlan, _army: number, _s: EngineServices): void {
  // stand-in: joint offensives
}

/** The computer's next move after a pair concluded. */
export function followPlan(
  _w: World,
  _p: Commander,
  _net: SupplyNetwork,
  _candidates: readonly number[],
  _preferred: number | null | undefined,
  _s: EngineServices,
): FollowPlan | null {
  return null; // stand-in: joint offensives
}

export function followMarch(_w: World, _p: Commander, _plan: FollowPlan, _army: number, _s: EngineServices): void {
  // stand-in: joint offensives
}

/** The tile is offered to a human of the alliance, so its computers leave it alone. */
export function heldForPartner(_w: World, _side: string, _tile: number): boolean {
  return false; // stand-in: joint offensives
}

/** The alliance's computers wait for the outcome of a pair. */
export function awaitingPair(_w: World, _side: string): boolean {
  return false; // stand-in: joint offensives
}

/** Makes a human's attack the wing of his alliance's open invitation on that tile. */
export function joinMarch(_w: World, _p: Commander, _tile: number, _army: number): void {
  // stand-in: joint offensives
}

/** Ends the leg that matches an attack or its battle: won, lost, or withdrawn (null). */
export function finishMarch(
  _w: World,
  _operation: { id: string; army?: number; tile: number },
  _won: boolean | null,
  _warPoints = 0,
): void {
  // stand-in: joint offensives
}

export function dismiss(_w: World, _p: Commander, _id: string): boolean {
  return false; // stand-in: joint offensives
}

export function jointTick(_w: World, _s: EngineServices): void {
  // stand-in: joint offensives
}

export function privateJoint(_w: World, _p: Commander): JointPrivateView | null {
  return null; // stand-in: joint offensives
}

export function publicJoint(_w: World): JointPublicRow[] {
  return []; // stand-in: joint offensives
}

/** Creates a missing board, else checks it. */
export function checkJoint(w: World): void {
  w.tarrowen.joint ??= { active: [], history: [], next: {} }; // stand-in: joint offensives
}
