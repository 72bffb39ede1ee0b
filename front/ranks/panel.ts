/** Leaderboards, and the merit tables of this world and of all worlds. */
import { esc, grouped, icon, picture, scene } from '../kit/markup.ts';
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

interface Reply {
  rows: (Rank & Chapter)[];
  note: string;
}

/** An answer is shown again for so long, ms, whatever is polled meanwhile. */
const FRESH = 15_000;
const ARCHIVE = 'archive';
/** Bronze, silver and gold stand in a row of the sheet, one row a group. */
const MEDALS = 3;

let choice = 'power';
/** Season of the pantheon. */
let page = 1;
let last: { key: string; data: Reply; at: number } | undefined;
/** Number of the last load; an answer to an earlier one comes too late. */
let stamp = 0;

export const render = (s: StateSnapshot): string =>
  `<div class="fit rank">${board(s)}<div class="pad">${merits('Mérite du monde', s.ranking)}${merits('Mérite de tous les mondes', s.globalRanking)}</div></div>`;

function board({ player }: StateSnapshot): string {
  if (!player) return '';
  const options = groups.map(
    ({ name, kinds }) =>
      `<optgroup label="${name}">${Object.entries(kinds)
        .map(([kind, label]) => `<option value="${kind}"${kind === choice ? ' selected' : ''}>${label}</option>`)
        .join('')}</optgroup>`,
  );
  return `<section class="rk-pick">${icon('merit')}<h1>Palmarès</h1><label><span>Classement</span><select data-rank-choice>${options.join('')}</select></label></section><div data-rank-results aria-live="polite"></div>`;
}

function merits(title: string, rows: MeritRow[] = []): string {
  const lines = rows.map(
    ({ name, merit, world }, i) =>
      `<tr><td>${i + 1}</td><td>${esc(name)}${world ? `<br><small class="muted">${esc(world)}</small>` : ''}</td><td class="number">${grouped(merit)}</td></tr>`,
  );
  return `<details class="card" data-disclosure="${title}"><summary>${title}</summary><table><thead><tr><th>Rang</th><th>Commandant</th><th class="number">Mérite</th></tr></thead><tbody>${lines.join('')}</tbody></table></details>`;
}

/** Called after each render of the screen. */
export function bind(root: HTMLElement, s: StateSnapshot): void {
  const select = root.querySelector<HTMLSelectElement>('[data-rank-choice]');
  const results = root.querySelector<HTMLElement>('[data-rank-results]');
  if (!select || !results) return;
  const season = s.war?.season ?? 1;

  const show = (reply: Reply): void => {
    results.innerHTML = choice === ARCHIVE ? pantheon(reply, season) : podium(reply, ownNames(s));
    for (const button of results.querySelectorAll<HTMLButtonElement>('[data-turn]')) {
      button.onclick = () => {
        page += Number(button.dataset.turn);
        void load();
      };
    }
  };

  async function load(force = false): Promise<void> {
    const key = `${s.player?.id}/${choice}/${page}`;
    const number = ++stamp;
    const known = last?.key === key ? last : undefined;
    // What is a little old stays until the new answer comes, so that nothing jumps under the reader's finger.
    if (known && !force) show(known.data);
    else results!.innerHTML = '<p class="rk-note">Chargement du classement…</p>';
    if (known && !force && Date.now() - known.at <= FRESH) return;
    try {
      const data = await ask(choice, page);
      if (number !== stamp) return;
      last = { key, data, at: Date.now() };
      show(data);
    } catch (error) {
      if (number === stamp) results!.innerHTML = `<p class="rk-note">${esc((error as Error).message)}</p>`;
    }
  }

  select.value = choice;
  select.onchange = () => {
    choice = select.value;
    page = season;
    void load(true);
  };
  void load();
}

async function ask(kind: string, season: number): Promise<Reply> {
  const response = await fetch(`/api/ranks?${new URLSearchParams({ kind, season: String(season) })}`).catch(() => {
    throw new Error('Serveur inaccessible');
  });
  const reply: Reply & { error?: string } = await response.json().catch(() => ({ error: 'Serveur inaccessible' }));
  if (!response.ok || reply.error) throw new Error(reply.error ?? 'Classement indisponible');
  return reply;
}

const EMPTY = '<p class="rk-none">Aucun résultat pour le moment.</p>';
const note = ({ note: words }: Reply): string => `<p class="rk-note">${esc(words)}</p>`;

/** The player's own name, alliance and world, by group. */
const ownNames = ({ player, social, worlds }: StateSnapshot): (string | undefined)[] => [
  player?.name,
  social?.alliance?.name,
  worlds?.find(({ id }) => id === player?.world)?.name,
];

function podium(reply: Reply, own: (string | undefined)[]): string {
  if (!reply.rows.length) return note(reply) + EMPTY;
  const group = groups.findIndex(({ kinds }) => Object.hasOwn(kinds, choice));
  const rows = reply.rows.map(({ name, score }, i) => {
    const medal = i < MEDALS ? picture('distinctions', 3, 3, MEDALS * (group + 1) - 1 - i) : '';
    return `<li${name === own[group] ? ' class="me"' : ''}>${medal}<span>${i + 1}</span><b>${esc(name)}</b><data value="${esc(score)}">${grouped(score)}</data></li>`;
  });
  return `${note(reply)}<section class="rk">${scene('journal', 5, 14)}<ol>${rows.join('')}</ol></section>`;
}

function pantheon(reply: Reply, season: number): string {
  const turn = (step: number, label: string, isEnd: boolean): string =>
    `<button type="button" class="btn" data-turn="${step}"${isEnd ? ' disabled' : ''}>${label}</button>`;
  const weeks = reply.rows.map(
    ({ name, week, summary, hero }) =>
      `<article class="card"><h2>${icon('guide')}${esc(name)} · Semaine ${esc(week)}</h2><p>${esc(summary)}</p>${hero ? `<p class="muted">Meilleur commandant · ${esc(hero)}</p>` : ''}</article>`,
  );
  return `${note(reply)}<div class="pad"><div class="rk-season">${turn(-1, 'Précédente', page <= 1)}<b>Saison ${page}</b>${turn(1, 'Suivante', page >= season)}</div>${weeks.join('') || EMPTY}</div>`;
}
