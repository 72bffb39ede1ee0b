import { openDialog, scrollTop } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import type { CityWarRow } from './view.ts';

interface Choice {
  /** The city in the dialog; null shows the list. */
  city: number | null;
  /** The past offensive in the dialog; empty when none. */
  result: string;
  /** Formation and soldiers to commit; null leaves them to the panel. */
  army: number | null;
  count: number | null;
  /** Campaign, seat, alliance and season that all this was chosen for. */
  scope: string;
  /** Offensive and phase of the city in the dialog, as last seen. */
  seen: string;
}

const undecided = { army: null, count: null } as const;

export const fresh = (): Choice => ({ ...undecided, city: null, result: '', scope: '', seen: '' });

export const cityWarName = (): string => t('Offensives de ville', 'City offensives');
export const headings = () => ({ twCity: cityWarName() });

/** The offensive that runs at a city. */
export const warAt = ({ v }: Phone, city: number | null): CityWarRow | undefined =>
  v.cities.wars.find(({ tile }) => tile === city);

/** Opens a city's page, or the list. */
export function open(phone: Phone, city: number | null): void {
  Object.assign(phone.chosen.cityWar, undecided, { city, result: '', seen: '' });
  openDialog(phone, 'twCity');
  scrollTop(phone);
}

/** Takes every snapshot. */
export function receive(phone: Phone): void {
  const { v, m } = phone;
  const choice = phone.chosen.cityWar;
  const scope = [v.campaign, m.id, m.alliance, v.season].join('/');
  if (scope !== choice.scope) Object.assign(choice, fresh(), { scope });

  const shown = phone.dialog === 'twCity' && !choice.result && choice.city !== null;
  const war = shown ? warAt(phone, choice.city) : undefined;
  const seen = war ? `${war.id}/${war.phase}` : '';
  // The battle, or its end, has to be read from the top.
  if (shown && choice.seen && seen !== choice.seen && (!war || war.phase === 'fight')) scrollTop(phone);
  choice.seen = seen;
}

export const screens = () => import('./screens.ts');
