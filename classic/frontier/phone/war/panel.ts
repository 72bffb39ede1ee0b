import type { Phone } from '../kit/phone.ts';
import { t } from '../kit/text.ts';
import type { Departure } from './departure.ts';
import type { Mission } from './mission.ts';

/** What the player has chosen for a deployment, and what he searches on the board. */
interface Choice {
  selection: number;
  amount: number;
  mission: Mission;
  /** The rally to join. */
  rallyId: string | null;
  /** The sector that was shown for what it yields. */
  harvest: number | null;
  query: string;
  /** Armies on whose way out no snapshot has told yet. */
  sent: Departure[];
}

export const fresh = (): Choice => ({
  selection: 0,
  amount: 5,
  mission: 'attack',
  rallyId: null,
  harvest: null,
  query: '',
  sent: [],
});

export const headings = ({ chosen }: Phone) => ({
  front: t('Guerre des bases', 'Base warfare'),
  stronghold: t('Quartier général', 'Headquarters'),
  operations: t('Opérations', 'Operations'),
  army: t('Armée', 'Army'),
  intel: t('Secteur', 'Sector'),
  deploy: chosen.war.mission === 'gather' ? t('Récolte', 'Gather') : t('Déploiement', 'Deployment'),
});

export const screens = () => import('./screens.ts');
