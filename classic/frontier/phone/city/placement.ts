import { inTurn } from '../../../../shared/arithmetic.ts';
import { nearestPlot } from '../../art/town/grid.ts';
import { canPlace, type Plot } from '../../numbers/town-plots.ts';
import { GRID_MAX, GRID_MIN } from '../../progression/urban/tables.ts';
import { own } from '../kit/lookups.ts';
import { showTab } from '../kit/navigation.ts';
import { note } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { t } from '../kit/text.ts';

const CENTRE: Plot = { x: 15, y: 15 };
/** City zoom at which the plots around a building can be told apart. */
const PLACING_ZOOM = 0.78;

const distance = (a: Plot, b: Plot): number => (a.x - b.x) ** 2 + (a.y - b.y) ** 2;
const same = (a: Plot | undefined, b: Plot): boolean => a?.x === b.x && a.y === b.y;

function put(phone: Phone, id: string, { x, y }: Plot): void {
  phone.placement = { id, x, y, valid: canPlace(phone.m, id, x, y) };
}

/** Every plot that the building could move to, row by row. */
function freePlots(phone: Phone, id: string): Plot[] {
  const plots: Plot[] = [];
  for (let y = GRID_MIN; y <= GRID_MAX; y++) {
    for (let x = GRID_MIN; x <= GRID_MAX; x++) {
      if (canPlace(phone.m, id, x, y) && !same(own(phone.m.layout, id), { x, y })) plots.push({ x, y });
    }
  }
  return plots;
}

/** Starts placing a building or landmark, at `target` if given. */
export function beginPlace(phone: Phone, id: string, target?: Plot): void {
  const start = target ?? own(phone.m.layout, id) ?? nearestPlot(phone.m, id) ?? CENTRE;
  // Saved first: a change of tab forgets the focus and shows the controls.
  phone.priorCity = { camera: { ...phone.cityCam }, focus: phone.cityFocus, clear: phone.clearMap };
  showTab(phone, 'base');
  put(phone, id, start);
  phone.cityCam.zoom = PLACING_ZOOM;
  phone.centerSite = { x: start.x, y: start.y };
}

/** Moves the building in hand; the result waits for no order any more. */
export function position(phone: Phone, x: number, y: number): void {
  if (phone.placement) put(phone, phone.placement.id, { x, y });
}

/** Gives up, and restores the city as it was seen before. */
export function cancelPlace(phone: Phone): void {
  phone.placement = null;
  phone.centerSite = null;
  if (!phone.priorCity) return;
  const { camera, focus, clear } = phone.priorCity;
  Object.assign(phone.cityCam, camera);
  phone.cityFocus = focus;
  phone.clearMap = clear;
  phone.priorCity = null;
}

/** Moves on to the next free plot. */
export function suggestPlot(phone: Phone): void {
  const { placement } = phone;
  if (!placement || placement.pending !== undefined) return;
  // From a legal plot the walk starts at the city's centre, so that repeated taps never jump back and forth.
  const from = placement.valid ? CENTRE : placement;
  const plots = freePlots(phone, placement.id).sort((a, b) => distance(a, from) - distance(b, from));
  if (!plots.length) {
    note(
      phone,
      t('Aucun autre terrain libre. Déplace un bâtiment.', 'No other plot available. Move another building.'),
    );
    return;
  }
  const next = inTurn(plots, plots.findIndex((plot) => same(plot, placement)) + 1);
  put(phone, placement.id, next);
  phone.centerSite = next;
}
