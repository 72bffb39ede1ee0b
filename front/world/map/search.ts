/** The atlas's search: by name, alliance, resource, country or coordinates. */
import { cityButton, go } from '../markup.ts';
import { sector } from '../../ground/geometry.ts';
import { terrainName } from '../landscape/terrain.ts';
import type { Life } from './life.ts';

const MOST = 40;
const COORDINATES = /^(\d{1,3})[\s,;]+(\d{1,3})$/;

/** Letters without their accents, in lower case. */
const plain = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase();

/** What is searched, made once for every list that the server sends. */
const prepared = new WeakMap<object, string[]>();

function texts<T>(list: T[], text: (item: T) => string): string[] {
  let lines = prepared.get(list);
  if (!lines) prepared.set(list, (lines = list.map((item) => plain(text(item)))));
  return lines;
}

function found<T>(list: T[], query: string, text: (item: T) => string): T[] {
  const lines = texts(list, text);
  return list.filter((_, i) => lines[i]!.includes(query)).slice(0, MOST);
}

/** Shows what the query finds; answers with the sector that it names by its coordinates. */
export function search({ c, stage, sites, cities, groups }: Life): number | undefined {
  const results = stage.querySelector('.wm-results')!;
  const query = plain(c.query.trim());
  const [x, y] = (COORDINATES.exec(query) ?? []).slice(1).map(Number);
  if (x !== undefined && x < 500 && y! < 500) {
    const id = sector(x, y!);
    results.innerHTML = go(id, `Secteur ${id} · ${query}`);
    return id;
  }
  const places = found(cities, query, ({ name, alliance }) => `${name} ${groups.get(alliance)?.name ?? ''}`);
  const lands = found(sites, query, (t) => {
    const owner = groups.get(t.owner);
    return [t.name, t.resource, owner?.name ?? '', owner?.tag ?? '', terrainName(t)].join(' ');
  });
  const rows = [...places.map(cityButton), ...lands.map(({ id, name }) => go(id, name))].slice(0, MOST);
  results.innerHTML = !query ? '' : rows.join('') || '<p>Aucun résultat.</p>';
  return undefined;
}
