/** The phone's tabs, its destinations in the main front, and texts that several screens share. */
import type { Tab } from './phone.ts';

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

/** What the main front's map opens for them, in its own words; the others show the map. */
export const mapTargets: Record<string, string> = {
  gather: 'near',
  msRadar: 'near',
  msTitan: 'defense',
  front: 'tarrowen',
  capture: 'tarrowen',
  pzVisits: 'allies',
};

/** Dialogs that fights and details lead back to: opening one that is on the trail returns to it. */
export const arenaParents = ['lgHome', 'spHome', 'spItems', 'lrHero', 'lrHall', 'ftHome'];

/** The four headquarters missions; each key is an action, a command type and the label of its controls. */
export const missionNames: Record<'siege' | 'rally' | 'joinRally' | 'reinforce', Texts> = {
  siege: ['Attaquer en solo', 'Attack solo'],
  rally: ['Inviter mon alliance', 'Invite my alliance'],
  joinRally: ['Rejoindre le rassemblement', 'Join rally'],
  reinforce: ['Envoyer des renforts', 'Send reinforcements'],
};
