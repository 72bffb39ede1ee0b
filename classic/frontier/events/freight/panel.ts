import type { PublicMarch } from '../../engine/snapshots.ts';
import { coords } from '../../phone/kit/board.ts';
import { button, go } from '../../phone/kit/markup.ts';
import { openDialog, scrollTop } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { clock, t } from '../../phone/kit/text.ts';
import type { FreightTruckView } from './records.ts';

export type FreightTab = 'offers' | 'raid' | 'log';

/** What the player has chosen on the roads. */
interface Choice {
  tab: FreightTab;
  /** The offer and the truck to show; empty for the best one. */
  offer: string;
  target: string;
  /** Formation 0 to 2; null for the one that is free. */
  army: number | null;
  /** What the next tap would confirm. */
  confirm: '' | 'roll' | 'recall';
  /** Monotonic ms until which an order counts as on its way. */
  pending: number;
}

export const fresh = (): Choice => ({ tab: 'offers', offer: '', target: '', army: null, confirm: '', pending: 0 });

const name = (): string => t('Transports', 'Freight');

export const headings = () => ({ ftHome: name() });

export const trucks = ({ m }: Phone): FreightTruckView[] => m.freight?.trucks ?? [];

/** The truck that the seat owns or chases. */
export const ownTruck = (phone: Phone): FreightTruckView | undefined =>
  trucks(phone).find(({ id }) => id === phone.m.freight.own);

/** Seconds until an interceptor reaches the seat's truck, or the seat's interceptor another's; null without one. */
function contact(phone: Phone): number | null {
  const truck = ownTruck(phone);
  if (!truck || truck.raider === null || truck.contact === null) return null;
  const left = truck.contact - phone.v.time;
  return left > 0 ? left : null;
}

/** A duel or an interception needs the player. */
export const urgent = (phone: Phone): boolean => Boolean(phone.m.freight?.fight) || contact(phone) !== null;

/** A chip for the head of the screen, or nothing. */
export function alert(phone: Phone): string {
  const fight = phone.m.freight?.fight;
  if (fight)
    return button('lgCargo', `▶ ${t('Duel de transport', 'Freight duel')}`, { id: fight.id, look: 'vr-alert' });
  const left = contact(phone);
  return left === null
    ? ''
    : button('ftQuick', `Interception · <time>${clock(left)}</time> ›`, { look: 'vr-alert danger' });
}

/** The roads, from the map: the truck on the chosen sector if the seat may intercept it. */
export function mapLink(phone: Phone, sector: number): string {
  if (!phone.m.freight) return '';
  const prey = trucks(phone).find(({ tile, reason }) => tile === sector && !reason);
  const grade = (prey ?? ownTruck(phone))?.grade ?? 1;
  const text = prey ? `${name()} · ${coords(phone, sector)}` : name();
  return button('ftQuick', `${picture('freight', grade)}<span>${text}</span>`, { id: prey?.id });
}

/** Opens the dialog on a truck, or on the seat's own business. */
export function select(phone: Phone, id: string): void {
  const truck = trucks(phone).find((entry) => entry.id === id);
  const tab: FreightTab = truck && truck.id !== phone.m.freight.own ? 'raid' : 'offers';
  Object.assign(phone.chosen.freight, { target: truck?.id ?? '', tab, confirm: '' });
  openDialog(phone, 'ftHome');
  scrollTop(phone);
}

/** A wide link to the roads. */
export const link = (phone: Phone): string => (phone.m.freight ? go('ftHome', name()) : '');

/** The button that stands in for calling a truck back. */
export const order = (_phone: Phone, { truck }: PublicMarch): string => button('ftQuick', `${name()} ›`, { id: truck });

export const screens = () => import('./screens.ts');
