import { esc, grouped, icon } from '../markup.ts';
import type { StateSnapshot } from '../snapshot.ts';

/** Places of a world. */
const PLACES = 2000;

/** The choice of a world; on a server with one shared world, only its line. */
export function worlds({ worlds: list = [], appOnly, player }: StateSnapshot): string {
  if (appOnly && player) {
    const [world] = list;
    return `<p>Carte commune · ${esc(world?.name)} · ${grouped(world?.count ?? 0)} commandants</p>`;
  }
  const cards = list.map(({ id, name, count, joined }) => {
    const full = count >= PLACES && !joined;
    return `<section class="vd-world"><small>Monde nº ${esc(id)}</small><h3>${icon('worlds')}${esc(name)}</h3><p class="muted">${grouped(count)} / 2 000 places occupées</p><button type="button" class="btn blue" data-action="join" data-world="${esc(id)}"${full ? ' disabled' : ''}>${joined ? 'Reprendre' : 'Rejoindre'}</button></section>`;
  });
  return `<h2>Choisis ton monde</h2><p>Ta cité et ton alliance seront liées à ce monde.</p><div class="vd-worlds">${cards.join('')}</div>`;
}
