/** The card over a siege that names the deed of the moment. */
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { lay, still } from '../../../../shared/drawing/stage/canvas.ts';
import { bar, say } from '../../../../shared/drawing/stage/marks.ts';
import { portrait } from '../../art/town/life/people.ts';
import { heroes } from '../../art/town/tables.ts';
import type { CombatEvent, SiegeCombat } from '../../battles/siege/rules.ts';
import { SIEGE_SKILLS } from '../../battles/siege/tables.ts';
import { ORDERS } from '../../battles/tactics/tables.ts';
import { PAIRS } from '../../progression/prestige/tables.ts';
import { own } from '../kit/lookups.ts';
import { lang, n, t } from '../kit/text.ts';
import { GOLD, JAM, tint, WARM } from './effects.ts';
import { card, ease, RECENT, type Space } from './formation.ts';

/** A hero and the commander whom it fights for. */
interface Face {
  hero: string;
  id: string;
}

/** That commander shows the hero in ceremonial dress. */
const ceremonial = (combat: SiegeCombat, { hero, id }: Face): boolean =>
  [...combat.attackers, ...combat.defenders].some(
    (unit) => unit.id === id && unit.heroes.includes(hero) && !!unit.ceremony?.includes(hero),
  );

/**
 * The index of a hero in `heroes` picks one of these three sheets, so the order of that table
 * matters: 0 to 5 take the first, 6 to 17 the second, 18 and above the third.
 */
const SHEETS = ['heroes', 'champions', 'paragons'] as const;

/** A portrait in a rounded square around a point; drawn once its picture has come. */
function face(c: Context, combat: SiegeCombat, who: Face, x: number, y: number, size: number): void {
  const k = heroes.indexOf(who.hero);
  if (k < 0) return;
  const group = SHEETS[k < 6 ? 0 : k < 18 ? 1 : 2];
  // Ceremonial dress needs its own sheet. Until that has come the hero appears in plain dress, and
  // with neither sheet at hand nothing is drawn. The dress is part of the picture's key below, so
  // the two versions stay apart.
  const dressed = ceremonial(combat, who) && !!sheet(`asc-${group}`);
  if (!dressed && !sheet(group)) return;
  const picture = still(`siege face ${who.hero} ${Math.round(size)} ${dressed}`, size, size, (q) => {
    q.beginPath();
    q.roundRect(-size / 2, -size / 2, size, size, 0.16 * size);
    q.fillStyle = '#f2cf7c';
    q.fill();
    q.clip();
    portrait(q, who.hero, 0, 0, size, dressed);
  });
  lay(c, picture, x, y);
}

/**
 * Takes the top left corner, while the picture is drawn around its own middle; hence the half
 * width and height added at the end. The margins of 8 and 10 leave room for the outline and for
 * the shadow, which hangs 3 lower.
 */
function plate(c: Context, x: number, y: number, w: number, h: number, color: string): void {
  const box = still(`siege card ${Math.round(w)} ${Math.round(h)} ${color}`, w + 8, h + 10, (q) => {
    const shape = (drop: number): void => {
      q.beginPath();
      q.roundRect(-w / 2, -h / 2 + drop, w, h, 0.2 * h);
    };
    // The shadow goes first, so that the body covers all but its lower rim. The outline then
    // follows the path of the body, because that was laid last.
    q.fillStyle = '#0c1b4066';
    shape(3);
    q.fill();
    q.fillStyle = '#13234df2';
    shape(0);
    q.fill();
    q.strokeStyle = color;
    q.lineWidth = 2.2;
    q.stroke();
  });
  lay(c, box, x + w / 2, y + h / 2);
}

/** Two powers that strengthened each other, or one that was held back. */
function linkBanner(c: Context, combat: SiegeCombat, event: CombatEvent, { w, h }: Space): void {
  const { link, jam } = event;
  // The height of the banner, from which all else in it is measured. On a picture of 390 by 360 it
  // is min(66.6, 54.6) = 54.6, and the width is 4.7 times that, about 257.
  const r = clamp(Math.min(0.185 * h, 0.14 * w), 28, 95);
  const width = Math.min(0.87 * w, 4.7 * r);
  const left = (w - width) / 2;
  const top = 0.04 * h;
  const color = link ? GOLD : JAM;
  plate(c, left, top, width, r, color);
  const size = 0.86 * r;
  const middle = top + r / 2;
  // The ally's face stands at the left end and the caster's at the right.
  if (link) face(c, combat, link, left + r / 2, middle, size);
  if (event.hero) face(c, combat, { hero: event.hero, id: event.id }, left + width - r / 2, middle, size);
  // Without a link the left end holds no face, so the text moves left, to about the middle of what
  // is free.
  const x = w / 2 - (link ? 0 : 0.46 * r);
  const title = link ? t('Duo de héros', 'Linked powers') : ORDERS.jam[lang()];
  // A link without extra worth reads MAX. `jam!` holds because `caption` comes here only with a
  // link or a jam; when an event has both, the link decides title, value and colour.
  const value = link ? (link.extra ? `+${n(link.extra)}` : 'MAX') : `−${n(jam!.blocked)}`;
  const most = width - (link ? 2.2 : 1.3) * r;
  say(c, title, x, top + 0.32 * r + 0.09 * r, Math.round(0.26 * r), color, { most, line: 0.18 });
  say(c, value, x, top + 0.7 * r + 0.13 * r, Math.round(0.37 * r), WARM, { most, line: 0.18 });
}

function deed({ pair, hero, kind, amount }: CombatEvent): string {
  // The name of a pair goes before the hero's own skill. Without either the kind decides, and for
  // the remaining kinds the sign of the amount: −5 is a withdrawal, 0 or more reinforcements.
  const named = own(PAIRS, pair) ?? own(SIEGE_SKILLS, hero);
  if (named) return named[lang()];
  if (kind === 'burst') return t('Attaque spéciale', 'Special attack');
  if (kind === 'heal') return t('Soins', 'Healing');
  if (kind === 'shield') return t('Bouclier', 'Shield');
  return amount < 0 ? t('Retrait', 'Withdrawal') : t('Renforts', 'Reinforcements');
}

/** Who did what; it comes from the edge of its camp. */
function callout(c: Context, combat: SiegeCombat, event: CombatEvent, age: number, space: Space): void {
  const { hero, id, side } = event;
  const { w } = space;
  // `numbers` in effects.ts asks `card` for the same place, to keep rising numbers below this
  // card.
  const { top: y, size } = card(space);
  const width = Math.min(0.71 * w, 3.5 * size);
  // After the last deed of a siege no time passes in which its card could come.
  const hidden = event.t < combat.duration ? width * (1 - ease(8 * age)) : 0;
  // Attackers' cards rest against the left edge and defenders' against the right; `hidden` pushes
  // each outwards, by up to its whole width.
  const x = side === 'attack' ? 0.025 * w - hidden : 0.975 * w - width + hidden;
  const color = tint(event);
  plate(c, x, y, width, size, color);
  if (hero) face(c, combat, { hero, id }, x + size / 2, y + size / 2, 0.86 * size);
  const start = (hero ? 1.13 : 0.15) * size;
  const wording = { align: 'left', most: width - start - 0.15 * size, line: 0.18 } as const;
  const title = hero ? hero.charAt(0).toUpperCase() + hero.slice(1) : t('Soutien', 'Support');
  say(c, title, x + start, y + 0.46 * size, Math.round(0.32 * size), WARM, wording);
  say(c, deed(event), x + start, y + 0.74 * size, Math.round(0.21 * size), color, wording);
  const rest = width - start - 0.2 * size;
  // The bar runs empty as the card ages: full at 0, empty at RECENT.
  bar(c, x + start + rest / 2, y + size - 0.13 * size, rest, 2.4, 1 - age / RECENT, color);
}

/** Seconds after the end at which the winner is named, and for which the name falls into place. */
const NAMED = 0.9;
const FALLS = 0.2;

/** Who has won, once the smoke clears. */
export function ending(c: Context, text: string, after: number, { w, h }: Space): void {
  // Nothing shows until 0.9 seconds after the end; the name has landed at 1.1. Meanwhile it
  // shrinks from 1.5 times its size to its own: with `part` at 0.5 the scale is 1.25.
  const part = ease((after - NAMED) / FALLS);
  if (!part) return;
  const size = clamp(Math.min(0.15 * h, 0.12 * w), 30, 72);
  const width = Math.min(0.86 * w, 7 * size);
  c.save();
  c.globalAlpha = part;
  // The origin moves to the middle of the plate before scaling, so that the name shrinks in place.
  c.translate(w / 2, 0.05 * h + size / 2);
  c.scale(1.5 - 0.5 * part, 1.5 - 0.5 * part);
  plate(c, -width / 2, -size / 2, width, size, GOLD);
  say(c, text, 0, 0.17 * size, Math.round(0.48 * size), GOLD, { most: width - 0.6 * size, line: 0.18 });
  c.restore();
}

export function caption(c: Context, combat: SiegeCombat, event: CombatEvent, age: number, size: Space): void {
  c.save();
  // The last quarter of a second fades: with 0.1 seconds left the card has an alpha of 0.4.
  c.globalAlpha = clamp(4 * (RECENT - age), 0, 1);
  if (event.link || event.jam) linkBanner(c, combat, event, size);
  else callout(c, combat, event, age, size);
  c.restore();
}
