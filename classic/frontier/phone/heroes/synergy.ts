/*
 * Puts the bonuses of a list of heroes into words, and the general rules behind them. `synergy`
 * takes its figures from `formationEffects` and `teaching` from the percentage tables, so the
 * texts follow any change of those numbers. Neither keeps state or reads the phone.
 */
import { BONDS, BRANCHES } from '../../ground/vocabulary.ts';
import { BRANCH_PERCENT, formationEffects, PLACE_PERCENT } from '../../numbers/armies.ts';
import { tiny } from '../kit/markup.ts';
import { label, t } from '../kit/text.ts';

/** The rules behind the bonuses. */
export function teaching(): string {
  const { guard, assault, scout } = PLACE_PERCENT;
  // The table is indexed by the number of matching heroes, so entries 0 and 1 are skipped.
  const [, , two, three, four, five] = BRANCH_PERCENT;
  return tiny(
    t(
      `Place les Gardes devant pour +${guard} % de protection chacun. En soutien, chaque héros Assaut ajoute ${assault} % de puissance et chaque héros Exploration ajoute ${scout} % de collecte. Réunis 2, 3, 4 ou 5 héros de la même branche pour un bonus supplémentaire de ${two}, ${three}, ${four} ou ${five} %.`,
      `Place Guards up front for +${guard}% protection each. In support, each Assault hero adds ${assault}% power and each Exploration hero adds ${scout}% gathering. Match 2, 3, 4 or 5 heroes in a branch for an extra ${two}, ${three}, ${four} or ${five}%.`,
    ),
  );
}

/** The bonuses of a list of heroes; with the rules behind them when `teach` is set. */
export function synergy(heroes: string[], teach = false): string {
  const effects = formationEffects(heroes);
  const power = t('puissance', 'power');
  const bonus = (title: string, percent: number, effect: string) =>
    `<span>${title} · <b>+${percent} %</b> ${effect}</span>`;
  const lines = [
    ...effects.bonds.map(({ index, percent }) => bonus(label(BONDS[index]), percent, power)),
    ...effects.branches.map(({ branch, percent }) =>
      bonus(label(BRANCHES[branch]), percent, t(BRANCHES[branch].effectFr, BRANCHES[branch].effectEn)),
    ),
  ];
  // Placement bonuses of zero are dropped and the rest share one line: 0 in front, 10 in attack
  // and 5 in gathering give "+10 % power · +5 % gathering".
  const places = [
    [effects.front, t('protection', 'protection')],
    [effects.attack, power],
    [effects.gather, t('collecte', 'gathering')],
  ].filter(([percent]) => percent);
  if (places.length) {
    const text = places.map(([percent, effect]) => `+${percent} % ${effect}`).join(' · ');
    lines.push(`<small>${t('Placement', 'Position')} · ${text}</small>`);
  }
  // Without any bonus the wrapper is left out, but the rules still appear when asked for, so an
  // empty squad shows how to earn some.
  return (lines.length ? `<span class="he-synergy">${lines.join('')}</span>` : '') + (teach ? teaching() : '');
}
