import {
  battleActions,
  cityActions,
  deploymentActions,
  dialogActions,
  exchangeActions,
  mapActions,
  orderActions,
  squadActions,
  type Actions,
} from './actions.ts';
import { own } from '../kit/display.ts';
import type { Shell } from '../kit/state.ts';
import { destinations } from '../kit/tables.ts';

/** Panel actions that may lead away from the open dialog, which then waits for the player's return. */
const DEPARTURES = ['msGo', 'gdVisit', 'gdFavorite', 'ftMap'];

/** Routes every press of a button: first what must not wait, then the panels, then the shell's own tables. */
export function dispatcher(shell: Shell): void {
  const { state, regions, embedded } = shell;
  const battle = battleActions(shell);
  const map = mapActions(shell);
  const deployment = deploymentActions(shell);
  const squad = squadActions(shell);
  const city = cityActions(shell);
  const orders = orderActions(shell);

  /** Scrolls to a marked place of the open screen; the first button there takes the focus. */
  function jumpTo(anchor: string): false {
    const surface = state.dialog ? regions.modal : regions.scroll;
    const place = surface.querySelector(`[data-gd-anchor="${CSS.escape(anchor)}"]`);
    place?.scrollIntoView({ block: 'start' });
    place?.querySelector<HTMLElement>('button:not(:disabled)')?.focus({ preventScroll: true });
    return false;
  }

  function openMenu(): void {
    shell.panels.guide.clearMenu();
    if (state.trail.some((entry) => entry.dialog === 'help')) while (state.dialog !== 'help') shell.back();
    else shell.open('help');
    shell.scrollTop();
  }

  /** Offers an action to the panels; one that names a dialog opens that dialog instead. */
  function panelClick(action: string, id: string, element: HTMLElement): boolean {
    if (!action || (action !== 'pgHero' && Object.hasOwn(shell.headings(), action))) return false;
    const from = DEPARTURES.includes(action) ? shell.origin() : null;
    if (!shell.extensions.some((panel) => panel.click?.(action, id, element))) return false;
    if (action === 'exSelect') shell.scrollTop();
    if (from && !state.dialog) state.journalReturn = from;
    return true;
  }

  /** What only the main front's page knows; true when it was that. */
  function embeddedClick(action: string, id: string): boolean {
    const page = action === 'dominion' || action === 'vdObjective' ? id : own(destinations, action);
    if (page) shell.strategicPage(page, action === 'vdObjective');
    else if (action === 'cityHarvest') shell.screens.buildings.collect(id);
    else if (action === 'vdSupply') shell.send({ type: 'supply' });
    else return false;
    return true;
  }

  /** Runs the first table that knows the action; false when nothing has to be drawn. */
  function route(action: string, id: string, element: HTMLElement): void | false {
    const reviewed = state.swap.check;
    state.swap.check = null;
    const run = (table: Actions) => own(table, action)?.(id, element);
    const exchange = exchangeActions(shell, reviewed);
    if (Object.hasOwn(exchange, action)) return run(exchange);
    if (action === 'gdJump') return jumpTo(id);
    if (embedded ? embeddedClick(action, id) : action === 'cityHarvest') return false;
    if (action === 'gdMenu' || (action === 'help' && !state.battle && !state.placement)) return openMenu();
    if (panelClick(action, id, element)) return;
    if (action === 'returnJournal' && state.journalReturn) return shell.returnToSource();

    const table = [battle, map, deployment].find((known) => Object.hasOwn(known, action));
    if (table) return run(table);
    if (state.dialog === 'teamEditor' && state.lineup && shell.squadEditor.click(action, id, state.lineup)) return;
    const next = [squad, city, dialogActions(shell, action)].find((known) => Object.hasOwn(known, action));
    if (next) return run(next);
    if (!shell.unavailable()) return run(orders);
  }

  shell.listen('click', (event) => {
    if (!state.v) return;
    const target = event.target as Element;
    if (target === regions.modal) {
      shell.close();
      return shell.render();
    }
    const element = target.closest('button');
    if (!element || element.disabled) return;
    const { act = '', id = '' } = element.dataset;
    // Fingers on the arrows steer through the drag; only keys press them.
    if ((act === 'left' || act === 'right') && event.detail > 0) return;
    if (route(act, id, element) !== false) shell.render();
  });
}
