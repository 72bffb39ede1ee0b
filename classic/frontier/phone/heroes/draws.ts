/*
 * Renders the recruitment page, its buttons and the result of the last draw as HTML, from the
 * Phone passed to each function. Chances and amounts come from the shared tables, so the text
 * follows a change of the rules. reveal is the way into a result: it looks for the best SSR and
 * passes on to tenDraws or singleDraw. The one thing written is chosen.heroes.turned, where
 * turning remembers when a draw was first shown so that later renders don't replay its cards.
 */
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import { percent } from '../../ground/gains.ts';
import type { Recruited } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import * as journeys from '../../missions/journeys/screens.ts';
import { DRAWS, DUPLICATE_SHARDS, FOCUS, SR_CHANCE, SSR_CHANCE } from '../../numbers/economy/tables.ts';
import { MOST_STARS, rarity } from '../kit/heroes.ts';
import { own } from '../kit/lookups.ts';
import { button, panel, row, title } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { tickets } from '../kit/stocks.ts';
import { label, n, t } from '../kit/text.ts';
import { portrait } from './portrait.ts';
import { exchangeLink } from './trade.ts';

/**
 * Ordered from common to rare, because tenDraws uses the position as a rank.
 */
const RARITIES = ['R', 'SR', 'SSR'];

/** One drawn hero; no shards for a new one. */
type Draw = Pick<Recruited, 'id' | 'shards'>;

/** The hero has shards that only the exchange can use. */
export const sparing = ({ m }: Phone, hero: string): boolean => m.stars[hero] === MOST_STARS && m.shards[hero]! > 0;

export const recruitButton = (phone: Phone): string =>
  control(phone, 'recruit', `${t('Recruter', 'Recruit')} · ${tickets(1)}`, {
    look: 'vr-wide',
    disabled: phone.m.tickets < 1,
  });

/**
 * The batch costs one ticket per draw, so DRAWS serves as count, price and threshold alike.
 */
export const drawButtons = (phone: Phone): string => {
  const promise = `<small>SSR ${t('garanti', 'guaranteed')}</small>`;
  const ten = control(phone, 'recruitTen', `×${DRAWS} · ${tickets(DRAWS)} ${promise}`, {
    look: 'vr-wide vr-blue',
    disabled: phone.m.tickets < DRAWS,
  });
  return `<div class="vr-two">${recruitButton(phone)}${ten}</div>`;
};

/**
 * The chances are cumulative: SR_CHANCE includes the SSR share. With 0.45 and 0.10, R gets 0.55,
 * SR 0.35 and SSR 0.10, which add up to 1.
 */
export function odds(phone: Phone): string {
  return `
    ${panel(`
      <h2>${t('Recrutement', 'Recruitment')}</h2>
      <p class="he-odds"><b>R ${percent(1 - SR_CHANCE)} %\u3000SR ${percent(SR_CHANCE - SSR_CHANCE)} %\u3000SSR ${percent(SSR_CHANCE)} %</b></p>
      ${drawButtons(phone)}
      <p>${t(
        `Un billet gagné en jeu donne un tirage. Un doublon donne ${spelled(DUPLICATE_SHARDS)} fragments. Dix tirages en une fois garantissent au moins un SSR.`,
        `One earned ticket buys a draw. Duplicates give ${inEnglish(DUPLICATE_SHARDS)} shards. A batch of ten guarantees at least one SSR.`,
      )}</p>
      <p>${t(
        'Ces chances concernent un tirage ordinaire. Les héros à objectif entrent dans le tirage après leur recrutement gratuit.',
        'These are the odds of a regular draw. Objective heroes join the pool after you claim them for free.',
      )}</p>
      <p>${t(
        `Pour viser un héros déjà recruté, ouvre sa fiche. ${capitalized(spelled(FOCUS.tickets))} billets donnent ${spelled(FOCUS.shards)} fragments quand il en manque pour sa prochaine étoile.`,
        `To target an owned hero, open their profile. ${capitalized(inEnglish(FOCUS.tickets))} tickets give ${inEnglish(FOCUS.shards)} shards when you need shards for the next star.`,
      )}</p>
    `)}
    ${Object.keys(HEROES).some((hero) => sparing(phone, hero)) ? exchangeLink() : ''}
    ${button('earnedList', t('Voir les héros à objectif', 'See objective heroes'), { look: 'vr-wide' })}
    ${phone.m.lastRecruit ? button('reveal', t('Dernier tirage', 'Last draw'), { look: 'vr-wide' }) : ''}
  `;
}

/** All ten cards have turned over by then, ms. */
const TURNED = 2000;

/** The cards of a draw turn over once, however often one looks at it. */
function turning({ m, chosen }: Phone): boolean {
  // Needs a last draw; reveal returns early without one, before this can be reached.
  const { serial } = m.lastRecruit!;
  const now = performance.now();
  // A new serial starts the clock, and later renders keep the first time. A draw first shown at
  // 5000 ms still turns at 6500 and is still from 7000 on.
  if (chosen.heroes.turned.serial !== serial) chosen.heroes.turned = { serial, at: now };
  return now - chosen.heroes.turned.at < TURNED;
}

const summary = ({ shards }: Draw) => (shards ? `+${n(shards)} ${t('fragments', 'shards')}` : t('Nouveau', 'New'));

/** Ten draws: the best one first, then the rest. */
function tenDraws(phone: Phone, batch: Draw[], top: Draw): string {
  const fresh = batch.filter(({ shards }) => !shards).length;
  const featured = journeys.welcome(phone, top.id, `SSR · ${summary(top)}`);
  // Compares the draw objects, so a second draw of the same hero as the top one keeps its card.
  const others = batch.filter((draw) => draw !== top);
  // They turn over from the common to the rare, the best one last.
  const turns = others.toSorted((a, b) => RARITIES.indexOf(rarity(a.id)) - RARITIES.indexOf(rarity(b.id)));
  // The cards stay in the order of the draw and only their turn is ranked: R, SSR, SR get turns 0,
  // 2, 1. The sort works on a copy, and cards of equal rarity turn in drawing order.
  const cards = others.map((draw) =>
    button(
      'selectHero',
      `${portrait(phone, draw.id)}<b>${label(own(HEROES, draw.id))}</b><small>${summary(draw)}</small>`,
      { id: draw.id, look: `vr-card he-card ${rarity(draw.id)}`, attributes: `style="--turn:${turns.indexOf(draw)}"` },
    ),
  );
  // Another draw on the same screen turns its cards again.
  const round = phone.m.lastRecruit!.serial % 2 ? ' odd' : ' even';
  // The odd or even class is present only while the cards turn; a render after that leaves it out
  // and shows them at rest.
  return `
    ${title(t('Dix tirages', 'Ten draws'), `${t('Nouveaux héros', 'New heroes')} · ${fresh}`)}
    <div class="vr-stack he-draws${turning(phone) ? round : ''}">
      ${button('selectHero', featured, { id: top.id, look: 'he-featured' })}
      <div class="vr-grid">${cards.join('')}</div>
    </div>
  `;
}

/**
 * Also serves a batch without any SSR, since reveal then passes the last draw itself.
 */
function singleDraw(phone: Phone, draw: Draw): string {
  const outcome = draw.shards ? summary(draw) : t('Nouveau héros', 'New hero');
  return `
    ${journeys.welcome(phone, draw.id, `${rarity(draw.id)} · ${outcome}`)}
    ${button('selectHero', t('Voir le héros', 'View hero'), { id: draw.id, look: 'vr-wide' })}
  `;
}

export function reveal(phone: Phone): string {
  const last = phone.m.lastRecruit;
  if (!last) return '';
  const best = last.batch?.filter(({ id }) => rarity(id) === 'SSR') ?? [];
  // A new SSR is preferred to a duplicate that came earlier; with duplicates alone, the first one
  // wins.
  const top = best.find(({ shards }) => !shards) ?? best[0];
  return `
    ${last.batch && top ? tenDraws(phone, last.batch, top) : singleDraw(phone, last)}
    ${row(t('Billets restants', 'Tickets left'), tickets(phone.m.tickets))}
    ${drawButtons(phone)}
  `;
}
