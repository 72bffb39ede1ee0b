import type { Context } from '../../../../../shared/drawing/canvas.ts';
import { vehicleLights } from '../../sky/lights.ts';
import { loopWork, sprite } from '../drawing.ts';

/** Cells of the `citizens` sheet from here on are cars. */
const CARS = 4;

/** A walker or a car. */
export interface Figure {
  /** Where it stands, in world units. */
  x: number;
  y: number;
  /** Direction on the screen, −1 or 1 each. */
  dx: number;
  dy: number;
  moving: boolean;
  /** Shifts its steps. */
  seed: number;
  /** Cell of the `citizens` sheet: 0 to 3 walk, 4 to 11 drive. */
  citizen: number;
  size: number;
}

/** A soft round shadow under somebody's feet. */
export function footShadow(c: Context, x: number, y: number, rx: number, ry: number): void {
  c.fillStyle = '#12182a47';
  c.beginPath();
  c.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
  c.fill();
}

/** Draws a walker or a car; `lamps` is the strength of a car's lights. */
export function citizen(c: Context, figure: Figure, t: number, detail: boolean | number, lamps = 0): void {
  const { size, moving } = figure;
  const car = figure.citizen >= CARS;
  const stride = t * (car ? 12 : 9) + figure.seed;
  const step = Math.sin(stride);
  const bounce = moving ? (car ? 0.35 * step : 1.5 * Math.abs(step)) : 0;
  c.save();
  c.translate(figure.x, figure.y);
  footShadow(c, 0, 0, (car ? 0.37 : 0.2) * size, (car ? 0.15 : 0.09) * size);
  if (detail && car && moving) dust(c, figure, t);
  c.scale(figure.dx, 1);
  if (moving && !car) c.rotate(0.055 * step);
  sprite(c, 'citizens', figure.citizen, 0, -(car ? 0.28 : 0.38) * size - bounce, size);
  if (detail && car && lamps > 0) vehicleLights(c, figure, lamps);
  c.restore();
}

/** Three puffs behind a moving car. */
function dust(c: Context, { dx, dy }: Figure, t: number): void {
  c.fillStyle = '#e9d6b0';
  for (let i = 0; i < 3; i++) {
    const f = loopWork(1.7 * t + i / 3);
    c.globalAlpha = 0.2 * (1 - f);
    c.beginPath();
    c.arc(-dx * (12 + 16 * f), -dy * (5 + 10 * f), 2 + 4 * f, 0, 2 * Math.PI);
    c.fill();
  }
  c.globalAlpha = 1;
}

/** The soldiers of the parade square, who march to and fro every eight seconds. */
export function parade(c: Context, x: number, y: number, count: number, t: number): void {
  const phase = (t * Math.PI) / 4;
  const pace = Math.abs(Math.cos(phase));
  for (let i = 0; i < Math.min(9, count); i++) {
    const a = i % 3;
    const b = Math.floor(i / 3);
    const step = Math.sin(6 * t + 0.19 * i);
    c.save();
    c.translate(x + 26 * (a - b) + 13 * Math.sin(phase), y + 15 * (a + b - 2) + 8 + 7 * Math.sin(phase));
    footShadow(c, 0, 0, 10, 4.5);
    c.scale(Math.cos(phase) < 0 ? -1 : 1, 1);
    c.rotate(0.055 * pace * step);
    sprite(c, 'units', (i + 1) % 4, 0, -0.38 * 51 - 3 * pace * Math.abs(step), 51);
    c.restore();
  }
}
