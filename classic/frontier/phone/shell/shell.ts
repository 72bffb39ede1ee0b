/*
 * Builds the phone's regions inside the root element and ties input, animation and page events to
 * one shared phone record. Snapshots come in through the returned handle, which updates the record
 * and then celebrates what changed; orders go out through the record's send. Listeners share one
 * abort signal, so destroying the phone drops them together. Inside the main front it also answers
 * root events and a window function for Back.
 */
import '../kit/phone.css';
import type { PhoneSnapshot } from '../../../frames.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { steadySliders } from '../../../../shared/drawing/sliders.ts';
import { circle } from '../../../../shared/drawing/tab-circle.ts';
import { openDialog } from '../kit/navigation.ts';
import type { Page, Phone } from '../kit/phone.ts';
import { type Lang, speak, t } from '../kit/text.ts';
import { muteSiegeAudio } from '../siege-film/audio.ts';
import { syncBack } from './back-gesture.ts';
import { forgetCover } from './cameras.ts';
import { celebrate, opensChest } from './celebrate.ts';
import { dispatcher } from './dispatcher.ts';
import { keepDrafts } from './drafts.ts';
import { gestures } from './gestures.ts';
import { loop } from './loop.ts';
import { makePhone } from './record.ts';
import { storedLight } from './sky.ts';
import { update } from './update.ts';

interface MountedPhone {
  update(snapshot: PhoneSnapshot): void;
  /** The page is about to load itself again. */
  keepDrafts(): void;
  destroy(): void;
}

declare global {
  interface Window {
    /** Asked by the main front before it takes Back itself; true when the city has used it. */
    varrowCityBack?: () => boolean;
  }
}

/** Builds the phone in `root`. Orders leave through `send`; nothing shows before the first update. */
export function mount(root: HTMLElement, send: Page['send'], lang: Lang = 'fr'): MountedPhone {
  // The mere presence of the data attribute decides this, whatever its value, and it is read once
  // per mount.
  const embedded = 'dominion' in document.documentElement.dataset;
  const controller = new AbortController();
  const { signal } = controller;

  speak(lang);
  root.classList.add('varrow-phone');
  root.translate = false;
  root.lang = lang;
  root.tabIndex = -1;
  sheet('ui-icons');

  // Appends at once, so the order of the calls below is the order in the page.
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
  const phone = makePhone({
    root,
    regions,
    toast: element('div', 'vr-toast', { role: 'status', hidden: '' }),
    theater: element('div', 'vr-theater', {
      role: 'dialog',
      'aria-modal': 'true',
      'aria-label': t('Combat de siège', 'Siege battle'),
      hidden: '',
    }),
    embedded,
    send(order) {
      // The press is stamped before the order leaves, so whatever runs during the send already
      // finds it. The closure reads phone, which exists only once makePhone has returned.
      Object.assign(phone.pressed, { at: performance.now(), chest: opensChest(order) });
      send(order);
    },
    // The signal is spread in last, so no caller's options can replace it and outlive destroy.
    listen: (event, handler, options) => root.addEventListener(event, handler, { ...options, signal }),
  });
  phone.seasonalLight = storedLight();

  const observer = new ResizeObserver(() => {
    phone.hudHeight = regions.top.offsetHeight;
    root.style.setProperty('--vr-hud-height', `${phone.hudHeight}px`);
    forgetCover(phone);
  });
  // Border-box matches offsetHeight, which counts padding and border; watching the content box
  // would miss a change in padding alone.
  observer.observe(regions.top, { box: 'border-box' });

  dispatcher(phone);
  gestures(phone);
  steadySliders(root, signal);
  // A film takes precedence over a dialog; with neither open, circle receives null.
  phone.listen('keydown', (event) => circle(event, phone.film ? phone.theater : phone.dialog ? regions.modal : null));
  const animation = loop(phone);
  const onPage = (event: string, handler: () => void) => document.addEventListener(event, handler, { signal });
  onPage('visibilitychange', () => (document.hidden ? animation.suspend() : animation.resume()));
  onPage('freeze', animation.suspend);
  onPage('resume', animation.resume);
  animation.resume();
  if (embedded) joinMainFront(phone, signal);

  return {
    update(snapshot) {
      // The field is typed as present but is undefined until the first snapshot, hence the cast
      // and the check below. A snapshot without a seat leaves the same object in place, so nothing
      // is celebrated then either.
      const before = phone.v as PhoneSnapshot | undefined;
      update(phone, snapshot);
      if (before && before !== phone.v) celebrate(phone, before);
    },
    keepDrafts: () => keepDrafts(phone),
    destroy() {
      // The observer does not hang on the abort signal and has to be disconnected by itself.
      observer.disconnect();
      root.style.removeProperty('--vr-hud-height');
      if (embedded) delete window.varrowCityBack;
      syncBack(null);
      animation.suspend();
      muteSiegeAudio();
      controller.abort();
      // A screen that is still on its way finds nobody.
      phone.render = () => undefined;
      root.replaceChildren();
      root.classList.remove('varrow-phone', 'vr-clear', 'vr-outpost', 'vr-panning');
      for (const name of ['translate', 'lang', 'tabindex', 'data-scene']) root.removeAttribute(name);
    },
  };
}

/** Answers what the main front asks of its city. */
function joinMainFront(phone: Phone, signal: AbortSignal): void {
  const { root } = phone;
  const onRoot = (event: string, handler: () => void) => root.addEventListener(event, handler, { signal });
  onRoot('worldContext', () => {
    // Redraws only when the plain screen is showing; a battle, placement or dialog is left alone.
    if (phone.v && !phone.battle && !phone.placement && !phone.dialog) phone.render();
  });
  onRoot('openReports', () => {
    // Until the phone can show them, the flag stays and the page asks again.
    if (!phone.v || phone.battle || phone.placement || !('openReports' in root.dataset)) return;
    delete root.dataset.openReports;
    openDialog(phone, 'reports');
    phone.render();
  });
  window.varrowCityBack = () => {
    // Whatever lies on top goes first, then a battle or another tab gives way to the city. With
    // nothing open, 'heroes' answers true and 'base' false, which leaves Back to the main front. A
    // journal return waits while a battle is on.
    if (phone.dialog || phone.film || phone.placement || (phone.journalReturn && !phone.battle)) phone.dismiss();
    else if (phone.tab !== 'base' || phone.battle) phone.toCity();
    else return false;
    return true;
  };
}
