/*
 * Plays a whole siege in a game world, then has a browser page film its combat and reports the
 * median of the times that come back. The world is driven here by ticks and player orders, before
 * any measuring; just the resulting combat object is handed to the page. The page is closed even
 * when filming fails.
 */
import type { SiegeCombat } from '../../classic/frontier/battles/siege/rules.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import { send, settledBoard } from '../play/board.ts';
import { dice } from '../play/dice.ts';
import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';

const SEED = 3;
const HEROES = ['rex', 'luna', 'nyx', 'volt', 'odin', 'titan', 'atlas', 'echo'];

/** Script and canvas calls of a frame of the siege film, at a phone's size. */
export async function* figures(): AsyncGenerator<Figure> {
  const { page, close } = await canvasPage();
  try {
    const times = await page.evaluate(play, siege());
    yield {
      name: 'siege film, three armies against three: median frame',
      value: quantile(times, 0.5),
      unit: 'ms',
      most: 8,
    };
  } finally {
    await close();
  }
}

/** Three allies with large armies before a headquarters that two others guard; everybody gives an order. */
function siege(): SiegeCombat {
  const w = settledBoard(SEED, dice(SEED));
  w.players.forEach((p, i) => {
    p.troops = 900;
    p.shieldUntil = 0;
    // Offsets 3 and 5 wrap round the eight names, so no formation repeats a hero: index 6 gets
    // atlas, luna and volt.
    p.formations[0] = [HEROES[i]!, HEROES[(i + 3) % 8]!, HEROES[(i + 5) % 8]!];
    for (const hero of p.formations[0]) p.heroes[hero] ||= 5;
  });
  const [first, second, third, , home, ...guards] = w.players;
  for (const { id } of guards.slice(0, 2)) send(w, id, { type: 'reinforce', tile: home!.home, army: 0, count: 300 });
  tick(w, 400);
  send(w, first!.id, { type: 'rally', tile: home!.home, army: 0, count: 450 });
  const rally = w.rallies.at(-1)!;
  for (const { id } of [second!, third!]) send(w, id, { type: 'joinRally', id: rally.id, army: 0, count: 450 });
  while (!rally.combat) tick(w, 0.5);
  const { combat } = rally;
  // The rally leaves the list when it ends, so its combat is taken out before this loop and
  // outlives it.
  while (w.rallies.includes(rally)) {
    tick(w, 0.5);
    for (const { id } of w.players) send(w, id, { type: 'siegeOrder', id: rally.id, order: 'press' });
  }
  return combat;
}

/** Runs in the page. */
async function play(combat: SiegeCombat): Promise<number[]> {
  // The function runs without this module's scope, so the scene is imported inside the page, by an
  // address that the page's server resolves.
  const address = '/tools/bench/scenes/siege.ts';
  const { film } = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/siege.ts');
  const canvas = document.querySelector('canvas')!;
  canvas.style.height = '43vh';
  return film(canvas, combat);
}
