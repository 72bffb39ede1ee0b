import type { AlertKind } from '../snapshot.ts';

/** Portraits 1 to 8, with the sheet, its columns and rows, and the cell that shows them. */
export const portraits: [name: string, sheet: string, columns: number, rows: number, cell: number][] = [
  ['Nova', 'heroes', 3, 2, 0],
  ['Bram', 'heroes', 3, 2, 1],
  ['Iris', 'heroes', 3, 2, 2],
  ['Volt', 'heroes', 3, 2, 3],
  ['Nyx', 'heroes', 3, 2, 4],
  ['Atlas', 'heroes', 3, 2, 5],
  ['Rex', 'champions', 4, 3, 0],
  ['Mei', 'champions', 4, 3, 1],
];

/** What a player may be told of; each can be switched off. */
export const alertLabels: Record<AlertKind, string> = {
  build: 'Construction terminée',
  research: 'Recherche terminée',
  chat: 'Mention de mon nom',
  private: 'Message privé',
  invite: 'Invitation d’alliance',
  war: 'Début de la guerre',
  infection: 'Changement de gravité de l’infection',
  chapter: 'Nouveau chapitre',
  reward: 'Nouveau niveau du passe',
  governor: 'Annonce du gouverneur ou du serveur',
  siege: 'Siège contre ma garnison',
  frontier: 'Progrès de la défense commune',
};

/** An infection grows worse, or milder, when it crosses one of these; percent. */
export const severityLimits = [10, 25, 40, 60, 80];
