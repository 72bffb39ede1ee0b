/** Expeditions, inventory and shop. */

export interface EconomyState {
  season: number;
  /** From 0. */
  day: number;
  themes: { id: string; name: string; hue: number }[];
  theme: string;
  roles: string[];
  role: number;
  talents: string[];
  talent?: number;
  /** Of the talent, 0 to 3. */
  rank: number;
  talentAt: number;
  switchAt: number;
  /** Unlocked routes. */
  missions: { id: number; name: string; gold: number; merit: number }[];
  /** End of the shared rest. */
  ready: number;
  board: ContractBoard;
  field: ExpeditionRecord;
  relics: string[];
  /** Of the pass, 0 to 180. */
  xp: number;
  catchup: boolean;
  fastTimers: boolean;
  levels: Record<'tech' | 'hq' | 'mill' | 'barracks' | 'hospital' | 'foundry' | 'lab', number>;
  project: { end: number } | null;
  projects: { id: string; level: number; cost: number; minutes: number; reason: string }[];
  /** Sorties made. */
  total: number;
  commandXP: number;
  /** Of the pass, 0 to 60. */
  level: number;
  premium: boolean;
  stars: number;
  chests?: PassChest[];
  supplies?: SupplyCatalogue;
  /** End of the monthly offer. */
  until: number;
  offers: ShopOffer[];
  goods?: MarketGood[];
  orders?: { at: number; item: string; price: number }[];
  /** The eight latest simulated purchases. */
  receipts: { season: number; item: string; cents: number }[];
  spent: number;
}

interface ContractBoard {
  event: { name: string; story: string; relic: string };
  difficulties: { name: string; goal: number; gold: number; merit: number; cost: number }[];
  choice: number | null;
  done: boolean;
  orders: { name: string; goal: number; gold: number; merit: number }[];
  claimed: number[];
}

interface ExpeditionRecord {
  /** Actions counted for the contract, and for the orders. */
  progress: number;
  activity: number;
  studies: {
    id: string;
    name: string;
    rank: number;
    gold: number;
    merit: number;
    required: number;
    cost: number;
  }[];
  /** Of the command. */
  level: number;
  title: string;
  nextXP: number;
  minutes: number;
}

export interface PassChest {
  id: string;
  season: number;
  level: number;
  gold: number;
  stars: number;
  opened: boolean;
}

export interface SupplyCatalogue {
  items: Record<string, { name: string; description: string; count: number; chest: boolean }>;
  /** Items of the seven days. */
  calendar: string[];
  index: number;
  claimed: boolean;
  resetAt: number;
  stock: SupplyOffer[];
  guild: { id: number; name: string; level: number } | null;
  /** Identity of this quote, echoed by every supply order. */
  stamp: string;
  revision: number;
}

export interface SupplyOffer {
  /** "daily" or "guild", a hyphen and the item. */
  key: string;
  id: string;
  /** Of the alliance shop. */
  group: boolean;
  /** Alliance headquarters needed. */
  level: number;
  limit: number;
  used: number;
  price: number;
}

export interface ShopOffer {
  id: string;
  name: string;
  cents: number;
  hue: number;
  owned: boolean;
}

export interface MarketGood {
  id: 'food' | 'metal' | 'cores' | 'tickets';
  name: string;
  amount: number;
  price: number;
  limit: number;
  used: number;
  stamp: string;
}
