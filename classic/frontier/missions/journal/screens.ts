/*
 * Draws the journal's pages on the phone and handles the taps made on them. `dialogs` maps dialog
 * ids to page builders, most of them wrapped by journalPage, which supplies the journal view; each
 * builder returns markup. Buttons carry a tap name and an id, and `taps` receives that id: claims
 * leave through phone.send as a `missionReward` command, while unfolding a chapter just changes
 * phone.chosen.journal. The season and titan pages are merged in from their own panels.
 */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { button, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { openDialog, showBuilding, showTab, visit } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { banner, rows } from '../../phone/kit/pieces.ts';
import { afford } from '../../phone/kit/stocks.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import {
  book,
  claim,
  claimed,
  goalBar,
  goalName,
  goalSign,
  goButton,
  heading,
  journalPage,
  journalPicture,
  lead,
  longClock,
  loot,
  nav,
  rules,
  task,
} from './goal-panel.ts';
import { dailyRows, weeklyRows } from './goals.ts';
import { met, chapterNumber, currentChapter, objective } from './panel.ts';
import type { JournalView } from './records.ts';
import { seasonDialogs, seasonTaps } from './season-panel.ts';
import {
  ABANDON_SECONDS,
  type Chapter,
  chapterPrize,
  chestSteps,
  CONTRACT_SECONDS,
  type GoalKind,
  honorPrize,
  type Target,
  tierAt,
  TOP_TIER,
} from './tables.ts';
import { titanPage, titanTaps } from './titan-panel.ts';

/** Banners by what they show. */
const TROOPS = 0;
const CONVOY = 3;
const GLORY = 5;

/** No chapter is expanded. */
const NONE = 999;

/** Goals that the main front's map counts for a city. */
const WORLD_GOALS: readonly GoalKind[] = ['exploredWorld', 'harvestedWorld', 'wonWorld', 'joinedWorld', 'helpedWorld'];

/**
 * go tests an id against these two lists in turn; an id in neither is opened as a dialog.
 */
const BUILDING_SITES = ['hq', 'lab', 'radar', 'bureau'];
const TABS = ['world', 'heroes', 'alliance'];

const festivalTag = (phone: Phone): string => `${label(phone.v.festival)} · ${clock(phone.v.festival.left)}`;
const live = (): string => t('En cours', 'Live');

export function home(phone: Phone): string {
  const journal = book(phone);
  if (!journal) return '';
  const { title: caption, subtitle, progress } = objective(phone);
  const { titan: beast } = phone.v;
  // A function, so that `beast` is read just where it is known to exist. Built at once, the text
  // would fail when the view has no titan.
  const hunt = () => `${label(beast)} · ${beast.active ? live() : clock(beast.left)}`;
  return `
    ${banner(journalPicture(currentChapter(phone)?.pic ?? GLORY), `<div>${title(subtitle, caption)}</div>${meter(progress)}`)}
    ${nav(phone, 'msBook', journal.ready ? `+${journal.ready}` : '')}
    ${nav(phone, 'msEvent', festivalTag(phone))}
    ${!journal.shared && beast ? nav(phone, 'msTitan', hunt()) : ''}
  `;
}

// The journal.

/** The shortest way to an open goal of the chapter. */
function shortcut(phone: Phone, [kind]: Target): string {
  const { buildings, buildCosts } = phone.m;
  // The goal travels in `data-objective`. msGo hands it to go, where it outranks the id `world`.
  const onMap = (text: string, goal: string) =>
    button('msGo', `${text} ›`, { id: 'world', attributes: `data-objective="${goal}"` });
  // The bureau is suggested while it is missing and the stocks cover its cost. Otherwise a `sites`
  // goal falls through to the general button at the end.
  if (kind === 'sites' && !buildings.bureau && afford(phone, buildCosts.bureau)) {
    return button('msGo', `${t('Bureau', 'Office')} ›`, { id: 'bureau' });
  }
  if (kind === 'capture' || kind === 'territory') return onMap(t('Conquérir', 'Capture'), 'capture');
  return kind === 'gathered' ? onMap(t('Récolter', 'Gather'), 'gather') : goButton(kind);
}

function chapterBlock(phone: Phone, journal: JournalView): string {
  // No current chapter means that the campaign is finished, so a closing banner replaces the steps
  // and the chest.
  const chapter = currentChapter(phone);
  if (!chapter) {
    const end = title(t('Campagne accomplie', 'Campaign complete'), t('Légende de la Varrow', 'Legend of the Varrow'));
    return banner(journalPicture(GLORY), `<div>${end}</div>`);
  }
  const step = (goal: Target, i: number) => {
    // An open step shows its number and a shortcut; a met one shows a check mark and needs no way
    // to get there. Progress comes from the lifetime counts, so work done before the chapter
    // opened is included.
    const done = met(journal, goal);
    const mark = `<b class="vr-level${done ? ' up' : ''}">${done ? '✓' : i + 1}</b>`;
    return `<div class="ms-step">${mark}${goalBar(goal, journal.life[goal[0]])}${done ? '' : shortcut(phone, goal)}</div>`;
  };
  const open = chapter.goals.every((goal) => met(journal, goal));
  // The button is prepared in either case but placed only when all goals of the chapter are met.
  // The id uses the index from zero: `chapter:3` opens the fourth chest.
  const chest = control(phone, 'msClaim', t('Ouvrir', 'Open'), { id: `chapter:${journal.chapter}`, look: 'vr-go' });
  return `
    ${banner(journalPicture(chapter.pic), `<div>${title(chapterNumber(phone, journal.chapter), label(chapter))}</div>`)}
    ${panel(`${chapter.goals.map(step).join('')}${row(loot(chapterPrize(journal.chapter)), open ? chest : '')}`)}
  `;
}

function worldTotals({ life }: JournalView): string {
  const line = (kind: GoalKind) => row(goalSign(kind, `${goalName(kind)} · <b>${n(life[kind])}</b>`), goButton(kind));
  return panel(`
    <h3>${t('Sur la carte du monde · cumul permanent', 'World map · lifetime totals')}</h3>
    ${rows(...WORLD_GOALS.map(line))}
    ${tiny(
      t(
        'Explorer et récolter font avancer les chapitres. Les victoires dans le monde et l’aide aux alliés donnent des décorations.',
        'Exploring and harvesting advance the chapters. World victories and help to allies earn honors.',
      ),
    )}
  `);
}

function campaignLinks(phone: Phone): string {
  const { breach, radarBoard } = phone.m;
  return `
    ${lead('caHome', t('Calendrier', 'Calendar'), t('Maintenant et à venir', 'Live and upcoming'))}
    ${lead('bdHome', t('Défense de la brèche', 'Breach defense'), breach.live ? live() : '')}
    ${nav(phone, 'msRadar', radarBoard.offers.length || '')}
  `;
}

/**
 * Counts the rows marked done, whether or not their reward was claimed.
 */
const finished = (list: readonly { done: boolean }[]): number => list.filter(({ done }) => done).length;

function bookPage(phone: Phone, journal: JournalView): string {
  const { CHAPTERS, HONORS, DAILY, WEEKLY } = rules(phone);
  const { ready, shared, contract, honors } = journal;
  // dailyRows also returns the activity chests, which are no tasks. Cutting the list at
  // DAILY.length keeps them out of the figure shown as, say, 5/8.
  const today = finished(dailyRows(journal).slice(0, DAILY.length));
  const ranks = honors.reduce((sum, rank) => sum + rank, 0);
  // The highest sum of ranks that can be reached, against which `ranks` is shown. The standard
  // table has nine honors of five steps, which makes 45.
  const steps = HONORS.reduce((sum, [, list]) => sum + list.length, 0);
  const everything = `${t('Tout récupérer', 'Claim all')} · ${ready}`;
  return `
    ${chapterBlock(phone, journal)}
    ${ready ? control(phone, 'msClaim', everything, { id: 'all', look: 'vr-blue vr-wide' }) : ''}
    ${shared ? worldTotals(journal) : campaignLinks(phone)}
    ${nav(phone, 'msSeason', `${tierAt(journal.track.points)}/${TOP_TIER}`)}
    ${nav(phone, 'msChapters', `${journal.chapter}/${CHAPTERS.length}`)}
    ${nav(phone, 'msEvent', festivalTag(phone))}
    ${shared ? '' : nav(phone, 'msTitan', phone.v.titan?.active ? live() : '')}
    ${nav(phone, 'msContracts', contract ? clock(contract.end - phone.v.time) : '')}
    ${nav(phone, 'msDaily', `${today}/${DAILY.length}`)}
    ${nav(phone, 'msWeek', `${finished(weeklyRows(journal))}/${WEEKLY.length}`)}
    ${nav(phone, 'msHonors', `${ranks}/${steps}`)}
  `;
}

function chapters(phone: Phone, journal: JournalView): string {
  const { expanded } = phone.chosen.journal;
  // A negative value means that nothing was chosen yet, so the current chapter is unfolded. After
  // the last chapter the index equals the list's length and matches no entry, so the whole list
  // stays folded.
  const shown = expanded < 0 ? journal.chapter : expanded;
  const entry = (chapter: Chapter, i: number) => {
    const open = i === shown;
    const mark = i < journal.chapter ? '✓ ' : i === journal.chapter ? '◆ ' : '';
    // This local `control` hides the imported function of that name inside `entry`. The button
    // here is a plain one, as unfolding sends no command.
    const control = button('msExpand', `${mark}${i + 1} · ${label(chapter)}`, {
      id: i,
      look: 'vr-wide vr-open',
      expanded: open,
    });
    if (!open) return control;
    const bars = chapter.goals.map((goal) => goalBar(goal, journal.life[goal[0]]));
    return control + panel(bars.join('') + loot(chapterPrize(i)));
  };
  return `
    ${nav(phone, 'msBook')}
    <p>${t(
      'Les objectifs sont cumulatifs. Ouvre chaque coffre pour accéder au chapitre suivant.',
      'Progress carries forward. Open each chest to unlock the next chapter.',
    )}</p>
    ${rules(phone).CHAPTERS.map(entry).join('')}
  `;
}

// Tasks and honors.

function tasks(phone: Phone, journal: JournalView, period: 'day' | 'week'): string {
  // Both periods share this page. The day's page adds the activity chests, and each page links to
  // the other one.
  const daily = period === 'day';
  const { counts, claimed: claimedText } = journal[period];
  const list = daily ? dailyRows(journal) : weeklyRows(journal);
  // Rows without a goal are the chests. They must stay out of `goals`, or they would add to the
  // very count that opens them.
  const goals = list.filter((row) => row.goal);
  const done = finished(goals);
  const left = longClock(daily ? journal.dayLeft : journal.weekLeft);
  const head = title(`${t('Renouvellement dans ', 'Resets in ')}${left}`, `${done} / ${goals.length} missions`);
  // `i` is the place among the chests, not in the full list, and picks the matching entry of
  // chestSteps. With three tasks done, the first chest (2) can be claimed and the second shows
  // 3/4.
  const chest = ({ id, done: open, reward }: (typeof list)[number], i: number) => {
    const state = () => {
      // Tested before `done`, because a claimed chest is still done and would otherwise offer its
      // button again.
      if (claimedText.includes(id)) return claimed();
      return open ? claim(phone, id, `${chestSteps[i]} missions`) : `<b>${done}/${chestSteps[i]}</b>`;
    };
    return row(`<b>${chestSteps[i]} missions</b>${loot(reward)}`, state());
  };
  const chests = () =>
    panel(
      `<h3>${t('Coffres d’activité', 'Activity chests')}</h3>${rows(...list.filter((row) => !row.goal).map(chest))}`,
    );
  return `
    ${banner(journalPicture(daily ? TROOPS : GLORY), `<div>${head}</div>${meter(done / goals.length)}`)}
    ${nav(phone, daily ? 'msWeek' : 'msDaily')}
    ${daily ? chests() : ''}
    <p>${t(
      'À la fin de la période UTC, les gains déjà mérités sont versés automatiquement.',
      'Earned rewards are delivered automatically at the UTC reset.',
    )}</p>
    ${goals.map(({ id, goal, reward }) => task(phone, goal!, counts[goal![0]], reward, id, claimedText.includes(id))).join('')}
    ${nav(phone, 'msBook')}
  `;
}

function honors(phone: Phone, journal: JournalView): string {
  const entry = ([kind, steps]: (typeof list)[number], line: number) => {
    // The rank counts the steps already taken, so it is also the index of the next one. With
    // `teamWin` at rank 2 the target is steps[2] = 10 and the claim id is `honor:0:2`. A row
    // without a stored rank starts at 0.
    const rank = journal.honors[line] ?? 0;
    // Past the last step there is no target to read, so the row ends here with one star per step.
    if (rank >= steps.length) return panel(row(goalSign(kind), `<b>${'★'.repeat(steps.length)}</b>`));
    return task(phone, [kind, steps[rank]!], journal.life[kind], honorPrize(rank), `honor:${line}:${rank}`);
  };
  const list = rules(phone).HONORS;
  return `
    ${banner(journalPicture(GLORY), `<div>${title(t('Carrière permanente', 'Lifetime career'), heading(phone, 'msHonors'))}</div>`)}
    ${list.map(entry).join('')}
    ${nav(phone, 'msBook')}
  `;
}

// Contracts.

function accepted(phone: Phone, { contract, serial }: JournalView): string {
  // contracts calls this only when a contract is running, which is what the `!` relies on. `end`
  // is on the same clock as phone.v.time.
  const { kind, goal, progress, reward, end } = contract!;
  return panel(`
    <h3>${t('Temps de jeu restant', 'Play time left')} · ${clock(end - phone.v.time)}</h3>
    ${goalBar([kind, goal], progress)}
    ${loot(reward)}
    <div class="vr-two">
      ${goButton(kind)}
      ${control(phone, 'msClaim', t('Abandonner', 'Abandon'), { id: `drop:${serial}`, look: 'ms-drop' })}
    </div>
    ${tiny(
      t(
        `Après abandon, attends ${ABANDON_SECONDS} secondes avant de signer un autre contrat.`,
        `After abandoning, wait ${ABANDON_SECONDS} seconds before taking another contract.`,
      ),
    )}
  `);
}

function outcome({ lastContract }: JournalView): string {
  // Before a first contract has ended there is nothing to report, and the offers stand alone.
  if (!lastContract) return '';
  const { kind, success, reward } = lastContract;
  const text = success ? t('Livraison reçue', 'Payment received') : t('Contrat expiré', 'Contract expired');
  // An expired contract shows its name without the reward, since nothing was paid.
  return panel(`${row(`<b>${text}</b> · ${goalName(kind)}`)}${success && reward ? loot(reward) : ''}`);
}

function offers(phone: Phone, { offers: list, retry }: JournalView): string {
  const offer = ({ id, kind, goal, reward }: JournalView['offers'][number]) => {
    // While `retry` is above zero, the button shows the time left in place of its caption and is
    // disabled, for each offer alike.
    const text = retry > 0 ? clock(retry) : t('Accepter', 'Accept');
    return panel(
      row(
        goalSign(kind, `<b>${goalName(kind)} ×&nbsp;${n(goal)}</b>`),
        control(phone, 'msClaim', text, { id, look: 'vr-blue', disabled: retry > 0, about: goalName(kind) }),
      ) + loot(reward),
    );
  };
  return `
    <p>${t(
      `Choisis un contrat. Tu as ${spelled(CONTRACT_SECONDS / 60)} minutes de jeu pour le remplir. Seules les nouvelles actions comptent. Le paiement est automatique.`,
      `Choose a contract. You have ${inEnglish(CONTRACT_SECONDS / 60)} minutes of play time. Only new actions count. Payment is automatic.`,
    )}</p>
    ${list.map(offer).join('')}
  `;
}

/**
 * A running contract takes the place of the offers, so a second one cannot be picked from this
 * page.
 */
const contracts = (phone: Phone, journal: JournalView): string => `
  ${banner(journalPicture(CONVOY), `<div>${title(t('Missions au choix', 'Choose your assignment'), heading(phone, 'msContracts'))}</div>`)}
  ${journal.contract ? accepted(phone, journal) : outcome(journal) + offers(phone, journal)}
  ${nav(phone, 'msBook')}
`;

function go(phone: Phone, id: string, goal: string | undefined): void {
  // The goal comes first because map buttons also carry the id `world`, which is in TABS. Tested
  // later, the tab would open and the goal would be lost.
  if (goal) visit(phone, goal);
  else if (BUILDING_SITES.includes(id)) showBuilding(phone, id);
  else if (TABS.includes(id)) showTab(phone, id);
  else openDialog(phone, id);
}

export const dialogs: Screens['dialogs'] = {
  ...seasonDialogs,
  msBook: journalPage(bookPage),
  msChapters: journalPage(chapters),
  msDaily: journalPage((phone, journal) => tasks(phone, journal, 'day')),
  msWeek: journalPage((phone, journal) => tasks(phone, journal, 'week')),
  msHonors: journalPage(honors),
  msContracts: journalPage(contracts),
  msTitan: titanPage,
};

/**
 * On equal names a later entry replaces an earlier one, so a name used here wins over one from the
 * season or titan taps.
 */
export const taps: Screens['taps'] = {
  ...seasonTaps,
  ...titanTaps,
  msExpand(phone, id) {
    const choice = phone.chosen.journal;
    const index = Number(id);
    // Works out what is unfolded now, by the same rule as the chapters page. With nothing chosen
    // and chapter 3 current, a tap on 3 folds it (NONE), while a tap on 5 unfolds 5 and a second
    // tap folds it again.
    const shown = choice.expanded < 0 ? book(phone)?.chapter : choice.expanded;
    choice.expanded = index === shown ? NONE : index;
  },
  // Claims, contract choices, abandoning and insignia changes share this one command; the id tells
  // them apart, as in `all`, `chapter:3`, `drop:7` or `badge:none`.
  msClaim: (phone, id) => phone.send({ type: 'missionReward', id }),
  msGo: (phone, id, element) => go(phone, id, element.dataset.objective),
};
