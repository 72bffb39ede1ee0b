import { suggestCity } from '../alliance/city-war/rivals.ts';
import { launchTrail } from '../battles/lane/launch.ts';
import { awardTerritory } from '../battles/lane/capture.ts';
import { march, travelTime } from '../battles/march/rules.ts';
import { sendHome, strength } from '../battles/rally/columns.ts';
import { baseDefense, casualties } from '../battles/rally/defense.ts';
import { dispatch } from '../battles/rally/rules.ts';
import { missionEvent } from '../missions/journal/rules.ts';
import * as aid from '../progression/aid/rules.ts';
import { awardExperience } from '../progression/hero-mastery/rules.ts';
import { supplied, tarrowenTargets } from '../territory/network/rules.ts';
import { busy, canSend, cap, deployments, formationEffects, free, inField, rosterFor } from '../numbers/armies.ts';
import { advance, progress } from '../numbers/daily-challenges.ts';
import { defense } from '../numbers/economy/income.ts';
import { pay, score, tally } from '../numbers/economy/payment.ts';
import { ally, everyone, faction, near, player } from '../ground/lookups.ts';
import { report } from '../ground/messages.ts';
import { orders, type Routed } from './orders/routes.ts';
import { complete } from './production.ts';
import { rand } from '../../../shared/random-stream.ts';
import type { Commander, World } from '../ground/records.ts';
import { HEROES, heroOf } from '../ground/vocabulary.ts';

/**
 * What feature rules may call of the engine. They get it as their last argument and import nothing of the engine room,
 * so that the phone can load them without the list of orders and the step.
 */
export interface EngineServices {
  /** Recomputes every alliance's score from its members'. */
  tally: typeof tally;
  /** Launches a prepared solo lane battle with everything that travels with it. */
  launchTrail: typeof launchTrail;
  /** Sectors linked to their side's headquarters. */
  supplied: typeof supplied;
  heroes: typeof HEROES;
  effects: typeof formationEffects;
  suggestCity: typeof suggestCity;
  awardTerritory: typeof awardTerritory;
  casualties: typeof casualties;
  aidView: (w: World, p: Commander, services: EngineServices) => ReturnType<typeof aid.view>;
  branch: (hero: string) => string;
  experience: typeof awardExperience;
  travelTime: typeof travelTime;
  rosterFor: typeof rosterFor;
  /** Applies a command for any commander, rivals included; no validator, no mission event. */
  orders: (w: World, p: Commander, command: Routed) => boolean;
  player: (w: World, id: unknown) => Commander | undefined;
  everyone: (w: World) => Commander[];
  faction: typeof faction;
  ally: typeof ally;
  free: typeof free;
  score: typeof score;
  report: typeof report;
  dispatch: typeof dispatch;
  march: typeof march;
  canSend: typeof canSend;
  defense: typeof defense;
  baseDefense: typeof baseDefense;
  targets: typeof tarrowenTargets;
  near: typeof near;
  busy: typeof busy;
  rand: typeof rand;
  strength: typeof strength;
  advance: typeof advance;
  progress: typeof progress;
  sendHome: typeof sendHome;
  missionEvent: typeof missionEvent;
  pay: typeof pay;
  cap: typeof cap;
  deployments: typeof deployments;
  inField: typeof inField;
  complete: typeof complete;
}

export const services: EngineServices = {
  tally,
  launchTrail,
  supplied,
  heroes: HEROES,
  effects: formationEffects,
  suggestCity,
  awardTerritory,
  casualties,
  aidView: aid.view,
  branch: (hero) => heroOf(hero).branch,
  experience: awardExperience,
  travelTime,
  rosterFor,
  orders: (w, p, command) => orders(w, p, command, services),
  player,
  everyone,
  faction,
  ally,
  free,
  score,
  report,
  dispatch,
  march,
  canSend,
  defense,
  baseDefense,
  targets: tarrowenTargets,
  near,
  busy,
  rand,
  strength,
  advance,
  progress,
  sendHome,
  missionEvent,
  pay,
  cap,
  deployments,
  inField,
  complete,
};
