/** The map of the world: its markup, and what each snapshot changes in the camera. */
import './panel.css';
import '../campaign/panel.css';
import '../events/panel.css';
import '../dispatch/panel.css';
import '../dispatch/squads.css';
import { esc, grouped, longDate } from '../../kit/markup.ts';
import { shield } from '../../kit/shield.ts';
import type { StateSnapshot } from '../../snapshot.ts';
import { objectives } from '../campaign/panel.ts';
import { conquest } from '../campaign/objective.ts';
import { pursuit, underway } from '../campaign/pursuit.ts';
import { cityButton, go, icon, panel, timer } from './markup.ts';
import type { MapCamera } from './rules.ts';
import { map } from './state.ts';
import { phases } from '../../ground/siege-orders.ts';
import { defenseCard, defenseRow, shortcut } from '../defense/panel.ts';
import { detachment, rallyCard, resourceIcon } from '../dispatch/panel.ts';
import { quarry, ramparts } from '../events/gates.ts';
import { encounterIcon, hunts, nearby, quarryCard, rampartCard, siegeBanner } from '../events/panel.ts';
import { fronts } from '../fronts.ts';
import { city } from '../../ground/geometry.ts';
import { type TrailOption, trailOptions } from '../../ground/travel.ts';

/** How long the last siege is offered, ms. */
const RECENT = 30 * 60_000;
/** Officers of this rank mark lands for everybody. */
export const PIN_RANK = 4;

/** Nothing for a commander without a home on the map. `settle` has brought the camera up to date. */
export function render(s: StateSnapshot): string {
  const c = map.camera;
  if (!s.world?.home || !c) return '';
  const trails = trailOptions(s);
  return `<section class="wm-stage" aria-label="Carte mondiale" data-wm-clock="${s.now}"${c.lens ? ' data-lens' : ''}>${controls(c, s, trails.length)}${panels(c, s, trails)}</section>`;
}

// What lies over the map ---------------------------------------------------------------------------------------------

function controls(c: MapCamera, s: StateSnapshot, trails: number): string {
  const { home, frontier, encounters } = s.world!;
  const quarries = encounters.filter(quarry);
  const prey = quarries.find(({ mine }) => !mine) ?? quarries[0];
  const paths = trails ? `<b class="wm-route-count">${trails} ${trails === 1 ? 'piste' : 'pistes'}</b>` : '';
  const hunting = prey
    ? `<button type="button" class="btn wm-hunts" data-wm-panel="hunts">${encounterIcon(prey)}Chasser${paths}</button>`
    : '';
  return [
    '<canvas class="wm-canvas" aria-label="Carte des 500 secteurs. Glisse pour te déplacer, touche une terre pour l’inspecter ou saisis son numéro."></canvas>',
    `<div class="rp-banner">${siegeBanner(s, s.now)}</div>`,
    `<div class="wm-overview"><canvas class="wm-mini" aria-label="Vue d’ensemble, touche un endroit pour le rejoindre"></canvas><button type="button" data-wm-capital aria-label="Recentrer sur la capitale" title="Recentrer sur la capitale">Capitale</button><button type="button" class="wm-lens" data-wm-lens aria-label="Vue d’ensemble et numéro de secteur" aria-expanded="${!!c.lens}"><svg viewBox="0 0 24 24" aria-hidden="true"><path d="M3 6l6-2 6 2 6-2v14l-6 2-6-2-6 2zM9 4v14M15 6v14"/></svg></button></div>`,
    tools(c, s),
    `<div class="wm-actions"><button type="button" class="go wm-conquer" data-wm-conquer="${conquest(c, s)?.id ?? home.sector}">${icon(7)}Conquérir</button>${hunting}</div>`,
    frontier ? shortcut(frontier, encounterIcon) : '',
    `<div class="wm-follow">${pursuit(c, s) || tracking(s)}</div>`,
    '<aside class="wm-destination" aria-live="polite" hidden></aside>',
    `<div class="wm-scale"><div class="wm-zoom"><button type="button" data-wm-zoom="1.42" aria-label="Rapprocher">+</button><button type="button" data-wm-zoom=".7" aria-label="Éloigner">−</button></div><button type="button" class="wm-home" data-wm-home aria-label="Ma cité">${icon(0)}<span>Ma cité</span></button></div>`,
    `<div class="wm-selection"><button type="button" class="btn wm-selected" data-wm-panel="focus"></button><form class="wm-jump"><input class="wm-sector" aria-label="Numéro de secteur" type="number" inputmode="numeric" min="1" max="500" required value="${c.id}"><button aria-label="Localiser le secteur" title="Localiser le secteur"><svg viewBox="0 0 24 24" aria-hidden="true"><path d="M12 3v4M12 17v4M3 12h4M17 12h4M12 7a5 5 0 100 10 5 5 0 000-10z"/></svg></button></form></div>`,
  ].join('');
}

function tools(c: MapCamera, s: StateSnapshot): string {
  const { armies, rallies } = s.world!;
  const tool = (key: string, cell: number, text: string, badge: string | number = '', classes = 'count'): string =>
    `<button type="button"${key === 'fronts' ? ' class="wm-front-button"' : ''} data-wm-panel="${key}">${icon(cell)}<span>${text}</span>${badge ? `<b class="${classes}">${badge}</b>` : ''}</button>`;
  const call = rallies.some(({ joined }) => !joined);
  const own = armies.filter(({ player }) => player === s.player!.id).length;
  return `<div class="wm-tools">${tool('near', 5, 'À proximité')}${
    call ? tool('army', 7, 'Rallier', '⚑', 'count wm-call') : tool('army', 7, 'Armées', own)
  }${tool('allies', 10, 'Alliés', allies(s).length)}${tool('atlas', 9, atlasName(c))}${s.war?.outbreak ? tool('fronts', 14, 'Foyers') : ''}</div>`;
}

export const atlasName = ({ objective }: MapCamera): string => (objective ? '⚑ Atlas' : 'Atlas');

/** Without an army to follow: the one that is under way, or the last siege. */
function tracking(s: StateSnapshot): string {
  const own = s.world!.armies.filter(({ player }) => player === s.player!.id);
  const active = own.find(underway) ?? own.find(({ phase }) => phase === 'return');
  if (active)
    return `<button type="button" class="btn wm-tracking" data-wm-track="${active.id}">${icon(7)}<span>${phases[active.phase]} · ${timer(active.due)}</span></button>`;
  const last = s.world!.battles?.[0];
  return last && s.now - last.at < RECENT
    ? `<a class="btn wm-tracking wm-last-battle" href="#battles">${icon(7)}<span>Dernier siège · ${last.sector}</span></a>`
    : '';
}

// Panels -------------------------------------------------------------------------------------------------------------

const collator = new Intl.Collator('fr');

const allies = (s: StateSnapshot) => {
  const alliance = s.social!.alliance?.id;
  return alliance ? (s.world!.cities ?? []).filter((q) => q[2] === alliance && q[0] !== s.player!.id) : [];
};

function panels(c: MapCamera, s: StateSnapshot, trails: TrailOption[]): string {
  const { frontier, encounters } = s.world!;
  const chosen = encounters.find((e) => e.id === c.hunt && quarry(e));
  return [
    panel('focus', 'Territoire', 10, '<div class="wm-focus"></div>'),
    panel('near', 'À proximité', 5, nearby(s) + (frontier ? defenseRow(frontier, encounterIcon) : '')),
    frontier ? panel('defense', 'Défense de la frontière', 3, defenseCard(s, encounterIcon, icon, resourceIcon)) : '',
    panel('hunts', trails.length ? 'Pistes et chasses' : 'Chasses et géant', 7, hunts(s, trails)),
    panel('quarry', 'Sur la piste', 7, chosen ? quarryCard(chosen) : ''),
    panel('allies', 'Cités alliées', 10, allyList(s)),
    panel('visit', 'Visite de cité', 0, '<div class="wm-visit"></div>'),
    s.war?.outbreak ? panel('fronts', 'Foyers régionaux', 14, fronts(s.war)) : '',
    panel('atlas', 'Atlas du monde', 9, atlas(c, s)),
    panel('army', 'Mes armées', 7, armyList(c, s)),
    panel('council', 'Conseil mondial', 11, council(s)),
  ].join('');
}

function allyList(s: StateSnapshot): string {
  const { alliance } = s.social!;
  if (!alliance)
    return '<p>Rejoins une alliance pour visiter ses cités et envoyer des provisions.</p><a class="go wide" href="#alliance">Voir les alliances</a>';
  const list = allies(s)
    .sort((a, b) => collator.compare(a[1], b[1]))
    .map((tuple) => cityButton(city(tuple)));
  const house = s.social!.alliances.find(({ id }) => id === alliance.id);
  return `<h3 class="wm-house">${house ? shield(house.badge, house.color) : ''}${esc(alliance.name)}</h3><p class="muted">Choisis une cité pour la situer sur la carte et la visiter.</p>${list.join('') || '<p>Aucune autre cité dans ton alliance pour le moment.</p>'}`;
}

const LAYERS = [
  ['political', 'Alliances'],
  ['terrain', 'Relief'],
  ['infection', 'Infection'],
] as const;

function atlas(c: MapCamera, s: StateSnapshot): string {
  const { alliance } = s.social!;
  const layers = LAYERS.map(
    ([value, text]) => `<option value="${value}"${c.layer === value ? ' selected' : ''}>${text}</option>`,
  );
  const pins = s.world!.pins.map(({ id, sector, label, alliance: shared, player }) => {
    const mayRemove = player === s.player!.id || (alliance?.rank ?? 0) >= PIN_RANK;
    const remove = mayRemove
      ? `<button type="button" class="btn" data-action="world.unpin" data-id="${id}">Retirer</button>`
      : '';
    return `<div class="wm-pin-row">${go(sector, `${shared ? 'Alliance · ' : ''}${label}`)}${remove}</div>`;
  });
  return `<form class="wm-search"><label for="wm-query">Cité, alliance, ressource ou coordonnées</label><input id="wm-query" class="wm-query" name="wm-search" type="search" placeholder="Ex. Cristaux ou 250 262" value="${esc(c.query)}"><button class="btn blue">Chercher</button></form><div class="wm-results" aria-live="polite"></div><div class="wm-objectives">${objectives(c, s)}</div><label>Affichage de la carte<select class="wm-layer" aria-label="Affichage">${layers.join('')}</select></label><p class="muted wm-layer-note"></p><p class="muted">Glisse pour te déplacer. Pince ou utilise la molette pour zoomer. Touche un lieu pour l’explorer. La petite carte permet de voyager entre régions.</p><h3>Mes repères</h3>${pins.join('') || '<p class="muted">Choisis un territoire puis ouvre Repère et partage pour le retrouver ici.</p>'}`;
}

function armyList(c: MapCamera, s: StateSnapshot): string {
  const { available, rallies, armies, reports } = s.world!;
  const own = armies.filter(({ player }) => player === s.player!.id);
  const moving = own
    .filter((army) => underway(army) || army.phase === 'return')
    .map(
      (army) =>
        `<button type="button" class="btn wide" data-wm-track="${army.id}">Localiser · ${phases[army.phase]} · ${timer(army.due)}</button>`,
    );
  const news = reports.map(({ at, text }) => `<p><small class="muted">${longDate(at)}</small><br>${esc(text)}</p>`);
  return [
    `<p class="wm-free">${icon(7)}<span><b>${grouped(available)}</b> soldats disponibles dans la cité.</span></p>`,
    ...rallies.map((rally) => rallyCard(c, rally, s)),
    ...ramparts(s).map(rampartCard),
    own.map((army) => detachment(c, army, s.now)).join('') || '<p class="muted">Aucun détachement en mission.</p>',
    '<a class="btn wide" href="#battles">Bilans de bataille</a>',
    '<button type="button" class="btn wide" data-wm-practice>Rempart · S’entraîner 15 s</button>',
    '<p class="muted">Quand un adversaire assiège une terre où tu as une garnison, joue ici pour renforcer tes soldats.</p>',
    ...moving,
    `<details data-disclosure="march-reports"><summary>Rapports de marche</summary>${news.join('') || '<p>Aucun rapport.</p>'}</details>`,
    '<details data-disclosure="march-rules"><summary>Règles de tarrowen</summary><p>Choisis librement la première terre. Les suivantes doivent partager un côté avec tes terres. Une tarrowen protège le secteur 24 h. Attends cinq minutes avant d’attaquer une terre occupée. Tu peux avancer tout de suite en terre neutre. La capitale mondiale ouvre les jours 6 et 7 si ton alliance possède deux terres.</p><p>Mobilise des soldats de la cité. Jusqu’à trois détachements peuvent partir. Pour changer de cible sans rentrer, touche Redéployer, puis une terre. Le trajet repart de la position actuelle du détachement. Les renforts arrivés dans la minute du siège combattent ensemble. La défense gagne les égalités. Le vainqueur tient la position. Le perdant récupère ses soldats après le trajet et quinze minutes de repos.</p></details>',
  ].join('');
}

const council = (s: StateSnapshot): string => {
  const name = s.worlds?.find(({ id }) => id === s.player!.world)?.name ?? 'Monde';
  return `<p><b>${esc(name)} · Saison ${s.war?.season ?? 1}</b></p><p class="muted">${s.world!.cities?.length ?? 0} / 2 000 cités · 25 régions · 500 secteurs</p><div class="wm-council"></div>`;
};
