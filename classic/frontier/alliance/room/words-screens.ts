/** What posts, their states and the computers' answers are called. */
import { t } from '../../phone/kit/text.ts';
import { markerStyle, type PostKind, type PostStatus, type ReplyCode } from './rules.ts';
import { isPlan } from './tables.ts';

/**
 * The order matters: pairs are spread straight into `t`, which takes French first and English
 * second.
 */
type Texts = readonly [fr: string, en: string];

/**
 * The `Record` type makes a new post kind fail to compile until it has a name here. The three
 * plans are named here as well, since they are posts too.
 */
const KINDS: Record<PostKind, Texts> = {
  note: ['Message', 'Message'],
  guard: ['Défendre mon QG', 'Defend my HQ'],
  rally: ['Rejoindre le groupe', 'Join the rally'],
  hold: ['Défendre', 'Defend'],
  advance: ['Conquérir', 'Conquer'],
  meet: ['Rassemblement', 'Meet here'],
  capture: ['Prendre ce secteur', 'Take this sector'],
  aid: ['Accélérer une tâche', 'Help with a task'],
  city: ['Opération de ville', 'City operation'],
};
/**
 * The empty state and `open` have no text; `stateName` must catch both before it looks here.
 */
const STATES: Record<Exclude<PostStatus, '' | 'open'>, Texts> = {
  old: ['Ancienne carte · repère expiré', 'Previous map · marker expired'],
  closed: ['Demande fermée', 'Request closed'],
  done: ['Secteur allié', 'Friendly sector'],
  ended: ['Appel terminé', 'Call ended'],
  expired: ['Délai écoulé', 'Timed out'],
};
/**
 * Keyed by reply code, not by post kind: `guard` here says that help is on its way, while in
 * `KINDS` it is the request.
 */
const REPLIES: Record<ReplyCode, Texts> = {
  guard: ['Renforts engagés', 'Reinforcements committed'],
  rally: ['Groupe rejoint', 'Joined the rally'],
  capture: ['Marche engagée', 'March dispatched'],
  busy: ['Aucune unité alliée disponible pour cet ordre.', 'No allied unit is available for this order.'],
  queued: [
    'Je vérifierai la route à mon prochain tour d’expansion.',
    'I will check the route on my next expansion turn.',
  ],
  human: [
    'Le secteur est défendu par un joueur. Je ne peux pas accepter cet ordre.',
    'A player holds this sector. I cannot take this order.',
  ],
  helped: ['Aide apportée', 'Help sent'],
  city: ['Formation engagée pour la ville', 'Formation committed to the city'],
};

export const kindName = (kind: PostKind): string => t(...KINDS[kind]);
/**
 * An empty string for a state without text lets callers leave the label out. The test also narrows
 * the type, so `done` reaches the table and gives "Friendly sector", while `open` never does.
 */
export const stateName = (state: PostStatus): string => (state && state !== 'open' ? t(...STATES[state]) : '');
export const replyName = (code: ReplyCode): string => t(...REPLIES[code]);

/** The sign that a marker has on the map. */
export function glyph(kind: PostKind): string {
  // Sign and colour come as a pair from `markerStyle` and enter the markup unescaped, so both must
  // be valid there as they are.
  const [sign, color] = markerStyle(kind);
  return `<i class="cr-glyph" style="color:${color}">${sign}</i>`;
}

/** A kind of post, with its sign when it stands on the map as one. */
export const kindLabel = (kind: PostKind): string => (isPlan(kind) ? `${glyph(kind)} ` : '') + kindName(kind);
