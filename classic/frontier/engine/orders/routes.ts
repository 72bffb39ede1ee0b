/** Which rule carries out which order. Those that belong to no feature stand beside this: city, armies, heroes, alliances. */
import * as cityWar from '../../alliance/city-war/rules.ts';
import * as commandPost from '../../alliance/command-post/orders.ts';
import * as trail from '../../battles/trail/rules.ts';
import * as drone from '../../progression/drone/rules.ts';
import { display } from '../../battles/elite/rules.ts';
import * as garrison from '../../battles/garrison/rules.ts';
import { dispatch } from '../../battles/rally/rules.ts';
import { manualSkill } from '../../battles/siege/rules.ts';
import * as league from '../../events/league/league.ts';
import * as breach from '../../events/breach/rules.ts';
import * as laurels from '../../events/laurels/rules.ts';
import * as freight from '../../events/freight/rules.ts';
import * as isles from '../../events/isles/rules.ts';
import * as spire from '../../events/spire/rules.ts';
import * as duel from '../../missions/duel/rules.ts';
import * as dig from '../../missions/dig/rules.ts';
import * as journal from '../../missions/journal/rules.ts';
import * as journeys from '../../missions/journeys/rules.ts';
import * as radar from '../../missions/radar/rules.ts';
import * as aid from '../../progression/aid/rules.ts';
import * as astrolabe from '../../progression/astrolabe/rules.ts';
import * as planner from '../../progression/planner/rules.ts';
import * as heirlooms from '../../progression/heirlooms/rules.ts';
import * as plaza from '../../progression/plaza/rules.ts';
import { progressionOrder } from '../../progression/orders.ts';
import * as outskirts from '../../progression/outskirts/rules.ts';
import * as prestige from '../../progression/prestige/rules.ts';
import * as muster from '../../progression/muster/rules.ts';
import * as research from '../../progression/research/rules.ts';
import * as residents from '../../progression/residents/rules.ts';
import * as sorties from '../../progression/sorties/rules.ts';
import { recruitSpace, tierFor } from '../../progression/specialists/rules.ts';
import * as urban from '../../progression/urban/rules.ts';
import * as veterans from '../../progression/veterans/rules.ts';
import * as factory from '../../progression/factory/rules.ts';
import * as provinces from '../../territory/provinces/rules.ts';
import * as season from '../../territory/season/orders.ts';
import { declareWar } from '../../territory/war/rules.ts';
import { cap, deployments, formationEffects, formationSize, keyOf } from '../../numbers/armies.ts';
import { pay } from '../../numbers/economy/payment.ts';
import { buildCost, recruitTime } from '../../numbers/economy/prices.ts';
import * as enlist from '../enlist/rules.ts';
import { pick } from '../../ground/lookups.ts';
import type { Order } from '../commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../services.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { allianceOrders } from './alliances.ts';
import { armyOrders } from './armies.ts';
import { cityOrders } from './city.ts';
import { heroOrders, journeyLocks } from './heroes.ts';
import type { OrderContext, OrderRule, OrderRules } from './order-rule.ts';

/** One rule for several orders. */
function each<K extends Routed['type']>(types: readonly K[], rule: OrderRule<K>): Pick<OrderRules, K> {
  // Every name gets the same function, so each(['rescue', 'assignResident'], rule) yields {
  // rescue: rule, assignResident: rule }. Object.fromEntries forgets which keys went in, and the
  // cast gives them back; without it the spreads in ROUTES would not prove that each order has its
  // rule.
  return Object.fromEntries(types.map((type) => [type, rule])) as Pick<OrderRules, K>;
}

/**
 * Worked out anew for each order, since the locks come from the world as it stands. The heirloom
 * and journey rules are given only this answer and not the world, so the check has to be made here
 * before they are called.
 */
const isLocked = (w: World, p: Commander, hero: string): boolean => journeyLocks(w, p).includes(hero);

/**
 * The army in the context is already settled by orders(), which puts p.formation where the command
 * names none. If that army has a deployment, the order is refused before veterans.order runs, so
 * nothing has changed. Other armies don't matter: with army 1 away, an order for army 0 still goes
 * through.
 */
function armyRole(w: World, p: Commander, command: Order<'branchRole' | 'branchMix'>, { army }: OrderContext): boolean {
  return !deployments(w, p.id).some((sent) => sent.army === army) && veterans.order(p, command);
}

/**
 * The fourth argument is the room left for recruits: with a cap of 1000, 700 troops and 100 from
 * recruitSpace, it is 200. It is not held at zero here, so it turns negative when troops and
 * recruitSpace together exceed the cap. It is worked out for a cancellation too. Time and payment
 * go in as functions, for the queue to call.
 */
function recruitQueue(w: World, p: Commander, command: Order<'musterAdd' | 'musterCancel'>): boolean {
  return muster.order(w, p, command, cap(p) - p.troops - recruitSpace(p), recruitTime, pay);
}

/** Who handles which order. */
const ROUTES: OrderRules = {
  ...cityOrders,
  ...heroOrders,
  ...armyOrders,
  ...allianceOrders,
  // The rule receives the clock in place of the world, so the moment of the switch is the world's
  // time and not the machine's.
  switchResearch: (w, p, { id }) => research.order(p, id, w.clock),
  ...each(['siege', 'rally', 'joinRally', 'reinforce'], (w, p, command, { army }) => dispatch(w, p, command, army)),
  // The order carries an id, while manualSkill works on the rally itself. Whatever pick returns
  // for that id is handed on as it is.
  siegeSkill: (w, p, { id, hero }) => manualSkill(w, p, pick(w.rallies, id), hero),
  // Services reach a rule through the context, its fourth argument; a rule that needs none simply
  // leaves that argument out.
  war: (w, p, { id }, { services }) => declareWar(w, p, id, services),
  ...each(['inviteAI', 'cancelAI', 'releaseAI'], (w, p, command, { services }) =>
    enlist.order(w, p, command, services),
  ),
  ...each(['wonderBuild', 'wonderFocus'], (w, p, command, { services }) => astrolabe.order(w, p, command, services)),
  ...each(['honorBranch', 'pairPlan'], (w, p, command, { services }) =>
    prestige.order(w, p, command, services, tierFor),
  ),
  // The last argument tells whether the commander's home is under siege at this moment. Both
  // conditions must hold for the same rally: with home on tile 12, a rally against tile 12 in
  // another phase gives false, and so does a siege of tile 13.
  garrison: (w, p, command) =>
    garrison.order(
      p,
      command,
      formationSize(p),
      HEROES,
      w.rallies.some((rally) => rally.tile === p.home && rally.phase === 'siege'),
    ),
  ...each(
    ['factoryMake', 'factoryCancel', 'factoryTrade', 'factoryBook', 'factoryFast', 'factoryGive'],
    (w, p, command, { services }) => factory.order(w, p, command, services),
  ),
  ...each(['planPath', 'planAdd', 'planCancel', 'planFirst'], (w, p, command) =>
    planner.order(w, p, command, buildCost),
  ),
  ...each(['musterAdd', 'musterCancel'], recruitQueue),
  ...each(['urbanLoad', 'urbanSave', 'urbanFund'], (w, p, command, { services }) =>
    urban.order(w, p, command, services),
  ),
  ...each(
    ['plazaFair', 'plazaLevel', 'plazaStore', 'plazaBoxes', 'plazaVisit', 'plazaPraise', 'plazaShare'],
    (w, p, command, { services }) => plaza.order(w, p, command, services),
  ),
  ...each(['rescue', 'assignResident'], (_w, p, command) => residents.order(p, command)),
  ...each(['heal', 'askAid', 'giveAid', 'aidAll'], (w, p, command, { services }) => aid.order(w, p, command, services)),
  ...each(
    [
      'mentor',
      'fastProject',
      'retrain',
      'accelerate',
      'doctrine',
      'drill',
      'promote',
      'convert',
      'charter',
      'forge',
      'equipRelic',
      'refine',
      'talent',
      'respec',
    ],
    (w, p, command, { services }) => progressionOrder(w, p, command, services),
  ),
  ...each(['heirMode', 'heirLevel'], (w, p, command) => heirlooms.order(p, command, isLocked(w, p, command.id))),
  ...each(['branchRole', 'branchMix'], armyRole),
  // Only the site is handed on, not the whole command, so a new field on this order would not
  // reach the rule by itself.
  restoreSite: (w, p, { site }) => outskirts.restore(w, p, site),
  // The world goes unused but keeps its place in the list, because rules are called by position.
  sortieSize: (_w, p, command) => sorties.order(p, command),
  displayTrophy: (_w, p, { region }) => display(p, region),
  ...each(['trailGo', 'trailBank', 'trailBuy'], (w, p, command, { services }) => trail.order(w, p, command, services)),
  ...each(['droneUpgrade', 'droneSlot', 'droneArmy'], (w, p, command, { services }) =>
    drone.order(w, p, command, services),
  ),
  ...each(['provinceSwap', 'provinceBuild', 'provinceLaw', 'provinceRetire'], (w, p, command, { services }) =>
    provinces.order(w, p, command, services),
  ),
  ...each(['cityCall', 'cityJoin', 'cityTactic', 'cityReserve'], (w, p, command, { services }) =>
    cityWar.order(w, p, command, services),
  ),
  allianceOrder: (w, p, command, { services }) => commandPost.order(w, p, command, services),
  ...each(
    ['breachStart', 'breachJoin', 'breachLane', 'breachPower', 'breachAuto', 'breachBot'],
    (w, p, command, { services }) => breach.order(w, p, command, services),
  ),
  ...each(['spireStart', 'spireNext', 'spireEnd', 'spirePlay'], (w, p, command, { services }) =>
    spire.order(w, p, command, services),
  ),
  ...each(['freightPlay', 'freightRoll', 'freightSend', 'freightRaid'], (w, p, command, { services }) =>
    freight.order(w, p, command, services),
  ),
  // Goes to the laurels rules, whereas laurelFight is handled by the league, which gets the heroes
  // and formation effects along with it.
  laurelLook: (_w, p, { id, classic }) => laurels.order(p, id, classic),
  ...each(
    ['laurelFight', 'leaguePlay', 'leagueStage', 'leagueInvite', 'leagueAccept', 'leagueDecline'],
    (w, p, command) => league.order(w, p, command, { heroes: HEROES, effects: formationEffects }),
  ),
  isles: (w, p, command, { services }) => isles.order(w, p, command, services),
  ...each(['heroChapter', 'heroStyle'], (w, p, command) => journeys.order(p, command, isLocked(w, p, command.id))),
  ...each(['signal', 'redirect'], (w, p, command, { services }) => radar.order(w, p, command, services)),
  ...each(['duelBoost', 'duelBuy'], (w, p, command) => duel.order(w, p, command)),
  // Gets no services, unlike the excavation below; a reward that came to need them would have to
  // take them from the context here.
  missionReward: (w, p, command) => journal.order(w, p, command),
  excavate: (w, p, command, { services }) => dig.order(w, p, command, services),
  ...each(
    [
      'jointDismiss',
      'envoy',
      'envoyReply',
      'seasonPath',
      'seasonReview',
      'convoy',
      'project',
      'warPlan',
      'warJoin',
      'objective',
    ],
    (w, p, command, { services }) => season.order(w, p, command, services),
  ),
};

/** Orders that reach a rule here: all but the messages of the alliance's room. */
export type Routed = Order<keyof OrderRules>;

/** Applies an order for any commander: true when it changed the world, false when it was refused. */
export function orders<K extends keyof OrderRules>(
  w: World,
  p: Commander,
  command: Order<K> & { type: K; army?: number; tile?: number },
  services: EngineServices,
): boolean {
  // The default applies only when army is undefined; a null stays null and is refused on the next
  // line. The tile's number is renamed so that the name tile is free for the record looked up
  // below.
  const { type, army = p.formation, tile: sector } = command;
  // Checked after the default, so a formation outside 0 to 2 is refused as well. The comparison is
  // strict: 3, 1.5 and the text '1' all fail. It holds for every order, even one whose rule
  // ignores the army, and it narrows the type for what follows.
  if (army !== 0 && army !== 1 && army !== 2) return false;
  // Asks for the table's own keys only. With a plain lookup, a type such as 'toString' would find
  // the method every object inherits and call it as a rule. Orders without an entry, such as the
  // messages of the alliance's room, end here as refused.
  if (!Object.hasOwn(ROUTES, type)) return false;

  // Compared with undefined because 0 is a valid index and would be lost in a test for truth. A
  // number beyond the list also gives undefined, so a rule must be ready for a missing tile even
  // when the order named one.
  const tile = sector === undefined ? undefined : w.tiles[sector];
  // Made of commander and army together, so the battle found is that of the army in question and
  // not of another one the same commander has out.
  const key = keyOf(p.id, army);
  // Undefined when this army is in no battle. It is looked up before the rule runs, so the rule
  // sees the battle as it stood when the order came in.
  const battle = w.battles.find((entry) => entry.key === key);
  // The rule's own answer is returned unchanged, so each rule must keep the promise made above:
  // true only when something changed. An error thrown by a rule is not caught here and reaches the
  // caller.
  return ROUTES[type](w, p, command, { army, tile, battle, services });
}
