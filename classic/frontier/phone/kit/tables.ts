/** The phone's tabs, its destinations in the main front, and texts that several screens share. */
import type { Resource, Tab } from './state.ts';

type Texts = [fr: string, en: string];

export const tabs: Record<Tab, Texts> = {
  base: ['Base', 'Base'],
  world: ['Monde', 'World'],
  heroes: ['Héros', 'Heroes'],
  alliance: ['Alliance', 'Alliance'],
  season: ['Saison', 'Season'],
};

const pages: Record<string, string[]> = {
  map: [
    'world',
    'capture',
    'gather',
    'defend',
    'front',
    'intel',
    'stronghold',
    'twMarkers',
    'twWorld',
    'pvHome',
    'pzVisits',
    'twConvoy',
    'twPaths',
    'msRadar',
    'msTitan',
  ],
  chat: ['twRoom'],
  alliance: ['alliance', 'aiRecruit', 'pgAid', 'twCommand', 'twDiplomacy'],
  war: ['season', 'twStorm', 'duHome'],
  guide: ['firstSteps', 'gdManual'],
  brief: ['caHome'],
};

/** Tabs, dialogs and actions that the main front replaces by a page of its own. */
export const destinations: Record<string, string> = Object.fromEntries(
  Object.entries(pages).flatMap(([page, ids]) => ids.map((id) => [id, page])),
);

/** Dialogs that fights and details lead back to: opening one that is on the trail returns to it. */
export const arenaParents = ['lgHome', 'spHome', 'spItems', 'lrHero', 'lrHall', 'ftHome'];

export const resources: Record<Resource, Texts> = {
  food: ['Vivres', 'Food'],
  metal: ['Métal', 'Metal'],
  cores: ['Noyaux', 'Cores'],
  troops: ['Troupes', 'Troops'],
};

/** Headings of the shell's own dialogs; those of buildings, heroes, deployment and help depend on the moment. */
export const headings: Record<string, Texts> = {
  rrDetail: ['Portes et pouvoirs', 'Gates and powers'],
  laneResult: ['Bilan du combat', 'Battle results'],
  command: ['Commandement', 'Command'],
  treasury: ['Ressources', 'Resources'],
  firstSteps: ['Premiers pas', 'Getting started'],
  mailbox: ['Messages et récompenses', 'Messages and rewards'],
  cohesion: ['Cohésion', 'Cohesion'],
  archive: ['Combats à revoir', 'Battle replays'],
  front: ['Guerre des bases', 'Base warfare'],
  stronghold: ['Quartier général', 'Headquarters'],
  reports: ['Rapports', 'Reports'],
  operations: ['Opérations', 'Operations'],
  buildings: ['Ville et bâtiments', 'City and buildings'],
  army: ['Armée', 'Army'],
  science: ['Laboratoire', 'Laboratory'],
  intel: ['Secteur', 'Sector'],
  powersHelp: ['Pouvoirs des héros', 'Hero powers'],
  teamEditor: ['Composer une armée', 'Build a squad'],
  bonds: ['Liens entre héros', 'Hero bonds'],
  odds: ['Tirages et fragments', 'Draws and shards'],
  reveal: ['Recrutement', 'Recruitment'],
  dailies: ['Événements du jour', 'Daily events'],
  gdManual: ['Guide du commandant', 'Commander guide'],
  leaveGroup: ['Quitter ton alliance ?', 'Leave your alliance?'],
  abandon: ['Abandonner cet assaut ?', 'Abandon assault?'],
};

/** March kinds as the operations strip names them; a convoy's name depends on its side. */
export const orders: Record<string, Texts> = {
  freight: ['Livraison', 'Delivery'],
  intercept: ['Interception', 'Intercept'],
  cityWait: ['Mobilisation', 'Mobilizing'],
  cityMarch: ['Vers la ville', 'To city'],
  cityFight: ['Bataille de ville', 'City battle'],
  breach: ['Vers la brèche', 'To the breach'],
  bastion: ['Au bastion', 'At bastion'],
  signal: ['Signal', 'Signal'],
  survey: ['Analyse', 'Survey'],
  hunt: ['Chasse', 'Hunt'],
  attack: ['Marche', 'March'],
  return: ['Retour', 'Return'],
  gather: ['Collecte', 'Gather'],
  harvest: ['Récolte', 'Harvest'],
  rally: ['Rassemblement', 'Rally'],
  siege: ['En route', 'Marching'],
  assault: ['Siège', 'Siege'],
  reinforce: ['Renforts', 'Reinforcing'],
  guard: ['Garnison', 'Garrison'],
};

/** The four headquarters missions; each key is an action, a command type and the label of its controls. */
export const missionNames: Record<'siege' | 'rally' | 'joinRally' | 'reinforce', Texts> = {
  siege: ['Attaquer en solo', 'Attack solo'],
  rally: ['Inviter mon alliance', 'Invite my alliance'],
  joinRally: ['Rejoindre le rassemblement', 'Join rally'],
  reinforce: ['Envoyer des renforts', 'Send reinforcements'],
};
