/** Sending soldiers to a land, sending them on from the field, and joining others: the order sheets of the map. */
import { esc, grouped, longDate } from '../../kit/markup.ts';
import type { StateSnapshot, Territory, WorldArmy, WorldRally, WorldState } from '../../snapshot.ts';
import { go, icon, timer } from '../map/markup.ts';
import type { MapCamera } from '../map/rules.ts';
import { EDITABLE, phases } from '../../ground/siege-orders.ts';
import { remaining } from '../../ground/position.ts';
import { marchPreview, SMALLEST_MARCH } from '../../ground/travel.ts';
import { squadBadge, squadPicker } from './squads.ts';
import { odds } from './odds.ts';
import { orderEditor } from './order-editor.ts';
import { nearest, routeTime } from './targets.ts';

const LARGEST_MARCH = 100_000;
const USUAL_MARCH = 6;
/** An assault earns no more percent than this, and needs so many milliseconds before the siege is decided. */
const FULL_ASSAULT = 30;
export const ASSAULT_TIME = 20_000;
/** Cities that one sector holds. */
const CITY_PLACES = 4;

const RESOURCE_ICONS: Record<string, number> = {
  Métal: 13,
  Nourriture: 12,
  Science: 6,
  Cristaux: 14,
  Vestiges: 9,
  Carburant: 8,
  Énergie: 6,
};

export const resourceIcon = ({ resource }: Pick<Territory, 'resource'>): string =>
  icon(Object.hasOwn(RESOURCE_ICONS, resource) ? RESOURCE_ICONS[resource]! : 5);

/** "120 or et 100 métal", what a land brings its alliance in an hour. */
export const baseYield = (s: StateSnapshot, t: Territory): string =>
  `${grouped(t.rate)} or et ${s.social!.baseStockRate ?? 100} ${esc(t.resource.toLowerCase())}`;

export const soldiers = ({ count }: Pick<WorldArmy, 'count'>): string =>
  `${grouped(count)} ${count === 1 ? 'soldat' : 'soldats'}`;

export const ownArmy = (s: StateSnapshot, id: number | undefined): WorldArmy | undefined =>
  s.world!.armies.find((army) => army.id === id && army.player === s.player!.id);

export const redirectButton = (army: WorldArmy): string =>
  army.canRedirect
    ? `<button type="button" class="btn wm-redirect" data-wm-redirect="${army.id}">Redéployer</button>`
    : '';

export const nextTarget = (t: Pick<Territory, 'id'> | null | undefined, label: string): string =>
  t ? `<button type="button" class="btn" data-wm-conquer="${t.id}">${label} · ${t.id} ›</button>` : '';

const allianceLink = (): string => '<a class="go wide" href="#alliance">Rejoindre ou créer une alliance</a>';

const cancelRoute = (): string => '<button type="button" class="btn" data-wm-cancel-route>Annuler</button>';

export const redirectKey = (army: WorldArmy, sector: number): string => `route-${army.id}-${army.revision}-${sector}`;

/** The same with coin and resource beside the words. */
const pictured = (s: StateSnapshot, t: Territory): string =>
  `<i class="coin"></i>${baseYield(s, t).replace(' et ', ` et ${resourceIcon(t)}`)}`;

/** A land's three figures. */
const intel = (figures: [value: string, name: string][], title = ''): string =>
  `<dl class="wm-intel"${title && ` title="${title}"`}>${figures.map(([value, name]) => `<div><dt>${name}</dt><dd>${value}</dd></div>`).join('')}</dl>`;

// Detachments --------------------------------------------------------------------------------------------------------

/** May this army's assault still be played for a better score? */
export const canPilot = ({ phase, assault }: WorldArmy, clock: number): boolean =>
  !!assault &&
  (phase === 'out' || phase === 'siege') &&
  (assault.bonus ?? 0) < FULL_ASSAULT &&
  assault.until - clock >= ASSAULT_TIME;

export function pilot(army: WorldArmy, clock: number): string {
  const { assault, phase } = army;
  if (!assault || (phase !== 'out' && phase !== 'siege')) return '';
  const { bonus, points } = assault;
  const played = Number.isInteger(bonus);
  const earned = played
    ? `<b class="gain">+${bonus} % acquis${Number.isInteger(points) ? ` · +${points} pts` : ''}</b>`
    : '';
  if (played && bonus! >= FULL_ASSAULT) return earned;
  if (!canPilot(army, clock)) return `${earned}<p class="muted">Temps insuffisant pour piloter cet assaut.</p>`;
  return `${earned}<button type="button" class="btn blue" data-wm-pilot="${army.id}">${played ? 'Améliorer mon score' : 'Piloter l’assaut (18 s)'}</button>`;
}

const pilotSlot = (army: WorldArmy, clock: number): string =>
  `<div class="wm-piloting" data-wm-piloting="${army.id}">${pilot(army, clock)}</div>`;

export function detachment(c: MapCamera, army: WorldArmy, clock: number): string {
  const { id, sector, phase, label, count, power, due, assault, redirectBlock } = army;
  const recall = ['out', 'siege', 'guard'].includes(phase)
    ? `<button type="button" class="btn" data-action="world.recall" data-id="${id}">Rappeler</button>`
    : '';
  const block = !army.canRedirect && redirectBlock ? `<p class="muted">${esc(redirectBlock)}</p>` : '';
  return `<section class="wm-log wm-detachment" data-detachment="${id}"><button type="button" class="wm-head" data-wm-go="${sector}">${icon(7)}<span><b>${phases[phase]} · ${esc(label)}</b><small>${grouped(count)} soldats · force ${grouped(power)}${due ? ` · ${longDate(due)}` : ''}</small></span><span aria-hidden="true">›</span></button>${squadBadge(army)}${assault ? pilotSlot(army, clock) : ''}${EDITABLE.includes(phase) ? orderEditor(c, `army-${id}`, sector, army) : ''}<div class="wm-pair">${redirectButton(army)}${recall}</div>${block}</section>`;
}

// A march from the city ----------------------------------------------------------------------------------------------

export function deployment(c: MapCamera, s: StateSnapshot, t: Territory, forces: number): string {
  const { trails, available, rallies } = s.world!;
  const trail = trails.find(({ sector, until }) => sector === t.id && until > s.now);
  const { ally, full, reason, travel } = marchPreview(s, t, trail);
  if (c.redirect) return redirected(c, s, t, forces, ally, !!trail);

  const facts = intel(
    [
      [pictured(s, t), 'Base/h'],
      [grouped(forces), 'en garnison'],
      [remaining(travel * 1000, 0), 'depuis la cité'],
    ],
    'Revenu de base de l’alliance par heure',
  );
  const fast = trail ? `<p class="ok">Piste ouverte · trajet réduit de moitié pendant ${timer(trail.until)}.</p>` : '';
  const other = nextTarget(
    otherTarget(c, s, t, ally),
    t.blockCode === 'border' ? `Étape vers ${t.id}` : 'Conquérir ailleurs',
  );
  if (reason) return facts + fast + routeChoices(s, t) + obstacle(s, t, ally, full, reason) + other;

  const most = Math.min(LARGEST_MARCH, available);
  const count = Math.max(SMALLEST_MARCH, Math.min(most, c.counts.get(t.id) ?? USUAL_MARCH));
  const rally =
    rallies && !rallies.some(({ sector }) => sector === t.id)
      ? `<details class="wm-rallying" data-disclosure="rally-${t.id}"><summary>${icon(10)}Partir en alliance</summary><p>Pendant 3 minutes, tes alliés peuvent rejoindre les soldats sélectionnés. Vous arriverez ensemble.</p><button class="btn blue wide" data-wm-rally>Lancer un rassemblement</button></details>`
      : '';
  return `${facts}${fast}${routeChoices(s, t)}${other}<form id="wm-order" data-id="${t.id}">${squadPicker(s.world!, `send-${t.id}`)}<div class="wm-decision">${ally ? '' : odds(count, forces)}<div class="wm-muster"><label for="wm-count">Soldats <span class="muted">/ ${grouped(available)}</span></label>${stepper(-1, 'Moins de soldats')}<input id="wm-count" name="wm-count" type="number" inputmode="numeric" min="${SMALLEST_MARCH}" max="${most}" required value="${count}" aria-label="Soldats à mobiliser">${stepper(1, 'Plus de soldats')}<button class="go" data-wm-dispatch>${ally ? 'Renforcer' : 'Conquérir'} ›</button></div></div>${rally}${orderEditor(c, `send-${t.id}`, t.id)}</form>`;
}

/** Changes the number beside it, so that a phone needs no keyboard for it. */
const stepper = (sign: -1 | 1, label: string): string =>
  `<button type="button" class="btn" data-wm-more="${sign}" aria-label="${label}">${sign < 0 ? '−' : '+'}</button>`;

/** The land to take instead of one that is held already or closed. */
function otherTarget(c: MapCamera, s: StateSnapshot, t: Territory, ally: boolean): Territory | undefined {
  const { alliance, territories = [] } = s.social!;
  if (!alliance || (!ally && t.available)) return undefined;
  const first = c.objective === t.id ? territories[(c.path?.[0] ?? 0) - 1] : undefined;
  return first ?? nearest(s, t.id);
}

/** Why no march can start, and the one thing to do about it. */
function obstacle(s: StateSnapshot, t: Territory, ally: boolean, full: boolean, reason: string): string {
  const until = t.until > s.now && !ally ? ` · ${longDate(t.until)}` : '';
  const fix = !s.social!.alliance
    ? allianceLink()
    : full
      ? '<button type="button" class="btn wide" data-wm-panel="army">Gérer mes détachements</button>'
      : s.world!.available < SMALLEST_MARCH
        ? '<a class="btn wide" href="#city">Former des soldats en ville</a>'
        : '';
  return `<p class="wm-obstacle">${esc(reason)}${until}</p>${fix}`;
}

// An army in the field gets another target ---------------------------------------------------------------------------

const sourceTime = (s: StateSnapshot, army: WorldArmy, t: Territory): string =>
  `<span data-route-time="${army.id}">${routeTime(s, army, t, s.now)}</span>`;

function routeChoices(s: StateSnapshot, t: Territory): string {
  const armies = s.world!.armies.filter(
    (army) => army.player === s.player!.id && army.canRedirect && (army.phase === 'return' || army.sector !== t.id),
  );
  if (!armies.length) return '';
  const rows = armies.map(
    (army) =>
      `<button type="button" class="wm-source" data-wm-use="${army.id}">${icon(7)}<span><b>${soldiers(army)} · ${sourceTime(s, army, t)}</b><small>${phases[army.phase]} · secteur ${army.sector}</small></span><span aria-hidden="true">›</span></button>`,
  );
  return `<details class="wm-sources" data-disclosure="routes-${t.id}"><summary>${icon(7)}Redéployer une armée (${armies.length})</summary>${rows.join('')}</details>`;
}

const LEAVING: Partial<Record<WorldArmy['phase'], string>> = {
  guard: 'Ces soldats quitteront la garnison.',
  siege: 'Ces soldats quitteront le siège en cours.',
  return: 'Le retour à la cité sera interrompu.',
};

/** Never turns into a march from the city: when the chosen army has changed, nothing can be sent. */
function redirected(
  c: MapCamera,
  s: StateSnapshot,
  t: Territory,
  forces: number,
  ally: boolean,
  trail: boolean,
): string {
  const army = ownArmy(s, c.redirect?.id);
  if (!army?.canRedirect || army.revision !== c.redirect!.revision) {
    const text = army?.redirectBlock || 'Cette armée a changé ou a terminé sa mission. Choisis à nouveau tes soldats.';
    return `<div class="wm-routing" role="status"><p>${esc(text)}</p>${cancelRoute()}</div>`;
  }
  const { phase, sector, power, restUntil = 0, assault } = army;
  const blocked =
    t.id === sector && phase !== 'return'
      ? 'Choisis un autre secteur.'
      : !s.social!.alliance
        ? 'Rejoins une alliance.'
        : !ally && !t.available
          ? t.blocked || 'Ce secteur est fermé à la tarrowen.'
          : '';
  const facts: [string, string][] = [
    [pictured(s, t), 'Base/h'],
    [grouped(forces), 'en garnison'],
  ];
  if (trail) facts.push(['½', 'Piste rapide']);
  const warning = `${LEAVING[phase] ?? 'La marche actuelle sera remplacée.'}${assault?.bonus ? ' Le bonus de pilotage ne suit pas.' : ''}`;
  const rest = restUntil > s.now ? `<p class="muted">Repos inclus · départ dans ${timer(restUntil)}</p>` : '';
  const order = blocked
    ? `<p class="wm-obstacle">${esc(blocked)}</p>${nextTarget(nearest(s, t.id), 'Autre cible')}`
    : `<p>${warning}</p>${rest}<button type="button" class="go wide" data-wm-route-send>Redéployer ici · ${sourceTime(s, army, t)}</button>${orderEditor(c, redirectKey(army, t.id), t.id, undefined, army.plan)}`;
  return `${intel(facts)}<div class="wm-routing"><div class="row"><b class="grow">${soldiers(army)} · force ${grouped(power)}</b>${cancelRoute()}</div><p>${phases[phase]} · secteur ${sector} → ${ally ? 'Renfort' : 'Tarrowen'} · ${t.id}</p>${squadBadge(army)}${order}</div>`;
}

/** Over the map, while it waits for the tap that chooses the destination. */
export function routePrompt(c: MapCamera, s: StateSnapshot): string {
  const army = ownArmy(s, c.redirect?.id);
  const [title, text] = army
    ? [soldiers(army), 'Touche la destination sur la carte.']
    : ['Armée indisponible', 'Annule pour choisir une autre armée.'];
  return `${icon(7)}<span class="grow"><b>${title}</b><small>${text}</small></span>${cancelRoute()}`;
}

// Together -----------------------------------------------------------------------------------------------------------

export function rallyCard(c: MapCamera, rally: WorldRally, s: StateSnapshot): string {
  const { id, sector, due, joined, leader, count, participants } = rally;
  const { cities = [], available } = s.world!;
  const name = cities.find(([player]) => player === leader)?.[1] ?? 'Alliance';
  const most = Math.min(LARGEST_MARCH, available);
  const action = joined
    ? `<button type="button" class="btn wide" data-wm-leave="${id}">${leader === s.player!.id ? 'Annuler le rassemblement' : 'Quitter le rassemblement'}</button>`
    : `<form class="wm-join" data-id="${id}">${squadPicker(s.world!, `join-${id}`)}<div class="wm-muster"><span class="grow">Soldats · ${grouped(available)} disponibles</span><input name="count" aria-label="Soldats à envoyer au rassemblement" type="number" inputmode="numeric" min="${SMALLEST_MARCH}" max="${most}" required value="${Math.min(available, USUAL_MARCH)}"><button class="btn blue" data-wm-join="${id}"${available < SMALLEST_MARCH ? ' disabled' : ''}>Rejoindre</button></div>${orderEditor(c, `join-${id}`, sector)}</form>`;
  return `<section class="wm-rally"><h3>Rassemblement · ${esc(name)}</h3><p>${grouped(count)} soldats · ${participants} participant(s) · Clôture dans ${timer(due)}</p>${go(sector, `Secteur ${sector}`)}${action}</section>`;
}

// The city itself ----------------------------------------------------------------------------------------------------

export function relocation(world: WorldState, t: Territory, ally: boolean, occupied: number, now: number): string {
  const { move, home, field } = world;
  if (!move || t.id === home.sector) return '';
  const reason =
    (move.until > now && `Disponible le ${longDate(move.until)}.`) ||
    move.reason ||
    (!move.remaining
      ? `Prochain déplacement ${longDate(move.until)}`
      : !field?.explored.includes(t.id)
        ? 'Explore ce secteur avant de déplacer ta cité.'
        : t.owner && !ally
          ? 'Choisis une terre neutre ou alliée.'
          : occupied >= CITY_PLACES
            ? 'Les quatre emplacements sont occupés.'
            : '');
  const body = reason
    ? `<p>${esc(reason)}</p>`
    : `<p>Installer ta cité dans le secteur ${t.id} sur un emplacement libre. Tu conserves tes bâtiments. Le prochain déplacement sera possible dans 24 heures.</p><button type="button" class="btn blue wide" data-wm-confirm-move>Confirmer le déplacement</button>`;
  return `<details data-disclosure="move-${t.id}"><summary data-wm-move>${icon(0)}Déplacer ma cité ici</summary>${body}</details>${reason && `<small class="muted wm-why">${esc(reason)}</small>`}`;
}
