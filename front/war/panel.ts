/** The weekly war between two worlds: who leads, what is to be done today, and the story. */
import { DAY } from '../../shared/milliseconds.ts';
import { spelled } from '../../shared/typography.ts';
import { esc, grouped, longDate, meter, weekdayAndTime } from '../kit/markup.ts';
import { attributes, box, fold, type Inside, item, link, list, note, section, text } from '../kit/pieces.ts';
import { stage } from '../outbreak/names.ts';
import { mine, RELIEF_PAY } from '../outbreak/rules.ts';
import type { Outbreak, StateSnapshot, WarAction, WarDraw, WarState, WarWorld } from '../snapshot.ts';
import { banner, faceOf, percent } from './banner.ts';
import { quest } from './week-quests.ts';
import { battlefield, firstOrder, planning, remark, vgIcon } from './rounds.ts';
import {
  actionIcon,
  bandName,
  DAYS,
  ENLISTED,
  EXPECTED,
  HOSTS,
  MERIT,
  MOST_POWER,
  ROUND_HOURS,
  ROUNDS,
  SATURDAY,
  SCORE,
  servesElsewhere,
  SPOILS,
  SUNDAY,
  TECHNOLOGY,
} from './tables.ts';
import { recap } from './impact.ts';

/** Choices that a whole world makes; without these words they look like tasks of which one could do both. */
const VOTES = {
  story: 'La suite de l’histoire · une voix par commandant jusqu’à jeudi, la majorité décide.',
  legacy: 'L’héritage de la saison · une voix par commandant, la majorité décide.',
};
/**
 * Also the number of bars drawn for the day, and the figure from which the remaining offers are
 * subtracted to know what is done.
 */
const DAILY_JOBS = 3;

// Operations ----------------------------------------------------------------------------------------------------------

/** What the server offers goes back as it came, in data attributes. */
function action({ action: name, label, data }: WarAction): string {
  // A field such as kind becomes data-kind, so the button carries the whole offer and nothing has
  // to be looked up when it is pressed.
  const fields = Object.fromEntries(Object.entries(data).map(([field, value]) => [`data-${field}`, value]));
  const inside = `${vgIcon(actionIcon(data))}<span>${esc(label)}</span>`;
  // Repairing is the one offer drawn as the main action of the page. The others stay plain,
  // because on other days the map, an order or the battle form takes that place.
  const look = data.kind === 'repair' ? 'go next' : 'btn next';
  return `<button type="button" class="${look}"${attributes({ 'data-action': name, ...fields })}>${inside}</button>`;
}

/**
 * Without actions this is an empty string, not an empty box. Callers rely on it: one puts a
 * closing sentence in its place, another drops the heading above it.
 */
const rows = (actions: WarAction[]): string => (actions.length ? box('vg-actions', ...actions.map(action)) : '');

/** The thirteen sites at a glance. */
function spread({ sites }: Outbreak): string {
  const cells = sites.map(({ id, exact }) => {
    // An id counts along rows of 25, and the picture shows a window of that grid whose corner is
    // row 7, column 10. Id 187 is row 7, column 12, and so lands at row 0, column 2.
    const place = `--row:${Math.floor(id / 25) - 7};--col:${(id % 25) - 10}`;
    return `<i class="b${stage(exact)}" style="${place}"></i>`;
  });
  return `<div class="spread" aria-hidden="true">${cells.join('')}</div>`;
}

function outbreakNote({ day, outbreak }: WarState): string {
  // The caller has already checked that there is an outbreak; called without one, this line would
  // throw.
  const { target, choice } = outbreak!;
  if (day === SUNDAY) {
    if (!choice) return 'Aucune priorité de secours cette semaine.';
    // Two priorities are told apart here: the mine pays the relief in gold, and whatever else was
    // chosen pays the same number in merit.
    return `Réparer rapporte aussi ${choice === mine ? `${RELIEF_PAY} or grâce au convoi minier.` : `${RELIEF_PAY} mérite grâce au refuge.`}`;
  }
  const vote = day === 3 ? ` Vote sur la carte avant d’épuiser tes ${spelled(DAILY_JOBS)} opérations.` : '';
  return `Ici, chaque opération aide automatiquement le foyer le plus touché (actuellement le ${esc(target)}). Sur la carte, combine deux métiers avec un autre commandant pour renforcer le confinement.${vote}`;
}

/**
 * Nothing counts the finished jobs; they are what is missing from the offers. Two event offers
 * left mean 3 - 2 = 1 done. No offers at all read as three done, even if none were due, which is
 * why the progress bars are held back from Saturday on and for those who serve elsewhere.
 */
const jobsDone = ({ actions }: WarState): number =>
  DAILY_JOBS - actions.filter(({ data }) => data.kind === 'event').length;

/** The board is what to do next until the day's jobs are done; on Friday the first order for Saturday comes before it. */
const leads = (w: WarState): boolean => w.day < SATURDAY && jobsDone(w) < DAILY_JOBS && !firstOrder(w);

function fronts(w: WarState): string {
  if (!w.outbreak) return '';
  const words = '<span>Foyers · prévoir la propagation et intervenir</span>';
  // The board gives up the main look once the day's jobs are done or a Friday round still wants an
  // order, so that two main actions do not compete.
  const board = link('map', leads(w) ? 'go next' : 'btn next', words, { 'data-open-fronts': true });
  return box('vg-fronts', spread(w.outbreak), board) + note(outbreakNote(w));
}

function progress(w: WarState): string {
  if (w.day >= SATURDAY || w.elsewhere) return '';
  const done = jobsDone(w);
  // The bars fill from the left: with one job done, the first is on and two stay empty. They are
  // hidden from screen readers, as the figure above says the same.
  const bars = Array.from({ length: DAILY_JOBS }, (_, i) => `<i${i < done ? ' class="on"' : ''}></i>`);
  return box(
    'vg-ops',
    box('row', '<b class="grow">Opérations du jour</b>', `<b>${done} / ${DAILY_JOBS}</b>`),
    `<div class="three" aria-hidden="true">${bars.join('')}</div>`,
  );
}

function boss(w: WarState): string {
  const { boss: foe, actions } = w;
  if (!foe) return '';
  // After a first operation the fight is on offer, until the player has had today's.
  const over = foe.hits >= foe.target || (jobsDone(w) > 0 && !actions.some(({ data }) => data.kind === 'boss'));
  // Name and hits stay on the page when the fight is over for today or the foe is beaten; what
  // goes is the hint about the first operation.
  return box(
    'vg-foe',
    vgIcon('boss'),
    `<b>${esc(foe.name)} · ${grouped(foe.hits)} / ${grouped(foe.target)}</b>`,
    meter(foe.hits, foe.target, 'vg-track'),
    !over && '<small>Termine la première opération pour intervenir une fois par jour avant samedi.</small>',
  );
}

function containment(w: WarState): string {
  // Serves Monday to Friday and Sunday, as Saturday has the battlefield instead. On Sunday the
  // first entry of the history gives the words, and with an empty history the line is blank.
  const guidance =
    w.day === SUNDAY
      ? (w.history[0]?.summary ?? '')
      : 'Contiens l’infection. Le monde qui obtient le meilleur score de confinement envahit son rival samedi.';
  // The votes are left out because the chapter shows them under their own words. If they stayed
  // in, they would appear twice, and an open vote would keep the sentence about finished
  // operations from showing.
  const own = w.actions.filter(({ data }) => !Object.hasOwn(VOTES, data.kind));
  return [
    text('vg-word', esc(guidance)),
    w.day < SATURDAY ? note(`Le samedi du jeu commence le ${weekdayAndTime(w.start + (SATURDAY - 1) * DAY)}.`) : '',
    fronts(w),
    progress(w),
    boss(w),
    rows(own) ||
      text('ok', w.elsewhere ? esc(servesElsewhere(w.elsewhere)) : 'Opérations terminées pour cette période.'),
  ].join('');
}

/** A fold of the war's panels. */
const sheet = (key: string, title: string, ...inside: Inside[]): string =>
  fold(key, `<span>${title}</span>`, 'vg-plan', ...inside);

function lastWar({ lastWeek }: WarState): string {
  if (!lastWeek) return '';
  const { start, season, week, summary, gold } = lastWeek;
  // The week's start is part of the key, so the fold of one past war is not taken for that of the
  // next.
  return sheet(
    `previous-${start}`,
    `Guerre précédente · saison ${esc(season)}, semaine ${esc(week)}`,
    text('', esc(summary)),
    text('', `<b>Ta récompense de clôture · ${grouped(gold)} or</b>`),
    recap(lastWeek),
  );
}

function loot({ global, team, personal }: NonNullable<WarState['loot']>): string {
  // The source names are fixed words of this module and the sums are formatted numbers, so the
  // markup can go into the remark as it is.
  const from = (source: string, gold: number): string => `<span>${source} <b>${grouped(gold)}</b></span>`;
  const sources = [from('Monde', global), from('alliance', team), from('contribution', personal)];
  return remark('chest', 'Dernière récompense en or', sources.join(' · '));
}

function operationsTitle({ day, window }: WarState): string {
  // Rounds are counted from 0 in the state and from 1 on the page: window 0 is titled round 1.
  if (day === SATURDAY) return `Manche ${esc(window + 1)} / ${ROUNDS}`;
  return day === SUNDAY ? 'Bilan de guerre' : 'Confinement';
}

/**
 * Title and side text go in as markup, so callers must escape whatever comes from the state before
 * they pass it.
 */
const heading = (key: string, title: string, beside: string): string =>
  `<header>${vgIcon(key)}<h2>${title}</h2><span>${beside}</span></header>`;

function operations(w: WarState): string {
  // Saturday swaps the icon and the first block of the body. All that follows is asked for on any
  // day, and the parts that have nothing to say give back an empty string or a false value.
  const isBattle = w.day === SATURDAY;
  const pay = `<span>Par mission ou engagement <b>+${grouped(w.gold)} or</b> et <b>+${MERIT} mérite</b></span>`;
  return section(
    'vg-panel',
    heading(isBattle ? 'army' : 'survey', operationsTitle(w), DAYS[w.day - 1]!),
    box(
      'vg-body',
      isBattle ? battlefield(w) : containment(w),
      w.technology && remark('tech', esc(w.technology), `Confinement +${TECHNOLOGY} % cette saison`),
      text('vg-pay', vgIcon('gift'), pay),
      recap(w),
      lastWar(w),
      planning(w),
      note(`Prochaine période le ${longDate(w.nextAt)} (heure du jeu).`),
      w.loot && loot(w.loot),
      rules(w),
    ),
  );
}

// Rules and draw ------------------------------------------------------------------------------------------------------

const account = (w: WarWorld): string =>
  text(
    '',
    `<b>${esc(w.name)}</b> · ${grouped(w.score)} / 100 en confinement · ${grouped(w.battle)} pts de guerre<br>`,
    `Infection moyenne ${percent(w.average)} · ${bandName(w.infection)}<br>`,
    `Objectif collectif ${percent(w.completion)} · Effectif de référence ${grouped(w.base)}`,
  );

function drawResult({ seed, tied, selected, proof }: WarDraw, { start, self, enemy }: WarState): string {
  // Until the seed is known there is nothing to compute, and the published fingerprint beside this
  // text stands alone.
  if (!seed) return text('', 'Graine révélée samedi.');
  // The smaller number must come first, or the members of the two worlds would build different
  // texts and get different hashes. The comparison is numeric because the default sort compares as
  // text and would put 10 before 9.
  const [low, high] = [self.id, enemy.id].sort((a, b) => a - b);
  // The code line is the exact text to hash: seed, start, smaller and larger number, joined by
  // slashes. For worlds 10 and 0 it ends in /0/10. The result is shown even if no tie made it
  // necessary, and the title says which of the two it was.
  return [
    text('', `${tied ? 'Tirage décisif' : 'Tirage non utilisé'} · monde ${esc(selected)}`),
    text(
      '',
      'Vérifie l’empreinte de la graine, puis calcule le SHA-256 du texte suivant (UTF-8). Une dernière valeur hexadécimale paire désigne le plus petit numéro, impaire le plus grand. L’écho porte le numéro 0.',
    ),
    `<code>${esc([seed, start, low, high].join('/'))}</code>`,
    text('', `Résultat · <code>${esc(proof)}</code>`),
  ].join('');
}

/**
 * The fingerprint is shown before and after the seed is out, so that a player can hash the seed
 * and compare it with what was published first.
 */
const proofOf = (w: WarState): string =>
  fold(
    `draw-${w.start}`,
    'Vérifier le tirage',
    'vg-proof',
    text('', `Empreinte SHA-256 publiée à l’ouverture · <code>${esc(w.draw.commitment)}</code>`),
    drawResult(w.draw, w),
  );

const LEGACY_TIES =
  'Cette semaine conserve les anciennes règles. Le dernier départage favorise le plus petit numéro de monde et une égalité samedi favorise la défense.';
const TIES =
  'En égalité parfaite vendredi, un tirage tranche. Une égalité samedi revient au vainqueur du confinement. Sans détachement engagé de part et d’autre, personne ne gagne.';
/**
 * Built once when the module loads, from the figures in the tables, so a changed weight or target
 * shows up in the words too. The same goes for the two texts below that quote pay and round
 * length.
 */
const CONTAINMENT = `Du lundi au vendredi, la maîtrise moyenne vaut ${SCORE.average} % du score, la maîtrise finale ${SCORE.final} % et les opérations ${SCORE.operations} %. La cible est de ${EXPECTED} opérations par membre de référence. Départage par infection finale puis progression collective.`;
const BATTLE = `Le samedi, chaque manche dure ${spelled(ROUND_HOURS)} heures. Choisis un objectif par manche. Ta puissance vaut la racine carrée de la puissance engagée, arrondie au supérieur et plafonnée à ${spelled(MOST_POWER)}. Le monde qui mobilise la plus grande puissance par membre de référence gagne les points. Une égalité rapporte zéro. Seules les manches closes comptent au score.`;
const MEMBERS = `Qui arrive avant vendredi et mène ${spelled(ENLISTED)} opérations du lundi au vendredi compte dans l’effectif de référence : tous les autres réunis ajoutent samedi au plus un point de puissance par manche pour ${spelled(HOSTS)} membres.`;
const PAY = `Les unités reviennent en fin de manche. Le dimanche, chaque participant reçoit ${SPOILS.all} or, plus 1 par contribution, ${SPOILS.victory} pour la victoire et ${SPOILS.together} si deux alliés ont participé.`;

/**
 * Weeks under the old rules get their own words on ties and no draw to verify, because their last
 * tie goes by world number and not by a seed.
 */
const rules = (w: WarState): string =>
  sheet(
    'war-rules',
    'Scores et règles de la guerre',
    account(w.self),
    account(w.enemy),
    text('', MEMBERS),
    text('', CONTAINMENT),
    text('', w.draw.legacy ? LEGACY_TIES : TIES),
    !w.draw.legacy && proofOf(w),
    text('', BATTLE),
    text('', PAY),
  );

// Chapter and records -------------------------------------------------------------------------------------------------

/** One picture a week of the season, two in a row of the sheet. */
function chronicle({ week, title, chapter: name }: WarState): string {
  // The sheet has two columns and three rows, and a percentage position puts them at 0 and 100
  // across and at 0, 50 and 100 down. Week 4 is cell 3, so 100% and 50%; week 6 is cell 5, so 100%
  // and 100%. A seventh week would point below the sheet.
  const cell = week - 1;
  const place = `background-position:${(cell % 2) * 100}% ${Math.floor(cell / 2) * 50}%`;
  const picture = `<div class="vg-chronicle" aria-hidden="true" style="${place}"></div>`;
  return `<figure class="vg-scene">${picture}<figcaption>${esc(title)}<b>${esc(name)}</b></figcaption></figure>`;
}

const chapter = (w: WarState, objective: NonNullable<StateSnapshot['world']>['chapter'] | undefined): string =>
  section(
    'vg-panel',
    heading('book', `Chapitre ${esc(w.week)}`, w.replay ? 'Reprise de campagne' : `Saison ${esc(w.season)}`),
    chronicle(w),
    box(
      'vg-body',
      quest(objective),
      box(
        'vg-page',
        w.previous && sheet(`legacy-${w.season}`, 'Héritage de la saison précédente', text('', esc(w.previous))),
        text('', esc(w.story)),
        ...w.journal.map((line) => text('', esc(line))),
        text('', `<b>${esc(w.status)}</b>`),
      ),
      ...Object.entries(VOTES).map(([kind, about]) => {
        // The key of VOTES is the kind of the offer, so a new sort of vote needs an entry there.
        // Without it, the offers would turn up among the day's operations.
        const choices = rows(w.actions.filter(({ data }) => data.kind === kind));
        return choices && note(about) + choices;
      }),
    ),
  );

/**
 * Season and week together make the key, as week numbers come back in each season. A week without
 * a hero says that nobody took part.
 */
const legend = ({ season, week, hero, summary }: WarState['history'][number]): string =>
  fold(
    `war-${season}-${week}`,
    `<span>Saison ${esc(season)} · Semaine ${esc(week)} · ${esc(hero || 'Aucun participant')}</span>`,
    '',
    text('', esc(summary)),
  );

function records({ leaders, history, relics }: WarState): string {
  const ranked = leaders.map(({ name, n }) => item('', `<span>${esc(name)}</span>`, `<b>${grouped(n)}</b>`));
  const kept = relics.map(({ season, name }) => item('', `S${esc(season)} · ${esc(name)}`));
  // One key names both the icon and the fold, so it has to exist in the icon table.
  const record = (key: string, title: string, ...inside: Inside[]): string =>
    fold(`war-${key}`, `${vgIcon(key)}<span>${title}</span>`, 'card', ...inside);
  // The ranking and the past weeks explain themselves when they are empty; the relics are left out
  // altogether until there is one.
  return section(
    'vg-records',
    record(
      'trophy',
      'Contributions de saison',
      ranked.length ? `<ol class="vg-lines">${ranked.join('')}</ol>` : text('', 'Aucune opération enregistrée.'),
    ),
    record(
      'merit',
      'Panthéon des légendes',
      ...(history.length ? history.map(legend) : [text('', 'La première cérémonie aura lieu dimanche.')]),
    ),
    kept.length > 0 && record('relic', 'Reliques permanentes', list('vg-lines', kept)),
  );
}

export function render({ war, world }: Pick<StateSnapshot, 'war' | 'world'>): string {
  // The page can be drawn only with a war in the snapshot, and the caller has to see to that. The
  // world may be missing: the chapter then gets no objective.
  const w = war!;
  return box(
    `fit vg ${faceOf(w)}`,
    banner(w),
    box('pad vg-two', operations(w), chapter(w, world?.chapter), records(w)),
  );
}
