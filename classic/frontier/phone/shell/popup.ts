/*
 * Draws the sheet around the open dialog, and takes the player to a destination by its id. Both
 * halves read the shell's state at each call and keep none themselves. The dialog's id picks its
 * body, first from the shell's own table and then from the panels. A visit tries several tables in
 * turn, then opens a dialog or building, changes the tab or moves the map, all through the shell.
 */
import { debrief } from '../../battles/road/panel.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import { own } from '../kit/display.ts';
import { button, line, panel, resultId } from '../kit/markup.ts';
import type { Shell, Tab } from '../kit/state.ts';
import { destinations, tabs } from '../kit/tables.ts';

/** The sheet around the open dialog, and the way to any destination. */
export interface PopupScreen {
  /** The sheet; empty when no dialog is open. */
  popup(): string;
  /** Goes to a destination of the guide. */
  visit(id: string): void;
}

type Bodies = Record<string, () => string>;

export function popupScreen(shell: Shell): PopupScreen {
  const { t, state, screens, embedded } = shell;

  const absorbed = () => !!(state.battle || state.placement);

  // The sheet.

  function roadDetail(): string {
    // The key in the state names the report. If no report has it, or the one found has no road log
    // to tell of, the body is what the shell gives for going to the reports.
    const report = shell.m.laneReports.find((entry) => resultId(entry) === state.resultKey);
    return (report?.roadLog && debrief(shell, report)) || shell.go('reports', t('Rapports', 'Reports'));
  }

  function help(): string {
    if (absorbed()) return screens.command.guide();
    return (embedded ? shell.worldMenu() : '') + shell.panels.guide.menu();
  }

  // The one button carries the action itself, so the dialog asks and the press on it acts. The
  // text goes in as markup.
  const confirmation = (action: string, text: string) =>
    panel(`<p>${text}</p>${shell.control(action, t('Confirmer', 'Confirm'), false, '', 'vr-danger vr-wide')}`);

  /** The shell's own dialogs; they stand before a panel's of the same name. */
  const bodies: Bodies = {
    rrDetail: roadDetail,
    // Wrapped in functions, because a screen is looked up when its dialog is drawn and not when
    // this table is made.
    laneResult: () => screens.laneResult.laneResult(),
    command: () => screens.command.command(),
    treasury: () => screens.command.treasury(),
    mailbox: () => screens.mailbox.mailbox(),
    firstSteps: () => shell.panels.guide.steps(),
    cohesion: () => screens.alliance.cohesion(),
    archive: () => screens.reports.archive(),
    front: () => screens.bases.front(),
    stronghold: () => screens.bases.stronghold(),
    reports: () => screens.reports.reports(),
    operations: () => screens.army.operationsPanel(),
    deploy: () => screens.deploy.dispatch(),
    building: () => screens.buildings.structure(),
    buildings: () => screens.buildings.construction(),
    army: () => screens.army.army(),
    intel: () => screens.world.intel(),
    powersHelp: () => screens.lane.powersHelp(),
    teamEditor: () => screens.squads.teamEditor(),
    bonds: () => screens.squads.bonds(),
    odds: () => screens.heroes.odds(),
    selectHero: () => screens.heroes.heroDetail(),
    reveal: () => screens.heroes.reveal(),
    dailies: () => screens.dailies.dailies(),
    gdManual: () => screens.command.guide(),
    help,
    leaveGroup: () =>
      confirmation(
        'leave',
        t(
          'Tu perdras le soutien de tes alliés. Leurs renforts rentreront chez eux.',
          'You will lose allied support. Visiting reinforcements will return home.',
        ),
      ),
    abandon: () => confirmation('retreat', t('Le repli compte comme une défaite.', 'Retreat counts as a defeat.')),
  };

  /** Of two panels that name the same dialog, the later one draws it. */
  function bodyOf(dialog: string): (() => string) | undefined {
    // The panels are asked again at each call, and one without dialogs adds nothing. Merging lets
    // a later panel overwrite an earlier one, but the shell's own table has been tried before
    // that.
    return (
      own(bodies, dialog) ??
      own(Object.assign({}, ...shell.extensions.map((entry) => entry.panels?.())) as Bodies, dialog)
    );
  }

  function popup(): string {
    const { dialog, trail } = state;
    if (!dialog) return '';
    const heading = own(shell.headings(), dialog) ?? '';
    // An empty body counts as a missing one; either shows the word for unavailable.
    const content = bodyOf(dialog)?.() || `<p class="vr-empty">${t('Indisponible', 'Unavailable')}</p>`;
    const open = `aria-label="${t('Ouvrir le menu', 'Open menu')}"`;
    const menu =
      absorbed() || dialog === 'help' ? '' : button('gdMenu', `${line('menu')}<span>Menu</span>`, '', false, '', open);
    const back = `<span aria-hidden="true">←</span> ${t('Retour', 'Back')}`;
    return `<section class="vr-sheet" role="dialog" aria-modal="true" aria-labelledby="vr-heading">
      <header class="vr-handle"><h2 id="vr-heading">${heading}</h2>${menu}</header>
      <div class="vr-warning">${screens.alerts.sheetWarning()}</div>
      <div class="vr-content" tabindex="-1">${content}</div>
      <footer class="vr-foot">${button(trail.length ? 'back' : 'close', back)}</footer>
    </section>`;
  }

  // Destinations.

  /** Shows the weakest sector that the seat could capture or gather on. */
  function showTarget(id: 'capture' | 'gather'): void {
    const { targets, gatherTargets, home } = shell.m;
    // Contested sectors drop out for a capture; the list for gathering is taken as it comes.
    const open = id === 'capture' ? targets.filter((sector) => !screens.world.contested(sector)) : gatherTargets;
    const power = (sector: number) => shell.v.tiles[sector].power;
    // Tests for null and not for falsehood, since a sector numbered 0 would be falsy. The strict
    // comparison keeps the first of equals: powers 40, 12, 12 give the second sector. An empty
    // list gives null, and the map then goes home.
    const weakest = open.reduce<number | null>(
      (best, sector) => (best === null || power(sector) < power(best) ? sector : best),
      null,
    );
    shell.goto('world');
    shell.centerMap(weakest ?? home);
    if (weakest === null) shell.note(t('Aucune cible disponible pour le moment.', 'No target available right now.'));
  }

  function visit(id: string): void {
    // The order decides when an id stands in several tables: strategic pages if embedded, then
    // buildings, tabs, the special words, and last the dialogs with a heading. An id found nowhere
    // does nothing.
    const page = embedded ? own(destinations, id) : undefined;
    if (page) shell.strategicPage(page);
    else if (Object.hasOwn(BUILDINGS, id)) shell.building(id);
    else if (Object.hasOwn(tabs, id)) shell.goto(id as Tab);
    else if (id === 'defend') {
      shell.open('stronghold');
      shell.centerMap(shell.m.home);
    } else if ((id === 'twRoom' || id === 'twMarkers') && !shell.m.alliance) {
      // With an alliance, both ids pass this branch by and open as dialogs if they have a heading.
      shell.goto('alliance');
      shell.note(
        t(
          'Rejoins une alliance pour accéder au salon et aux repères.',
          'Join an alliance to access chat and map markers.',
        ),
      );
    } else if (id === 'capture' || id === 'gather') showTarget(id);
    else if (Object.hasOwn(shell.headings(), id)) shell.open(id);
  }

  return { popup, visit };
}
