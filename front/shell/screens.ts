/** Which screens there are, who may open them, and what each is made of. */
import * as admin from '../admin/panel.ts';
import { briefing } from '../brief/panel.ts';
import * as economy from '../economy/panel.ts';
import { renewed } from '../frame/outdated.ts';
import { updateScreen } from '../frame/panel.ts';
import { tutorial } from '../guide/panel.ts';
import { has, plays } from '../kit/commander.ts';
import { icon } from '../kit/markup.ts';
import { flash } from '../kit/notice.ts';
import { profile } from '../profile/panel.ts';
import * as ranks from '../ranks/panel.ts';
import { worldChoice } from '../sign-in/worlds.ts';
import type { StateSnapshot } from '../snapshot.ts';
import * as society from '../social/panel.ts';
import { bindImpact } from '../war/impact.ts';
import { turnDay } from '../war/new-day.ts';
import { reach } from '../war/own-soldiers.ts';
import * as war from '../war/panel.ts';
import { lead } from './advice.ts';
import type { Send } from './sync.ts';

const PLAYER_KEYS = [
  'city',
  'map',
  'war',
  'alliance',
  'chat',
  'brief',
  'battles',
  'expeditions',
  'inventory',
  'shop',
  'rank',
  'guide',
];

/** The screens of a signed-in user; the first is where they start. */
export const screenKeys = ({ player, admin }: StateSnapshot): string[] => [
  ...(player ? PLAYER_KEYS : ['worlds']),
  'profile',
  'update',
  ...(admin ? ['admin'] : []),
];

/** The screen that the address asks for, as far as this visitor may open it. */
export function chooseScreen(s: StateSnapshot, hash = location.hash.slice(1)): string {
  if (!s.user) return hash === 'register' || hash === 'recover' ? hash : 'login';
  const keys = screenKeys(s);
  return keys.includes(hash) ? hash : keys[0]!;
}

/** The map and the films of sieges are large, so they come when their screen is first opened. */
const loaders = {
  async map() {
    const [settling, panel, binding] = await Promise.all([
      import('../world/map/settle.ts'),
      import('../world/map/panel.ts'),
      import('../world/map/binding.ts'),
    ]);
    return { ...settling, ...panel, ...binding };
  },
  async battles() {
    const [panel, film] = await Promise.all([import('../world/siege/panel.ts'), import('../world/siege/film.ts')]);
    return { ...panel, ...film };
  },
};
type Loaded = { [K in keyof typeof loaders]?: Awaited<ReturnType<(typeof loaders)[K]>> };

export const loaded: Loaded = {};
const underWay = new Map<string, Promise<object>>();

/** Fetches what a screen needs; `ready` is called once it has come. */
export async function load(key: string, ready?: () => void): Promise<void> {
  if (!(key in loaders) || key in loaded) return;
  try {
    const fetching = underWay.get(key) ?? loaders[key as keyof typeof loaders]();
    underWay.set(key, fetching);
    Object.assign(loaded, { [key]: await fetching });
    ready?.();
  } catch {
    if (ready && !(await renewed())) flash('Écran indisponible. Vérifie ta connexion.', true);
  }
  underWay.delete(key);
}

const waiting = (key: string): string => `<p class="waiting" role="status">${icon(key)}Ouverture…</p>`;

/**
 * A screen: its body, and what makes that live. The steps come in this order, since whatever a step draws must stand
 * before the next one puts back what the player had opened, typed and scrolled there.
 */
interface Screen {
  body(s: StateSnapshot): string;
  /** Before its markup is built: takes a new snapshot. */
  settle?(s: StateSnapshot): void;
  /** Its markup stands. */
  bind?(root: HTMLElement, s: StateSnapshot, send: Send): void;
  /** Disclosures are open again. */
  unfolded?(root: HTMLElement): void;
  /** Fields have their values again. */
  filled?(root: HTMLElement, s: StateSnapshot): void;
  /** Scrolls and focus are back; `reset` names the order that was just accepted, `isNew` a screen that was just opened. */
  shown?(root: HTMLElement, s: StateSnapshot, reset?: string | true, isNew?: boolean): void;
}

const economic = (key: string): Screen => ({ body: (s) => economy.render(s, key), shown: economy.shown });
const social = (key: string): Screen => ({ body: (s) => society.render(s, key), shown: society.bindSocial });

const screens: Record<string, Screen> = {
  /** Its own page lies over everything. */
  city: { body: () => '' },
  map: {
    body: (s) => (loaded.map ? (plays(s) ? loaded.map.render(s) : '') + society.render(s, 'map') : waiting('map')),
    settle: (s) => plays(s) && loaded.map?.settle(s),
    bind: (root, s, send) => plays(s) && loaded.map?.bind(root, s, send),
  },
  war: {
    body: war.render,
    filled: (root, s) => s.war && bindImpact(root, s.war),
    shown(root, s, reset) {
      if (!has(s, 'war')) return;
      if (reset === 'war.play') reach(root, s.war);
      turnDay(root, s, () => lead(root));
    },
  },
  alliance: social('alliance'),
  chat: social('chat'),
  brief: { body: (s) => (has(s, 'player', 'war', 'brief') ? briefing(s) : '') },
  battles: {
    body: (s) => loaded.battles?.battles(s) ?? waiting('battles'),
    unfolded: (root) => loaded.battles?.bindBattles(root),
  },
  expeditions: economic('expeditions'),
  inventory: economic('inventory'),
  shop: economic('shop'),
  rank: { body: ranks.render, bind: ranks.bind },
  guide: { body: tutorial },
  worlds: { body: worldChoice },
  profile: { body: profile },
  update: { body: (s) => updateScreen(s.androidVersion) },
  admin: { body: admin.render, bind: admin.bind },
};

/** Those who are signed out have a form, which needs no more than its markup. */
export const screenOf = (key: string): Screen | undefined => (Object.hasOwn(screens, key) ? screens[key] : undefined);

/** The body of a screen. */
export const content = (s: StateSnapshot, key: string): string => screenOf(key)?.body(s) ?? '';
