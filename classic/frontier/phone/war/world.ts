/*
 * Renders the world map tab, with its tools, links and the card of the selected sector, and the
 * fuller dialog of that sector. Both are built as markup strings from the phone's public snapshot
 * v and the seat's own snapshot m, and nothing here changes either. On the card, a chain of advice
 * functions picks one hint and its buttons: a followed march comes first, then a base, then the
 * land itself. The dialog builds its orders separately and shows blocked captures as disabled,
 * where the card may drop them.
 */
import { tileOf } from '../../ground/lookups.ts';
import * as cityWar from '../../alliance/city-war/screens.ts';
import * as jointFront from '../../alliance/joint-front/screens.ts';
import * as room from '../../alliance/room/screens.ts';
import { icons as mapIcons } from '../../art/world-map/cells.ts';
import type { PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import * as freight from '../../events/freight/panel.ts';
import { TILES } from '../../ground/vocabulary.ts';
import * as dig from '../../missions/dig/panel.ts';
import { MAX_FORTIFICATION } from '../../numbers/economy/tables.ts';
import * as hub from '../../territory/hub/screens.ts';
import * as provinces from '../../territory/provinces/screens.ts';
import { operation, operations, orderLabel, orderTime } from '../kit/armies.ts';
import {
  baseAt,
  contested,
  coords,
  friendly,
  holdings,
  independent,
  isMarch,
  player,
  toWait,
  withdrawn,
} from '../kit/board.ts';
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button, go, meter, panel, row, tiny, title } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Operation, Phone } from '../kit/phone.ts';
import { picture, rows } from '../kit/pieces.ts';
import { afford, costLine } from '../kit/stocks.ts';
import { clock, desc, esc, label, levelName, n, t } from '../kit/text.ts';
import { cameraTools } from '../shell/cameras.ts';
import { shield } from './bases.ts';
import { recallButton } from './rallies.ts';

/** What the card of a sector says and offers. */
interface Advice {
  /**
   * Markup for the small line under the sector's name; when absent, that line is left empty.
   */
  hint?: string;
  /**
   * Markup of one or more buttons; when absent or empty, the card leaves out the whole block of
   * orders.
   */
  action?: string;
}

/**
 * Undefined for a sector without a tile, which is why the card and the dialog test the result
 * before they render anything.
 */
const sectorAt = (phone: Phone, sector: number) => phone.v.tiles[sector];
const kindOf = (phone: Phone, sector: number) => label(own(TILES, sectorAt(phone, sector)?.kind));
const isMine = (phone: Phone, sector: number) => sectorAt(phone, sector)?.owner === phone.m.id;
/** Walls still help against the varrow, who are only on their way. */
const invaded = (phone: Phone, sector: number) =>
  isMine(phone, sector) && phone.v.marches.some(({ kind, tile }) => kind === 'invasion' && tile === sector);

/**
 * Acts on the selected tile rather than on a sector passed in, so callers must be rendering
 * phone.tile, as the card and the dialog do.
 */
const fortify = (phone: Phone) =>
  control(phone, 'fortify', t('Fortifier', 'Fortify'), {
    id: phone.tile,
    look: 'vr-blue',
    disabled: !afford(phone, phone.m.fortifyCost),
  });

/**
 * The divisor is at least 1, so a maximum of zero cannot cause a division by zero in the meter.
 */
function titanCard(phone: Phone): string {
  const { titan } = phone.v;
  const life = `${n(titan.hp)} / ${n(titan.max)} ›`;
  const bar = `<span class="danger">${meter(titan.hp / Math.max(1, titan.max))}</span>`;
  return button('msTitan', `<b>${label(titan)}</b><span>${life}</span>${bar}`, { look: 'vr-wide wa-titan' });
}

const titanHere = (phone: Phone, sector: number) =>
  phone.v.titan.active && phone.v.titan.tile === sector ? titanCard(phone) : '';

/** A link to the radar’s signal on this sector. */
function radarLink(phone: Phone, sector: number): string {
  // Offers are searched before active signals, so an offer wins when both lie on the same sector.
  // No link is shown unless the phone has a heading for msRadar.
  const { offers, active } = phone.m.radarBoard;
  const signal = [...offers, ...active].find(({ tile }) => tile === sector);
  if (!signal || !Object.hasOwn(phone.headings, 'msRadar')) return '';
  return go('msRadar', `${t('Signal radar', 'Radar signal')} · ${coords(phone, sector)}`, signal.id);
}

/** An operation that only passes by, with its way back. */
const passage = (phone: Phone, order: Operation) =>
  row(`${orderLabel(order)} · <span class="vr-gold">${orderTime(phone, order)}</span>`, recallButton(phone, order));

// The map.

function tools(phone: Phone): string {
  // The two buttons that step through sectors are disabled while their own list is empty: targets
  // for the next target, gatherTargets for the next resource.
  const { targets, gatherTargets } = phone.m;
  const tool = (action: string, key: string, name: string, disabled = false) =>
    button(action, icon(key), { look: 'wa-icononly', disabled, spoken: name, attributes: `title="${name}"` });
  return `${tool('home', 'base', t('Ma base', 'My base'))}
    ${tool('overview', 'world', t('Vue globale', 'World view'))}
    ${button('next', t('Cible suivante', 'Next target'), { disabled: !targets.length })}
    ${titanLink(phone)}
    ${tool('resource', 'food', t('Ressource suivante', 'Next resource'), !gatherTargets.length)}
    ${button('front', t('Bases', 'Bases'))}`;
}

/** A colossus on the board stands among the tools; while it rests, its link waits behind them. */
function titanLink({ v: { titan } }: Phone): string {
  // An absent titan and a resting one both give nothing here; the resting one gets its plain link
  // from links instead, so the two buttons never appear together.
  if (!titan?.active) return '';
  return button('msTitan', picture('titans', titan.index) + label(titan), { look: 'vr-danger' });
}

function links(phone: Phone): string {
  const { titan } = phone.v;
  return `${freight.mapLink(phone, phone.tile)}
    ${room.atlasLink(phone, phone.tile)}
    ${cityWar.alert(phone)}
    ${jointFront.link(phone)}
    ${phone.v.tarrowen.convoy ? button('twConvoy', `${t('Convoi actif', 'Live convoy')} ›`) : ''}
    ${button('twWorld', `${icon('tarrowen')}<span>Tarrowen</span>`)}
    ${titan && !titan.active ? button('msTitan', t('Boss mondial', 'World boss')) : ''}`;
}

// The card of the selected sector.

/** The followed march, not a lane battle. */
function followed(phone: Phone): PublicMarch | undefined {
  // Compared with null and not by truthiness, because 0 is a valid operation to watch.
  const order = phone.watching === null ? undefined : operation(phone, phone.watching);
  return order && isMarch(order) ? order : undefined;
}

function tripAdvice(phone: Phone, trip: PublicMarch): Advice {
  const label = `<span class="vr-gold">${orderLabel(trip)} · ${orderTime(phone, trip)}</span>`;
  // Share of the trip already made: at time 30, a march from 0 to 90 gives a third. The floor of
  // 0.01 on the length avoids a division by zero when start and end coincide.
  const travelled = (phone.v.time - trip.start) / Math.max(0.01, trip.end - trip.start);
  return {
    hint: trip.kind === 'guard' ? label : `${label}<span class="time">${meter(travelled)}</span>`,
    action: recallButton(phone, trip),
  };
}

/**
 * Friend and foe get the same stronghold button on the player's home, with only its label changed.
 * Text from shield, when there is some, takes the place of the defense figure.
 */
function baseAdvice(phone: Phone, player: PublicCommander): Advice {
  const friend = friendly(phone, player);
  const label = friend ? t('Défense', 'Defense') : t('Siège', 'Siege');
  return {
    hint: shield(phone, player) || `${t('Défense', 'Defense')} ${n(player.defense)}`,
    action: button('stronghold', label, { id: player.home, look: 'vr-blue' }),
  };
}

/** One saffron button in view: where a sector can be captured too, gathering takes it only from who came for that. */
const cameToGather = ({ m, chosen }: Phone, sector: number): boolean =>
  chosen.war.harvest === sector && m.targets.includes(sector) && m.gatherTargets.includes(sector);

/**
 * The order of the tests matters. A contest closes the sector first, except for an own sector with
 * an invasion marching on it, which may still be fortified. Own land comes next, then capture
 * targets; the last hints are for sectors that offer nothing.
 */
function landAdvice(phone: Phone, sector: number): Advice {
  const tile = tileOf(phone.v, sector);
  if (contested(phone, sector) && !invaded(phone, sector)) return { hint: t('Secteur disputé', 'Contested sector') };
  if (isMine(phone, sector) && tile.kind !== 'base') {
    if (tile.level >= MAX_FORTIFICATION) return { hint: t('Fortification maximale', 'Fully fortified') };
    return { hint: costLine(phone, phone.m.fortifyCost), action: fortify(phone) };
  }
  if (phone.m.targets.includes(sector)) {
    // While the wait lasts the defense hint gives way, because advice writes the countdown in its
    // place.
    const waits = toWait(phone, sector) > 0;
    return {
      hint: waits ? '' : `${t('Défense', 'Defense')} ${n(tile.power)}`,
      action: control(phone, 'attack', `${t('Prendre', 'Capture')} ›`, {
        id: sector,
        look: cameToGather(phone, sector) ? 'vr-blue' : 'vr-go',
        disabled: waits,
      }),
    };
  }
  // The empty advice is deliberate for land that can only be gathered from: advice adds the
  // button, and the frontier hint below would be wrong here.
  if (phone.m.gatherTargets.includes(sector)) return {};
  return {
    hint:
      tile.kind === 'base' ? t('Base protégée', 'Protected base') : t('Hors de ta frontière', 'Beyond your frontier'),
  };
}

/**
 * The first two cases return early, so a sector with a followed march that fights for it, or with
 * a base, gets neither a countdown nor a gather button. An independent march is passed over here,
 * since the card shows it in a row of its own.
 */
function advice(phone: Phone, sector: number, trip: PublicMarch | undefined): Advice {
  if (trip?.tile === sector && !independent(trip)) return tripAdvice(phone, trip);
  const base = baseAt(phone, sector);
  if (base) return baseAdvice(phone, base);
  const { hint = '', action = '' } = landAdvice(phone, sector);
  const seconds = toWait(phone, sector);
  // A contested sector already has its own hint, so the countdown is added only when nobody
  // contests it. With 12 seconds left on a capture target the hint reads "Contested · 0:12".
  const waits = seconds > 0 && !contested(phone, sector);
  const told = waits ? `${hint} ${t('Disputé', 'Contested')} · ${clock(seconds)}` : hint;
  if (!phone.m.gatherTargets.includes(sector)) return { hint: told, action };
  // Gathering is highlighted when it is the sole order or when the player came for it; in that
  // second case landAdvice has already given the capture button the plain look.
  const look = action && !cameToGather(phone, sector) ? 'vr-blue' : 'vr-go';
  // Only the wait disables gathering. A contest does not, so the button remains beside the
  // "Contested sector" hint.
  const gather = control(phone, 'gather', t('Récolter', 'Gather'), { id: sector, look, disabled: seconds > 0 });
  return { hint: told, action: action + gather };
}

/**
 * The name is escaped because it goes straight into markup. An owner with no name to show, such as
 * null, reads as Neutral.
 */
function ownerName(phone: Phone, owner: string | null): string {
  if (owner === 'ai') return t('Envahisseurs', 'Invaders');
  return esc(player(phone, owner)?.name) || t('Neutre', 'Neutral');
}

function card(phone: Phone): string {
  const sector = phone.tile;
  const tile = sectorAt(phone, sector);
  if (!tile) return '';
  const trip = followed(phone);
  const { hint = '', action = '' } = advice(phone, sector, trip);
  // The place name opens the stronghold dialog for a base and the sector dialog for anything else.
  const dialog = baseAt(phone, sector) ? 'stronghold' : 'intel';
  const place = `<small>${coords(phone, sector)} · ${ownerName(phone, tile.owner)}</small><b>${kindOf(phone, sector)} ›</b>`;
  return `<div class="wa-sector">
    ${trip?.tile === sector && independent(trip) ? passage(phone, trip) : ''}
    ${radarLink(phone, sector)}
    ${titanHere(phone, sector)}
    <div class="wa-here">
      ${picture('world', mapIcons[tile.kind])}
      <div class="vr-flex"><div aria-live="polite">${button(dialog, place, { id: sector, look: 'vr-bare' })}</div><div class="vr-tiny">${hint}</div></div>
      ${action && `<div class="vr-orders">${action}</div>`}
    </div>
  </div>`;
}

/**
 * The canvas is only a placeholder in the markup; the tools, cameras and card are laid out beside
 * it, and the card is empty when the selected sector has no tile.
 */
export function world(phone: Phone): string {
  const label = t('Carte. Touche un secteur ou utilise les flèches.', 'Map. Tap a sector or use the arrow keys.');
  return `<div class="vr-world">
    <canvas class="vr-scene" data-art="world" tabindex="0" role="application" aria-label="${label}"></canvas>
    <div class="wa-tools">${tools(phone)}${links(phone)}</div>
    ${cameraTools(phone)}
    ${card(phone)}
  </div>`;
}

// The sector's own dialog.

function orders(phone: Phone, sector: number): string {
  // Unlike the card, the dialog keeps a capture button in view and disables it during a contest or
  // a wait, and it offers walls on own land even while the sector is contested.
  const { targets, gatherTargets, fortifyCost } = phone.m;
  const { kind, level } = tileOf(phone.v, sector);
  const walls = isMine(phone, sector) && kind !== 'base' && level < MAX_FORTIFICATION;
  const capture = targets.includes(sector);
  // Exactly one of the two looks is vr-go. Capture has it when possible, unless the player came to
  // gather; otherwise gathering does.
  const [captureLook, gatherLook] =
    capture && !cameToGather(phone, sector) ? ['vr-go', 'vr-blue'] : ['vr-blue', 'vr-go'];
  // The text from withdrawn serves twice: as the note above the orders and, when not empty, as the
  // reason to disable both capture and gathering.
  const closed = withdrawn(phone, sector);
  return [
    closed && `<p class="vr-note">${closed}</p>`,
    capture
      ? control(phone, 'attack', t('Envoyer une armée', 'Send an army'), {
          id: sector,
          look: `${captureLook} vr-wide`,
          disabled: !!closed || contested(phone, sector),
        })
      : '',
    gatherTargets.includes(sector)
      ? control(phone, 'gather', t('Partir récolter', 'Gather resources'), {
          id: sector,
          look: `${gatherLook} vr-wide`,
          disabled: !!closed,
        })
      : '',
    walls ? row(costLine(phone, fortifyCost), fortify(phone)) : '',
  ].join('');
}

export function intel(phone: Phone): string {
  const sector = phone.tile;
  const tile = sectorAt(phone, sector);
  if (!tile) return '';

  // Lists each independent operation bound for this sector, whereas the card shows only the one
  // being watched.
  const passing = operations(phone).filter((order) => independent(order) && order.tile === sector);
  const looted = phone.m.looted.includes(sector);
  return `
    ${phone.v.digTile === sector ? dig.link(phone) : ''}
    ${passing.map((order) => panel(passage(phone, order))).join('')}
    ${radarLink(phone, sector)}
    ${titanHere(phone, sector)}
    ${provinces.link(phone, sector)}
    ${hub.sector(phone, sector)}
    ${panel(`
      ${title(`${coords(phone, sector)} · ${levelName(tile.level)}`, kindOf(phone, sector))}
      <p>${desc(own(TILES, tile.kind))}</p>
      ${rows(
        row(t('Défense', 'Defense'), `<b>${n(tile.power)}</b>`),
        row(t('Puissance de l’escouade', 'Squad power'), `<b>${n(phone.m.power)}</b>`),
      )}
      ${orders(phone, sector)}
      ${tiny(
        looted
          ? t('Butin déjà obtenu cette saison.', 'Loot already earned this season.')
          : t('Butin à la première tarrowen de la saison.', 'Loot on first capture each season.'),
      )}
      ${row(t('Mes secteurs', 'My sectors'), `<b>${n(holdings(phone, phone.m.id))}</b>`)}
      ${tiny(
        t(
          'Lance une marche depuis une frontière alliée. Quand ton armée arrive, glisse pour choisir tes portails et vaincre le gardien.',
          'March from your border or an ally’s. When your army arrives, drag to choose gates and defeat the guardian.',
        ),
      )}
    `)}
    ${button('army', t('Préparer mon armée', 'Prepare army'), { look: 'vr-wide' })}
  `;
}
