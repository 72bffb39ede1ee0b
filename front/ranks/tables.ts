/** The leaderboards that the server keeps, as the select shows them. */
export const groups: readonly { name: string; kinds: Readonly<Record<string, string>> }[] = [
  {
    name: 'Commandants',
    kinds: {
      power: 'Puissance de la cité',
      merit: 'Progression',
      explore: 'Exploration',
      research: 'Recherche',
      production: 'Production',
      contribution: 'Contribution',
      containment: 'Confinement',
      support: 'Soutien',
      season: 'Saison en cours',
    },
  },
  {
    name: 'Alliances',
    kinds: {
      influence: 'Influence des alliances',
      land: 'Territoires',
      strength: 'Puissance collective',
      service: 'Participation des alliances',
      treasury: 'Économie des alliances',
      team: 'Saison des alliances',
    },
  },
  {
    name: 'Mondes',
    kinds: {
      wins: 'Victoires',
      invasions: 'Invasions gagnées',
      defences: 'Défenses gagnées',
      record: 'Record de confinement',
      current: 'Victoires de la saison',
      global: 'Compétition mondiale',
      archive: 'Panthéon par saison',
    },
  },
];
