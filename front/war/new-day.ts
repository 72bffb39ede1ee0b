/**
 * A new day of the war is seen once: its picture slides in. On Sunday both scores are counted first; then the crown falls onto
 * the winner, and only its landing turns the battle into the feast or the ruins that the page holds from the start.
 */
import { isCalm } from '../../shared/drawing/calm.ts';
import { glue } from '../../shared/typography.ts';
import { after, count, lay, middle, type Spot } from '../frame/gain.ts';
import { papers } from '../frame/papers.ts';
import { commanderOf } from '../kit/commander.ts';
import { grouped } from '../kit/markup.ts';
import type { WarState, With } from '../snapshot.ts';
import { duel } from './banner.ts';
import { verdict } from './rules.ts';

/** The scores run so long; a breath later the crown falls, and takes so long, ms. */
const COUNTED = 1000;
const BREATH = 150;
const FALL = 620;
/** After its landing: the player may be led on; the last paper has fallen, and the light is gone, ms. */
const ADMIRED = 1300;
const OVER = 2100;
const CONFETTI = ['var(--time)', 'var(--plaque)', 'var(--bright)', '#7db4ff'];

/** Where the device keeps the day that each commander has seen on it. */
const SEEN = 'varrow.warDay.';
/** The same for as long as the page lives, where nothing can be stored. */
let seen = '';
/** Both worlds as the page holds them on Sunday, for as long as their result is not told. */
let untold = '';

function isNew(today: string, commander = ''): boolean {
  if (seen === commander + today) return false;
  seen = commander + today;
  try {
    const before = localStorage.getItem(SEEN + commander);
    localStorage.setItem(SEEN + commander, today);
    return before !== today;
  } catch {
    return true;
  }
}

/** Until somebody looks; only the last one that waits gets its turn. */
function wait(then: () => void): void {
  document.onvisibilitychange = () => {
    document.onvisibilitychange = null;
    then();
  };
}

/** Called after each render of the war; `then` is called once the player has seen the day. */
export function turnDay(root: HTMLElement, s: With<'war'>, then: () => void): void {
  const { war: w } = s;
  // The page was drawn anew meanwhile.
  if (untold) return veil(root, w);
  if (document.hidden) return wait(() => root.querySelector('.vg-duel') && turnDay(root, s, then));
  if (!isNew(`${w.start}-${w.day}`, commanderOf(s)) || isCalm()) return then();
  if (verdict(w)) return crown(root, w, then);
  const slide = { duration: 700, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' };
  root.querySelector('.vg-duel > .scene > i')?.animate([{ translate: '100%' }, { translate: '0' }], slide);
  then();
}

function crown(root: HTMLElement, w: WarState, then: () => void): void {
  const scores = [w.self.battle, w.enemy.battle];
  veil(root, w);
  count(0, Math.max(...scores), COUNTED, (n) => {
    root.querySelectorAll('.tally .score i').forEach((figure, i) => {
      figure.textContent = grouped(Math.min(n, scores[i]!));
    });
  });
  after(COUNTED + BREATH, () => drop(root));
  after(COUNTED + BREATH + FALL, () => {
    land(root);
    after(ADMIRED, then);
  });
}

/** The crown shows itself above both worlds, then falls to its place, which stays empty until then. */
function drop(root: HTMLElement): void {
  const worn = root.querySelector<HTMLElement>('.tally .crown');
  if (!worn) return;
  const place = middle(worn);
  const crown = lay('vg-falling', worn.outerHTML, place);
  crown.style.setProperty('--w', `${worn.offsetWidth}px`);
  const above = `${middle(worn.closest('.vg-duel')!).x - place.x}px -64px`;
  const way = crown.animate(
    [
      { translate: above, scale: 0.5, opacity: 0, easing: 'cubic-bezier(0.2, 1.5, 0.4, 1)' },
      { translate: above, scale: 2.1, opacity: 1, offset: 0.42 },
      { translate: above, scale: 2.1, offset: 0.56, easing: 'cubic-bezier(0.5, 0, 0.9, 0.6)' },
      {},
    ],
    FALL,
  );
  way.onfinish = () => crown.remove();
}

/** Hides who has won. Those who listen hear the scores as they are, not as they run. */
function veil(root: HTMLElement, w: WarState): void {
  const field = root.querySelector<HTMLElement>('.vg-duel')!;
  field.style.height = `${field.offsetHeight}px`;
  field.parentElement!.classList.add('tally');
  untold = field.innerHTML;
  field.innerHTML = glue(duel(w, false));
  for (const score of field.querySelectorAll('.score b'))
    score.innerHTML = `<span class="unseen">${score.textContent}</span><i aria-hidden="true">${score.textContent}</i>`;
}

function land(root: HTMLElement): void {
  const told = untold;
  untold = '';
  const field = root.querySelector<HTMLElement>('.tally .vg-duel');
  if (!field) return;
  const columns = (): string => getComputedStyle(field).gridTemplateColumns;
  const part = (name: string): HTMLElement => field.querySelector(name)!;
  const [before, height] = [columns(), `${field.offsetHeight}px`];
  const [place, seam] = [middle(part('.crown')), middle(part('.vg-vs'))];
  field.parentElement!.classList.remove('tally');
  field.style.height = '';
  field.innerHTML = told;
  const won = part('.winner').matches('.own');
  if (won) celebrate(part('.winner'), place);

  const springs = { duration: 420, easing: 'cubic-bezier(0.2, 1.5, 0.4, 1)' };
  // Neither the page nor a line moves while the winner gets more room.
  field.animate(
    [
      { gridTemplateColumns: before, height },
      { gridTemplateColumns: columns(), height },
    ],
    springs,
  );
  part('.vg-vs').animate([{ transform: `translateX(${seam.x - middle(part('.vg-vs')).x}px)` }, {}], springs);
  const oneLine = { flexWrap: 'nowrap', whiteSpace: 'nowrap' };
  part('.winner .score').animate([oneLine, oneLine], springs);
  part('.winner .score b').animate([{ scale: 0.6 }, {}], springs);
  part('.scene').animate([{ filter: `saturate(1) brightness(${won ? 2 : 1})` }, {}], won ? 450 : 900);
  part('.crown').animate(
    [
      { scale: '1.22 0.74', easing: 'ease-out' },
      { translate: '0 -17px', rotate: '7deg', offset: 0.36, easing: 'ease-in' },
      { translate: '0 0', scale: '1.1 0.88', offset: 0.66, easing: 'ease-out' },
      { translate: '0 -5px', offset: 0.82, easing: 'ease-in' },
      {},
    ],
    560,
  );
}

/** Light behind the crown, and paper in the colours of the house and of victory. */
function celebrate(winner: HTMLElement, place: Spot): void {
  const worn = winner.querySelector<HTMLElement>('.crown')!;
  const rays = document.createElement('i');
  rays.className = 'vg-rays';
  rays.style.right = `${winner.clientWidth - worn.offsetLeft - worn.offsetWidth / 2}px`;
  rays.style.top = `${worn.offsetTop + worn.offsetHeight / 2}px`;
  worn.before(rays);
  const flying = lay('vg-papers', papers(CONFETTI), place);
  after(OVER, () => {
    rays.remove();
    flying.remove();
  });
}
