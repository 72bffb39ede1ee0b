/**
 * The economy as it was when versions were still stored whole: what differs from it in them is what their administrators
 * had set. Never to be changed; today's prices stand in `content.ts`.
 */
export const FIRST_STANDARD = {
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
    { id: 'trails', name: 'Sentiers balisés', gold: 1, merit: 0, required: [3, 30, 75], cost: [40, 90, 160] },
    { id: 'tales', name: 'Récits de route', gold: 0, merit: 1, required: [6, 36, 90], cost: [50, 110, 190] },
    { id: 'relays', name: 'Relais marchands', gold: 2, merit: 0, required: [15, 60, 120], cost: [90, 180, 300] },
    { id: 'oath', name: 'Serment des guides', gold: 1, merit: 1, required: [24, 84, 150], cost: [120, 220, 360] },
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
    { id: 'ration', group: false, level: 0, limit: 3, price: 40 },
    { id: 'module', group: false, level: 0, limit: 1, price: 90 },
    { id: 'common', group: false, level: 0, limit: 2, price: 55 },
    { id: 'build', group: true, level: 1, limit: 3, price: 24 },
    { id: 'study', group: true, level: 1, limit: 3, price: 24 },
    { id: 'module', group: true, level: 2, limit: 1, price: 80 },
    { id: 'rare', group: true, level: 3, limit: 2, price: 108 },
    { id: 'epic', group: true, level: 5, limit: 1, price: 200 },
  ],
  goods: [
    { id: 'food', amount: 100, price: 20, limit: 5 },
    { id: 'metal', amount: 100, price: 25, limit: 5 },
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
