/*
 * Draws the state of the town's defence around its headquarters: guards at both sides, then the
 * dome of a shield, then the alarm over both. `defend` moves the origin to the headquarters, and
 * the helpers rely on that. Without a defence nothing is drawn.
 */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { glow, lettering, loopWork, sprite } from './drawing.ts';
import type { TownDefense } from './renderer.ts';

/** Guards, shield and dangers around the headquarters at (x, y). */
export function defend(c: Context, x: number, y: number, t: number, defense: TownDefense | undefined): void {
  if (!defense) return;
  const { guards, shield, danger, assault } = defense;
  c.save();
  c.translate(x, y);
  // One figure for every five guards or part of five, eight at most: 12 guards give three. They
  // alternate left and right, and each further pair stands 13 wider and 13 higher.
  for (let i = 0; i < Math.min(8, Math.ceil(guards / 5)); i++) {
    const row = Math.floor(i / 2);
    const at = (i % 2 ? 1 : -1) * (76 + 13 * row);
    glow(c, at, 35 - 13 * row, 22, '#7dffd0', 0.7);
    sprite(c, 'units', i % 4, at, 35 - 13 * row, 36);
  }
  if (shield) dome(c);
  if (danger || assault) alarm(c, t, assault);
  c.restore();
}

function dome(c: Context): void {
  const air = c.createRadialGradient(0, -55, 40, 0, -55, 135);
  air.addColorStop(0, '#8ff4ff0a');
  air.addColorStop(0.75, '#6fe9ff2e');
  air.addColorStop(1, '#7df3ff8c');
  c.fillStyle = air;
  c.beginPath();
  c.ellipse(0, -55, 135, 121, 0, 0, 2 * Math.PI);
  c.fill();
  c.lineWidth = 2.5;
  c.strokeStyle = '#b9fbffb3';
  c.stroke();
  c.beginPath();
  c.moveTo(0, -181);
  c.lineTo(21, -173);
  c.lineTo(21, -155);
  c.quadraticCurveTo(19, -141, 0, -132);
  c.quadraticCurveTo(-19, -141, -21, -155);
  c.lineTo(-21, -173);
  c.closePath();
  c.fillStyle = '#1e78c8';
  c.fill();
  c.lineWidth = 3;
  c.strokeStyle = '#e6fdff';
  c.stroke();
  c.fillStyle = '#e6fdff';
  c.fillRect(-2.5, -172, 5, 30);
  c.fillRect(-11, -163, 22, 5);
}

function alarm(c: Context, t: number, assault: boolean): void {
  const pulse = (1 + Math.sin(4 * t)) / 2;
  const color = assault ? '#ff4b3e' : '#ffa235';
  c.lineWidth = 4 + 3 * pulse;
  c.strokeStyle = color;
  c.setLineDash([29, 13]);
  c.lineDashOffset = -24 * t;
  c.beginPath();
  c.ellipse(0, 0, 146, 72, 0, 0, 2 * Math.PI);
  c.stroke();
  // Back to solid lines before `lettering`, whose outline would otherwise be dashed as well.
  c.setLineDash([]);
  glow(c, 0, -158, 46, color, 0.8);
  lettering(c, '!', 0, -158, 49, color);
  if (!assault) return;
  for (let j = 0; j < 5; j++) {
    // Each burst jumps to another place when it starts again.
    const phase = 1.2 * t + 0.73 * j;
    const f = loopWork(phase);
    // The whole part of the phase holds the place still during one burst and turns it by 2.4
    // radians for the next. The jump goes unseen, since fire and smoke have faded to nothing by
    // then.
    const angle = Math.floor(phase) * 2.4 + 5 * j;
    const x = 83 * Math.cos(angle);
    const y = -45 + 51 * Math.sin(angle);
    glow(c, x, y, 48 * (1 - f), '#ff7b2e');
    glow(c, x, y, 26 * (1 - f), '#ffe66b');
    glow(c, x, y - 75 * f, 12 + 16 * f, '#3d3a44', 0.8 * (1 - f));
  }
}
