/*
 * Feeds made-up pointer events to the gesture handlers and checks the map's camera, the selected
 * sector and the dialog. A helper keeps the handlers that the phone is asked to register, and the
 * tests call them by event type in the order in which a browser would send them.
 */
import { expect, test } from 'vitest';
import { closeZoom, showTab } from '../kit/navigation.ts';
import { testPhone } from './fixture.ts';
import { gestures } from './gestures.ts';

/** The world map on a canvas of 500 × 500 pixels, and fingers on it. */
function mapUnderFingers() {
  const { phone } = testPhone();
  const canvas = {
    clientWidth: 500,
    clientHeight: 500,
    dataset: { art: 'world' },
    closest: (selector: string) => (selector.includes('world') ? canvas : null),
    setPointerCapture: () => undefined,
    getBoundingClientRect: () => ({ left: 0, top: 0, width: 500, height: 500 }),
  };
  const handlers: Record<string, (event: object) => void> = {};
  // Has to be replaced before `gestures` runs, which takes `listen` from the phone right away. One
  // handler is kept per type.
  phone.listen = (type, handler) => void (handlers[type] = handler as (event: object) => void);
  phone.regions.scroll.querySelector = () => canvas as never;
  gestures(phone);
  showTab(phone, 'world');
  Object.assign(phone.mapCam, { zoom: closeZoom(phone), cx: 12.5, cy: 12.5 });
  const finger = (type: string, clientX: number, clientY: number, pointerId = 1) =>
    handlers[type]!({ type, pointerId, clientX, clientY, target: canvas });
  return { phone, finger };
}

test('a finger that wanders five pixels taps, at six it moves the map', () => {
  const { phone, finger } = mapUnderFingers();

  phone.tile = 0;
  finger('pointerdown', 250, 250);
  finger('pointermove', 255, 250);
  finger('pointerup', 255, 250);
  // The canvas centre lies in column 12 of row 12, and a row has 25 sectors: 312.
  const tapped = 12 + 12 * 25;
  expect(phone.tile).toBe(tapped);
  finger('pointerdown', 250, 250);
  // Sixty pixels to the right at 60 pixels a sector bring the centre one sector back, from 12.5 to
  // 11.5.
  finger('pointermove', 310, 250);
  finger('pointerup', 310, 250);
  // Three times the whole board's 20 pixels a sector.
  expect(phone.mapCam).toMatchObject({ cx: 11.5, cy: 12.5, freePan: true });
  expect(phone).toMatchObject({ tile: tapped, dialog: '' });
  finger('pointerdown', 250, 250);
  finger('pointercancel', 250, 250);
  expect(phone.tile).toBe(tapped);
});

test('the first tap selects, the second opens; from above it only comes closer', () => {
  const { phone, finger } = mapUnderFingers();

  const tap = () => {
    finger('pointerdown', 250, 250);
    finger('pointerup', 250, 250);
  };
  Object.assign(phone.mapCam, { zoom: 1 });
  tap();
  expect(phone.mapCam.zoom).toBe(3);
  expect(phone.dialog).toBe('');
  tap();
  expect(phone.dialog).toBe('intel');
});

test('two fingers hold the place between them and never tap', () => {
  const { phone, finger } = mapUnderFingers();

  phone.tile = 0;
  finger('pointerdown', 200, 250, 1);
  finger('pointerdown', 300, 250, 2);
  finger('pointermove', 100, 250, 1);
  // The fingers went from 100 to 200 pixels apart, which doubles the zoom of 3.
  expect(phone.mapCam.zoom).toBe(6);
  // The midpoint went from 250 to 200: the sector there stays under it.
  const sector = (zoom: number, cx: number, x: number) => cx + (x - 250) / (20 * zoom);
  expect(sector(6, phone.mapCam.cx, 200)).toBeCloseTo(sector(3, 12.5, 200) + 50 / (20 * 6), 6);
  // The finger that remains must not count as a tap when it lifts.
  finger('pointerup', 300, 250, 2);
  finger('pointerup', 100, 250, 1);
  expect(phone).toMatchObject({ tile: 0, dialog: '', gesture: null });
});
