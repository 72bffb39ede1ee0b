/** Alliance, chat and council. */
import { has } from '../kit/commander.ts';
import { press, type Taps } from '../kit/taps.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { alliance } from './alliance.ts';
import { bindChat, chat, forgetSent, select, speak } from './chat.ts';
import { council } from './council.ts';
import { memory, remember } from './memory.ts';
import { admissions } from './rules.ts';
import type { Section } from './tables.ts';
import { map } from './territory-grid.ts';
import { welcome } from './welcome.ts';

/** The screens `alliance` and `chat`; for `map`, what stands below the map: the council, or the grid of territories. */
export function render(s: StateSnapshot, tab: string): string {
  if (!has(s, 'social', 'player')) return '';
  remember(s);
  if (tab === 'map') return s.world ? council(s) : map(s);
  return tab === 'chat' ? chat(s.social, s.player, s.world) : alliance(s.social, s.player.id, s.now, s.world?.cities);
}

/** To be told of every snapshot, whatever screen is open, and of the order that was just accepted. */
export function settle(s: StateSnapshot, accepted: string | true | undefined): void {
  // Who signs out here leaves nothing behind.
  if (accepted === 'logout') memory.drafts.clear();
  remember(s);
  if (!s.social || !s.player) return;
  const own = s.social.alliance?.id ?? 0;
  memory.joined = own > 0 && (memory.joined || memory.alliance === 0);
  memory.alliance = own;
  forgetSent(s.social, s.player.id);
  speak(s.social, s.player.id);
}

const taps: Taps<HTMLElement> = {
  sgTab: (shell, section) => open(shell, section as Section),
  sgRoom: select,
};

/** Called after each render of `alliance` and `chat`; `reset` names the action that was just accepted. */
export function bindSocial(root: HTMLElement, s: StateSnapshot, reset?: string | true, isNew = false): void {
  const shell = root.querySelector<HTMLElement>('.sg-shell');
  if (!shell || !s.social) return;
  shell.addEventListener('click', ({ target }) => {
    press(taps, shell, target);
    if ((target as Element).closest('a[href="#chat"]')) memory.channel = 'alliance';
    // A message's menu lies over its neighbours, and gives way to whatever is touched next.
    for (const menu of shell.querySelectorAll<HTMLDetailsElement>('.sg-msg details[open]')) {
      if (!menu.contains(target as Element)) menu.open = false;
    }
  });
  shell.addEventListener('keydown', ({ key, target }) => {
    const menu = (target as Element).closest<HTMLDetailsElement>('.sg-msg details[open]');
    if (key !== 'Escape' || !menu) return;
    menu.open = false;
    menu.querySelector('summary')!.focus();
  });
  if (shell.classList.contains('sg-chat')) return bindChat(root, shell, s.social, reset);
  if (memory.joined) welcome(shell, s.social.alliance!.members.length);
  memory.joined = false;
  // The first line is an invitation, below the form that would void it.
  if (isNew && !s.social.alliance && admissions(s.social)) {
    shell.querySelector('.sg-line')!.scrollIntoView({ block: 'center' });
  }
}

/** Opens a section of the alliance in place. */
function open(shell: HTMLElement, section: Section): void {
  memory.section = section;
  for (const button of shell.querySelectorAll<HTMLElement>('[data-sg-tab]')) {
    button.setAttribute('aria-pressed', String(button.dataset.sgTab === section));
  }
  for (const page of shell.querySelectorAll<HTMLElement>('[data-sg-page]'))
    page.hidden = page.dataset.sgPage !== section;
  // The number on the tab stands for these, below a long charter.
  if (section === 'people') {
    shell.querySelector('[data-action="social.accept"]')?.scrollIntoView({ block: 'center' });
  }
}

/** Opens the private thread with this commander at the next render of the chat. */
export function preparePrivate(target: string): void {
  memory.target = target;
}
