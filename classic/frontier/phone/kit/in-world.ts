import { IN_WORLD, type Offer } from '../../ground/in-world.ts';
import { own } from './lookups.ts';
import { tiny } from './markup.ts';
import type { Phone } from './phone.ts';
import { label } from './text.ts';

/**
 * Inside the main front: what an offer does there, where that differs. Belongs beside its text, before its price; with its
 * name where several stand together.
 */
export function inWorld(phone: Phone, offer: Offer, name = ''): string {
  const there = phone.embedded && own(IN_WORLD, offer);
  return there ? tiny((name && `<b>${name}</b> · `) + label(there)) : '';
}
