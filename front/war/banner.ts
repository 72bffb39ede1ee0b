/** How the week stands, in one look: both worlds with their scores, and the picture and colour of the day. */
import { esc, grouped, icon, meter, picture, scene, view } from '../kit/markup.ts';
import { attributes, box, section } from '../kit/pieces.ts';
import type { WarState, WarWorld } from '../snapshot.ts';
import { vgIcon } from './rounds.ts';
import { verdict } from './rules.ts';
import { DAYS, SATURDAY, SUNDAY, WEEKS } from './tables.ts';

/**
 * What stands between both worlds: a gate opens, its creatures come, convoys leave for shelter, the nest is found, captains
 * plan, armies meet; and then a feast, ruins, or a camp that never marched. `panel.css` has a colour for each.
 */
const FACES = {
  gate: scene('signals', 3, 27),
  creatures: scene('fronts', 0, 24),
  convoys: scene('journal', 3, 30),
  nest: scene('fronts', 3, 24),
  plans: view('command-post', 72),
  battle: view('war-banner', 78),
  won: scene('journal', 5, 17),
  lost: view('citadel-war', 60),
  peace: scene('journal', 0, 30),
};
type Face = keyof typeof FACES;
const WEEK: readonly Face[] = ['gate', 'creatures', 'convoys', 'nest', 'plans', 'battle'];

export const faceOf = (w: WarState): Face => WEEK[w.day - 1] ?? (['lost', 'peace', 'won'] as const)[verdict(w) + 1]!;

export const percent = (n: number): string => `${grouped(n)} %`;

/** `result` is 1 for the winner of the week and -1 for the other; the winner wears the crown, and looks it once `told`. */
function side(w: WarWorld, day: number, own: boolean, result: number, told: boolean): string {
  const score = day >= SATURDAY ? `<b>${grouped(w.battle)}</b> pts de guerre` : `<b>${grouped(w.score)}</b> / 100`;
  const look = told ? ['beaten', '', 'winner'][result + 1]! : '';
  return box(
    `vg-side ${own ? 'own' : 'rival'} ${look}`.trim(),
    vgIcon(own ? 'own' : 'rival'),
    `<span class="who"><small>${own ? 'Ton monde' : 'Adversaire'}</small><b class="name">${esc(w.name)}</b></span>`,
    result > 0 && picture('trophies', 3, 2, 5, 'crown'),
    `<span class="score">${score}</span>`,
    `<span class="inf">${meter(w.infection, 100, 'vg-track')}<span>${icon('war')}Infection ${percent(w.infection)}</span></span>`,
  );
}

function dayMark(day: number, today: number): string {
  if (day < today) return '✓';
  if (day === SATURDAY) return 'Guerre';
  if (day === SUNDAY) return 'Bilan';
  return day === today ? 'Ici' : '·';
}

function dayItem(name: string, day: number, today: number): string {
  const look = day < today ? 'past' : day === SATURDAY ? 'war' : undefined;
  const state = day === today ? { 'aria-current': 'date' } : { class: look };
  return `<li${attributes(state)}>${name.slice(0, 3)}<b>${dayMark(day, today)}</b></li>`;
}

const days = (today: number): string =>
  `<ol class="vg-days" aria-label="Semaine de guerre">${DAYS.map((name, i) => dayItem(name, i + 1, today)).join('')}</ol>`;

/** Until a result is `told`, both worlds stand as they did in the battle. */
export function duel(w: WarState, told = true): string {
  const { self, enemy, day } = w;
  const result = verdict(w);
  return [
    FACES[told ? faceOf(w) : 'battle'],
    side(self, day, true, result, told),
    '<span class="vg-vs">VS</span>',
    side(enemy, day, false, -result, told),
  ].join('');
}

export function banner(w: WarState): string {
  const { season, week, phase, day } = w;
  return section(
    'vg-banner',
    box('vg-title', `<small>Saison ${esc(season)} · Semaine ${esc(week)} / ${WEEKS}</small>`, `<h1>${esc(phase)}</h1>`),
    box('vg-duel', duel(w)),
    days(day),
  );
}
