/**
 * Small feasts: what an order has brought flies from the finger to the stores, and a hero who has grown is seen to. They
 * run beside everything else, hold nothing up, and stay away from those who asked for calm.
 */
import type { PhoneSnapshot } from '../../../frames.ts';
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { PICTURES } from '../../../../shared/drawing/sheets.ts';
import { gift, path } from '../../missions/journeys/rules.ts';
import { icon } from '../kit/icons.ts';
import { note } from '../kit/orders.ts';
import type { Page, Phone } from '../kit/phone.ts';
import { compact, n, t } from '../kit/text.ts';

/** What can be gained, where it flies, and how much of it counts; lands and provinces bring a little at any moment. */
const STORES = [
  { key: 'food', least: 8, home: '.vr-stocks > .food' },
  { key: 'metal', least: 8, home: '.vr-stocks > .metal' },
  { key: 'cores', least: 3, home: '.vr-stocks > .cores' },
  { key: 'tickets', least: 1, home: '.vr-avatar' },
] as const;
/** Food and metal count from this part of a minute's income on. */
const INCOME_PART = 0.1;
/** A gain counts as the answer to an order for this long, ms. A press that orders nothing is no reason to cheer. */
const ANSWER = 2500;

/** A chest springs up, then it is open and lets go what it holds. */
const SPRING = 520;
const OPEN = 700;
const FLIGHT = 600;
const STAGGER = 70;
const POP = 420;
const COUNT = 450;
const STARS = 8;
const REACH = 90;

/** The store shows what it held until the gain has landed, then counts up to what it holds. */
function countUp(store: Element, from: number, to: number, landing: Promise<unknown>): void {
  const text = [...store.childNodes].find((node) => node instanceof Text);
  if (!text) return;
  let shown = '';
  const show = (words: string): void => void (text.data = shown = words);
  show(compact(Math.floor(from)));
  const start = (): void => {
    const began = performance.now();
    const step = (): void => {
      // Whoever wrote here meanwhile knows better.
      if (text.data !== shown) return;
      const share = (performance.now() - began) / COUNT;
      show(compact(Math.floor(from + Math.min(1, share) * (to - from))));
      if (share < 1) requestAnimationFrame(step);
    };
    step();
  };
  landing.then(start, start);
}

const pop = (element: Element | null): void => {
  element?.animate([{ transform: 'scale(1)' }, { transform: 'scale(1.28)', offset: 0.35 }, { transform: 'scale(1)' }], {
    duration: POP,
    easing: 'ease-out',
  });
};

const middle = (element: Element): [x: number, y: number] => {
  const { left, top, width, height } = element.getBoundingClientRect();
  return [left + width / 2, top + height / 2];
};

/** Lets a piece of markup fly over everything, and takes it away again. */
function fly({ root }: Phone, markup: string, frames: Keyframe[], options: KeyframeAnimationOptions): Animation {
  const piece = document.createElement('span');
  piece.className = 'vr-fly';
  piece.setAttribute('aria-hidden', 'true');
  piece.innerHTML = markup;
  root.append(piece);
  const flight = piece.animate(frames, { fill: 'both', ...options });
  const land = () => piece.remove();
  flight.finished.then(land, land);
  return flight;
}

const at = (x: number, y: number, scale: number): string => `translate(${x}px, ${y}px) scale(${scale})`;

/** Chests of missions and of allies; all of them at once are one chest. */
export const opensChest = (order: Parameters<Page['send']>[0]): boolean =>
  order.type === 'plazaBoxes' || (order.type === 'missionReward' && /^(chapter|chest|event|all)\b/.test(order.id));

/** Answers after how long it is open. */
function chest(phone: Phone): number {
  const { x, y } = phone.pressed;
  const place = `translate(${x}px, ${y - 46}px)`;
  const frames = [
    { transform: `${place} scale(0.3)`, opacity: 0 },
    { transform: `${place} scale(1.1)`, opacity: 1, offset: 0.4 },
    { transform: `${place} rotate(-9deg)`, offset: 0.6 },
    { transform: `${place} rotate(10deg)`, offset: 0.8 },
    { transform: `${place} scale(1.06, 0.84)`, opacity: 1 },
  ];
  fly(phone, `<span class="vr-chest">${icon('chest')}</span>`, frames, { duration: SPRING });
  const open = [
    { transform: `${place} scale(0.9)`, opacity: 0 },
    { transform: `${place} scale(0.9)`, opacity: 1, filter: 'brightness(2.4)', offset: 0.01 },
    { transform: `${place} scale(1.16)`, opacity: 1, filter: 'brightness(1)', offset: 0.3 },
    { transform: place, opacity: 1, offset: 0.8 },
    { transform: place, opacity: 0 },
  ];
  const picture = `<img class="vr-chest" src="${PICTURES}chest-open.webp" alt="">`;
  fly(phone, picture, open, { delay: SPRING, duration: OPEN });
  return SPRING;
}

function rewards(phone: Phone, before: PhoneSnapshot): void {
  const { pressed, regions, m } = phone;
  const income = (key: string) => (key === 'food' || key === 'metal' ? m.income[key] : 0);
  const minutes = (phone.v.time - before.time) / 60;
  // Without what lands have brought meanwhile: the receipt beside it leaves that out, too.
  const gain = (key: (typeof STORES)[number]['key']) => Math.round(m[key] - before.me[key] - minutes * income(key));
  // An ally's chest may hold a single crystal.
  const enough = ({ key, least }: (typeof STORES)[number]) => (pressed.chest && key === 'cores' ? 1 : least);
  const gains = STORES.filter((store) => gain(store.key) >= Math.max(enough(store), INCOME_PART * income(store.key)));
  if (!gains.length || performance.now() - pressed.at > ANSWER) return;
  const opening = pressed.chest ? chest(phone) : 0;
  gains.forEach(({ key, home }, i) => {
    const store = regions.top.querySelector(home);
    if (!store?.clientWidth) return;
    const [x, y] = middle(store);
    const text = `<b class="vr-num ${key}">${icon(key === 'tickets' ? 'ticket' : key)}+${n(gain(key))}</b>`;
    const side = (i - (gains.length - 1) / 2) * 84;
    const frames = [
      { transform: at(pressed.x + side, pressed.y, 0.4), opacity: 0 },
      { transform: at(pressed.x + side, pressed.y - 46, 1.1), opacity: 1, offset: 0.35 },
      { transform: at(x, y, 0.6), opacity: 0.2 },
    ];
    const flight = fly(phone, text, frames, { duration: FLIGHT, delay: opening + i * STAGGER, easing: 'ease-in-out' });
    if (key !== 'tickets') countUp(store, before.me[key], m[key], flight.finished);
    flight.finished.then(
      () => pop(store),
      () => undefined,
    );
  });
  phone.pressed.at = -Infinity;
}

/** Stars spring from an element. */
function stars(phone: Phone, from: Element): void {
  const [x, y] = middle(from);
  for (let i = 0; i < STARS; i++) {
    const angle = (2 * Math.PI * i) / STARS;
    const frames = [
      { transform: at(x, y, 0.3), opacity: 1 },
      { transform: at(x + REACH * Math.cos(angle), y + REACH * Math.sin(angle), 1.2), opacity: 0 },
    ];
    fly(phone, '<i>★</i>', frames, { duration: POP + 120, easing: 'ease-out' });
  }
}

/** A chapter of the hero's journey is over: what it brought is told, and the hero cheered. */
function chapterEnd(phone: Phone, before: PhoneSnapshot): void {
  const { m, hero, dialog, regions } = phone;
  const { chapter } = path(m, hero);
  if (dialog !== 'jrStory' || chapter <= path(before.me, hero).chapter) return;
  note(phone, `${t('Chapitre terminé · ', 'Chapter complete · ')}+${gift(chapter - 1)} ${t('fragments', 'shards')}`);
  phone.render();
  const stage = regions.modal.querySelector('.jr-stage');
  if (stage && !isCalm()) stars(phone, stage);
}

/** The portrait pops, and stars spring from it. */
function growth(phone: Phone, before: PhoneSnapshot): void {
  const { m, hero, dialog, regions } = phone;
  if (dialog !== 'selectHero') return;
  const ranks = (m.stars[hero] ?? 0) - (before.me.stars[hero] ?? 0);
  const levels = (m.heroes[hero] ?? 0) - (before.me.heroes[hero] ?? 0);
  if (ranks <= 0 && levels <= 0) return;
  const portrait = regions.modal.querySelector('.vr-intro > .vr-portrait');
  if (!portrait) return;
  pop(portrait);
  pop(regions.modal.querySelector(ranks > 0 ? '.vr-intro .vr-stars' : '.vr-intro .vr-tiny'));
  stars(phone, portrait);
}

/** Compares the snapshot on the screen with the one before it. */
export function celebrate(phone: Phone, before: PhoneSnapshot): void {
  const same = before.campaign === phone.v.campaign && before.me.id === phone.m.id;
  if (!same || phone.battle || phone.film || document.hidden) return;
  chapterEnd(phone, before);
  if (isCalm()) return;
  rewards(phone, before);
  growth(phone, before);
}
