/** Two outposts beside a city: choosing them, holding them, and what they bring. */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { tileOf } from '../../ground/lookups.ts';
import { coords, player, until } from '../../phone/kit/board.ts';
import { button, meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { caption, more, picture, rows } from '../../phone/kit/pieces.ts';
import { afford } from '../../phone/kit/stocks.ts';
import { clock, esc, n, t } from '../../phone/kit/text.ts';
import { landmark, sectorButton } from '../../territory/hub/pieces.ts';
import { cityName, isOurs, net, ownerName, regionAt, side, siteName } from '../../territory/hub/state.ts';
import { holds, routeTo } from '../../territory/network/rules.ts';
import { adjacentPosts, type Outpost, type OutpostFront } from './fronts.ts';
import { resolve } from './order-screens.ts';
import {
  AWARD,
  BONUS,
  BOOST,
  COST,
  HOLD,
  PARTNER_WINDOW,
  POST_LEVEL,
  SEASON_MARGIN,
  STAFFING,
  WINDOW,
} from './tables.ts';

/**
 * The assertion means that the outposts screen may be drawn only for a seat with a `command` view.
 * Without one, reading its fields throws.
 */
const council = ({ m }: Phone) => m.command!;
/**
 * Owning a tile is not enough: `holds` also receives the side's network, so a captured sector can
 * still count as unlinked.
 */
const linked = (phone: Phone, tile: number): boolean => holds(phone.v, net(phone), side(phone), tile);
const goods = (food: number, metal: number): string =>
  t(`${n(food)} vivres, ${n(metal)} métal`, `${n(food)} food, ${n(metal)} metal`);

/**
 * Names the next step for a post. The link is tested first, so the fortification level matters
 * only once the sector is connected; an own sector without a link asks for a connection, and any
 * other for a capture.
 */
function state(phone: Phone, tile: number): string {
  if (linked(phone, tile)) {
    return tileOf(phone.v, tile).level >= POST_LEVEL ? t('Prêt', 'Ready') : t('À fortifier', 'Fortify');
  }
  return isOurs(phone, tile) ? t('À relier', 'Reconnect') : t('À conquérir', 'Capture');
}

// The open front.

/** What still parts a post from the side's land. */
function way(phone: Phone, tile: number): string {
  if (linked(phone, tile)) return '';
  // The steps are searched in order for the first sector that the side does not own yet. No path
  // at all is reported as such, since there is then no sector to point to.
  const path = routeTo(phone.v, net(phone), side(phone), tile);
  if (!path.length) {
    return `<p class="vr-low">${t(
      'Aucun trajet disponible pour l’instant. Vérifie les trêves et les accès à la capitale.',
      'No route is available yet. Check truces and capital access.',
    )}</p>`;
  }
  const next = path.find((step) => !isOurs(phone, step));
  // A button is useful only for a sector in between. On a path of own land, foreign sector, post,
  // it names the foreign one; if the post itself comes next, its card already has a button to it.
  return next === undefined || next === tile
    ? ''
    : sectorButton(phone, next, `${t('Relier par', 'Connect via')} `, 'vr-wide vr-open');
}

/** What the seat may do for a post. */
function duty(phone: Phone, front: OutpostFront, { id, tile }: Outpost): string {
  const { m, v } = phone;
  // The seat's own post comes first, since the next test would hide the button to leave it.
  if (id === m.id) {
    const text = t('Quitter ce poste et récupérer mon dépôt', 'Leave post and recover deposit');
    return resolve(phone, { op: 'release', id: front.id }, text);
  }
  // A post with another volunteer offers nothing, and neither does a free one when this seat
  // already holds the other. That keeps the two volunteers different.
  if (id !== null || front.posts.some((post) => post.id === m.id)) return '';
  // The button stays visible but disabled when a good is missing, or when the front ends too soon
  // for the `STAFFING` time.
  const short = m.food < COST.food || m.metal < COST.metal;
  return resolve(
    phone,
    { op: 'staff', id: front.id, tile },
    `${t('Approvisionner', 'Supply')} <small>· ${goods(COST.food, COST.metal)}</small>`,
    { look: 'vr-go vr-wide', disabled: short || front.end - v.time < STAFFING },
  );
}

/**
 * Draws one outpost with two separate roles: the owner of the sector may fortify it, and the
 * volunteer supplies it. They can be different players, so each button has its own test.
 */
function post(phone: Phone, front: OutpostFront, outpost: Outpost): string {
  const { m, v } = phone;
  const { id, tile } = outpost;
  const { owner, level } = tileOf(v, tile);
  // This is the price of fortifying the sector, not the deposit for the post, which is the fixed
  // `COST`.
  const { food, metal } = m.fortifyCost;
  const fortify = () =>
    control(phone, 'cpFort', `${t('Fortifier', 'Fortify')} · ${goods(food, metal)}`, {
      id: tile,
      look: 'vr-wide',
      disabled: !afford(phone, m.fortifyCost),
    });
  const name = caption(landmark(phone, tile), state(phone, tile), coords(phone, tile));
  const look = button('twTile', t('Voir le secteur', 'Inspect sector'), { id: tile, about: coords(phone, tile) });
  return `<div class="tw-part">
    ${row(name, look)}
    ${rows(
      row(t('Propriétaire', 'Owner'), `<b>${ownerName(phone, tile)}</b>`),
      row(t('Responsable', 'Volunteer'), `<b>${esc(player(phone, id)?.name) || t('Disponible', 'Open')}</b>`),
    )}
    ${way(phone, tile)}
    ${owner === m.id && level < POST_LEVEL ? fortify() : ''}
    ${duty(phone, front, outpost)}
  </div>`;
}

function running(phone: Phone, front: OutpostFront): string {
  const { m, v } = phone;
  const { bot, directs } = council(phone);
  // The hold counts from `since` and is 0 while that is null. The cap at `HOLD` keeps the clock
  // and the meter from running past full until the front is resolved.
  const held = front.since === null ? 0 : Math.min(HOLD, v.time - front.since);
  // Whoever directs may cancel any front. With `bot` set, the seat that opened it or its partner
  // may do so too.
  const mayClose = directs || (bot && [front.by, front.partner].includes(m.id));
  const close = () =>
    resolve(phone, { op: 'close', id: front.id }, t('Annuler et rendre les dépôts', 'Cancel and refund deposits'), {
      look: 'vr-danger vr-wide',
    });
  return panel(`
    <h2>${cityName(phone, front.tile)}</h2>
    ${row(t('Fin dans', 'Ends in'), `<b class="vr-gold">${until(phone, front.end)}</b>`)}
    ${row(t('Liaison continue', 'Continuous link'), `<b>${clock(held)} / ${clock(HOLD)}</b>`)}
    <div class="good">${meter(held / HOLD)}</div>
    ${tiny(
      t(
        'Ton dépôt est consommé si les deux postes réussissent. Sinon, tu le récupères.',
        'Your deposit is spent if both posts succeed. Otherwise you get it back.',
      ),
    )}
    ${front.posts.map((outpost) => post(phone, front, outpost)).join('')}
    ${mayClose ? close() : ''}
  `);
}

// Planning the next one.

/** The chosen city: the first one until the player has chosen. */
function chosenSite(phone: Phone): number | undefined {
  // Reads the choice and also repairs it while drawing. A city that has left the list is replaced
  // by the first one, and null is stored when there are none.
  const choice = phone.chosen.commandPost;
  const { sites } = phone.v.tarrowen;
  if (choice.site !== null && sites.includes(choice.site)) return choice.site;
  choice.site = sites[0] ?? null;
  // The chosen posts lie beside the former city, so they must go together with it.
  choice.posts = [];
  return sites[0];
}

/** The city in the middle of its approaches. */
function cross(phone: Phone, site: number): string {
  // Draws a grid of three by three cells with the city in the middle and its four neighbors around
  // it. The corners stay empty.
  const { v } = phone;
  const approaches = adjacentPosts(v, site).map(({ id }) => id);
  const cell = (at: number | null): string => {
    if (at === site) return `<span class="cp-city">◆<b>${coords(phone, site)}</b></span>`;
    // The grid arithmetic alone does not make a post. A neighbor that `adjacentPosts` does not
    // return becomes an empty cell and cannot be pressed.
    if (at === null || !approaches.includes(at)) return '<span></span>';
    return button('cpPost', `<b>${coords(phone, at)}</b><small>${state(phone, at)}</small>`, {
      id: at,
      pressed: phone.chosen.commandPost.posts.includes(at),
    });
  };
  // Cells run row by row, and `v.w` is the step from one map row to the next. With a width of 10
  // and a city at 34, they are 24 above, 33 and 35 beside, and 44 below.
  const cells = [null, site - v.w, null, site - 1, site, site + 1, null, site + v.w, null];
  return `<div class="cp-cross">${cells.map(cell).join('')}</div>`;
}

function selection(phone: Phone): string {
  // Must come before the posts are read, because it may replace them with an empty list. The other
  // order would show posts of a city that is no longer chosen.
  const site = chosenSite(phone);
  if (site === undefined) return '';
  const { posts } = phone.chosen.commandPost;
  // The -1 fills the order while fewer than two posts are chosen. The button is disabled in that
  // state.
  const [first = -1, second = -1] = posts;
  const city = (id: number) =>
    button(
      'cpSite',
      `${picture('regions', regionAt(phone, id))}<span>${siteName(phone, id)}<small>${coords(phone, id)}</small></span>`,
      {
        id,
        pressed: id === site,
      },
    );
  return panel(`
    <h3>${t('Choisis une ville', 'Choose a city')}</h3>
    <div class="cp-sites">${phone.v.tarrowen.sites.map(city).join('')}</div>
    ${row(`<b>${t('Deux secteurs voisins', 'Two neighboring sectors')}</b>`, `<b>${posts.length} / 2</b>`)}
    ${cross(phone, site)}
    ${resolve(
      phone,
      { op: 'begin', tile: site, posts: [first, second] },
      t('Ouvrir les deux postes', 'Open both posts'),
      {
        look: 'vr-go vr-wide',
        disabled: posts.length < 2,
      },
    )}
    ${button('twTile', t('Voir les environs', 'View surroundings'), { id: site, look: 'vr-wide' })}
  `);
}

/**
 * Shows the first thing that stands in the way of a new front, in a fixed order: an active boost,
 * no right to plan, too few members, the waiting time, and too little season left. Only after all
 * of these does the selection appear.
 */
function planning(phone: Phone): string {
  const { v, m } = phone;
  const { boost, plan, ready } = council(phone);
  const says = (text: string) => `<p class="vr-note">${text}</p>`;
  // A boost whose end has passed may still be in the view. It is ignored, and the next conditions
  // decide.
  if (boost && boost.end > v.time) {
    return panel(`
      ${row(`<b class="vr-good">${t('Avant-postes actifs', 'Active outposts')}</b>`, `<b>+${BONUS} % · ${until(phone, boost.end)}</b>`)}
      <h2>${cityName(phone, boost.tile)}</h2>
      ${button('cwOpen', t('Ouvrir l’offensive de ville', 'View city offensive'), { id: boost.tile, look: 'vr-go vr-wide' })}
    `);
  }
  if (!plan) {
    return says(
      t(
        'Demande au commandement de choisir une ville et deux secteurs voisins.',
        'Ask command to choose a city and two neighboring sectors.',
      ),
    );
  }
  // The count includes the seat itself, so an alliance of one gets the invitation to find a second
  // member.
  if (v.players.filter(({ alliance }) => alliance === m.alliance).length < 2) {
    return says(
      t(
        'Invite un deuxième membre pour organiser les avant-postes. Les assauts ordinaires restent disponibles dans Monde.',
        'Invite a second member to organize outposts. Regular attacks remain available in World.',
      ),
    );
  }
  // `ready` is a moment on the same clock as `v.time`, not a duration. At equality the wait is
  // over.
  if (ready > v.time) {
    return panel(row(t('Nouvel objectif dans', 'Next objective in'), `<b class="vr-gold">${until(phone, ready)}</b>`));
  }
  if (v.left < SEASON_MARGIN) return says(t('Reprise à la prochaine saison', 'Try again next season'));
  return selection(phone);
}

// What it is about.

function purpose(phone: Phone): string {
  // The offer sentence is built in any case but shown only when the running front has a partner.
  // The optional steps cover a seat without a front.
  const partner = phone.m.command?.front?.partner;
  const offer = t(
    `Ton allié IA a payé son dépôt. Tu peux approvisionner l’autre poste ou laisser passer l’offre de ${spelled(PARTNER_WINDOW / 60)} minutes.`,
    `Your AI ally has paid its deposit. You may supply the other post or let the ${inEnglish(PARTNER_WINDOW / 60)}-minute offer lapse.`,
  );
  return more(
    t('Préparer une offensive de ville', 'Prepare a city offensive'),
    `<p>${t(
      `Deux volontaires différents approvisionnent chacun un secteur. Votre camp doit relier les deux à un QG et les fortifier au niveau ${POST_LEVEL}. Propriétaires et volontaires peuvent être différents.`,
      `Two different volunteers each supply one sector. Your side must link both to an HQ and fortify them to level ${POST_LEVEL}. Owners and volunteers can differ.`,
    )}</p>
    ${partner ? `<p>${offer}</p>` : ''}
    <p>${t(
      `Tenez ${HOLD} s de suite. Pendant ${BOOST / 60} min, vos formations gagnent +${BONUS} % de force dans l’offensive de cette ville, en attaque comme en défense. Le bonus est fixé au contact.`,
      `Hold for ${HOLD} s in a row. For ${BOOST / 60} min your formations gain +${BONUS}% power in this city’s offensive, attacking or defending. The bonus is fixed at contact.`,
    )}</p>`,
  );
}

/**
 * Explains what happens to deposits and what a volunteer earns, with the numbers taken from the
 * same tables as the buttons. The row of claims is added only when at least one city has paid.
 */
function rewards(phone: Phone): string {
  const { paid } = council(phone);
  const claims = row(t('Primes reçues', 'Claims'), `<b>${paid.map((tile) => coords(phone, tile)).join(' · ')}</b>`);
  return more(
    t('Dépôts et primes', 'Deposits and rewards'),
    `<p>${t(
      `L’opération dure ${WINDOW / 60} min au maximum. Chaque dépôt de ${goods(COST.food, COST.metal)} est consommé en cas de réussite. Il est rendu après un retrait, un départ, une annulation ou l’échéance. Une coupure remet les ${HOLD} s à zéro.`,
      `The operation lasts up to ${WINDOW / 60} min. Each deposit of ${goods(COST.food, COST.metal)} is spent on success. It is returned on withdrawal, departure, cancellation or expiry. A break resets the ${HOLD} s hold.`,
    )}</p>
    <p>${t(
      `Chaque volontaire gagne ${AWARD.cores} cristaux, ${AWARD.tickets} billet et ${AWARD.points} points une fois par ville et par saison. Un allié IA peut tenir le second poste.`,
      `Each volunteer earns ${AWARD.cores} crystals, ${AWARD.tickets} ticket and ${AWARD.points} points once per city and season. A friendly AI can staff the second post.`,
    )}</p>
    ${paid.length ? claims : ''}`,
  );
}

export function outposts(phone: Phone): string {
  const { front } = council(phone);
  // A seat sees either the running front or the planning of the next one, never both. The two
  // explanations follow in either case.
  return (front ? running(phone, front) : planning(phone)) + purpose(phone) + rewards(phone);
}
