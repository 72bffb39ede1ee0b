import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { banner, rows } from '../../phone/kit/pieces.ts';
import { radarPhone } from '../radar/panel.ts';
import { type JournalDialog, goalPieces, journalPicture } from './goal-panel.ts';
import { dailyRows, weeklyRows } from './goals.ts';
import type { JournalView } from './records.ts';
import { seasonPanel } from './season-panel.ts';
import {
  type Chapter,
  chapterPrize,
  chestSteps,
  type GoalKind,
  honorPrize,
  type Target,
  tierAt,
  TOP_TIER,
} from './tables.ts';
import { titanPanel } from './titan-panel.ts';

export interface MissionsPanel extends PanelExtension {
  /** The current chapter’s goal; progress from 0 to 1. */
  objective(): { title: string; subtitle: string; progress: number };
}

/** Banners by what they show. */
const TROOPS = 0;
const CONVOY = 3;
const GLORY = 5;

/** No chapter is expanded. */
const NONE = 999;

/** Goals that the main front's map counts for a city. */
const WORLD_GOALS: readonly GoalKind[] = ['exploredWorld', 'harvestedWorld', 'wonWorld', 'joinedWorld', 'helpedWorld'];

const BUILDING_SITES = ['hq', 'lab', 'radar', 'bureau'];
const TABS = ['world', 'heroes', 'alliance'];

/** The operations journal: story, season, tasks, contracts and hunts. Its "Go" buttons serve the whole phone. */
export function makeMissions(ui: PanelContext): MissionsPanel {
  const { t } = ui;
  const pieces = goalPieces(ui);
  const { book, rules, heading, nav, goalName } = pieces;
  const season = seasonPanel(ui, pieces);
  const titan = titanPanel(ui, pieces);
  const radar = radarPhone(ui, pieces);
  /** The open chapter of the list; −1 for the current one. */
  let expanded = -1;

  const met = (journal: JournalView, [kind, target]: Target): boolean => (journal.life[kind] ?? 0) >= target;
  const chapterNumber = (index: number): string =>
    `${t('Chapitre ', 'Chapter ')}${index + 1} / ${rules().CHAPTERS.length}`;
  const currentChapter = (): Chapter | undefined => {
    const journal = book();
    return journal ? rules().CHAPTERS[journal.chapter] : undefined;
  };

  function objective(): { title: string; subtitle: string; progress: number } {
    const journal = book();
    const chapter = currentChapter();
    if (!journal || !chapter) {
      return {
        title: t('Journal de campagne', 'Campaign journal'),
        subtitle: t('Opérations', 'Operations'),
        progress: journal ? 1 : 0,
      };
    }
    const open = chapter.goals.find((goal) => !met(journal, goal));
    const shares = chapter.goals.map(([kind, target]) => Math.min(1, (journal.life[kind] ?? 0) / target));
    return {
      title: open
        ? `${goalName(open[0])} · ${ui.n(journal.life[open[0]])}/${ui.n(open[1])}`
        : t('Ouvrir le coffre', 'Open chest'),
      subtitle: `${chapterNumber(journal.chapter)} · ${ui.label(chapter)}`,
      progress: shares.reduce((sum, share) => sum + share, 0) / shares.length,
    };
  }

  const festivalTag = (): string => `${ui.label(ui.v.festival)} · ${ui.clock(ui.v.festival.left)}`;
  const live = (): string => t('En cours', 'Live');

  function home(): string {
    const journal = book();
    if (!journal) return '';
    const { title, subtitle, progress } = objective();
    const { titan: beast } = ui.v;
    const hunt = () => `${ui.label(beast)} · ${beast.active ? live() : ui.clock(beast.left)}`;
    return `
      ${banner(journalPicture(currentChapter()?.pic ?? GLORY), `<div>${ui.title(subtitle, title)}</div>${ui.meter(progress)}`)}
      ${nav('msBook', journal.ready ? `+${journal.ready}` : '')}
      ${nav('msEvent', festivalTag())}
      ${!journal.shared && beast ? nav('msTitan', hunt()) : ''}
    `;
  }

  // The journal.

  /** The shortest way to an open goal of the chapter. */
  function shortcut([kind]: Target): string {
    const { buildings, buildCosts } = ui.m;
    const onMap = (text: string, goal: string) =>
      ui.button('msGo', `${text} ›`, '', false, 'world', `data-objective="${goal}"`);
    if (kind === 'sites' && !buildings.bureau && ui.afford(buildCosts.bureau)) {
      return ui.button('msGo', `${t('Bureau', 'Office')} ›`, '', false, 'bureau');
    }
    if (kind === 'capture' || kind === 'territory') return onMap(t('Conquérir', 'Capture'), 'capture');
    return kind === 'gathered' ? onMap(t('Récolter', 'Gather'), 'gather') : pieces.goButton(kind);
  }

  function chapterBlock(journal: JournalView): string {
    const chapter = currentChapter();
    if (!chapter) {
      const end = ui.title(
        t('Campagne accomplie', 'Campaign complete'),
        t('Légende de la Varrow', 'Legend of the Varrow'),
      );
      return banner(journalPicture(GLORY), `<div>${end}</div>`);
    }
    const step = (goal: Target, i: number) => {
      const done = met(journal, goal);
      const mark = `<b class="vr-level${done ? ' up' : ''}">${done ? '✓' : i + 1}</b>`;
      return `<div class="ms-step">${mark}${pieces.goalBar(goal, journal.life[goal[0]])}${done ? '' : shortcut(goal)}</div>`;
    };
    const open = chapter.goals.every((goal) => met(journal, goal));
    const chest = pieces.claim(`chapter:${journal.chapter}`, t('Ouvrir', 'Open'), 'vr-go');
    return `
      ${banner(journalPicture(chapter.pic), `<div>${ui.title(chapterNumber(journal.chapter), ui.label(chapter))}</div>`)}
      ${ui.panel(`${chapter.goals.map(step).join('')}${ui.row(pieces.loot(chapterPrize(journal.chapter)), open ? chest : '')}`)}
    `;
  }

  function worldTotals({ life }: JournalView): string {
    const line = (kind: GoalKind) => ui.row(`${goalName(kind)} · <b>${ui.n(life[kind])}</b>`, pieces.goButton(kind));
    return ui.panel(`
      <h3>${t('Sur la carte du monde · cumul permanent', 'World map · lifetime totals')}</h3>
      ${rows(...WORLD_GOALS.map(line))}
      ${ui.tiny(
        t(
          'Explorer et récolter font avancer les chapitres. Les victoires dans le monde et l’aide aux alliés donnent des décorations.',
          'Exploring and harvesting advance the chapters. World victories and help to allies earn honors.',
        ),
      )}
    `);
  }

  function campaignLinks(): string {
    const { breach, radarBoard } = ui.m;
    return `
      ${pieces.lead('caHome', t('Calendrier', 'Calendar'), t('Maintenant et à venir', 'Live and upcoming'))}
      ${pieces.lead('bdHome', t('Défense de la brèche', 'Breach defense'), breach.live ? live() : '')}
      ${nav('msRadar', radarBoard.offers.length || '')}
    `;
  }

  const finished = (list: readonly { done: boolean }[]): number => list.filter(({ done }) => done).length;

  function bookPage(journal: JournalView): string {
    const { CHAPTERS, HONORS, DAILY, WEEKLY } = rules();
    const { ready, shared, contract, honors } = journal;
    const today = finished(dailyRows(journal).slice(0, DAILY.length));
    const ranks = honors.reduce((sum, rank) => sum + rank, 0);
    const steps = HONORS.reduce((sum, [, list]) => sum + list.length, 0);
    const everything = `${t('Tout récupérer', 'Claim all')} · ${ready}`;
    return `
      ${chapterBlock(journal)}
      ${ready ? pieces.claim('all', everything, 'vr-blue vr-wide') : ''}
      ${shared ? worldTotals(journal) : campaignLinks()}
      ${nav('msSeason', `${tierAt(journal.track.points)}/${TOP_TIER}`)}
      ${nav('msChapters', `${journal.chapter}/${CHAPTERS.length}`)}
      ${nav('msEvent', festivalTag())}
      ${shared ? '' : nav('msTitan', ui.v.titan?.active ? live() : '')}
      ${nav('msContracts', contract ? ui.clock(contract.end - ui.v.time) : '')}
      ${nav('msDaily', `${today}/${DAILY.length}`)}
      ${nav('msWeek', `${finished(weeklyRows(journal))}/${WEEKLY.length}`)}
      ${nav('msHonors', `${ranks}/${steps}`)}
    `;
  }

  function chapters(journal: JournalView): string {
    const shown = expanded < 0 ? journal.chapter : expanded;
    const entry = (chapter: Chapter, i: number) => {
      const open = i === shown;
      const mark = i < journal.chapter ? '✓ ' : i === journal.chapter ? '◆ ' : '';
      const button = ui.button(
        'msExpand',
        `${mark}${i + 1} · ${ui.label(chapter)}`,
        'vr-wide vr-open',
        false,
        i,
        `aria-expanded="${open}"`,
      );
      if (!open) return button;
      const bars = chapter.goals.map((goal) => pieces.goalBar(goal, journal.life[goal[0]]));
      return button + ui.panel(bars.join('') + pieces.loot(chapterPrize(i)));
    };
    return `
      ${nav('msBook')}
      <p>${t(
        'Les objectifs sont cumulatifs. Ouvre chaque coffre pour accéder au chapitre suivant.',
        'Progress carries forward. Open each chest to unlock the next chapter.',
      )}</p>
      ${rules().CHAPTERS.map(entry).join('')}
    `;
  }

  // Tasks and honors.

  function tasks(journal: JournalView, period: 'day' | 'week'): string {
    const daily = period === 'day';
    const { counts, claimed } = journal[period];
    const list = daily ? dailyRows(journal) : weeklyRows(journal);
    const goals = list.filter((row) => row.goal);
    const done = finished(goals);
    const left = pieces.longClock(daily ? journal.dayLeft : journal.weekLeft);
    const head = ui.title(`${t('Renouvellement dans ', 'Resets in ')}${left}`, `${done} / ${goals.length} missions`);
    const chest = ({ id, done: open, reward }: (typeof list)[number], i: number) => {
      const state = () => {
        if (claimed.includes(id)) return pieces.claimed();
        return open ? pieces.claim(id) : `<b>${done}/${chestSteps[i]}</b>`;
      };
      return ui.row(`<b>${chestSteps[i]} missions</b>${pieces.loot(reward)}`, state());
    };
    const chests = () =>
      ui.panel(
        `<h3>${t('Coffres d’activité', 'Activity chests')}</h3>${rows(...list.filter((row) => !row.goal).map(chest))}`,
      );
    return `
      ${banner(journalPicture(daily ? TROOPS : GLORY), `<div>${head}</div>${ui.meter(done / goals.length)}`)}
      ${nav(daily ? 'msWeek' : 'msDaily')}
      ${daily ? chests() : ''}
      <p>${t(
        'À la fin de la période UTC, les gains déjà mérités sont versés automatiquement.',
        'Earned rewards are delivered automatically at the UTC reset.',
      )}</p>
      ${goals.map(({ id, goal, reward }) => pieces.task(goal!, counts[goal![0]], reward, id, claimed.includes(id))).join('')}
      ${nav('msBook')}
    `;
  }

  function honors(journal: JournalView): string {
    const entry = ([kind, steps]: (typeof list)[number], row: number) => {
      const rank = journal.honors[row] ?? 0;
      if (rank >= steps.length) return ui.panel(ui.row(goalName(kind), `<b>${'★'.repeat(steps.length)}</b>`));
      return pieces.task([kind, steps[rank]], journal.life[kind], honorPrize(rank), `honor:${row}:${rank}`);
    };
    const list = rules().HONORS;
    return `
      ${banner(journalPicture(GLORY), `<div>${ui.title(t('Carrière permanente', 'Lifetime career'), heading('msHonors'))}</div>`)}
      ${list.map(entry).join('')}
      ${nav('msBook')}
    `;
  }

  // Contracts.

  function accepted({ contract, serial }: JournalView): string {
    const { kind, goal, progress, reward, end } = contract!;
    return ui.panel(`
      <h3>${t('Temps de jeu restant', 'Play time left')} · ${ui.clock(end - ui.v.time)}</h3>
      ${pieces.goalBar([kind, goal], progress)}
      ${pieces.loot(reward)}
      <div class="vr-two">
        ${pieces.goButton(kind)}
        ${pieces.claim(`drop:${serial}`, t('Abandonner', 'Abandon'), 'ms-drop')}
      </div>
      ${ui.tiny(
        t(
          'Après abandon, attends 30 secondes avant de signer un autre contrat.',
          'After abandoning, wait 30 seconds before taking another contract.',
        ),
      )}
    `);
  }

  function outcome({ lastContract }: JournalView): string {
    if (!lastContract) return '';
    const { kind, success, reward } = lastContract;
    const text = success ? t('Livraison reçue', 'Payment received') : t('Contrat expiré', 'Contract expired');
    return ui.panel(`${ui.row(`<b>${text}</b> · ${goalName(kind)}`)}${success && reward ? pieces.loot(reward) : ''}`);
  }

  function offers({ offers: list, retry }: JournalView): string {
    const offer = ({ id, kind, goal, reward }: JournalView['offers'][number]) => {
      const text = retry > 0 ? ui.clock(retry) : t('Accepter', 'Accept');
      return ui.panel(
        ui.row(`<b>${goalName(kind)} × ${ui.n(goal)}</b>`, ui.control('msClaim', text, retry > 0, id, 'vr-blue')) +
          pieces.loot(reward),
      );
    };
    return `
      <p>${t(
        'Choisis un contrat. Tu as dix minutes de jeu pour le remplir. Seules les nouvelles actions comptent. Le paiement est automatique.',
        'Choose a contract. You have ten minutes of play time. Only new actions count. Payment is automatic.',
      )}</p>
      ${list.map(offer).join('')}
    `;
  }

  const contracts = (journal: JournalView): string => `
    ${banner(journalPicture(CONVOY), `<div>${ui.title(t('Missions au choix', 'Choose your assignment'), heading('msContracts'))}</div>`)}
    ${journal.contract ? accepted(journal) : outcome(journal) + offers(journal)}
    ${nav('msBook')}
  `;

  /** The pages that show the journal; it appears with the first snapshot after joining. */
  const pages: Partial<Record<JournalDialog, (journal: JournalView) => string>> = {
    ...season.panels,
    msBook: bookPage,
    msChapters: chapters,
    msDaily: (journal) => tasks(journal, 'day'),
    msWeek: (journal) => tasks(journal, 'week'),
    msHonors: honors,
    msContracts: contracts,
  };
  const panels: Record<string, () => string> = { msTitan: titan.page, msRadar: radar.page };
  for (const [id, page] of Object.entries(pages)) {
    panels[id] = () => {
      const journal = book();
      return journal ? page(journal) : ui.panel(`<p>${t('En attente du monde', 'Waiting for world')}</p>`);
    };
  }

  function go(id: string, goal: string | undefined): void {
    if (goal) ui.visit(goal);
    else if (BUILDING_SITES.includes(id)) ui.building(id);
    else if (TABS.includes(id)) ui.goto(id);
    else ui.open(id);
  }

  return {
    home,
    objective,
    panels: () => panels,
    headings: () => Object.fromEntries((Object.keys(panels) as JournalDialog[]).map((id) => [id, heading(id)])),
    click(action, id, element) {
      if (radar.click(action, id) || season.click(action, id) || titan.click(action, id)) return true;
      switch (action) {
        case 'msExpand': {
          const index = Number(id);
          const shown = expanded < 0 ? book()?.chapter : expanded;
          expanded = index === shown ? NONE : index;
          return true;
        }
        case 'msClaim':
          ui.send({ type: 'missionReward', id });
          return true;
        case 'msGo':
          go(id, element.dataset.objective);
          return true;
        default:
          return false;
      }
    },
    reset() {
      expanded = -1;
      for (const part of [season, titan, radar]) part.reset();
    },
  };
}
