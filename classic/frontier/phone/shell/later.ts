/**
 * The screens that come when they are needed: each feature's `screens.ts`, fetched at once for a dialog that somebody
 * opens, and all of them in the first quiet moment. The page keeps what has come.
 */
import { renewed } from '../../../../shared/drawing/newer-pages.ts';
import { own } from '../kit/lookups.ts';
import type { Feature, Phone, Screens, Tab } from '../kit/phone.ts';
import { t } from '../kit/text.ts';
import { keepDrafts } from './drafts.ts';
import { panels } from './features.ts';

/** A fetch that failed is tried again after this, ms. */
const RETRY = 3000;

/** What has come, by the names that the markup uses. */
export const screens: Required<Omit<Screens, 'attach'>> = {
  dialogs: {},
  tabs: {},
  taps: {},
  fields: {},
  canvases: {},
  ahead: {},
  fights: {},
};

const missing = new Set(panels.filter((panel) => panel.screens));
const fetches = new Map<Feature<unknown>, Promise<void>>();
/** What was asked for in vain. */
const lost = new Set<Feature<unknown>>();
/** Phones that show the place of a screen that is on its way. */
const looking = new Set<Phone>();
/** Adds listeners; each phone has had as many of these as its number says. */
const attaching: NonNullable<Screens['attach']>[] = [];
const attached = new WeakMap<Phone, number>();

function redraw(): void {
  const phones = [...looking];
  looking.clear();
  for (const phone of phones) phone.render();
}

async function fetchScreens(panel: Feature<unknown>): Promise<void> {
  try {
    const { attach, ...tables } = await panel.screens!();
    for (const name of Object.keys(screens) as (keyof typeof screens)[]) Object.assign(screens[name], tables[name]);
    if (attach) attaching.push(attach);
    missing.delete(panel);
    redraw();
  } catch {
    const isAwaited = lost.has(panel) && !!document.querySelector('.vr-coming');
    lost.add(panel);
    if (isAwaited && (await renewed(() => looking.forEach(keepDrafts)))) return;
    setTimeout(() => {
      fetches.delete(panel);
      redraw();
    }, RETRY);
  }
}

function need(panel: Feature<unknown>): Promise<void> {
  if (!fetches.has(panel)) fetches.set(panel, fetchScreens(panel));
  return fetches.get(panel)!;
}

/** Whatever a name in the markup can mean is known. */
export const allHere = (): boolean => !missing.size;

export async function needAll(): Promise<void> {
  await Promise.all([...missing].map(need));
}

/** Adds the listeners of the screens that have come since the last time. */
export function attachNew(phone: Phone): void {
  for (const attach of attaching.slice(attached.get(phone))) attach(phone);
  attached.set(phone, attaching.length);
}

// Bodies.

/** Holds the place of a screen that is on its way; it shows only after a moment, so that nothing flashes. */
function coming(phone: Phone, owner: Feature<unknown> | undefined): string {
  looking.add(phone);
  void (owner ? need(owner) : needAll());
  return `<p class="vr-empty vr-coming" role="status">${t('Un instant…', 'One moment…')}</p>`;
}

/** The body of a tab, or of the lane battle. */
export function tabBody(phone: Phone, tab: Tab | 'battle'): string {
  const body = screens.tabs[tab]?.(phone);
  if (body !== undefined) return body;
  if (allHere()) return '';
  const place = coming(phone, undefined);
  // The map's own land is there before its screen.
  return tab === 'world' ? '<div class="vr-world"><canvas class="vr-scene" data-art="land"></canvas></div>' : place;
}

/** The body of a dialog; empty when no feature draws it. */
export function dialogBody(phone: Phone, dialog: string): string {
  const body = own(screens.dialogs, dialog);
  if (body || allHere()) return body?.(phone) ?? '';
  return coming(
    phone,
    [...missing].findLast((panel) => panel.headings && Object.hasOwn(panel.headings(phone), dialog)),
  );
}
