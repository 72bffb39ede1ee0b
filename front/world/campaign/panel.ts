/** The wanted land on the map's sheets: how many captures away it is, and which comes next. */
import { esc, grouped } from '../../kit/markup.ts';
import { box, note, section, text } from '../../kit/pieces.ts';
import type { PlayerSnapshot, Territory } from '../../snapshot.ts';
import { button, go, row } from '../markup.ts';
import type { MapChoices } from '../choices.ts';
import { baseYield, defended, resourceIcon } from '../dispatch/panel.ts';
import { landmarks } from '../../ground/campaign-route.ts';

/**
 * A path of eight lands shows its first five, then an ellipsis and the number of the wanted land.
 */
const STEPS_SHOWN = 5;

/**
 * Land numbers start at 1 and the list at 0, hence the - 1. An objective of 0 or none at all looks
 * up index -1, finds nothing and leaves the card out.
 */
function planCard(c: MapChoices, s: PlayerSnapshot): string {
  const { territories = [], alliance } = s.social;
  const t = territories[(c.objective ?? 0) - 1];
  if (!t) return '';
  // The alliance is tested first because a player without one has no id to compare with the owner.
  const held = !!alliance && t.owner === alliance.id;
  return section(
    'wm-strategy',
    `<b>${held ? '⚑ Objectif tenu' : 'Objectif'} · ${esc(t.name)}</b>`,
    `<small>${baseYield(s, t)} par heure de base pour l’alliance</small>`,
    way(s, c.path ?? [], t, held),
    box(
      'wm-pair',
      button({ wmClose: true }, 'btn', 'Voir la carte'),
      go(t.id, `Voir ${t.id}`),
      button({ wmPlan: 0 }, 'btn', 'Arrêter le suivi'),
    ),
  );
}

/**
 * An empty path means two things: the land is already held, which needs no words, or no way leads
 * there, which is explained with the land's own reason or a general one.
 */
function way(s: PlayerSnapshot, path: number[], t: Territory, held: boolean): string {
  const [first] = path;
  if (!first)
    return held ? '' : text('', `Aucun passage ouvert. ${esc(t.blocked || 'Attends un changement de frontière.')}`);
  const more = path.length > STEPS_SHOWN ? ` → … → ${t.id}` : '';
  // This describes the wanted land at the end of the path, not the next step. When it is empty,
  // the && below adds neither text nor separator.
  const garrison = defended(s, t);
  return [
    text(
      '',
      `<b>${path.length} ${path.length > 1 ? 'prises' : 'prise'}</b> · ${path.slice(0, STEPS_SHOWN).join(' → ')}${more}${garrison && ` · ${garrison}`}`,
    ),
    note(
      'Le tracé doré évolue avec la frontière. Chaque départ se confirme séparément. Les protections et la limite de terres peuvent interrompre la progression.',
    ),
    button({ wmStep: first }, 'go wide', `Étape suivante · ${first} ›`),
  ].join('');
}

/** What the sheet of land t says about the campaign. */
export function planLink(c: MapChoices, s: PlayerSnapshot, t: Territory): string {
  // The sheet offers no campaign to a player without an alliance, nor while an army waits for a
  // new destination.
  const { alliance } = s.social;
  if (!alliance || c.redirect) return '';
  // The card appears on the wanted land and on the next one to take, and on both it describes the
  // wanted land. Other lands offer to become the goal, unless the alliance already owns them.
  if (t.id === c.objective || t.id === c.path?.[0]) return planCard(c, s);
  return t.owner === alliance.id
    ? ''
    : button({ wmPlan: t.id }, 'btn wide wm-plan-link', `${WAY}<span>⚑ Tracer une tarrowen vers ${t.id}</span>`);
}

/** A dotted way with its flag: what the button draws on the map. */
const WAY =
  '<svg class="wm-way" viewBox="0 0 58 34" aria-hidden="true"><path d="M4 29c13 4 14-11 25-10s9 11 17 7"/><path d="M46 27V5l11 5-11 5"/></svg>';

const REACH: Record<string, string> = { owned: 'Tenue', border: 'À relier' };

export function objectives(c: MapChoices, s: PlayerSnapshot): string {
  const rows = landmarks(s).map((t) => {
    // An available land shows its garrison, or that it is open when there is none to name. For the
    // others only the codes in REACH have a word of their own; hasOwn keeps a code from matching a
    // name that every object inherits.
    const status = t.available
      ? defended(s, t) || 'Accessible'
      : Object.hasOwn(REACH, t.blockCode)
        ? REACH[t.blockCode]
        : 'Conditions';
    return row({ wmGo: t.id }, resourceIcon(t), esc(t.name), `${grouped(t.rate)} or/h de base · ${status}`);
  });
  // Without an objective the card is an empty string, and the list simply starts with its heading.
  return [
    planCard(c, s),
    '<h3>Objectifs de tarrowen</h3>',
    note('Les capitales et les forteresses rapportent le plus d’or. Choisis un lieu pour tracer ton chemin.'),
    ...rows,
  ].join('');
}
