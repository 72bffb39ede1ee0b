import type { Label } from '../../ground/records.ts';

export type StanceId = 'balanced' | 'shelter' | 'counter' | 'reserve';

/** How a headquarters garrison fights a siege. */
export const STANCES: Record<StanceId, Label> = {
  balanced: {
    fr: 'Équilibre',
    en: 'Balanced',
    descFr: 'Aucun modificateur. Un choix stable quand tu ignores la force adverse.',
    descEn: 'No modifier. A steady choice when enemy strength is unknown.',
  },
  shelter: {
    fr: 'Abri avancé',
    en: 'Forward shelter',
    descFr: 'Volées subies −30 % pendant les 4 premières secondes, puis +6 %. Protège le début du siège.',
    descEn: 'Incoming volleys −30% for the first 4 seconds, then +6%. Protects the opening.',
  },
  counter: {
    fr: 'Contre-offensive',
    en: 'Counterattack',
    descFr: 'Volées infligées +18 % et subies +10 %. Utile si tu peux finir vite.',
    descEn: 'Outgoing volleys +18%, incoming +10%. Useful if you can finish early.',
  },
  reserve: {
    fr: 'Dernier carré',
    en: 'Last stand',
    descFr: 'Volées infligées −10 % tant que la défense tient au moins la moitié de ses PV, puis +23 % sous la moitié.',
    descEn: 'Outgoing volleys −10% at half defense HP or more, +23% below half.',
  },
};

/** Siege seconds during which the forward shelter protects; the last instant counts. */
export const SHELTER_TIME = 4;
