/** What phases, moves and sides of a city offensive are called, and the table of its battle. */
import { sideOf } from '../../ground/sides.ts';
import { alliance, until } from '../../phone/kit/board.ts';
import { meter, row, tiny } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { esc, n, t } from '../../phone/kit/text.ts';
import type { CityResult, CityTurn, Phase } from './rules.ts';
import type { CityWarRow } from './view.ts';

/**
 * The order matches the parameters of `t`, so a pair can be spread straight into the call.
 */
type Texts = readonly [fr: string, en: string];

const PHASES: Record<Phase, Texts> = {
  forming: ['Mobilisation', 'Muster'],
  march: ['Approche', 'Approach'],
  fight: ['Bataille', 'Battle'],
};
/**
 * The position is the move's number in battle. By the counter rule (x + 2) mod 3, Breakthrough
 * beats Flank, Blockade beats Breakthrough and Flank beats Blockade; reordering would mislabel
 * votes and reports.
 */
const MOVES: readonly Texts[] = [
  ['Percée', 'Breakthrough'],
  ['Barrage', 'Blockade'],
  ['Débordement', 'Flank'],
];
/**
 * One name for each of the three battle phases, in the order they are fought.
 */
const TURNS: readonly Texts[] = [
  ['Les portes', 'Gates'],
  ['Les remparts', 'Walls'],
  ['La place centrale', 'Central square'],
];
const RESULTS: Record<CityResult['result'], Texts> = {
  attack: ['Ville conquise', 'City captured'],
  defense: ['Défense victorieuse', 'Defense held'],
  cut: ['Route coupée', 'Road cut'],
  short: ['Forces insuffisantes', 'Not enough formations'],
};

/**
 * The number must be an index of the table. Anything else yields undefined, and spreading that
 * throws.
 */
export const moveName = (move: number): string => t(...MOVES[move]!);
export const turnName = (turn: number): string => t(...TURNS[turn]!);
export const resultName = ({ result }: Pick<CityResult, 'result'>): string => t(...RESULTS[result]);
export const phaseName = ({ phase }: CityWarRow): string => t(...PHASES[phase]);
export const phaseLine = (phone: Phone, war: CityWarRow): string => `${phaseName(war)} · ${until(phone, war.end)}`;

const garrison = (): string => t('Garnison locale', 'Local garrison');

/** A side that fights now. */
export const sideName = (phone: Phone, id: string): string =>
  esc(alliance(phone, id)?.name ?? phone.v.players.find((who) => sideOf(who) === id)?.name) || garrison();

/** Both sides of a past offensive. */
export const foes = ({ attack, defense }: Pick<CityResult, 'attack' | 'defense'>): string =>
  `${esc(attack) || garrison()} / ${esc(defense) || garrison()}`;

// The battle's points.

/** How the points of the battle are split so far. */
export function tally(turns: readonly CityTurn[]): string {
  // Sums first and rounds down once. Two turns of 50.6 give 101 here, while their own rows show 50
  // each.
  const attack = Math.floor(turns.reduce((sum, { influence }) => sum + influence, 0));
  // Each turn splits 100 points, so the defense gets whatever the attack did not take.
  const all = 100 * turns.length;
  return `
    ${row(t('Contrôle · attaque / défense', 'Control · attack / defense'), `<b>${attack} / ${all - attack}</b>`)}
    <div class="cw-control">${meter(all ? attack / all : 0.5)}</div>
  `;
}

function turn({ a, d, attackPower, defensePower, influence, attackBoost, defenseBoost }: CityTurn, i: number): string {
  // The fraction goes to the defense: an influence of 61.7 reads 61 / 39.
  const won = Math.floor(influence);
  const reserves = `${t('Réserves', 'Reserves')} · ${attackBoost} / ${defenseBoost}`;
  return `<div class="cw-round">
    ${row(`<b>${turnName(i)}</b>`, `<b>${won} / ${100 - won}</b>`)}
    ${tiny(`${moveName(a)} ${n(attackPower)} · ${moveName(d)} ${n(defensePower)}`)}
    ${attackBoost || defenseBoost ? tiny(reserves) : ''}
  </div>`;
}

/**
 * `map` passes the index as the second argument, which names the phase, so turns must stay in
 * battle order.
 */
export const table = (turns: readonly CityTurn[]): string => turns.map(turn).join('');
