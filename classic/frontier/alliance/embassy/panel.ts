/*
 * Holds the light part of the embassy dialog: the draft's starting values, the title and the count
 * of offers awaiting the viewer, while the screens load on demand.
 */
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import { type EnvoyOffer, type Good } from './rules.ts';

interface Choice {
  /**
   * Trade and peace fields live side by side, so switching the kind need not lose the other's
   * values.
   */
  draft: { selected: string; kind: 'trade' | 'peace'; give: Good; send: number; ask: number; duration: number };
  seat: string;
}

export const fresh = (): Choice => ({ draft: emptyDraft(), seat: '' });

export const emptyDraft = () => ({
  /** The side that an offer is written to; empty when none is chosen. */
  selected: '',
  kind: 'trade' as EnvoyOffer['kind'],
  give: 'food' as Good,
  send: 50,
  ask: 50,
  duration: 300,
});

export const record = (phone: Phone) => phone.m.tarrowen?.embassy;
export const embassyName = (): string => t('Ambassade', 'Embassy');
/**
 * Zero when there is no embassy record.
 */
export const incoming = (phone: Phone): number =>
  record(phone)?.offers.filter(({ to }) => to === phone.m.id).length ?? 0;

export const headings = () => ({ twDiplomacy: embassyName() });

export const screens = () => import('./screens.ts');
