/** Runs in the browser: the fullest duel of heroes, five against five, all powers and heirlooms in use. */
import { frame, opponent } from '../../../classic/frontier/events/league/engine.ts';
import type { ArenaMatch } from '../../../classic/frontier/events/league/records.ts';
import { paintArena } from '../../../classic/frontier/events/league/renderer.ts';
import { HEROES } from '../../../classic/frontier/ground/vocabulary.ts';
import { frameTimes } from './frame-times.ts';

const FRAMES = 120;
/** The gauges are full for the first time. */
const START = 55;

export function duel(canvas: HTMLCanvasElement): Promise<number[]> {
  const team = (...heroes: string[]) => opponent(28, { heroes: HEROES }, heroes).map((u) => ({ ...u, heir: 12 }));
  const game: ArenaMatch = {
    id: 'bench',
    ids: ['a', null],
    names: ['A', ''],
    stage: 28,
    start: 0,
    teams: [team('bram', 'nova', 'iris', 'nyx', 'luna'), team('titan', 'rook', 'jade', 'prism', 'volt')],
    log: [{ t: 1, side: 0, kind: 'focus', slot: 1 }],
  };
  // A tick of a tenth of a second at sixty frames a second.
  return frameTimes((i) => {
    const time = START + i / 6;
    paintArena(canvas, game, frame(game, time), time, 0, 1);
  }, FRAMES);
}
