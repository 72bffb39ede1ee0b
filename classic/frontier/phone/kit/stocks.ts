/** Resources, prices and rewards. Functions that return text return markup. */
import type { Cost } from '../../ground/records.ts';
import { icon } from './icons.ts';
import type { Phone, Resource } from './phone.ts';
import { clock, n, t } from './text.ts';

type Price = Partial<Cost> | null | undefined;

const STOCKS = ['food', 'metal', 'cores'] as const;

const RESOURCES: Record<Resource, readonly [fr: string, en: string]> = {
  food: ['Vivres', 'Food'],
  metal: ['Métal', 'Metal'],
  cores: ['Noyaux', 'Cores'],
  troops: ['Troupes', 'Troops'],
};

const PRIZES: Record<(typeof STOCKS)[number], readonly [fr: string, en: string]> = {
  food: ['vivres', 'food'],
  metal: ['métal', 'metal'],
  cores: ['cristaux', 'crystals'],
};

/** A resource's name. */
export const resourceName = (key: Resource): string => t(...RESOURCES[key]);

/** A resource's icon and amount; `low` marks a shortage. */
export function numeric(key: Resource, count: number | null | undefined, low = false, suffix = ''): string {
  const amount = `${n(count)}${suffix}`;
  const name = resourceName(key);
  return `<span class="vr-num ${key}${low ? ' low' : ''}" role="img" title="${name}" aria-label="${name} ${amount}">${icon(key)}${amount}</span>`;
}

export const tickets = (amount: number): string =>
  `<span class="vr-num" role="img" aria-label="${t('Billets', 'Tickets')} ${n(amount)}">${icon('ticket')}${n(amount)}</span>`;

const missing = (text: string, value: number): string => `<span class="vr-low">${text} · ${n(value)}</span>`;

/** What something costs; stocks that do not suffice are marked. */
export function costLine({ m }: Phone, cost: Price): string {
  if (!cost) return '';
  const chips = STOCKS.filter((key) => (cost[key] ?? 0) > 0).map((key) => numeric(key, cost[key], m[key] < cost[key]!));
  if (cost.seconds) chips.push(`<span>◷ ${clock(cost.seconds)}</span>`);
  if ((cost.hq ?? 0) > m.buildings.hq) chips.push(missing(t('QG requis', 'HQ required'), cost.hq!));
  return `<div class="vr-cost">${chips.join('')}</div>`;
}

/** The cost line, and what land and laboratory still lack. */
export function fullCost(phone: Phone, cost: Price): string {
  const { land = 0, lab = 0 } = cost ?? {};
  return [
    costLine(phone, cost),
    land > phone.m.land ? missing(t('Agrandissement requis', 'Expansion required'), land) : '',
    lab > phone.m.buildings.lab ? missing(t('Laboratoire requis', 'Lab required'), lab) : '',
  ].join('');
}

/** The stocks and the headquarters suffice. */
export const canPay = ({ m }: Phone, cost: Price): boolean =>
  !!cost && (cost.hq ?? 0) <= m.buildings.hq && STOCKS.every((key) => m[key] >= (cost[key] ?? 0));

/** Everything that the price asks for is there, land, laboratory and other buildings too. */
export const afford = (phone: Phone, cost: Price): boolean =>
  canPay(phone, cost) &&
  (cost!.land ?? 0) <= phone.m.land &&
  (cost!.lab ?? 0) <= phone.m.buildings.lab &&
  (cost!.requires ?? []).every((need) => need.have >= need.level);

/** What something brings: the stocks that it holds, then what else it gives. Empty when there is nothing. */
export function prize(gain: Partial<Cost>, ...more: string[]): string {
  const chips = STOCKS.filter((key) => gain[key]).map((key) => {
    const name = t(...PRIZES[key]);
    const amount = n(gain[key]);
    return `<span class="vr-num ${key}" role="img" title="${name}" aria-label="${amount} ${name}">${icon(key)}${amount}</span>`;
  });
  const list = [...chips, ...more.filter(Boolean)];
  return list.length ? `<span class="vr-cost">${list.join('')}</span>` : '';
}
