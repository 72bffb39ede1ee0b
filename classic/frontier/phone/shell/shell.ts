import '../kit/phone.css';
import type { PhoneSnapshot } from '../../../frames.ts';
import { sheet } from '../../art/sheets.ts';
import { muteSiegeAudio } from '../siege-film/renderer.ts';
import { SKY_KEY } from './actions.ts';
import { assemble } from './assemble.ts';
import { syncBack } from './back-gesture.ts';
import type { Lang, PanelContext } from '../kit/context.ts';
import { dispatcher } from './dispatcher.ts';
import { gestures } from './gestures.ts';
import { loop } from './loop.ts';
import type { Shell } from '../kit/state.ts';
import { updater } from './update.ts';

export { destinations, tabs } from '../kit/tables.ts';

export interface Phone {
  update(snapshot: PhoneSnapshot): void;
  destroy(): void;
}

declare global {
  interface Window {
    /** Asked by the main front before it takes Back itself; true when the city has used it. */
    varrowCityBack?: () => boolean;
  }
}

function storedLight(): boolean {
  try {
    return localStorage.getItem(SKY_KEY) !== 'off';
  } catch {
    return true;
  }
}

/** Builds the phone in `root`. Commands leave through `send`; nothing shows before the first update. */
export function mount(root: HTMLElement, send: PanelContext['send'], lang: Lang = 'fr'): Phone {
  const embedded = 'dominion' in document.documentElement.dataset;
  const controller = new AbortController();
  const { signal } = controller;

  root.classList.add('varrow-phone');
  root.translate = false;
  root.lang = lang;
  root.tabIndex = -1;
  sheet('ui-icons');

  const element = (tag: string, cls: string, attributes: Record<string, string> = {}) => {
    const made = document.createElement(tag);
    made.className = cls;
    for (const [name, value] of Object.entries(attributes)) made.setAttribute(name, value);
    root.append(made);
    return made;
  };
  const regions = {
    top: element('header', 'vr-top'),
    scroll: element('main', 'vr-scroll'),
    nav: element('nav', 'vr-nav'),
    modal: element('div', 'vr-dialog', { hidden: '' }),
  };
  const toast = element('div', 'vr-toast', { role: 'status', hidden: '' });
  const theater = element('div', 'vr-theater', {
    role: 'dialog',
    'aria-modal': 'true',
    'aria-label': lang === 'en' ? 'Siege battle' : 'Combat de siège',
    hidden: '',
  });

  let hudHeight = 0;
  const shell = assemble({
    root,
    regions,
    toast,
    theater,
    send,
    lang,
    embedded,
    hudHeight: () => hudHeight,
    listen: (event, handler, options) => root.addEventListener(event, handler, { ...options, signal }),
  });
  shell.state.seasonalLight = storedLight();

  const observer = new ResizeObserver(() => {
    hudHeight = regions.top.offsetHeight;
    root.style.setProperty('--vr-hud-height', `${hudHeight}px`);
    shell.forgetCover();
  });
  observer.observe(regions.top, { box: 'border-box' });

  dispatcher(shell);
  gestures(shell);
  const animation = loop(shell);
  const onPage = (event: string, handler: () => void) => document.addEventListener(event, handler, { signal });
  onPage('visibilitychange', () => (document.hidden ? animation.suspend() : animation.resume()));
  onPage('freeze', animation.suspend);
  onPage('resume', animation.resume);
  animation.resume();
  if (embedded) joinMainFront(shell, signal);

  return {
    update: updater(shell),
    destroy() {
      observer.disconnect();
      root.style.removeProperty('--vr-hud-height');
      if (embedded) delete window.varrowCityBack;
      syncBack(null);
      animation.suspend();
      muteSiegeAudio();
      controller.abort();
      root.replaceChildren();
      root.classList.remove('varrow-phone', 'vr-illustrated', 'vr-clear', 'vr-outpost', 'vr-panning');
      for (const name of ['translate', 'lang', 'tabindex', 'data-scene']) root.removeAttribute(name);
    },
  };
}

/** Answers what the main front asks of its city. */
function joinMainFront(shell: Shell, signal: AbortSignal): void {
  const { state, root } = shell;
  const onRoot = (event: string, handler: () => void) => root.addEventListener(event, handler, { signal });
  onRoot('worldContext', () => {
    if (state.v && !state.battle && !state.placement && !state.dialog) shell.render();
  });
  onRoot('openReports', () => {
    // Until the phone can show them, the flag stays and the page asks again.
    if (!state.v || state.battle || state.placement || !('openReports' in root.dataset)) return;
    delete root.dataset.openReports;
    shell.open('reports');
    shell.render();
  });
  window.varrowCityBack = () => {
    if (state.dialog || state.film || state.placement || (state.journalReturn && !state.battle)) shell.dismissOverlay();
    else if (state.tab !== 'base' || state.battle) {
      shell.goto('base');
      shell.render();
    } else return false;
    return true;
  };
}
