import type { Label } from '../../ground/records.ts';

export type StanceId = 'balanced' | 'shelter' | 'counter' | 'reserve';

/** Siege seconds during which the forward shelter protects; the last instant counts. */
export const SHELTER_TIME = 4;

/** What a stance changes, per cent: volleys that the garrison takes or deals, and the last stand by its strength. */
export const STANCE_EFFECT = {
  shelter: { early: -30, late: 6 },
  counter: { own: 18, received: 10 },
  reserve: { strong: -10, weak: 23 },
} as const;
const EFFECT = STANCE_EFFECT;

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
    descFr: `Volées subies −${-EFFECT.shelter.early} % pendant les ${SHELTER_TIME} premières secondes, puis +${EFFECT.shelter.late} %. Protège le début du siège.`,
    descEn: `Incoming volleys −${-EFFECT.shelter.early}% for the first ${SHELTER_TIME} seconds, then +${EFFECT.shelter.late}%. Protects the opening.`,
  },
  counter: {
    fr: 'Contre-offensive',
    en: 'Counterattack',
    descFr: `Volées infligées +${EFFECT.counter.own} % et subies +${EFFECT.counter.received} %. Utile si tu peux finir vite.`,
    descEn: `Outgoing volleys +${EFFECT.counter.own}%, incoming +${EFFECT.counter.received}%. Useful if you can finish early.`,
  },
  reserve: {
    fr: 'Dernier carré',
    en: 'Last stand',
    descFr: `Volées infligées −${-EFFECT.reserve.strong} % tant que la défense tient au moins la moitié de ses PV, puis +${EFFECT.reserve.weak} % sous la moitié.`,
    descEn: `Outgoing volleys −${-EFFECT.reserve.strong}% at half defense HP or more, +${EFFECT.reserve.weak}% below half.`,
  },
};
