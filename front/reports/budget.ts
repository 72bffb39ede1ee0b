/** What a server costs a month, by what its answers weigh and what the operator pays. */

/** Bytes: one answer of the strategic world, one frame of a city, one copy of the database, the database itself. */
interface Measured {
  state: number;
  city: number;
  copy: number;
  db: number;
}

export type Field = 'users' | 'city' | 'hours' | 'watts' | 'kwh' | 'base' | 'included' | 'over' | 'copies' | 'storage';

/** Seconds between two questions of a page. */
const STATE_EVERY = 6;
const CITY_EVERY = 1.5;
const DAYS = 30;
const GIGA = 1e9;

const figure = new Intl.NumberFormat('fr-CA', { maximumFractionDigits: 2 });

/** The four lines of the estimate. */
export function estimate(measured: Measured, given: Record<Field, number>): string[] {
  const { users, city, hours, watts, kwh, base, included, over, copies, storage } = given;
  const rate = users * (measured.state / STATE_EVERY + ((city / 100) * measured.city) / CITY_EVERY);
  const traffic = (rate * hours * 3600 * DAYS) / GIGA;
  const disk = (measured.db + copies * measured.copy) / GIGA;
  const electricity = ((watts * 24 * DAYS) / 1000) * kwh;
  const surplus = Math.max(0, traffic - included) * over;
  const kept = disk * storage;
  const show = figure.format;
  return [
    `Trafic estimé · ${show(traffic)} Go/mois · ${show((rate * 8) / 1e6)} Mbit/s en activité`,
    `Stockage mesuré avec copies · ${show(disk)} Go`,
    `Électricité ${show(electricity)} $ · Trafic ${show(surplus)} $ · Stockage ${show(kept)} $ · Hébergement ${show(base)} $`,
    `Total estimé · ${show(electricity + surplus + kept + base)} $ CA/mois hors taxes`,
  ];
}

const numbers = (entries: Iterable<[string, unknown]>): Record<string, number> =>
  Object.fromEntries(Array.from(entries, ([name, value]) => [name, Number(value)]));

/** Follows the page's form. */
export function bindBudget(form: HTMLFormElement): void {
  const output = form.querySelector('output')!;
  const show = (): void => {
    if (!form.checkValidity()) {
      output.textContent = 'Vérifie les valeurs saisies.';
      return;
    }
    const measured = numbers(Object.entries(form.dataset)) as unknown as Measured;
    const given = numbers(new FormData(form)) as Record<Field, number>;
    output.replaceChildren(
      ...estimate(measured, given).map((text) => Object.assign(document.createElement('p'), { textContent: text })),
    );
  };
  form.oninput = show;
  form.onsubmit = (event) => event.preventDefault();
  show();
}
