/*
 * Turns the phone's snapshot into texts, markup and yes-or-no answers about costs, armies and
 * jobs. `display` binds a set of closures to one shell; they read the snapshot when called, so
 * they follow new data, while the language is fixed at binding. Lookups and lists that are costly
 * to rebuild go through `keep`, which compares keys by identity: a snapshot has to be replaced,
 * not changed in place, for them to notice. Price lines and price checks share the same stock
 * keys, and the job list feeds both the builders' state and the list of running tasks.
 */
import { sectorName } from '../../ground/geography.ts';
import { BUILDINGS, HEROES, TECH, TILES } from '../../ground/vocabulary.ts';
import * as laurels from '../../events/laurels/rules.ts';
import { CORPS } from '../../progression/specialists/tables.ts';
import { products } from '../../progression/factory/tables.ts';
import type { PanelContext } from './context.ts';
import { button, clock, esc, icon, line, meter, row } from './markup.ts';
import type { Display, Job, Resource, RunningTask, Shell } from './state.ts';
import { resources } from './tables.ts';

/**
 * The part of the panel's interface that is implemented here; picking the members keeps their
 * signatures tied to `PanelContext`.
 */
type Shared = Pick<
  PanelContext,
  | 't'
  | 'label'
  | 'desc'
  | 'n'
  | 'control'
  | 'go'
  | 'art'
  | 'cost'
  | 'can'
  | 'afford'
  | 'busy'
  | 'unavailable'
  | 'armyName'
>;

/**
 * Sets the order of the chips in a price and the stocks that `can` compares.
 */
const STOCKS = ['food', 'metal', 'cores'] as const;
export const MOST_STARS = 5;

/** A table's entry under an id from outside; inherited keys do not count. */
export function own<T>(table: Record<string, T>, id: string | null | undefined): T | undefined {
  return typeof id === 'string' && Object.hasOwn(table, id) ? table[id] : undefined;
}

type Seat = Pick<PanelContext, 'v' | 'm'>;

/** The army that a panel proposes: the first one at home, or the first of all. */
export const firstFreeArmy = ({ m }: Pick<Seat, 'm'>): number =>
  Math.max(
    0,
    m.armies.findIndex(({ blocked }) => !blocked),
  );

/** The seat's army is on a march or in a lane battle. */
export function isAway({ v, m }: Seat, army: number): boolean {
  // Army numbers repeat from seat to seat, so the owner has to match as well. An entry without an
  // army number matches none.
  const sent = (entry: { id: string; army?: number }) => entry.id === m.id && entry.army === army;
  return v.marches.some(sent) || v.battles.some(sent);
}

/** Keeps what `make` worked out until `key` gives another record or number. */
export function keep<T>(key: () => unknown, make: () => T): () => T {
  // Holds one result only. The separate check for `made` lets the first call compute even when the
  // key is undefined.
  let made: { key: unknown; value: T } | undefined;
  return () => {
    const now = key();
    // Compared by identity, so a record changed in place keeps returning the old value.
    if (!made || made.key !== now) made = { key: now, value: make() };
    return made.value;
  };
}

/** The functions that show stocks, costs, heroes and running jobs, bound to one phone. */
export function display(shell: Shell): Display & Shared {
  // Read once: after a change of language the functions have to be made anew.
  const { lang } = shell;
  const english = lang === 'en';
  const whole = new Intl.NumberFormat(english ? 'en-US' : 'fr-CA', { maximumFractionDigits: 0 });
  const t: Shared['t'] = (fr, en) => (english ? en : fr);
  // Rounds down, so 99.9 in stock shows as 99 and never as an amount not yet reached. A missing
  // value shows as 0.
  const n: Shared['n'] = (value) => whole.format(Math.floor(value ?? 0));
  const label: Shared['label'] = (record) => esc(english ? record?.en : record?.fr);
  const unavailable = () => Boolean(shell.v.offline || shell.v.paused);

  const snapshot = () => shell.state.v;
  // Indexes a list by id once per snapshot; if an id occurs twice, the later entry wins.
  const byId = <T extends { id: string }>(list: () => T[]) =>
    keep(snapshot, () => new Map(list().map((entry) => [entry.id, entry])));
  const players = byId(() => shell.v.players);
  const alliances = byId(() => shell.v.alliances);
  // Keyed on the tile list rather than the snapshot, so sectors are counted again only when that
  // list is another one.
  const holdings = keep(
    () => shell.v.tiles,
    () => {
      const counts = new Map<string, number>();
      for (const { owner } of shell.v.tiles) if (owner) counts.set(owner, (counts.get(owner) ?? 0) + 1);
      return counts;
    },
  );
  // The seat's own marches and battles in order of army number. Spreading makes a new array, so
  // sorting leaves the snapshot alone; callers share the kept result and must not reorder it.
  const operations = keep(snapshot, () =>
    [...shell.v.marches, ...shell.v.battles].filter(({ id }) => id === shell.m.id).sort((a, b) => a.army - b.army),
  );

  const resource = (key: Resource) => t(...resources[key]);
  const level = (value: number) => `${t('Niv.', 'Lv.')} ${n(value)}`;

  const numeric: Display['numeric'] = (key, count, low = false, suffix = '') => {
    const amount = `${n(count)}${suffix}`;
    const name = resource(key);
    // With `role="img"` the content is announced as one picture, so the label has to carry both
    // the resource's name and the amount.
    return `<span class="vr-num ${key}${low ? ' low' : ''}" role="img" title="${name}" aria-label="${name} ${amount}">${icon(key)}${amount}</span>`;
  };

  const missing = (text: string, value: number) => `<span class="vr-low">${text} · ${n(value)}</span>`;

  function costLine(cost: Parameters<Shared['cost']>[0]): string {
    if (!cost) return '';
    // The filter lets only positive prices through, which is what makes the `!` on the next line
    // hold.
    const chips = STOCKS.filter((key) => (cost[key] ?? 0) > 0).map((key) =>
      numeric(key, cost[key], shell.m[key] < cost[key]!),
    );
    if (cost.seconds) chips.push(`<span>◷ ${clock(cost.seconds)}</span>`);
    // Headquarters are mentioned only while they are too low; a met requirement adds nothing.
    if ((cost.hq ?? 0) > shell.m.buildings.hq) chips.push(missing(t('QG requis', 'HQ required'), cost.hq!));
    return `<div class="vr-cost">${chips.join('')}</div>`;
  }

  function req(cost: Parameters<Shared['cost']>[0]): string {
    // Absent fields count as 0, so a price without land or lab adds no line for them.
    const { land = 0, lab = 0 } = cost ?? {};
    return [
      costLine(cost),
      land > shell.m.land ? missing(t('Agrandissement requis', 'Expansion required'), land) : '',
      lab > shell.m.buildings.lab ? missing(t('Laboratoire requis', 'Lab required'), lab) : '',
    ].join('');
  }

  // A missing cost counts as not payable, not as free. Stock equal to the price is enough.
  const can: Shared['can'] = (cost) =>
    !!cost && (cost.hq ?? 0) <= shell.m.buildings.hq && STOCKS.every((key) => shell.m[key] >= (cost[key] ?? 0));

  // Adds land, lab and required buildings to what `can` checks. `can` must stay first: it rejects
  // a missing cost, and the `!` after it relies on that.
  const afford: Shared['afford'] = (cost) =>
    can(cost) &&
    (cost!.land ?? 0) <= shell.m.land &&
    (cost!.lab ?? 0) <= shell.m.buildings.lab &&
    (cost!.requires ?? []).every((need) => need.have >= need.level);

  const art: Shared['art'] = (hero, cls = '', ceremony) =>
    `<canvas data-art="hero" data-hero="${esc(hero)}" data-ceremony="${ceremony === true ? 1 : 0}" class="${cls}" role="img" aria-label="${label(own(HEROES, hero))}"></canvas>`;

  const rarity = (hero: string) => own(HEROES, hero)?.rarity ?? 'R';

  const portrait = (hero: string) =>
    `<span class="vr-portrait ${rarity(hero)}">${art(hero, '', laurels.dressed(shell.m, hero))}<i>${rarity(hero)}</i>${shell.panels.journeys.badge(hero)}</span>`;

  // The rank must lie between 0 and `MOST_STARS`, because `repeat` throws on a negative count.
  // Rank 3 gives three stars and two more inside the `i` element.
  function stars(hero: string): string {
    const rank = own(shell.m.stars, hero) ?? 0;
    return `<span class="vr-stars" role="img" aria-label="${rank} / ${MOST_STARS}">${'★'.repeat(rank)}<i>${'★'.repeat(MOST_STARS - rank)}</i></span>`;
  }

  const timeLeft = (job: Pick<Job, 'end'>) => clock(job.end - shell.v.time);

  function jobLine(job: Job, name: string): string {
    // The share of the job that is done: from 0 to 100 at time 25 it is 1 − 75/100 = 0.25. The
    // lower limit of 0.01 avoids dividing by zero when start and end coincide.
    const done = 1 - (job.end - shell.v.time) / Math.max(0.01, job.end - job.start);
    return `${row(`<b>${name}</b>`, `<span class="vr-gold">${timeLeft(job)}</span>`)}<div class="time">${meter(done)}</div>`;
  }

  // Hosts of older saves send a single job instead of the list.
  const jobs = () => shell.m.jobs ?? (shell.m.job ? [shell.m.job] : []);
  // Without a number from the host the seat counts as having one builder.
  const builders = () => shell.m.builders ?? 1;

  const batchName: Display['batchName'] = ({ i, count }) => `${t(products[i][0], products[i][1])} × ${count}`;

  // Kept per snapshot. The entries hold the job rather than the time left, which `jobLine` and
  // `countdown` work out when they draw.
  const availableTasks = keep(snapshot, (): RunningTask[] => {
    const { m } = shell;
    const tasks: RunningTask[] = [];
    const add = (job: Job | null | undefined, name: string, action: string, id = '') => {
      if (job) tasks.push({ name, job, action, id });
    };
    // Only the batch at the head of the queue is listed.
    const [batch] = m.factory.queue;
    if (batch) add(batch, batchName(batch), 'fxHome');
    for (const job of jobs()) add(job, label(own(BUILDINGS, job.id)), 'building', job.id);
    for (const drill of m.drills) add(drill, label(CORPS[drill.id]), 'pgArmy');
    add(m.astrolabe.job, 'Astrolabe', 'obHome');
    add(m.prestige.job, 'Prestige', 'prRanks');
    add(m.refining, label(BUILDINGS.refinery), 'pgWorks');
    add(m.forging, 'Forge', 'pgForge');
    add(m.healing, t('Soins', 'Treatment'), 'pgClinic');
    add(m.training, t('Formation', 'Training'), 'army');
    // The name is worked out before `add` tests the job, so the id needs the optional access when
    // nothing is studied.
    add(m.study, label(own(TECH, m.study?.id)), 'science');
    // The sort is stable: jobs that end together keep the order in which they were added above.
    return tasks.sort((a, b) => a.job.end - b.job.end);
  });

  const operation = (army: number) => operations().find((order) => order.army === army);
  const worldTeam = (army: number) => shell.m.worldTeams?.find((team) => team.army === army);

  return {
    t,
    n,
    label,
    desc: (record) => esc(english ? record?.descEn : record?.descFr),
    unavailable,
    // Orders are also disabled while the phone is offline or paused; `go` below passes false
    // instead, so links to other screens keep working.
    control: (action, text, disabled = false, id = '', cls = 'vr-go vr-wide') =>
      button(action, text, cls, disabled || unavailable(), id),
    go: (action, text, id) => button(action, `<span class="vr-flex">${text}</span> ›`, 'vr-wide vr-open', false, id),
    art,
    cost: costLine,
    can,
    afford,
    busy: () => operations().length > 0,
    armyName(army, owner = shell.m.id) {
      // Plans are known for this seat only, so another owner's army gets the plain numbered name.
      // Army 0 is shown as 1.
      const plan = owner === shell.m.id ? shell.m.formationPlans?.[army]?.name : '';
      return plan ? `${army + 1} · ${esc(plan)}` : `${t('Armée', 'Army')} ${army + 1}`;
    },

    player: (id) => (id ? players().get(id) : undefined),
    alliance: (id) => (id ? alliances().get(id) : undefined),
    coords: (sector) => sectorName(sector, shell.v.w),
    holdings: (owner) => holdings().get(owner) ?? 0,
    resource,
    numeric,
    req,
    tool: (action, name) => button(action, line(action), 'vr-tool', false, '', `aria-label="${name}" title="${name}"`),
    portrait,
    stars,
    rarity,
    tickets: (amount) => `<span class="vr-num">${icon('ticket')}${n(amount)}</span>`,
    level,
    countdown: timeLeft,
    jobs,
    builders,
    jobFor: (building) => jobs().find((job) => job.id === building),
    // Counts building jobs against builders; with neither a list nor a single job the count is 0.
    fullCrew: () => jobs().length >= builders(),
    availableTasks,
    jobLine,
    batchName,
    operations,
    operation,
    deployed: (hero) => shell.m.deployedHeroes.includes(hero),
    teams: () => shell.m.armies.filter((army) => !army.blocked && army.squad.length > 0),
    worldTeam,
    // Covers marches, lane battles and world teams, where `operation` alone knows only the first
    // two.
    occupied: (army) => !!operation(army) || !!worldTeam(army),
    laneName(battle) {
      // The order decides the name: an expedition first, then the titan, and only then the sector
      // with its terrain.
      if (battle.expedition) return label(battle.expedition);
      if (battle.titan) return label(shell.v.titan);
      const tile = shell.v.tiles[battle.tile];
      return `${sectorName(battle.tile, shell.v.w)} · ${label(own(TILES, tile?.kind))}`;
    },
  };
}
