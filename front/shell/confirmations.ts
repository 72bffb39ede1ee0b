/** What happens to an order before it is sent, and what the player is told once it was accepted. */
import { FAST_WAIT } from '../../shared/city-numbers.ts';
import { purchaseQuestion, supplyReceipt } from '../economy/receipt.ts';
import { itemArt } from '../economy/shop.ts';
import { DEPOT } from '../ground/encounters.ts';
import { flash } from '../kit/notice.ts';
import type { ActionRequest, StateSnapshot } from '../snapshot.ts';
import { admissions } from '../social/rules.ts';
import { ask } from './question.ts';
import type { Held } from './sync.ts';

export interface Prepared {
  order: ActionRequest;
  /** Told when the order is accepted, in place of the usual words. */
  receipt?: string;
}

/** Asked before the order is sent. */
const QUESTIONS: Record<string, string> = {
  adminRevokeInvites: 'Annuler toutes les invitations en attente ?',
  adminAdvance: 'Avancer définitivement l’horloge de tous les mondes ?',
  recoveryCode: 'Remplacer le code de récupération précédent ?',
  'social.leave': 'Quitter cette alliance ?',
};

/** What a player agrees to, in one word. Operators keep the browser's own question, which nothing can overlay. */
const AGREED: Record<string, string> = {
  'economy.buyItem': 'Acheter',
  'economy.orderGoods': 'Acheter',
  'social.create': 'Fonder',
  'social.leave': 'Quitter',
  'social.rank': 'Remettre',
  recoveryCode: 'Remplacer',
};

/**
 * Readies an order, and asks the player first where it has a price. The world goes on while they think: if the question
 * has changed by a word, it is asked again.
 */
export async function agree(held: Held, order: ActionRequest): Promise<Prepared | null> {
  let agreed: string | undefined;
  for (;;) {
    const prepared = prepare(held.state, order);
    const text = prepared && questionOf(held.state, order);
    if (!text || text === agreed) return prepared;
    if (!Object.hasOwn(AGREED, order.action)) return confirm(text) ? prepared : null;
    const picture = order.action.startsWith('economy.') ? itemArt(String(order.id), held.state) : '';
    if (!(await ask({ text, picture, yes: AGREED[order.action]! }))) return null;
    agreed = text;
  }
}

/** What the player is asked before this order is sent, if anything. */
function questionOf(state: StateSnapshot | undefined, order: ActionRequest): string | undefined {
  const { economy, player, social } = state ?? {};
  switch (order.action) {
    case 'adminInvites':
      return isTrue(order.locked)
        ? 'Exiger une invitation pour chaque nouveau compte ?'
        : 'Ouvrir les inscriptions et annuler les codes en attente ?';
    case 'social.create':
      return social && admissions(social) ? 'Fonder quand même ? Tes invitations seront perdues.' : undefined;
    case 'social.rank': {
      const member = social?.alliance?.members.find(({ id }) => id === Number(order.id));
      return member && Number(order.rank) === 5 ? `Remettre le commandement à ${member.name} ?` : undefined;
    }
    default:
      return Object.hasOwn(QUESTIONS, order.action)
        ? QUESTIONS[order.action]
        : purchaseQuestion(economy, order, player?.gold ?? 0);
  }
}

/** The order as it is sent, and what its acceptance tells; null when what it wants is gone. */
export function prepare(state: StateSnapshot | undefined, order: ActionRequest): Prepared | null {
  const receipt = supplyReceipt(state?.economy, order);
  if (receipt === false) return null;
  switch (order.action) {
    case 'economy.openChest':
      return openChests(state, order);
    case 'economy.orderGoods':
      return state?.economy?.goods?.some(({ id }) => id === order.id) ? { order, receipt } : null;
    case 'adminFastTimers':
      return { order: { ...order, enabled: isTrue(order.enabled) }, receipt };
    case 'adminInvites':
      return { order: { ...order, locked: isTrue(order.locked) }, receipt };
    default:
      return { order, receipt };
  }
}

const isTrue = (value: unknown): boolean => value === true || value === 'true';

/** The button names the chests; all must still be closed. */
function openChests(state: StateSnapshot | undefined, { action, ids }: ActionRequest): Prepared | null {
  const wanted = String(ids).split(',');
  const chests = (state?.economy?.chests ?? []).filter((chest) => !chest.opened && wanted.includes(String(chest.id)));
  if (chests.length !== wanted.length) {
    flash('Vérifie les coffres disponibles.', true);
    return null;
  }
  const sum = (key: 'gold' | 'stars') => chests.reduce((total, chest) => total + chest[key], 0);
  const stars = sum('stars');
  const bonus = stars > 0 ? ` · +${stars} étoile${stars > 1 ? 's' : ''}` : '';
  return { order: { action, ids: wanted }, receipt: `Reçu · +${sum('gold')} or${bonus}` };
}

/** Messages that were reported on this page, by the commander who did it. */
const reported = new Set<string>();

/** What an accepted order leads to, if the player wants it: a blocked author's message is no longer there to be reported. */
export async function nextAfter({ action, id }: ActionRequest, commander = ''): Promise<ActionRequest | undefined> {
  const message = `${commander}/${id}`;
  if (action === 'social.report') reported.add(message);
  if (action !== 'social.block' || reported.has(message)) return undefined;
  const text = 'Tu ne liras plus ce commandant. Signaler aussi son message à la modération ?';
  return (await ask({ text, picture: '', yes: 'Signaler' })) ? { action: 'social.report', id } : undefined;
}

/** The usual words for an accepted order. */
export function receiptOf(order: ActionRequest, answer: StateSnapshot): string {
  switch (order.action) {
    case 'adminFastTimers':
      return answer.ops?.fastTimers
        ? `Mode rapide activé · ${FAST_WAIT} secondes`
        : 'Délais normaux rétablis pour les prochaines actions';
    case 'economy.orderGoods':
      return `Achat livré dans ta ville · ${answer.player?.gold} or restants`;
    case 'practiceAlly':
      return 'Allié ajouté. Ouvre Monde puis Alliés pour visiter sa base.';
    case 'world.redirect':
      return `Nouvelle destination · secteur ${order.sector}`;
    case 'world.depot':
      return `Dépôt récupéré · +${DEPOT.food} vivres et +${DEPOT.metal} métal pour ta cité.`;
    case 'social.chat':
      return 'Message envoyé';
    default:
      return 'Action enregistrée';
  }
}
