/*
 * Draws the card that trades spare shards of five-star heroes for another hero's shards, sparks or
 * minutes, and handles its taps. The whole choice lives in `phone.chosen.heroes.swap`; taps change
 * it and `tradeCard` draws from it. A trade takes two steps: `shReview` stores the current quote
 * and arms the confirmation, then `shConfirm` computes the quote again and sends the order only if
 * nothing has changed. Prices and limits come from `exchangeQuote`, which gives null when no trade
 * is possible.
 */
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import { owns } from '../../ground/lookups.ts';
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { RESERVE } from '../../progression/factory/tables.ts';
import { exchangeQuote } from '../../progression/hero-mastery/rules.ts';
import { RATES } from '../../progression/hero-mastery/tables.ts';
import { MOST_STARS } from '../kit/heroes.ts';
import { button, go, panel, tiny, title } from '../kit/markup.ts';
import { scrollTop, showBuilding } from '../kit/navigation.ts';
import { arm, armed, control, unavailable } from '../kit/orders.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { clock, label, n, t } from '../kit/text.ts';
import { portrait } from './portrait.ts';
import { emptySwap, type ExchangeQuote, type Swap } from './swap.ts';

/** The quotes agree in every field. */
const sameQuote = (a: ExchangeQuote, b: ExchangeQuote): boolean =>
  (Object.keys(a) as (keyof ExchangeQuote)[]).every((key) => a[key] === b[key]);

const heading = (): string => t('Échange de fragments', 'Shard exchange');
const shards = (count: number) => `${n(count)}${t(' frag.', ' shards')}`;
/** Shards that the hero's next star takes; 0 at the last one. */
const needed = (phone: Phone, hero: string) => phone.m.starCosts[hero]?.shards ?? 0;
/**
 * Fixes the order of both hero grids to that of HEROES.
 */
const ids = Object.keys(HEROES);

/** Heroes who no longer need their shards, and those who could use them. */
const sources = (phone: Phone) => ids.filter((id) => phone.m.stars[id] === MOST_STARS && phone.m.shards[id]! >= 1);
/**
 * At the last star `needed` gives 0, and no count is below that, so a finished hero is not
 * offered. A hero at 12 of 20 is; at 20 of 20 no longer, as the next star is already covered.
 */
const targets = (phone: Phone) => ids.filter((id) => owns(phone.m, id) && phone.m.shards[id]! < needed(phone, id));

const face = (phone: Phone, hero: string, count: string) =>
  `<span class="he-swapface">${portrait(phone, hero)}<b>${label(HEROES[hero])}</b>${count}</span>`;

function heroChoice(phone: Phone, action: string, hero: string, picked: boolean, count: string): string {
  const text = `${portrait(phone, hero)}<b>${label(HEROES[hero])}</b><small>${count}</small>`;
  return button(action, text, { id: hero, look: 'he-pickhero', pressed: picked });
}

function preview(phone: Phone, quote: ExchangeQuote): string {
  // A target is either one of these two fixed words or a hero id, so whatever is not a key here is
  // drawn as a hero. The gain of "minutes" comes in seconds: 300 shows as 5 min.
  const gains: Record<string, string> = {
    sparks: `<span class="he-swapface">${t('Éclats d’héritage', 'Heirloom sparks')}<b>×${n(quote.gain)}</b></span>`,
    minutes: `<span class="he-swapface"><b>${n(quote.gain / 60)} min</b></span>`,
  };
  const gain = Object.hasOwn(gains, quote.target)
    ? gains[quote.target]
    : face(phone, quote.target, `<span class="vr-good">+${shards(quote.gain)}</span>`);
  return `<div class="he-swap">${face(phone, quote.id, `<span>−${n(quote.cost)}</span>`)}<i>→</i>${gain}</div>`;
}

function review(phone: Phone, check: ExchangeQuote): string {
  const { swap } = phone.chosen.heroes;
  const { from, target, count } = swap;
  // Quoted afresh on each drawing, since the stock may change while the player reads. The panel
  // goes on showing the figures of `check`, so that what was reviewed does not shift unnoticed; a
  // difference disables the confirmation instead.
  const now = exchangeQuote(phone.m, from, target, count);
  const valid = !!now && sameQuote(now, check);
  // What the giver keeps, by the reviewed quote: a stock of 120 at a cost of 40 leaves 80.
  const rest = `${label(HEROES[check.id])} · ${n(check.stock - check.cost)}`;
  return panel(`
    ${title('★★★★★', t('Confirmer cet échange ?', 'Confirm this trade?'))}
    ${preview(phone, check)}
    ${
      valid
        ? `<p>${t('Échange définitif. Fragments restants de ', 'This trade is final. Remaining shards for ')}${rest}</p>`
        : `<p class="vr-low">${t('Le stock a changé. Revois ton choix.', 'Stock changed. Review your trade.')}</p>`
    }
    ${control(phone, 'shConfirm', t('Confirmer l’échange', 'Confirm trade'), { disabled: !valid })}
    ${button('shCancel', t('Retour sans échanger', 'Back without trading'), { look: 'vr-wide' })}
  `);
}

const kinds = (): [Swap['kind'], string][] => [
  ['hero', t('Héros', 'Hero')],
  ['sparks', t('Héritage', 'Heirloom')],
  ['minutes', t('Temps', 'Time')],
];

function explanation(phone: Phone, kind: Swap['kind']): string {
  if (kind === 'hero') {
    return t(
      `${capitalized(spelled(RATES.hero))} fragments donnent un fragment du héros choisi, jusqu’à sa prochaine étoile.`,
      `${capitalized(inEnglish(RATES.hero))} shards buy one for the chosen hero, up to the next star.`,
    );
  }
  if (kind === 'sparks') {
    const text = t(
      `${capitalized(spelled(RATES.other))} fragments donnent un éclat pour améliorer un héritage.`,
      `${capitalized(inEnglish(RATES.other))} shards buy one spark for an heirloom upgrade.`,
    );
    return `${text} · ${n(phone.m.heirlooms?.dust)}`;
  }
  // RESERVE is in seconds and is spelled out in minutes, so it should stay a multiple of 60.
  const text = t(
    `${capitalized(spelled(RATES.other))} fragments ajoutent ${spelled(RESERVE / 60)} minutes à ta réserve. Atelier requis.`,
    `${capitalized(inEnglish(RATES.other))} shards add ${inEnglish(RESERVE / 60)} minutes to your reserve. Workshop required.`,
  );
  return `${text} · ${clock(phone.m.factory?.seconds ?? 0)}`;
}

function steps(count: number, max: number): string {
  // The ids "down", "up" and "max" are what `shCount` tells apart; any id but "max" and "up"
  // counts down there.
  const step = (id: string, text: string, disabled: boolean, name = '') =>
    button('shCount', text, { id, disabled, spoken: name });
  return `<div class="vr-steps he-swapcount">
    ${step('down', '−', count <= 1, t('Réduire', 'Decrease'))}
    <b>×${n(count)}</b>
    ${step('up', '+', count >= max, t('Augmenter', 'Increase'))}
    ${step('max', `Max · ${n(max)}`, count === max)}
  </div>`;
}

/** Why nothing can be traded yet. */
function obstacle(phone: Phone, { from, kind, target }: Swap): string {
  // Checks in the order in which the player chooses: first the giver, then the hero who receives.
  // The last text covers what remains, such as too few shards or a missing requirement. The lists
  // are computed anew, so a choice that no longer qualifies is named as well.
  if (!sources(phone).includes(from)) return t('Choisis un héros cinq étoiles.', 'Choose a five-star hero.');
  if (kind === 'hero' && !targets(phone).includes(target)) {
    return t('Choisis le héros à promouvoir.', 'Choose a hero to promote.');
  }
  return t('Vérifie les fragments et les conditions ci-dessus.', 'Check the shard count and requirements above.');
}

function targetGrid(phone: Phone, chosen: string): string {
  const heroes = targets(phone);
  if (!heroes.length) {
    return `<p>${t(
      'Tous tes héros ont assez de fragments pour la prochaine étoile.',
      'All owned heroes have enough shards for their next star.',
    )}</p>`;
  }
  const cards = heroes.map((id) =>
    heroChoice(phone, 'shTarget', id, id === chosen, `${n(phone.m.shards[id])} / ${n(needed(phone, id))}`),
  );
  return `<div class="vr-grid">${cards.join('')}</div>`;
}

function choice(phone: Phone): string {
  const { swap } = phone.chosen.heroes;
  const { from, target, kind, count } = swap;
  // A quote for a single trade tells the largest possible count whatever count is chosen now. The
  // stepper appears only when that is above one.
  const unit = exchangeQuote(phone.m, from, target, 1);
  // This one is for the chosen count. Without it, the reason takes the place of the preview and
  // the review button is missing.
  const quote = exchangeQuote(phone.m, from, target, count);
  const givers = sources(phone).map((id) => heroChoice(phone, 'shFrom', id, id === from, shards(phone.m.shards[id]!)));
  const tabs = kinds().map(([id, name]) => button('shKind', name, { id, pressed: id === kind }));
  return panel(`
    ${title(t('Héros cinq étoiles', 'Five-star heroes'), heading())}
    <p>${t(
      'Choisis les fragments à dépenser. Tu peux aussi les garder pour le mentorat.',
      'Pick shards to spend. You can also save them for mentoring.',
    )}</p>
    <div class="vr-grid">${givers.join('')}</div>
    <div class="vr-tabs">${tabs.join('')}</div>
    <p>${explanation(phone, kind)}</p>
    ${kind === 'hero' ? targetGrid(phone, target) : ''}
    ${unit && unit.max > 1 ? steps(count, unit.max) : ''}
    ${quote ? preview(phone, quote) : tiny(obstacle(phone, swap))}
    ${quote ? control(phone, 'shReview', t('Vérifier l’échange', 'Review trade')) : ''}
  `);
}

function empty(): string {
  return panel(
    `<h2>${heading()}</h2><p>${t(
      'Reviens avec les fragments d’un héros à cinq étoiles. Tu pourras les échanger ici ou les garder pour le mentorat.',
      'Return with shards from a five-star hero. Trade them here or save them for mentoring.',
    )}</p>`,
  );
}

export function tradeCard(phone: Phone): string {
  // The review needs both a stored quote and an armed confirmation. Once the arming has lapsed, a
  // quote left in `check` is ignored and the choice is drawn again.
  const { check } = phone.chosen.heroes.swap;
  if (check && armed(phone, 'shConfirm')) return review(phone, check);
  return sources(phone).length ? choice(phone) : empty();
}

/** A wide button to the exchange, with the hero who gives chosen already. */
export const exchangeLink = (hero = ''): string => go('shTavern', `${heading()} · ${label(BUILDINGS.tavern)}`, hero);

// What its buttons do.

const quoteNow = ({ m, chosen }: Phone): ExchangeQuote | null => {
  const { from, target, count } = chosen.heroes.swap;
  return exchangeQuote(m, from, target, count);
};

/** Another choice starts again with one. */
function choose({ chosen }: Phone, change: Partial<Swap>): void {
  // The largest count depends on giver and target, so a count chosen for the former pair may not
  // fit the new one.
  Object.assign(chosen.heroes.swap, change, { count: 1 });
}

export const tradeTaps: Screens['taps'] = {
  shTavern(phone, id) {
    showBuilding(phone, 'tavern');
    scrollTop(phone);
    // Replaces the whole choice, so a target, count or quote from an earlier visit does not carry
    // over to this hero.
    phone.chosen.heroes.swap = emptySwap(id);
  },
  shFrom: (phone, id) => choose(phone, { from: id }),
  shTarget: (phone, id) => choose(phone, { target: id }),
  // For sparks and minutes the kind is itself the target that `exchangeQuote` expects. Going to
  // heroes clears the target, since one has yet to be picked.
  shKind: (phone, id) => choose(phone, { kind: id as Swap['kind'], target: id === 'hero' ? '' : id }),
  shCount(phone, id) {
    const quote = quoteNow(phone);
    const { swap } = phone.chosen.heroes;
    if (!quote) return;
    // The step is taken first and then held between 1 and the quote's maximum: with at most 4,
    // "up" from 4 gives 5 and ends at 4, and "down" from 1 stays at 1.
    const count = id === 'max' ? quote.max : swap.count + (id === 'up' ? 1 : -1);
    swap.count = Math.max(1, Math.min(quote.max, count));
  },
  shReview(phone) {
    // The quote may be null here; `tradeCard` then stays with the choice although the confirmation
    // is armed.
    phone.chosen.heroes.swap.check = quoteNow(phone);
    arm(phone, 'shConfirm');
    scrollTop(phone);
  },
  shConfirm(phone) {
    const quote = quoteNow(phone);
    const { check } = phone.chosen.heroes.swap;
    // The button's disabled state dates from the last drawing, so all conditions are tested again
    // at the tap. As `stock` is among the compared fields, even shards gained since the review
    // stop the trade until it is reviewed again.
    if (!quote || !check || !armed(phone, 'shConfirm') || unavailable(phone) || !sameQuote(quote, check)) return;
    const { id, target, count, stock } = quote;
    // The order carries the stock it was based on, along with giver, target and count. Emptying
    // the choice right after it keeps a second tap from sending the same trade, because `check` is
    // then null.
    phone.send({ type: 'exchangeShards', id, target, count, stock });
    phone.chosen.heroes.swap = emptySwap();
  },
  shCancel() {},
};
