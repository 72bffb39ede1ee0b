import './panel.css';
import type { PanelContext } from '../../phone/kit/context.ts';
import { picture, prize } from '../../phone/kit/pieces.ts';
import { journalRules } from './goals.ts';
import type { JournalView } from './records.ts';
import { GOALS, type GoalKind, type JournalRuleSet, type Prize, type Target } from './tables.ts';

const DAY = 86_400;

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

export type JournalDialog = keyof typeof HEADINGS;

/** Headings of the journal of a city that is played from the main front. */
const CITY_HEADINGS: Partial<Record<JournalDialog, readonly [fr: string, en: string]>> = {
  msBook: ['Missions de cité', 'City missions'],
  msSeason: ['Renommée de cité', 'City renown'],
};

export const journalPicture = (cell: number): string => picture('journal', 3, 2, cell);

export type GoalPieces = ReturnType<typeof goalPieces>;

/** What the journal's screens are made of: goals, prizes, claims and the ways between the screens. */
export function goalPieces(ui: PanelContext) {
  const { t } = ui;

  const book = (): JournalView | null => ui.m.operationsBook;
  const rules = (): JournalRuleSet => journalRules(book() ?? {});

  const heading = (id: JournalDialog): string =>
    t(...((book()?.shared ? CITY_HEADINGS[id] : undefined) ?? HEADINGS[id]));

  /** Leads to another of these dialogs, or to one of another feature. */
  const lead = (id: string, name: string, tag: string | number = ''): string =>
    ui.button(id, `<span class="vr-flex">${name}</span><b>${tag}</b> ›`, 'vr-wide vr-open');
  const nav = (id: JournalDialog, tag?: string | number): string => lead(id, heading(id), tag);

  const goalName = (kind: GoalKind): string => ui.label(GOALS[kind]);

  function loot(reward: Partial<Prize>, ...more: string[]): string {
    const { tickets = 0 } = reward;
    const plural = tickets > 1 ? 's' : '';
    const text = `<span class="vr-num">★ ${ui.n(tickets)} ${t('billet', 'ticket')}${plural}</span>`;
    return prize(ui, reward, tickets ? text : '', ...more);
  }

  const claim = (id: string, text = t('Récupérer', 'Claim'), classes = 'vr-blue'): string =>
    ui.control('msClaim', text, false, id, classes);

  const claimed = (): string => `<b class="vr-good">✓ ${t('Reçu', 'Claimed')}</b>`;

  const goButton = (kind: GoalKind): string => ui.button('msGo', `${t('Aller', 'Go')} ›`, '', false, GOALS[kind].go);

  const goalBar = ([kind, target]: Target, count = 0): string => `
    <div class="ms-goal">
      ${ui.row(goalName(kind), `<b>${ui.n(Math.min(count, target))} / ${ui.n(target)}</b>`)}
      ${ui.meter(count / target)}
    </div>
  `;

  /** A goal with its prize, and what can be done about it. */
  function task(goal: Target, count: number | undefined, reward: Prize, id: string, paid = false): string {
    const next = () => ((count ?? 0) >= goal[1] ? claim(id) : goButton(goal[0]));
    return ui.panel(goalBar(goal, count) + ui.row(loot(reward), paid ? claimed() : next()));
  }

  /** A countdown that may last days. */
  function longClock(seconds: number): string {
    const days = Math.floor(seconds / DAY);
    return days ? `${days}${t(' j ', ' d ')}${ui.clock(seconds % DAY)}` : ui.clock(seconds);
  }

  return { book, rules, heading, lead, nav, goalName, loot, claim, claimed, goButton, goalBar, task, longClock };
}
