/** What simulated commanders say. "#" stands for one of their lands, or for a newcomer's name. */

export const WORLD_LINES = [
  'La nuit a été calme. Trop calme, dit ma cuisinière.',
  'Quelqu’un a vu mon caribou ? Il répond au nom de Gérard.',
  'Les pistes du nord sont praticables ce matin.',
  'Un convoi est passé sous mes murs. Ils ont laissé des biscuits.',
  'Merci à celui qui a rallumé la balise du gué.',
  'Mon laboratoire sent le caramel. Personne ne sait pourquoi.',
  'Qui garde la capitale cette semaine ?',
  'Le loup de givre a repris la même route qu’hier.',
  'Premier village aidé aujourd’hui, ils offrent la soupe.',
  'Les mines tournent bien, il manque surtout des bras.',
  'Je cherche une alliance qui aime les promenades lentes.',
  'Avis aux voisins : mes soldats rentrent par la route de l’ouest, ne tirez pas.',
  'Trois relais allumés sur la carte ce soir, c’est beau.',
  'On tient le secteur #. Visites possibles, sans catapulte.',
  'Le secteur # cherche toujours un nom à la hauteur.',
  'Ma garnison du secteur # s’ennuie. C’est bon signe.',
  'Un géant a éternué près des ruines. Prenez un parapluie.',
  'J’ai fini la route des sondeurs. Mes bottes aussi sont finies.',
  'Bonjour à tous ceux qui se lèvent maintenant.',
  'Les varrows brillaient bizarrement cette nuit.',
  'Quelqu’un échange de la patience contre du métal ?',
  'Petit conseil : éclairez vos pistes avant de marcher.',
] as const;

/**
 * One "#" at most in a line: the first is replaced by the id of a land the alliance holds, and the
 * repeat check compares just the text before and after it. An alliance without lands gets only the
 * lines that have none, 8 of these 12. A line also rests if it is among the room's last floor(0.6
 * × 12) = 7 messages or was written within a day; when none is left, nothing is said.
 */
export const ALLIANCE_LINES = [
  'J’ai versé ma part au trésor.',
  'Qui peut envoyer une équipe au relais ?',
  'La garnison du secteur # a mangé toutes les réserves de pâté.',
  'Je regarde le secteur # ce soir, il manque quelques soldats.',
  'On vise le prochain niveau du QG ?',
  'Mes soldats sont rentrés, ils repartent bientôt.',
  'Belle journée pour la réserve.',
  'Je peux aider quelqu’un, il me reste un peu d’or.',
  'Pensez aux fortifications du secteur #.',
  'Qui veut marcher avec moi ce soir ?',
  'Les voisins bougent près du secteur #. À surveiller.',
  'Merci pour le coup de main d’hier.',
] as const;

/** To a question, and to anything else. */
export const ANSWERS = [
  'Bonne question. Je regarde la carte.',
  'Ça dépend du temps qu’il reste. Je dirais oui.',
  'Pas sûr, mais je te suis.',
  'Demande aussi aux autres, moi je suis partant.',
  'Oui, dès que mes soldats sont rentrés.',
  'Je ne sais pas encore. Ce soir peut-être.',
] as const;

/**
 * Posted as they stand, so a "#" here would show up in the room. Only the last floor(0.6 × 7) = 4
 * messages rule lines out, so at least three remain to pick from.
 */
export const REPLIES = [
  'Bien reçu.',
  'Ça marche pour moi.',
  'D’accord, je m’organise.',
  'Bien vu.',
  'Je note.',
  'On est avec toi.',
  'Compte sur moi.',
] as const;

/**
 * Here "#" is the newcomer's name. A greeting counts as used whatever name it carried, so four
 * arrivals greeted within a day use up the list and a fifth gets none.
 */
export const GREETINGS = [
  'Bienvenue, # !',
  'Salut #, content de te voir avec nous.',
  'Bonjour #. Le thé est chaud, les cartes sont sur la table.',
  '# ! Installe-toi, on te montre le relais.',
] as const;
