import { dateTime, esc, grouped } from '../kit/markup.ts';
import type { EconomyState, MarketGood, ShopOffer, StateSnapshot, SupplyOffer } from '../snapshot.ts';
import {
  accent,
  act,
  banners,
  check,
  chest,
  colour,
  crest,
  dateLine,
  duration,
  HOUR,
  money,
  pages,
  progress,
  relic,
  sign,
  tile,
  view,
} from './markup.ts';
import { reason } from './rules.ts';
import { CHEST_GOLD, PASS_LEVELS, PASS_STEP, PASS_XP, STAR_COLOURS } from './tables.ts';

const DAY = 24 * HOUR;

export function shop(s: StateSnapshot): string {
  const e = s.economy!;
  return `<div class="fit ec" style="${accent(e)}"><section class="cover slim">${view('store', 62)}<div class="say"><span class="kick">${dateLine(s)}</span><h1>Boutique</h1><span class="kick">${grouped(s.player?.gold ?? 0)} or disponible</span></div></section>${pages(
    [
      { name: 'Marché', icon: 'gift', body: specials(s, false) + market(s) },
      { name: 'Alliance', icon: 'alliance', body: specials(s, true) },
      { name: 'Passe', icon: 'season', body: pass(s) },
      { name: 'Styles', icon: 'alliance', body: styles(s) },
      { name: 'Reçus', icon: 'journal', body: receipts(e) },
    ],
  )}</div>`;
}

// Offers for gold -----------------------------------------------------------------------------------------------------

function specials({ economy, player, now }: StateSnapshot, group: boolean): string {
  const supplies = economy!.supplies;
  if (!supplies) return '';
  const { guild, resetAt, items, stamp, revision } = supplies;
  const offers = supplies.stock.filter((offer) => offer.group === group);
  const why = (offer: SupplyOffer): string => reason(offer, guild, player?.gold ?? 0);
  const first = offers.find((offer) => !why(offer));
  // The first one is shown large; gold on a button says which can be paid.
  const cards = offers.map((offer, i) => {
    const { key, id, limit, used, price } = offer;
    const refusal = why(offer);
    const data = `data-price="${esc(price)}" data-guild="${esc(group && guild ? guild.id : 0)}" data-stamp="${esc(stamp)}" data-revision="${esc(revision)}" ${refusal && 'disabled'}`;
    return `<section class="offer ${i ? '' : 'first'}">${tile(id, 'stand')}<div class="in"><h3>${esc(items[id]?.name)}</h3><small>${esc(limit - used)} / ${esc(limit)} aujourd’hui</small><p class="muted">${esc(items[id]?.description)}</p></div>${act('buyItem', key, `${refusal || 'Acheter'} · ${price} or`, data, offer === first ? 'go' : 'btn')}</section>`;
  });
  const home = guild
    ? `<p><b>${esc(guild.name)} · QG d’alliance ${esc(guild.level)}</b></p>`
    : '<a class="link next" href="#alliance">Rejoins une alliance pour acheter ici</a>';
  const alliance = group
    ? `${home}<p class="muted">Tu paies avec ton or. Ton alliance reçoit un quart du prix. Les limites te suivent si tu changes d’alliance.</p>`
    : '';
  return `<div class="ec-title"><h2>${group ? 'Boutique d’alliance' : 'Offres du jour'}</h2>${alliance}<p class="muted">Renouvellement dans ${duration(resetAt, now, HOUR)} · Livraison dans l’inventaire</p></div>
<div class="shelf">${cards.join('')}</div><a class="link next ec-more" href="#inventory">Ouvrir mon inventaire</a>${group ? '' : '<div class="ec-title"><h2>Livraison en ville</h2></div>'}`;
}

const GOOD_ART: Record<MarketGood['id'], () => string> = {
  food: () => sign('food', ''),
  metal: () => sign('metal', ''),
  cores: () => sign('cores', ''),
  tickets: () => chest(''),
};

/** What is being bought: an offer by its key, or a good for the city. */
export function itemArt(key: string, s: StateSnapshot | undefined): string {
  const offer = s?.economy?.supplies?.stock.find((entry) => entry.key === key);
  if (offer) return tile(offer.id, 'stand');
  return Object.hasOwn(GOOD_ART, key)
    ? `<span class="tile stand" data-item="${key}">${GOOD_ART[key as MarketGood['id']]()}</span>`
    : '';
}

function market({ economy, player }: StateSnapshot): string {
  const cards = (economy!.goods ?? []).map(({ id, name, amount, price, limit, used, stamp }) => {
    const left = limit - used;
    const missing = Math.max(0, price - (player?.gold ?? 0));
    const label = `${left > 0 ? `Acheter · ${price} or` : 'Épuisé'}${missing ? ` · Il manque ${missing} or` : ''}`;
    return `<section class="offer"><span class="tile stand" data-item="${esc(id)}">${GOOD_ART[id]?.() ?? ''}</span><div class="in"><h3>${esc(amount)} × ${esc(name)}</h3><small>${esc(left)} / ${esc(limit)} disponibles aujourd’hui</small></div><button type="button" class="btn" data-action="economy.orderGoods" data-id="${esc(id)}" data-stamp="${esc(stamp)}" data-price="${esc(price)}" data-used="${esc(used)}" ${left > 0 && !missing ? '' : 'disabled'}><i class="coin"></i><span>${esc(label)}</span></button></section>`;
  });
  return `<p class="muted ec-note">Livraison immédiate dans ta ville. Les stocks se renouvellent chaque jour. Tu paies uniquement avec l’or gagné en jeu.</p><div class="shelf">${cards.join('')}</div><a class="link next ec-more" href="#city">Retourner en ville</a>`;
}

// The pass ------------------------------------------------------------------------------------------------------------

function pass(s: StateSnapshot): string {
  const { level, xp, catchup, offers, chests = [], season } = s.economy!;
  const premium = offers.find(({ id }) => id === 'pass');
  const mine = new Map(chests.filter((entry) => entry.season === season).map((entry) => [entry.level, entry]));
  const levels = Array.from({ length: PASS_LEVELS }, (_, i) => {
    const held = mine.get(i + 1);
    const state = held?.opened
      ? '<b class="gain">✓ Reçu</b>'
      : held
        ? '<a href="#inventory">À ouvrir</a>'
        : '<small>Verrouillé</small>';
    return `<li class="${held?.opened ? 'earned' : held ? 'open' : ''}"><b>Niv. ${i + 1}</b>${chest('')}<span>${CHEST_GOLD} or</span><span class="star">1 étoile</span>${state}</li>`;
  });
  const end = s.heldSeason
    ? 'La saison reste ouverte. Le passe est simulé, sans paiement réel.'
    : 'Le passe et l’accès premium expirent en fin de saison.';
  return `<section class="card"><h2>${crest(0)}Passe · niveau ${esc(level)} sur ${PASS_LEVELS}</h2>${progress(xp, PASS_XP, 'XP de passe')}<p>Un niveau tous les ${PASS_STEP} XP. Les sorties et les actions de guerre rapportent ${catchup ? '2 XP pendant le rattrapage' : '1 XP'} jusqu’au maximum.</p><p>Chaque niveau débloque un coffre de ${CHEST_GOLD} or. Ouvre-le dans ton inventaire.</p><a class="link next" href="#inventory">Voir mes coffres</a></section>
<p class="ec-note">Premium · 1 étoile permanente par niveau, y compris les niveaux déjà atteints. ${end}</p>${premium ? `<div class="shelf">${offer(premium, s)}</div>` : ''}
<section class="card"><h2>Récompenses par niveau</h2><p class="muted">Les coffres sont gratuits. Les étoiles sont premium. La coche indique que le contenu du coffre a été versé.</p><ol class="ec-track" tabindex="0" aria-label="Faire défiler les niveaux du passe">${levels.join('')}</ol></section>`;
}

// Appearances ---------------------------------------------------------------------------------------------------------

const OFFER_ART: Record<string, () => string> = {
  welcome: () => chest(''),
  month: () => relic(12, ''),
  city: () => sign('base', ''),
  army: () => crest(4, ''),
  portrait: () => relic(13, ''),
  light: () => relic(15, ''),
  set: () => relic(1, ''),
  pass: () => crest(0, ''),
};

function offer({ id, name, cents, hue, owned }: ShopOffer, { economy, now }: StateSnapshot): string {
  const { season, until } = economy!;
  const left = id === 'month' ? ` · ${Math.ceil((until - now) / DAY)} j restants` : '';
  const state = owned
    ? check(`Obtenu${left}`)
    : act(
        'buy',
        id,
        'Simuler l’achat',
        `data-season="${esc(season)}" data-cents="${esc(cents)}" aria-label="${esc(name)} · Simuler l’achat"`,
      );
  return `<section class="offer ec-look" style="--hue:${colour(hue)}"><span class="tile stand">${Object.hasOwn(OFFER_ART, id) ? OFFER_ART[id]!() : chest('')}</span><div class="in"><h3>${esc(name)}</h3><b>${money(cents)}</b></div>${state}</section>`;
}

function styles(s: StateSnapshot): string {
  const { stars, offers } = s.economy!;
  const steps = `${STAR_COLOURS.slice(0, -1).join(', ')} et ${STAR_COLOURS.at(-1)}`;
  return `<section class="card"><p><b>${esc(stars)} étoiles en collection.</b> De nouvelles couleurs se débloquent à ${steps} étoiles.</p></section>${banners(s.economy!)}<a class="link next ec-more" href="#expeditions">Voir ma bannière</a>
<div class="ec-title"><h2>Apparences en simulation</h2><p class="muted">Aucun paiement réel. Ces apparences changent la bannière des expéditions.</p></div><div class="shelf">${offers
    .filter(({ id }) => id !== 'pass')
    .map((entry) => offer(entry, s))
    .join('')}</div>`;
}

// Receipts ------------------------------------------------------------------------------------------------------------

function receipts({ orders = [], goods = [], supplies, receipts: simulated, spent, offers }: EconomyState): string {
  const bought = (item: string): string => {
    const id = item.replace(/^(guild|daily)-/, '');
    if (supplies && Object.hasOwn(supplies.items, id)) return `1 × ${supplies.items[id]!.name}`;
    const good = goods.find((entry) => entry.id === id);
    return good ? `${good.amount} × ${good.name}` : item;
  };
  const lines = orders.map(
    ({ at, item, price }) =>
      `<li><small>${dateTime(at)}</small> · ${esc(bought(item))} · <b>−${esc(price)} or</b></li>`,
  );
  const past = simulated.map(({ season, item, cents }) => {
    const name = offers.find(({ id }) => id === item)?.name ?? item;
    return `<li>Saison ${esc(season)} · ${esc(name)} · <b>${money(cents)}</b></li>`;
  });
  const rows = (list: string[], none: string): string =>
    list.length ? `<ul class="ec-lines">${list.join('')}</ul>` : `<p class="muted">${none}</p>`;
  return `<section class="card"><h2>Derniers achats en or</h2>${rows(lines, 'Aucun achat en or.')}</section>
<section class="card"><h2>Total simulé · ${money(spent)}</h2><p class="muted">Huit dernières simulations d’achat</p>${rows(past, 'Aucun achat simulé.')}</section>
<a class="card link next" href="/balance.html" target="_blank" rel="noopener">Consulter les simulations économiques</a>`;
}
