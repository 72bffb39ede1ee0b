/** Answers whose time the report counts, and accounts that a search finds. */
export const ANSWERS = 500;
export const FOUND = 20;
/** Hours for which an invitation is good, and hours of play for which a suspended player writes nothing. */
export const INVITED_HOURS = 24;
export const MUTED_HOURS = 24;

/** Words of the operations' selects, in their order. */
export const behaviours = {
  mixed: 'Répartition variée',
  casual: 'Occasionnel',
  regular: 'Régulier',
  intensive: 'Intensif',
  industrial: 'Industriel',
  scientist: 'Scientifique',
  explorer: 'Explorateur',
  conqueror: 'Conquérant',
  collaborative: 'Collaboratif',
  inactive: 'Inactif',
};

export const phases = {
  battle: 'Samedi · invasion',
  vote: 'Mercredi · choix du secours',
  orders: 'Vendredi · réservations',
  result: 'Dimanche · bilan',
  week: 'Nouveau chapitre',
};

export const decisions = {
  disconnect: 'Fermer ses sessions',
  block: 'Suspendre le compte',
  allow: 'Réactiver le compte',
};
