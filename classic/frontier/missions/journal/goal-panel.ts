/*
 * Builds the HTML strings that the journal's dialogs share, from headings and goal rows to prizes,
 * buttons and countdowns. The journal is read from the phone through `book` on each call, and its
 * `shared` flag picks both the rule set and the headings. `task` joins the smaller pieces into one
 * panel, while `journalPage` wraps a whole page so that it is built only once there is a journal.
 */
import './panel.css';
import { PLACE_ICONS } from '../../phone/guide/tables.ts';
import { icon } from '../../phone/kit/icons.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, meter, panel, row } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { prize } from '../../phone/kit/stocks.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import { journalRules } from './goals.ts';
import type { JournalView } from './records.ts';
import { type GoalKind, GOALS, type JournalRuleSet, type Prize, type Target } from './tables.ts';

const DAY = 86_400;

/** The journal's dialogs. */
const HEADINGS = {
  msBook: ['Journal de campagne', 'Campaign journal'],
  msChapters: ['Parcours de campagne', 'Campaign path'],
  msSeason: ['Parcours de saison', 'Season track'],
  msRenown: ['Gagner de la renommée', 'Earn renown'],
  msDaily: ['Missions du jour', 'Daily missions'],
  msWeek: ['Missions de la semaine', 'Weekly missions'],
  msHonors: ['Décorations', 'Honors'],
  msContracts: ['Bureau des contrats', 'Contract desk'],
  msEvent: ['Événements', 'Events'],
  msTitan: ['Chasse au titan', 'Titan hunt'],
  msRadar: ['Signaux radar', 'Radar signals'],
} as const;

/**
 * Derived from the table, so a dialog added to `HEADINGS` is accepted by `heading` and `nav`
 * without a second list to update.
 */
type JournalDialog = keyof typeof HEADINGS;

/** Headings of the journal of a city that is played from the main front. */
const CITY_HEADINGS: Partial<Record<JournalDialog, readonly [fr: string, en: string]>> = {
  msBook: ['Missions de cité', 'City missions'],
  msSeason: ['Renommée de cité', 'City renown'],
};

export const journalPicture = (cell: number): string => picture('journal', cell);

export const book = (phone: Phone): JournalView | null => phone.m.operationsBook;
/**
 * Without a journal the empty object has no `shared`, so the standard rules apply and callers need
 * no null check.
 */
export const rules = (phone: Phone): JournalRuleSet => journalRules(book(phone) ?? {});

/**
 * A city's journal renames only some dialogs; an id missing from `CITY_HEADINGS` falls back to
 * `HEADINGS`. Each pair is spread into `t`, so French must stay first.
 */
export const heading = (phone: Phone, id: JournalDialog): string =>
  t(...((book(phone)?.shared ? CITY_HEADINGS[id] : undefined) ?? HEADINGS[id]));

/** Leads to another of these dialogs, or to one of another feature. */
export const lead = (id: string, name: string, tag: string | number = ''): string =>
  button(id, `${icon(own(PLACE_ICONS, id) ?? 'journal')}<span class="vr-flex">${name}</span><b>${tag}</b> ›`, {
    look: 'vr-wide vr-open',
  });
/**
 * An undefined `tag` lets the default of `lead` apply, which shows an empty tag.
 */
export const nav = (phone: Phone, id: JournalDialog, tag?: string | number): string =>
  lead(id, heading(phone, id), tag);

export const goalName = (kind: GoalKind): string => label(GOALS[kind]);

/** A goal's picture beside its name, or beside what else is said about it. */
export const goalSign = (kind: GoalKind, markup = goalName(kind)): string =>
  `<span class="ms-kind">${icon(GOALS[kind].sign)}<span>${markup}</span></span>`;

/**
 * Computed per call, because the headings change once the journal becomes shared.
 */
export const journalHeadings = (phone: Phone): Record<string, string> =>
  Object.fromEntries((Object.keys(HEADINGS) as JournalDialog[]).map((id) => [id, heading(phone, id)]));

export function loot(reward: Partial<Prize>, ...more: string[]): string {
  const { tickets = 0 } = reward;
  // One ending serves both languages: 1 gives "billet" or "ticket", 2 gives "billets" or
  // "tickets".
  const plural = tickets > 1 ? 's' : '';
  const text = `<span class="vr-num">★ ${n(tickets)} ${t('billet', 'ticket')}${plural}</span>`;
  // A reward without tickets passes an empty text instead of showing "★ 0".
  return prize(reward, tickets ? text : '', ...more);
}

export const claim = (phone: Phone, id: string, about: string): string =>
  control(phone, 'msClaim', t('Récupérer', 'Claim'), { id, look: 'vr-blue', about });

export const claimed = (): string => `<b class="vr-good">✓ ${t('Reçu', 'Claimed')}</b>`;

/** Where the map serves a goal, and what it shows for it. */
const ON_MAP: Partial<Record<GoalKind, string>> = {
  capture: 'capture',
  gathered: 'gather',
  exploredWorld: 'gather',
  harvestedWorld: 'gather',
  wonWorld: 'capture',
};

export const goButton = (kind: GoalKind): string => {
  const objective = ON_MAP[kind];
  // Spreading an undefined `objective` adds nothing, so goals absent from `ON_MAP` get no
  // `data-objective`.
  return button('msGo', `${t('Aller', 'Go')} ›`, {
    id: GOALS[kind].go,
    spoken: `${t('Aller', 'Go')} · ${goalName(kind)}`,
    ...(objective && { attributes: `data-objective="${objective}"` }),
  });
};

/**
 * The text caps the count, so 12 of 8 reads "8 / 8". The target must not be 0, as the meter's
 * share divides by it.
 */
export const goalBar = ([kind, target]: Target, count = 0): string => `
  <div class="ms-goal">
    ${row(goalSign(kind), `<b>${n(Math.min(count, target))} / ${n(target)}</b>`)}
    ${meter(count / target)}
  </div>
`;

/** A goal with its prize, and what can be done about it. */
export function task(
  phone: Phone,
  goal: Target,
  count: number | undefined,
  reward: Prize,
  id: string,
  paid = false,
): string {
  // A missing count is taken as 0 and leads to the go button. Being a function, it builds no
  // button for a goal already paid.
  const next = () => ((count ?? 0) >= goal[1] ? claim(phone, id, goalName(goal[0])) : goButton(goal[0]));
  return panel(goalBar(goal, count) + row(loot(reward), paid ? claimed() : next()));
}

/** A countdown that may last days. */
export function longClock(seconds: number): string {
  // 200000 seconds give 2 days and leave 27200 for the clock; below 86400 the day part is dropped.
  const days = Math.floor(seconds / DAY);
  return days ? `${days}${t(' j ', ' d ')}${clock(seconds % DAY)}` : clock(seconds);
}

/** A page of the journal, which comes with the first snapshot after joining. */
export const journalPage =
  (page: (phone: Phone, journal: JournalView) => string) =>
  (phone: Phone): string => {
    // Read at each rendering, not when the page is defined, so the waiting text gives way once a
    // journal is there.
    const journal = book(phone);
    return journal ? page(phone, journal) : panel(`<p>${t('En attente du monde', 'Waiting for world')}</p>`);
  };
