/*
 * Draws the embassy screen and the embassy notices that other screens embed, and turns presses
 * into orders. The page reads the world view and the embassy record, while the player's unfinished
 * proposal lives in a draft on the phone object. Press handlers change that draft, and the next
 * drawing of the page reflects it. One function turns the draft into terms for the preview, the
 * confirmation key and the order sent, so the three agree. Sending an offer or accepting one needs
 * a confirmed press; declining and withdrawing do not.
 */
import type { Order } from '../../engine/commands.ts';
import { sideOf } from '../../ground/sides.ts';
import { player } from '../../phone/kit/board.ts';
import { button, type ButtonOptions, go, launch, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { scrollTop } from '../../phone/kit/navigation.ts';
import { armed, confirmed, control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { rows } from '../../phone/kit/pieces.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import { cover } from '../../territory/hub/pieces.ts';
import { TRUCE, WAR_FINAL, WAR_LENGTH, WAR_MUSTER } from '../../territory/season/tables.ts';
import { SHARE } from '../../territory/war/tables.ts';
import { protectedPair, treaty } from './pacts.ts';
import { emptyDraft, record, embassyName, incoming } from './panel.ts';
import {
  type EnvoyOffer,
  type FinishedOffer,
  type Good,
  isFair,
  maySwitch,
  type Obstacle,
  type Pact,
  type Terms,
} from './rules.ts';
import { LIFE, LOTS, OFFER_MARGIN, outcomes, REST, TERMS } from './tables.ts';
import type { EmbassyPeer } from './view.ts';

/**
 * French comes first because the pairs are spread straight into t, so swapping the two would swap
 * the languages.
 */
type Texts = readonly [fr: string, en: string];

/**
 * The key order here is also the order of the give buttons, since tradeForm walks Object.keys of
 * this table.
 */
const GOODS: Record<Good, Texts> = { food: ['vivres', 'food'], metal: ['métal', 'metal'] };
const KINDS: Record<EnvoyOffer['kind'], Texts> = { trade: ['Troc', 'Trade'], peace: ['Pacte', 'Pact'] };

/**
 * The empty string means no obstacle and has no entry, so callers test the reason before the
 * lookup. The rest text has no full stop because composer appends a countdown to it.
 */
const OBSTACLES: Record<Exclude<Obstacle, ''>, Texts> = {
  war: ['Vous êtes en guerre.', 'Your sides are at war.'],
  rest: ['Délai avant une autre offre', 'Time until another offer'],
  pending: ['Offre en cours ou boîte pleine.', 'Offer pending or inbox full.'],
  pact: ['Un camp est déjà lié par un pacte.', 'One side already has a pact.'],
  combat: [
    'Terminez les opérations hostiles entre vos camps avant de signer.',
    'Finish hostile operations between your sides before signing.',
  ],
  mixed: [
    'Un chef IA ne peut pas engager ses membres humains dans un pacte.',
    'An AI leader cannot commit human members to a pact.',
  ],
  late: ['La saison se termine trop tôt.', 'Too little time remains in the season.'],
};

/**
 * The minutes are worked out from the table when the module loads, so the wording follows a
 * changed REST. A REST of 1800 would read as 30 min.
 */
const PROMISE: Texts = [
  `Dès la signature, les deux camps renoncent aux sièges, aux prises de secteurs et aux déclarations de guerre entre eux. Les convois et les classements restent disputés. Le pacte ne peut pas être rompu. Un nouveau pacte est possible ${REST / 60} min après son échéance.`,
  `From signing, both sides give up sieges, sector captures and war declarations against each other. Convoys and rankings stay contested. The pact cannot be broken. A new pact is possible ${REST / 60} min after it expires.`,
];
const LEAVING: Texts = [
  'Un membre peut partir quand ses opérations le permettent. Le pacte le suit. Jusqu’à l’échéance, il ne peut rejoindre que son ancien camp.',
  'A member may leave when their operations allow it. The pact follows them. Until it expires, they can only rejoin their former side.',
];
const TRADING: Texts = [
  'Tu échanges tes propres stocks avec le commandant indiqué. Ton dépôt est réservé à l’envoi. Le destinataire paie en acceptant, et les deux livraisons sont immédiates. Un retrait, un refus, l’échéance, un changement de chef, une guerre entre vos camps ou la fin de saison te rendent le dépôt.',
  'You trade your own stock with the named commander. Your deposit is reserved when sent. The recipient pays on acceptance, and both deliveries are immediate. A withdrawal, refusal, expiry, leadership change, war between your sides or the season’s end returns the deposit.',
];
const DECLARING: Texts = [
  `Pendant ${WAR_LENGTH / 60} min, les membres ne peuvent pas changer de camp. Les opérations en cours continuent. Toute offre en attente entre vos deux camps est annulée et les dépôts sont rendus.`,
  `For ${WAR_LENGTH / 60} min members cannot change sides. Running operations continue. Every pending offer between your two sides is cancelled and deposits are returned.`,
];
const { victory } = SHARE;
const WAGING: Texts = [
  `Après ${WAR_MUSTER / 60} min de mobilisation, prises et sièges comptent pour la guerre. Les villes et la capitale rapportent le double pendant les ${WAR_FINAL / 60} dernières minutes. Les vainqueurs actifs se partagent ${victory.points} points et gagnent chacun ${victory.cores} cristaux et ${victory.tickets} billets. Les autres participants gagnent ${SHARE.cores} cristaux. Les déclarations sont ensuite bloquées ${TRUCE / 60} min. Les attaques restent possibles.`,
  `After ${WAR_MUSTER / 60} min of muster, captures and sieges count for the war. Cities and the capital score double in the last ${WAR_FINAL / 60} min. Active winners split ${victory.points} points and each earn ${victory.cores} crystals and ${victory.tickets} tickets. Other participants earn ${SHARE.cores} crystals. Declarations are then blocked for ${TRUCE / 60} min. Attacks remain possible.`,
];

/**
 * With just two goods, the one given settles the one asked for, which is why a trade's terms store
 * give and no second good.
 */
const other = (good: Good): Good => (good === 'food' ? 'metal' : 'food');
const side = (phone: Phone): string => sideOf(phone.m);
const left = (phone: Phone, end: number): string => clock(end - phone.v.time);
/**
 * Both names are escaped here because the result goes straight into markup. Callers must not
 * escape it again.
 */
const names = ({ nameA, nameB }: Pick<Pact, 'nameA' | 'nameB'>): string => `${esc(nameA)} / ${esc(nameB)}`;
const amount = (good: Good, count: number): string => `${n(count)} ${t(...GOODS[good])}`;
const pactLine = (phone: Phone, pact: Pact): string =>
  `${t('Pacte', 'Pact')} · ${names(pact)} · ${left(phone, pact.end)}`;

/**
 * Terms are stored from the proposer's point of view, so the two rows swap for the recipient. With
 * give food, send 100 and ask 200, the proposer reads give 100 food and receive 200 metal, while
 * the recipient reads give 200 metal and receive 100 food.
 */
function terms(deal: Terms, proposer: boolean): string {
  if (deal.kind === 'peace') return `<p><b>${t('Pacte', 'Pact')} ${clock(deal.duration)}</b></p>`;
  const sent = amount(deal.give, deal.send);
  const asked = amount(other(deal.give), deal.ask);
  return rows(
    row(t('Tu donnes', 'You give'), `<b>${proposer ? sent : asked}</b>`),
    row(t('Tu reçois', 'You receive'), `<b class="vr-good">${proposer ? asked : sent}</b>`),
  );
}

const stock = (phone: Phone): string => `${amount('food', phone.m.food)} · ${amount('metal', phone.m.metal)}`;
const paragraphs = (...texts: Texts[]): string => texts.map((text) => tiny(t(...text))).join('');
const warningLine = (text: string): string => `<p class="vr-low">${text}</p>`;

// Offers.

function offerCard(phone: Phone, offer: EnvoyOffer & { reason: Obstacle }): string {
  const proposer = offer.from === phone.m.id;
  // The partner is whichever end of the offer is not the player. If that commander is no longer
  // among the peers, nothing is found and the partner row is left out. The record must exist here,
  // which page has checked before drawing any card.
  const partner = record(phone)!.peers.find(({ recipient }) => recipient === (proposer ? offer.to : offer.from));
  // Only the recipient of a trade still has something to pay, so the price is zero for the
  // proposer and for pacts. If an offer gives food and asks 200 metal, a recipient holding 150
  // metal is short.
  const price = !proposer && offer.kind === 'trade' ? offer.ask : 0;
  const short = offer.kind === 'trade' && price > phone.m[other(offer.give)];
  // The offer's own reason outranks a lack of stock, so one warning at most is shown.
  const obstacle = offer.reason
    ? t(...OBSTACLES[offer.reason])
    : short
      ? t('Stock insuffisant', 'Insufficient stock')
      : '';
  const note = () => {
    if (offer.kind === 'peace') return paragraphs(PROMISE, LEAVING);
    if (proposer) return tiny(t('Ton dépôt est réservé.', 'Your deposit is reserved.'));
    return `
      ${row(t('Tes stocks actuels', 'Your current stock'), `<b>${stock(phone)}</b>`)}
      ${tiny(t('Livraison immédiate sur tes stocks personnels.', 'Immediate delivery using your own stock.'))}
    `;
  };
  // The answer and the offer id travel as one string joined by a slash, which dpReply splits
  // again.
  const reply = (answer: string, text: string, off = false, cls = '') =>
    control(phone, 'dpReply', text, { id: `${answer}/${offer.id}`, look: cls, disabled: off });
  // This key must be spelled exactly like the id that reply builds for accept, because dpReply
  // hands that id to confirmed. A mismatch would leave the label out of step with the press.
  const accept = armed(phone, `accept/${offer.id}`) ? t('Confirmer', 'Confirm') : t('Accepter', 'Accept');
  // An obstacle disables accepting alone, so the recipient can still decline and the proposer can
  // still withdraw.
  return panel(`
    ${title(`${proposer ? t('Envoyée', 'Outgoing') : t('Reçue', 'Incoming')} · ${left(phone, offer.end)}`, names(offer))}
    ${partner ? row(t('Partenaire', 'Partner'), `<b>${esc(partner.chief)}</b>`) : ''}
    ${terms(offer, proposer)}
    ${note()}
    ${obstacle && warningLine(obstacle)}
    ${
      proposer
        ? reply('withdraw', t('Retirer mon offre', 'Withdraw offer'), false, 'vr-wide')
        : `<div class="vr-two">${reply('decline', t('Refuser', 'Decline'))}${reply('accept', accept, !!obstacle, 'vr-go')}</div>`
    }
  `);
}

/**
 * The extra options are spread last, so they would override id or pressed if they carried those
 * keys.
 */
const toggle = (
  action: string,
  id: string | number,
  text: string,
  pressed: boolean,
  more: ButtonOptions = {},
): string => button(action, text, { id, pressed, ...more });
const choices = (...buttons: string[]): string => `<div class="vr-tabs">${buttons.join('')}</div>`;

/**
 * The draft keeps the fields of both kinds at once, so switching tabs loses nothing. This picks
 * only the fields that belong to the chosen kind.
 */
const deal = (phone: Phone): Terms =>
  phone.chosen.embassy.draft.kind === 'peace'
    ? { kind: 'peace', duration: phone.chosen.embassy.draft.duration }
    : {
        kind: 'trade',
        give: phone.chosen.embassy.draft.give,
        send: phone.chosen.embassy.draft.send,
        ask: phone.chosen.embassy.draft.ask,
      };

function tradeForm(phone: Phone): string {
  const { draft } = phone.chosen.embassy;
  const back = other(draft.give);
  const goods = (Object.keys(GOODS) as Good[]).map((good) =>
    toggle('dpGive', good, `${t('Donner', 'Give')} ${t(...GOODS[good])}`, good === draft.give),
  );
  // Request lots that would be unfair against the chosen deposit are disabled, while deposit lots
  // stay open because dpSend adjusts the request when needed.
  return `
    ${row(t('Tes stocks', 'Your stock'), `<b>${stock(phone)}</b>`)}
    ${choices(...goods)}
    <p>${t('Déposer', 'Deposit')}</p>
    ${choices(...LOTS.map((lot) => toggle('dpSend', lot, n(lot), lot === draft.send, { about: t(...GOODS[draft.give]) })))}
    <p>${t('Demander ·', 'Request ·')} ${t(...GOODS[back])}</p>
    ${choices(...LOTS.map((lot) => toggle('dpAsk', lot, n(lot), lot === draft.ask, { disabled: !isFair(draft.send, lot), about: t(...GOODS[back]) })))}
    ${terms(deal(phone), true)}
    ${paragraphs(TRADING)}
  `;
}

/**
 * A term longer than the time left in the season cannot be picked. The term already in the draft
 * may still outgrow that time, so composer tests it again before enabling the send button.
 */
const pactForm = (phone: Phone): string =>
  choices(
    ...TERMS.map((term) =>
      toggle('dpDuration', term, clock(term), term === phone.chosen.embassy.draft.duration, {
        disabled: phone.v.left < term,
      }),
    ),
  ) + paragraphs(PROMISE, LEAVING);

function composer(phone: Phone, peer: EmbassyPeer): string {
  const { draft } = phone.chosen.embassy;
  // Reasons are kept per kind, so a peer may be closed to pacts yet open to trade. A reason
  // replaces the whole form, but the kind tabs stay so the player can switch.
  const reason = peer.reasons[draft.kind];
  const kinds = (Object.keys(KINDS) as EnvoyOffer['kind'][]).map((kind) =>
    toggle('dpKind', kind, t(...KINDS[kind]), kind === draft.kind),
  );
  const form = () => {
    // The deposit comes out of the player's own stock of the given good: sending 500 with 400 in
    // stock disables the button.
    const short = draft.kind === 'trade' && phone.m[draft.give] < draft.send;
    // A pact needs its full duration left in the season, while a trade needs only OFFER_MARGIN.
    const late = phone.v.left < (draft.kind === 'peace' ? draft.duration : OFFER_MARGIN);
    const text = armed(phone, offerKey(phone, peer.id))
      ? t('Confirmer l’envoi', 'Confirm and send')
      : t('Proposer', 'Make offer');
    return `
      ${draft.kind === 'trade' ? tradeForm(phone) : pactForm(phone)}
      ${short ? warningLine(t('Stock insuffisant', 'Insufficient stock')) : ''}
      ${tiny(t(`Offre valable ${LIFE / 60} min au maximum.`, `Offer valid for up to ${LIFE / 60} min.`))}
      ${control(phone, 'dpOffer', text, { id: peer.id, disabled: short || late })}
    `;
  };
  const wait = reason === 'rest' ? ` · ${left(phone, peer.waits[draft.kind])}` : '';
  return panel(`
    ${title(t('Destinataire', 'Recipient'), esc(peer.name))}
    ${row(t('Commandant', 'Commander'), `<b>${esc(peer.chief)}${state(peer)}</b>`)}
    ${choices(...kinds)}
    ${reason ? warningLine(t(...OBSTACLES[reason]) + wait) : form()}
    ${button('dpBack', t('Changer de destinataire', 'Change recipient'), { look: 'vr-wide' })}
  `);
}

/**
 * The AI mark is tested first, so a bot that also counts as away shows only as AI.
 */
const state = ({ bot, away }: EmbassyPeer): string =>
  bot ? ` · ${t('IA', 'AI')}` : away ? ` · ${t('Absent', 'Away')}` : '';
/**
 * The key covers the peer and the full terms, so a confirmation armed for one deal does not match
 * after the amount, good, duration or recipient changes.
 */
const offerKey = (phone: Phone, peer: string): string => JSON.stringify([peer, deal(phone)]);

function negotiation(phone: Phone): string {
  const { draft } = phone.chosen.embassy;
  const { chief, peers } = record(phone)!;
  // Without the chief flag the player gets an explanation and no controls for composing an offer.
  if (!chief) {
    const text = t(
      'Ton chef négocie pour ton camp. Les échanges utilisent ses stocks personnels.',
      'Your leader negotiates for your side. Trades use the leader’s own stock.',
    );
    return `<p class="vr-note">${text}</p>`;
  }
  // The selection is looked up again at each drawing. An id that matches no current peer falls
  // back to the list of recipients.
  const peer = peers.find(({ id }) => id === draft.selected);
  if (peer) return composer(phone, peer);
  return panel(`
    <h3>${t('Négocier avec un camp', 'Negotiate with a side')}</h3>
    <p>${t(
      'Un chef ou un joueur seul peut proposer un échange privé ou un pacte public. Les chefs IA répondent selon leurs stocks et leur position sur la carte.',
      'A leader or solo player can propose a private trade or a public pact. AI leaders answer according to their stock and their position on the map.',
    )}</p>
    <div class="vr-links">${peers.map((entry) => go('dpPeer', esc(entry.name) + state(entry), entry.id)).join('')}</div>
  `);
}

// What has been agreed.

function finished(phone: Phone, line: FinishedOffer): string {
  const proposer = line.from === phone.m.id;
  // Only the proposer put down a deposit, and the result trade means it was delivered. Any other
  // result of a trade shows it as returned.
  const returned = line.kind === 'trade' && proposer && line.result !== 'trade';
  return `
    ${row(`<b>${label(outcomes[line.result])}</b>`, clock(phone.v.time - line.at))}
    ${tiny(names(line))}
    ${terms(line, proposer)}
    ${returned ? tiny(t('Dépôt rendu', 'Deposit returned')) : ''}
  `;
}

function history(phone: Phone): string {
  const { log } = record(phone)!;
  const heading = t('Tes accords et réponses · temps écoulé', 'Your agreements and replies · elapsed time');
  // Inside the callback, row is a log entry and hides the imported markup helper of that name.
  return log.length ? panel(`<h3>${heading}</h3>${log.map((row) => finished(phone, row)).join('')}`) : '';
}

export function page(phone: Phone): string {
  const embassy = record(phone);
  if (!embassy) return '';
  // The draft belongs to one campaign, season, commander and side. When any of these changes, the
  // draft is replaced during drawing, so a half-written offer does not carry over to another seat.
  const key = [phone.v.campaign, phone.v.season, phone.m.id, side(phone)].join();
  if (key !== phone.chosen.embassy.seat) {
    phone.chosen.embassy.seat = key;
    phone.chosen.embassy.draft = emptyDraft();
  }
  const mine = treaty(phone.v, side(phone));
  const received = ({ to }: EnvoyOffer) => Number(to === phone.m.id);
  // The sort works on a copy because sorting in place would reorder the record itself. Received
  // offers count as 1 and sent ones as 0, so received ones come first and equal ones keep their
  // order.
  const offers = [...embassy.offers].sort((a, b) => received(b) - received(a));
  // The player's own pact is left out by object identity, so treaty has to hand back the very
  // object held in this list.
  const others = phone.v.tarrowen.embassy.pacts.filter((pact) => pact.end > phone.v.time && pact !== mine);
  return `
    ${cover('embassy', embassyName(), t('Accords entre camps', 'Agreements between sides'))}
    ${mine ? panel(`<p class="vr-good"><b>${pactLine(phone, mine)}</b></p>${paragraphs(PROMISE, LEAVING)}`) : ''}
    ${offers.map((offer) => offerCard(phone, offer)).join('')}
    ${negotiation(phone)}
    ${
      others.length
        ? panel(
            `<h3>${t('Autres pactes', 'Other pacts')}</h3>${others.map((pact) => row(names(pact), left(phone, pact.end))).join('')}`,
          )
        : ''
    }
    ${history(phone)}
  `;
}

// Pieces for other screens.

export function link(phone: Phone): string {
  if (!record(phone)) return '';
  const offers = incoming(phone);
  const pact = treaty(phone.v, side(phone));
  // Waiting offers outrank the pact's countdown, and the general label appears only when there is
  // neither.
  const state = offers
    ? t('Offres reçues', 'Offers received')
    : pact
      ? left(phone, pact.end)
      : t('Troc et pactes', 'Trade and pacts');
  return launch('twDiplomacy', 'embassy', embassyName(), state, '', offers);
}

export function warning(phone: Phone, of: string): string {
  const pact = treaty(phone.v, of);
  return pact ? `<p class="vr-note">${pactLine(phone, pact)} · ${t(...LEAVING)}</p>` : '';
}

/**
 * Without an alliance id the question put to maySwitch is about founding a new alliance instead of
 * joining one.
 */
export const locked = (phone: Phone, alliance?: string): boolean =>
  !maySwitch(phone.v, phone.m, alliance ? { type: 'join', id: alliance } : { type: 'create' });

export function notice(phone: Phone, of: string): string {
  // The non-null assertion on treaty below relies on this guard: a protected pair implies that the
  // player's side has a pact.
  if (!protectedPair(phone.v, side(phone), of)) return '';
  const pact = pactLine(phone, treaty(phone.v, side(phone))!);
  return `<p class="vr-note">${pact} · ${t('Cible protégée.', 'Protected target.')}</p>${link(phone)}`;
}

/** The pact that protects a side from the seat's, else empty. */
export function why(phone: Phone, of: string | undefined): string {
  // Unlike notice, this returns the bare line without a paragraph or link, for callers that supply
  // their own markup.
  return protectedPair(phone.v, side(phone), of) ? pactLine(phone, treaty(phone.v, side(phone))!) : '';
}

/** The pact's notice for a sector whose owner it protects, else empty. */
export function sector(phone: Phone, id: number): string {
  // An unknown sector id gives an undefined owner instead of throwing, and an empty side ends with
  // no notice.
  const owner = sideOf(player(phone, phone.v.tiles[id]?.owner));
  return owner ? notice(phone, owner) : '';
}

/** What a declaration of war on that alliance cancels, and what the war pays. */
export function war(phone: Phone, of: string): string {
  // Offers in either direction count, since both would be cancelled. Without an embassy record the
  // warning is simply left out.
  const waiting = record(phone)?.offers.some(({ a, b }) => a === of || b === of);
  return `
    ${waiting ? warningLine(t('Offre en attente avec ce camp', 'Pending offer with this side')) : ''}
    ${paragraphs(DECLARING, WAGING)}
  `;
}

// Presses.

function offer(phone: Phone, peer: EmbassyPeer): void {
  const { draft } = phone.chosen.embassy;
  const { season } = phone.v;
  // The order names both the target side and the commander shown to the player, along with the
  // terms that offerKey covered.
  phone.send({ type: 'envoy', season, side: side(phone), target: peer.id, recipient: peer.recipient, ...deal(phone) });
  // Clearing the selection brings back the list of recipients, while the kind and amounts stay in
  // the draft for the next offer.
  draft.selected = '';
}

/**
 * This returns the live object, so handlers change it in place. It is fetched anew on each press
 * because page may have replaced it.
 */
const draft = ({ chosen }: Phone) => chosen.embassy.draft;

/**
 * Serves two presses: the id of a peer opens the composer, and an id matching no peer leads back
 * to the list.
 */
function address(phone: Phone, peer: string): void {
  draft(phone).selected = peer;
  scrollTop(phone);
}

export const taps: Screens['taps'] = {
  dpPeer: address,
  dpBack: address,
  dpKind(phone, id) {
    // Any id other than peace becomes trade, so the draft cannot hold an unknown kind. dpGive
    // falls back to food in the same way.
    draft(phone).kind = id === 'peace' ? 'peace' : 'trade';
  },
  dpGive(phone, id) {
    draft(phone).give = id === 'metal' ? 'metal' : 'food';
  },
  dpSend(phone, id) {
    const deal = draft(phone);
    deal.send = Number(id);
    // When the new deposit makes the old request unfair, the request is set equal to it. If a
    // deposit of 1000 were unfair against a request of 100, the request would become 1000, which
    // has a button too because both rows use LOTS.
    if (!isFair(deal.send, deal.ask)) deal.ask = deal.send;
  },
  dpAsk(phone, id) {
    draft(phone).ask = Number(id);
  },
  dpDuration(phone, id) {
    draft(phone).duration = Number(id);
  },
  dpOffer(phone, id) {
    const peer = record(phone)?.peers.find((entry) => entry.id === id);
    // The peer is looked up again at the press, since it may have gone since the page was drawn.
    // The confirmation step comes last, so it is reached only for a present peer and while orders
    // are available.
    if (!peer || unavailable(phone) || !confirmed(phone, offerKey(phone, id))) return;
    offer(phone, peer);
    scrollTop(phone);
  },
  dpReply(phone, id) {
    // Only the first two pieces are kept, so an offer id must not contain a slash.
    const [answer, offerId] = id.split('/') as [Order<'envoyReply'>['answer'], string];
    // Accepting commits the player and needs the confirmation step; declining and withdrawing are
    // sent on the first press.
    if (unavailable(phone) || (answer === 'accept' && !confirmed(phone, id))) return;
    phone.send({ type: 'envoyReply', id: offerId, answer });
  },
};

/**
 * The key must match the name that link passes to launch, or the embassy button would not find
 * this page.
 */
export const dialogs: Screens['dialogs'] = { twDiplomacy: page };
