/**
 * The markup that every screen is made of. Controls carry an action and an id, which the phone's one click handler
 * routes. Texts that come from data pass `esc` before they get here; labels are markup and stay as they are.
 */
import { icon, line } from './icons.ts';
import { esc, t } from './text.ts';

/** What a button may have besides its action and its label. */
export interface ButtonOptions {
  /** What the action is about; its handler gets it as text. */
  id?: string | number;
  /** CSS classes. */
  look?: string;
  disabled?: boolean;
  /** Switched on, or chosen among its neighbours. */
  pressed?: boolean;
  /** Shows what it unfolds. */
  expanded?: boolean;
  /** What a screen reader says instead of the label; escaped already. */
  spoken?: string;
  /** What it is for, where others say the same: a screen reader says it after the label. Markup, as the label is. */
  about?: string;
  /** Any other attributes, as markup. */
  attributes?: string;
}

/** What one reads of markup. */
const wordsOf = (markup: string): string =>
  markup
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

export function button(action: string, label: string, options: ButtonOptions = {}): string {
  const { id = '', look = '', disabled = false, pressed, expanded, about, attributes } = options;
  const spoken = options.spoken || (about && wordsOf(`${label} · ${about}`));
  const more = [
    spoken ? ` aria-label="${spoken}"` : '',
    disabled ? ' disabled' : '',
    pressed === undefined ? '' : ` aria-pressed="${pressed}"`,
    expanded === undefined ? '' : ` aria-expanded="${expanded}"`,
    attributes ? ` ${attributes}` : '',
  ].join('');
  return `<button type="button" data-act="${action}" data-id="${esc(id)}" class="${look}"${more}>${label}</button>`;
}

export const meter = (fraction: number): string =>
  `<div class="vr-meter"><i style="width:${Math.min(100, Math.max(0, fraction * 100)) || 0}%"></i></div>`;

export const panel = (markup: string): string => `<section class="vr-panel">${markup}</section>`;

export const pair = (left: string, right: string): string =>
  `<div class="vr-layout"><div class="vr-stack">${left}</div><div class="vr-stack">${right}</div></div>`;

export const row = (left: string, right = ''): string =>
  `<div class="vr-row"><div class="vr-flex">${left}</div>${right}</div>`;

export const tiny = (markup: string): string => `<p class="vr-tiny">${markup}</p>`;

export const title = (caption: string, heading: string): string => `${tiny(caption)}<h2>${heading}</h2>`;

// Ways to other screens.

/** A wide link to another screen. */
export const go = (action: string, text: string, id: string | number = '', about = ''): string =>
  button(action, `<span class="vr-flex">${text}</span> ›`, { id, look: 'vr-wide vr-open', about });

/** A wide row with icon, bold name, small line and count, ending in ›. Name and information are markup. */
export const launch = (
  action: string,
  key: string,
  name: string,
  info = '',
  id: string | number = '',
  count = 0,
): string =>
  button(
    action,
    `${icon(key)}<span class="vr-flex"><b>${name}</b>${info && `<small>${info}</small>`}</span>${countBadge(count)}`,
    { id, look: 'vr-launch' },
  );

/** Dock captions that a phone has no room for. */
const SHORT_CAPTIONS: Record<string, readonly [fr: string, en: string]> = {
  command: ['Mon QG', 'My HQ'],
  exBook: ['Expéd.', 'Stages'],
  pgArmy: ['Grades', 'Ranks'],
};

/** A shortcut over the city; `notice` is a dot, or the number of things that wait. */
export function dock(
  action: string,
  key: string,
  text: string,
  notice: boolean | number = false,
  id: string | number = '',
): string {
  const short = Object.hasOwn(SHORT_CAPTIONS, action) ? t(...SHORT_CAPTIONS[action]!) : '';
  const caption = short
    ? `<span class="long">${text}</span><span class="short">${short}</span>`
    : `<span>${text}</span>`;
  const mark = typeof notice === 'number' ? countBadge(notice) : noticeDot(notice);
  const waiting = typeof notice === 'number' && notice ? ` · ${notice}` : '';
  return button(action, icon(key) + caption + mark, { id, look: 'vr-dock', spoken: text + waiting });
}

/** Scrolls to the element marked `data-gd-anchor` with that name. */
export const jumpTo = (anchor: string, text: string): string =>
  button('gdJump', `${text} ↓`, { id: anchor, look: 'vr-wide vr-open' });

/** A button that shows only its action's icon. */
export const tool = (action: string, name: string): string =>
  button(action, line(action), { look: 'vr-tool', spoken: name, attributes: `title="${name}"` });

/** Puts links into one group. */
export const shortcuts = (markup: string): string => `<div class="vr-links">${markup}</div>`;

/** Nothing for 0, "99+" above 99. */
export const countBadge = (count: number): string =>
  count ? `<span class="vr-count">${count > 99 ? '99+' : count}</span>` : '';

export const noticeDot = (on: boolean): string => (on ? '<span class="vr-dot"></span>' : '');
