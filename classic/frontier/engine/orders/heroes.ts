/** Orders about heroes: recruit and strengthen them, and put them into formations. */
import type { Order } from '../commands.ts';
import { teamOf } from '../../ground/lookups.ts';
import type { Commander, Cost, World } from '../../ground/records.ts';
import type { OrderContext, OrderRule, OrderRules } from './order-rule.ts';
import { exchangeQuote } from '../../progression/hero-mastery/rules.ts';
import {
  checkedPlan,
  deployments,
  formationSize,
  inField,
  type Leader,
  lockedArmy,
  worldTeams,
} from '../../numbers/armies.ts';
import { progress } from '../../numbers/daily-challenges.ts';
import { pay, recruit as draw } from '../../numbers/economy/payment.ts';
import { armorCost, gearCost, heroCost, scannerCost, skillCost, starCost } from '../../numbers/economy/prices.ts';
import { DRAWS, FOCUS, MAX_STARS } from '../../numbers/economy/tables.ts';
import { tell } from '../../ground/messages.ts';
import { separateFormations } from '../../numbers/preset-separation.ts';
import { activeUnits } from '../../ground/siege-combat.ts';
import { HEROES, heroOf } from '../../ground/vocabulary.ts';

/**
 * Accepts unknown values because ids come straight from commands. The number 7 fails the type
 * test, and 'constructor' fails because it is not an own key of the table.
 */
const isHero = (id: unknown): id is string => typeof id === 'string' && Object.hasOwn(HEROES, id);
/**
 * A hero can be in the table without belonging to the commander. Level 0 means not recruited yet.
 */
const owns = (p: Commander, id: unknown): id is string => isHero(id) && p.heroes[id]! > 0;

/** Heroes who cannot be changed now: in the field, or defending in a live siege. */
export function journeyLocks(w: World, p: Commander): string[] {
  // A set, so that a hero who is both in the field and among the defenders is listed once.
  const locked = new Set(inField(w, p));
  for (const { combat } of w.rallies) {
    if (!combat) continue;
    for (const unit of activeUnits(combat, 'defense')) {
      if (unit.id === p.id) for (const hero of unit.heroes) locked.add(hero);
    }
  }
  return [...locked];
}

function formation(_w: World, p: Commander, { id }: Order<'formation'>): boolean {
  // The id has to be one of three strings. The number 1 is refused, although Number(id) is stored
  // afterwards.
  if (id !== '0' && id !== '1' && id !== '2') return false;
  p.formation = Number(id);
  // The squad is a copy of the active preset. Orders that change one of the two have to write the
  // other as well, or they drift apart.
  p.squad = [...teamOf(p, p.formation)];
  return true;
}

function separate(w: World, p: Commander): boolean {
  // Armies that are deployed or bound in a world team are passed on as locked, so sharing out the
  // heroes has to work around them.
  const locked = [...deployments(w, p.id), ...worldTeams(p)].map((entry) => entry.army);
  const presets = separateFormations(p, locked);
  if (!presets) return false;
  p.formations = presets;
  p.squad = [...presets[p.formation]!];
  return true;
}

function lineup(w: World, p: Commander, { heroes, plan }: Order<'lineup'>, { army }: OrderContext): boolean {
  // The array test has to come first, since a string such as 'rex' also has a length.
  if (!Array.isArray(heroes) || !heroes.length || heroes.length > formationSize(p)) return false;
  // A set drops duplicates, so a smaller size means that a hero was named twice.
  if (new Set(heroes).size !== heroes.length || !heroes.every((id) => owns(p, id))) return false;
  if (lockedArmy(w, p, army)) return false;
  if (plan !== undefined) {
    // A plan that fails its check refuses the whole order before the heroes are stored. Without a
    // plan in the command, the existing one stays.
    const checked = checkedPlan(p, plan);
    if (!checked) return false;
    p.formationPlans ??= [null, null, null];
    p.formationPlans[army] = checked;
  }
  p.formations[army] = [...heroes];
  // Editing another preset leaves the active squad alone.
  if (army === p.formation) p.squad = [...heroes];
  return true;
}

function squad(w: World, p: Commander, { id }: Order<'squad'>): boolean {
  if (lockedArmy(w, p, p.formation) || !owns(p, id)) return false;
  if (p.squad.includes(id)) {
    // A squad keeps at least one hero, so the last one cannot be taken out.
    if (p.squad.length === 1) return false;
    p.squad = p.squad.filter((hero) => hero !== id);
  } else if (p.squad.length < formationSize(p)) {
    p.squad = [...p.squad, id];
  } else {
    return tell(w, p, 'Retire un héros pour libérer une place.', 'Remove a hero to free a slot.');
  }
  p.formations[p.formation] = [...p.squad];
  return true;
}

function hero(w: World, p: Commander, { id }: Order<'hero'>): boolean {
  if (!isHero(id) || inField(w, p).includes(id)) return false;
  // The laboratory allows two hero levels for each of its own. At laboratory level 1, a hero at
  // level 2 is refused.
  if (p.heroes[id]! >= 2 * p.buildings.lab) {
    return tell(w, p, 'Améliore le laboratoire pour progresser.', 'Upgrade the laboratory to progress.');
  }
  if (!pay(w, p, heroCost(p, id))) return false;
  p.heroes[id]! += 1;
  // Level 1 means the hero has just been recruited. He gets his first star, and a place in the
  // squad if there is room and the army is not locked.
  if (p.heroes[id] === 1) {
    p.stars[id] = 1;
    if (p.squad.length < formationSize(p) && !lockedArmy(w, p, p.formation)) p.squad = [...p.squad, id];
  }
  p.formations[p.formation] = [...p.squad];
  progress(p, 'hero');
  return true;
}

/** Raises one field of a hero for its price. */
function advancement(
  price: (p: Leader, id: string) => Cost | null,
  field: 'gear' | 'armor' | 'scanner' | 'skills' | 'stars',
): OrderRule<'gear' | 'armor' | 'scanner' | 'skill' | 'star'> {
  return (w, p, { id }) => {
    if (!isHero(id) || inField(w, p).includes(id)) return false;
    const cost = price(p, id);
    const shards = cost?.shards ?? 0;
    // pay comes last because it takes resources. The shards are checked here and deducted below,
    // as a separate step. With 21 shards and a price of 20, one is left.
    if (!cost || p.shards[id]! < shards || !pay(w, p, cost)) return false;
    p.shards[id]! -= shards;
    p[field][id]! += 1;
    progress(p, 'hero');
    return true;
  };
}

/** The quoted stock makes a repeated tap fail instead of paying twice. */
function exchangeShards(w: World, p: Commander, { id, target, count, stock }: Order<'exchangeShards'>): boolean {
  // The quote is worked out again from the present stock. If a trade costs 4 of 12 shards, a
  // second tap still names 12 while 8 are left, and is refused.
  const quote = exchangeQuote(p, id, target, count);
  if (!quote || quote.count !== count || quote.stock !== stock) return false;
  const { gain } = quote;
  let fr = '';
  let en = '';
  if (quote.target === 'minutes') {
    p.factory.seconds += gain;
    // The factory counts in seconds and the message in minutes, so a gain of 600 reads as +10 min.
    fr = en = `+${gain / 60} min`;
  } else if (quote.target === 'sparks') {
    p.heirlooms.dust += gain;
    fr = `Éclats d’héritage +${gain}`;
    en = `Heirloom sparks +${gain}`;
  } else {
    p.shards[quote.target]! += gain;
    const name = heroOf(quote.target);
    fr = `${name.fr} · +${gain} frag.`;
    en = `${name.en} · +${gain} shards`;
  }
  p.shards[quote.id]! -= quote.cost;
  const giver = heroOf(quote.id);
  tell(w, p, `${giver.fr} −${quote.cost} → ${fr}`, `${giver.en} −${quote.cost} → ${en}`);
  return true;
}

function focusShards(w: World, p: Commander, { id }: Order<'focusShards'>): boolean {
  // Refuses once the stock reaches five shards per star. A hero with 4 stars can be focused at 19
  // shards but not at 20.
  if (!owns(p, id) || p.stars[id]! >= MAX_STARS || p.shards[id]! >= 5 * p.stars[id]! || p.tickets < FOCUS.tickets)
    return false;
  p.tickets -= FOCUS.tickets;
  p.shards[id]! += FOCUS.shards;
  tell(w, p, `${heroOf(id).fr} · +${FOCUS.shards} fragments`, `${heroOf(id).en} · +${FOCUS.shards} shards`);
  return true;
}

/**
 * The wrapper matters: draw takes a third argument that asks for an SSR. Used directly as a rule,
 * draw would receive the command there.
 */
const recruit = (w: World, p: Commander): boolean => draw(w, p);

/** The tenth hero is an SSR when none of the first nine was. */
function recruitTen(w: World, p: Commander): boolean {
  // Checked for all draws at once, so that the batch cannot run out of tickets halfway.
  if (p.tickets < DRAWS) return false;
  const batch: { id: string; shards: number }[] = [];
  for (let i = 0; i < DRAWS; i++) {
    const last = i === DRAWS - 1;
    draw(w, p, last && !batch.some(({ id }) => heroOf(id).rarity === 'SSR'));
    // Each draw replaces lastRecruit, so its result is copied at once. The batch is attached to
    // the last one after that hero has been added, and so holds all the draws.
    const { id, shards } = p.lastRecruit!;
    batch.push({ id, shards });
    if (last) p.lastRecruit!.batch = batch;
  }
  return true;
}

/**
 * Command names and hero fields differ in two places: skill raises skills, and star raises stars.
 */
export const heroOrders = {
  formation,
  separate,
  lineup,
  squad,
  hero,
  gear: advancement(gearCost, 'gear'),
  armor: advancement(armorCost, 'armor'),
  scanner: advancement(scannerCost, 'scanner'),
  skill: advancement(skillCost, 'skills'),
  star: advancement(starCost, 'stars'),
  exchangeShards,
  focusShards,
  recruit,
  recruitTen,
} satisfies Partial<OrderRules>;
