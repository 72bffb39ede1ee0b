/** A guest's view of a city on the map: who lives there, the town as it stands, and a gift for an ally. */
import './panel.css';
import { isCalm } from '../../../shared/drawing/calm.ts';
import { esc } from '../../kit/markup.ts';
import { attributes, box, note, text } from '../../kit/pieces.ts';
import { shield } from '../../kit/shield.ts';
import { press, type Taps } from '../../kit/taps.ts';
import type { AllianceListing, CityVisit, PlayerSnapshot } from '../../snapshot.ts';
import type { MapChoices, VisitCamera } from '../choices.ts';
import { button, cityLevel, go } from '../markup.ts';
import type { CityPlace } from '../../ground/geometry.ts';
import { GIFT } from './tables.ts';

interface VisitOptions {
  /** The body of the visit panel, `wm-visit`. */
  body: HTMLElement;
  /** `target` is the city's commander, `visitCam` how it is looked at. */
  c: MapChoices;
  s: PlayerSnapshot;
  byId: Map<number, CityPlace>;
  groups: Map<number, AllianceListing>;
  mine?: { id: number } | null;
  /** Ends with the map's binding, and takes all listeners along. */
  signal: AbortSignal;
}

/**
 * Bounds that `zoomBy` keeps: from 2, a press on plus asks for 2.72 and gets 2.5.
 */
const [FARTHEST, NEAREST] = [0.32, 2.5];
const WHOLE = FARTHEST;
const HQ_ZOOM = 1.45;
/** A finger that moves less, in pixels, has tapped. */
const STEADY = 4;
/** Share of the canvas that the labels of the highest houses need above. */
const HEADROOM = 0.085;

/**
 * The label follows the same `v.help` that enables the button: while it is false, a city already
 * in `helped` is named as the reason before the daily limit is.
 */
function tools(q: CityPlace, v: CityVisit, s: PlayerSnapshot): string {
  const { helped, helpLeft } = s.world.field;
  const gift = v.help
    ? 'Envoyer de l’aide'
    : helped.includes(q.id)
      ? 'Aide envoyée aujourd’hui'
      : 'Limite quotidienne atteinte';
  const view = attributes({
    class: 'wm-visit-canvas',
    role: 'img',
    'aria-label': `Cité de ${q.name} en lecture seule. Glisse pour te déplacer et touche un bâtiment pour voir son niveau.`,
  });
  return [
    box(
      'wm-visit-view',
      `<canvas${view}></canvas>`,
      box(
        'wm-visit-tools',
        button({}, '', '−', { 'data-wm-vzoom': 0.72, 'aria-label': 'Éloigner la visite' }),
        button({}, '', '+', { 'data-wm-vzoom': 1.36, 'aria-label': 'Rapprocher la visite' }),
        button({}, '', 'QG', { 'data-wm-vhome': true }),
        button({}, '', 'Vue entière', { 'data-wm-vall': true }),
      ),
    ),
    '<p class="wm-building" aria-live="polite">Touche un bâtiment pour l’inspecter.</p>',
    box(
      'wm-aid',
      button({ wmHelp: true }, 'go wide', gift, { disabled: !v.help }),
      note(
        `${GIFT.food} vivres et ${GIFT.metal} métal offerts à la prochaine synchronisation. Il te reste ${helpLeft} envoi(s) aujourd’hui.`,
      ),
    ),
  ].join('');
}

/** The town that was shown last. */
let shown: { id: number; canvas: HTMLCanvasElement; signal: AbortSignal } | undefined;

/** Its canvas stays while snapshots replace the markup around it: a new one would begin with bare ground. */
function canvasOf(id: number, fresh: HTMLCanvasElement, signal: AbortSignal): HTMLCanvasElement {
  // Within one binding the last one still has its listeners.
  const canvas = shown?.id === id && shown.signal.aborted ? shown.canvas : fresh;
  // Moving the old element into the new markup keeps its pixels, which a fresh canvas lacks until
  // the renderer has loaded and painted.
  if (canvas !== fresh) fresh.replaceWith(canvas);
  shown = { id, canvas, signal };
  return canvas;
}

/** Fills the panel; answers what to call for each frame while it is open. */
export function visit({ body, c, s, byId, groups, mine, signal }: VisitOptions): () => void {
  const idle = (): void => {};
  const q = byId.get(c.target ?? 0);
  if (!q) {
    body.innerHTML = '<p>Cette cité ne figure plus sur la carte.</p>';
    return idle;
  }
  const self = q.id === s.player.id;
  const ally = !!mine && q.alliance === mine.id;
  // A snapshot may carry the visit of another city, so the ids must agree before its town is
  // shown.
  const v = ally && s.world.visit?.id === q.id ? s.world.visit : undefined;
  // The refusal stands unless a case below replaces it, in this order: a loaded visit, the own
  // city, an ally's founded city whose visit is not there yet.
  let main = text('', 'La visite est réservée aux cités fondées de ton alliance.');
  if (v) main = tools(q, v, s);
  else if (self) main = button({}, 'go wide', 'Entrer dans ma cité', { 'data-world-city': true });
  else if (ally && q.hq > 0) main = button({ wmRetry: true }, 'btn wide', 'Charger la visite');

  const bot = ally && s.social.alliance?.members.some((member) => member.id === q.id && member.bot);
  const house = groups.get(q.alliance);
  body.innerHTML = [
    box(
      'wm-identity',
      '<img src="/classic/frontier/outpost/hq.png" alt="">',
      box('', `<h3>${esc(q.name)}</h3><small>${cityLevel(q.hq)} · ${esc(house?.name ?? 'Sans alliance')}</small>`),
      house && shield(house.badge, house.color),
    ),
    main,
    box(
      'wm-pair',
      !self && !bot && button({}, 'btn', 'Message', { 'data-world-message': q.id }),
      button({ wmClose: true }, 'btn', 'Voir sur la carte'),
    ),
    go(q.sector, `Secteur ${q.sector} · ${q.x}, ${q.y}`),
  ].join('');
  if (!v) return idle;

  // One object, changed in place and held by the choices, so that pan, zoom and selection outlive
  // this markup.
  const camera: VisitCamera = (c.visitCam ??= { zoom: 1, panX: 0, panY: 0 });
  const canvas = canvasOf(v.id, body.querySelector('canvas')!, signal);
  // Does nothing until the art has loaded; the function answered below looks `paint` up at each
  // call and so finds the later one.
  let paint = idle;
  const art = Promise.all([
    import('../../../classic/frontier/art/town/renderer.ts'),
    import('../../../classic/frontier/art/town/grid.ts'),
    import('../../../classic/frontier/art/town/tables.ts'),
  ]);
  // Both handlers go to one `then`, so the second hears only of failed imports, not of an error
  // thrown by `open`.
  art.then(
    ([{ drawBase }, { buildingAt, cityPan, cityZoom, limitCityPan }, { cityLabel }]) => {
      // A later snapshot opens it itself.
      if (canvas.isConnected && !signal.aborted)
        open({ drawBase, buildingAt, cityPan, cityZoom, limitCityPan, cityLabel });
    },
    () => {
      if (canvas.isConnected)
        canvas.replaceWith('La vue illustrée est indisponible. Rouvre cette cité pour réessayer.');
    },
  );
  return () => paint();

  type Renderer = Pick<typeof import('../../../classic/frontier/art/town/renderer.ts'), 'drawBase'> &
    Pick<
      typeof import('../../../classic/frontier/art/town/grid.ts'),
      'buildingAt' | 'cityPan' | 'cityZoom' | 'limitCityPan'
    > &
    Pick<typeof import('../../../classic/frontier/art/town/tables.ts'), 'cityLabel'>;

  function open({ drawBase, buildingAt, cityPan, cityZoom, limitCityPan, cityLabel }: Renderer): void {
    const town = { ...v!, id: String(v!.id), plaza: { levels: v!.buildings } };
    const hq = v!.layout.hq;
    const reduced = isCalm();
    paint = () => {
      if (!canvas.clientWidth) return;
      // On a canvas 400 pixels high this leaves 34 free.
      const top = Math.round(canvas.clientHeight * HEADROOM);
      drawBase(canvas, town, { ...camera, reduced, top, bottom: 0, lang: 'fr' });
    };
    // Only what has a level in this city can be selected; for another id the old selection and its
    // text remain.
    const inspect = (id: string): void => {
      if (!Object.hasOwn(v!.buildings, id)) return;
      camera.selected = id;
      const name = cityLabel(id, 'fr') ?? '';
      body.querySelector('.wm-building')!.textContent = `${name} · Niveau ${v!.buildings[id]}`;
    };
    // `cityZoom` is handed the camera with the new zoom already stored, and the old zoom beside
    // it. The pan is limited after that, and painting comes last.
    const zoomBy = (factor: number): void => {
      const old = camera.zoom;
      camera.zoom = Math.min(NEAREST, Math.max(FARTHEST, old * factor));
      cityZoom(canvas, camera, old, 0, 0, false);
      limitCityPan(canvas, camera);
      paint();
    };
    const toHeadquarters = (): void => {
      if (hq) Object.assign(camera, cityPan(canvas, hq.x, hq.y));
    };

    paint();
    // The markup was just rebuilt with its opening sentence, so the level of the selected building
    // is written again.
    if (camera.selected) inspect(camera.selected);
    // Done once for a camera, so that later snapshots leave the player's own pan alone. A
    // headquarters at 15, 15 gives 0 and 0 and changes nothing; one at 20, 10 differs by 10, more
    // than 8, and is brought into view.
    if (!camera.initialized && hq) {
      camera.initialized = true;
      // One that lies well away from the middle comes into view first.
      if (Math.abs(hq.x - hq.y) > 8 || Math.abs(hq.x + hq.y - 30) > 14) {
        toHeadquarters();
        paint();
      }
    }

    const taps: Taps<void> = {
      // Attribute values are text, hence the conversion. From 1, minus gives 0.72, 0.52, 0.37 and
      // then stops at 0.32.
      wmVzoom: (_, factor) => zoomBy(Number(factor)),
      wmVall() {
        Object.assign(camera, { zoom: WHOLE, panX: 0, panY: 0 });
        paint();
      },
      wmVhome() {
        if (!hq) return;
        camera.zoom = HQ_ZOOM;
        // The pan is measured at the new scale.
        paint();
        toHeadquarters();
        inspect('hq');
        paint();
      },
    };
    const tools = body.querySelector('.wm-visit-tools')!;
    tools.addEventListener('click', ({ target }) => void press(taps, undefined, target), { signal });

    const fingers = new Map<number, { x: number; y: number }>();
    // Stays true until the next press, so that a release after a drag or a pinch inspects nothing.
    let dragged = false;
    const apart = (): number => {
      const [a, b] = [...fingers.values()];
      return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
    };
    const on = <K extends keyof HTMLElementEventMap>(type: K, act: (event: HTMLElementEventMap[K]) => void): void =>
      canvas.addEventListener(type, act, { signal });
    on('pointerdown', (event) => {
      // Once captured, a finger that slides off the canvas still sends its moves and its release
      // here.
      canvas.setPointerCapture(event.pointerId);
      fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      dragged = fingers.size > 1;
    });
    on('pointermove', (event) => {
      const last = fingers.get(event.pointerId);
      if (!last) return;
      const [dx, dy] = [event.clientX - last.x, event.clientY - last.y];
      // The stored place stays as it was, so slow moves add up: 3 pixels and 2 more in the same
      // direction make 5 and begin a drag.
      if (!dragged && Math.hypot(dx, dy) < STEADY) return;
      dragged = true;
      // Must be measured before the new place is stored, or the ratio would be 1. Fingers 100
      // apart that spread to 120 zoom by 1.2.
      const before = apart();
      fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      if (before) return zoomBy(apart() / before);
      camera.panX += dx;
      camera.panY += dy;
      // What is dragged beyond the town's edge need not be dragged back.
      limitCityPan(canvas, camera);
      paint();
    });
    on('pointercancel', ({ pointerId }) => fingers.delete(pointerId));
    on('pointerup', ({ pointerId, clientX, clientY }) => {
      // The deletion comes first in the condition, so it happens after drags too; a finger left in
      // the map would turn the next single one into a pinch.
      if (!fingers.delete(pointerId) || dragged) return;
      const id = buildingAt(canvas, clientX, clientY);
      if (!id) return;
      inspect(id);
      paint();
    });
    // Not added through `on`, since `preventDefault` needs a listener that is not passive.
    canvas.addEventListener(
      'wheel',
      (event) => {
        event.preventDefault();
        // A step of 100 zooms by about 0.86, one of -100 by about 1.16; within the bounds, both
        // together lead back to the start.
        zoomBy(Math.exp(-0.0015 * event.deltaY));
      },
      { passive: false, signal },
    );
  }
}
