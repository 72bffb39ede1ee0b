/** The side's place in the race for the season's title. */
import { tileOf } from '../../ground/lookups.ts';
import { contenders, comes, net, side, sideId, type Contender } from './state.ts';
import { coords, until } from '../../phone/kit/board.ts';
import { button, go, row, tiny } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { rows } from '../../phone/kit/pieces.ts';
import { esc, n, t } from '../../phone/kit/text.ts';
import { networkOpportunity } from '../network/advice.ts';
import { landOf } from '../network/rules.ts';
import { sectorPoints } from '../season/rules.ts';
import { PULSE } from '../season/tables.ts';

/**
 * Turns one ranked list of contenders into two views of the seat's side: a one-line link to the
 * ranks and the full account. Both find the side by matching sideId against side, and give an
 * empty string when it isn't in the list. That same list and entry then go to rivalOf and margin,
 * which need the best score first and compare entries by reference, so a copied entry would not
 * count as the leader. The full account adds what the networks of the side and its rival pay,
 * while a payment is still due this season.
 */
interface Scored {
  name: string;
  score: number;
}

/** Whom a side has to beat: the first one, or the second when it leads. */
export const rivalOf = <Row extends Scored>(list: Row[], own: Row): Row | undefined =>
  list[0] === own ? list[1] : list[0];

/** How far a side is from its rival. */
export function margin<Row extends Scored>(list: Row[], own: Row): string {
  const rival = rivalOf(list, own);
  // A zero at the top of the sorted list means nobody has scored. This test has to come before the
  // tie test, or 0 against 0 would read as a tie.
  if (!list[0]?.score) return t('Aucun point marqué', 'No points yet');
  if (!rival) return t('En tête', 'In the lead');
  const gap = own.score - rival.score;
  if (!gap) return t('Égalité avec ', 'Tied with ') + esc(rival.name);
  // A leader on 160 with the next side on 120 has a gap of 40 and reads "40 pts ahead of"; seen
  // from the other side the gap is -40, and Math.abs drops the sign because the words already tell
  // the direction.
  const words = list[0] === own ? t(' pts devant ', ' pts ahead of ') : t(' pts derrière ', ' pts behind ');
  return n(Math.abs(gap)) + words + esc(rival.name);
}

export const tieRule = (): string =>
  t(
    'À égalité, le premier camp affiché gagne. Les alliances passent avant les indépendants, dans l’ordre du jeu.',
    'A tie goes to the first side listed. Alliances precede independents, in game order.',
  );

/** "#2 · 40 pts behind …", leading to the ranks. */
export function shortStanding(phone: Phone): string {
  const list = contenders(phone.v);
  const place = list.findIndex((who) => sideId(who) === side(phone));
  const own = list[place];
  // findIndex gives -1 for an absent side, and list[-1] is undefined, so this one test covers that
  // case.
  if (!own) return '';
  const rank = list[0]?.score ? `#${place + 1}` : t('Rangs', 'Ranks');
  return go('twOpen', `<b>${rank}</b> · ${margin(list, own)}`, 'rank');
}

/** What a side's network pays at each payment. */
function income(phone: Phone, who: Contender): string {
  const { v } = phone;
  const rate = landOf(v, net(phone), sideId(who)).reduce((sum, id) => sum + sectorPoints(v, tileOf(v, id)), 0);
  return row(esc(who.name), `<b>+${n(rate)} pts / ${PULSE} s</b>`);
}

/** The capture that changes most between the side and its rival. */
function swing(phone: Phone, rival: Contender | undefined): string {
  // Without a rival the last argument is undefined, and the loss part of the text stays out as
  // well.
  const move = networkOpportunity(phone.v, net(phone), phone.m, rival && sideId(rival));
  if (!move) return '';
  const loss = move.loss && rival ? ` · ${esc(rival.name)} −${n(move.loss)} pts / ${PULSE} s` : '';
  const text = `${t('Si tu prends ', 'If you take ')}${coords(phone, move.tile)} · +${n(move.gain)} pts / ${PULSE} s${loss}`;
  return button('twTile', `<span class="vr-flex">${text}</span> ›`, { id: move.tile, look: 'vr-wide vr-open' });
}

function payments(phone: Phone, own: Contender, rival: Contender | undefined): string {
  const { nextProvince } = phone.v;
  // Once the next payment falls after the end of the season, rates and capture advice no longer
  // matter, so only the closing note is shown.
  if (!comes(phone, nextProvince)) {
    return `<p>${t(
      'Dernier versement passé. Les combats et primes peuvent encore changer le classement.',
      'Final network payment complete. Battles and bonuses can still change the standings.',
    )}</p>`;
  }
  const next = t('Prochain versement dans ', 'Next payment in ') + until(phone, nextProvince);
  return `
    ${rows(income(phone, own), rival ? income(phone, rival) : '')}
    ${tiny(next + t('. Combats et primes en plus.', '. Battles and bonuses are extra.'))}
    ${swing(phone, rival)}
  `;
}

/** The whole account, for the ranks. */
export function standing(phone: Phone): string {
  const list = contenders(phone.v);
  const place = list.findIndex((who) => sideId(who) === side(phone));
  const own = list[place];
  if (!own) return '';
  const rival = rivalOf(list, own);
  // The tie rule needs points on both sides, so 0 against 0 leaves it out. With 50, 40 and 40, the
  // third side is measured against the first and sees no tie rule either.
  const tied = rival && own.score > 0 && rival.score === own.score;
  return `
    ${row(`<b>#${place + 1} · ${esc(own.name)}</b>`, `<b>${n(own.score)} pts</b>`)}
    <p class="vr-note"><b>${margin(list, own)}</b></p>
    ${tiny(
      t(
        'Le total des membres du camp décide du titre. La couronne rapporte des points, sans garantir la victoire.',
        'The combined score of the members decides the title. The crown earns points but does not guarantee victory.',
      ),
    )}
    ${tied ? tiny(tieRule()) : ''}
    ${tiny(t('Réseau seul · si les liaisons tiennent', 'Network alone · if links hold'))}
    ${payments(phone, own, rival)}
  `;
}
