import { esc, grouped, icon, scene } from '../kit/markup.ts';
import type { StateSnapshot, WorldEntry } from '../snapshot.ts';

/** Places of a world. */
const PLACES = 2000;
const TITLE = 'Choisis ton monde';
const PROMISE = 'Ta cité et ton alliance seront liées à ce monde.';

/** Cells of `regions` and how much is cut off above: how the first worlds look, and those after them again. */
const SIGHTS = [
  [4, 24],
  [2, 30],
  [0, 26],
  [3, 24],
  [1, 26],
  [5, 28],
] as const;

/** The screen of a user who has no world yet. */
export const worldChoice = (s: StateSnapshot): string =>
  `<div class="fit"><section class="cover slim">${scene('signals', 3, 24)}<div class="say"><h1>${TITLE}</h1><p>${PROMISE}</p></div></section><div class="pad">${cards(s, 'go')}</div></div>`;

/** The same choice at the foot of the profile; on a server with one shared world, only its line. */
export function worlds(s: StateSnapshot): string {
  const [world] = s.worlds ?? [];
  return s.appOnly && s.player
    ? `<p>Carte commune · ${esc(world?.name)} · ${grouped(world?.count ?? 0)} commandants</p>`
    : `<section class="fields"><div><h2>${TITLE}</h2><p>${PROMISE}</p></div>${cards(s, 'btn', 'slim')}</section>`;
}

/** `first` dresses the first world that has room; it is the one action of a page that has no other. Slim ones are a row each. */
function cards({ worlds: list = [] }: StateSnapshot, first: string, look = ''): string {
  const isFull = ({ count, joined }: (typeof list)[number]) => count >= PLACES && !joined;
  const favoured = list.find(({ joined }) => joined) ?? list.find((world) => !isFull(world));
  const rows = list.map((world) => {
    const { id, name, count, joined } = world;
    const [cell, up] = SIGHTS[(id - 1) % SIGHTS.length]!;
    return `<li class="vd-world">${scene('regions', cell, up)}<div class="in"><div><small>Monde nº ${esc(id)}</small><h3>${icon('worlds')}${esc(name)}</h3><p class="muted">${grouped(count)} / 2 000 places occupées</p></div><button type="button" class="${world === favoured ? first : 'btn'}" data-action="join" data-world="${esc(id)}"${isFull(world) ? ' disabled' : ''}>${joined ? 'Reprendre' : 'Rejoindre'}</button></div>${look ? '' : war(world)}</li>`;
  });
  return `<ul class="vd-worlds ${look}">${rows.join('')}</ul>`;
}

/** How the world stands in its war. */
function war({ week, rival, infection = 0, alliances = 0 }: WorldEntry): string {
  if (!week) return '';
  const facts = [
    ['Semaine', `${week} / 6`],
    ['Adversaire', rival ?? 'L’écho'],
    ['Infection', `${Math.round(infection)} %`],
    ['Alliances', grouped(alliances)],
  ];
  return `<dl>${facts.map(([term, text]) => `<div><dt>${term}</dt><dd>${esc(text)}</dd></div>`).join('')}</dl>`;
}
