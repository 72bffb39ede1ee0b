/** Small things that go on whether anybody plays or not: waves, smoke, birds. */
import { spot } from './atlas.ts';
import { noise } from './places.ts';
import { siteSize } from './sizes.ts';
import { lit } from './sky.ts';
import { near, type Stage } from './stage.ts';
import { isWater, waterKnown } from './water.ts';

/** From this scale on they can be seen. */
const SEEN_FROM = 4;
/** Map units that a wave has to itself, and the seconds from one to the next. */
const WAVE_ROOM = 8;
const WAVE_TIME = 5.5;
const FOAM = [242, 255, 253] as const;

/** Crests that rise, run a little and break. */
export function waves(stage: Stage): void {
  const { c, scene, X, Y, z, t, calm, width, height } = stage;
  if (calm || z < SEEN_FROM || !waterKnown()) return;
  const [w, h] = [width / z / 2, height / z / 2];
  const first = (middle: number, half: number): number => Math.floor((middle - half) / WAVE_ROOM);
  c.lineCap = 'round';
  c.lineWidth = Math.min(2.4, 0.9 + 0.1 * z);
  for (let j = first(scene.c.y, h); j <= (scene.c.y + h) / WAVE_ROOM; j++)
    for (let i = first(scene.c.x, w); i <= (scene.c.x + w) / WAVE_ROOM; i++) {
      const n = i * 71 + j * 1013;
      const turn = t / WAVE_TIME + noise(n);
      const age = turn % 1;
      // Each comes back in another place.
      const round = Math.floor(turn) % 97;
      const x = (i + noise(n + round)) * WAVE_ROOM + 2.2 * age;
      const y = (j + noise(n + round + 31)) * WAVE_ROOM;
      if (!isWater(x - 1.4, y) || !isWater(x + 1.6, y) || !isWater(x, y + 1.2)) continue;
      const reach = z * (0.35 + 0.55 * Math.sin(Math.PI * age));
      c.globalAlpha = 0.62 * Math.sin(Math.PI * age);
      c.strokeStyle = lit(stage, FOAM, X(x), Y(y));
      c.beginPath();
      c.moveTo(X(x) - reach, Y(y));
      c.quadraticCurveTo(X(x), Y(y) - 0.3 * reach, X(x) + reach, Y(y) + 0.16 * reach);
      c.stroke();
    }
  c.globalAlpha = 1;
}

/** Where each kind of site lets off smoke, as shares of its size from its middle. */
const CHIMNEYS: Record<string, [x: number, y: number, color: readonly [number, number, number]]> = {
  Raffinerie: [0.02, -0.4, [216, 211, 207]],
  Centrale: [0.02, -0.42, [244, 251, 255]],
  Mine: [-0.06, -0.3, [203, 191, 174]],
};

export function smoke(stage: Stage, seen: number[]): void {
  const { c, scene, X, Y, z, t, calm } = stage;
  if (calm || z < SEEN_FROM + 1) return;
  for (const id of seen) {
    const place = scene.places[id - 1]!;
    const chimney = Object.hasOwn(CHIMNEYS, place.name) ? CHIMNEYS[place.name]! : undefined;
    if (!chimney || id % 2) continue;
    const size = siteSize(scene, place, z);
    const [x, y] = [X(place.x) + chimney[0] * size, Y(place.y) + chimney[1] * size];
    const color = lit(stage, chimney[2], x, y);
    for (let i = 0; i < 4; i++) {
      const k = (0.16 * t + i / 4 + noise(id)) % 1;
      const r = size * (0.05 + 0.13 * k);
      spot(c, x + size * 0.22 * k * k, y - size * 0.42 * k, r, r, color, 0.75 * (1 - k) * Math.min(1, 6 * k));
    }
  }
}

const FLOCKS = 3;
/** Flocks cross a field of this many map units, over and over. */
const SKY_ROOM = 190;

/** A few birds with their shadows far below. */
export function birds(stage: Stage): void {
  const { c, scene, z, t, calm, width, height } = stage;
  if (calm || z < SEEN_FROM) return;
  const wrap = (v: number): number => ((v % SKY_ROOM) + SKY_ROOM) % SKY_ROOM;
  const k = Math.min(1.5, 0.5 + z * 0.06);
  c.lineCap = c.lineJoin = 'round';
  for (let flock = 0; flock < FLOCKS; flock++) {
    const speed = 2.4 + noise(flock) * 1.4;
    const left = wrap(noise(flock + 3) * SKY_ROOM + speed * t - scene.c.x + SKY_ROOM / 2) - SKY_ROOM / 2;
    const top = wrap(noise(flock + 8) * SKY_ROOM + 0.5 * speed * t - scene.c.y + SKY_ROOM / 2) - SKY_ROOM / 2;
    for (let i = 0; i < 5; i++) {
      const x = width / 2 + left * z - (i + 1) * 9 * k;
      const y = height / 2 + top * z + (i % 2 ? 1 : -1) * Math.ceil(i / 2) * 8 * k + 3 * Math.sin(t + i);
      if (!near(stage, x, y, 40)) continue;
      spot(c, x + 16 * k, y + 34 * k, 5 * k, 2.4 * k, '#10233f', 0.4);
      const flap = 3.4 * Math.sin(7 * t + 1.7 * i + flock) * (Math.sin(0.7 * t + i) > -0.3 ? 1 : 0.2);
      for (const [lineWidth, color] of [
        [3.2, '#1c2a4a'],
        [1.6, '#ffffff'],
      ] as const) {
        c.lineWidth = lineWidth * k;
        c.strokeStyle = color;
        c.beginPath();
        c.moveTo(x - 6 * k, y - flap * k);
        c.quadraticCurveTo(x - 2.5 * k, y - 1.6 * k, x, y);
        c.quadraticCurveTo(x + 2.5 * k, y - 1.6 * k, x + 6 * k, y - flap * k);
        c.stroke();
      }
    }
  }
}
