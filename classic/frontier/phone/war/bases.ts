/*
 * Draws the list of headquarters with its search, and the page of a single headquarters, as markup
 * strings. The list filters the snapshot's players by the query in `phone.chosen.war` and splits
 * them by friendship and by human or computer. A row's button carries the headquarters' tile, and
 * the single page reads `phone.tile` to find the base again, falling back to the list when no base
 * stands there. What a base offers depends on how the seat relates to it, and the target lists in
 * `phone.m` decide which orders are enabled.
 */
import { notice } from '../../alliance/embassy/screens.ts';
import * as garrison from '../../battles/garrison/panel.ts';
import { FORMING } from '../../battles/rally/tables.ts';
import type { PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import { sectorAtName } from '../../ground/geography.ts';
import { style } from '../../numbers/rivals/pacing.ts';
import * as plaza from '../../progression/plaza/screens.ts';
import * as room from '../../alliance/room/screens.ts';
import { armyName, orderLabel, orderTime } from '../kit/armies.ts';
import {
  baseAt,
  botAllies,
  coords,
  faction,
  factionName,
  friendly,
  holdings,
  isGuard,
  player,
  relevant,
} from '../kit/board.ts';
import { icon } from '../kit/icons.ts';
import { button, go, panel, row, shortcuts, title } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { insignia, rows } from '../kit/pieces.ts';
import { numeric } from '../kit/stocks.ts';
import { missionNames } from '../kit/tables.ts';
import { clock, esc, label, n, t } from '../kit/text.ts';
import { rallyCard, recallButton, requestPanel } from './rallies.ts';

/**
 * The colour goes into a style attribute without escaping, so nothing but `#` and six hex digits
 * passes. Short forms such as `#abc` and names such as `red` get `PLAIN_COLOR`.
 */
const HEX_COLOR = /^#[\da-f]{6}$/i;
const PLAIN_COLOR = '#80dfff';
/**
 * Limits typing in the search field only; the filter itself does not shorten a query.
 */
const LONGEST_QUERY = 40;

/** A text as searches compare it: without accents and capitals. */
const foldPlace = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036F]/g, '')
    .toLowerCase();

/** An emblem in the commander's colour with the headquarters level. */
const crestStyle = (color: string): string => `--crest:${HEX_COLOR.test(color) ? color : PLAIN_COLOR}`;

/** The shield’s time left, or nothing. */
export function shield(phone: Phone, { shieldUntil }: PublicCommander): string {
  // `shieldUntil` and `v.time` are on the same clock: a shield until 130 at time 100 leaves 30 for
  // `clock`. An expired one gives the empty string, on which callers rely to show the defense
  // instead or to leave the line out.
  const left = shieldUntil - phone.v.time;
  return left > 0 ? `${t('Bouclier ', 'Shield ')}${clock(left)}` : '';
}

/**
 * The separator is part of the result, so that callers can append it directly and humans leave no
 * stray dot.
 */
const skillLabel = (player: PublicCommander): string => (player.bot ? ` · ${label(style(player))}` : '');

export const crest = ({ color, hq }: PublicCommander): string =>
  `<span class="wa-crest" style="${crestStyle(color)}">${icon('base')}<b>${n(hq)}</b></span>`;

// The list.

function baseRow(phone: Phone, player: PublicCommander): string {
  // A shield that still runs takes the place of the defense value in the row.
  const guard = shield(phone, player) || `${t('Défense ', 'Defense ')}${n(player.defense)}`;
  // This local `label` hides the imported function of that name inside `baseRow`. `skillLabel`
  // stands outside and still reaches the import.
  const label = `${crest(player)}<span class="vr-flex">
    <small>${coords(phone, player.home)} · ${faction(phone, player)}${skillLabel(player)}</small>
    <b>${insignia(player.badge)}${esc(player.name)}</b>
    <small>${guard} · ${n(player.score)} pts</small>
  </span><i>›</i>`;
  // The id is the tile of the headquarters, not the player's id.
  return button('stronghold', label, { id: player.home, look: 'wa-base' });
}

/**
 * The query is escaped because it returns into an attribute as the player typed it. The hint
 * serves twice, as placeholder and as the field's spoken name.
 */
function search(phone: Phone): string {
  const { query } = phone.chosen.war;
  const hint = t('Joueur, alliance ou case (B4)', 'Player, alliance or sector (B4)');
  return `<div class="vr-search">
    <input type="search" data-map-search maxlength="${LONGEST_QUERY}" autocomplete="off" enterkeyhint="search"
      placeholder="${hint}" aria-label="${hint}" value="${esc(query)}">
    ${button('mapClear', '×', { disabled: !query, spoken: t('Effacer', 'Clear') })}
  </div>`;
}

/** Humans first, each group in the board's order. */
function found(phone: Phone): PublicCommander[] {
  // The query is folded like the names it is compared with, so "Écl" finds "eclipse". Blanks alone
  // become the empty string, which matches everybody.
  const query = foldPlace(phone.chosen.war.query.trim());
  // Names and factions match on any part, coordinates only as a whole: "b4" finds the base on B4
  // but not one on B40, unless its name or faction contains "b4".
  const matches = (player: PublicCommander) =>
    !query ||
    foldPlace(`${player.name} ${factionName(phone, player)}`).includes(query) ||
    coords(phone, player.home).toLowerCase() === query;
  // `filter` returns a new array, so sorting it leaves the snapshot's order alone. Humans count 0
  // and computer players 1; the sort is stable, which keeps the board's order within each group.
  return phone.v.players.filter(matches).sort((a, b) => Number(a.bot) - Number(b.bot));
}

/**
 * A group without players vanishes together with its heading.
 */
function section(phone: Phone, title: string, players: PublicCommander[]): string {
  return players.length ? panel(`<h3>${title}</h3>${players.map((player) => baseRow(phone, player)).join('')}`) : '';
}

/** The `front` dialog. */
export function front(phone: Phone): string {
  // The query works in two ways at once: it filters the bases and may also name a sector, which
  // needs no base on it. The message about no result therefore waits until both come up empty.
  const { query } = phone.chosen.war;
  const listed = found(phone);
  const place = sectorAtName(query, phone.v.w);
  // Prepared before `place` is tested; it is shown only when `place` is 0 or more.
  const show = `${t('Voir la case ', 'Show sector ')}${coords(phone, place)} ›`;
  // The last tile's name closes the range in the message, so the text follows the size of the
  // board.
  const last = coords(phone, phone.v.tiles.length - 1);
  const none = `${t('Aucun résultat. Cases possibles de A1 à ', 'No result. Sectors run from A1 to ')}${last}.`;
  return [
    ...phone.v.rallies.filter((rally) => relevant(phone, rally)).map((rally) => rallyCard(phone, rally)),
    search(phone),
    place >= 0 ? button('mapFind', show, { id: place, look: 'vr-go vr-wide' }) : '',
    listed.length || place >= 0 ? '' : `<p class="vr-empty">${none}</p>`,
    foldPlace(query.trim())
      ? ''
      : shortcuts(
          go('reports', t('Rapports de combat', 'Battle reports')) +
            go('operations', t('Mes armées et rappels', 'My armies and recalls')),
        ),
    section(
      phone,
      t('Bases adverses', 'Enemy bases'),
      listed.filter((player) => !player.bot && !friendly(phone, player)),
    ),
    section(
      phone,
      t('Défense alliée', 'Allied defense'),
      listed.filter((player) => friendly(phone, player)),
    ),
    section(
      phone,
      t('Autres joueurs IA', 'Other AI players'),
      listed.filter((player) => player.bot && !friendly(phone, player)),
    ),
  ].join('');
}

// One headquarters.

function origin(player: PublicCommander): string {
  // Humans get nothing. A computer player that is not independent gets the explanation, and an
  // independent one the recruiting button, but only while it has no alliance. That button carries
  // the player's id, unlike the others on this page, which carry a tile.
  if (!player.bot) return '';
  if (!player.independent) {
    return `<p>${t(
      'Cette alliance contrôlée par le jeu développe ses bases, conquiert des secteurs et lance ses propres attaques.',
      'This AI alliance develops its bases, captures sectors and launches its own attacks.',
    )}</p>`;
  }
  if (player.alliance) return '';
  return button('enTarget', t('Recruter ce joueur IA', 'Recruit this AI player'), {
    id: player.id,
    look: 'vr-blue vr-wide',
  });
}

/**
 * The relation decides the offer: nothing for the seat's own base, reinforcement for a friendly
 * one, siege and group attack for the rest. The own base is ruled out first, so it never reaches
 * the other cases.
 */
function missions(phone: Phone, player: PublicCommander): string {
  const { id, alliance, siegeTargets, reinforceTargets } = phone.m;
  const sector = player.home;
  if (player.id === id) return '';
  if (friendly(phone, player)) {
    const closed = !reinforceTargets.includes(sector);
    return control(phone, 'reinforce', t(...missionNames.reinforce), {
      id: sector,
      look: 'vr-blue vr-wide',
      disabled: closed,
    });
  }
  // One list closes both siege and group attack; the buttons stay visible but disabled.
  const closed = !siegeTargets.includes(sector);
  // A rally that already aims here only changes the look of the group button; it does not disable
  // it.
  const called = phone.v.rallies.some(({ tile }) => tile === sector);
  const look = called ? 'vr-blue vr-wide' : 'vr-go vr-wide';
  // Without an alliance a group attack cannot be ordered, so the button leads to the alliance
  // dialog instead and ignores `closed`.
  const group = alliance
    ? control(phone, 'rally', t('Organiser une attaque de groupe', 'Start a group attack'), {
        id: sector,
        look,
        disabled: closed,
      })
    : button('alliance', t('Rejoins une alliance pour attaquer en groupe', 'Join an alliance to attack together'), {
        look: 'vr-wide',
      });
  return (
    control(phone, 'siege', t(...missionNames.siege), { id: sector, look: 'vr-danger vr-wide', disabled: closed }) +
    group
  );
}

function identity(phone: Phone, player: PublicCommander): string {
  // `id` is the shown player's here, not the seat's. A player without an alliance is known to
  // `notice` under a key of their own: id 7 gives `solo:7`.
  const { id, alliance, home, name, hq } = player;
  const guard = shield(phone, player);
  const caption = `${faction(phone, player)}${skillLabel(player)} · ${coords(phone, home)}`;
  // `visits.towns` holds tiles, hence the comparison with `home`.
  const visitable = phone.m.visits.towns.includes(home);
  return panel(`
    ${row(title(caption, insignia(player.badge) + esc(name)), crest(player))}
    ${row(`${t('Niveau du QG', 'HQ level')} · ${n(hq)}`, `${t('Secteurs', 'Sectors')} · ${n(holdings(phone, id))}`)}
    ${origin(player)}
    ${rows(
      row(t('Défense', 'Defense'), `<b>${n(player.defense)}</b>`),
      row(t('Renforts en poste', 'Stationed reinforcements'), numeric('troops', player.reinforcements)),
    )}
    ${notice(phone, alliance ?? `solo:${id}`)}
    ${guard && `<p class="vr-gold">${guard}</p>`}
    ${missions(phone, player)}
    ${visitable ? plaza.visitButton(player) : ''}
    ${button('showBase', t('Voir sur la carte', 'Show on map'), { id: home, look: 'vr-wide' })}
  `);
}

/** A computer ally may lead an attack on the seat's behalf. */
function delegation(phone: Phone, player: PublicCommander): string {
  // The panel stays away for friendly bases, without a computer ally, and once a rally aims at
  // this base, since the rally's card then stands at the top of the page.
  if (friendly(phone, player) || !botAllies(phone).length || phone.v.rallies.some(({ tile }) => tile === player.home))
    return '';
  const order = t('Demander une attaque de groupe', 'Request group attack');
  // An unavailable target keeps the panel but swaps the order for an explanation, so the player
  // learns why no leader can be sent.
  return panel(`
    ${title(t('Commandement allié', 'Allied command'), t('Confier le départ à un allié IA', 'Let an AI ally lead'))}
    <p>${t(
      `Les commandants disponibles se regroupent ici. Tu as ${FORMING} secondes pour les rejoindre. Ils partiront même sans toi.`,
      `Available commanders rally here. You have ${FORMING} seconds to join. They will march even without you.`,
    )}</p>
    ${
      phone.m.delegateTargets.includes(player.home)
        ? control(phone, 'requestRally', order, { id: player.home, look: 'vr-blue vr-wide' })
        : `<p class="vr-muted">${t(
            'Aucun chef disponible pour cette cible. Vérifie les armées alliées ou réessaie après la protection.',
            'No leader available for this target. Check allied armies or wait for protection to expire.',
          )}</p>`
    }
  `);
}

/**
 * A march's `id` is its owner's, which decides the button: the owner may recall, and the seat may
 * send home others' guards at its own headquarters. Anybody else only reads the card. Ownership is
 * tested first, so an own march gets the recall even at home.
 */
function guardCard(phone: Phone, march: PublicMarch): string {
  const mine = march.id === phone.m.id;
  const athome = march.tile === phone.m.home;
  const who = `${esc(player(phone, march.id)?.name)} · ${armyName(phone, march.army, march.id)}`;
  // A function, so that the control is built only in the case that shows it.
  const dismiss = () =>
    control(phone, 'dismissGuard', t('Renvoyer les renforts', 'Send guards home'), {
      id: march.id,
      look: 'vr-wide',
      about: who,
    });
  return panel(`
    ${row(`<b>${who}</b>`, numeric('troops', march.count))}
    <p>${orderLabel(march)} · ${orderTime(phone, march)}</p>
    ${mine ? recallButton(phone, march) : athome ? dismiss() : ''}
  `);
}

/** The `stronghold` dialog. */
export function stronghold(phone: Phone): string {
  // The base is looked up anew at each drawing. If none stands on the chosen tile, the whole list
  // appears instead of an empty page.
  const sector = phone.tile;
  const player = baseAt(phone, sector);
  if (!player) return front(phone);

  // Rallies against this sector come first, then the base and its orders. Garrison and requests
  // for help appear only on the seat's own page, while guards are listed for every base.
  return [
    ...phone.v.rallies.filter(({ tile }) => tile === sector).map((rally) => rallyCard(phone, rally)),
    identity(phone, player),
    delegation(phone, player),
    room.share(phone, sector),
    player.id === phone.m.id ? garrison.link(phone) + requestPanel(phone) : '',
    ...phone.v.marches
      .filter((march) => march.tile === sector && isGuard(march))
      .map((march) => guardCard(phone, march)),
    go('front', t('Toutes les bases', 'All bases')),
  ].join('');
}
