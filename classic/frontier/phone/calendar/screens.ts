/*
 * Draws the `caHome` dialog as markup and handles its taps. `page` first loads the stored choices,
 * then shows the tabs and either the timeline of deadlines or the day and week missions. The
 * choices in `phone.chosen.calendar` are the shared state: taps change them and the drawing
 * functions read them. Mode and scope are also kept in `localStorage`, while the opened preview
 * and the expanded suggestions last only for the session. Rows arrive unsorted from `rows.ts`, and
 * filtering, sorting and marking urgent ones happen here.
 */
import './panel.css';
import { DAILY, type GoalKind, GOALS, type Target, WEEKLY } from '../../missions/journal/tables.ts';
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button, go, meter, panel, tiny } from '../kit/markup.ts';
import { scrollTop } from '../kit/navigation.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { picture } from '../kit/pieces.ts';
import { label, moment, type Named, t } from '../kit/text.ts';
import {
  type CalendarRow,
  duration,
  fraction,
  type Group,
  liveRows,
  nextRows,
  type OverlapRow,
  overlaps,
  points,
  type ScoringTask,
  type Source,
} from './rows.ts';

/**
 * The keys are at once the ids of the tabs, the values of `mode` and the list that stored values
 * are checked against.
 */
const MODES: Record<string, Named> = {
  now: { fr: 'En cours', en: 'Live' },
  next: { fr: 'À venir', en: 'Up next' },
  daily: { fr: 'Jour et semaine', en: 'Day & week' },
};

/**
 * `both` belongs to each scope. A new scope also needs a filter in `suggestions`, which is looked
 * up by the same key.
 */
const SCOPES: Record<string, Named & { groups: Group[] }> = {
  all: { fr: 'Tout', en: 'All', groups: ['me', 'guild', 'both'] },
  me: { fr: 'Perso', en: 'Personal', groups: ['me', 'both'] },
  guild: { fr: 'Alliance', en: 'Alliance', groups: ['guild', 'both'] },
};

const SOURCES: Record<Source, Named> = {
  event: { fr: 'Défi', en: 'Event' },
  duel: { fr: 'Duel', en: 'Duel' },
  contract: { fr: 'Contrat', en: 'Contract' },
  day: { fr: 'Jour', en: 'Day' },
  week: { fr: 'Semaine', en: 'Week' },
};

/** What to do for a goal; other goals show their name. */
const VERBS: Partial<Record<GoalKind, Named>> = {
  works: { fr: 'Terminer un chantier', en: 'Complete construction' },
  studied: { fr: 'Terminer une recherche', en: 'Finish research' },
  trained: { fr: 'Former des soldats', en: 'Train troops' },
  promoted: { fr: 'Promouvoir des soldats', en: 'Promote troops' },
  capture: { fr: 'Conquérir un secteur', en: 'Capture a sector' },
  gathered: { fr: 'Rapporter des ressources', en: 'Bring resources home' },
  upgrades: { fr: 'Améliorer un héros', en: 'Upgrade a hero' },
  expedition: { fr: 'Terminer une expédition inédite', en: 'Clear a new expedition' },
  recruits: { fr: 'Recruter avec un billet', en: 'Spend a recruitment ticket' },
  contracts: { fr: 'Remplir un contrat', en: 'Complete a contract' },
  helped: { fr: 'Aider un allié', en: 'Help an ally' },
  healed: { fr: 'Soigner des blessés', en: 'Heal wounded troops' },
  signals: { fr: 'Résoudre un signal radar', en: 'Resolve a radar signal' },
  defended: { fr: 'Repousser une vague', en: 'Repel a wave' },
  titan: { fr: 'Blesser un colosse', en: 'Damage a world boss' },
  slay: { fr: 'Vaincre un colosse', en: 'Defeat a world boss' },
  siegeWin: { fr: 'Gagner un siège', en: 'Win a siege' },
  teamWin: { fr: 'Gagner en groupe', en: 'Win a rally' },
};

/** Banner pictures of rows that name none, by their icons. */
const PICTURES: Record<string, number> = {
  troops: 0,
  breach: 0,
  gift: 1,
  pass: 2,
  castle: 4,
  titan: 4,
  alliance: 5,
  council: 5,
  duel: 5,
};
/**
 * Used for icons without an entry above, such as `freight` or `convoy`.
 */
const PLAIN_PICTURE = 3;

/** Play seconds from which a deadline is urgent. */
const URGENT = 90;
/** Open tasks shown for a day or a week. */
const FEW_TASKS = 3;

const localTime = (time: number): string =>
  moment(time, {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

/**
 * Runs at each drawing but reads the storage only when the campaign or the seat has changed.
 */
function load(phone: Phone): void {
  const key = `ostravel.varrow.agenda.${phone.v.campaign}.${phone.m.id}`;
  if (key === phone.chosen.calendar.loaded) return;
  const choice = phone.chosen.calendar;
  // The defaults are set before the attempt to read, so choices of another seat never carry over.
  // The key is recorded here too, so a failed read is not repeated at each drawing and `save`
  // knows where to write.
  Object.assign(choice, { loaded: key, mode: 'now', scope: 'all', expanded: false, preview: '' });
  try {
    const stored = JSON.parse(localStorage.getItem(key) ?? '{}') as { mode?: string; scope?: string };
    // Only known keys are taken over, because later lookups such as `SCOPES[scope]!` rely on them.
    // Stored text that parses to null throws at `stored.mode` and ends in the catch.
    if (own(MODES, stored.mode)) choice.mode = stored.mode!;
    if (own(SCOPES, stored.scope)) choice.scope = stored.scope!;
  } catch {
    // The defaults hold.
  }
}

/**
 * Writes under the key that `load` recorded, so the dialog must have been drawn before.
 */
function save(phone: Phone): void {
  const { loaded, mode, scope } = phone.chosen.calendar;
  try {
    localStorage.setItem(loaded, JSON.stringify({ mode, scope }));
  } catch {
    // The choice then lasts as long as the page.
  }
}

const choice = (action: string, table: Record<string, Named>, chosen: string) =>
  `<div class="vr-tabs">${Object.entries(table)
    .map(([id, name]) => button(action, label(name), { id, look: id === chosen ? 'on' : '', pressed: id === chosen }))
    .join('')}</div>`;

const verb = (kind: GoalKind) => label(own(VERBS, kind) ?? GOALS[kind]);
/** "6 pts", or "6 pts / 100" for every hundred units. */
const worth = (value: number, step = 1) => `+${points(value)}${step > 1 ? ` / ${step}` : ''}`;
/**
 * The button carries the goal's own destination from `GOALS` as the id for `msGo`.
 */
const leadTo = (kind: GoalKind, info = '') => go('msGo', verb(kind) + (info && ` · ${info}`), GOALS[kind].go);

// The timeline.

function rowButton(phone: Phone, row: CalendarRow, label: string, look: string): string {
  const { preview } = phone.chosen.calendar;
  // A row without an id leads to its own action. A row with one is a coming round, and its button
  // opens or closes the preview.
  if (!row.id) return button(row.go, label, { id: row.arg ?? '', look });
  return button('caPreview', label, { id: row.id, look, expanded: row.id === preview });
}

function tasksOf(phone: Phone, { id, tasks }: CalendarRow): string {
  const { preview } = phone.chosen.calendar;
  // Only the round chosen for preview lists its tasks. They follow the row's button as siblings,
  // since HTML allows no button inside another.
  if (!id || id !== preview || !tasks) return '';
  const note = t(
    'Ces actions compteront à partir du début de cette manche.',
    'These actions count once this round starts.',
  );
  const buttons = tasks.map(([kind, value, step]: ScoringTask) => leadTo(kind, worth(value, step)));
  return `<div class="ca-preview">${tiny(note)}${buttons.join('')}</div>`;
}

function featured(phone: Phone, row: CalendarRow): string {
  const { mode } = phone.chosen.calendar;
  const caption = mode === 'next' ? t('À suivre', 'Up next') : t('Prochaine échéance', 'Next deadline');
  // `??` rather than `||`, because picture 0 is a valid one, as for `troops`.
  const cell = row.pic ?? own(PICTURES, row.icon) ?? PLAIN_PICTURE;
  const label = `${picture('journal', cell)}<span class="vr-flex">
      <small>${caption} · ${t('temps de jeu', 'game time')}</small>
      <b>${row.name}</b>
      <span>${row.tag} · <time>${duration(row.left)}</time> ›</span>
      ${row.detail ? `<span>${row.detail}</span>` : ''}
    </span>`;
  return rowButton(phone, row, label, 'ca-banner') + tasksOf(phone, row);
}

function entry(phone: Phone, row: CalendarRow): string {
  const { mode } = phone.chosen.calendar;
  // Exactly 90 s is already urgent and 91 s is not. Rounds to come are never marked.
  const urgent = mode === 'now' && row.left <= URGENT;
  const when = (mode === 'next' ? t('Dans ', 'In ') : '') + duration(row.left);
  const label = `${icon(row.icon)}<span class="vr-flex">
      <small>${row.tag}</small><b>${row.name}</b>${row.detail ? `<small>${row.detail}</small>` : ''}
      ${row.ratio === undefined ? '' : meter(row.ratio)}
    </span><time>${when} ›</time>`;
  return rowButton(phone, row, label, `ca-row${urgent ? ' ca-hot' : ''}`) + tasksOf(phone, row);
}

// Actions that serve several objectives.

function chip([source, value]: OverlapRow['sources'][number]): string {
  // A festival's value is a bare number and gets the step 1, which `worth` leaves unprinted. So
  // [32, 1] of a duel reads "+32 pts", [6, 100] would read "+6 pts / 100", and [0, 14] of the week
  // reads "0 / 14".
  const [a, b] = Array.isArray(value) ? value : [value, 1];
  const text = source === 'event' || source === 'duel' ? worth(a, b) : fraction(a, b);
  return `<span>${label(SOURCES[source])} · ${text}</span>`;
}

function suggestions(phone: Phone): string {
  const { scope, expanded } = phone.chosen.calendar;
  const personal = ({ sources }: OverlapRow) => sources.filter(([source]) => source !== 'duel');
  const filters: Record<string, (row: OverlapRow) => boolean> = {
    all: () => true,
    guild: ({ sources }) => sources.some(([source]) => source === 'duel'),
    // Under the personal scope the duel does not count, so a goal shared only by the duel and the
    // day is left with one source and drops out.
    me: (row) => personal(row).length > 1,
  };
  const found = overlaps(phone.m).filter(filters[scope]!);
  if (!found.length) return '';
  const goal = (row: OverlapRow) => {
    const chips = (scope === 'me' ? personal(row) : row.sources).map(chip);
    return `${leadTo(row.k)}<div class="ca-chips">${chips.join('')}</div>`;
  };
  const more = expanded ? t('Réduire', 'Show less') : `${t('Autres actions', 'More actions')} · ${found.length - 1}`;
  return panel(`
    <h3>${t('Plusieurs objectifs en une action', 'One action, several goals')}</h3>
    ${(expanded ? found : found.slice(0, 1)).map(goal).join('')}
    ${found.length > 1 ? button('caMore', more, { look: 'vr-wide', expanded }) : ''}
  `);
}

function timeline(phone: Phone): string {
  const { scope, mode } = phone.chosen.calendar;
  const { groups } = SCOPES[scope]!;
  // Removes other scopes, passed moments and values that are not finite numbers, then sorts by
  // time left. The earliest row becomes the banner and the rest plain entries. With no rows at all
  // the banner is simply left out.
  const [first, ...rest] = (mode === 'next' ? nextRows(phone) : liveRows(phone))
    .filter(({ group, left }) => groups.includes(group) && Number.isFinite(left) && left >= 0)
    .sort((a, b) => a.left - b.left);
  const hint = t('Touche une manche pour voir les actions à préparer.', 'Tap a round to preview its scoring actions.');
  return `
    ${first ? featured(phone, first) : ''}
    ${mode === 'next' ? tiny(hint) : suggestions(phone)}
    <div class="vr-links">${rest.map((row) => entry(phone, row)).join('')}</div>
    ${tiny(
      t(
        'Les compteurs de jeu suivent la campagne. Les missions du jour et de la semaine ont leur propre horaire.',
        'Game timers follow the campaign. Daily and weekly missions have a separate schedule.',
      ),
    )}
  `;
}

// Day and week.

function period(phone: Phone, source: 'day' | 'week', goals: readonly Target[], left: number, dialog: string): string {
  // Without an operations book nothing has been counted, so all goals show as open.
  const counts = phone.m.operationsBook?.[source].counts ?? {};
  const count = (kind: GoalKind) => counts[kind] ?? 0;
  const open = goals.filter(([kind, target]) => count(kind) < target);
  const done = goals.length - open.length;
  const minute = 60_000;
  // Adds the seconds left to the seat's calendar time and rounds to a full minute in milliseconds.
  // 1,000,019.6 s and 1,000,020.4 s both give 1,000,020,000 ms, so small differences between
  // snapshots do not make the shown time jump.
  const reset = Math.round(((phone.m.calendar + left) * 1000) / minute) * minute;
  const finished = `${t('Missions terminées', 'Completed missions')} · ${fraction(done, goals.length)} ›`;
  return panel(`
    <h3>${label(SOURCES[source])} · ${duration(left)}</h3>
    ${tiny(`${t('Renouvellement', 'Resets')} · ${localTime(reset)}`)}
    <div class="good">${meter(done / goals.length)}</div>
    ${button(dialog, finished, { look: 'vr-wide' })}
    ${open
      .slice(0, FEW_TASKS)
      .map(([kind, target]) => leadTo(kind, fraction(count(kind), target)))
      .join('')}
  `);
}

function daily(phone: Phone): string {
  const { dayLeft = 0, weekLeft = 0 } = phone.m.operationsBook ?? {};
  return `
    ${tiny(
      t(
        'Ces échéances suivent l’heure réelle, même hors ligne. Les dates indiquées sont celles de ton téléphone.',
        'These deadlines follow real time, even offline. Dates use your phone’s time zone.',
      ),
    )}
    ${period(phone, 'day', DAILY, dayLeft, 'msDaily')}
    ${period(phone, 'week', WEEKLY, weekLeft, 'msWeek')}
    ${go('dailies', t('Cadeau et défis du jour', 'Daily gift and challenges'))}
  `;
}

function page(phone: Phone): string {
  // Must come before the choices are read, or the first drawing would show the defaults instead of
  // the stored tabs.
  load(phone);
  const { mode, scope } = phone.chosen.calendar;
  // Scopes apply to the timeline only, so the day and week page has no second row of tabs.
  const body = mode === 'daily' ? daily(phone) : choice('caScope', SCOPES, scope) + timeline(phone);
  return choice('caMode', MODES, mode) + body;
}

export const dialogs: Screens['dialogs'] = {
  caHome: page,
};

/** Shows another part of the calendar from its beginning. */
function turn(phone: Phone): void {
  // A preview belongs to the list it was opened in, so it closes together with the expanded
  // suggestions.
  Object.assign(phone.chosen.calendar, { expanded: false, preview: '' });
  scrollTop(phone);
  // The tap has to set its new mode or scope before calling `turn`, because this stores the values
  // as they stand now.
  save(phone);
}

export const taps: Screens['taps'] = {
  caMore(phone) {
    phone.chosen.calendar.expanded = !phone.chosen.calendar.expanded;
  },
  caPreview(phone, id) {
    // A second tap on the same round closes it, and a tap on another one replaces it, so at most
    // one is open.
    phone.chosen.calendar.preview = phone.chosen.calendar.preview === id ? '' : id;
  },
  caMode(phone, id) {
    // An unknown id leaves the mode as it was, though the page still returns to its beginning.
    if (own(MODES, id)) phone.chosen.calendar.mode = id;
    turn(phone);
  },
  caScope(phone, id) {
    if (own(SCOPES, id)) phone.chosen.calendar.scope = id;
    turn(phone);
  },
};
