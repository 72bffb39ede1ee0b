/** Runs in the browser: two busy seconds of each game of skill. */
import * as canyon from '../../../front/world/games/assault/renderer.ts';
import * as assault from '../../../front/world/games/assault/rules.ts';
import * as road from '../../../front/world/games/escort/renderer.ts';
import * as escort from '../../../front/world/games/escort/rules.ts';
import * as field from '../../../front/world/games/hunt/renderer.ts';
import * as hunt from '../../../front/world/games/hunt/rules.ts';
import * as gates from '../../../front/world/games/rampart/renderer.ts';
import * as rampart from '../../../front/world/games/rampart/rules.ts';
import * as nest from '../../../front/world/games/titan/renderer.ts';
import * as titan from '../../../front/world/games/titan/rules.ts';
import { frameTimes } from './frame-times.ts';

export type Game = 'assault' | 'escort' | 'hunt' | 'rampart' | 'titan';

const FRAMES = 120;
/** Steps of 50 ms at sixty frames a second. */
const steps = (frame: number): number => frame / 3;

/**
 * Each scene first plays the rules up to a busy moment, then times the drawing alone. Frames are
 * drawn in several rounds, and the first one many times before that, so a draw callback must get
 * its moment from the frame number and must not step the rules.
 */
export const scenes: Record<Game, (canvas: HTMLCanvasElement) => Promise<number[]>> = {
  async assault(canvas) {
    const run = assault.createRun(5, 'scout');
    while (run.tick < 106) assault.step(run, 0.5);
    assault.activate(run);
    const view = canyon.scene(canvas, { count: 7 });
    const fx = { tick: 104, x: 0.5, ok: true, missed: false, text: 'Porte +10' };
    // The run stays where it is while the drawn tick goes from 105 to almost 120, an eighth of a
    // tick a frame.
    const times = await frameTimes((i) => view.draw(run, 105 + i / 8, 0.5, 0.8, fx, false), FRAMES);
    view.close();
    return times;
  },

  async escort(canvas) {
    await road.artwork();
    Object.assign(canvas, { width: 720, height: 1060 });
    const gates = escort.course(3);
    const state = escort.initial();
    const trail = [state.x];
    // The trail begins with the place before the first step and gains one entry a step.
    while (state.tick < 80) trail.push(escort.step(state, gates, state.tick).x);
    return frameTimes((i) => {
      const tick = 80 + Math.floor(steps(i));
      // The state is copied with another tick, so the original stays as it was. Frame 4 is a third
      // into tick 81.
      const drive = { state: { ...state, tick }, gates, trail, phase: steps(i) % 1 };
      road.draw(canvas, { ...drive, rolled: 0, after: 0, calm: false, preview: false });
    }, FRAMES);
  },

  async hunt(canvas) {
    await field.load(false, [15]);
    Object.assign(canvas, { width: 720, height: 920 });
    const state = hunt.start(5, true, 'line', { id: 'a', name: 'A', level: 9, portrait: 15, skill: 'scout', power: 9 });
    const states: hunt.HuntState[] = [];
    while (state.tick < 190) {
      // All powers at once, in the middle of the fullest wave.
      hunt.step(state, 120 + (state.tick === 150 ? 256 + 1024 : 0));
      // Stepping changes the state in place, so each moment is kept as a deep copy; without it all
      // entries would show the last tick. The drawing reads entries 0 to 39, three frames each.
      if (state.tick > 145) states.push(structuredClone(state));
    }
    const showing = { slot: '0', preview: false, calm: false, practice: false, air: 'snow' } as const;
    return frameTimes((i) => field.draw(canvas, states[Math.floor(steps(i))]!, showing, steps(i) % 1), FRAMES);
  },

  async rampart(canvas) {
    await gates.load(false);
    const draw = gates.renderer(canvas, false);
    const state = rampart.start(1);
    while (state.tick < 40) rampart.step(state, 0);
    return frameTimes((i) => {
      // The feedback starts afresh every ten ticks, or thirty frames: frame 29 still has that of
      // tick 40, frame 30 gets that of tick 50.
      state.feedback = { tick: 40 + 10 * Math.floor(steps(i) / 10), lane: 3, kind: 'sealed' };
      draw(state, 40 + steps(i));
    }, FRAMES);
  },

  async titan(canvas) {
    await nest.load();
    const wave = titan.pattern(1)[0]!;
    return frameTimes((i) => {
      const now = 16 * i;
      // The start of the current 800 ms, so move and impact begin again every fifty frames: frame
      // 49 is at 784 ms and has 0, frame 50 has 800.
      const at = now - (now % 800);
      const impact = { lane: 1, points: 5, at };
      const frame = { wave, lane: 1, from: 0, moved: at, left: 1 - i / FRAMES, impact, now };
      nest.draw(canvas, { ...frame, over: false, beaten: false, calm: false });
    }, FRAMES);
  },
};
