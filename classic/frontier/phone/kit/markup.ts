/**
 * The markup that every screen is made of. Controls carry an action and an id, which the phone's one click handler
 * routes. Texts that come from data pass `esc` before they get here; labels are markup and stay as they are.
 */
import { needed } from '../../progression/outskirts/rules.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import type { PowerKind } from '../../battles/powers/tables.ts';
import { badges } from './icons.ts';

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export function esc(value: unknown): string {
  return value === undefined || value === null ? '' : String(value).replace(/[&<>"']/g, (sign) => ENTITIES[sign]!);
}

/** "1:02:05" or "2:05"; rounds up, so that nothing reads 0:00 before it is over. */
export function clock(seconds: number): string {
  const rest = Math.max(0, Math.ceil(seconds));
  const two = (n: number): string => String(n).padStart(2, '0');
  const hours = Math.floor(rest / 3600);
  const minutes = Math.floor(rest / 60) % 60;
  return hours ? `${hours}:${two(minutes)}:${two(rest % 60)}` : `${minutes}:${two(rest % 60)}`;
}

export const meter = (fraction: number): string =>
  `<div class="vr-meter"><i style="width:${Math.min(100, Math.max(0, fraction * 100)) || 0}%"></i></div>`;

export const panel = (markup: string): string => `<section class="vr-panel">${markup}</section>`;

export const pair = (left: string, right: string): string =>
  `<div class="vr-layout"><div class="vr-stack">${left}</div><div class="vr-stack">${right}</div></div>`;

export const row = (left: string, right = ''): string =>
  `<div class="vr-row"><div class="vr-flex">${left}</div>${right}</div>`;

export const button = (
  action: string,
  label: string,
  classes = '',
  disabled = false,
  id: string | number = '',
  attributes = '',
): string =>
  `<button type="button" data-act="${action}" data-id="${esc(id)}" class="${classes}"${disabled ? ' disabled' : ''}${attributes && ` ${attributes}`}>${label}</button>`;

export const tiny = (markup: string): string => `<p class="vr-tiny">${markup}</p>`;

export const title = (caption: string, heading: string): string => `${tiny(caption)}<h2>${heading}</h2>`;

/** Cells of the emblem picture, 4 × 4, row by row. */
export const atlasKeys = [
  'base',
  'world',
  'heroes',
  'alliance',
  'season',
  'gift',
  'science',
  'troops',
  'buildings',
  'journal',
  'tarrowen',
  'rank',
  'food',
  'metal',
  'cores',
  'mail',
];

/** Line drawings on a 24 × 24 grid. */
export const icons: Record<string, string> = {
  base: 'M3 21h18M5 21V9l7-5 7 5v12M9 21v-6h6v6M12 4V2M9 11h.01M15 11h.01',
  world:
    'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M3.5 9.5h17M3.5 14.5h17M12 3c-5 5.500-5 12.500 0 18M12 3c5 5.500 5 12.500 0 18',
  heroes:
    'M12 3l7 3v5c0 4.500-3 8-7 10-4-2-7-5.500-7-10V6zM12 8l1.200 2.500 2.800.4-2 2 .5 2.700L12 14.300 9.500 15.600l.5-2.700-2-2 2.800-.4z',
  alliance:
    'M8 11a3 3 0 1 0 0-6 3 3 0 0 0 0 6M16 11a3 3 0 1 0 0-6 3 3 0 0 0 0 6M2.500 19c0-3 2.500-5 5.500-5 1.500 0 3 .5 4 1.500 1-1 2.500-1.500 4-1.500 3 0 5.500 2 5.500 5',
  season: 'M8 21h8M12 17v4M7 4h10v5a5 5 0 0 1-10 0zM7 6H4v1a3 3 0 0 0 3 3M17 6h3v1a3 3 0 0 1-3 3',
  food: 'M12 21V9M12 13c-4 0-6-2-6-6 4 0 6 2 6 6M12 10c0-4 2-6 6-6 0 4-2 6-6 6M12 17c-3.500 0-5.500-1.500-6-4.500M12 17c3.500 0 5.500-1.500 6-4.500',
  metal: 'M4 18l3-7h10l3 7zM8 11l2-5h4l2 5M9 15h6',
  cores: 'M12 2l6 7-6 13L6 9zM6 9h12M12 2l-2 7 2 13 2-13z',
  troops: 'M5 12a7 7 0 0 1 14 0v2H5zM3 14h18M8 14v3a4 4 0 0 0 8 0v-3M12 5V3',
  full: 'M4 9V4h5M20 9V4h-5M4 15v5h5M20 15v5h-5',
  help: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M9.500 9.500a2.500 2.500 0 1 1 3.500 2.300c-.7.3-1 .8-1 1.700M12 17h.01',
  close: 'M6 6l12 12M18 6L6 18',
  clearMap: 'M3 12s3.500-6 9-6 9 6 9 6-3.500 6-9 6-9-6-9-6M12 9.500a2.500 2.500 0 1 0 0 5 2.500 2.500 0 0 0 0-5',
  sound: 'M4 10v4h4l5 4V6L8 10zM16 9a4 4 0 0 1 0 6M18.500 6.500a8 8 0 0 1 0 11',
  shortcuts: 'M5 5h5v5H5zM14 5h5v5h-5zM5 14h5v5H5zM14 14h5v5h-5z',
  lock: 'M6 11h12v9H6zM8.500 11V8a3.500 3.500 0 0 1 7 0v3',
  menu: 'M4 7h16M4 12h16M4 17h16',
  center: 'M12 3v4M12 17v4M3 12h4M17 12h4M12 7a5 5 0 1 0 0 10 5 5 0 0 0 0-10M12 12h.01',
  muted: 'M4 10v4h4l5 4V6L8 10zM16.500 9.500l5 5M21.500 9.500l-5 5',
};

export const line = (key: string): string =>
  `<svg class="vr-icon" viewBox="0 0 24 24" aria-hidden="true"><path d="${icons[Object.hasOwn(icons, key) ? key : 'help']}" fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/></svg>`;

/** An emblem, over the drawing that stands in for it until its picture has come. */
export function icon(key: string): string {
  const fallback = Object.hasOwn(badges, key) ? badges[key]! : line(key);
  const cell = atlasKeys.indexOf(key);
  if (cell < 0) return fallback;
  const x = ((cell % 4) * 100) / 3;
  const y = (Math.floor(cell / 4) * 100) / 3;
  return `<span class="vr-emblem" aria-hidden="true" style="--ix:${x}%;--iy:${y}%">${fallback}</span>`;
}

/** Identifies a lane report for the result dialog. */
export const resultId = (report: Pick<LaneReport, 'key' | 'at'>): string => `${report.key}@${report.at}`;

/** What a run of the solo fronts was worth: stars, or the goals of its kind. */
export function laneStars({ expedition: run }: Pick<LaneReport, 'expedition'>): string {
  if (!run) return '';
  if (run.trail) return rating(`◆ ${run.trail.boxes}/3`);
  if (run.road?.elite) {
    const { charged, hits } = run.road;
    return rating(`◆ ${run.medals ?? Number(charged >= 2) + Number(hits === 0)}/3`);
  }
  if (run.site !== undefined) {
    const need = needed(run.site);
    return rating(`◆ ${Math.min(need, run.beacons)}/${need}`);
  }
  return rating(`${'★'.repeat(run.stars)}<i>${'★'.repeat(3 - run.stars)}</i>`);
}

const rating = (markup: string): string => `<span class="vr-lanestars">${markup}</span>`;

const POWER_NAMES: Record<PowerKind, [fr: string, en: string]> = {
  shield: ['Bouclier', 'Shield'],
  heal: ['Renforts', 'Support'],
  fury: ['Fureur', 'Fury'],
  haste: ['Vitesse', 'Haste'],
  strike: ['Frappe', 'Strike'],
  wave: ['Onde', 'Wave'],
};

export const skillType = (kind: string, lang: 'fr' | 'en'): string =>
  Object.hasOwn(POWER_NAMES, kind) ? POWER_NAMES[kind as PowerKind][lang === 'fr' ? 0 : 1] : '';
