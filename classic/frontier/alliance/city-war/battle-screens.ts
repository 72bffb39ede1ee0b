/** The battle for a city: three phases, one vote in each. */
import { playerName, until } from '../../phone/kit/board.ts';
import { meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { n, t } from '../../phone/kit/text.ts';
import { CONTROL, COUNTER, MOVES, POINTS, RESERVE, TURN, TURNS } from './tables.ts';
import type { CityOrders, CityWarRow } from './view.ts';
import { moveName, table, tally, turnName } from './words-screens.ts';

/** The move that a move beats. */
const beaten = (move: number): number => (move + 2) % MOVES;
/**
 * The multiplier resolveTurn applies, turned into the percentage of the help text, so text and
 * rule move together. Rounding removes floating-point residue: a factor of 1.1 would otherwise
 * give 10.000000000000014.
 */
const COUNTER_GAIN = Math.round(100 * COUNTER - 100);
const RESERVE_GAIN = Math.round(100 * RESERVE - 100);
/**
 * A function, so that t runs at each drawing and not once when the module loads.
 */
const gain = (): string => t(`+${RESERVE_GAIN} %`, `+${RESERVE_GAIN}%`);

function votes(phone: Phone, { id, turns }: CityWarRow, camp: CityOrders): string {
  // Results are pushed when a phase ends, so their number is the zero-based index of the running
  // one: with one result in, the keys below name round 1.
  const round = turns.length;
  // Undefined until the player votes, which leaves all three buttons unpressed. Move 0 is a real
  // choice, so compare with === and never by truthiness.
  const own = camp.votes.find((vote) => vote.id === phone.m.id)?.choice;
  const vote = (move: number) =>
    control(
      phone,
      'cwVote',
      `<b>${moveName(move)}</b><small>${t('contre', 'counters')} ${moveName(beaten(move))}</small>`,
      { id: `${id}/${round}/${move}`, look: '', pressed: own === move },
    );
  const boosted = camp.boost.includes(phone.m.id);
  // A spent reserve is tested first because it can be neither committed nor cancelled; the button
  // is disabled in the same case.
  const reserve = () => {
    if (camp.spent) return t('Réserve utilisée', 'Reserve spent');
    return boosted
      ? t('Réserve engagée · annuler', 'Reserve committed · cancel')
      : `${t('Engager ma réserve', 'Commit my reserve')} · ${gain()}`;
  };
  // Gives lines such as "Ana · Blockade +30%". It runs over votes, so a member who committed his
  // reserve without voting is not listed.
  const cast = ({ id: who, choice }: CityOrders['votes'][number]) =>
    `${playerName(phone, who)} · ${moveName(choice)}${camp.boost.includes(who) ? ` ${gain()}` : ''}`;
  // Null means that no vote counts yet; testing for a falsy value would show move 0 as automatic.
  const choice = camp.vote === null ? t('Automatique', 'Automatic') : moveName(camp.vote);
  return `
    <div class="vr-three cw-votes">${[0, 1, 2].map(vote).join('')}</div>
    ${control(phone, 'cwReserve', reserve(), {
      id: `${id}/${round}/${boosted ? 0 : 1}`,
      look: boosted || camp.spent ? 'vr-wide' : 'vr-go vr-wide',
      disabled: camp.spent,
    })}
    ${tiny(
      t(
        'Une fois par bataille, augmente la force de tes formations pour cette phase.',
        'Once per battle, boost your formations for this phase.',
      ),
    )}
    ${row(t('Choix provisoire de ton camp', 'Current team choice'), `<b>${choice}</b>`)}
    ${camp.votes.length ? tiny(camp.votes.map(cast).join(' / ')) : ''}
  `;
}

export function tactics(phone: Phone, war: CityWarRow, camp: CityOrders | undefined): string {
  const { turns, end, power = 0, guard = 0 } = war;
  // Once the last phase is resolved there are as many results as phases, so the heading is held on
  // the last: with three phases, min(3, 2) gives 2.
  const round = Math.min(turns.length, TURNS - 1);
  // The meter takes the share of the phase still to run: 1 when beginTurn sets the end one TURN
  // ahead, 0 at the end. In the text below, "more than" is meant strictly, as resolveTurn leaves
  // the city to the defense when the attack has exactly CONTROL points.
  return panel(`
    ${row(`<h2>${turnName(round)}</h2>`, `<b class="vr-gold">${until(phone, end)}</b>`)}
    <div class="time">${meter((end - phone.v.time) / TURN)}</div>
    ${camp?.joined ? votes(phone, war, camp) : ''}
    ${tally(turns)}
    ${row(t('Force initiale · attaque / défense', 'Base power · attack / defense'), `<b>${n(power)} / ${n(guard)}</b>`)}
    ${table(turns)}
    ${tiny(
      t(
        `Un bon contre ajoute ${COUNTER_GAIN} %. Chaque commandant engagé vote une fois. À égalité, le premier engagé parmi les choix à égalité tranche. Sans vote, la manœuvre est tirée au sort. Les ordres adverses restent cachés jusqu’à la résolution.`,
        `A good counter adds ${COUNTER_GAIN}%. Each committed commander has one vote. Ties go to the earliest committed voter among the tied moves. Without votes the move is random. Enemy orders stay hidden until resolution.`,
      ),
    )}
    ${tiny(
      t(
        `Chaque phase partage ${POINTS} points selon la force des camps. Il faut dépasser ${CONTROL} points sur ${POINTS * TURNS} pour prendre la ville.`,
        `Each phase splits ${POINTS} points in proportion to power. Capture the city by scoring more than ${CONTROL} out of ${POINTS * TURNS}.`,
      ),
    )}
  `);
}

/** Sends nothing but what the running phase takes. */
export function vote(phone: Phone, key: string): void {
  // The key is the one votes builds, id/round/move. The round travels with the order, so it names
  // the phase the button was drawn for.
  const [id = '', round, choice] = key.split('/');
  phone.send({ type: 'cityTactic', id, round: Number(round), choice: Number(choice) });
}

export function reserve(phone: Phone, key: string): void {
  // The last part is the wanted state, not a toggle: 1 commits and anything else cancels, so
  // sending the same key twice asks for the same thing.
  const [id = '', round, enabled] = key.split('/');
  phone.send({ type: 'cityReserve', id, round: Number(round), enabled: enabled === '1' });
}
