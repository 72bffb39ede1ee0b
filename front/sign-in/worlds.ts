import { PLACES } from '../ground/geometry.ts';
import { esc, grouped, icon, scene } from '../kit/markup.ts';
import { box, cover, item, note, order, section, text } from '../kit/pieces.ts';
import type { StateSnapshot, WorldEntry } from '../snapshot.ts';
import { WEEKS } from '../war/tables.ts';

const TITLE = 'Choisis ton monde';
const PROMISE = 'Ta cité et ton alliance seront liées à ce monde.';
const FULL = 'Tous les mondes sont complets. Reviens plus tard : l’administration peut en ouvrir un autre.';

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
  box(
    'fit',
    cover('slim', scene('signals', 3, 24), `<h1>${TITLE}</h1>`, text('', PROMISE)),
    box('pad', cards(s, 'go')),
  );

/** The same choice at the foot of the profile; on a server with one shared world, only its line. */
export function worlds(s: StateSnapshot): string {
  const [world] = s.worlds ?? [];
  return s.appOnly && s.player
    ? text('', `Carte commune · ${esc(world?.name)} · ${grouped(world?.count ?? 0)} commandants`)
    : section('fields', box('', `<h2>${TITLE}</h2>`, text('', PROMISE)), cards(s, 'btn', 'slim'));
}

const isFull = ({ count, joined }: WorldEntry): boolean => count >= PLACES && !joined;

/** `first` dresses the first world that has room; it is the one action of a page that has no other. Slim ones are a row each. */
function cards({ worlds: list = [] }: StateSnapshot, first: string, look = ''): string {
  const favoured = list.find(({ joined }) => joined) ?? list.find((world) => !isFull(world));
  const rows = list.map((world) => {
    const { id, name, count, joined } = world;
    const does = joined ? 'Reprendre' : 'Rejoindre';
    const [cell, up] = SIGHTS[(id - 1) % SIGHTS.length]!;
    return item(
      'vd-world',
      scene('regions', cell, up),
      box(
        'in',
        box(
          '',
          `<small>Monde nº ${esc(id)}</small>`,
          `<h3>${icon('worlds')}${esc(name)}</h3>`,
          note(`${grouped(count)} / ${grouped(PLACES)} places occupées`),
        ),
        order('join', { world: id }, does, world === favoured ? first : 'btn', {
          about: name,
          disabled: isFull(world),
        }),
      ),
      !look && war(world),
    );
  });
  return `${favoured ? '' : text('', FULL)}<ul class="vd-worlds ${look}">${rows.join('')}</ul>`;
}

/** How the world stands in its war. */
function war({ week, rival, infection = 0, alliances = 0 }: WorldEntry): string {
  if (!week) return '';
  const facts = [
    ['Semaine', `${week} / ${WEEKS}`],
    ['Adversaire', rival ?? 'L’écho'],
    ['Infection', `${Math.round(infection)} %`],
    ['Alliances', grouped(alliances)],
  ];
  return `<dl>${facts.map(([term, text]) => `<div><dt>${term}</dt><dd>${esc(text)}</dd></div>`).join('')}</dl>`;
}
