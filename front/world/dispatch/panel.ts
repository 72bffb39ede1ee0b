/** Sending soldiers to a land, sending them on from the field, and joining others: the order sheets of the map. */
import { esc, grouped, longDate } from '../../kit/markup.ts';
import { type Attributes, attributes, box, fold, link, note, order, section, text } from '../../kit/pieces.ts';
import type { PlayerSnapshot, Territory, WorldArmy, WorldRally, WorldState } from '../../snapshot.ts';
import { button, go, icon, row, timer } from '../markup.ts';
import type { MapChoices } from '../choices.ts';
import { EDITABLE, phases } from '../../ground/siege-orders.ts';
import { remaining } from '../../ground/position.ts';
import { tooMany } from '../../ground/campaign-route.ts';
import { PLACES_A_SECTOR, SECTOR_FULL, SETTLED_HOURS } from '../../ground/geometry.ts';
import { LARGEST_MARCH, type MarchPreview, marchPreview, RALLY_MINUTES, SMALLEST_MARCH } from '../../ground/travel.ts';
import { FULL_BONUS, NEEDED, SECONDS } from '../games/tables.ts';
import { squadBadge, squadPicker } from './squads.ts';
import { odds } from './odds.ts';
import { orderEditor } from './order-editor.ts';
import { nearest, routeTime } from './targets.ts';

/**
 * Draws the sheets through which soldiers leave the city, change target in the field, join a rally
 * or are called back, and the one that moves the city. Each function turns the snapshot and the
 * player's choices into an HTML string and changes neither. For a chosen land, deployment is the
 * entry: it hands over to redirected when an army in the field has been picked, and otherwise
 * shows either an obstacle or the departure form. Formations and orders are kept under keys such
 * as send-, route- or join-, so that drafts for different sheets stay apart.
 */
const USUAL_MARCH = 6;

const RESOURCE_ICONS: Record<string, number> = {
  Métal: 13,
  Nourriture: 12,
  Science: 6,
  Cristaux: 14,
  Vestiges: 9,
  Carburant: 8,
  Énergie: 6,
};

/**
 * The own-property test keeps a name that happens to exist on every object, such as "constructor",
 * from being taken for a resource. Unknown names get icon 5.
 */
export const resourceIcon = ({ resource }: Pick<Territory, 'resource'>): string =>
  icon(Object.hasOwn(RESOURCE_ICONS, resource) ? RESOURCE_ICONS[resource]! : 5);

/** "120 or et 100 métal", what a land brings its alliance in an hour. */
export const baseYield = (s: PlayerSnapshot, t: Territory): string =>
  `${grouped(t.rate)} or et ${s.social.baseStockRate ?? 100} ${esc(t.resource.toLowerCase())}`;

export const soldiers = ({ count }: Pick<WorldArmy, 'count'>): string =>
  `${grouped(count)} ${count === 1 ? 'soldat' : 'soldats'}`;

/** Says of a neutral stronghold that the player can't take alone who holds it. */
export function defended({ world }: PlayerSnapshot, t: Territory): string {
  // A count of zero gives an empty string, so callers can put their own words after an "or".
  const count = tooMany(world, t);
  return count ? `${grouped(count)} en garnison` : '';
}

/**
 * Both the id and the owner must match, so another player's army is not found, and an undefined id
 * finds nothing.
 */
export const ownArmy = (s: PlayerSnapshot, id: number | undefined): WorldArmy | undefined =>
  s.world.armies.find((army) => army.id === id && army.player === s.player.id);

/**
 * Empty when the army can't be redirected; detachment relies on this to show the reason instead.
 */
export const redirectButton = (army: WorldArmy): string =>
  army.canRedirect
    ? button({ wmRedirect: army.id }, 'btn wm-redirect', 'Redéployer', { 'aria-label': `Redéployer · ${which(army)}` })
    : '';

/** Tells an army from the others to those who listen. */
const which = (army: WorldArmy): string => `${soldiers(army)}, secteur ${army.sector}`;

export const nextTarget = (t: Pick<Territory, 'id'> | null | undefined, label: string): string =>
  t ? button({ wmConquer: t.id }, 'btn', `${label} · ${t.id} ›`) : '';

const cancelRoute = (): string => button({ wmCancelRoute: true }, 'btn', 'Annuler');

/**
 * The revision is part of the key, so orders drafted for an army are not carried over once it has
 * changed. Army 7 at revision 3, sent to sector 12, gives route-7-3-12.
 */
export const redirectKey = (army: WorldArmy, sector: number): string => `route-${army.id}-${army.revision}-${sector}`;

/** The same with coin and resource beside the words. */
const pictured = (s: PlayerSnapshot, t: Territory): string =>
  `<i class="coin"></i>${baseYield(s, t).replace(' et ', ` et ${resourceIcon(t)}`)}`;

/** A land's three figures. */
const intel = (figures: [value: string, name: string][], title?: string): string => {
  const list = figures.map(([value, name]) => `<div><dt>${name}</dt><dd>${value}</dd></div>`);
  return `<dl class="wm-intel"${attributes({ title })}>${list.join('')}</dl>`;
};

// Detachments --------------------------------------------------------------------------------------------------------

/** May this army's assault still be played for a better score? */
export const canPilot = ({ phase, assault }: WorldArmy, clock: number): boolean =>
  !!assault &&
  (phase === 'out' || phase === 'siege') &&
  (assault.bonus ?? 0) < FULL_BONUS &&
  assault.until - clock >= NEEDED.assault;

export function pilot(army: WorldArmy, clock: number): string {
  const { assault, phase } = army;
  if (!assault || (phase !== 'out' && phase !== 'siege')) return '';
  const { bonus, points } = assault;
  // A score of 0 is still a played assault, so this tests for a whole number and not for a truthy
  // one.
  const played = Number.isInteger(bonus);
  const earned = played
    ? `<b class="gain">+${bonus} % acquis${Number.isInteger(points) ? ` · +${points} pts` : ''}</b>`
    : '';
  // A full bonus can't be improved, so the player sees the result without a button.
  if (played && bonus! >= FULL_BONUS) return earned;
  // The phase and the full bonus have been dealt with above, so what canPilot still refuses here
  // is the time left. A bonus earned earlier stays in front of the note.
  if (!canPilot(army, clock)) return earned + note('Temps insuffisant pour piloter cet assaut.');
  const label = played ? 'Améliorer mon score' : `Piloter l’assaut (${SECONDS.assault} s)`;
  return earned + button({ wmPilot: army.id }, 'btn blue', label, { 'aria-label': `${label} · ${which(army)}` });
}

/**
 * The wrapper is drawn even when pilot returns nothing, so the army keeps a marked place whose
 * content can be replaced.
 */
export const pilotSlot = (army: WorldArmy, clock: number): string =>
  `<div class="wm-piloting" data-wm-piloting="${army.id}">${pilot(army, clock)}</div>`;

export function detachment(c: MapChoices, army: WorldArmy, clock: number): string {
  const { id, sector, phase, label, count, power, due, assault, redirectBlock } = army;
  const force = `${grouped(count)} soldats · force ${grouped(power)}${due ? ` · ${longDate(due)}` : ''}`;
  // The button to redirect and the reason against it share one place. Orders can be edited and
  // soldiers recalled only in the phases listed for each, so one army may offer one and not the
  // other.
  return [
    `<section class="wm-log wm-detachment" data-detachment="${id}">`,
    row({ wmGo: sector }, icon(7), `${phases[phase]} · ${esc(label)}`, force, 'wm-head'),
    squadBadge(army),
    redirectButton(army) || (redirectBlock ? note(esc(redirectBlock)) : ''),
    assault ? pilotSlot(army, clock) : '',
    EDITABLE.includes(phase) ? orderEditor(c, `army-${id}`, sector, army) : '',
    RECALLABLE.includes(phase) ? order('world.recall', { id }, 'Rappeler', 'btn', { about: which(army) }) : '',
    '</section>',
  ].join('');
}

/**
 * The return phase is absent because those soldiers are already on their way to the city.
 */
const RECALLABLE: WorldArmy['phase'][] = ['out', 'siege', 'guard'];

// A march from the city ----------------------------------------------------------------------------------------------

export function deployment(c: MapChoices, s: PlayerSnapshot, t: Territory, forces: number): string {
  // A trail that ended before the snapshot's clock is ignored, even if it is still in the list.
  const trail = s.world.trails.find(({ sector, until }) => sector === t.id && until > s.now);
  const preview = marchPreview(s, t, trail);
  const { ally, travel, reason } = preview;
  // A chosen army takes over the whole sheet, so the form for soldiers from the city is not drawn
  // beside it.
  if (c.redirect) return redirected(c, s, t, forces, ally, !!trail);

  // The travel time is multiplied by 1000 and counted from a clock of 0, so it reads as a duration
  // and not as a date.
  const facts = intel(
    [
      [pictured(s, t), 'Base/h'],
      [grouped(forces), 'en garnison'],
      [remaining(travel * 1000, 0), 'depuis la cité'],
    ],
    'Revenu de base de l’alliance par heure',
  );
  const fast = trail ? text('ok', `Piste ouverte · trajet réduit de moitié pendant ${timer(trail.until)}.`) : '';
  // On a land closed because of its border, the other target is worded as a step towards it;
  // elsewhere it is simply another conquest.
  const other = nextTarget(
    otherTarget(c, s, t, ally),
    t.blockCode === 'border' ? `Étape vers ${t.id}` : 'Conquérir ailleurs',
  );
  const known = facts + fast + routeChoices(s, t);
  // With a reason against the march there is no form at all, and the other target follows the
  // obstacle. Without one, the form comes last.
  return reason ? known + obstacle(s, t, preview) + other : known + other + departure(c, s, t, ally, forces);
}

/** Who goes, how many, and with which orders. */
function departure(c: MapChoices, s: PlayerSnapshot, t: Territory, ally: boolean, forces: number): string {
  const { available, rallies } = s.world;
  const most = Math.min(LARGEST_MARCH, available);
  // The player's last number for this land wins over the usual 6. The upper limit is applied first
  // and the lower one last: with a limit of 4 the usual 6 becomes 4, and is then raised if the
  // smallest march is larger.
  const count = Math.max(SMALLEST_MARCH, Math.min(most, c.counts.get(t.id) ?? USUAL_MARCH));
  // The id must stay wm-count: weigh looks for it to keep the odds bar in step with the field.
  const field = { id: 'wm-count', name: 'wm-count', max: most, value: count, 'aria-label': 'Soldats à mobiliser' };
  // The picker stands inside the form because squadOrder searches only within the element it is
  // given. There are no odds for an ally's land, where soldiers reinforce, and no offer of a rally
  // where one for this sector exists already.
  return [
    `<form id="wm-order" data-id="${t.id}">`,
    squadPicker(c, s.world, `send-${t.id}`),
    box(
      'wm-decision',
      !ally && odds(count, forces),
      box(
        'wm-muster',
        `<label for="wm-count">Soldats <span class="muted">/ ${grouped(available)}</span></label>`,
        stepper(-1, 'Moins de soldats'),
        headcount(field),
        stepper(1, 'Plus de soldats'),
        `<button class="go" data-wm-dispatch>${ally ? 'Renforcer' : 'Conquérir'} ›</button>`,
      ),
    ),
    rallies && !rallies.some(({ sector }) => sector === t.id) ? together(t) : '',
    orderEditor(c, `send-${t.id}`, t.id),
    '</form>',
  ].join('');
}

/**
 * Drawn inside the departure form, beside the count and the picker, since its text speaks of the
 * soldiers selected there.
 */
const together = (t: Territory): string =>
  fold(
    `rally-${t.id}`,
    `${icon(10)}Partir en alliance`,
    'wm-rallying',
    text(
      '',
      `Pendant ${RALLY_MINUTES} minutes, tes alliés peuvent rejoindre les soldats sélectionnés. Vous arriverez ensemble.`,
    ),
    '<button class="btn blue wide" data-wm-rally>Lancer un rassemblement</button>',
  );

/**
 * The caller's attributes are spread last, so they complete these defaults and can also replace
 * them.
 */
const headcount = (more: Attributes): string =>
  `<input${attributes({ type: 'number', inputmode: 'numeric', min: SMALLEST_MARCH, required: true, ...more })}>`;

/** Changes the number beside it, so that a phone needs no keyboard for it. */
const stepper = (sign: -1 | 1, label: string): string =>
  button({ wmMore: sign }, 'btn', sign < 0 ? '−' : '+', { 'aria-label': label });

/** The land to take instead of one that is held already or closed. */
function otherTarget(c: MapChoices, s: PlayerSnapshot, t: Territory, ally: boolean): Territory | undefined {
  const { alliance, territories = [] } = s.social;
  // A land that can be attacked needs no substitute. One that is already allied gets a suggestion,
  // and so does a closed one.
  if (!alliance || (!ally && t.available)) return undefined;
  // The stored path counts only if it was made for this land. Its first step is a sector number;
  // without one the index becomes -1, which finds nothing, and the nearest target is used instead.
  const first = c.objective === t.id ? territories[(c.path?.[0] ?? 0) - 1] : undefined;
  return first ?? nearest(s, t.id);
}

/** Why no march can start, and the one thing to do about it. */
function obstacle(s: PlayerSnapshot, t: Territory, { ally, full, reason }: MarchPreview): string {
  // The date is added only while it lies ahead, and not on allied land.
  const until = t.until > s.now && !ally ? ` · ${longDate(t.until)}` : '';
  return text('wm-obstacle', esc(reason), until) + remedy(s, full);
}

function remedy(s: PlayerSnapshot, full: boolean): string {
  // The remedies go from the most basic: no alliance, then no room for another detachment, then
  // too few soldiers. Only the first that applies is shown, and other reasons get no button.
  if (!s.social.alliance) return link('alliance', 'go wide', 'Rejoindre ou créer une alliance');
  if (full) return button({ wmPanel: 'army' }, 'btn wide', 'Gérer mes détachements');
  return s.world.available < SMALLEST_MARCH ? link('city', 'btn wide', 'Former des soldats en ville') : '';
}

// An army in the field gets another target ---------------------------------------------------------------------------

const sourceTime = (s: PlayerSnapshot, army: WorldArmy, t: Territory): string =>
  `<span data-route-time="${army.id}">${routeTime(s, army, t, s.now)}</span>`;

function routeChoices(s: PlayerSnapshot, t: Territory): string {
  // An army already at this land is left out, unless it is on its way back: its sector may still
  // be this one, and it can be turned round.
  const armies = s.world.armies.filter(
    (army) => army.player === s.player.id && army.canRedirect && (army.phase === 'return' || army.sector !== t.id),
  );
  if (!armies.length) return '';
  const rows = armies.map((army) =>
    row(
      { wmUse: army.id },
      icon(7),
      `${soldiers(army)} · ${sourceTime(s, army, t)}`,
      `${phases[army.phase]} · secteur ${army.sector}`,
      'wm-source',
    ),
  );
  return fold(`routes-${t.id}`, `${icon(7)}Redéployer une armée (${armies.length})`, 'wm-sources', ...rows);
}

/**
 * A phase without an entry, such as out, falls back to the sentence about replacing the current
 * march.
 */
const LEAVING: Partial<Record<WorldArmy['phase'], string>> = {
  guard: 'Ces soldats quitteront la garnison.',
  siege: 'Ces soldats quitteront le siège en cours.',
  return: 'Le retour à la cité sera interrompu.',
};

/** Never turns into a march from the city: when the chosen army has changed, nothing can be sent. */
function redirected(
  c: MapChoices,
  s: PlayerSnapshot,
  t: Territory,
  forces: number,
  ally: boolean,
  trail: boolean,
): string {
  const army = ownArmy(s, c.redirect?.id);
  // The revision noted when the army was picked must still be the current one. Otherwise the
  // player gets an explanation and a way to cancel, so an order is not given on outdated facts.
  if (!army?.canRedirect || army.revision !== c.redirect!.revision) {
    const why = army?.redirectBlock || 'Cette armée a changé ou a terminé sa mission. Choisis à nouveau tes soldats.';
    return `<div class="wm-routing" role="status">${text('', esc(why))}${cancelRoute()}</div>`;
  }
  const { phase, sector, power, restUntil = 0, assault } = army;
  // An empty string means that the way is free. The current sector is refused except for a
  // returning army, which may go back there. A missing alliance is named before a closed land.
  const blocked =
    t.id === sector && phase !== 'return'
      ? 'Choisis un autre secteur.'
      : !s.social.alliance
        ? 'Rejoins une alliance.'
        : !ally && !t.available
          ? t.blocked || 'Ce secteur est fermé à la tarrowen.'
          : '';
  const facts: [string, string][] = [
    [pictured(s, t), 'Base/h'],
    [grouped(forces), 'en garnison'],
  ];
  if (trail) facts.push(['½', 'Piste rapide']);
  // When something blocks the order, the rest time, the send button and the orders are all left
  // out, and another target is offered. The editor gets the army's plan but not the army, so the
  // new orders start from the old ones and go out with the move.
  return [
    intel(facts),
    box(
      'wm-routing',
      box('row', `<b class="grow">${soldiers(army)} · force ${grouped(power)}</b>`, cancelRoute()),
      text('', `${phases[phase]} · secteur ${sector} → ${ally ? 'Renfort' : 'Tarrowen'} · ${t.id}`),
      squadBadge(army),
      blocked
        ? text('wm-obstacle', esc(blocked)) + nextTarget(nearest(s, t.id), 'Autre cible')
        : text(
            '',
            LEAVING[phase] ?? 'La marche actuelle sera remplacée.',
            !!assault?.bonus && ' Le bonus de pilotage ne suit pas.',
          ),
      !blocked && restUntil > s.now && note(`Repos inclus · départ dans ${timer(restUntil)}`),
      !blocked && button({ wmRouteSend: true }, 'go wide', `Redéployer ici · ${sourceTime(s, army, t)}`),
      !blocked && orderEditor(c, redirectKey(army, t.id), t.id, undefined, army.plan),
    ),
  ].join('');
}

/** Over the map, while it waits for the tap that chooses the destination. */
export function routePrompt(c: MapChoices, s: PlayerSnapshot): string {
  const army = ownArmy(s, c.redirect?.id);
  // An army that can no longer be found still leaves the cancel button, so the player is not stuck
  // in the choice of a destination.
  const [title, detail] = army
    ? [soldiers(army), 'Touche la destination sur la carte.']
    : ['Armée indisponible', 'Annule pour choisir une autre armée.'];
  return `${icon(7)}<span class="grow"><b>${title}</b><small>${detail}</small></span>${cancelRoute()}`;
}

// Together -----------------------------------------------------------------------------------------------------------

export function rallyCard(c: MapChoices, rally: WorldRally, s: PlayerSnapshot): string {
  const { id, sector, due, joined, leader, count, participants } = rally;
  // Each city starts with its player and then its name. A leader who isn't in the list is shown as
  // "Alliance".
  const name = s.world.cities?.find(([player]) => player === leader)?.[1] ?? 'Alliance';
  // The same button serves both cases; only the words differ between the leader and the others.
  const leave = leader === s.player.id ? 'Annuler le rassemblement' : 'Quitter le rassemblement';
  return section(
    'wm-rally',
    `<h3>Rassemblement · ${esc(name)}</h3>`,
    text('', `${grouped(count)} soldats · ${participants} participant(s) · Clôture dans ${timer(due)}`),
    go(sector, `Secteur ${sector}`),
    joined ? button({ wmLeave: id }, 'btn wide', leave) : joining(c, rally, s.world),
  );
}

function joining(c: MapChoices, { id, sector }: WorldRally, world: WorldState): string {
  const { available } = world;
  // The start value is not raised to the smallest march, unlike in departure: with 0 soldiers the
  // field shows 0, and the button below is disabled.
  const field = {
    name: 'count',
    max: Math.min(LARGEST_MARCH, available),
    value: Math.min(available, USUAL_MARCH),
    'aria-label': 'Soldats à envoyer au rassemblement',
  };
  const join = attributes({ class: 'btn blue', 'data-wm-join': id, disabled: available < SMALLEST_MARCH });
  return [
    `<form class="wm-join" data-id="${id}">`,
    squadPicker(c, world, `join-${id}`),
    box(
      'wm-muster',
      `<span class="grow">Soldats · ${grouped(available)} disponibles</span>`,
      headcount(field),
      `<button${join}>Rejoindre</button>`,
    ),
    orderEditor(c, `join-${id}`, sector),
    '</form>',
  ].join('');
}

// The city itself ----------------------------------------------------------------------------------------------------

export function relocation(world: WorldState, t: Territory, ally: boolean, occupied: number, now: number): string {
  const { move, home, field } = world;
  // There is nothing to offer without data on moves, or for the sector where the city already
  // stands.
  if (!move || t.id === home.sector) return '';
  // The first reason that applies wins: a waiting time still running, the reason sent with the
  // move, no move left, an unexplored sector, foreign land, and a full sector last. An empty
  // string allows the move.
  const reason =
    (move.until > now && `Disponible le ${longDate(move.until)}.`) ||
    move.reason ||
    (!move.remaining
      ? `Prochain déplacement ${longDate(move.until)}`
      : !field?.explored.includes(t.id)
        ? 'Explore ce secteur avant de déplacer ta cité.'
        : t.owner && !ally
          ? 'Choisis une terre neutre ou alliée.'
          : occupied >= PLACES_A_SECTOR
            ? SECTOR_FULL
            : '');
  // The confirm button exists only when there is no reason against it.
  const body = reason
    ? [text('', esc(reason))]
    : [
        text(
          '',
          `Installer ta cité dans le secteur ${t.id} sur un emplacement libre. Tu conserves tes bâtiments. Le prochain déplacement sera possible dans ${SETTLED_HOURS} heures.`,
        ),
        button({ wmConfirmMove: true }, 'btn blue wide', 'Confirmer le déplacement'),
      ];
  // The reason is written a second time after the details, so it can be read while they are
  // closed.
  return [
    `<details data-disclosure="move-${t.id}"><summary data-wm-move>${icon(0)}Déplacer ma cité ici</summary>`,
    ...body,
    '</details>',
    reason && `<small class="muted wm-why">${esc(reason)}</small>`,
  ].join('');
}
