import { afterEach, expect, test, vi } from 'vitest';
import type { Context } from '../../../shared/drawing/canvas.ts';
import { type Label, looks, placeLabels } from './labels.ts';
import type { Stage } from './stage.ts';

afterEach(() => void vi.restoreAllMocks());

/** A canvas that notes which words were written, and how strongly. Countdowns are never kept as pictures. */
function paper() {
  const written: Record<string, number> = {};
  // Only reading is caught: what the code sets, such as `globalAlpha`, lands in the state and is
  // read back there. Unknown names give a function that does nothing.
  const c = new Proxy({ globalAlpha: 1 } as Record<string, unknown>, {
    get(state, name) {
      if (name === 'measureText') return (text: string) => ({ width: 7 * text.length });
      if (name === 'fillText') return (text: string) => void (written[text] = state.globalAlpha as number);
      return name in state ? state[name as string] : () => {};
    },
  }) as unknown as Context;
  return { c, written };
}

const label = (text: string, x: number, more: Partial<Label> = {}): Label => ({
  text,
  x,
  y: 100,
  size: 12,
  look: looks.foe,
  priority: 8,
  target: 7,
  ...more,
});

test('names come and go softly, also where several belong to one land, and stay whole at the edge', () => {
  let now = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const frame = (labels: Label[], calm = false) => {
    const { c, written } = paper();
    const stage = { c, labels, hits: [], width: 600, height: 400, ratio: 2, calm } as unknown as Stage;
    placeLabels(stage);
    // Each frame is 110 ms after the last, which the expected values treat as half a fade.
    now += 110;
    return { written, hits: stage.hits };
  };
  const armies = () => [label('A 0:01', 100), label('B 0:02', 300)];
  // An empty calm frame comes first, so that the armies have an earlier frame to fade in from.
  frame([], true);
  expect(frame(armies()).written).toEqual({ 'A 0:01': 0.5, 'B 0:02': 0.5 });
  expect(frame(armies()).written).toEqual({ 'A 0:01': 1, 'B 0:02': 1 });
  // A more important one takes the place of the second.
  const crowd = () => [...armies(), label('C 0:03', 310, { priority: 9, target: 8 })];
  // 10 px apart, B and C cannot both stay, so one goes while the other comes.
  expect(frame(crowd()).written).toEqual({ 'A 0:01': 1, 'B 0:02': 0.5, 'C 0:03': 0.5 });
  expect(frame(crowd()).written).toEqual({ 'A 0:01': 1, 'C 0:03': 1 });
  expect(frame(armies(), true).written).toEqual({ 'A 0:01': 1, 'B 0:02': 1 });

  // Six characters are 42 px wide; centred on 590 the text would reach 611.
  const [hit] = frame([label('A 0:01', 590)], true).hits;
  expect(hit!.x + hit!.w / 2).toBeLessThanOrEqual(600);
});
