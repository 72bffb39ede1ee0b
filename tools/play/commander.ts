/**
 * Plays the main front at random. Every order has a hand that draws its fields from the player's own page, as taps
 * would; one order in twenty carries any value at all, since anything may arrive from outside.
 */
import { STANDARD } from '../../front/realm/economy/content.ts';
import type { ActionName, ActionRequest, Actions, StateSnapshot } from '../../front/snapshot.ts';
import * as hunt from '../../front/world/games/hunt/rules.ts';
import type { Dice } from './dice.ts';
import { charge, drive, fight, hold, raid } from './runs.ts';

/** The page of somebody who plays in a world. */
export type Page = Required<Pick<StateSnapshot, 'player' | 'war' | 'world' | 'social' | 'economy' | 'brief'>> &
  StateSnapshot;

/** Accounts belong to the host; these orders move the clock, end the game, make worlds, or are always refused. */
type LeftOut =
  | 'register'
  | 'login'
  | 'recover'
  | 'logout'
  | 'logoutOther'
  | 'recoveryCode'
  | 'profile'
  | 'adminInvite'
  | 'adminRevokeInvites'
  | 'adminBackup'
  | 'adminAccess'
  | 'adminReset'
  | 'adminAdvance'
  | 'adminCancel'
  | 'adminJump'
  | 'adminWorld'
  | 'practiceAlly'
  | 'social.claim';
/**
 * An action name that is not listed in LeftOut lands here by itself, and HANDS then does not
 * compile until it has a hand for it.
 */
type Played = Exclude<ActionName, LeftOut>;
/**
 * The field names of an order are checked, its values are not: a hand may give undefined where the
 * page has nothing to pick, and the order is still sent.
 */
type Hand<A extends Played> = (v: Page, d: Dice) => { [K in keyof Actions[A]]: unknown };

const ORDERS = ['balance', 'rush', 'guard', 'flank'] as const;
/**
 * War and neutral stand here twice, so each fills two of the ten places and the other six
 * relations one each.
 */
const RELATIONS = ['neutral', 'allied', 'coalition', 'pact', 'trade', 'truce', 'rival', 'war', 'war', 'neutral'];
/**
 * Markup, accents, a curly apostrophe and an emoji are among them, so texts outside plain ASCII go
 * through chat, titles and descriptions too.
 */
const WORDS = [
  'Rendez-vous au gué',
  'Merci !',
  'Qui vient ?',
  '<b>ici</b>',
  'Attention à l’est 🐺',
  'Je rentre demain',
];

/**
 * Undefined when nothing was picked; JSON.stringify drops such a field, so the order then travels
 * without an id.
 */
const id = (rows: readonly { id: number }[], d: Dice): number | undefined => d.pick(rows)?.id;
/**
 * The three orders are drawn apart from each other, so the same one may come up twice or three
 * times.
 */
const plan = (d: Dice) => [d.pick(ORDERS), d.pick(ORDERS), d.pick(ORDERS)];
/**
 * Not looked up on the page: the number may name a sector that the player cannot use.
 */
const any = (d: Dice): number => d.whole(1, 500);
const own = ({ world, player }: Page) => world.armies.filter((army) => army.player === player.id);
/**
 * Picks a territory that is available or held by the player's alliance; -1 takes the alliance's
 * place when there is none. One draw in twenty goes to the whole list instead, and so does every
 * draw when nothing is open, so refused sectors are tried as well.
 */
const land = ({ social }: Page, d: Dice): number => {
  const alliance = social.alliance?.id ?? -1;
  const open = social.territories!.filter(({ available, owner }) => available || owner === alliance);
  return id(open.length && d.chance(0.95) ? open : social.territories!, d)!;
};
const fellows = ({ social, player }: Page) => (social.alliance?.members ?? []).filter((one) => one.id !== player.id);
/**
 * Rows of all rooms that somebody else wrote; rows without a player are left out. Blocking and
 * reporting send the id of such a row, not that of its writer.
 */
const foreign = ({ social, player }: Page) =>
  social.rooms.flatMap(({ rows }) => rows).filter((row) => row.player && row.player !== player.id);
const stranger = ({ world }: Page, d: Dice): string => String(d.pick(world.cities!)[d.chance(0.5) ? 0 : 1]);
const stamp = ({ economy: { season, day } }: Page) => ({ season, day });
/**
 * Taken from the same page as the rest of the order, so that stamp, revision and item all belong
 * to one state of the supplies.
 */
const quote = ({ economy }: Page) => ({ stamp: economy.supplies!.stamp, revision: economy.supplies!.revision });
/**
 * At most a quarter of the gold, but never less than 1: with 103 gold the draw is from 1 to 25,
 * with 3 or none it is 1.
 */
const gold = ({ player }: Page, d: Dice): number => d.whole(1, Math.max(1, Math.floor(player.gold / 4)));
/**
 * The fields shared by marches and rallies. Half the orders name no squad; the others name one
 * from the page, or army 0 without ids when there is none. The count runs from 5 to half of the
 * available soldiers, rounded up: 41 available give 5 to 21, while 8 or none give exactly 5.
 */
const soldiers = (v: Page, d: Dice) => ({
  squad: d.chance(0.5) ? null : (({ army, ids }) => ({ army, ids }))(d.pick(v.world.squads) ?? { army: 0, ids: [] }),
  requireTrail: false,
  count: d.whole(5, Math.max(5, Math.ceil(v.world.available / 2))),
  plan: plan(d),
});

/** A run in a hunt or an escort that was begun. */
const running = ({ world }: Page) =>
  [...world.encounters, ...(world.frontier ? [world.frontier] : [])].find(
    ({ hunt: chase, escort }) => (chase ?? escort)?.status === 'active',
  );
/**
 * Starts an encounter when no run is active, otherwise finishes the active one. A started run is
 * thus completed by a later order, once the page shows it.
 */
const meet: Hand<'world.encounter'> = (v, d) => {
  const open = running(v);
  const captain = d.chance(0.5) ? d.pick(v.world.captains)?.id : undefined;
  // Both branches spread this first and then overwrite what they need, so every field of the order
  // is there whichever way it goes.
  const fields = { op: undefined, token: undefined, trace: undefined, formation: undefined, echo: false, captain };
  if (!open) {
    // The frontier may be missing from the page; the test on can drops it along with whatever
    // cannot be met now.
    const found = d.pick([...v.world.encounters, v.world.frontier].filter((one) => one?.can));
    // Villages, ruins and resources are settled without a start, a formation or an echo. A missing
    // kind is none of the three, so an order drawn with nothing to meet still carries a start, for
    // sector 1.
    const isPlayed = !['village', 'ruins', 'resource'].includes(found?.kind ?? '');
    const { id: name = '', sector = 1 } = found ?? {};
    return {
      ...fields,
      id: name,
      sector,
      ...(isPlayed && { op: 'start', formation: d.pick(['line', 'guard']), echo: d.chance(0.5) }),
    };
  }
  const { id: name, sector, kind, hunt: chase, escort } = open;
  // This is the same choice between hunt and escort that running made, so one of them is there and
  // is the active one.
  const { seed, token } = (chase ?? escort)!;
  const frost = kind === 'frontier';
  // The trace has to fit the run that was begun, so a hunt is set up again from its own seed,
  // formation, captain and echo and then fought. The captain drawn above plays no part in it. An
  // escort needs its seed alone.
  const trace = chase
    ? fight(
        hunt.start(
          seed,
          frost || kind === 'boss',
          chase.formation,
          chase.captain ?? null,
          frost,
          (chase.echo as hunt.Echo) ?? null,
        ),
      )
    : drive(seed);
  return { ...fields, id: name, sector, op: 'finish', token, trace };
};

/**
 * An assault whose end equals the page's clock is already over.
 */
const besieging = (v: Page) => own(v).filter(({ assault }) => assault && assault.until > v.now);
/**
 * One entry for each rampart, with its army's id added, because the orders about ramparts must
 * name both the army and the enemy.
 */
const threats = (v: Page) => own(v).flatMap(({ id: army, ramparts = [] }) => ramparts.map((one) => ({ ...one, army })));
const preparing = ({ war }: Page, d: Dice) => ({ start: war.start, slot: d.pick(war.plans)?.slot });

/**
 * Each hand only reads the page and rolls the dice; randomOrder adds the action's name afterwards.
 */
const HANDS: { [A in Played]: Hand<A> } = {
  join: ({ worlds }, d) => ({ world: id(worlds!, d) }),

  adminFastTimers: (_, d) => ({ enabled: d.chance(0.1) }),
  adminBots: ({ worlds }, d) => ({ world: id(worlds!, d), profile: 'mixed', count: 1 }),
  adminAnnounce: (_, d) => ({ body: d.chance(0.5) ? d.pick(WORDS) : '' }),
  adminInvites: (_, d) => ({ locked: d.chance(0.5) }),
  adminInfection: ({ worlds }, d) => ({ world: id(worlds!, d), value: d.whole(10, 60) }),
  adminModerateDismiss: ({ reports = [] }, d) => ({ id: id(reports, d) }),
  adminModerateHide: ({ reports = [] }, d) => ({ id: id(reports, d) }),
  adminModerateMute: ({ reports = [] }, d) => ({ id: id(reports, d) }),
  // The revision is the highest id among the changes: ids 3 and 7 give 7. The leading 0 covers an
  // empty list, for which Math.max alone would give -Infinity.
  adminConfig: ({ ops }) => ({
    kind: 'economy',
    revision: Math.max(0, ...(ops?.changes ?? []).map((change) => change.id)),
    content: JSON.stringify(STANDARD),
  }),

  'social.create': (_, d) => ({ name: `${d.pick(['Aurore', 'Brume', 'Cap Nord', 'Les Ronces'])} ${d.whole(1, 999)}` }),
  'social.join': ({ social }, d) => ({ id: id(social.alliances, d) }),
  'social.apply': ({ social }, d) => ({
    id: id(
      social.alliances.filter(({ closed }) => closed),
      d,
    ),
  }),
  'social.withdraw': ({ social }, d) => ({
    id: id(
      social.alliances.filter(({ request }) => request),
      d,
    ),
  }),
  'social.sell': ({ social }, d) => {
    // With an empty inventory the kind stays undefined and the amount is 1; a stack of 6 gives 1
    // to 6.
    const { kind, amount = 1 } = d.pick(social.inventory) ?? {};
    return { kind, amount: d.whole(1, amount) };
  },
  'social.gift': ({ social }, d) => {
    const { kind, amount = 1 } = d.pick(social.inventory) ?? {};
    return { kind, amount: d.whole(1, amount) };
  },
  'social.donate': (v, d) => ({ amount: gold(v, d) }),
  'social.upgrade': () => ({}),
  'social.fill': () => ({}),
  'social.rank': (v, d) => ({ id: id(fellows(v), d), rank: d.pick([1, 2, 3, 3, 4, 4, 5]) }),
  'social.kick': (v, d) => ({ id: id(fellows(v), d) }),
  'social.leave': () => ({}),
  'social.profile': ({ social }, d) => {
    // Tag, badge and welcome are sent back as they stand; only the description, the colour, the
    // closing and the ranks are drawn anew.
    const { tag = '', badge = '', welcome = '' } = social.alliance?.settings ?? {};
    const color = d.pick(['', '#7dbbac', '#C86B7C']);
    const ranks = { manage: d.pick([2, 3, 4]), spend: d.pick([2, 3, 4]), plan: d.pick([1, 2, 3]) };
    return { tag, badge, welcome, description: d.pick(WORDS), color, closed: d.chance(0.3), ...ranks };
  },
  'social.invite': (v, d) => ({ target: stranger(v, d) }),
  'social.accept': ({ social }, d) => ({ id: d.pick(social.alliance?.requests ?? [])?.player }),
  'social.reject': ({ social }, d) => ({ id: d.pick(social.alliance?.requests ?? [])?.player }),
  'social.succeed': () => ({}),
  'social.research': ({ social }, d) => ({ kind: d.pick(social.alliance?.inventory ?? [])?.kind }),
  'social.stabilize': () => ({}),
  'social.fortify': ({ social }, d) => ({ id: id(social.alliance?.lands ?? [], d) }),
  'social.event': (v, d) => ({ title: d.pick(WORDS), sector: land(v, d), hours: d.whole(1, 48) }),
  'social.rsvp': ({ social }, d) => ({ id: id(social.alliance?.events ?? [], d) }),
  'social.cancel': ({ social }, d) => ({ id: id(social.alliance?.events ?? [], d) }),
  'social.ask': () => ({}),
  'social.help': ({ social }, d) => ({ id: d.pick(social.alliance?.aid ?? [])?.player }),
  'social.build': () => ({}),
  'social.work': () => ({}),
  'social.treaty': ({ social }, d) => {
    const { id: other, incoming } = d.pick(social.alliances) ?? {};
    // Half the time a proposal from the other side is answered with its own kind. Two alliances
    // drawing freely would seldom agree on the same one.
    return { id: other, kind: incoming && d.chance(0.5) ? incoming : d.pick(RELATIONS) };
  },

  'social.chat': ({ social }, d) => {
    const { key, rows = [] } = d.pick(social.rooms) ?? {};
    const reply = d.chance(0.3) ? id(rows, d) : undefined;
    // Only the alliance's room can carry a report, and the key is tested first because a player
    // without an alliance has no reports to read.
    const report = key === 'alliance' && d.chance(0.3) ? id(social.alliance!.reports, d) : undefined;
    return { channel: key, text: `${d.pick(WORDS)} ${d.whole(1, 99)}`, reply, report };
  },
  'social.read': ({ social }, d) => ({ channel: d.pick(social.rooms).key }),
  'social.silent': ({ social }, d) => ({ channel: d.pick(social.rooms).key }),
  'social.pin': ({ social }, d) => ({ id: id(d.pick(social.rooms.filter(({ pin }) => pin))?.rows ?? [], d) }),
  'social.block': (v, d) => ({ id: id(foreign(v), d) }),
  'social.report': (v, d) => ({ id: id(foreign(v), d) }),
  'social.thread': (v, d) => ({ target: stranger(v, d) }),
  'social.unblock': ({ social }, d) => ({ id: id(social.blocked, d) }),

  'social.vote': ({ social }, d) => ({ time: social.government?.motion?.time, vote: d.pick(['yes', 'no']) }),
  'social.appoint': (v, d) => ({ target: stranger(v, d), role: d.pick(['Éclaireur', 'Intendante', 'retirer']) }),
  'social.boost': () => ({}),
  'social.objective': (_, d) => ({ sector: any(d), notice: d.pick(WORDS) }),

  'economy.mission': ({ economy }, d) => ({ id: id(economy.missions, d) }),
  'economy.start': (v, d) => ({ ...stamp(v), id: d.whole(0, 2) }),
  'economy.finish': (v) => ({ ...stamp(v), id: v.economy.board.choice }),
  'economy.order': (v, d) => ({ ...stamp(v), id: d.whole(0, 2) }),
  'economy.build': () => ({ id: 'tech' }),
  'economy.study': (v, d) => {
    // The price goes along with the id, so both must come from the same study; the other purchases
    // below do likewise.
    const study = d.pick(v.economy.field.studies);
    return { ...stamp(v), id: study.id, price: study.cost };
  },
  'economy.talent': ({ economy }, d) => ({ id: d.whole(0, economy.talents.length - 1) }),
  'economy.role': ({ economy }, d) => ({ id: d.whole(0, economy.roles.length - 1) }),
  'economy.theme': ({ economy }, d) => ({ id: d.pick(economy.themes).id }),
  'economy.loginGift': (v) => quote(v),
  'economy.useItem': (v, d) => {
    // Only items that are still held, so that most uses have something to spend.
    const held = Object.entries(v.economy.supplies!.items).filter(([, { count }]) => count);
    const [name = ''] = d.pick(held) ?? [];
    // The cast merely satisfies the type: any item's name is looked up. Without a city, or for an
    // item without targets, the order has no target.
    const targets = v.world.city?.itemTargets[name as 'build'] ?? [];
    return { ...quote(v), id: name, target: d.pick(targets)?.key };
  },
  'economy.openChest': ({ economy }, d) => {
    const closed = (economy.chests ?? []).filter(({ opened }) => !opened);
    // Takes the first closed chests, as many as there are: a draw of 4 with two closed sends two
    // ids, and with none an empty list.
    return { ids: closed.slice(0, d.whole(1, 5)).map((chest) => chest.id) };
  },
  'economy.buyItem': (v, d) => {
    const { guild, stock } = v.economy.supplies!;
    const { key, price, group } = d.pick(stock);
    // Goods of a group name the guild they are bought through; all others carry 0.
    return { ...quote(v), id: key, price, guild: group ? guild?.id : 0 };
  },
  'economy.orderGoods': ({ economy }, d) => {
    const { id: name, stamp: seen, price, used } = d.pick(economy.goods!);
    return { id: name, stamp: seen, price, used };
  },
  'economy.buy': ({ economy }, d) => {
    const { id: name, cents } = d.pick(economy.offers);
    return { id: name, season: economy.season, cents };
  },

  'war.play': ({ war }, d) => {
    const { data } = d.pick(war.actions) ?? { data: { kind: 'event' } };
    if (data.kind === 'battle') {
      const troops = d.whole(1, Math.max(1, war.troops));
      // The powers are listed from one soldier upwards, so 3 troops read the entry at index 2. The
      // expected power has to match the troops drawn just before.
      return { ...data, troops, roundRevision: war.roundRevision, expectedPower: war.powers[troops - 1] };
    }
    // Other kinds go out just as the page offers them, and so do three events in ten, without the
    // outbreak's fields.
    if (data.kind !== 'event' || d.chance(0.3)) return { ...data };
    const foyer = id(war.outbreak!.sites, d);
    // When a priority is given, it is the same site as the foyer.
    return { ...data, foyer, forecast: war.outbreak!.revision, priority: d.chance(0.3) ? foyer : undefined };
  },
  'war.entry': (v, d) => ({ ...preparing(v, d), choice: d.whole(0, 1) }),
  'war.plan': (v, d) => ({ ...preparing(v, d), choice: d.whole(0, 3), troops: d.whole(1, 20) }),
  'war.cancel': ({ war }, d) => ({ start: war.start, slot: d.pick(war.plans.filter(({ order }) => order))?.slot }),
  'brief.read': ({ brief }) => ({ baseline: brief.revision }),

  'world.march': (v, d) => ({ ...soldiers(v, d), sector: land(v, d) }),
  'world.rally': (v, d) => ({ ...soldiers(v, d), sector: land(v, d) }),
  'world.joinRally': (v, d) => ({ ...soldiers(v, d), id: id(v.world.rallies, d) }),
  'world.leaveRally': ({ world }, d) => ({
    id: id(
      world.rallies.filter(({ joined }) => joined),
      d,
    ),
  }),
  'world.redirect': (v, d) => {
    // The revision must be that of the chosen army, so both are taken from one pick.
    const { id: army, revision } = d.pick(own(v).filter(({ canRedirect }) => canRedirect)) ?? {};
    return { id: army, revision, sector: land(v, d), requireTrail: false, plan: plan(d) };
  },
  'world.plan': (v, d) => ({ id: id(own(v), d), plan: plan(d) }),
  'world.recall': (v, d) => ({ id: id(own(v), d) }),
  'world.pin': (v, d) => ({ sector: any(d), label: d.pick(['', 'Ici']), shared: d.chance(0.3) ? 'yes' : null }),
  'world.unpin': ({ world }, d) => ({ id: id(world.pins, d) }),
  'world.visit': (v, d) => ({ player: id(fellows(v), d) }),
  'world.help': (v, d) => ({ player: id(fellows(v), d) }),
  'world.explore': (_, d) => ({ sector: any(d) }),
  'world.harvest': ({ world }, d) => ({ sector: d.pick(world.field.explored) }),
  'world.move': ({ world }, d) => ({ sector: d.pick(world.field.explored) }),
  'world.depot': ({ world }, d) => ({ id: d.pick(world.depots)?.id }),
  'world.encounter': meet,
  'world.assaultStart': (v, d) => ({ id: id(besieging(v), d) }),
  'world.assaultFinish': (v) => {
    // Only an assault that was started has a seed, and the charge is played from it. Without one,
    // both id and trace are undefined.
    const army = besieging(v).find(({ assault }) => assault!.seed);
    return { id: army?.id, trace: army && charge(army.assault!.seed) };
  },
  'world.rampartStart': (v, d) => {
    const { army, enemy, until } = d.pick(threats(v)) ?? {};
    return { id: army, enemy, until };
  },
  'world.rampartFinish': (v, d) => {
    // A token marks the rampart that was started. When there is none, seed 0 still lets a trace be
    // made, and the order goes out without an army.
    const { army, enemy, until, token, seed = 0 } = threats(v).find((one) => one.token) ?? {};
    return { id: army, enemy, until, token, trace: hold(seed, d.whole(0, 10)) };
  },
  'world.titanStart': ({ world }) => ({ day: world.titan!.day }),
  'world.titanFinish': ({ world }) => {
    const { day, run } = world.titan!;
    // Without a run the token is undefined and the trace is made from seed 0, so a finish that was
    // never started is tried too.
    return { day, token: run?.token, trace: raid(run?.seed ?? 0) };
  },
};

/**
 * The names come in the order written above, so moving a hand changes which action a given draw
 * falls on.
 */
export const PLAYED = Object.keys(HANDS) as Played[];
const ADMINISTRATION = PLAYED.filter((action) => action.startsWith('admin'));
/**
 * Kept apart so that administrators' orders are drawn only for a page that has admin set.
 */
const PLAYERS = PLAYED.filter((action) => !action.startsWith('admin'));

/** What the page offers for a moment only. */
const MOMENTS: { [A in Played]?: (v: Page) => unknown } = {
  'world.encounter': running,
  'world.assaultStart': (v) => besieging(v).length,
  'world.assaultFinish': (v) => besieging(v).some(({ assault }) => assault!.seed),
  'world.rampartStart': (v) => threats(v).length,
  'world.rampartFinish': (v) => threats(v).some(({ token }) => token),
  'world.titanFinish': ({ world }) => world.titan!.run,
  'world.joinRally': ({ world }) => world.rallies.some(({ joined }) => !joined),
  'social.join': ({ social }) => !social.alliance,
  'social.create': ({ social }) => !social.alliance,
  'social.withdraw': ({ social }) => social.alliances.some(({ request }) => request),
  'social.help': ({ social }) => social.alliance?.aid.length,
  'social.accept': ({ social }) => social.alliance?.requests.length,
  'social.vote': ({ social }) => social.government?.motion,
  'social.objective': ({ social, player }) => social.government?.governor === player.id,
  'social.appoint': ({ social, player }) => social.government?.governor === player.id,
  'social.boost': ({ social, player }) => social.government?.governor === player.id,
  'war.play': ({ war }) => war.actions.length,
  'war.plan': ({ war }) => war.plans.length,
};
const MOMENTARY = Object.keys(MOMENTS) as Played[];
/** Nobody does this every day: alliances would fall apart. */
const RARE: readonly Played[] = ['join', 'social.leave', 'social.kick', 'social.profile'];

/**
 * Wrong types, a negative, a fraction, a huge number, and names that every plain object inherits.
 * All of them survive JSON, whereas NaN or Infinity would arrive as null.
 */
const ANY = [null, -1, 0, 1.5, 1e308, '', 'constructor', '__proto__', true, [], [[]], { id: 1 }];

/** An order that this player might give now. */
export function randomOrder(v: Page, d: Dice): ActionRequest {
  // The tests return counts, objects or booleans; 0, null, undefined and false all mean that the
  // moment has not come.
  const now = MOMENTARY.filter((action) => MOMENTS[action]!(v));
  // About a third of the draws go to what is possible just now, since such chances pass before an
  // even draw over all orders would find them. The other draws may still hit a momentary order out
  // of its time.
  let action = d.pick(now.length && d.chance(0.35) ? now : PLAYERS);
  // Of the rare orders drawn, one in twenty stays; the others become a mission.
  if (RARE.includes(action) && d.chance(0.95)) action = 'economy.mission';
  // Comes last, so for an administrator it replaces one choice in five, whatever was chosen
  // before.
  if (v.admin && d.chance(0.2)) action = d.pick(ADMINISTRATION);
  const fields: Record<string, unknown> = { ...HANDS[action](v, d) };
  // One field is overwritten. The extra id gives orders without fields, such as social.leave,
  // something to spoil, and may add an id to an order that has none.
  if (d.chance(0.05)) fields[d.pick([...Object.keys(fields), 'id'])] = d.pick(ANY);
  // The action is set after the fields, so no drawn value can replace it.
  return { ...fields, action };
}
