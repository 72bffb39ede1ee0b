/** Orders about an alliance: found, join and leave it, lend and ask for troops. */
import type { Order } from '../commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { OrderContext, OrderRule, OrderRules } from './order-rule.ts';
import { onDeparture } from '../../alliance/command-post/orders.ts';
import { succeeds } from '../../alliance/command-post/rules.ts';
import * as closing from '../../alliance/closing.ts';
import { maySwitch, membershipChanged } from '../../alliance/embassy/rules.ts';
import { protectedPair } from '../../alliance/embassy/pacts.ts';
import { isTaken, nameOf } from '../../alliance/names.ts';
import { leaveRoom } from '../../alliance/room/rules.ts';
import { march } from '../../battles/march/rules.ts';
import { disband as disbandRally, sendHome } from '../../battles/rally/columns.ts';
import { donate } from '../../progression/orders.ts';
import { recruitSpace } from '../../progression/specialists/rules.ts';
import { realignTerritory } from '../../territory/season/crown.ts';
import { away, cap, contests, free, idle } from '../../numbers/armies.ts';
import { cohesion } from '../../numbers/cohesion.ts';
import { tally } from '../../numbers/economy/payment.ts';
import { disband, type Holds, mayDisband } from '../enlist/rules.ts';
import { ally, DAY, faction, factions, pick, player, tileOf } from '../../ground/lookups.ts';
import { report, tell } from '../../ground/messages.ts';
import { sideOf } from '../../ground/sides.ts';
import { GIFT } from '../../progression/aid/tables.ts';
import { askBot, requestRally as raid } from '../rivals/support.ts';

/** Seconds after a new member's arrival in which a rival alliance may raid again. */
const JOIN_RAID = 60;

/** Seconds that a rival stays away from a headquarters that sent its guards home. */
const DISMISSAL = 60;

/** Marches on a commander's sectors that do not keep him in his alliance. */
const HARMLESS = new Set([
  'return',
  'hunt',
  'signal',
  'survey',
  'guard',
  'reinforce',
  'breach',
  'bastion',
  'convoy',
  'freight',
  'intercept',
]);

const underAttack = (w: World, p: Commander, holds: Holds): boolean =>
  w.battles.some((b) => contests(b) && tileOf(w, b.tile).owner === p.id && holds(b)) ||
  w.marches.some((march) => !HARMLESS.has(march.kind) && tileOf(w, march.tile).owner === p.id && holds(march));

/** Seconds for which a refused try to change sides counts. */
const TRY = 600;

/** Seconds for which a new member stays whose friends have called off their attacks. */
const BOND = 600;

const hasTried = (w: World, { leaveAsked }: Commander): boolean => leaveAsked !== null && w.time < leaveAsked + TRY;

/**
 * Whether an operation of others keeps a commander on his side: not once it was ordered after he was refused to change it,
 * or a single enemy could hold him for ever. A city offensive, which names the side it attacks, needs long rests anyway.
 */
function holder(w: World, p: Commander): Holds {
  const tried = hasTried(w, p) ? p.leaveAsked! : Infinity;
  return ({ ordered = 0, cityId }) => ordered <= tried || cityId !== undefined;
}

/** Refuses to let a commander go, and remembers that he asked. */
function detain(w: World, p: Commander, fr: string, en: string): false {
  if (!hasTried(w, p)) p.leaveAsked = w.time;
  return tell(w, p, fr, en);
}

/** A change of membership, with the tests before it and everybody who is told after it. */
const membership =
  <K extends 'create' | 'join' | 'leave'>(change: OrderRule<K>): OrderRule<K> =>
  (w, p, command, context) => {
    if (closing.closed(w)) return tell(w, p, ...closing.reason(w));
    if (!maySwitch(w, p, command)) return false;
    if (away(w, p.id) || faction(w, p.alliance)?.war) return false;
    if (underAttack(w, p, holder(w, p))) {
      return detain(
        w,
        p,
        'Des troupes sur tes secteurs te retiennent encore. Celles qui partent désormais ne te retiendront plus, sauf pour une offensive contre ta ville.',
        'Troops on your land still hold you. Those that leave from now on will not, but for an offensive on your city.',
      );
    }
    if (!change(w, p, command, context)) return false;
    tally(w);
    membershipChanged(w, p, context.services);
    realignTerritory(w);
    return true;
  };

function create(w: World, p: Commander, command: Order<'create'>): boolean {
  if (p.alliance) return false;
  const name = nameOf(command.name);
  if (!name || isTaken(factions(w), name)) return false;
  w.serial += 1;
  p.alliance = `a${w.serial}`;
  w.alliances.push({ id: p.alliance, name, leader: p.id, score: 0, war: null, cohesion: cohesion() });
  return true;
}

/** Seconds in which the same news of a commander is none: told without end, it would cover what members must read. */
const STALE = 30;
/** When it was last told that a commander came, and went. */
const news = new WeakMap<Commander, Record<string, number>>();

/** Members hear who comes and goes. Not as a report: whoever joined and left again would push out all that they keep. */
function announce(w: World, side: string, p: Commander, fr: string, en: string): void {
  const told = news.get(p) ?? {};
  if (w.time - (told[en] ?? -Infinity) < STALE) return;
  news.set(p, { ...told, [en]: w.time });
  for (const q of w.players) if (q.alliance === side && q !== p) tell(w, q, p.name + fr, p.name + en);
}

function join(w: World, p: Commander, { id }: Order<'join'>): boolean {
  const alliance = faction(w, id);
  if (p.alliance || !alliance || alliance.war) return false;
  const attacks = attacksOf(w, alliance.id, p);
  const isAttacked = Object.values(attacks).some((some) => some.length);
  // Who wants to be a member needs it once; a second time soon after, it would be his way out of every attack.
  if (isAttacked && p.boundUntil && w.clock < p.boundUntil + DAY) {
    return tell(
      w,
      p,
      'Des troupes de cette alliance ou de ses partenaires sont encore sur tes secteurs.',
      'Troops of this alliance or its partners are still on your land.',
    );
  }
  callOff(w, attacks);
  p.alliance = alliance.id;
  announce(w, alliance.id, p, ' a rejoint l’alliance.', ' joined the alliance.');
  if (alliance.nextRaid !== undefined) alliance.nextRaid = Math.min(alliance.nextRaid, w.time + JOIN_RAID);
  if (isAttacked) {
    // Or he would shake off every attack by coming and going.
    p.boundUntil = w.clock + BOND;
    tell(w, p, ...bond(w, p));
  }
  return true;
}

type Attacks = Pick<World, 'rallies' | 'marches' | 'battles'>;

/** What an alliance and its partners in a pact have under way on a commander's land. */
function attacksOf(w: World, side: string, p: Commander): Attacks {
  const friendly = (id: string) => {
    const other = sideOf(player(w, id));
    return other === side || protectedPair(w, side, other);
  };
  const against = ({ id, tile }: { id: string; tile: number }) => tileOf(w, tile).owner === p.id && friendly(id);
  return {
    rallies: w.rallies.filter(({ leader, tile }) => against({ id: leader, tile })),
    marches: w.marches.filter((unit) => unit.kind === 'attack' && against(unit)),
    battles: w.battles.filter((battle) => contests(battle) && against(battle)),
  };
}

/**
 * No campaign holds a fight between allies or partners in a pact: these attacks on a new member go home, without losses.
 * Only what was ordered after a refused try is left by then.
 */
function callOff(w: World, { rallies, marches, battles }: Attacks): void {
  for (const rally of rallies) disbandRally(w, rally, true);
  for (const unit of marches) sendHome(w, unit);
  w.battles = w.battles.filter((battle) => !battles.includes(battle));
  for (const { id, tile, army, regular, roster } of battles) {
    const q = player(w, id)!;
    march(w, q, tile, q.home, 'return', army, regular, null, roster);
  }
  for (const { id } of [...marches, ...battles]) {
    report(w, player(w, id)!, 'Opération annulée.', 'Operation cancelled.');
  }
}

/** Why he can't leave yet the alliance that has called off its attacks on him. */
function bond(w: World, { boundUntil }: Commander): [fr: string, en: string] {
  const minutes = Math.ceil((boundUntil - w.clock) / 60);
  return [
    `Cette alliance a cessé de t’attaquer : tu pourras la quitter dans ${minutes} min.`,
    `This alliance has stopped attacking you: you may leave it in ${minutes} min.`,
  ];
}

function leave(w: World, p: Commander, _command: Order<'leave'>, { services }: OrderContext): boolean {
  const alliance = faction(w, p.alliance);
  if (!alliance) return false;
  if (p.boundUntil > w.clock) return tell(w, p, ...bond(w, p));
  const human = w.alliances.includes(alliance);
  if (human && !mayDisband(w, p, holder(w, p))) {
    return detain(
      w,
      p,
      'Attends la fin des opérations des recrues avant de dissoudre l’alliance.',
      'Wait for your recruits to finish operations before dissolving the alliance.',
    );
  }
  // A visiting garrison never holds its host in an alliance.
  for (const unit of visitors(w, p)) sendHome(w, unit);
  const led = alliance.leader === p.id;
  p.alliance = null;
  const successor = succeeds(w, alliance);
  if (human && !successor) {
    disband(w, alliance.id, services);
    w.alliances = w.alliances.filter((other) => other !== alliance);
  } else if (led && successor) {
    alliance.leader = successor.id;
  }
  onDeparture(w, p, alliance.id, led, services);
  // Behind the new leader's own report, for a screen shows the last line only.
  const [fr, en] =
    led && successor ? [` ${successor.name} prend le commandement.`, ` ${successor.name} takes command.`] : ['', ''];
  announce(w, alliance.id, p, ` a quitté l’alliance.${fr}`, ` left the alliance.${en}`);
  leaveRoom(w, p, alliance.id);
  return true;
}

/** Guards on the commander's headquarters, or on their way to it. */
const visitors = (w: World, p: Commander) =>
  w.marches.filter(({ tile, kind }) => tile === p.home && (kind === 'guard' || kind === 'reinforce'));

function aid(w: World, p: Commander, { id }: Order<'aid'>): boolean {
  const q = player(w, id);
  if (!q || q.id === p.id || !ally(p, q)) return false;
  const available = free(w, p);
  if (available < GIFT) return false;
  if (q.troops + GIFT + recruitSpace(q) > cap(q)) {
    return tell(w, p, `Garnison pleine · ${q.name}`, `Garrison full · ${q.name}`);
  }
  donate(p, q, idle(w, p), available, GIFT);
  tell(w, q, `Renforts alliés · +${GIFT}`, `Allied reinforcements · +${GIFT}`);
  return true;
}

// Helpers are looked up among the rivals only: nobody may send another human's troops away.

const requestGuard = (w: World, p: Commander, { id }: Order<'requestGuard'>): boolean => askBot(w, p, pick(w.bots, id));

function inviteRally(w: World, p: Commander, { id, bot }: Order<'inviteRally'>): boolean {
  const rally = pick(w.rallies, id);
  if (!rally?.group || rally.phase !== 'forming' || !p.alliance || rally.alliance !== p.alliance) return false;
  return askBot(w, p, pick(w.bots, bot), rally);
}

const requestRally: OrderRule<'requestRally'> = (w, p, _command, { tile }) => raid(w, p, tile);

function dismissGuard(w: World, p: Commander, { id }: Order<'dismissGuard'>): boolean {
  const guest = player(w, id);
  const units = visitors(w, p).filter((unit) => unit.id === id);
  if (!guest || !units.length) return false;
  for (const unit of units) sendHome(w, unit);
  if (guest.bot) guest.dismissed = { home: p.home, until: w.time + DISMISSAL };
  report(w, guest, `${p.name} a renvoyé tes renforts.`, `${p.name} sent your reinforcements home.`);
  return true;
}

export const allianceOrders = {
  create: membership(create),
  join: membership(join),
  leave: membership(leave),
  aid,
  requestGuard,
  inviteRally,
  requestRally,
  dismissGuard,
} satisfies Partial<OrderRules>;
