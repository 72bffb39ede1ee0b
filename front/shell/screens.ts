/** Which screens there are, who may open them, and what each is made of. */
import * as admin from '../admin/panel.ts';
import { briefing } from '../brief/panel.ts';
import * as economy from '../economy/panel.ts';
import { updateScreen } from '../frame/panel.ts';
import { tutorial } from '../guide/panel.ts';
import { icon } from '../kit/markup.ts';
import { flash } from '../kit/notice.ts';
import { profile } from '../profile/panel.ts';
import * as ranks from '../ranks/panel.ts';
import { worldChoice } from '../sign-in/worlds.ts';
import type { StateSnapshot } from '../snapshot.ts';
import * as social from '../social/panel.ts';
import * as war from '../war/panel.ts';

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

/** A page that was loaded so recently is not outdated, ms. */
const FRESH = 60_000;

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
    if (ready && (await isOutdated())) location.reload();
    else if (ready) flash('Écran indisponible. Vérifie ta connexion.', true);
  }
  underWay.delete(key);
}

/** A page that is older than its server asks for files that are gone; the present page knows the new ones. */
async function isOutdated(): Promise<boolean> {
  const { ok } = await fetch(location.pathname, { cache: 'no-store' }).catch(() => ({ ok: false }));
  return ok && performance.now() > FRESH;
}

const waiting = (key: string): string => `<p class="waiting" role="status">${icon(key)}Ouverture…</p>`;

/** The body of a screen. */
export function content(s: StateSnapshot, key: string): string {
  switch (key) {
    case 'update':
      return updateScreen(s.androidVersion);
    case 'brief':
      return briefing(s);
    case 'admin':
      return admin.render(s);
    case 'profile':
      return profile(s);
    case 'guide':
      return tutorial(s);
    case 'battles':
      return loaded.battles?.battles(s) ?? waiting(key);
    case 'map':
      return loaded.map ? loaded.map.render(s) + social.render(s, key) : waiting(key);
    case 'worlds':
      return worldChoice(s);
    case 'rank':
      return ranks.render(s);
    case 'war':
      return war.render(s);
    case 'expeditions':
    case 'shop':
    case 'inventory':
      return economy.render(s, key);
    default:
      return social.render(s, key);
  }
}
