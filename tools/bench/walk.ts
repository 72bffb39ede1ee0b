/** Goes through every screen of a commander in mid-season, round after round, and tells what the page holds. */
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import { SECTIONS } from '../../classic/frontier/phone/guide/tables.ts';
import { openBrowser, PHONE, signIn, startGame } from '../../tests/browser/game.ts';
import { midSeason } from '../play/board.ts';

/** A button's action and its id. */
type Press = [action: string, id: string];

/** Bytes. */
interface Held {
  canvases: number;
  pictures: number;
}

/** Screens that a player opens between two looks at what is held. */
const STEP = 8;
const TABS: Press[] = ['world', 'heroes', 'season', 'alliance', 'base'].map((id) => ['tab', id]);

/** What the host would send of a city in mid-season: a page that gets nothing else stands still. */
export function standingCity(): string {
  const world = midSeason(3, 0);
  tick(world, 5);
  const seat = { ...view(world, world.players[0]!.id), battles: [] };
  return JSON.stringify({ varrowFrame: { seq: 1, removed: [], privateRemoved: [] }, campaign: 'board', ...seat });
}

export async function* walk(rounds: number, dwell: number): AsyncGenerator<Held & { last: string }> {
  const frame = standingCity();
  const screens = SECTIONS.flatMap(({ places }) => places).map(({ id }): Press => ['gdVisit', id]);
  const [game, browser] = await Promise.all([startGame(), openBrowser()]);
  try {
    const page = await browser.newPage({ viewport: PHONE, deviceScaleFactor: 2 });
    await page.addInitScript('globalThis.__name = (target) => target');
    await page.addInitScript(watch);
    await page.routeWebSocket('**/classic/socket', (phone) => phone.onMessage(() => phone.send(frame)));
    const session = await page.context().newCDPSession(page);
    await signIn(page, game.url, 'Ann');
    await page.locator('canvas[data-art="base"]').waitFor();
    for (let round = 0; round < rounds; round++) {
      for (let i = 0; i < screens.length; i += STEP) {
        const tab = TABS[(i / STEP) % TABS.length]!;
        const presses = screens.slice(i, i + STEP);
        await page.evaluate(visit, { presses: [...presses, tab], dwell });
        await session.send('HeapProfiler.collectGarbage');
        yield { ...((await page.evaluate('held()')) as Held), last: `${tab[1]} after ${presses.at(-1)!.join(' ')}` };
      }
    }
  } finally {
    await browser.close();
    await game.close();
  }
}

/** Runs in the page before its own scripts: remembers every canvas and every decoded picture as long as they live. */
function watch(): void {
  type Surface = { width: number; height: number };
  const canvases = new Set<WeakRef<Surface>>();
  const pictures = new Set<WeakRef<Surface>>();
  const seen = new WeakSet<Surface>();
  const note = <T extends Surface>(list: Set<WeakRef<Surface>>, made: T): T => {
    if (!seen.has(made)) list.add(new WeakRef(made));
    seen.add(made);
    return made;
  };
  const context = HTMLCanvasElement.prototype.getContext;
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...words: unknown[]) {
    note(canvases, this);
    return context.apply(this, words as never);
  } as typeof context;
  const decode = createImageBitmap;
  globalThis.createImageBitmap = (async (...words: Parameters<typeof decode>) =>
    note(pictures, await decode(...words))) as typeof decode;

  const sum = (list: Set<WeakRef<Surface>>): number => {
    let total = 0;
    for (const ref of list) {
      const surface = ref.deref();
      if (surface) total += 4 * surface.width * surface.height;
      else list.delete(ref);
    }
    return total;
  };
  Object.assign(globalThis, {
    held(): Held {
      return { canvases: sum(canvases), pictures: sum(pictures) };
    },
  });
}

/** Runs in the page: opens screens as their buttons do, each from the city. */
export async function visit({ presses, dwell }: { presses: Press[]; dwell: number }): Promise<void> {
  const phone = document.querySelector<HTMLElement>('#city')!;
  const press = (act: string, id: string): void => {
    const button = document.createElement('button');
    Object.assign(button.dataset, { act, id });
    phone.append(button);
    button.click();
    button.remove();
  };
  for (const [action, id] of presses) {
    press('close', '');
    press('base', '');
    press(action === 'tab' ? id : action, action === 'tab' ? '' : id);
    await new Promise((resolve) => setTimeout(resolve, dwell));
  }
}
