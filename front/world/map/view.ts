/** Moves the view, and keeps the map alive from frame to frame. */
import { clamp } from '../../../shared/arithmetic.ts';
import { isCalm } from '../../../shared/drawing/calm.ts';
import { density } from '../../../shared/drawing/density.ts';
import { remaining } from '../../ground/position.ts';
import { underway } from '../campaign/pursuit.ts';
import { ownArmy, pilot } from '../dispatch/panel.ts';
import { routeTime } from '../dispatch/targets.ts';
import { gateKey, playable } from '../events/gates.ts';
import { NEEDED, SECONDS } from '../games/tables.ts';
import { siegeBanner } from '../events/panel.ts';
import { body, followed, type Life, scaleOf } from './life.ts';

const [FARTHEST, NEAREST] = [1, 18];

/** Where the open panel was scrolled to; a snapshot that changes what stands before it must not move it. */
let scrolled = { panel: '', top: 0 };

const placeOfPanel = ({ c }: Life): string => `${c.panel} ${c.panel === 'focus' ? c.id : ''}`;

export function keepScroll(life: Life): void {
  const open = body(life, life.c.panel);
  if (open && scrolled.panel === placeOfPanel(life)) open.scrollTop = scrolled.top;
  life.listen(
    life.stage,
    'scroll',
    ({ target }) => {
      const { scrollTop, className } = target as HTMLElement;
      if (className === 'wm-body') scrolled = { panel: placeOfPanel(life), top: scrollTop };
    },
    { capture: true },
  );
}

export const zoom = ({ c }: Life, factor: number): void => void (c.zoom = clamp(c.zoom * factor, FARTHEST, NEAREST));

/** Moves the map under a hand, which never takes the middle of the view farther beyond the land than it is. */
export function pan(life: Life, dx: number, dy: number): void {
  const { c } = life;
  const { x, y } = c;
  shift(life, dx, dy);
  c.x = clamp(c.x, Math.min(0, x), Math.max(500, x));
  c.y = clamp(c.y, Math.min(0, y), Math.max(500, y));
}

/** Moves the map by so many px. */
export function shift(life: Life, dx: number, dy: number): void {
  const { c } = life;
  const scale = scaleOf(life);
  if (!scale) return;
  c.x -= dx / scale;
  c.y -= dy / scale;
}

/** Everything over the map that would hide a name. */
const PLATES =
  '.wm-tools > *, .wm-overview > *, .rp-banner > *, .wm-defense, .wm-scale, .wm-actions > *, .wm-selected, .wm-jump, .wm-follow > *, .wm-destination, .wm-panel';

function measure(life: Life): void {
  const area = life.canvas.getBoundingClientRect();
  life.plates = [...life.stage.querySelectorAll(PLATES)]
    .map((plate) => plate.getBoundingClientRect())
    .filter(({ width }) => width)
    .map(({ left, right, top, bottom }) => ({
      left: left - area.left,
      right: right - area.left,
      top: top - area.top,
      bottom: bottom - area.top,
    }));
  const panel = life.stage.querySelector<HTMLElement>('.wm-panel:not([hidden])');
  const { offsetWidth = 0, offsetHeight = 0 } = panel ?? {};
  // On a phone it comes from below, else it stands at the right.
  const below = offsetWidth >= area.width;
  life.sheet = { right: below ? 0 : offsetWidth, bottom: below ? offsetHeight : 0 };
}

/** How far the view may go beyond its limits for the sheet that lies over it, px; that ends softly when the sheet closes. */
const covered = { right: 0, bottom: 0 };
/** Time in which the map then comes most of the way back, ms. */
const RETURN = 90;
let eased = 0;

/** True while the map still comes back. */
function ease({ sheet }: Life): boolean {
  const time = performance.now();
  const left = isCalm() ? 0 : Math.exp((eased - time) / RETURN);
  eased = time;
  for (const side of ['right', 'bottom'] as const)
    covered[side] = sheet[side] + Math.max(0, covered[side] - sheet[side]) * left;
  return covered.right + covered.bottom > sheet.right + sheet.bottom + 1;
}

// Frames -------------------------------------------------------------------------------------------------------------

/** One frame of the map; true while finer parts of the picture are still to come. */
export function draw(life: Life): boolean {
  const { c, canvas, picture } = life;
  const clock = life.now();
  const second = Math.floor(clock / 1000);
  if (second !== life.second) {
    life.second = second;
    tick(life, clock);
  }
  const army = followed(life);
  if (c.locked && !c.redirect && army && (underway(army) || army.phase === 'return')) {
    const place = picture.locate(army);
    if (place) Object.assign(c, place);
  }
  if (c.panel === 'visit') life.paintVisit?.();
  const returning = ease(life);
  const coming = picture.draw({
    width: canvas.clientWidth,
    height: canvas.clientHeight,
    z: scaleOf(life),
    ratio: density(),
    plates: life.plates,
    covered,
  });
  return coming || returning;
}

const setText = (element: Element, text: string): void => {
  if (element.textContent !== text) element.textContent = text;
};

/** Once a second: countdowns, and what they end. */
function tick(life: Life, clock: number): void {
  const { c, s, stage, gates } = life;
  measure(life);
  if (clock >= life.expiry) {
    life.expiry = Infinity;
    void life.send();
  }
  const each = (selector: string, change: (element: HTMLElement) => void): void =>
    stage.querySelectorAll<HTMLElement>(selector).forEach(change);

  const gate = gates.find((one) => playable(one, clock));
  const alarm = stage.querySelector<HTMLElement>('.rp-alert')?.dataset.wmGate ?? '';
  if (alarm !== (gate ? gateKey(gate) : '')) stage.querySelector('.rp-banner')!.innerHTML = siegeBanner(s, clock);
  each('[data-gate-until]', (button) => {
    const left = Number(button.dataset.gateUntil) - clock;
    if (left >= NEEDED.rampart) return;
    (button as HTMLButtonElement).disabled = true;
    setText(button, left > 0 ? `Moins de ${SECONDS.rampart} s · départ fermé` : 'Siège terminé');
  });
  const t = life.sites[c.id - 1];
  if (c.panel === 'focus' && t)
    each('[data-route-time]', (element) => {
      const army = ownArmy(s, Number(element.dataset.routeTime));
      if (army) setText(element, routeTime(s, army, t, clock));
    });
  each('[data-wm-until]', (element) => setText(element, remaining(Number(element.dataset.wmUntil), clock)));
  const army = followed(life);
  const bar = stage.querySelector<HTMLProgressElement>('.wm-pursuit > progress');
  if (army && bar) bar.value = clamp((clock - army.depart) / Math.max(1, army.due - army.depart), 0, 1);
  each('[data-wm-piloting]', (slot) => {
    const assaulting = ownArmy(s, Number(slot.dataset.wmPiloting));
    if (slot.querySelector('button') && (assaulting?.assault?.until ?? 0) - clock < NEEDED.assault)
      slot.innerHTML = assaulting ? pilot(assaulting, clock) : '';
  });
  const note = stage.querySelector('.wm-layer-note');
  if (note) setText(note, LAYER_NOTES[c.layer]);
}

const LAYER_NOTES = {
  infection: 'Le violet signale les foyers actifs. Touche un secteur pour consulter sa prévision.',
  terrain: 'Le relief et les bâtiments indiquent les ressources.',
  political:
    'Le vert turquoise délimite tes terres. Les deux couleurs restent visibles quand deux alliances partagent une frontière. Les numéros dorés suivent ton objectif.',
};
