import { nearestPlot } from '../../art/town/grid.ts';
import { canPlace, type Plot } from '../../numbers/town-plots.ts';
import { GRID_MAX, GRID_MIN } from '../../progression/urban/tables.ts';
import { own } from '../kit/display.ts';
import type { Shell } from '../kit/state.ts';

const CENTRE: Plot = { x: 15, y: 15 };
/** City zoom at which the plots around a building can be told apart. */
const PLACING_ZOOM = 0.78;

const distance = (a: Plot, b: Plot): number => (a.x - b.x) ** 2 + (a.y - b.y) ** 2;
const same = (a: Plot | undefined, b: Plot): boolean => a?.x === b.x && a.y === b.y;

/** Putting a building on a plot. None of these renders. */
export interface PlacementRules {
  /** Starts placing a building or landmark, at `target` if given. */
  beginPlace(id: string, target?: Plot): void;
  /** Moves the building in hand; the result waits for no order any more. */
  position(x: number, y: number): void;
  /** Gives up, and restores the city as it was seen before. */
  cancelPlace(): void;
  /** Moves on to the next free plot. */
  suggestPlot(): void;
}

export function placementRules(shell: Shell): PlacementRules {
  const { state } = shell;

  function put(id: string, { x, y }: Plot): void {
    state.placement = { id, x, y, valid: canPlace(shell.m, id, x, y) };
  }

  /** Every plot that the building could move to, row by row. */
  function freePlots(id: string): Plot[] {
    const plots: Plot[] = [];
    for (let y = GRID_MIN; y <= GRID_MAX; y++) {
      for (let x = GRID_MIN; x <= GRID_MAX; x++) {
        if (canPlace(shell.m, id, x, y) && !same(own(shell.m.layout, id), { x, y })) plots.push({ x, y });
      }
    }
    return plots;
  }

  return {
    beginPlace(id, target) {
      const start = target ?? own(shell.m.layout, id) ?? nearestPlot(shell.m, id) ?? CENTRE;
      // Saved first: a change of tab forgets the focus and shows the controls.
      state.priorCity = { camera: { ...state.cityCam }, focus: state.cityFocus, clear: state.clearMap };
      shell.goto('base');
      put(id, start);
      state.cityCam.zoom = PLACING_ZOOM;
      state.centerSite = { x: start.x, y: start.y };
    },

    position(x, y) {
      if (state.placement) put(state.placement.id, { x, y });
    },

    cancelPlace() {
      state.placement = null;
      state.centerSite = null;
      if (!state.priorCity) return;
      const { camera, focus, clear } = state.priorCity;
      Object.assign(state.cityCam, camera);
      state.cityFocus = focus;
      state.clearMap = clear;
      state.priorCity = null;
    },

    suggestPlot() {
      const { placement } = state;
      if (!placement || placement.pending !== undefined) return;
      // From a legal plot the walk starts at the city's centre, so that repeated taps never jump back and forth.
      const from = placement.valid ? CENTRE : placement;
      const plots = freePlots(placement.id).sort((a, b) => distance(a, from) - distance(b, from));
      if (!plots.length) {
        shell.note(
          shell.t('Aucun autre terrain libre. Déplace un bâtiment.', 'No other plot available. Move another building.'),
        );
        return;
      }
      const next = plots[(plots.findIndex((plot) => same(plot, placement)) + 1) % plots.length];
      put(placement.id, next);
      state.centerSite = next;
    },
  };
}
