/** The picture of the chosen world grows until it fills the page, and opens onto the city as soon as that stands. */
import { isCalm } from '../../shared/drawing/calm.ts';

/** The picture fills the page after this, ms. */
const GROWTH = 520;
const GROWING = { duration: GROWTH, easing: 'cubic-bezier(0.5, 0, 0.2, 1)' };
/** After this the city is late, and at the latest after that it shows as it is, ms. */
const PATIENCE = 8000;
const LONGEST = 30_000;
const LOOK = 100;

/** To be called while the choice of worlds still stands in the page. `isThere` tells whether the city has anything to show. */
export function travel(world: unknown, isThere: (late: boolean) => boolean): void {
  const button = document.querySelector(`[data-action=join][data-world="${Number(world)}"]`);
  const sight = button?.closest('.vd-world')?.querySelector<HTMLElement>('.scene');
  if (!sight || isCalm()) return;
  const { left, top, right, bottom } = sight.getBoundingClientRect();
  const shown = document.createElement('div');
  shown.className = 'arrival';
  shown.setAttribute('aria-hidden', 'true');
  shown.append(sight.firstElementChild!.cloneNode());
  document.body.append(shown);
  shown.animate(
    [
      { clipPath: `inset(${top}px ${innerWidth - right}px ${innerHeight - bottom}px ${left}px round 16px)` },
      { clipPath: 'inset(0 round 0)' },
    ],
    GROWING,
  );
  // The scene itself grows along, from its place in the card.
  const scene = shown.firstElementChild!;
  const [from, to] = [sight.firstElementChild!, scene].map((element) => element.getBoundingClientRect()) as [
    DOMRect,
    DOMRect,
  ];
  const [x, y] = [
    from.left + from.width / 2 - to.left - to.width / 2,
    from.top + from.height / 2 - to.top - to.height / 2,
  ];
  scene.animate(
    [{ transform: `translate(${x}px, ${y}px) scale(${from.width / to.width})` }, { transform: 'none' }],
    GROWING,
  );
  const start = performance.now();
  const timer = setInterval(() => {
    const passed = performance.now() - start;
    // Whoever reads that the line is broken needs no picture.
    const isOver = passed > LONGEST || 'offline' in document.body.dataset || isThere(passed > PATIENCE);
    if (passed < GROWTH || !isOver) return;
    clearInterval(timer);
    shown.style.pointerEvents = 'none';
    const opening = shown.animate([{}, { opacity: 0, scale: 1.25 }], {
      duration: 450,
      easing: 'ease-in',
      fill: 'forwards',
    });
    opening.onfinish = () => shown.remove();
  }, LOOK);
}
