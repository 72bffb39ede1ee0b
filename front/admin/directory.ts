/** The search for accounts. What it found lives as long as the page, and the rights of whoever searched. */
import { dateTime, esc, grouped } from '../kit/markup.ts';
import { flash } from '../kit/notice.ts';
import { field, fold, item, note, section, submit, text } from '../kit/pieces.ts';
import { FOUND } from './tables.ts';

interface Account {
  name: string;
  admin: boolean;
  cities: { name: string; gold: number; merit: number }[];
  history: { at: number; action: string }[];
}

let found: Account[] = [];

/** The player has no administrator's rights any more. */
export const forget = (): void => void (found = []);

export const directory = (): string =>
  section(
    'card',
    '<h2>Comptes</h2>',
    '<form id="directory" class="form">',
    field('Nom du commandant', 'q', { maxlength: 24, autocomplete: 'off' }),
    submit('Rechercher'),
    note(`${FOUND} premiers résultats au maximum`),
    '</form>',
    `<div data-found>${results()}</div>`,
  );

const results = (): string => found.map(account).join('');

function account({ name, admin, cities, history }: Account): string {
  const places = cities.map((city) =>
    text('', `${esc(city.name)} · ${grouped(city.gold)} or · ${grouped(city.merit)} mérite`),
  );
  const lines = history.map(({ at, action }) => item('', `${dateTime(at)} · ${esc(action)}`));
  return fold(
    `account/${name}`,
    `${esc(name)}${admin ? ' · Administration' : ''}`,
    '',
    ...places,
    '<h3>Dernières actions</h3>',
    `<ul class="ad-lines">${lines.join('')}</ul>`,
  );
}

/** The search was submitted; `isAdmin` says whether its answer may still be shown. */
export async function search(form: HTMLFormElement, isAdmin: () => boolean): Promise<void> {
  const q = String(new FormData(form).get('q') ?? '');
  try {
    const response = await fetch(`/api/accounts?${new URLSearchParams({ q })}`);
    const reply: { rows?: Account[]; error?: string } = await response.json();
    if (!reply.rows || !isAdmin()) throw new Error(reply.error ?? 'Accès refusé');
    found = reply.rows;
    // Another screen may be open by now.
    const place = document.querySelector('[data-found]');
    if (place) place.innerHTML = results();
    if (!found.length) flash('Aucun compte trouvé');
  } catch (error) {
    flash(error instanceof TypeError ? 'Serveur inaccessible' : (error as Error).message, true);
  }
}
