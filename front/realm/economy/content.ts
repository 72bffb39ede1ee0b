import { ALLIANCE_SHARE } from '../../economy/tables.ts';
import type { CityStocks, MarketGood } from '../../snapshot.ts';
import { type Checks, since, text, whole } from '../checks.ts';
import { insert, list, type Realm, remember, remove, type Row } from '../record.ts';
import { must } from '../refusal.ts';
import { type Changes, changesTo, isChanges, withChanges } from './changes.ts';
import { FIRST_STANDARD } from './first-standard.ts';

/** Prices, rewards and limits: what an administrator may tune. Which entries there are belongs to the rules. */
interface EconomyContent {
  /** Minutes that the troop rests after a sortie. */
  rest: number;
  /** Reward of a sortie by route, before any bonus. */
  routes: { gold: number; merit: number }[];
  difficulties: { name: string; goal: number; gold: number; merit: number; cost: number }[];
  orders: { name: string; goal: number; gold: number; merit: number }[];
  /** Gold and merit a rank; pass experience and price of each rank. */
  studies: { id: string; name: string; gold: number; merit: number; required: number[]; cost: number[] }[];
  chests: Record<ChestId, Contents>;
  /** The shop's items. Those of a `group` cost what the alliance's share divides (`ALLIANCE_SHARE`). */
  stock: { id: ItemId; group: boolean; level: number; limit: number; price: number }[];
  goods: { id: MarketGood['id']; amount: number; price: number; limit: number }[];
  /** Simulated prices. */
  offers: { id: string; cents: number }[];
}

export type ToolId = keyof CityStocks['itemTargets'] | 'ration';
export type ChestId = 'common' | 'rare' | 'epic';
export type ItemId = ToolId | ChestId;

export interface Contents {
  gold: number;
  tickets: number;
  ration: number;
  module: number;
}

export const STANDARD: EconomyContent = {
  rest: 10,
  routes: [
    { gold: 7, merit: 1 },
    { gold: 7, merit: 2 },
    { gold: 6, merit: 4 },
    { gold: 10, merit: 2 },
    { gold: 9, merit: 3 },
    { gold: 11, merit: 2 },
  ],
  difficulties: [
    { name: 'Ronde', goal: 4, gold: 25, merit: 3, cost: 5 },
    { name: 'Expédition', goal: 8, gold: 65, merit: 8, cost: 15 },
    { name: 'Grande traversée', goal: 14, gold: 140, merit: 18, cost: 40 },
  ],
  orders: [
    { name: 'Ouvrir la route', goal: 2, gold: 8, merit: 1 },
    { name: 'Tenir la cadence', goal: 5, gold: 15, merit: 2 },
    { name: 'Finir la journée', goal: 10, gold: 30, merit: 4 },
  ],
  studies: [
    { id: 'trails', name: 'Sentiers balisés', gold: 1, merit: 0, required: [3, 30, 90], cost: [40, 110, 400] },
    { id: 'tales', name: 'Récits de route', gold: 0, merit: 1, required: [6, 42, 120], cost: [50, 130, 450] },
    { id: 'relays', name: 'Relais marchands', gold: 2, merit: 0, required: [15, 66, 150], cost: [90, 220, 650] },
    { id: 'oath', name: 'Serment des guides', gold: 1, merit: 1, required: [24, 96, 174], cost: [120, 280, 800] },
  ],
  chests: {
    common: { gold: 20, tickets: 0, ration: 1, module: 0 },
    rare: { gold: 35, tickets: 1, ration: 1, module: 0 },
    epic: { gold: 60, tickets: 2, ration: 0, module: 1 },
  },
  stock: [
    { id: 'epic', group: false, level: 0, limit: 1, price: 220 },
    { id: 'build', group: false, level: 0, limit: 3, price: 30 },
    { id: 'study', group: false, level: 0, limit: 3, price: 30 },
    { id: 'ration', group: false, level: 0, limit: 3, price: 4 },
    { id: 'module', group: false, level: 0, limit: 1, price: 90 },
    { id: 'common', group: false, level: 0, limit: 2, price: 23 },
    { id: 'build', group: true, level: 1, limit: 3, price: 24 },
    { id: 'study', group: true, level: 1, limit: 3, price: 24 },
    { id: 'module', group: true, level: 2, limit: 1, price: 80 },
    { id: 'rare', group: true, level: 3, limit: 2, price: 80 },
    { id: 'epic', group: true, level: 5, limit: 1, price: 200 },
  ],
  goods: [
    { id: 'food', amount: 2000, price: 20, limit: 5 },
    { id: 'metal', amount: 2000, price: 25, limit: 5 },
    { id: 'cores', amount: 5, price: 60, limit: 2 },
    { id: 'tickets', amount: 2, price: 95, limit: 1 },
  ],
  offers: [
    { id: 'welcome', cents: 199 },
    { id: 'month', cents: 499 },
    { id: 'city', cents: 299 },
    { id: 'army', cents: 299 },
    { id: 'portrait', cents: 299 },
    { id: 'light', cents: 399 },
    { id: 'set', cents: 999 },
    { id: 'pass', cents: 999 },
  ],
};

/** A version that an administrator has saved; the newest counts. */
interface Balance extends Row {
  at: number;
  /** Only what the administrator has set, so that everything else follows the standard. */
  changes: Changes;
}

export interface CommonTables {
  balances: Balance;
}

export const commonTables: Checks<CommonTables> = {
  balances: {
    at: whole,
    // The first versions held a whole content.
    changes: since(isChanges, ({ content }) => changesTo(content, FIRST_STANDARD)),
  },
};

/** Versions that administrators see. One more is kept, so that each can be taken back. */
export const VERSIONS_SHOWN = 20;
const MOST = 1_000_000;
const LONGEST = 60;

/** Numbers that mean something only from 1 on. */
const POSITIVE = /^(rest|goal|limit|price|amount)$/;

/** The first place that differs from the standard in more than its numbers and names. */
function difference(value: unknown, model: unknown, place: string): string {
  const key = place.split('.').at(-1)!;
  if (typeof model === 'number') {
    const least = POSITIVE.test(key) ? 1 : 0;
    return whole(value) && value >= least && value <= MOST ? '' : `${place} : nombre entier de ${least} à ${MOST}`;
  }
  if (key === 'name') return text(value) && value.trim() && value.length <= LONGEST ? '' : `${place} : nom attendu`;
  if (typeof model !== 'object' || model === null) return value === model ? '' : `${place} : ${model} attendu`;
  if (typeof value !== 'object' || value === null || Array.isArray(value) !== Array.isArray(model)) {
    return `${place} : ${Array.isArray(model) ? 'liste attendue' : 'objet attendu'}`;
  }
  const names = Object.keys(model);
  const stranger = Object.keys(value).find((name) => !names.includes(name));
  if (stranger !== undefined) return `${place}.${stranger} : champ inconnu`;
  for (const name of names) {
    const inner = Object.hasOwn(value, name) ? (value as Record<string, unknown>)[name] : undefined;
    const found = difference(inner, (model as Record<string, unknown>)[name], `${place}.${name}`);
    if (found) return found;
  }
  return '';
}

/** What is wrong with a content, in words for the administrator; empty when it can be used. */
export function faultOf(value: unknown): string {
  const found = difference(value, STANDARD, 'économie');
  if (found) return found;
  const { chests, stock, studies, difficulties } = value as EconomyContent;
  for (const { id, group, price } of stock) {
    if (group && price % ALLIANCE_SHARE) return `${id} : prix d’alliance divisible par ${ALLIANCE_SHARE} attendu`;
    // Otherwise gold could be bought with gold.
    if (Object.hasOwn(chests, id) && chests[id as ChestId].gold >= price)
      return `${id} : le coffre vaut plus que son prix`;
  }
  const steep = studies.find(({ required }) => required.some((xp, rank) => xp < (required[rank - 1] ?? 0)));
  if (steep) return `${steep.id} : expérience croissante attendue`;
  const cheap = difficulties.find(({ gold, cost }) => cost > gold);
  return cheap ? `${cheap.name} : le coût dépasse la prime` : '';
}

/** Versions that can be looked at again, the newest last. */
export const balances = (realm: Realm): readonly Readonly<Balance>[] => list(realm.common, 'balances');

/** Grows with every version that is saved; 0 is the standard. */
export const contentRevision = (realm: Realm): number => balances(realm).at(-1)?.id ?? 0;

/** The standard with a version's changes, and the items that had to stay as the standard has them. */
const version = (realm: Realm, id: number) =>
  remember(realm.common, `economy ${id}`, ['balances'], () =>
    withChanges(STANDARD, realm.common.balances[id]?.changes ?? {}, (content) => !faultOf(content)),
  );

/** What counts now, or what a version would make of it. */
export const contentOf = (realm: Realm, id = contentRevision(realm)): Readonly<EconomyContent> =>
  version(realm, id).content;

/** What an administrator has set and this version of the game cannot take, such as gold that would buy more gold. */
export const refusedItems = (realm: Realm): readonly string[] => version(realm, contentRevision(realm)).refused;

/** Saves a version that an administrator has written, or says what is wrong with it. */
export function balance(realm: Realm, time: number, revision: number, written: string): void {
  must(revision === contentRevision(realm), 'Quelqu’un a enregistré une autre version. Recharge l’éditeur.');
  let content: unknown;
  try {
    content = JSON.parse(written);
  } catch {
    must(false, 'Ce texte n’est pas du JSON.');
  }
  const found = faultOf(content);
  must(!found, found);
  insert(realm.common, 'balances', { at: time, changes: changesTo(content, STANDARD) });
  const old = balances(realm);
  if (old.length > VERSIONS_SHOWN + 1) remove(realm.common, 'balances', old[0]!.id);
}
