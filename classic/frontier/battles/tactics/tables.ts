import { percent } from '../../ground/gains.ts';
import type { Label } from '../../ground/records.ts';

/** The three short orders a commander may give to its own camp during a siege. */
export type TacticalOrder = 'press' | 'hold' | 'jam';

/** What an order does to its own camp's volleys, and to the volleys that its camp receives. */
export const VOLLEY_EFFECT = {
  press: { own: 0.5, received: 0.2 },
  hold: { own: -0.15, received: -0.45 },
};
/** Share of the next enemy ability that a disruption removes. */
export const JAM_EFFECT = 0.55;

export const ORDERS: Record<TacticalOrder, Label> = {
  press: {
    fr: 'Percée',
    en: 'Push',
    descFr: `Volées +${percent(VOLLEY_EFFECT.press.own)} %, dégâts reçus +${percent(VOLLEY_EFFECT.press.received)} %.`,
    descEn: `Volley +${percent(VOLLEY_EFFECT.press.own)}%, incoming damage +${percent(VOLLEY_EFFECT.press.received)}%.`,
  },
  hold: {
    fr: 'Couverture',
    en: 'Cover',
    descFr: `Dégâts reçus −${percent(-VOLLEY_EFFECT.hold.received)} %, volées −${percent(-VOLLEY_EFFECT.hold.own)} %.`,
    descEn: `Incoming damage −${percent(-VOLLEY_EFFECT.hold.received)}%, volley −${percent(-VOLLEY_EFFECT.hold.own)}%.`,
  },
  jam: {
    fr: 'Brouillage',
    en: 'Disrupt',
    descFr: `Réduit de ${percent(JAM_EFFECT)} % le prochain pouvoir adverse.`,
    descEn: `Weaken the next enemy power by ${percent(JAM_EFFECT)}%.`,
  },
};

/** Seconds an order stays in force. */
export const DURATION = 3;
/** Seconds between two orders of one commander. */
export const COOLDOWN = 4;
/** Orders per commander and siege, over all its armies and both sides. */
export const LIMIT = 2;
/** Seconds within which another commander's ability may link to the last one. */
export const WINDOW = 3.25;

/** A linked ability is stronger after one of another kind than after its like. */
export const LINK_SAME_KIND = 1.25;
export const LINK_OTHER_KIND = 1.4;

/** Most orders that one volley may list. */
export const ACTIONS_KEPT = 12;
