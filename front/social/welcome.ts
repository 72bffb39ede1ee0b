/** Somebody belongs to an alliance now: its shield drops onto its place, its colour flies, and the members count one more. */
import { isCalm } from '../../shared/drawing/calm.ts';
import { after, lay } from '../frame/gain.ts';
import { papers } from '../frame/papers.ts';

/** When the shield lands, when the newcomer is counted, and when all has fallen, ms. */
const LANDED = 300;
const COUNTED = 750;
const OVER = 2000;

export function welcome(shell: HTMLElement, members: number): void {
  const shield = shell.querySelector<HTMLElement>('.sg-shield');
  const figure = shell.querySelector('.sg-three dd')?.firstChild;
  if (!shield || !figure || isCalm()) return;
  const { left, top, width, height } = shield.getBoundingClientRect();
  shield.classList.add('drops');
  const [said, before] = [figure.textContent, String(members - 1)];
  figure.textContent = said!.replace(String(members), before);
  after(LANDED, () => {
    const house = shield.style.getPropertyValue('--house');
    const colors = [house, 'var(--bright)', house, `color-mix(in srgb, ${house}, var(--bright) 55%)`];
    const flying = lay('sg-papers', papers(colors), { x: left + width / 2, y: top + height / 2 });
    after(OVER, () => flying.remove());
  });
  after(COUNTED, () => {
    figure.textContent = said;
    figure.parentElement?.animate([{ scale: 1.5 }, { scale: 1 }], { duration: 260, easing: 'ease-out' });
  });
}
