import { isMonument } from './rules.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { label, t } from '../../phone/kit/text.ts';
import { type MonumentId, monuments } from './tables.ts';

interface Choice {
  selected: MonumentId;
  /** What the visited town shows: `all`, `hq`, `astrolabe` or a landmark. */
  focus: string;
  /** The visited town's last framing, and the pan that belongs to it. */
  frame: { key: string; pan: { panX?: number; panY?: number } };
}

export const fresh = (): Choice => ({
  selected: 'fountain',
  focus: 'hq',
  frame: { key: '', pan: {} },
});

export const headings = (phone: Phone) => ({
  pzHome: t('Monuments', 'Landmarks'),
  pzItem: label(monuments[phone.chosen.plaza.selected]),
  pzFair: t('Fêtes de la ville', 'Town fairs'),
  pzVisits: t('Visites et cadeaux', 'Visits and gifts'),
  pzTown: t('Visite alliée', 'Ally visit'),
});

/** Opens a landmark’s dialog. */
export function select(phone: Phone, id: string): void {
  if (!isMonument(id)) return;
  phone.chosen.plaza.selected = id;
  openDialog(phone, 'pzItem');
}

export const screens = () => import('./screens.ts');
