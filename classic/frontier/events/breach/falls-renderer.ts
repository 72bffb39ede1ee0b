/**
 * What is left of the enemies, and how waves come. Strong defenders strike an enemy in the moment in which it leaves its
 * portal, where nobody has seen it yet: its body is thrown down the road, and the ground remembers it for a while.
 */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { figure, gleam, lay, PLUM, soft, still } from '../../../../shared/drawing/stage/canvas.ts';
import { noise, say } from '../../../../shared/drawing/stage/marks.ts';
import { picture } from '../../../../shared/drawing/stage/pictures.ts';
import { heightOf } from './field-renderer.ts';
import type { BreachEnemy } from './records.ts';
import type { Shot } from './renderer.ts';
import { FALL, LANES, REGIONS, WAVE, WAVES } from './tables.ts';

/** An enemy that was struck down; `at` is play time. */
export interface Fall {
  at: number;
  lane: number;
  /** Progress where it was struck, and where its body lands. */
  y: number;
  to: number;
  /** Where that is beside the middle of the road, as a share of its width. */
  slot: number;
  kind: number;
  boss: boolean;
}

/** Takes note of who fell since the last snapshot; the host tells only where. */
export function witness({ b, memory }: Shot): void {
  if (b.time === memory.told) return;
  const gone = memory.enemies.filter((e) => !b.enemies.some(({ id }) => id === e.id));
  const region = (b.wave + b.tier - 2) % REGIONS;
  b.effects.forEach(({ kind, at, lane, y }, i) => {
    if (kind !== 'kill' || at <= memory.told) return;
    const victim = gone.find((e) => e.lane === lane && y >= e.y && y - e.y < FALL.near);
    if (victim) gone.splice(gone.indexOf(victim), 1);
    const luck = noise(7 * at + i);
    const seen: Pick<BreachEnemy, 'kind' | 'boss'> = victim ?? { kind: 2 * region + Number(luck < 0.25), boss: false };
    const far = y < FALL.portal ? FALL.far + FALL.spread * luck : y + FALL.near / 3;
    memory.falls.push({
      at,
      lane,
      y,
      to: far,
      slot: 0.5 * (noise(3 * at + i) - 0.5),
      kind: seen.kind,
      boss: seen.boss,
    });
  });
  memory.told = b.time;
  memory.enemies = b.enemies;
  memory.falls = memory.falls.filter(({ at }) => b.time - at < FALL.scar).slice(-FALL.most);
}

/** Burnt ground with a few splinters that shine. */
const scar = () =>
  still('scar', 56, 30, (q) => {
    q.scale(28, 14);
    const burnt = q.createRadialGradient(0, 0, 0, 0, 0, 1);
    burnt.addColorStop(0, '#2c1838a8');
    burnt.addColorStop(0.6, '#3a224660');
    burnt.addColorStop(1, '#3a224600');
    q.fillStyle = burnt;
    q.fillRect(-1, -1, 2, 2);
    for (let i = 0; i < 7; i++) {
      const [x, y] = [0.62 * Math.cos(2.4 * i) * noise(i), 0.6 * Math.sin(2.4 * i) * noise(i + 2)];
      q.fillStyle = i % 2 ? '#e9a8ff' : '#b072ff';
      q.beginPath();
      q.moveTo(x, y - 0.3);
      q.lineTo(x + 0.06, y);
      q.lineTo(x, y + 0.1);
      q.lineTo(x - 0.06, y);
      q.fill();
    }
  });

/** The scars first, then the bodies: in the air, in their dust, and gone. */
export function falls(shot: Shot): void {
  const { c, memory, now, toX, toY, scale, calm } = shot;
  for (const { at, lane, to, slot, boss } of memory.falls) {
    const age = now - at - (calm ? 0 : FALL.thrown);
    if (age < 0) continue;
    const size = (boss ? 110 : 58) * scale;
    c.globalAlpha = clamp((FALL.scar - age) / 4, 0, 1);
    c.drawImage(scar().picture, toX(lane, slot) - size / 2, toY(to) - size / 4, size, size / 2);
  }
  c.globalAlpha = 1;
  for (const fall of memory.falls) if (now - fall.at >= 0 && now - fall.at < FALL.lies) body(shot, fall);
}

/** Whoever lies on the ground has lost his colours, so that nobody takes him for a walker. */
const ASHEN = '#5d4a5cd8';

function body(shot: Shot, { at, lane, y, to, slot, kind, boss }: Fall): void {
  const { c, now, toX, toY, calm } = shot;
  const age = now - at;
  const part = calm ? 1 : Math.min(1, age / FALL.thrown);
  const progress = y + (to - y) * part;
  const full = Math.round(heightOf(shot, boss) * 1.03);
  const x = toX(lane, slot * part);
  const ground = toY(progress);
  const settled = (age - FALL.thrown) / 0.6;
  const dust = full * (0.3 + 0.3 * settled);
  if (!calm && settled >= 0 && settled < 1) soft(c, x, ground, 1.4 * dust, 0.5 * dust, '#e9cfa0', 1 - settled, true);
  const sheet = boss ? 'wardens' : 'mobs';
  if (!picture(sheet)) return;
  const side = slot < 0 ? -1 : 1;
  // Small ones turn over once in the air; a guardian only falls.
  const turn = boss ? 1.5 : 1.5 + 2 * Math.PI;
  const grown = 0.84 + 0.19 * progress;
  const middle = (0.45 - 0.28 * part) * full + 0.55 * full * Math.sin(Math.PI * part);
  const alpha = clamp((FALL.lies - age) / 0.9, 0, 1);
  if (part === 1) soft(c, x, ground, 0.5 * full, 0.14 * full, PLUM, 0.5 * alpha);
  c.save();
  c.translate(x, ground - grown * middle);
  c.rotate(side * turn * part);
  c.scale(grown, grown);
  const pose = { flash: age < 0.1 ? 0.8 : 0, alpha, shadow: 0, dye: part === 1 ? ASHEN : '' };
  figure(c, sheet, kind % (boss ? REGIONS : 2 * REGIONS), 0, 0.45 * full, full, pose);
  c.restore();
}

/** Light out of a portal when somebody comes through, alive or not. */
export function flashes(shot: Shot): void {
  const { c, b, memory, t, now, lane: width, h, toX, calm } = shot;
  if (calm) return;
  const r = Math.min(0.3 * width, 0.11 * h);
  const flash = (lane: number, age: number): void => {
    const part = age / FALL.flash;
    if (part < 0 || part >= 1) return;
    gleam(c, toX(lane), 0.07 * h, r * (1 + 0.9 * part), '#ffffff', 0.95 * (1 - part), 0.8);
    gleam(c, toX(lane), 0.1 * h, r * (1.5 + 1.2 * part), '#e58aff', 0.8 * (1 - part), 0.7);
  };
  for (const { id, lane } of b.enemies) flash(lane, t - memory.tracks.get(id)!.since);
  for (const { lane, y, at } of memory.falls) if (y < FALL.portal) flash(lane, now - at);
}

/** The next wave, as shadows that gather in the portals. */
export function gathering({ c, b, now, t, toX, h, lane, calm }: Shot): void {
  const left = b.next - now;
  if (b.wave >= WAVES || left > FALL.gather || left < 0 || !picture('mobs')) return;
  const near = 1 - left / FALL.gather;
  const region = (b.wave + b.tier - 1) % REGIONS;
  const size = Math.round(Math.min(0.4 * lane, 0.115 * h));
  for (let k = 0; k < LANES; k++)
    for (const side of [0, 1]) {
      const cell = 2 * region + side;
      const shade = still(`shade ${cell} ${size}`, 1.4 * size, 1.4 * size, (q) => {
        figure(q, 'mobs', cell, 0, 0.5 * size, size, { shadow: 0 });
        q.globalCompositeOperation = 'source-atop';
        q.fillStyle = `${PLUM}d8`;
        q.fillRect(-size, -size, 2 * size, 2 * size);
      });
      const sway = calm ? 0 : 2.5 * Math.sin((5 + 5 * near) * t + k + 2 * side);
      c.globalAlpha = 0.3 + 0.6 * near;
      lay(c, shade, toX(k) + (side - 0.5) * 0.32 * lane + sway, 0.075 * h);
    }
  c.globalAlpha = 1;
}

/** Calls out a wave when it opens. */
export function call({ c, b, now, w, h, lang, scale, calm }: Shot): void {
  const age = b.wave ? now - (b.next - WAVE) : -1;
  if (age < 0 || age > FALL.called) return;
  const into = calm ? 1 : clamp(age / 0.16, 0, 1);
  const alpha = clamp((FALL.called - age) / 0.3, 0, 1);
  const guarded = b.wave % 5 === 0;
  const color = guarded ? '#8a1f2c' : '#3a1d6e';
  const ribbon = still(`ribbon ${Math.round(w)} ${color}`, w, 64, (q) => {
    const fade = q.createLinearGradient(-w / 2, 0, w / 2, 0);
    fade.addColorStop(0, `${color}00`);
    fade.addColorStop(0.22, `${color}e8`);
    fade.addColorStop(0.78, `${color}e8`);
    fade.addColorStop(1, `${color}00`);
    q.fillStyle = fade;
    q.fillRect(-w / 2, -26, w, 52);
  });
  c.globalAlpha = into * alpha;
  lay(c, ribbon, w / 2, 0.36 * h);
  c.globalAlpha = 1;
  const text = `${lang === 'en' ? 'Wave' : 'Vague'} ${b.wave}/${WAVES}`;
  const size = Math.round(30 * scale);
  say(c, text, w / 2, 0.36 * h + 0.34 * size, size, guarded ? '#ffb46a' : '#f0c8ff', {
    alpha,
    scale: 1.5 - 0.5 * into,
  });
}
