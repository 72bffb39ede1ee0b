/** The players of the balance report: hours a day, and simulated dollars for thirty days. */
export const profiles = [
  { name: 'Occasionnel', hours: 0.5, budget: 0 },
  { name: 'Régulier', hours: 1, budget: 0 },
  { name: 'Régulier premium', hours: 1, budget: 20 },
  { name: 'Gros budget', hours: 1, budget: 500 },
  { name: 'Très gros budget', hours: 1, budget: 5000 },
  { name: 'Passionné', hours: 4, budget: 0 },
  { name: 'Intensif', hours: 10, budget: 0 },
  { name: 'Intensif premium', hours: 10, budget: 20 },
];

/** Days on which the players are compared. */
export const REPORTED = [7, 42, 90, 180, 365];

/** What is measured of each of them. */
export const columns = [
  'Achats cumulés',
  'Sorties',
  'Or restant',
  'QG',
  'Niv. bât. cumulés',
  'Cartographie',
  'Recherche',
  'Puissance',
  'Commandement',
  'Contribution',
  'Actions de guerre',
  'Victoires du monde',
  'Mérite',
];

/** Accounts of the load measurements. */
const tiers = [10, 100, 500, 1000, 2000, 4000];

const loads: Record<string, string[]> = {
  'Population et guerre': [
    'Comptes',
    'Participants',
    'Transport',
    'Sockets max.',
    'En vol',
    'Actions/s',
    'P95 ms',
    'Clôture ms',
    'Pic Mio',
  ],
  'Stockage et reprise': [
    'Comptes',
    'Base Mio',
    'Copie Mio',
    'Copie ms',
    'Lecture ms',
    'Arrêt ms',
    'Redémarrage ms',
    'Reprise ms',
  ],
};

const measures = [
  'Opération',
  'Appels',
  'En vol',
  'Appels/s',
  'P50 ms',
  'P95 ms',
  'P99 ms',
  'CPU cœurs',
  'Octets/appel',
  'Mbit/s',
];

const operations = [
  'Ouverture des cités',
  'Guerre',
  'Chat',
  'Cité initiale',
  'Cité différentielle',
  'Ravitaillement',
  'Reconnexion',
  'Stratégie différentielle',
];

const history = ['Participants', 'En vol', 'Actions/s', 'P95 ms', 'Pic Mio', 'Reconnexions/s', 'Reprise ms'];

/** What nobody has measured yet. */
const UNKNOWN = '—';

const shown = (n: number): string => n.toLocaleString('fr-CA', { maximumFractionDigits: 2 });

function table(caption: string, heads: readonly string[], rows: readonly (readonly string[])[]): string {
  const line = (cells: readonly string[]): string =>
    `<tr>${cells.map((cell, i) => (i ? `<td>${cell}</td>` : `<th scope="row">${cell}</th>`)).join('')}</tr>`;
  return `<div class="wide" tabindex="0" role="region" aria-label="${caption}"><table><thead><tr>${heads.map((head) => `<th scope="col">${head}</th>`).join('')}</tr></thead><tbody>${rows.map(line).join('')}</tbody></table></div>`;
}

const unmeasured = (first: string, heads: readonly string[]): string[] => [first, ...heads.slice(1).map(() => UNKNOWN)];

/** The tables of the load report by their place in the page. */
const load: Record<string, () => string> = {
  population: () => tiersOf('Population et guerre'),
  storage: () => tiersOf('Stockage et reprise'),
  details: () =>
    tiers
      .map(
        (tier) =>
          `<details><summary>Détail · ${shown(tier)} comptes</summary>${table(
            `Détail · ${shown(tier)} comptes`,
            measures,
            operations.map((name) => unmeasured(name, measures)),
          )}</details>`,
      )
      .join(''),
  history: () => table('Historique', history, [unmeasured(UNKNOWN, history)]),
};

const tiersOf = (name: string): string =>
  table(
    name,
    loads[name]!,
    tiers.map((tier) => unmeasured(shown(tier), loads[name]!)),
  );

/** One line a day and player, as `tools/balance.ts` writes them. */
function balance(measured: string): string {
  const lines = measured.trim().split('\n').slice(1);
  const rows = lines.map((line) => line.split(';'));
  return REPORTED.map((day) => {
    const ofDay = profiles.map(({ name }) => rows.find(([at, who]) => at === String(day) && who === name));
    const merits = ofDay.map((row) => Number(row?.at(-1) ?? 0));
    const most = Math.max(1, ...merits);
    const body = profiles.map(({ name, hours, budget }, i) => {
      const values = ofDay[i]?.slice(2).map((value) => shown(Number(value))) ?? columns.map(() => UNKNOWN);
      const merit = values.pop()!;
      const free = merits[profiles.findIndex((other) => other.hours === hours && !other.budget)]!;
      const gap = budget && free ? `${shown((100 * (merits[i]! - free)) / free)} %` : UNKNOWN;
      const bar = `${merit}<meter min="0" max="${most}" value="${merits[i]}"></meter>`;
      return [name, shown(hours), budget ? `${shown(budget)} $` : UNKNOWN, ...values, bar, gap];
    });
    return `<h3>Jour ${day}</h3>${table(`Jour ${day}`, ['Profil', 'Heures/j', 'Budget/30 j', ...columns, 'Écart payant¹'], body)}`;
  }).join('');
}

/** Puts the tables where the page names them: `<!-- population -->`, `<!-- gold -->`. */
export const fill = (page: string, measured: { gold: string; merit: string }): string =>
  page.replace(/<!-- (\w+) -->/g, (place, name: string) =>
    Object.hasOwn(measured, name)
      ? balance(measured[name as keyof typeof measured])
      : Object.hasOwn(load, name)
        ? load[name]!()
        : place,
  );
