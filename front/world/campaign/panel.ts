/** The wanted land on the map's sheets: how many captures away it is, and which comes next. */
import { esc, grouped } from '../../kit/markup.ts';
import type { StateSnapshot, Territory } from '../../snapshot.ts';
import { go } from '../map/markup.ts';
import type { MapCamera } from '../map/rules.ts';
import { baseYield, resourceIcon } from '../dispatch/panel.ts';
import { landmarks } from '../../ground/campaign-route.ts';

const STEPS_SHOWN = 5;

function planCard(c: MapCamera, s: StateSnapshot): string {
  const { territories = [], alliance } = s.social!;
  const t = territories[(c.objective ?? 0) - 1];
  if (!t) return '';
  const path = c.path ?? [];
  const held = !!alliance && t.owner === alliance.id;
  const more = path.length > STEPS_SHOWN ? ` → … → ${t.id}` : '';
  const way = path.length
    ? `<p><b>${path.length} ${path.length > 1 ? 'prises' : 'prise'}</b> · ${path.slice(0, STEPS_SHOWN).join(' → ')}${more}</p><p class="muted">Le tracé doré évolue avec la frontière. Chaque départ se confirme séparément. Les protections et la limite de terres peuvent interrompre la progression.</p><button type="button" class="go wide" data-wm-step="${path[0]}">Étape suivante · ${path[0]} ›</button>`
    : held
      ? ''
      : `<p>Aucun passage ouvert. ${esc(t.blocked || 'Attends un changement de frontière.')}</p>`;
  return `<section class="wm-strategy"><b>${held ? '⚑ Objectif tenu' : 'Objectif'} · ${esc(t.name)}</b><small>${baseYield(s, t)} par heure de base pour l’alliance</small>${way}<div class="wm-pair"><button type="button" class="btn" data-wm-close>Voir la carte</button>${go(t.id, `Voir ${t.id}`)}<button type="button" class="btn" data-wm-plan="0">Arrêter le suivi</button></div></section>`;
}

/** What the sheet of land t says about the campaign. */
export function planLink(c: MapCamera, s: StateSnapshot, t: Territory): string {
  const { alliance } = s.social!;
  if (!alliance || c.redirect) return '';
  if (t.id === c.objective || t.id === c.path?.[0]) return planCard(c, s);
  return t.owner === alliance.id
    ? ''
    : `<button type="button" class="btn wide wm-plan-link" data-wm-plan="${t.id}">⚑ Tracer une tarrowen vers ${t.id}</button>`;
}

const REACH: Record<string, string> = { owned: 'Tenue', border: 'À relier' };

export function objectives(c: MapCamera, s: StateSnapshot): string {
  const rows = landmarks(s).map((t) => {
    const status = t.available ? 'Accessible' : Object.hasOwn(REACH, t.blockCode) ? REACH[t.blockCode] : 'Conditions';
    return `<button type="button" class="wm-city-link" data-wm-go="${t.id}">${resourceIcon(t)}<span><b>${esc(t.name)}</b><small>${grouped(t.rate)} or/h de base · ${status}</small></span><span aria-hidden="true">›</span></button>`;
  });
  return `${planCard(c, s)}<h3>Objectifs de tarrowen</h3><p class="muted">Les capitales et les forteresses rapportent le plus d’or. Choisis un lieu pour tracer ton chemin.</p>${rows.join('')}`;
}
