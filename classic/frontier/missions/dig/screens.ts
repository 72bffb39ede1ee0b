/*
 * Draws the dig page and the treasure gallery as HTML strings, and turns taps into orders.
 * Everything shown comes from the phone's excavation view, so these functions keep no state and
 * change nothing themselves. The dig page joins energy, board, hint, pieces and team; the gallery
 * draws one shelf per set. A tap on a cell travels back as an excavate order carrying the round,
 * season and side of the view.
 */
import './panel.css';
import { playerName } from '../../phone/kit/board.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { locateSector } from '../../phone/kit/navigation.ts';
import { unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { crop, howTo, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import { found, headings } from './panel.ts';
import { laps, TREASURES } from './rules.ts';
import {
  cap,
  CELLS_OF_PIECE,
  names,
  PIECES,
  rest,
  SET_CORES,
  SET_TICKETS,
  sets,
  SIDE,
  TREASURE_CORES,
} from './tables.ts';

/**
 * One letter per column, so its length must equal SIDE.
 */
const COLUMNS = 'ABCDEF';
/** A cell's state before it is dug. */
const HIDDEN = -2;

const treasure = (id: number): string => picture('dig-relics', id);
const cleared = (phone: Phone): boolean => found(phone) === PIECES;
const timeLeft = (phone: Phone): string => clock(phone.m.excavation.end - phone.v.time);

// The board.

function cell(phone: Phone, index: number): string {
  const { cells, rows: inRow, cols: inColumn, stock, last } = phone.m.excavation;
  const line = Math.floor(index / SIDE);
  const column = index % SIDE;
  const content = cells[index]!;
  // A hidden cell is known to be empty once its row or its column has no pieces left to find. It
  // is then drawn as clear and cannot be tapped, which saves the player a wasted point of energy.
  const clear = content === HIDDEN && !(inRow[line] && inColumn[column]);
  const dug = content !== HIDDEN;
  // Content of zero or more is a treasure id, HIDDEN is untouched soil, and other negative values
  // mean a dug hole. The test for zero must come first, since a found treasure also counts as dug.
  const states = () => {
    if (content >= 0) return { look: 'found', face: treasure(content), name: label(names[content]) };
    if (dug) return { look: 'hole', face: '·', name: t('Vide', 'Empty') };
    return clear
      ? { look: 'clear', face: '', name: t('Vide', 'Empty') }
      : { look: 'soil', face: '✦', name: t('Creuser', 'Dig') };
  };
  const { look, face, name } = states();
  // The button carries the cell's index as its id, which dgTap later turns back into a number. It
  // is disabled when the site is cleared, when no energy is left, or when digging here could
  // reveal nothing new.
  return button('dgTap', face, {
    id: index,
    look: `${look}${last?.x === index ? ' last' : ''}`,
    disabled: cleared(phone) || !stock || clear || dug || unavailable(phone),
    spoken: `${COLUMNS[column]}${line + 1} ${name}`,
  });
}

/**
 * The markup is a flat run of 49 elements: an empty corner, six column clues, then for each row
 * its clue and six cells. The stylesheet's grid depends on this order.
 */
function board(phone: Phone): string {
  const { rows: inRow, cols: inColumn } = phone.m.excavation;
  const clue = (count: number) => `<i class="${count ? '' : 'none'}">${count}</i>`;
  // Row 2 draws cells 12 to 17.
  const line = (count: number, at: number) =>
    clue(count) + Array.from({ length: SIDE }, (_, column) => cell(phone, at * SIDE + column)).join('');
  return `<div class="vr-aloft dg-board"><i></i>${inColumn.map(clue).join('')}${inRow.map(line).join('')}</div>`;
}

function energy(phone: Phone): string {
  // The countdown to the next point appears only below the cap of 7; at full energy the text
  // invites a tap instead.
  const { stock, next } = phone.m.excavation;
  const hint = () => {
    if (cleared(phone)) return t('Site terminé', 'Site cleared');
    return stock < cap ? ` +1 · ${clock(next - phone.v.time)}` : t('Touche la terre', 'Tap the soil');
  };
  return row(`<b>${t('Énergie', 'Energy')} ${stock}/${cap}</b>`, `<span class="vr-gold">${hint()}</span>`);
}

function pieces(phone: Phone): string {
  const { pieces: list, paid } = phone.m.excavation;
  // Two uncovered cells read "2/3". At three the label depends on paid: "Received" if the treasure
  // is listed there, otherwise "Found".
  const state = (id: number, cells: number) => {
    if (cells < CELLS_OF_PIECE) return `${cells}/${CELLS_OF_PIECE}`;
    return paid.includes(id) ? t('Reçu', 'Received') : t('Trouvé', 'Found');
  };
  const entry = ({ id, n: cells }: (typeof list)[number]) =>
    `<span class="${cells === CELLS_OF_PIECE ? 'found' : ''}">${treasure(id)}<b>${label(names[id])}</b><small>${state(id, cells)}</small></span>`;
  return `<div class="dg-pieces">${list.map(entry).join('')}</div>`;
}

function hint(phone: Phone): string {
  const text = cleared(phone)
    ? t('Prochain site dans ', 'Next site in ') + timeLeft(phone)
    : t(
        'Les chiffres indiquent les morceaux encore cachés dans chaque ligne et colonne. Chaque objet occupe trois cases voisines, en ligne ou en L.',
        'Numbers count hidden pieces in each row and column. Each object covers three adjacent squares in a line or an L.',
      );
  return `<p class="vr-tiny" aria-live="polite">${text}</p>`;
}

// The team.

function computers(phone: Phone): string {
  // A bot value of zero or none hides the line, a negative one means the helpers wait for a first
  // dig, and a positive one is the time of their next dig.
  const { bot } = phone.m.excavation;
  if (!bot || cleared(phone)) return '';
  return tiny(
    bot < 0
      ? t('Les alliés IA aideront dès la première fouille.', 'AI allies will help after the first dig.')
      : t('Prochaine aide IA dans ', 'Next AI help in ') + clock(bot - phone.v.time),
  );
}

function team(phone: Phone): string {
  const { helpers } = phone.m.excavation;
  // The invitation to join is for alliance members who are not yet among the helpers, and
  // disappears once the site is cleared.
  const outside = phone.m.alliance && !cleared(phone) && !helpers.some(({ id }) => id === phone.m.id);
  const digger = ({ id, n: count }: (typeof helpers)[number]) => row(playerName(phone, id), `<b>${n(count)}</b>`);
  return panel(`
    <h3>${t('Équipe sur place', 'Dig team')}</h3>
    ${outside ? `<p class="vr-note">${t('Participe pour recevoir les prochaines trouvailles.', 'Join in to earn future finds.')}</p>` : ''}
    ${computers(phone)}
    ${rows(...helpers.map(digger))}
    ${tiny(
      t(
        `Creuse au moins une case pour recevoir les prochains objets trouvés avec ton camp. Un seul gain par objet et par site. Chaque fouille coûte une énergie, récupérée en ${rest} s de jeu.`,
        `Dig at least once to earn subsequent discoveries with your side. One reward per item per site. Each dig costs one energy, restored in ${rest} seconds of play.`,
      ),
    )}
  `);
}

/**
 * Counts kinds, not copies: amounts of 2, 0 and 1 give 2.
 */
const distinct = ({ m }: Phone): number => m.excavation.items.filter(Boolean).length;

function digPage(phone: Phone): string {
  const camp = phone.m.alliance ? t('Fouilles d’alliance', 'Alliance dig') : t('Fouilles en solo', 'Solo dig');
  return `
    <section class="vr-banner dg-cover">${crop('dig-site', [0, 0, 1, 1], [1, 1])}<div>${title(timeLeft(phone), camp)}</div></section>
    ${panel(energy(phone) + board(phone) + hint(phone) + pieces(phone))}
    ${go('dgMuseum', `${headings().dgMuseum} · ${distinct(phone)}/${TREASURES}`)}
    ${team(phone)}
    ${button('dgMap', t('Voir le site sur la carte', 'Locate on map'), { look: 'vr-wide' })}
  `;
}

// The gallery.

function shelf(phone: Phone, set: number): string {
  // With 16 treasures in 4 sets, each shelf holds 4, so set 2 shows ids 8 to 11. This relies on
  // treasures being numbered set by set.
  const { items } = phone.m.excavation;
  const entry = (id: number) =>
    `<span class="${items[id] ? 'found' : 'ghost'}">${treasure(id)}<b>${label(names[id])}</b><small>× ${n(items[id])}</small></span>`;
  const size = TREASURES / sets.length;
  return panel(`
    ${row(`<h3>${label(sets[set])}</h3>`, `<b>${t('Séries', 'Sets')} × ${laps(items, set)}</b>`)}
    <div class="dg-pieces four">${Array.from({ length: size }, (_, place) => entry(size * set + place)).join('')}</div>
  `);
}

const gallery = (phone: Phone): string => `
  ${plaque(
    picture('dig-relics', 2),
    title(t('Collection permanente', 'Permanent collection'), `${distinct(phone)} / ${TREASURES}`) +
      meter(distinct(phone) / TREASURES),
  )}
  ${sets.map((_, set) => shelf(phone, set)).join('')}
  ${howTo(
    t(
      `Chaque série de quatre objets rapporte ${SET_CORES} cristaux et ${SET_TICKETS} billets au lieu des ${TREASURE_CORES} cristaux du dernier objet. Les doubles servent à compléter de nouvelles séries.`,
      `Each set of four gives ${SET_CORES} crystals and ${SET_TICKETS} tickets instead of the final item’s ${TREASURE_CORES} crystals. Duplicates count toward further sets.`,
    ),
  )}
`;

/**
 * The dgMuseum key also names the button on the dig page and its entry in headings, so the three
 * must be renamed together.
 */
export const dialogs: Screens['dialogs'] = { dgHome: digPage, dgMuseum: gallery };

export const taps: Screens['taps'] = {
  dgMap: (phone) => locateSector(phone, phone.v.digTile),
  dgTap(phone, id) {
    // Round, season and side go along with the cell, so the order states which board the player
    // was looking at.
    const { round, season, side } = phone.m.excavation;
    phone.send({ type: 'excavate', round, season, side, cell: Number(id) });
  },
};
