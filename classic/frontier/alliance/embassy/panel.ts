import type { Order } from '../../engine/commands.ts';
import type { PanelContext } from '../../phone/kit/context.ts';
import { facilityArt } from '../../phone/kit/outpost.ts';
import { plaque, rows } from '../../phone/kit/pieces.ts';
import { sideOf } from '../../ground/sides.ts';
import { protectedPair, treaty } from './pacts.ts';
import {
  type EnvoyOffer,
  type FinishedOffer,
  type Good,
  maySwitch,
  type Obstacle,
  type Pact,
  type Terms,
} from './rules.ts';
import { LOTS, OFFER_MARGIN, outcomes, TERMS } from './tables.ts';
import type { EmbassyPeer } from './view.ts';

type Texts = readonly [fr: string, en: string];

const GOODS: Record<Good, Texts> = { food: ['vivres', 'food'], metal: ['métal', 'metal'] };
const KINDS: Record<EnvoyOffer['kind'], Texts> = { trade: ['Troc', 'Trade'], peace: ['Pacte', 'Pact'] };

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

const PROMISE: Texts = [
  'Dès la signature, les deux camps renoncent aux sièges, aux prises de secteurs et aux déclarations de guerre entre eux. Les convois et les classements restent disputés. Le pacte ne peut pas être rompu. Un nouveau pacte est possible 5 min après son échéance.',
  'From signing, both sides give up sieges, sector captures and war declarations against each other. Convoys and rankings stay contested. The pact cannot be broken. A new pact is possible 5 min after it expires.',
];
const LEAVING: Texts = [
  'Un membre peut partir quand ses opérations le permettent. Le pacte le suit. Jusqu’à l’échéance, il ne peut rejoindre que son ancien camp.',
  'A member may leave when their operations allow it. The pact follows them. Until it expires, they can only rejoin their former side.',
];
const TRADING: Texts = [
  'Tu échanges tes propres stocks avec le commandant indiqué. Ton dépôt est réservé à l’envoi. Le destinataire paie en acceptant, et les deux livraisons sont immédiates. Un retrait, un refus, l’échéance, un changement de chef, une guerre entre vos camps ou la fin de saison te rendent le dépôt.',
  'You trade your own stock with the named commander. Your deposit is reserved when sent. The recipient pays on acceptance, and both deliveries are immediate. A withdrawal, refusal, expiry, leadership change, war between your sides or the season’s end returns the deposit.',
];

const other = (good: Good): Good => (good === 'food' ? 'metal' : 'food');
/** No trade moves more than twice as much one way as the other. */
const fair = (send: number, ask: number): boolean => Math.max(send, ask) <= 2 * Math.min(send, ask);

/** The embassy: offers between the leaders of sides, and the pacts that come of them. */
export function makeDiplomacy(ui: PanelContext) {
  const { t } = ui;
  const fresh = () => ({
    /** The side that an offer is written to; empty when none is chosen. */
    selected: '',
    kind: 'trade' as EnvoyOffer['kind'],
    give: 'food' as Good,
    send: 50,
    ask: 50,
    duration: 300,
  });
  let draft = fresh();
  /** What a second press would confirm. */
  let armed = '';
  let seat = '';

  const own = () => ui.m.tarrowen?.embassy;
  const side = (): string => sideOf(ui.m);
  const title = (): string => t('Ambassade', 'Embassy');
  const left = (end: number): string => ui.clock(end - ui.v.time);
  const names = ({ nameA, nameB }: Pick<Pact, 'nameA' | 'nameB'>): string => `${ui.esc(nameA)} / ${ui.esc(nameB)}`;
  const amount = (good: Good, count: number): string => `${ui.n(count)} ${t(...GOODS[good])}`;
  const incoming = (): number => own()?.offers.filter(({ to }) => to === ui.m.id).length ?? 0;
  const pactLine = (pact: Pact): string => `${t('Pacte', 'Pact')} · ${names(pact)} · ${left(pact.end)}`;

  function terms(deal: Terms, proposer: boolean): string {
    if (deal.kind === 'peace') return `<p><b>${t('Pacte', 'Pact')} ${ui.clock(deal.duration)}</b></p>`;
    const sent = amount(deal.give, deal.send);
    const asked = amount(other(deal.give), deal.ask);
    return rows(
      ui.row(t('Tu donnes', 'You give'), `<b>${proposer ? sent : asked}</b>`),
      ui.row(t('Tu reçois', 'You receive'), `<b class="vr-good">${proposer ? asked : sent}</b>`),
    );
  }

  const stock = (): string => `${amount('food', ui.m.food)} · ${amount('metal', ui.m.metal)}`;
  const paragraphs = (...texts: Texts[]): string => texts.map((text) => ui.tiny(t(...text))).join('');
  const warningLine = (text: string): string => `<p class="vr-low">${text}</p>`;

  // Offers.

  function offerCard(offer: EnvoyOffer & { reason: Obstacle }): string {
    const proposer = offer.from === ui.m.id;
    const partner = own()!.peers.find(({ recipient }) => recipient === (proposer ? offer.to : offer.from));
    const price = !proposer && offer.kind === 'trade' ? offer.ask : 0;
    const short = offer.kind === 'trade' && price > ui.m[other(offer.give)];
    const obstacle = offer.reason
      ? t(...OBSTACLES[offer.reason])
      : short
        ? t('Stock insuffisant', 'Insufficient stock')
        : '';
    const note = () => {
      if (offer.kind === 'peace') return paragraphs(PROMISE, LEAVING);
      if (proposer) return ui.tiny(t('Ton dépôt est réservé.', 'Your deposit is reserved.'));
      return `
        ${ui.row(t('Tes stocks actuels', 'Your current stock'), `<b>${stock()}</b>`)}
        ${ui.tiny(t('Livraison immédiate sur tes stocks personnels.', 'Immediate delivery using your own stock.'))}
      `;
    };
    const reply = (answer: string, text: string, off = false, cls = '') =>
      ui.control('dpReply', text, off, `${answer}/${offer.id}`, cls);
    const accept = armed === `accept/${offer.id}` ? t('Confirmer', 'Confirm') : t('Accepter', 'Accept');
    return ui.panel(`
      ${ui.title(`${proposer ? t('Envoyée', 'Outgoing') : t('Reçue', 'Incoming')} · ${left(offer.end)}`, names(offer))}
      ${partner ? ui.row(t('Partenaire', 'Partner'), `<b>${ui.esc(partner.chief)}</b>`) : ''}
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

  const toggle = (action: string, value: string | number, text: string, on: boolean, off = false): string =>
    ui.button(action, text, '', off, value, `aria-pressed="${on}"`);
  const choices = (...buttons: string[]): string => `<div class="vr-tabs">${buttons.join('')}</div>`;

  const deal = (): Terms =>
    draft.kind === 'peace'
      ? { kind: 'peace', duration: draft.duration }
      : { kind: 'trade', give: draft.give, send: draft.send, ask: draft.ask };

  function tradeForm(): string {
    const back = other(draft.give);
    const goods = (Object.keys(GOODS) as Good[]).map((good) =>
      toggle('dpGive', good, `${t('Donner', 'Give')} ${t(...GOODS[good])}`, good === draft.give),
    );
    return `
      ${ui.row(t('Tes stocks', 'Your stock'), `<b>${stock()}</b>`)}
      ${choices(...goods)}
      <p>${t('Déposer', 'Deposit')}</p>
      ${choices(...LOTS.map((lot) => toggle('dpSend', lot, ui.n(lot), lot === draft.send)))}
      <p>${t('Demander ·', 'Request ·')} ${t(...GOODS[back])}</p>
      ${choices(...LOTS.map((lot) => toggle('dpAsk', lot, ui.n(lot), lot === draft.ask, !fair(draft.send, lot))))}
      ${terms(deal(), true)}
      ${paragraphs(TRADING)}
    `;
  }

  const pactForm = (): string =>
    choices(
      ...TERMS.map((term) => toggle('dpDuration', term, ui.clock(term), term === draft.duration, ui.v.left < term)),
    ) + paragraphs(PROMISE, LEAVING);

  function composer(peer: EmbassyPeer): string {
    const reason = peer.reasons[draft.kind];
    const kinds = (Object.keys(KINDS) as EnvoyOffer['kind'][]).map((kind) =>
      toggle('dpKind', kind, t(...KINDS[kind]), kind === draft.kind),
    );
    const form = () => {
      const short = draft.kind === 'trade' && ui.m[draft.give] < draft.send;
      const late = ui.v.left < (draft.kind === 'peace' ? draft.duration : OFFER_MARGIN);
      const text =
        armed === offerKey(peer.id) ? t('Confirmer l’envoi', 'Confirm and send') : t('Proposer', 'Make offer');
      return `
        ${draft.kind === 'trade' ? tradeForm() : pactForm()}
        ${short ? warningLine(t('Stock insuffisant', 'Insufficient stock')) : ''}
        ${ui.tiny(t('Offre valable 2 min au maximum.', 'Offer valid for up to 2 min.'))}
        ${ui.control('dpOffer', text, short || late, peer.id)}
      `;
    };
    const wait = reason === 'rest' ? ` · ${left(peer.waits[draft.kind])}` : '';
    return ui.panel(`
      ${ui.title(t('Destinataire', 'Recipient'), ui.esc(peer.name))}
      ${ui.row(t('Commandant', 'Commander'), `<b>${ui.esc(peer.chief)}${robot(peer)}</b>`)}
      ${choices(...kinds)}
      ${reason ? warningLine(t(...OBSTACLES[reason]) + wait) : form()}
      ${ui.button('dpBack', t('Changer de destinataire', 'Change recipient'), 'vr-wide')}
    `);
  }

  const robot = ({ bot }: EmbassyPeer): string => (bot ? ` · ${t('IA', 'AI')}` : '');
  const offerKey = (peer: string): string => JSON.stringify([peer, deal()]);

  function negotiation(): string {
    const { chief, peers } = own()!;
    if (!chief) {
      const text = t(
        'Ton chef négocie pour ton camp. Les échanges utilisent ses stocks personnels.',
        'Your leader negotiates for your side. Trades use the leader’s own stock.',
      );
      return `<p class="vr-note">${text}</p>`;
    }
    const peer = peers.find(({ id }) => id === draft.selected);
    if (peer) return composer(peer);
    return ui.panel(`
      <h3>${t('Négocier avec un camp', 'Negotiate with a side')}</h3>
      <p>${t(
        'Un chef ou un joueur seul peut proposer un échange privé ou un pacte public. Les chefs IA répondent selon leurs stocks et leur position sur la carte.',
        'A leader or solo player can propose a private trade or a public pact. AI leaders answer according to their stock and their position on the map.',
      )}</p>
      <div class="vr-links">${peers.map((entry) => ui.go('dpPeer', ui.esc(entry.name) + robot(entry), entry.id)).join('')}</div>
    `);
  }

  // What has been agreed.

  function finished(row: FinishedOffer): string {
    const proposer = row.from === ui.m.id;
    const returned = row.kind === 'trade' && proposer && row.result !== 'trade';
    return `
      ${ui.row(`<b>${ui.label(outcomes[row.result])}</b>`, ui.clock(ui.v.time - row.at))}
      ${ui.tiny(names(row))}
      ${terms(row, proposer)}
      ${returned ? ui.tiny(t('Dépôt rendu', 'Deposit returned')) : ''}
    `;
  }

  function history(): string {
    const { log } = own()!;
    const heading = t('Tes accords et réponses · temps écoulé', 'Your agreements and replies · elapsed time');
    return log.length ? ui.panel(`<h3>${heading}</h3>${log.map(finished).join('')}`) : '';
  }

  function panel(): string {
    const embassy = own();
    if (!embassy) return '';
    const key = [ui.v.campaign, ui.v.season, ui.m.id, side()].join();
    if (key !== seat) {
      seat = key;
      draft = fresh();
      armed = '';
    }
    const mine = treaty(ui.v, side());
    const received = ({ to }: EnvoyOffer) => Number(to === ui.m.id);
    const offers = [...embassy.offers].sort((a, b) => received(b) - received(a));
    const others = ui.v.tarrowen.embassy.pacts.filter((pact) => pact.end > ui.v.time && pact !== mine);
    return `
      ${plaque(facilityArt('embassy', 1), ui.title(title(), t('Accords entre camps', 'Agreements between sides')))}
      ${mine ? ui.panel(`<p class="vr-good"><b>${pactLine(mine)}</b></p>${paragraphs(PROMISE, LEAVING)}`) : ''}
      ${offers.map(offerCard).join('')}
      ${negotiation()}
      ${
        others.length
          ? ui.panel(
              `<h3>${t('Autres pactes', 'Other pacts')}</h3>${others.map((pact) => ui.row(names(pact), left(pact.end))).join('')}`,
            )
          : ''
      }
      ${history()}
    `;
  }

  // Pieces for other screens.

  function link(): string {
    if (!own()) return '';
    const offers = incoming();
    const pact = treaty(ui.v, side());
    const state = offers
      ? `${t('Offres reçues', 'Offers received')} ${ui.n(offers)}`
      : pact
        ? left(pact.end)
        : t('Troc et pactes', 'Trade and pacts');
    return ui.button(
      'twDiplomacy',
      `<span class="vr-flex">${title()} · ${state}</span> ›`,
      offers ? 'vr-go vr-wide' : 'vr-wide vr-open',
    );
  }

  function warning(of: string): string {
    const pact = treaty(ui.v, of);
    return pact ? `<p class="vr-note">${pactLine(pact)} · ${t(...LEAVING)}</p>` : '';
  }

  const locked = (alliance?: string): boolean =>
    !maySwitch(ui.v, ui.m, alliance ? { type: 'join', id: alliance } : { type: 'create' });

  function notice(of: string): string {
    if (!protectedPair(ui.v, side(), of)) return '';
    const pact = pactLine(treaty(ui.v, side())!);
    return `<p class="vr-note">${pact} · ${t('Cible protégée.', 'Protected target.')}</p>${link()}`;
  }

  // Presses.

  function offer(peer: EmbassyPeer): void {
    const { season } = ui.v;
    ui.send({ type: 'envoy', season, side: side(), target: peer.id, recipient: peer.recipient, ...deal() });
    draft.selected = '';
  }

  function click(action: string, id: string): boolean {
    if (!action.startsWith('dp')) return false;
    const before = armed;
    armed = '';
    /** Asks for a second press of the same order. */
    const confirmed = (key: string): boolean => {
      if (before === key) return true;
      armed = key;
      return false;
    };
    switch (action) {
      case 'dpPeer':
      case 'dpBack':
        draft.selected = id;
        break;
      case 'dpKind':
        draft.kind = id === 'peace' ? 'peace' : 'trade';
        break;
      case 'dpGive':
        draft.give = id === 'metal' ? 'metal' : 'food';
        break;
      case 'dpSend':
        draft.send = Number(id);
        if (!fair(draft.send, draft.ask)) draft.ask = draft.send;
        break;
      case 'dpAsk':
        draft.ask = Number(id);
        break;
      case 'dpDuration':
        draft.duration = Number(id);
        break;
      case 'dpOffer': {
        const peer = own()?.peers.find((entry) => entry.id === id);
        if (peer && !ui.unavailable() && confirmed(offerKey(id))) offer(peer);
        break;
      }
      case 'dpReply': {
        const [answer, offerId] = id.split('/') as [Order<'envoyReply'>['answer'], string];
        if (ui.unavailable() || (answer === 'accept' && !confirmed(id))) break;
        ui.send({ type: 'envoyReply', id: offerId, answer });
        break;
      }
      default:
        return false;
    }
    if (!armed && ['dpPeer', 'dpBack', 'dpOffer'].includes(action)) ui.scrollTop();
    return true;
  }

  return { title, panel, click, link, incoming, warning, locked, notice };
}
