/** Goods that the map itself gives and takes: a share comes out of the depot's gift, help lands on an ally's headquarters. */
import { clamp } from '../../../shared/arithmetic.ts';
import { bring } from '../../economy/goods.ts';
import { payFrom, type Spot } from '../../frame/gain.ts';
import { GIFT } from '../visit/tables.ts';
import { giftPlace, LID } from '../landscape/gift.ts';
import { type Life, scaleOf } from './life.ts';

export function takeShare(life: Life, id: string): void {
  const { canvas, c, s, sites, send } = life;
  const depot = s.world.depots.find((one) => one.id === id);
  const site = depot && sites[depot.sector - 1];
  if (site) {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    const { x, y } = giftPlace(site, site.id, s.world.frontier);
    const z = scaleOf(life);
    const spot = { x: left + width / 2 + (x - c.x) * z, y: top + height / 2 + (y - c.y) * z };
    // Under a panel nobody would see it open.
    if (document.elementFromPoint(spot.x, spot.y) === canvas) payFrom(spot, LID);
  }
  void send({ action: 'world.depot', id });
}

export async function help(life: Life): Promise<void> {
  const { c, send } = life;
  if (!c.target) return;
  const place = await headquarters(life);
  const answer = await send({ action: 'world.help', player: c.target });
  if (answer && place) bring(GIFT, place, { x: Math.max(8, place.x - 78), y: place.y - 74 });
}

/** Where the visited town shows its headquarters, or the edge behind which they lie. */
async function headquarters({ stage, s, c }: Life): Promise<Spot | undefined> {
  const canvas = stage.querySelector<HTMLCanvasElement>('.wm-visit-canvas');
  const plot = s.world.visit?.layout.hq;
  if (!canvas || !plot || !c.visitCam) return undefined;
  // The town's picture has brought it along.
  const { cityPan } = await import('../../../classic/frontier/art/town/grid.ts');
  const { panX, panY } = cityPan(canvas, plot.x, plot.y);
  const { left, top, width, height } = canvas.getBoundingClientRect();
  return {
    x: left + clamp(width / 2 + c.visitCam.panX - panX, 0, width),
    y: top + clamp(height / 2 + c.visitCam.panY - panY, 0, height),
  };
}
