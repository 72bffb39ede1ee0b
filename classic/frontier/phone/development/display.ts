/** What the screens of permanent progression are made of: town, troops and heroes as they grow for good. */
import './panel.css';
import { FACILITIES, UNLOCK } from '../../ground/facilities.ts';
import type { Cost } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { talentAvailable } from '../../progression/hero-mastery/rules.ts';
import { TALENTS } from '../../progression/hero-mastery/tables.ts';
import { type Branch, CORPS } from '../../progression/specialists/tables.ts';
import { own } from '../kit/lookups.ts';
import { button, go, meter } from '../kit/markup.ts';
import type { Job, Phone } from '../kit/phone.ts';
import { picture } from '../kit/pieces.ts';
import { costLine } from '../kit/stocks.ts';
import { clock, t } from '../kit/text.ts';

const NUMERALS = ['–', 'I', 'II', 'III', 'IV', 'V', 'VI'];

/** The number of a grade, row or era; 0 is a dash. */
export const numeral = (value: number): string => NUMERALS[value] ?? String(value);

const TABS = [
  ['pgArmy', 'Troupes', 'Troops'],
  ['pgHeroes', 'Talents', 'Talents'],
  ['pgWorks', 'Ville', 'City'],
] as const;

export const level = (value: number): string => `${t('Niv.', 'Lv.')} ${value}`;
export const hq = (value: number): string => `${t('QG', 'HQ')} ${value}`;
export const rank = (value: number): string => `${t('Rang', 'Rank')} ${value}`;

export const timeLeft = (phone: Phone, job: Pick<Job, 'end'>): string => clock(job.end - phone.v.time);

export function bar(phone: Phone, { start, end }: Job): string {
  return `<div class="time">${meter((phone.v.time - start) / Math.max(1, end - start))}</div>`;
}

/** At work, its level, what it waits for, or that it can be built. */
export function siteState(phone: Phone, id: string): string {
  const job = phone.m.jobs.find((entry) => entry.id === id);
  if (job) return `${t('Chantier', 'Building')} · ${timeLeft(phone, job)}`;
  if (phone.m.buildings[id]) return level(phone.m.buildings[id]);
  const unlock = own(UNLOCK, id) ?? 0;
  return phone.m.buildings.hq < unlock ? hq(unlock) : t('À construire', 'Build now');
}

export const siteLink = (id: string, text: string): string => go('pgSite', text, id);

/** Whether the stocks cover a price; levels that it asks for are not looked at. */
export const funds = (phone: Phone, cost: Partial<Cost> | null | undefined): boolean =>
  !!cost &&
  phone.m.food >= (cost.food ?? 0) &&
  phone.m.metal >= (cost.metal ?? 0) &&
  phone.m.cores >= (cost.cores ?? 0);

/** The price line, without the levels that some prices also hold. */
export const price = (phone: Phone, { food, metal, cores, seconds }: Partial<Cost>): string =>
  costLine(phone, { food, metal, cores, seconds });

export const notice = (text: string): string => `<p class="vr-note">${text}</p>`;

/** A card that leads on; its content is a caption. */
export const link = (action: string, content: string, id: string | number = ''): string =>
  button(action, content, { id, look: 'vr-launch' });

export const tabs = (selected = ''): string =>
  `<div class="vr-tabs">${TABS.map(([id, fr, en]) =>
    button(id, t(fr, en), { look: id === selected ? 'on' : '', pressed: id === selected }),
  ).join('')}</div>`;

/** Recruited heroes, in the catalogue's order. */
export const ownedHeroes = (phone: Phone): string[] => Object.keys(HEROES).filter((id) => phone.m.heroes[id]);
export const talentReady = (phone: Phone, hero: string): boolean =>
  Object.keys(TALENTS).some((id) => talentAvailable(phone.m, hero, id));

// Pictures. The sheets hold their cells in the order of the tables.

const cellOf = (table: object, id: string): number => Object.keys(table).indexOf(id);

export const facilityPicture = (id: string): string => picture('works', cellOf(FACILITIES, id));
export const branchPicture = (branch: Branch): string => illustration(cellOf(CORPS, branch));

/** Illustrations of the regiments' sheet, after the three branches. */
export const OFFICE = 3;
export const DEVELOPMENT = 5;
export const MASTERY = 6;
export const REFINERY = 7;

export const illustration = (cell: number, classes = ''): string => picture('regiments', cell, classes);
