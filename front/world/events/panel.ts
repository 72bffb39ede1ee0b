/** What happens on the map, in words: sieges of one's ramparts, encounters, trails, harvests. */
import { esc, grouped } from '../../kit/markup.ts';
import type { Encounter, StateSnapshot, WorldState } from '../../snapshot.ts';
import { quest } from '../../war/week-quests.ts';
import { icon, timer } from '../map/markup.ts';
import { baseYield, resourceIcon } from '../dispatch/panel.ts';
import { harvestGold, type Point } from '../../ground/geometry.ts';
import { encounterSprite, remaining } from '../../ground/position.ts';
import type { TrailOption } from '../../ground/travel.ts';
import { gateKey, isFinished, playable, quarry, type RampartGate, ramparts } from './gates.ts';

const MONTAGE: Record<string, [columns: number, rows: number]> = { village: [3, 2], titans: [3, 1] };
const NEAR_LANDS = 5;

const fromHome = (s: StateSnapshot, { x, y }: Point): number => Math.hypot(x - s.world!.home.x, y - s.world!.home.y);

const share = (step: number, steps: number): number => (100 * step) / Math.max(1, steps - 1);

export function encounterIcon(e: Encounter): string {
  const [sheet, cell, tint] = encounterSprite(e);
  const [columns, rows] = Object.hasOwn(MONTAGE, sheet) ? MONTAGE[sheet]! : [4, 3];
  const place = `${share(cell % columns, columns)}% ${share(Math.floor(cell / columns), rows)}%`;
  return `<i class="wm-event-icon" aria-hidden="true" style="--tint:${tint};background-image:url(/classic/frontier/${sheet}.webp);background-size:${columns * 100}% ${rows * 100}%;background-position:${place}"></i>`;
}

/** A row of a list that leads to something on the map. */
const row = (data: string, picture: string, title: string, detail: string, sign = '›'): string =>
  `<button type="button" class="wm-city-link" ${data}>${picture}<span><b>${title}</b><small>${detail}</small></span><span aria-hidden="true">${sign}</span></button>`;

// Ramparts -----------------------------------------------------------------------------------------------------------

export function siegeBanner(s: StateSnapshot, clock: number): string {
  const gate = ramparts(s).find((one) => playable(one, clock));
  if (gate)
    return `<button type="button" class="wm-banner rp-alert" data-wm-gate="${gateKey(gate)}">${icon(3)}<span><b>Rempart · ${gate.army.sector}</b><small>Jouer 15 s · ${timer(gate.threat.until)}</small></span></button><button type="button" class="rp-council" data-wm-panel="council" title="Conseil mondial" aria-label="Conseil mondial">${icon(1)}</button>`;
  const world = s.worlds?.find(({ id }) => id === s.player!.world)?.name ?? 'Monde';
  return `<button type="button" class="wm-banner" data-wm-panel="council">${icon(1)}<span><b>${esc(world)}</b><small>Saison ${s.war?.season ?? 1} · Conseil mondial</small></span></button>`;
}

export function rampartCard(gate: RampartGate): string {
  const { army, threat, enemyName } = gate;
  const { score, bonus, points, until } = threat;
  const played = score !== undefined;
  const record = played
    ? `Record · ${score}/10 · +${bonus} % · +${points} pts si tu restes sur place.`
    : 'Jusqu’à +30 % de force. Seul ton meilleur score compte.';
  const action = isFinished(gate)
    ? '<p class="ok">Rempart au maximum.</p>'
    : `<button type="button" class="go wide" data-wm-gate="${gateKey(gate)}" data-gate-until="${until}">${played ? 'Améliorer mon score' : 'Tenir le rempart'} · 15 s</button>`;
  return `<div class="rp-card"><b>Rempart · secteur ${army.sector} · ${timer(until)}</b><p>${esc(enemyName)} assiège ta garnison de ${grouped(army.count)} soldats. Arrête les cristaux pour renforcer tes soldats jusqu’au résultat du siège.</p><p class="muted">${record}</p>${action}</div>`;
}

// Encounters ---------------------------------------------------------------------------------------------------------

export function encounterCard(e: Encounter): string {
  const { id, name, sector, goal, progress, moveAt, nextSector } = e;
  const together =
    goal > 1
      ? `<div><progress aria-label="Objectif commun" max="${goal}" value="${Math.min(progress, goal)}"></progress><small>${progress} / ${goal} participants · ${e.done ? 'Objectif atteint' : 'Objectif commun'}</small></div>`
      : '';
  const leaving =
    moveAt && nextSector ? `<p class="muted">Départ vers le secteur ${nextSector} dans ${timer(moveAt)}</p>` : '';
  const action = e.can
    ? `<button type="button" class="go wide" data-wm-encounter="${esc(id)}" data-wm-sector="${sector}">${esc(e.label)}</button>`
    : `<p class="ok">${esc(e.reason || 'Participation enregistrée')}</p>`;
  const practice =
    e.mine && quarry(e)
      ? `<button type="button" class="btn wide" data-wm-encounter="${esc(id)}">Entraînement · sans récompense</button>`
      : '';
  return `<section class="wm-event-card"><div class="wm-identity">${encounterIcon(e)}<div><h3>${esc(name)}</h3><small>Secteur ${sector} · Fin dans ${timer(e.end)}</small></div></div><p>${esc(e.description)}</p>${together}<b>${esc(e.reward)}</b>${leaving}${action}${practice}<button type="button" class="btn wide" data-wm-close>Voir sur la carte</button></section>`;
}

/** A beaten creature was driven into another land, which is the one to see. */
export function quarryCard(e: Encounter): string {
  const sector = e.hunt?.status === 'won' ? e.hunt.sector : e.sector;
  return `${encounterCard(e)}<button type="button" class="btn wide" data-wm-conquer="${sector}">Voir le territoire · ${sector}</button>`;
}

const shortName = (name: string): string => esc(name.split(' · ')[0]);

function trailCard(s: StateSnapshot, { t, until, sent, ally, reason, normal, travel }: TrailOption): string {
  const status = ally ? 'Ton alliance' : t.owner ? 'Terre occupée' : 'Terre neutre';
  const notes = [sent && 'Un de tes détachements est déjà engagé ici.', reason].filter(Boolean);
  const action = reason || sent ? 'Voir le secteur' : ally ? 'Renforcer' : 'Préparer la tarrowen';
  const time = (seconds: number): string => remaining(seconds * 1000, 0);
  return `<button type="button" class="wm-route" data-wm-conquer="${t.id}"><span class="wm-identity">${resourceIcon(t)}<span>${shortName(t.name)} · <b>${t.id}</b><small>${status}</small></span></span><small>Revenu de base de l’alliance par heure<br>${baseYield(s, t)}</small><b>Trajet ${time(travel)} au lieu de ${time(normal)}</b><small>La piste ferme dans ${timer(until)}</small>${notes.map((note) => `<small>${esc(note)}</small>`).join('')}<b class="wm-more">${action} ›</b></button>`;
}

export function hunts(s: StateSnapshot, trails: TrailOption[]): string {
  const [first, ...others] = trails.map((trail) => trailCard(s, trail));
  const more = others.length
    ? `<details data-disclosure="other-trails"><summary>Autres pistes (${others.length})</summary>${others.join('')}</details>`
    : '';
  const fast = first
    ? `<section class="wm-trails"><h3>Marche rapide</h3>${first}${more}</section><h3>Chasses</h3>`
    : '';
  const list = (s.world!.encounters ?? [])
    .filter(quarry)
    .sort((a, b) => Number(a.mine) - Number(b.mine) || fromHome(s, a) - fromHome(s, b));
  return fast + list.map(huntRow).join('');
}

function huntRow(e: Encounter): string {
  const status = e.mine
    ? '✓ Entraînement libre · sans gain'
    : e.hunt?.status === 'active'
      ? 'Reprendre le combat'
      : e.kind === 'boss'
        ? `Défi collectif · ${e.progress}/${e.goal}`
        : 'Chasse en solo';
  const place = e.moveAt && e.nextSector ? ` → ${e.nextSector} dans ${timer(e.moveAt)}` : ` · Fin dans ${timer(e.end)}`;
  return row(`data-wm-event="${esc(e.id)}"`, encounterIcon(e), esc(e.name), `${status}<br>Secteur ${e.sector}${place}`);
}

export function nearby(s: StateSnapshot): string {
  const { encounters = [], chapter, field } = s.world!;
  const events = [...encounters].sort((a, b) => fromHome(s, a) - fromHome(s, b));
  const convoys = events.filter(({ kind, can }) => kind === 'convoy' && can);
  const convoy = convoys.find(({ escort }) => escort?.status === 'active') ?? convoys[0];
  const drive = convoy
    ? row(
        `data-wm-drive="${esc(convoy.id)}"`,
        encounterIcon(convoy),
        `${esc(convoy.label)} · 25 s`,
        `${esc(convoy.name)} · Glisse pour éviter les obstacles et ramasser 4 coffres.`,
        '▶',
      )
    : '';
  const featured = events.find((e) => e.featured && e.can);
  const rows = events.map((e) =>
    row(
      `data-wm-event="${esc(e.id)}"`,
      encounterIcon(e),
      `${e.featured ? '★ ' : ''}${esc(e.name)}${e.mine ? ' ✓' : ''}`,
      `${Math.round(fromHome(s, e))} cases · Secteur ${e.sector} · ${timer(e.end)}`,
    ),
  );
  const harvested = new Set(field?.harvested);
  const explored = new Set(field?.explored);
  const lands = (s.social!.territories ?? [])
    .filter(({ id }) => !harvested.has(id))
    .sort((a, b) => fromHome(s, a) - fromHome(s, b))
    .slice(0, NEAR_LANDS)
    .map((t) =>
      row(
        `data-wm-go="${t.id}"`,
        resourceIcon(t),
        esc(t.name),
        `Secteur ${t.id} · ${explored.has(t.id) ? 'Récolte' : 'Exploration'} · ${Math.round(fromHome(s, t))} cases`,
      ),
    );
  return `${drive}${quest(chapter, featured, true)}<h3>Événements par distance</h3>${rows.join('') || '<p class="muted">Aucun événement en cours.</p>'}<h3>Terres proches</h3>${lands.join('')}`;
}

export function fieldAction({ field }: WorldState, sector: number): string {
  if (!field) return '';
  const explored = field.explored.includes(sector);
  const action = !explored
    ? '<button type="button" class="btn blue wide" data-wm-explore>Explorer gratuitement</button>'
    : field.harvested.includes(sector)
      ? '<b>Récolte terminée pour aujourd’hui</b>'
      : field.remaining
        ? '<button type="button" class="btn blue wide" data-wm-harvest>Récolter</button>'
        : '<p class="muted">Reviens demain pour récolter.</p>';
  return `<section class="wm-field"><h3>${explored ? 'Secteur exploré' : 'Reconnaissance'}</h3><p>Récolte · 30 vivres, 30 métal et ${harvestGold(sector)} or. Il te reste ${field.remaining} récolte(s) aujourd’hui.</p>${action}</section>`;
}
