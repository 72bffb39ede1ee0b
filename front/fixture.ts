/*
 * Plays a test world up to a weekday, takes a snapshot of it and lays fixed content over its
 * sections. The order matters: an alliance is founded, the days pass, the lands are handed over
 * again, and only then is the snapshot taken. The war, economy and social builders spread what the
 * realm gave and then replace chosen fields, so a field they do not name keeps the realm's value.
 * No clock is read here: times are offsets from the snapshot's `now` or from MONDAY.
 */
import { ids } from './outbreak/rules.ts';
import { enter, found } from './realm/alliance/alliances.ts';
import { DAY, HOUR, MINUTE } from './realm/clock.ts';
import { BEGINNING, type Play, testRealm } from './realm/fixture.ts';
import { hand } from './realm/map/territories.ts';
import { list, type Realm } from './realm/record.ts';
import type { ChatRoom, EconomyState, Outbreak, SocialState, StateSnapshot, WarState, With } from './snapshot.ts';
import { worldSection } from './world/fixture.ts';

/**
 * Whole snapshots for tests of screens, one for each state that a player can be in. People, lands and cities come from
 * the test world; what happens in them is written here, so that every screen has something to show.
 */
export const STATES = ['signedOut', 'noWorld', 'noAlliance', 'leader', 'wednesday', 'saturday', 'sunday'] as const;
type State = (typeof STATES)[number];

/**
 * Cuts BEGINNING down to a whole multiple of DAY, so that the offsets below count from the start
 * of a day whatever hour BEGINNING has.
 */
const MONDAY = Math.floor(BEGINNING / DAY) * DAY;

/**
 * Waves are six hours apart: wave 9 has its next one at MONDAY plus 60 hours. From wave 20 on,
 * `nextAt` is 0, and `choice` stays 0 until wave 12.
 */
const outbreak = (wave: number): Outbreak => ({
  revision: `${wave}-3`,
  wave,
  nextAt: wave < 20 ? MONDAY + (wave + 1) * 6 * HOUR : 0,
  target: 263,
  dose: 0.22,
  mine: 5,
  village: 7,
  vote: 0,
  choice: wave >= 12 ? 264 : 0,
  previous: 262,
  last: { sector: 238, kind: 1, before: 52.4, after: 47.1, linked: true, priority: 0, at: MONDAY + 20 * HOUR },
  sites: ids.map((id, i) => {
    // The target 263 stands out with 71.5; the others spread over 12 to 57 by position, so
    // position 3 gets 12 + 51 % 46 = 17. `level` is the rounded value and `exact` the unrounded
    // one: 72 and 71.5 for the target.
    const level = id === 263 ? 71.5 : 12 + ((i * 17) % 46);
    // Seals and shields follow the position in `ids`, not the id, so a new order there moves them.
    // Position 1 is sealed, position 2 shielded, and position 26 would be both. An end of 0 goes
    // with a site that has neither.
    const sealed = i % 5 === 1;
    const shield = i % 6 === 2;
    return {
      id,
      level: Math.round(level),
      exact: level,
      next: Math.min(100, level + 4.5),
      links: [i % 3 === 0, false, i % 4 === 0],
      sealed,
      shield,
      sealEnd: sealed ? wave + 1 : 0,
      shieldEnd: shield ? wave + 2 : 0,
    };
  }),
});

/**
 * The position of a name is the `choice` that its battle order sends in war(), so a new order here
 * changes what each button stands for.
 */
const OBJECTIVES = ['Relais du Guet', 'Porte des Saules', 'Fort Lanterne', 'Observatoire'];

/** Three closed rounds and one under way, or nothing yet. */
const effort = (rounds: number, strength: number): number[] =>
  Array.from({ length: 16 }, (_, i) => (i < 4 * rounds ? strength + ((i * 7) % 11) : 0));

/**
 * `day` counts from 1. Days below 6 show the outbreak, the boss and three jobs; day 6 shows a
 * battle under way; day 7 has results but no actions or plans left.
 */
function war(day: number, now: number, quiet: WarState): WarState {
  const saturday = day === 6;
  // Each round fills four of the sixteen effort numbers: none before Saturday, eight on Saturday,
  // all sixteen on Sunday.
  const rounds = day < 6 ? 0 : saturday ? 2 : 4;
  const invades = day >= 6;
  const jobs = ['Baliser', 'Traiter', 'Ravitailler'];
  // Shared by Saturday's four battle orders, which differ only in `choice`.
  const battle = { start: MONDAY, slot: 1 };
  // `quiet` is spread first so that the fields below win. `nextAt` is the end of the current day,
  // except on Saturday, when it is noon and so equals the `due` of slot 2, the first plan still
  // listed. `powers` holds at n the power of n + 1 units: 16 units give 4, as the deployment and
  // the march say, and 40 give 7. Change these numbers together.
  return {
    ...quiet,
    now,
    day,
    phase: saturday ? 'Guerre des mondes' : day === 7 ? 'Bilan de la semaine' : 'Contenir l’infection',
    nextAt: MONDAY + (saturday ? 5 * DAY + 12 * HOUR : day * DAY),
    story: 'Ise a trouvé une route sous la capitale. Il faut tenir les foyers pour la suivre.',
    chapter: 'La route sous la ville',
    title: 'La brèche vue du relais',
    status: day === 7 ? 'Le monde a tenu.' : 'Trois foyers menacent encore la capitale.',
    journal: ['Le convoi minier demande une escorte.'],
    count: 4,
    role: invades ? 'Invasion' : '',
    self: {
      ...quiet.self,
      score: 68.4,
      battle: day < 6 ? 0 : 7,
      infection: 31.5,
      average: 28.2,
      completion: 62,
      effort: effort(rounds, 14),
    },
    enemy: {
      ...quiet.enemy,
      score: 61.9,
      battle: day < 6 ? 0 : 3,
      infection: 38,
      average: 35.4,
      completion: 55,
      effort: effort(rounds, 11),
    },
    objectives: OBJECTIVES,
    entry: invades ? [0, 1, 0, 0] : [],
    window: saturday ? 1 : 0,
    powers: saturday ? Array.from({ length: 40 }, (_, n) => Math.min(10, Math.ceil(Math.sqrt(n + 1)))) : [],
    troops: saturday ? 40 : 0,
    available: 40,
    roundRevision: saturday ? '2-14' : '',
    plans: (day < 6 ? [0, 1, 2, 3] : saturday ? [2, 3] : []).map((slot) => ({
      slot,
      due: MONDAY + 5 * DAY + slot * 6 * HOUR,
      entry: 0,
      ...(slot === 2 && { order: { units: 12, choice: 1 }, vote: 1 as const }),
    })),
    deployments: invades ? [{ slot: 0, choice: 2, power: 4, units: 16 }] : [],
    actions: saturday
      ? OBJECTIVES.map((label, choice) => ({ action: 'war.play', label, data: { kind: 'battle', ...battle, choice } }))
      : day < 6
        ? jobs.map((label, slot) => ({ action: 'war.play', label, data: { kind: 'event', start: MONDAY, slot } }))
        : [],
    ...(day < 6 && { outbreak: outbreak(4 * (day - 1) + 1), boss: { name: 'Le Rampant', hits: 14, target: 40 } }),
    technology: 'Balises à cristaux',
    gold: 6,
    loot: { global: 4, team: 3, personal: 2 },
    history: [{ season: 1, week: 1, hero: 'Maud', summary: 'Aubevarrow l’emporte, 22 à 14.' }],
    leaders: [
      { name: 'Maud', n: 11 },
      { name: 'Judith', n: 9 },
    ],
    relics: [{ season: 1, name: 'Boussole d’Ise' }],
    occupation: saturday ? [{ territory: 238, name: 'Relais du Guet', world: 1, until: MONDAY + 6 * DAY }] : [],
    landmark: { territory: 288, name: 'La brèche' },
    ...(saturday && { march: { territory: 238, units: 16, power: 4 } }),
    draw: {
      legacy: false,
      commitment: '5e'.repeat(32),
      seed: day < 6 ? '' : 'c0'.repeat(32),
      tied: false,
      selected: 0,
      proof: day < 6 ? '' : '7a'.repeat(32),
    },
  };
}

function rooms(now: number, player: number): ChatRoom[] {
  // Defaults for a room; each room spreads them first and then names only what differs.
  const room = { room: '', world: 1, write: true, pin: false, pinned: 0, unread: 0, silent: false };
  // The second message answers the first through `parent: 1`, and it takes the given player's
  // number so that it counts as the reader's own.
  const rows = [
    { id: 1, player: 2, name: 'Judith', text: 'Le convoi part vers le nord.', time: now - 9 * MINUTE, parent: 0 },
    { id: 2, player, name: 'Maud', text: 'Je le suis.', time: now - 8 * MINUTE, parent: 1 },
  ];
  // The alliance room repeats the first message under id 3, which is what `pinned: 3` points to.
  // The last two rooms have no rows, so an empty conversation is covered too; `dm:2` and its
  // target carry the same number as Judith's messages.
  return [
    { ...room, key: 'world', label: 'Monde', rows },
    {
      ...room,
      key: 'alliance',
      label: 'Alliance',
      room: 7,
      pin: true,
      pinned: 3,
      unread: 1,
      rows: [{ ...rows[0]!, id: 3 }],
    },
    { ...room, key: 'system', label: 'Système', write: false, rows: [] },
    { ...room, key: 'dm:2', label: 'Privé · Judith', target: 2, rows: [] },
  ];
}

/** What happens in Maud's alliance, and what she governs with. */
function society(now: number, player: number, quiet: SocialState): SocialState {
  // Without an alliance this value passes through `alliance && …` unchanged, and snapshotOf relies
  // on that to tell whether the world section is to be filled.
  const { alliance } = quiet;
  const friend = { player: 2, name: 'Judith' };
  return {
    ...quiet,
    rooms: rooms(now, player),
    inventory: [{ kind: 'Métal', amount: 40 }],
    government: {
      banner: '🏮 Les Lanternes',
      name: 'Maud',
      governor: player,
      cabinet: [{ name: 'Judith', role: 'Cartographe' }],
      motion: { sector: 263, notice: 'Tenons la route.', yes: 3, total: 5, mine: null, time: now - HOUR },
    },
    alliance: alliance && {
      ...alliance,
      settings: { ...alliance.settings, welcome: 'Bienvenue. Ce soir, on garde le gué.' },
      gold: 1460,
      requests: [{ ...friend, kind: 'apply' }],
      inventory: [{ kind: 'Science', amount: 320 }],
      events: [{ id: 1, title: 'Garder le gué', sector: 445, start: now + 5 * HOUR, count: 2, joined: false }],
      aid: [friend],
      askBlock: '',
      relay: { level: 1, required: 6, work: 2, ready: 0 },
      income: {
        ...alliance.income!,
        recent: [{ time: now - HOUR, player, equalPay: 8, bonus: 3, kind: 'or' }],
      },
      reports: [{ id: 1, time: now - HOUR, text: 'Secteur 446 conquis · Ferme · Givremont' }],
    },
  };
}

/**
 * Several entries refer to each other by key: the calendar and the `id` of each stock row name
 * entries of `supplies.items`, and a chest's id joins its season and level, as in '1-4'. `common`
 * is marked as a chest and `build` is not, so using the first opens a treasure and using the
 * second does not. Rename such keys in all places.
 */
function economy(now: number, quiet: EconomyState): EconomyState {
  return {
    ...quiet,
    themes: [
      { id: 'ember', name: 'Braise', hue: 36 },
      { id: 'tide', name: 'Marée', hue: 190 },
    ],
    roles: ['Cartographe', 'Prospecteur', 'Sentinelle', 'Secouriste', 'Savant', 'Intendant'],
    talents: ['Marche forcée', 'Négoce', 'Prestige'],
    talent: 1,
    rank: 1,
    missions: [
      { id: 0, name: 'Prospecter les filons', gold: 12, merit: 2 },
      { id: 1, name: 'Patrouiller la frontière', gold: 14, merit: 3 },
    ],
    ready: now + 4 * MINUTE,
    board: {
      event: { name: 'Le phare muet', story: 'Un phare ne répond plus.', relic: 'Lentille fêlée' },
      difficulties: [
        { name: 'Ronde', goal: 3, gold: 30, merit: 4, cost: 5 },
        { name: 'Expédition', goal: 6, gold: 70, merit: 9, cost: 12 },
      ],
      choice: 0,
      done: false,
      orders: [{ name: 'Trois sorties', goal: 3, gold: 15, merit: 2 }],
      claimed: [],
    },
    field: {
      progress: 2,
      activity: 3,
      studies: [{ id: 'trade', name: 'Négoce', rank: 1, gold: 1, merit: 0, required: 9, cost: 60 }],
      level: 3,
      title: 'Éclaireuse',
      nextXP: 25,
      minutes: 8,
    },
    relics: ['Boussole d’Ise'],
    xp: 14,
    levels: { tech: 1, hq: 4, mill: 4, barracks: 3, hospital: 2, foundry: 3, lab: 2 },
    projects: [{ id: 'tech', level: 1, cost: 120, minutes: 30, reason: '' }],
    total: 8,
    commandXP: 17,
    level: 4,
    chests: [
      { id: '1-3', season: 1, level: 3, gold: 20, stars: 0, opened: true },
      { id: '1-4', season: 1, level: 4, gold: 20, stars: 0, opened: false },
    ],
    supplies: {
      items: {
        build: { name: 'Ordre de chantier', description: 'Réduit un chantier de 5 min.', count: 2, chest: false },
        common: { name: 'Coffre de route', description: '25 or', count: 1, chest: true },
      },
      calendar: ['build', 'common', 'build', 'common', 'build', 'common', 'common'],
      index: 2,
      claimed: false,
      resetAt: now + 9 * HOUR,
      stock: [
        { key: 'daily-build', id: 'build', group: false, level: 1, limit: 2, used: 0, price: 20 },
        { key: 'guild-common', id: 'common', group: true, level: 2, limit: 1, used: 0, price: 32 },
      ],
      guild: null,
      stamp: '1-2',
      revision: 3,
    },
    until: now + 20 * DAY,
    offers: [{ id: 'pass', name: 'Passe premium', cents: 999, hue: 48, owned: false }],
    goods: [{ id: 'food', name: 'Vivres', amount: 100, price: 15, limit: 3, used: 1, stamp: '1-2-food' }],
    orders: [{ at: now - HOUR, item: 'Vivres', price: 15 }],
  };
}

/** Maud leads an alliance with two neighbours and three lands. */
function lead({ realm, env }: Play): void {
  const first = realm.worlds[1]!;
  const maud = realm.common.seats[1]!.commanders[1]!;
  // What found() is given to act in: the world, the time and the environment's own secret and name
  // check.
  const scene = { realm, world: first, time: env.now, secret: env.secret, nameTaken: env.nameTaken, subjects: [] };
  const { id } = found(scene, maud, 'Les Lanternes', '🏮');
  // Only commanders with a behaviour and without an alliance may join, so nobody is taken out of
  // another one.
  const free = list(first, 'commanders').filter((row) => row.behaviour && !row.alliance);
  // The first to join enters with 4, the second with 1. If fewer than two are free, the alliance
  // is just smaller; nothing fails.
  free.slice(0, 2).forEach((friend, i) => enter(first, friend.id, id, i ? 1 : 4));
  hold(realm, env.now);
}

/** Three lands above her city, also when somebody took them meanwhile. */
function hold({ worlds, common }: Realm, time: number): void {
  // The alliance is read from Maud's own record on each call, so this also works after days have
  // passed and needs no id handed down.
  const { alliance } = worlds[1]!.commanders[common.seats[1]!.commanders[1]!]!;
  // The lands count as taken two days before the given time. Sectors 445 and 446 are also named in
  // the event and the report of society(), so they have to stay the same there.
  for (const sector of [445, 446, 420]) hand(worlds[1]!, sector, alliance, time - 2 * DAY);
}

type Played = With<'player' | 'war' | 'world' | 'social' | 'economy' | 'brief'>;
/**
 * A state that is missing here is played on day 1.
 */
const DAYS: Partial<Record<State, number>> = { wednesday: 3, saturday: 6, sunday: 7 };

/**
 * For the states with a player, callers get these sections as present and need no checks of their
 * own.
 */
export function snapshotOf(state: Exclude<State, 'signedOut' | 'noWorld'>): Played;
/**
 * The signature of the body is not visible to callers, so the general case is declared once more
 * for those who hold any State.
 */
export function snapshotOf(state: State): StateSnapshot;
export function snapshotOf(state: State): StateSnapshot {
  const play = testRealm();
  if (state === 'signedOut') return play.see(null);
  if (state === 'noWorld') return play.see({ ...play.maud, account: 99, name: 'Noor' });
  if (state !== 'noAlliance') lead(play);
  // Day 1 passes no time and Saturday, day 6, passes five days. The alliance exists before this,
  // so it lives through those days.
  play.pass(((DAYS[state] ?? 1) - 1) * DAY);
  if (state !== 'noAlliance') hold(play.realm, play.env.now);
  // Taken after the last change to the realm; what is set below changes only the snapshot.
  const s = play.see();
  const { now } = s;
  const player = s.player!.id;
  s.player!.gold = 640;
  s.war = war(DAYS[state] ?? 1, now, s.war!);
  s.economy = economy(now, s.economy!);
  s.social = society(now, player, s.social!);
  // Has to follow the social section, because the world section is built from the alliance written
  // there. Without an alliance the realm's own world stays.
  if (s.social.alliance) s.world = worldSection(now, player, s.world!, s.social);
  return s;
}
