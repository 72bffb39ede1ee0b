/*
 * Holds the weekly chapters as plain data: each pairs a French task with the encounter kinds that
 * count towards it and the closing line for a success. A chapter is picked by week number, so its
 * place in the list decides when it comes up.
 */
import type { EncounterKind } from '../../snapshot.ts';

export interface Chapter {
  name: string;
  task: string;
  /** Shown once the goal is reached. */
  ending: string;
  /** Encounters that count: one that is played, one that only takes a visit. */
  kinds: readonly EncounterKind[];
}

/**
 * Past weeks look their chapter up here again, so moving or inserting an entry also changes the
 * names and endings shown for weeks already played. Keep `kinds` in step with `task`: players read
 * the task, the code tests the kinds.
 */
export const CHAPTERS: readonly Chapter[] = [
  {
    name: 'Les routes d’Ise',
    task: 'Escorter les convois et aider les villages',
    ending: 'Les routes sont ouvertes. Ise a retrouvé son écharpe dans le troisième camion.',
    kinds: ['convoy', 'village'],
  },
  {
    name: 'La mémoire sous la glace',
    task: 'Fouiller les ruines et chasser ce qui les habite',
    ending: 'Les archives sont au sec. Elles parlent surtout de météo.',
    kinds: ['ruins', 'creature'],
  },
  {
    name: 'Du fer pour les relais',
    task: 'Récolter les filons et escorter les convois',
    ending: 'Chaque relais a son pylône. Les corbeaux remercient.',
    kinds: ['resource', 'convoy'],
  },
  {
    name: 'Une lampe par fenêtre',
    task: 'Aider les villages et affronter les géants',
    ending: 'La vallée brille. De loin, on dirait une ville qui se tient droite.',
    kinds: ['village', 'boss'],
  },
  {
    name: 'Ce que cachait le gel',
    task: 'Récolter les filons et chasser les créatures',
    ending: 'Le gel recule, un peu vexé.',
    kinds: ['resource', 'creature'],
  },
  {
    name: 'Le dernier inventaire',
    task: 'Fouiller les ruines et escorter les convois',
    ending: 'Tout est compté. Il manque une cuillère, et c’est un bon chiffre.',
    kinds: ['ruins', 'convoy'],
  },
];
