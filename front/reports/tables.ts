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
export const TIERS = [10, 100, 500, 1000, 2000, 4000];

/** Figures of one tier, in the order of their columns; `tools/load-report.ts` measures them. */
export interface Tier {
  accounts: number;
  war: number[];
  storage: number[];
  /** In the order of `operations`. */
  operations: number[][];
  /** Part of the machine that other work used when it began, 0 to 1. */
  others: number;
}

export interface LoadReport {
  /** "2027-01-01" */
  at: string;
  machine: string;
  tiers: Tier[];
  /** The campaigns alone. */
  campaigns: number[];
}

const WAR = [
  'Comptes',
  'Participants',
  'Transport',
  'Sockets max.',
  'En vol',
  'Actions/s',
  'P95 ms',
  'Clôture ms',
  'Pic Mio',
];

const STORAGE = [
  'Comptes',
  'Base Mio',
  'Copie Mio',
  'Copie ms',
  'Lecture ms',
  'Arrêt ms',
  'Redémarrage ms',
  'Reprise ms',
];

const MEASURES = [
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

export const operations = [
  'Ouverture des cités',
  'Guerre',
  'Chat',
  'Cité initiale',
  'Cité différentielle',
  'Ravitaillement',
  'Reconnexion',
  'Stratégie différentielle',
] as const;
export type OperationName = (typeof operations)[number];

const HISTORY = ['Participants', 'En vol', 'Actions/s', 'P95 ms', 'Pic Mio', 'Reconnexions/s', 'Reprise ms'];

/** What nobody has measured yet. */
const UNKNOWN = '—';

const shown = (n: number): string => n.toLocaleString('fr-CA', { maximumFractionDigits: 2 });

function table(caption: string, heads: readonly string[], rows: readonly (readonly string[])[]): string {
  const line = (cells: readonly string[]): string =>
    `<tr>${cells.map((cell, i) => (i ? `<td>${cell}</td>` : `<th scope="row">${cell}</th>`)).join('')}</tr>`;
  return `<div class="wide" tabindex="0" role="region" aria-label="${caption}"><table><thead><tr>${heads.map((head) => `<th scope="col">${head}</th>`).join('')}</tr></thead><tbody>${rows.map(line).join('')}</tbody></table></div>`;
}

/** Large figures without decimals, small ones with as many as they need. */
const figure = (n: number): string =>
  Number.isFinite(n) ? shown(n >= 100 ? Math.round(n) : n >= 10 ? Math.round(10 * n) / 10 : n) : UNKNOWN;

/** One row for each number of accounts, also for those that are still to be measured. */
const rowsOf = (measured: readonly Tier[], heads: readonly string[], cells: (tier: Tier) => string[]): string[][] =>
  TIERS.map((accounts) => {
    const tier = measured.find((entry) => entry.accounts === accounts);
    return [shown(accounts), ...(tier ? cells(tier) : heads.slice(1).map(() => UNKNOWN))];
  });

/** The parts of the load report by their place in the page. */
const load: Record<string, (report: LoadReport) => string> = {
  conditions: ({ at, machine, tiers }) => {
    const others = Math.max(0, ...tiers.map((tier) => tier.others));
    const noise = `D’autres travaux occupaient jusqu’à ${figure(100 * others)} % de ses processeurs, et ralentissaient le serveur.`;
    return `Mesures du ${at} sur une machine virtuelle (${machine}). ${others >= 0.05 ? noise : ''}`;
  },
  population: ({ tiers }) =>
    table(
      'Population et guerre',
      WAR,
      rowsOf(tiers, WAR, ({ war: [people, ...rest] }) => [figure(people!), 'HTTP', ...rest.map(figure)]),
    ),
  storage: ({ tiers }) =>
    table(
      'Stockage et reprise',
      STORAGE,
      rowsOf(tiers, STORAGE, ({ storage }) => storage.map(figure)),
    ),
  rates: ({ tiers }) => {
    const last = tiers.at(-1);
    if (!last) return '';
    const rate = (name: OperationName) => figure(last.operations[operations.indexOf(name)]![2]!);
    return `Au palier de ${shown(last.accounts)} comptes, un seul serveur a donné ${rate('Stratégie différentielle')} états ou ${rate('Cité différentielle')} images par seconde.`;
  },
  details: ({ tiers }) =>
    tiers
      .map((tier) => {
        const title = `Détail · ${shown(tier.accounts)} comptes`;
        const rows = operations.map((name, i) => [name, ...tier.operations[i]!.map(figure)]);
        return `<section><h2>${title}</h2>${table(title, MEASURES, rows)}</section>`;
      })
      .join(''),
  history: ({ campaigns }) => table('Historique', HISTORY, [campaigns.map(figure)]),
};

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
export const fill = (page: string, measured: { gold: string; merit: string; load: string }): string => {
  const report = JSON.parse(measured.load) as LoadReport;
  return page.replace(/<!-- (\w+) -->/g, (place, name: string) =>
    name === 'gold' || name === 'merit'
      ? balance(measured[name])
      : Object.hasOwn(load, name)
        ? load[name]!(report)
        : place,
  );
};
