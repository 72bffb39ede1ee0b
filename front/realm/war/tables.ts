/** A week of the war is a chapter of the season's story. */
export interface Chapter {
  /** Caption of its picture, and headline. */
  title: string;
  /**
   * A second heading beside the title. The view sends it as the field `chapter`, while `title` and
   * `story` keep their own names, so whoever renames one of the three must follow it through the
   * state that players receive.
   */
  name: string;
  /**
   * Shown from the first day to the last of its week without change. What develops from day to day
   * comes from the journal and from the outcome of the choice, so this text must still hold true
   * on Sunday, whatever the world has voted.
   */
  story: string;
  /** Lines that Tuesday, Thursday and Sunday add. */
  journal: readonly [string, string, string];
  /** A choice for everybody; from Friday on the story tells what the majority wanted. */
  choices: readonly [Choice, Choice];
  /**
   * The view sends this name only before Saturday and only if the world has a campaign. It goes
   * with the campaign's hits and a target worked out from the world's base, so no strength is kept
   * here.
   */
  boss: string;
  /** Saturday's objectives: relay, gate, fort and capital. */
  objectives: readonly [string, string, string, string];
  /** The sector that the map marks. */
  landmark: { territory: number; name: string };
}

/**
 * One of two options, told apart by position alone: votes are counted in a pair of numbers, index
 * 0 for the first option and 1 for the second. Swapping the two in a week that has begun would
 * hand each one the votes of the other.
 */
interface Choice {
  /**
   * Stands directly before its number of votes in the journal, as in "Répondre au signal 12,
   * Éteindre les lampes 9", so it should stay short and carry no full stop.
   */
  label: string;
  /**
   * Told as something that has happened, for it enters the journal only once voting is over. With
   * 12 votes to 9 the first option's outcome appears; with 9 to 9 as well, since the second needs
   * strictly more. Without a single vote neither is told.
   */
  outcome: string;
}

/**
 * Objectives keep the order relay, gate, fort, capital in each chapter, because the view pairs
 * them by index with OBJECTIVE_SECTORS. Index 2 is "Fort Lanterne" in the first chapter and "Fort
 * des Bornes" in the second, yet both stand on sector 313: a chapter renames the places and does
 * not move them. Only the landmark has a territory of its own, and it may coincide with an
 * objective, as 263 does in the fourth chapter. The texts use the typographic apostrophe, which,
 * unlike the straight one, does not end a string in single quotes.
 */
export const CHAPTERS: readonly Chapter[] = [
  {
    title: 'Une étoile de trop',
    name: 'Le premier signal',
    story:
      'Cette nuit, le radar d’Ise a compté une étoile de plus que d’habitude. Elle tourne, elle bourdonne, et l’herbe dessous devient violette. Les anciens l’appellent la varrow.',
    journal: [
      'Mardi, les poules du refuge ont pondu des œufs phosphorescents. Délicieux, paraît-il.',
      'Jeudi, le signal a répondu. Il répète notre propre question, avec un léger accent.',
      'Dimanche, l’étoile brille toujours, mais elle sait maintenant qu’on la regarde.',
    ],
    choices: [
      { label: 'Répondre au signal', outcome: 'Le monde a répondu au signal. Quelqu’un a souri, là-haut ou en bas.' },
      { label: 'Éteindre les lampes', outcome: 'Le monde a éteint ses lampes. On a très bien entendu les grillons.' },
    ],
    boss: 'Le Veilleur creux',
    objectives: ['Relais du Guet', 'Porte des Pins', 'Fort Lanterne', 'Observatoire'],
    landmark: { territory: 238, name: 'Le grand radar' },
  },
  {
    title: 'Les camions du soir',
    name: 'La longue route',
    story:
      'Les villages du bord de la varrow partent avec leurs chapeaux et une seule horloge. Le convoi avance tant que la route reste claire. Chaque foyer contenu lui rend une heure.',
    journal: [
      'Mardi, le troisième camion a retrouvé le deuxième, qui cherchait le premier.',
      'Jeudi, une fanfare s’est formée dans la benne. Elle connaît un morceau et demi.',
      'Dimanche, tout le monde est arrivé. L’horloge aussi, avec vingt minutes d’avance.',
    ],
    choices: [
      { label: 'Passer par le col', outcome: 'Le convoi a pris le col. La vue valait les virages.' },
      { label: 'Longer la rivière', outcome: 'Le convoi a longé la rivière. Les bottes sèchent encore.' },
    ],
    boss: 'Le Mangeur de bornes',
    objectives: ['Relais du Col', 'Porte des Saules', 'Fort des Bornes', 'Dernière halte'],
    landmark: { territory: 262, name: 'La tête du convoi' },
  },
  {
    title: 'Un cristal sous cloche',
    name: 'Ce que dit la lumière',
    story:
      'Au laboratoire, un éclat de varrow pousse sous une cloche dorée. Il grandit quand on se dispute et rapetisse quand on s’entraide. La science en est un peu gênée.',
    journal: [
      'Mardi, l’éclat a perdu un centimètre pendant la vaisselle commune.',
      'Jeudi, il a repris deux centimètres. Il y avait débat sur la vaisselle.',
      'Dimanche, la méthode est publiée : un cristal, deux métiers, beaucoup de thé.',
    ],
    choices: [
      { label: 'Étudier le cristal', outcome: 'Le cristal est resté sous sa cloche. Il a appris à compter.' },
      { label: 'Le rendre à la terre', outcome: 'Le cristal est reparti sous la terre. Un pommier y pousse déjà.' },
    ],
    boss: 'L’Écho de verre',
    objectives: ['Relais des Fioles', 'Porte Dorée', 'Fort du Prisme', 'Grande coupole'],
    landmark: { territory: 264, name: 'Le laboratoire' },
  },
  {
    title: 'Des soldats dans la porte',
    name: 'L’autre côté',
    story:
      'La varrow est une porte, et quelqu’un la garde. Les soldats d’en face portent nos chansons, un ton plus bas. Ils disent que c’est nous qui avons ouvert.',
    journal: [
      'Mardi, un ballon a traversé la porte. Il est revenu regonflé.',
      'Jeudi, les deux camps ont comparé leurs cartes. Elles se plient de la même façon.',
      'Dimanche, la porte est restée entrouverte. Il y a un courant d’air.',
    ],
    choices: [
      { label: 'Parler aux gardes', outcome: 'Les gardes ont parlé. Ils ont surtout demandé la recette du pain.' },
      { label: 'Barrer le passage', outcome: 'Le passage est barré. Un écriteau poli l’explique des deux côtés.' },
    ],
    boss: 'Le Portier sans clé',
    objectives: ['Relais du Seuil', 'Porte Jumelle', 'Fort du Reflet', 'Cœur de la porte'],
    landmark: { territory: 263, name: 'La grande porte' },
  },
  {
    title: 'Au milieu de la toile',
    name: 'La Tisseuse',
    story:
      'Au fond de la varrow, quelqu’un tisse. Chaque fil relie un foyer à un autre. Coupez les bons, et toute la toile se détend. Coupez les mauvais, et elle s’en aperçoit.',
    journal: [
      'Mardi, un fil a été suivi jusqu’au bout. Il tenait une chaussette.',
      'Jeudi, la toile a vibré toute la nuit. C’était presque une valse.',
      'Dimanche, la Tisseuse a changé de motif. On y reconnaît nos toits.',
    ],
    choices: [
      { label: 'Suivre le fil d’or', outcome: 'Le fil d’or mène à la capitale. Il en est même parti.' },
      { label: 'Couper le fil noir', outcome: 'Le fil noir est coupé. Il servait à tenir l’hiver.' },
    ],
    boss: 'La Fileuse de nuit',
    objectives: ['Relais du Fuseau', 'Porte de Soie', 'Fort des Mailles', 'Le grand métier'],
    landmark: { territory: 288, name: 'Le nœud de la toile' },
  },
  {
    title: 'Les drapeaux du matin',
    name: 'Le retour',
    story:
      'La varrow pâlit. Les familles rentrent, les cheminées fument, et il reste une semaine pour décider de ce que la saison laissera à la suivante.',
    journal: [
      'Mardi, trois maisons ont retrouvé leur porte. Une quatrième a pris celle d’à côté.',
      'Jeudi, on a dressé la table pour deux mondes. Il manquait des chaises.',
      'Dimanche, la saison s’achève. Quelqu’un laisse une lampe allumée, au cas où.',
    ],
    choices: [
      { label: 'Inviter l’autre monde', outcome: 'L’autre monde est venu. Il a apporté le dessert.' },
      { label: 'Réparer les toits', outcome: 'Les toits sont réparés. On entend moins bien la pluie.' },
    ],
    boss: 'La Dernière Ombre',
    objectives: ['Relais du Matin', 'Porte des Familles', 'Fort des Drapeaux', 'Place du Retour'],
    landmark: { territory: 213, name: 'La colline aux drapeaux' },
  },
];

/**
 * The three texts serve different moments: the label while people vote, the relic as a thing that
 * is kept, the memory in the season after. A campaign refers to its heritage by index, so the
 * position of an entry is part of what is stored, and a negative index means that there is none.
 */
export interface Legacy {
  /**
   * Shown with its votes to whoever has voted for a legacy. The journal line names exactly two
   * options, so a third entry in the list it reads would get no mention there.
   */
  label: string;
  /**
   * A noun phrase without an article, unlike the label, which is an action, and the memory, which
   * is a full sentence.
   */
  relic: string;
  /**
   * The view looks this up with the content of the week one season earlier, not with the present
   * one. It therefore has to speak of the season as past and make sense to somebody who was not
   * there.
   */
  memory: string;
}

/** What a season can leave to the next: everybody's choice in its last week, and a relic for ever. */
export const LEGACIES: readonly Legacy[] = [
  {
    label: 'Léguer la carte des failles',
    relic: 'Carte des failles',
    memory: 'La saison passée a laissé sa carte des failles. Les marges sont pleines de conseils contradictoires.',
  },
  {
    label: 'Léguer la lampe du refuge',
    relic: 'Lampe du refuge',
    memory: 'La saison passée a laissé la lampe du refuge. Elle s’allume quand quelqu’un rentre tard.',
  },
];

/** The day's operations by job, one set a weekday. */
export const JOBS: readonly (readonly [string, string, string])[] = [
  ['Baliser les premiers foyers', 'Soigner les quartiers touchés', 'Ravitailler les équipes'],
  ['Tendre les cordons de lampes', 'Purifier les puits', 'Porter la soupe aux guetteurs'],
  ['Marquer les routes sûres', 'Brûler les cristaux noirs', 'Charger les caisses du refuge'],
  ['Planter les balises hautes', 'Apaiser les créatures', 'Réparer les camions'],
  ['Fermer les derniers passages', 'Nettoyer la varrow centrale', 'Remplir les réserves de samedi'],
];

/**
 * Only the name. Whether a world has its technology is worked out from the campaign and the base
 * of that world, so changing this text changes nothing about when it is reached.
 */
export const TECHNOLOGY = 'Balises à cristaux';

/** Where Saturday's objectives stand on the map, in their order. */
export const OBJECTIVE_SECTORS = [213, 265, 313, 263] as const;
