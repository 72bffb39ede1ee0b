/** Reports of past sieges: who fought, why it ended as it did, step by step. */
import './panel.css';
import { cells } from '../../frame/tables.ts';
import { dateTime, esc, grouped, picture, scene } from '../../kit/markup.ts';
import type { SiegeSide, SiegeUnit, StateSnapshot, WorldBattleReport } from '../../snapshot.ts';
import { orders } from '../../ground/siege-orders.ts';
import { REST_MINUTES } from '../../ground/tarrowen.ts';
import { PERFECT } from '../games/tables.ts';
import { garrison, initial, resultOf } from './rules.ts';
import { CAST, EACH_FORT, GAINS, GROUND, REPORTS, skills, WALLS } from './tables.ts';

/** How a report's film stands: its position in rounds, 0 to 3. */
export interface ReportFilm {
  time: number;
  speed: 1 | 2 | 4;
  playing: boolean;
}

/** The listed reports by the key of their film, and the films that somebody has opened. */
export const reports = new Map<string, { report: WorldBattleReport; player: number }>();
/**
 * Uses the same keys as `reports`. Entries outlive a redraw of the page; `battles` drops only
 * those whose report has left the list.
 */
export const memory = new Map<string, ReportFilm>();

export const ROUNDS = 3;
/**
 * `battles` files a report under this key and `board` writes the same key into `data-film-id`. A
 * change to its shape must stay in this one place, or the markup no longer leads to the entry.
 */
const filmKey = (player: number, { id, at }: WorldBattleReport): string => `${player}-${id}-${at}`;
const sum = (numbers: number[]): number => numbers.reduce((total, n) => total + n, 0);
/**
 * French keeps the singular for 0 and 1, so the ending starts at 2.
 */
const plural = (n: number): string => (n > 1 ? 's' : '');
/**
 * An id that the table does not hold gives an empty name instead of an error.
 */
export const orderName = (id: string): string => orders.find((order) => order.id === id)?.name ?? '';
/**
 * Missing rounds, or a number other than three, make this false. `board` reads `rounds[0]` without
 * a check, so this test has to come before it.
 */
const modern = ({ rounds }: Partial<WorldBattleReport>): boolean => rounds?.length === ROUNDS;

/** "Rex · Égide +3": the hero who used a power, and what it brought. */
export function skillLine(
  heroes: SiegeSide['heroes'],
  skill: NonNullable<SiegeUnit['skill']>,
  credited = true,
): string {
  // `slot` is a place in the whole formation, so `heroes` must be the detachment's full list in
  // its recorded order. A missing hero leaves the line empty.
  const hero = heroes[skill.slot];
  if (!hero) return '';
  // The own-property check keeps a skill called `constructor`, say, from finding something
  // inherited. An unknown skill shows the hero without a power's name.
  const name = Object.hasOwn(skills, hero.skill) ? skills[hero.skill]!.name : '';
  return `${esc(hero.name)} · ${name}${credited ? ` +${grouped(skill.points)}` : ''}`;
}

/** The participants of a side as a column of the film shows them: at the start, or in a round. */
export function roster(
  rows: (SiegeSide | SiegeUnit)[],
  player: number,
  round: number,
  credited: boolean,
  teams: SiegeSide[],
): string {
  if (!rows.length) return '<p class="muted">Aucune garnison</p>';
  return rows
    .map((row, j) => {
      // Rows and teams are paired by position alone: row 1 takes the heroes of team 1. Both lists
      // must keep the same order, and a row without a team simply shows no heroes.
      const heroes = teams[j]?.heroes ?? [];
      const self = row.player === player;
      let more = '';
      // Round 0 is the start, where the rows list their heroes. From round 1 on the rows are
      // units, and the `order` test also tells the compiler so.
      if (round && 'order' in row) {
        more = `<b class="order">${orderName(row.order)}${credited ? ` · +${grouped(row.bonus)}` : ''}</b>`;
        // The unit's bonus already holds the points of its power, hence "inclus": a bonus of 12
        // with a power of 5 means 12 in all, not 17.
        if (row.skill) more += `<small>${skillLine(heroes, row.skill, credited)}${credited ? ' inclus' : ''}</small>`;
      } else if (!round && heroes.length) more = `<small>${heroes.map(({ name }) => esc(name)).join(' · ')}</small>`;
      return `<div class="unit"><b>${esc(row.name)}</b>${self ? ' · toi' : ''}<small>${grouped(row.count)} soldats · ${grouped(row.power)} pts</small>${more}</div>`;
    })
    .join('');
}

/** The film's stage and controls; what changes while it plays is written by its binding. */
export function board(report: WorldBattleReport, player: number): string {
  const { endurance, rounds } = report;
  // The bar has a maximum but no value yet, which a browser shows as indeterminate until a value
  // is set.
  const gauge = (side: 'attack' | 'defense', name: string): string =>
    `<div class="gauge ${side}"><span></span><progress max="${endurance}" aria-label="Endurance · ${name}"></progress></div>`;
  // Without a recorded endurance the gauges would have no scale, so a plain balance takes their
  // place.
  const balance = endurance
    ? `<div class="gauges">${gauge('attack', 'Attaque')}${gauge('defense', 'Défense')}</div>`
    : '<div class="balance" aria-hidden="true"><i></i></div>';
  // Steps carry the numbers 0 to 3 in the same attribute that holds `play`, `restart` and `speed`
  // on the controls, so a reader of `data-film` must tell numbers from words.
  const step = (n: number, text: string, name: string): string =>
    `<button type="button" data-film="${n}" aria-label="${name}">${text}</button>`;
  return `<section class="film" aria-label="Relecture du siège" data-film-id="${esc(filmKey(player, report))}">
    <div class="scores"><div class="attack"><span>Attaque</span><b></b></div><div class="defense"><span>Défense</span><b></b></div></div>
    ${balance}
    <canvas width="960" height="528" role="img" aria-label="Illustration des détachements sur le terrain"></canvas>
    <p class="film-phase" role="status"></p>
    <div class="steps">${step(0, 'Départ', 'Départ')}${['I', 'II', 'III'].map((n, i) => step(i + 1, n, `Manche ${i + 1}`)).join('')}</div>
    <div class="controls"><button type="button" data-film="play" aria-label="Lire">Lire</button><button type="button" data-film="restart" aria-label="Rejouer depuis le début">↻ Rejouer</button><button type="button" data-film="speed" aria-label="Vitesse">×1</button></div>
    <p class="favoured">Terrain favorable à l’ordre <b>${orderName(rounds[0]!.terrain)}</b></p>
    <div class="film-roster"></div>
    ${endurance ? '<p class="muted">Les barres mesurent l’endurance du front. Les dégâts du siège ne retirent aucun soldat.</p>' : ''}
  </section>`;
}

/** An old report without rounds. */
function duel({ atk, def, attack, guards }: WorldBattleReport, player: number): string {
  // Joining no participants gives an empty string, and that is what brings up the note about the
  // missing garrison.
  const column = (title: string, image: string, score: number, sides: SiegeSide[]): string =>
    `<div><img src="/city/${image}.png" alt=""><h3>${title}</h3><b class="score">${grouped(score)}</b>${
      sides
        .map(
          ({ player: id, name, count, power }) =>
            `<p><b>${esc(name)}</b>${id === player ? ' · toi' : ''}<small>${grouped(count)} soldats · ${grouped(power)} pts</small></p>`,
        )
        .join('') || '<p class="muted">Aucune garnison</p>'
    }</div>`;
  return `<div class="duel">${column('Attaque', 'barracks', atk, attack)}<strong>VS</strong>${column('Défense', 'hq', def, guards)}</div>`;
}

/**
 * `result` comes from the caller, so the last step of the calculation and the headline of the
 * report use the same words. The items go into the list as markup, unescaped; they hold only
 * numbers and fixed text.
 */
export function calculation(report: WorldBattleReport, result: string): string {
  const { guards, fort, atk, def, rounds } = report;
  const start = initial(report);
  // These points are already within `start.defense`, and the sentence below merely names them as a
  // part of it. Guards without a rampart count 0.
  const ramparts = sum(guards.map(({ rampart }) => rampart?.points ?? 0));
  // The garrison's figure in the list is rounded once over the total power: with walls of 15 %,
  // two guards of 10 give 23, whereas rounding each would give 12 + 12 = 24.
  const bonus = (units: SiegeUnit[]): string => grouped(sum(units.map((unit) => unit.bonus)));
  const items = [
    `Au départ, l’attaque réunit ${grouped(start.attack)} pts.`,
    `La défense réunit ${grouped(start.defense)} pts. Le terrain vaut ${GROUND} pts, les fortifications ${EACH_FORT * fort} et la garnison ${grouped(garrison(guards))} après son bonus de ${WALLS} % et l’arrondi supérieur.${ramparts ? ` Les remparts ajoutent ${grouped(ramparts)} pts.` : ''}`,
    ...(modern(report)
      ? rounds.map(
          (round, i) =>
            `Manche ${i + 1} · ${grouped(round.atk)} contre ${grouped(round.def)}<br>Attaque +${bonus(round.attack)} · Défense +${bonus(round.defense)}`,
        )
      : []),
    `<b>${grouped(atk)} contre ${grouped(def)}</b> · ${result}.`,
  ];
  const notes = modern(report)
    ? `<p>La Percée bat le Débordement, qui bat la Garde. La Garde bat la Percée.</p>
      <p>Équilibre donne ${GAINS.steady} % de puissance. Les autres ordres donnent ${GAINS.daring} %, plus ${GAINS.favoured} % sur leur terrain et jusqu’à ${GAINS.counter} % selon la part de puissance adverse contrée. La milice suit le terrain sans gagner de bonus. Le serveur arrondit les bonus cumulés de chaque détachement.</p>
      <p>Les figurines illustrent les ordres. Les effectifs et les points proviennent du rapport enregistré.</p>`
    : '<p>Ce siège date d’avant les ordres par manche. Son résultat est conservé.</p>';
  return `<details class="replay"><summary>Revoir le calcul du siège</summary><ol>${items.map((item) => `<li>${item}</li>`).join('')}</ol><div class="muted">${notes}</div></details>`;
}

/** Where every point of damage came from. */
export function damageReport({ endurance, attack, guards, rounds }: WorldBattleReport): string {
  // Detachments without heroes have no formation to tell and are left out. The first two heroes
  // are the front, the same border that `cast` uses to decide whether a hero is well placed.
  const formation = [...attack, ...guards]
    .filter(({ heroes }) => heroes.length)
    .map(({ name, heroes }) => {
      const line = (some: typeof heroes): string => some.map((hero) => esc(hero.name)).join(', ');
      const support = heroes.length > 2 ? `<br>Soutien · ${line(heroes.slice(2))}` : '';
      return `<p><b>${esc(name)}</b> · Avant · ${line(heroes.slice(0, 2))}${support}</p>`;
    })
    .join('');
  // `units` and `sides` are paired by position, as in `roster`. `dealt` is what this side struck,
  // while `hp` is its own endurance left after the round.
  const column = (title: string, units: SiegeUnit[], sides: SiegeSide[], dealt: number, hp: number): string => {
    const lines = units.map((unit, j) => {
      const { skill } = unit;
      const power = skill
        ? `<br>${skillLine(sides[j]?.heroes ?? [], skill)} · ${skill.percent} %${skill.placed ? ' · bon rang' : ''}${skill.matched ? ' · ordre assorti' : ''}`
        : '';
      // The power's points are taken out of the bonus because they follow on their own line. A
      // bonus of 12 with a power of 5 reads +7 for the order, then +5 for the hero.
      return `<p><b>${esc(unit.name)}</b> · ${orderName(unit.order)} +${grouped(unit.bonus - (skill?.points ?? 0))}${power}</p>`;
    });
    // What remains of the damage without the bonuses is the share of the starting power: 100 dealt
    // with bonuses of 12 and 8 leaves a base of 80.
    return `<div><p><b>${title}</b> · ${grouped(dealt)} dégâts<br>Base ${grouped(dealt - sum(units.map(({ bonus }) => bonus)))}</p>${lines.join('')}<p>Endurance ${grouped(hp)}</p></div>`;
  };
  // The endurance is asserted, not checked, so call this only for a report that has one.
  return `<p>Chaque camp commence avec ${grouped(endurance!)} points d’endurance, le meilleur score final. Chaque point adverse enlève un point. La puissance de départ se répartit sur les trois manches. Les ordres et pouvoirs frappent à leur manche. À égalité, le défenseur garde la terre.</p>
    ${formation}
    <p>Le meilleur pouvoir du détachement ajoute ${CAST.always} % de puissance, plus ${CAST.placed} % pour le rang et ${CAST.matched} % pour l’ordre. Place la Garde devant avec Garde, l’Assaut en soutien avec Percée et l’Exploration en soutien avec Débordement. Les fractions se cumulent avant arrondi.</p>
    ${rounds
      .map(
        (round, i) =>
          `<h3>Manche ${i + 1}</h3><div class="two">${column('Attaque', round.attack, attack, round.dealt[0], round.hp[0])}${column('Défense', round.defense, guards, round.dealt[1], round.hp[1])}</div>`,
      )
      .join('')}`;
}

/**
 * `position` is the place in the list, and only the report at 0 starts unfolded.
 */
export function report(b: WorldBattleReport, player: number, position: number): string {
  // Whoever is not among the attackers reads the report as a defender, even without having had a
  // guard there.
  const attacking = b.attack.some((side) => side.player === player);
  // `won` speaks for the attack. A defender therefore wins when it is false: `false === false`
  // gives a victory.
  const victory = attacking === b.won;
  // A margin of 0 picks the sentence about the tie, so the plural below only meets 1 or more.
  const margin = Math.abs(b.atk - b.def);
  const result = resultOf(b, attacking);
  const reason = margin ? `Écart de ${grouped(margin)} pt${plural(margin)}` : 'À égalité, la défense tient';
  // `most` is the best possible score of the game, shown as the second half of the fraction. A
  // side that did not play it adds no paragraph.
  const run = (title: string, side: SiegeSide, game: SiegeSide['assault'], most: number): string =>
    game
      ? `<p class="run"><b>${title} ${esc(side.name)} · +${grouped(game.points)} pts au départ</b><small>${game.score}/${most} · +${game.bonus} % de sa puissance, arrondi au point.</small></p>`
      : '';
  // Sector and moment together name the report in the markup, the same pair that `rememberReplay`
  // stores.
  return `<details class="card siege" data-sector-id="${b.sector}" data-at="${b.at}"${position ? '' : ' open'}>
    <summary><span><b class="${victory ? 'gain' : 'loss'}">${victory ? 'Victoire' : 'Défaite'}</b> · Secteur ${b.sector}<small>${dateTime(b.at)} · En ${attacking ? 'attaque' : 'défense'}</small></span></summary>
    ${modern(b) ? board(b, player) : duel(b, player)}
    ${b.attack.map((side) => run('Percée de', side, side.assault, PERFECT.assault)).join('')}${b.guards.map((side) => run('Rempart de', side, side.rampart, PERFECT.rampart)).join('')}
    <div class="outcome ${victory ? 'won' : 'lost'}"><h2>${result} · ${grouped(b.atk)} à ${grouped(b.def)}</h2>
    <p>Score final · ${reason}. ${victory ? 'Tes troupes ont tenu le secteur à la fin du siège.' : `Tes troupes ont reçu un ordre de retour avec ${REST_MINUTES} min de repos supplémentaire.`}</p></div>
    ${b.endurance ? '<details class="film-detail"><summary>Dégâts, pouvoirs et formations</summary></details>' : ''}
    ${calculation(b, result)}
    <a class="link next" href="#map"><span>Retourner sur la carte</span></a>
  </details>`;
}

/**
 * Drawing the list also renews `reports` and prunes `memory`, so a call has effects beyond its
 * markup.
 */
export function battles(s: StateSnapshot): string {
  const player = s.player?.id ?? 0;
  const list = s.world?.battles ?? [];
  // The map is emptied, not replaced, so modules that import it go on seeing the current entries.
  reports.clear();
  for (const one of list) if (modern(one)) reports.set(filmKey(player, one), { report: one, player });
  // This must follow the refill: right after the clearing, every opened film would look outdated
  // and lose its position. Deleting while walking a Map's keys is allowed.
  for (const key of memory.keys()) if (!reports.has(key)) memory.delete(key);
  // The list is shown in the order it arrives in. Nothing here sorts it, so the newest must come
  // first for the text to be true and the newest to stand open.
  const body = list.length
    ? `<p class="muted">Tes ${REPORTS} derniers sièges enregistrés, du plus récent au plus ancien.</p>${list.map((one, i) => report(one, player, i)).join('')}`
    : `<section class="empty">${picture('ui-icons', 4, 4, cells.troops)}<h2>Aucun siège enregistré</h2><p>Participe à une tarrowen ou défends un secteur avec ta garnison. Le rapport apparaîtra ici après le combat.</p><a class="btn" href="#map">Ouvrir le monde</a></section>`;
  return `<div class="fit narrow battles"><section class="cover slim">${scene('journal', 4, 28)}<div class="say"><span class="kick">Saison ${esc(s.war?.season ?? 1)}</span><h1>Rapports de siège</h1></div></section><div class="pad">${body}</div></div>`;
}
