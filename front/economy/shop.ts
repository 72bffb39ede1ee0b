/*
 * Builds the shop's five pages as one HTML string; radio buttons choose among them, so every page
 * is drawn on each render. Offers for gold come from the supplies and the city's goods, simulated
 * purchases from `offers`, priced in cents. Nothing is bought here: each button carries its action
 * and the figures it was drawn with, such as price, stamp or season. Whether an offer of the
 * supplies can be paid is decided by `reason`, while the market works it out itself.
 */
import { DAY, HOUR } from '../../shared/milliseconds.ts';
import { capitalized, spelled } from '../../shared/typography.ts';
import { dateTime, esc, grouped, view } from '../kit/markup.ts';
import { attributes, box, cover, item, kick, link, list, note, order, section, sends, text } from '../kit/pieces.ts';
import type { EconomyState, MarketGood, ShopOffer, StateSnapshot, SupplyOffer, With } from '../snapshot.ts';
import {
  accent,
  banners,
  card,
  chest,
  color,
  column,
  crest,
  dateLine,
  done,
  duration,
  money,
  pages,
  progress,
  relic,
  sign,
  tile,
  titled,
} from './markup.ts';
import { reason } from './rules.ts';
import {
  CHEST_GOLD,
  PACE_BEHIND,
  PASS_LEVELS,
  PASS_STEP,
  PASS_XP,
  RECEIPTS,
  SHARE_TOLD,
  STAR_COLORS,
} from './tables.ts';

export function shop(s: With<'economy'>): string {
  const e = s.economy;
  return [
    `<div class="fit ec" style="${accent(e)}">`,
    cover(
      'slim',
      view('store', 62),
      kick(dateLine(s)),
      '<h1>Boutique</h1>',
      kick(`${grouped(s.player?.gold ?? 0)} or disponible`),
    ),
    pages([
      { name: 'Marché', icon: 'gift', body: column(specials(s, false)) + column(market(s)) },
      { name: 'Alliance', icon: 'alliance', body: specials(s, true) },
      { name: 'Passe', icon: 'season', body: pass(s) },
      { name: 'Styles', icon: 'alliance', body: styles(s) },
      { name: 'Reçus', icon: 'journal', body: receipts(e) },
    ]),
    '</div>',
  ].join('');
}

const heading = (title: string, ...more: string[]): string => box('ec-title', `<h2>${title}</h2>`, ...more);
const onward = (screen: string, words: string): string => link(screen, 'link next ec-more', words);

// Offers for gold -----------------------------------------------------------------------------------------------------

function specials({ economy, player, now }: With<'economy'>, group: boolean): string {
  const supplies = economy.supplies;
  if (!supplies) return '';
  const { guild, resetAt, items, stamp, revision } = supplies;
  // One stock serves two pages: the day's offers and those of the alliance differ only by `group`.
  const offers = supplies.stock.filter((entry) => entry.group === group);
  const why = (entry: SupplyOffer): string => reason(entry, guild, player?.gold ?? 0);
  // The first offer that can be bought gets the stronger button, which need not be the large card.
  // With 25 gold and prices of 40, 20 and 10, the first card is large and the second has the
  // strong button. If none can be bought, no button stands out.
  const first = offers.find((entry) => !why(entry));
  // The first one is shown large; gold on a button says which can be paid.
  const cards = offers.map((entry, i) => {
    const { key, id, limit, used, price } = entry;
    // The obstacle takes the place of the verb and the price stays: "Il manque 15 or · 40 or".
    const buys = `${why(entry) || 'Acheter'} · ${grouped(price)} or`;
    // The order names the offer by its key, as `id` is the item inside it. `guild` is 0 for the
    // day's offers and for a player without an alliance.
    return section(
      `offer ${i ? '' : 'first'}`,
      tile(id, 'stand'),
      box(
        'in',
        `<h3>${esc(items[id]?.name)}</h3>`,
        `<small>${esc(limit - used)} / ${esc(limit)} aujourd’hui</small>`,
        note(esc(items[id]?.description)),
      ),
      order(
        'economy.buyItem',
        { id: key, price, guild: group && guild ? guild.id : 0, stamp, revision },
        buys,
        entry === first ? 'go' : 'btn',
        { disabled: !!why(entry), about: items[id]?.name },
      ),
    );
  });
  return [
    heading(
      group ? 'Boutique d’alliance' : 'Offres du jour',
      ...(group ? alliance(guild) : []),
      note(`Renouvellement dans ${duration(resetAt, now, HOUR)} · Livraison dans l’inventaire`),
    ),
    box('shelf', ...cards),
    onward('inventory', 'Ouvrir mon inventaire'),
  ].join('');
}

type Guild = NonNullable<EconomyState['supplies']>['guild'];

/**
 * Without an alliance its name gives way to a link for joining one; the note on shares and limits
 * stands in both cases. The result is a list because `heading` takes its parts one by one.
 */
const alliance = (guild: Guild): string[] => [
  guild
    ? text('', `<b>${esc(guild.name)} · QG d’alliance ${esc(guild.level)}</b>`)
    : link('alliance', 'link next', 'Rejoins une alliance pour acheter ici'),
  note(
    `Tu paies avec ton or. Ton alliance reçoit ${SHARE_TOLD} du prix. Les limites te suivent si tu changes d’alliance.`,
  ),
];

const GOOD_ART: Record<MarketGood['id'], () => string> = {
  // The empty class replaces the default `vd-icon`, as these pictures stand on a tile and not
  // beside words.
  food: () => sign('food', ''),
  metal: () => sign('metal', ''),
  cores: () => sign('cores', ''),
  tickets: () => chest(''),
};

/**
 * An id without a picture leaves the tile empty instead of failing the whole page.
 */
const goodTile = (id: MarketGood['id']): string =>
  `<span class="tile stand"${attributes({ 'data-item': id })}>${GOOD_ART[id]?.() ?? ''}</span>`;

/** What is being bought: an offer by its key, or a good for the city. */
export function itemArt(key: string, s: StateSnapshot | undefined): string {
  // Keys of offers are tried first, then goods by their id. Without a snapshot only goods can be
  // found, and an unknown key gives an empty string.
  const found = s?.economy?.supplies?.stock.find((entry) => entry.key === key);
  // Drawn by the item's id, since pictures belong to items and not to offers.
  if (found) return tile(found.id, 'stand');
  return Object.hasOwn(GOOD_ART, key) ? goodTile(key as MarketGood['id']) : '';
}

function market({ economy, player }: With<'economy'>): string {
  const cards = (economy.goods ?? []).map(({ id, name, amount, price, limit, used, stamp }) => {
    const left = limit - used;
    // Held at zero, so that a player with more gold than the price is not told of a negative lack.
    const missing = Math.max(0, price - (player?.gold ?? 0));
    // Unlike `reason`, this can name two obstacles at once. With 25 gold and a price of 40 it
    // reads "Acheter · 40 or · Il manque 15 or", and "Épuisé · Il manque 15 or" once the day's
    // limit is used up.
    const label = `${left > 0 ? `Acheter · ${grouped(price)} or` : 'Épuisé'}${missing ? ` · Il manque ${grouped(missing)} or` : ''}`;
    const buys = sends('economy.orderGoods', { id, stamp, price, used });
    const goods = `${grouped(amount)} × ${name}`;
    // An `aria-label` replaces the text inside the button for screen readers, so it has to repeat
    // the label before it adds the goods.
    const spoken = { disabled: left <= 0 || missing > 0, 'aria-label': `${label} · ${goods}` };
    return section(
      'offer',
      goodTile(id),
      box('in', `<h3>${esc(goods)}</h3>`, `<small>${esc(left)} / ${esc(limit)} disponibles aujourd’hui</small>`),
      `<button type="button" class="btn"${attributes({ ...buys, ...spoken })}><i class="coin"></i><span>${esc(label)}</span></button>`,
    );
  });
  // The heading sets the market apart from the day's offers above it; without supplies those are
  // missing and the market stands alone.
  return [
    economy.supplies ? heading('Livraison en ville') : '',
    text(
      'muted ec-note',
      'Livraison immédiate dans ta ville. Les stocks se renouvellent chaque jour. Tu paies uniquement avec l’or gagné en jeu.',
    ),
    box('shelf', ...cards),
    onward('city', 'Retourner en ville'),
  ].join('');
}

// The pass ------------------------------------------------------------------------------------------------------------

function pass(s: With<'economy'>): string {
  const { level, xp, catchup, offers, chests = [], season } = s.economy;
  const premium = offers.find(({ id }) => id === 'pass');
  // Only this season's chests: level numbers start again each season, and an old chest would mark
  // the same level here as earned.
  const mine = new Map(chests.filter((entry) => entry.season === season).map((entry) => [entry.level, entry]));
  // `i` counts from 0 and levels from 1, so `i === level` marks the one after the current: at
  // level 4 that is level 5. At the last level nothing is marked. A level without a chest passes
  // `undefined`.
  const levels = Array.from({ length: PASS_LEVELS }, (_, i) => step(i + 1, mine.get(i + 1)?.opened, i === level));
  const end = s.heldSeason
    ? 'La saison reste ouverte. Le passe est simulé, sans paiement réel.'
    : 'Le passe et l’accès premium expirent en fin de saison.';
  return [
    column(
      card(
        titled(crest(0), `Passe · niveau ${esc(level)} sur ${PASS_LEVELS}`),
        progress(xp, PASS_XP, 'XP de passe'),
        text(
          '',
          `Un niveau tous les ${PASS_STEP} XP. Les sorties et les actions de guerre rapportent ${catchup ? `${PACE_BEHIND} XP pendant le rattrapage` : '1 XP'} jusqu’au maximum.`,
        ),
        text('', `Chaque niveau débloque un coffre de ${CHEST_GOLD} or. Ouvre-le dans ton inventaire.`),
        link('inventory', 'link next', 'Voir mes coffres'),
      ),
      text('ec-note', `Premium · 1 étoile permanente par niveau, y compris les niveaux déjà atteints. ${end}`),
      premium && box('shelf', offer(premium, s)),
    ),
    column(
      card(
        '<h2>Récompenses par niveau</h2>',
        note(
          'Les coffres sont gratuits. Les étoiles sont premium. La coche indique que le contenu du coffre a été versé.',
        ),
        `<ol class="ec-track" tabindex="0" aria-label="Faire défiler les niveaux du passe">${levels.join('')}</ol>`,
      ),
    ),
  ].join('');
}

/** A level's chest was opened, waits for that, or, while nothing is known of it, is still locked. */
function step(level: number, opened: boolean | undefined, isNext: boolean): string {
  // `opened === false` must not become `!opened`: `undefined` means that there is no chest yet,
  // and such a level would then offer a link to open it. `isNext` counts only for these levels.
  const look = opened ? 'earned' : opened === false ? 'open' : isNext ? 'next-level' : '';
  const state = opened
    ? '<b class="gain">✓ Reçu</b>'
    : opened === false
      ? link('inventory', '', 'À ouvrir')
      : '<small>Verrouillé</small>';
  return item(
    look,
    `<b>Niv. ${level}</b>`,
    chest(''),
    `<span>${CHEST_GOLD} or</span>`,
    '<span class="star">1 étoile</span>',
    state,
  );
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

function offer({ id, name, cents, hue, owned }: ShopOffer, { economy, now }: With<'economy'>): string {
  const { season, until } = economy;
  // Only the monthly offer runs out, and a begun day counts whole: 36 hours left read "2 j". The
  // words appear only once it is owned.
  const left = id === 'month' ? ` · ${Math.ceil((until - now) / DAY)} j restants` : '';
  return [
    `<section class="offer ec-look" style="--hue:${color(hue)}">`,
    `<span class="tile stand">${Object.hasOwn(OFFER_ART, id) ? OFFER_ART[id]!() : chest('')}</span>`,
    box('in', `<h3>${esc(name)}</h3>`, `<b>${money(cents)}</b>`),
    owned
      ? done(`Obtenu${left}`)
      : order('economy.buy', { id, season, cents }, 'Simuler l’achat', 'btn', { about: name }),
    '</section>',
  ].join('');
}

function styles(s: With<'economy'>): string {
  const { stars, offers } = s.economy;
  // Joins the thresholds as a sentence would, with "et" before the last: 5, 10 and 20 would read
  // "5, 10 et 20".
  const steps = `${STAR_COLORS.slice(0, -1).join(', ')} et ${STAR_COLORS.at(-1)}`;
  // The pass is left out of the offers here, as it is sold on its own page.
  return [
    column(
      card(
        '',
        text('', `<b>${esc(stars)} étoiles en collection.</b> De nouvelles couleurs se débloquent à ${steps} étoiles.`),
      ),
      banners(s.economy),
      onward('expeditions', 'Voir ma bannière'),
    ),
    column(
      heading(
        'Apparences en simulation',
        note('Aucun paiement réel. Ces apparences changent la bannière des expéditions.'),
      ),
      box('shelf', ...offers.filter(({ id }) => id !== 'pass').map((entry) => offer(entry, s))),
    ),
  ].join('');
}

// Receipts ------------------------------------------------------------------------------------------------------------

function receipts({ orders = [], goods = [], supplies, receipts: simulated, spent, offers }: EconomyState): string {
  // Gives plain, unescaped text for the key of an order. `daily-build` loses its prefix and is
  // found among the items as `build`; the city's goods come next, and a key that is in neither
  // stands as it is, so that an old purchase keeps its line.
  const bought = (what: string): string => {
    const id = what.replace(/^(guild|daily)-/, '');
    if (supplies && Object.hasOwn(supplies.items, id)) return `1 × ${supplies.items[id]!.name}`;
    const good = goods.find((entry) => entry.id === id);
    return good ? `${grouped(good.amount)} × ${good.name}` : what;
  };
  // Escaped here, after the name is put together, so that nothing is escaped twice.
  const lines = orders.map(({ at, item: what, price }) =>
    item('', `<small>${dateTime(at)}</small> · ${esc(bought(what))} · <b>−${grouped(price)} or</b>`),
  );
  // An order holds only the offer's id; one that is no longer on offer is listed under that id.
  const past = simulated.map(({ season, item: what, cents }) => {
    const name = offers.find(({ id }) => id === what)?.name ?? what;
    return item('', `Saison ${esc(season)} · ${esc(name)} · <b>${money(cents)}</b>`);
  });
  return [
    column(card('<h2>Derniers achats en or</h2>', list('ec-lines', lines, note('Aucun achat en or.')))),
    column(
      card(
        `<h2>Total simulé · ${money(spent)}</h2>`,
        note(`${capitalized(spelled(RECEIPTS))} dernières simulations d’achat`),
        list('ec-lines', past, note('Aucun achat simulé.')),
      ),
      '<a class="card link next" href="/balance.html" target="_blank" rel="noopener">Consulter les simulations économiques</a>',
    ),
  ].join('');
}
