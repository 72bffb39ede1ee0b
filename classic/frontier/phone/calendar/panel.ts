import './panel.css';
import { DAILY, GOALS, type GoalKind, type Target, WEEKLY } from '../../missions/journal/tables.ts';
import type { Named, PanelExtension, SectorContext } from '../kit/context.ts';
import { own } from '../kit/display.ts';
import { picture } from '../kit/pieces.ts';
import {
  type CalendarRow,
  formats,
  type Group,
  liveRows,
  nextRows,
  type OverlapRow,
  overlaps,
  type ScoringTask,
  type Source,
} from './rules.ts';

const MODES: Record<string, Named> = {
  now: { fr: 'En cours', en: 'Live' },
  next: { fr: 'À venir', en: 'Up next' },
  daily: { fr: 'Jour et semaine', en: 'Day & week' },
};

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

/** Banner pictures of rows that name none. */
const PICTURES: Record<string, number> = { alliance: 5, tarrowen: 4, troops: 0, gift: 1, rank: 2 };
const PLAIN_PICTURE = 3;

/** Play seconds from which a deadline is urgent. */
const URGENT = 90;
/** Open tasks shown for a day or a week. */
const FEW_TASKS = 3;

/** Every deadline of the seat's world on one page. */
export function calendarPhone(ui: SectorContext): PanelExtension {
  const { t } = ui;
  const { duration, points, fraction } = formats(ui);
  const localTime = new Intl.DateTimeFormat(ui.lang === 'en' ? 'en-CA' : 'fr-CA', {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

  let mode = 'now';
  let scope = 'all';
  /** All suggestions are shown. */
  let expanded = false;
  /** The round whose actions are previewed. */
  let preview = '';
  /** The storage key of the loaded choices. */
  let loaded = '';

  function load(): void {
    const key = `ostravel.varrow.agenda.${ui.v.campaign}.${ui.m.id}`;
    if (key === loaded) return;
    loaded = key;
    mode = 'now';
    scope = 'all';
    expanded = false;
    preview = '';
    try {
      const stored = JSON.parse(localStorage.getItem(key) ?? '{}') as { mode?: string; scope?: string };
      if (own(MODES, stored.mode)) mode = stored.mode!;
      if (own(SCOPES, stored.scope)) scope = stored.scope!;
    } catch {
      // The defaults hold.
    }
  }

  function save(): void {
    try {
      localStorage.setItem(loaded, JSON.stringify({ mode, scope }));
    } catch {
      // The choice then lasts as long as the page.
    }
  }

  const choice = (action: string, table: Record<string, Named>, chosen: string) =>
    `<div class="vr-tabs">${Object.entries(table)
      .map(([id, name]) =>
        ui.button(action, ui.label(name), id === chosen ? 'on' : '', false, id, `aria-pressed="${id === chosen}"`),
      )
      .join('')}</div>`;

  const verb = (kind: GoalKind) => ui.label(own(VERBS, kind) ?? GOALS[kind]);
  /** "6 pts", or "6 pts / 100" for every hundred units. */
  const worth = (value: number, step = 1) => `+${points(value)}${step > 1 ? ` / ${step}` : ''}`;
  const leadTo = (kind: GoalKind, info = '') => ui.go('msGo', verb(kind) + (info && ` · ${info}`), GOALS[kind].go);

  // The timeline.

  function rowButton(row: CalendarRow, label: string, look: string): string {
    if (!row.id) return ui.button(row.go, label, look, false, row.arg ?? '');
    return ui.button('caPreview', label, look, false, row.id, `aria-expanded="${row.id === preview}"`);
  }

  function tasksOf({ id, tasks }: CalendarRow): string {
    if (!id || id !== preview || !tasks) return '';
    const note = t(
      'Ces actions compteront à partir du début de cette manche.',
      'These actions count once this round starts.',
    );
    const buttons = tasks.map(([kind, value, step]: ScoringTask) => leadTo(kind, worth(value, step)));
    return `<div class="ca-preview">${ui.tiny(note)}${buttons.join('')}</div>`;
  }

  function featured(row: CalendarRow): string {
    const caption = mode === 'next' ? t('À suivre', 'Up next') : t('Prochaine échéance', 'Next deadline');
    const cell = row.pic ?? own(PICTURES, row.icon) ?? PLAIN_PICTURE;
    const label = `${picture('journal', 3, 2, cell)}<span class="vr-flex">
        <small>${caption} · ${t('temps de jeu', 'game time')}</small>
        <b>${row.name}</b>
        <span>${row.tag} · <time>${duration(row.left)}</time> ›</span>
        ${row.detail ? `<span>${row.detail}</span>` : ''}
      </span>`;
    return rowButton(row, label, 'ca-banner') + tasksOf(row);
  }

  function entry(row: CalendarRow): string {
    const urgent = mode === 'now' && row.left <= URGENT;
    const when = (mode === 'next' ? t('Dans ', 'In ') : '') + duration(row.left);
    const label = `${ui.icon(row.icon)}<span class="vr-flex">
        <small>${row.tag}</small><b>${row.name}</b>${row.detail ? `<small>${row.detail}</small>` : ''}
        ${row.ratio === undefined ? '' : ui.meter(row.ratio)}
      </span><time>${when} ›</time>`;
    return rowButton(row, label, `ca-row${urgent ? ' ca-hot' : ''}`) + tasksOf(row);
  }

  // Actions that serve several objectives.

  function chip([source, value]: OverlapRow['sources'][number]): string {
    const [a, b] = Array.isArray(value) ? value : [value, 1];
    const text = source === 'event' || source === 'duel' ? worth(a, b) : fraction(a, b);
    return `<span>${ui.label(SOURCES[source])} · ${text}</span>`;
  }

  function suggestions(): string {
    const personal = ({ sources }: OverlapRow) => sources.filter(([source]) => source !== 'duel');
    const filters: Record<string, (row: OverlapRow) => boolean> = {
      all: () => true,
      guild: ({ sources }) => sources.some(([source]) => source === 'duel'),
      me: (row) => personal(row).length > 1,
    };
    const found = overlaps(ui.m).filter(filters[scope]);
    if (!found.length) return '';
    const goal = (row: OverlapRow) => {
      const chips = (scope === 'me' ? personal(row) : row.sources).map(chip);
      return `${leadTo(row.k)}<div class="ca-chips">${chips.join('')}</div>`;
    };
    const more = expanded ? t('Réduire', 'Show less') : `${t('Autres actions', 'More actions')} · ${found.length - 1}`;
    return ui.panel(`
      <h3>${t('Plusieurs objectifs en une action', 'One action, several goals')}</h3>
      ${(expanded ? found : found.slice(0, 1)).map(goal).join('')}
      ${found.length > 1 ? ui.button('caMore', more, 'vr-wide', false, '', `aria-expanded="${expanded}"`) : ''}
    `);
  }

  function timeline(): string {
    const { groups } = SCOPES[scope];
    const [first, ...rest] = (mode === 'next' ? nextRows(ui) : liveRows(ui))
      .filter(({ group, left }) => groups.includes(group) && Number.isFinite(left) && left >= 0)
      .sort((a, b) => a.left - b.left);
    const hint = t(
      'Touche une manche pour voir les actions à préparer.',
      'Tap a round to preview its scoring actions.',
    );
    return `
      ${first ? featured(first) : ''}
      ${mode === 'next' ? ui.tiny(hint) : suggestions()}
      <div class="ca-list">${rest.map(entry).join('')}</div>
      ${ui.tiny(
        t(
          'Les compteurs de jeu suivent la campagne. Les missions du jour et de la semaine ont leur propre horaire.',
          'Game timers follow the campaign. Daily and weekly missions have a separate schedule.',
        ),
      )}
    `;
  }

  // Day and week.

  function period(source: 'day' | 'week', goals: readonly Target[], left: number, dialog: string): string {
    const counts = ui.m.operationsBook?.[source].counts ?? {};
    const count = (kind: GoalKind) => counts[kind] ?? 0;
    const open = goals.filter(([kind, target]) => count(kind) < target);
    const done = goals.length - open.length;
    const minute = 60_000;
    const reset = Math.round(((ui.m.calendar + left) * 1000) / minute) * minute;
    const finished = `${t('Missions terminées', 'Completed missions')} · ${fraction(done, goals.length)} ›`;
    return ui.panel(`
      <h3>${ui.label(SOURCES[source])} · ${duration(left)}</h3>
      ${ui.tiny(`${t('Renouvellement', 'Resets')} · ${localTime.format(reset)}`)}
      <div class="good">${ui.meter(done / goals.length)}</div>
      ${ui.button(dialog, finished, 'vr-wide')}
      ${open
        .slice(0, FEW_TASKS)
        .map(([kind, target]) => leadTo(kind, fraction(count(kind), target)))
        .join('')}
    `);
  }

  function daily(): string {
    const { dayLeft = 0, weekLeft = 0 } = ui.m.operationsBook ?? {};
    return `
      ${ui.tiny(
        t(
          'Ces échéances suivent l’heure réelle, même hors ligne. Les dates indiquées sont celles de ton téléphone.',
          'These deadlines follow real time, even offline. Dates use your phone’s time zone.',
        ),
      )}
      ${period('day', DAILY, dayLeft, 'msDaily')}
      ${period('week', WEEKLY, weekLeft, 'msWeek')}
      ${ui.go('dailies', t('Cadeau et défis du jour', 'Daily gift and challenges'))}
    `;
  }

  function page(): string {
    load();
    const body = mode === 'daily' ? daily() : choice('caScope', SCOPES, scope) + timeline();
    return choice('caMode', MODES, mode) + body;
  }

  return {
    headings: () => ({ caHome: t('Calendrier', 'Calendar') }),
    panels: () => ({ caHome: page }),
    click(action, id) {
      if (action === 'caMore') expanded = !expanded;
      else if (action === 'caPreview') preview = preview === id ? '' : id;
      else if (action === 'caMode' || action === 'caScope') {
        if (action === 'caMode') mode = own(MODES, id) ? id : mode;
        else scope = own(SCOPES, id) ? id : scope;
        expanded = false;
        preview = '';
        ui.scrollTop();
        save();
      } else return false;
      return true;
    },
    reset() {
      loaded = '';
    },
  };
}
