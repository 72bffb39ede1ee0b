/** The frontier defence: a shared event that commanders call each other to, and the depots that it opens. */
import { esc } from '../../kit/markup.ts';
import type { Depot, FrontierDefense, StateSnapshot, Territory } from '../../snapshot.ts';
import { timer } from '../map/markup.ts';
import { appeal } from './call.ts';
import { SECTOR_HEIGHT, SECTOR_WIDTH } from '../../ground/geometry.ts';
import { titanCard } from '../games/titan/card.ts';

type Icon = (cell: number) => string;
type EventIcon = (e: FrontierDefense) => string;
type LandIcon = (t: Territory) => string;

const wins = (n: number): string => `${n} victoire${n === 1 ? '' : 's'}`;

const capped = ({ progress, goal }: FrontierDefense): number => Math.min(progress, goal);

export function shortcut(e: FrontierDefense, icon: EventIcon): string {
  const count = `${capped(e)}/${e.goal}`;
  return `<button type="button" class="wm-defense${e.done ? ' secured' : ''}" data-wm-defense aria-controls="wm-defense-panel" aria-label="Défendre le secteur ${e.sector}, ${count} commandants victorieux">${icon(e)}<span>Défendre</span><b class="count">${e.done ? '✓' : count}</b></button>`;
}

export const defenseRow = (e: FrontierDefense, icon: EventIcon): string =>
  `<button type="button" class="wm-city-link" data-wm-defense>${icon(e)}<span><b>${e.done ? 'Frontière défendue' : 'Défendre la frontière'} · ${e.sector}</b><small>${wins(e.progress)} · Fin dans ${timer(e.end)}</small></span><span aria-hidden="true">›</span></button>`;

export function depotCard(depot: Depot | null | undefined, icon: Icon): string {
  if (!depot) return '';
  const share = depot.mine
    ? '<b class="gain">✓ Tu as reçu ta part.</b>'
    : depot.can
      ? `<button type="button" class="btn blue wide" data-wm-depot="${esc(depot.id)}">Récupérer ma part</button>`
      : `<p class="muted">${esc(depot.reason)}</p>`;
  return `<section class="wm-depot"><div class="wm-identity">${icon(5)}<span><b>Dépôt · secteur ${depot.sector}</b><small>Disponible encore ${timer(depot.until)}</small></span></div><p class="row">${icon(12)}+50 vivres ${icon(13)}+50 métal</p>${share}</section>`;
}

/** Lands around the defended one, where marches are fast now. */
function routes(s: StateSnapshot, e: FrontierDefense, icon: LandIcon): string {
  const { territories = [], alliance } = s.social!;
  const middle = territories[e.sector - 1];
  if (!middle) return '';
  const rows = territories
    .filter((t) => Math.abs(t.x - middle.x) / SECTOR_WIDTH + Math.abs(t.y - middle.y) / SECTOR_HEIGHT <= 1)
    .map((t) => {
      const status =
        alliance && t.owner === alliance.id
          ? 'Terre alliée'
          : t.available
            ? 'Tarrowen ouverte'
            : t.owner
              ? 'Terre occupée'
              : 'Terre neutre';
      return `<button type="button" class="wm-city-link" data-wm-conquer="${t.id}">${icon(t)}<span><b>${esc(t.name.split(' · ')[0])} · ${t.id}</b><small>${status}</small></span><span aria-hidden="true">›</span></button>`;
    });
  return `<details data-disclosure="routes-${esc(e.id)}"><summary>Choisir une terre sur la piste</summary><p class="muted">Les nouvelles marches vers ces terres prennent deux fois moins de temps. Pour conquérir, ouvre une terre accessible à ton alliance et envoie des soldats.</p>${rows.join('')}</details>`;
}

function play(e: FrontierDefense): string {
  if (!e.can && !e.mine) return `<p class="muted">${esc(e.reason)}</p>`;
  const text = e.mine
    ? 'Rejouer sans gain'
    : e.hunt?.status === 'active'
      ? 'Reprendre la défense'
      : e.done
        ? 'Combattre pour ma prime'
        : 'Repousser le loup · 30 s';
  return `<button type="button" class="${e.mine ? 'btn' : 'go'} wide" data-wm-encounter="${esc(e.id)}">${text}</button>`;
}

function call(s: StateSnapshot, e: FrontierDefense): string {
  const rooms = s.social!.rooms.filter(({ key, write }) => write && (key === 'world' || key === 'alliance'));
  if (e.done || !rooms.length) return '';
  const buttons = rooms.map(
    ({ key }) =>
      `<button type="button" class="btn" data-wm-call="${key}">Envoyer · ${key === 'world' ? 'Monde' : 'Alliance'}</button>`,
  );
  return `<details class="wm-appeal" data-disclosure="appel-${esc(e.id)}"><summary>Appeler un autre commandant</summary><p>${appeal(e)}</p><div class="wm-pair">${buttons.join('')}</div></details>`;
}

function cooperation(e: FrontierDefense): string {
  const { progress, goal, defenders, done } = e;
  const more = progress > defenders.length ? ` et ${progress - defenders.length} de plus` : '';
  const names = defenders.length ? `<p>${defenders.map(esc).join(' · ')}${more}</p>` : '';
  const promise = done
    ? 'Pistes et dépôt prolongés à 24 h. Chaque vainqueur reçoit 3 or en plus.'
    : 'Une deuxième victoire par un autre commandant prolonge les pistes et le dépôt à 24 h. Chacun gagne 3 or de plus.';
  return `<div class="wm-together"><b>${capped(e)} / ${goal} commandants</b><progress class="good" aria-label="Défense commune" max="${goal}" value="${capped(e)}"></progress>${names}<p class="muted">${promise}</p></div>`;
}

function previous(s: StateSnapshot, { previous: last }: FrontierDefense): string {
  if (!last) return '';
  const open = last.until > s.now ? ` · Piste ouverte encore ${timer(last.until)}` : '';
  return `<p class="muted">Défense précédente · secteur ${last.sector} ${wins(last.progress)}${open}</p>`;
}

export function defenseCard(s: StateSnapshot, eventIcon: EventIcon, icon: Icon, landIcon: LandIcon): string {
  const { frontier: e, depots, titan } = s.world!;
  if (!e) return '';
  const name = s.social!.territories?.[e.sector - 1]?.name.split(' · ')[0] ?? '';
  const open = depots.filter(({ until }) => until > s.now);
  const depot = open.find(({ id }) => id === e.id);
  const others = open.filter((other) => other !== depot);
  const status = e.done ? 'Frontière défendue' : e.progress ? 'Un autre commandant peut aider' : 'Le loup approche';
  const rows = others.map(
    (other) =>
      `<button type="button" class="wm-city-link" data-wm-depot-map="${other.sector}">${icon(5)}<span><b>Secteur ${other.sector} · ${other.mine ? 'Part reçue' : 'Dépôt'}</b><small>${timer(other.until)}</small></span><span aria-hidden="true">›</span></button>`,
  );
  return [
    `<section class="wm-defense-card${e.done ? ' secured' : ''}">`,
    `<div class="wm-identity wm-wolf">${eventIcon(e)}<div><small>${status}</small><h3>${esc(e.name)}</h3><b>${esc(name)} · ${e.sector}</b><small>Fin dans ${timer(e.end)}</small></div></div>`,
    e.mine ? '<b class="ok">✓ Ta victoire compte pour cette défense.</b>' : play(e),
    titanCard(titan),
    !e.mine && e.echo ? '<p>Rejoins l’écho bleu du premier défenseur pour gagner un bouclier à chaque vague.</p>' : '',
    e.progress
      ? ''
      : '<p>Glisse pour viser et esquiver la glace. Gagne 3 à 5 or et ouvre un dépôt pour tous. Les marches alentour prennent moitié moins de temps pendant 6 h.</p>',
    depotCard(depot, icon),
    e.progress === 1 ? call(s, e) : '',
    cooperation(e),
    e.progress ? '' : call(s, e),
    e.until > s.now ? `<b>Trajets réduits de moitié · ${timer(e.until)}</b>${routes(s, e, landIcon)}` : '',
    `<div class="wm-pair"><button type="button" class="btn" data-wm-close>Voir la carte</button><button type="button" class="btn" data-wm-conquer="${e.sector}">Territoire · ${e.sector}</button></div>`,
    e.mine ? play(e) : '',
    rows.length ? `<h3>Autres dépôts ouverts</h3>${rows.join('')}` : '',
    previous(s, e),
    '</section>',
  ].join('');
}
