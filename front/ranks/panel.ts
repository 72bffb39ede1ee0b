/** Leaderboards, and the merit tables of this world and of all worlds. */
import { isWithin } from '../../shared/milliseconds.ts';
import { commanderOf } from '../kit/commander.ts';
import { esc, grouped, icon, picture, scene } from '../kit/markup.ts';
import { attributes, box, fold, note, options, section, text } from '../kit/pieces.ts';
import type { MeritRow, StateSnapshot } from '../snapshot.ts';
import { groups } from './tables.ts';

interface Rank {
  name: string;
  score: number;
}

/** A week of the pantheon. */
interface Chapter {
  name: string;
  week: number;
  summary: string;
  hero?: string;
}

/**
 * One shape for two kinds of answer: the leaderboards use name and score of a row, the pantheon
 * uses name, week, summary and hero.
 */
interface Reply {
  rows: (Rank & Chapter)[];
  note: string;
  /** The player's own row when it comes after all that are shown. */
  own?: Rank & { place: number };
}

/** An answer is shown again for so long, ms, whatever is polled meanwhile. */
const FRESH = 15_000;
/**
 * Must equal the key of the pantheon in `groups`, as it decides which of the two views draws the
 * answer.
 */
const ARCHIVE = 'archive';
/** Bronze, silver and gold stand in a row of the sheet, one row a group. */
const MEDALS = 3;

/**
 * Kept outside the screen, because each render builds the select anew and `bind` sets it back to
 * this.
 */
let choice = 'power';
/** Season of the pantheon. */
let page = 1;
/**
 * Holds a single answer; one for another key takes its place.
 */
let last: { key: string; data: Reply; at: number } | undefined;
/** Number of the last load; an answer to an earlier one comes too late. */
let stamp = 0;

/**
 * Leaves the results empty: `bind` fills them once the markup is in the page.
 */
export const render = (s: StateSnapshot): string =>
  box(
    'fit rank',
    s.player && pick(),
    s.player && '<div data-rank-results aria-live="polite"></div>',
    box('pad', merits('Mérite du monde', s.ranking), merits('Mérite de tous les mondes', s.globalRanking)),
  );

const pick = (): string =>
  section(
    'rk-pick',
    icon('merit'),
    '<h1>Palmarès</h1>',
    '<label><span>Classement</span><select data-rank-choice>',
    ...groups.map(({ name, kinds }) => `<optgroup label="${name}">${options(kinds, choice)}</optgroup>`),
    '</select></label>',
  );

const HEAD = '<thead><tr><th>Rang</th><th>Commandant</th><th class="number">Mérite</th></tr></thead>';

/**
 * The title also serves as the first argument of `fold`, so the two tables need different titles.
 * Without rows only the head is shown.
 */
const merits = (title: string, rows: MeritRow[] = []): string =>
  fold(title, title, 'card', `<table>${HEAD}<tbody>${rows.map(merit).join('')}</tbody></table>`);

/**
 * The rank is the position in the list, so the rows must arrive already sorted.
 */
function merit({ name, merit: sum, world }: MeritRow, i: number): string {
  const home = world ? `<br><small class="muted">${esc(world)}</small>` : '';
  return `<tr><td>${i + 1}</td><td>${esc(name)}${home}</td><td class="number">${grouped(sum)}</td></tr>`;
}

/** Called after each render of the screen. */
export function bind(root: HTMLElement, s: StateSnapshot): void {
  const select = root.querySelector<HTMLSelectElement>('[data-rank-choice]');
  const results = root.querySelector<HTMLElement>('[data-rank-results]');
  // Without a player `render` leaves out both elements, and there is nothing to load.
  if (!select || !results) return;
  const season = s.war?.season ?? 1;

  // Replacing the markup throws away the old buttons, so the handlers are set again each time.
  const show = (reply: Reply): void => {
    results.innerHTML = choice === ARCHIVE ? pantheon(reply, season) : podium(reply, ownNames(s));
    for (const button of results.querySelectorAll<HTMLButtonElement>('[data-turn]')) {
      button.onclick = () => {
        // The attribute is text; without `Number`, page 3 and step "1" would make "31".
        page += Number(button.dataset.turn);
        void load();
      };
    }
  };

  async function load(force = false): Promise<void> {
    // The commander is part of the key, so an answer loaded for one is not shown to another.
    const key = `${commanderOf(s)}/${choice}/${page}`;
    // Counted before the early return below, so showing a kept answer also makes a request still
    // under way too late.
    const number = ++stamp;
    const known = last?.key === key ? last : undefined;
    // What is a little old stays until the new answer comes, so that nothing jumps under the reader's finger.
    if (known && !force) show(known.data);
    else results!.innerHTML = remark('Chargement du classement…');
    if (known && !force && isWithin(FRESH, known.at, Date.now())) return;
    try {
      const data = await ask(choice, page);
      if (number !== stamp) return;
      // Stored before it is drawn, so the next render can show it at once without asking the
      // server.
      last = { key, data, at: Date.now() };
      show(data);
    } catch (error) {
      if (number === stamp) results!.innerHTML = remark((error as Error).message);
    }
  }

  select.value = choice;
  select.onchange = () => {
    choice = select.value;
    // The pantheon opens at the current season, not at the page that was last turned to.
    page = season;
    void load(true);
  };
  void load();
}

/**
 * Turns each failure into an error whose message `load` can show as it is. A reply with an `error`
 * fails even under a good status, and its words win over the general one.
 */
async function ask(kind: string, season: number): Promise<Reply> {
  const response = await fetch(`/api/ranks?${new URLSearchParams({ kind, season: String(season) })}`).catch(() => {
    throw new Error('Serveur inaccessible');
  });
  const reply: Reply & { error?: string } = await response.json().catch(() => ({ error: 'Serveur inaccessible' }));
  if (!response.ok || reply.error) throw new Error(reply.error ?? 'Classement indisponible');
  return reply;
}

const EMPTY = text('rk-none', 'Aucun résultat pour le moment.');
const remark = (words: string): string => text('rk-note', esc(words));

/** The player's own name, alliance and world, by group. */
const ownNames = ({ player, social, worlds }: StateSnapshot): (string | undefined)[] => [
  player?.name,
  social?.alliance?.name,
  worlds?.find(({ id }) => id === player?.world)?.name,
];

/**
 * `own` holds the player's names by group, while `beyond` is the player's row when it lies after
 * those shown.
 */
function podium({ rows, note: words, own: beyond }: Reply, own: (string | undefined)[]): string {
  if (!rows.length) return remark(words) + EMPTY;
  // The index of the group picks both the row of medals and the name to highlight.
  const group = groups.findIndex(({ kinds }) => Object.hasOwn(kinds, choice));
  const line = ({ name, score }: Rank, i: number): string => {
    // For the first group, place 1 takes cell 3 * 1 - 1 - 0 = 2 (gold) and place 3 takes cell 0
    // (bronze); the second group starts at cell 5.
    const medal = i < MEDALS ? picture('distinctions', 3, 3, MEDALS * (group + 1) - 1 - i) : '';
    const value = `<data value="${esc(score)}">${grouped(score)}</data>`;
    // The list numbers itself, so only the added row needs a value: after 50 rows, place 58 would
    // otherwise count as 51.
    const look = attributes({ class: name === own[group] && 'me', value: i >= rows.length && i + 1 });
    return `<li${look}>${medal}<span>${i + 1}</span><b>${esc(name)}</b>${value}</li>`;
  };
  // `line` expects an index from 0, hence the place less one.
  const foot = beyond ? line(beyond, beyond.place - 1) : '';
  return remark(words) + section('rk', scene('journal', 5, 14), `<ol>${rows.map(line).join('')}${foot}</ol>`);
}

/**
 * The pager stays even when a season has no chapters, so the reader can turn away from it. Pages
 * run from 1 to the current season, and the button at either end is disabled.
 */
function pantheon({ rows, note: words }: Reply, season: number): string {
  const turn = (step: number, label: string, disabled: boolean): string =>
    `<button type="button" class="btn"${attributes({ 'data-turn': step, disabled })}>${label}</button>`;
  const pager = box(
    'rk-season',
    turn(-1, 'Précédente', page <= 1),
    `<b>Saison ${page}</b>`,
    turn(1, 'Suivante', page >= season),
  );
  return remark(words) + box('pad', pager, rows.map(chapter).join('') || EMPTY);
}

function chapter({ name, week, summary, hero }: Chapter): string {
  const title = `<h2>${icon('guide')}${esc(name)} · Semaine ${esc(week)}</h2>`;
  const best = hero ? note(`Meilleur commandant · ${esc(hero)}`) : '';
  return `<article class="card">${title}${text('', esc(summary))}${best}</article>`;
}
