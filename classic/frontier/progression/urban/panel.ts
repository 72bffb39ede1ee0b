import { BUILDINGS } from '../../ground/vocabulary.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import { own } from '../../phone/kit/lookups.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { label, t } from '../../phone/kit/text.ts';
import { monuments } from '../plaza/tables.ts';
import { type LayoutPreview, near, other, partner } from './rules.ts';

interface Choice {
  /** The plan on the preview page; behind the last one stands the layout before the last load. */
  chosen: number;
  cache: { key: string; result: LayoutPreview | null } | null;
}

export const fresh = (): Choice => ({ chosen: 0, cache: null });
export const placed = (phone: Phone, id: string): Plot | undefined => own(phone.m.layout, id);

export const headings = () => ({
  ubHome: t('Plans et voisinage', 'Plans and neighbours'),
  ubPlan: t('Aperçu du plan', 'Plan preview'),
});

/** A layout can also hold landmarks. */
export const plotName = (id: string): string => label(own(BUILDINGS, id) ?? own(monuments, id));

/** Whether a building would reach its partner from this plot; may be empty. */
export function previewText(phone: Phone, building: string, at: Plot): string {
  const mate = partner(building) && other(building);
  const home = mate ? placed(phone, mate) : undefined;
  if (!mate || !home) return '';
  return near(at, home)
    ? `✓ ${plotName(mate)} · ${t('à portée', 'in range')}`
    : `↔ ${plotName(mate)} · ${t('trop loin', 'too far')}`;
}

export const screens = () => import('./screens.ts');
