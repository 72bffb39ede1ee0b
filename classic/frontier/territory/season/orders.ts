import { directs, recordOrder } from '../../alliance/command-post/rules.ts';
import * as embassy from '../../alliance/embassy/rules.ts';
import { dismiss } from '../../alliance/joint-front/rules.ts';
import { faction } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { dispatchConvoy } from '../convoy/rules.ts';
import * as passages from '../passages/rules.ts';
import { payProject } from '../projects/rules.ts';
import { coordinate } from '../war/plans.ts';
import { objectiveTile } from '../../ground/geography.ts';

/** Play time for which a season's review stays open. */
const REVIEW = 180;

/** A command of the territory season; its fields are tested by the rule that takes them. */
type TerritoryCommand = { type: string } & Partial<
  Record<'id' | 'army' | 'count' | 'level' | 'path' | 'season' | 'side' | 'tile', unknown>
>;

/** Takes every command that the dispatcher has no case for, so that an unknown one is refused here. */
export function order(w: World, p: Commander, command: TerritoryCommand, s: EngineServices): boolean {
  switch (command.type) {
    case 'jointDismiss':
      return typeof command.id === 'string' && dismiss(w, p, command.id);
    case 'envoy':
    case 'envoyReply':
      return embassy.order(w, p, command, s);
    case 'seasonPath':
      return passages.order(w, p, command);
    case 'seasonReview':
      return chooseReview(w, p, command.id);
    case 'convoy':
      return dispatchConvoy(w, p, command, s);
    case 'project':
      return payProject(w, p, command, s);
    case 'warPlan':
    case 'warJoin':
      return coordinate(w, p, command, s);
    case 'objective':
      return markObjective(w, p, command.tile);
    default:
      return false;
  }
}

/** Opens the review of an archived season; the empty text closes it. */
function chooseReview(w: World, p: Commander, id: unknown): boolean {
  if (typeof id !== 'string') return false;
  if (id && !w.tarrowen.seasons.some(({ season }) => String(season) === id)) return false;
  p.reviewSeason = Number(id);
  p.reviewUntil = id ? w.time + REVIEW : 0;
  return true;
}

/** Marks a city or the capital as the side's objective; the same tile again takes the mark away. */
function markObjective(w: World, p: Commander, id: unknown): boolean {
  if (!Number.isInteger(id) || !objectiveTile(w.tiles[id as number])) return false;
  const holder = p.alliance ? faction(w, p.alliance) : p;
  if (!holder || (p.alliance && !directs(w, p))) return false;
  if (holder.objective === id) {
    delete holder.objective;
    recordOrder(w, p, 'Objectif retiré', 'Objective cleared');
  } else {
    holder.objective = id as number;
    recordOrder(w, p, 'Objectif désigné', 'Objective marked');
  }
  return true;
}
