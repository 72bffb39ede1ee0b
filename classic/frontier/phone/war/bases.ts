import type { RallyView } from '../../battles/rally/rules.ts';
import { sectorAtName } from '../../ground/geography.ts';
import { style } from '../../numbers/rivals/pacing.ts';
import type { PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import { picture, rows } from '../kit/pieces.ts';
import type { Shell } from '../kit/state.ts';
import { missionNames } from '../kit/tables.ts';

/** Headquarters on the board: the list, one of them, and who stands where. */
export interface BasesScreen {
  /** The `front` dialog. */
  front(): string;
  /** The `stronghold` dialog. */
  stronghold(): string;
  baseRow(player: PublicCommander): string;
  /** Shows a sector that was searched for. */
  findSector(sector: number): void;
  /** The commander whose headquarters stands on the sector. */
  baseAt(sector: number): PublicCommander | undefined;
  /** The seat itself or an ally. */
  friendly(player: PublicCommander | undefined): boolean;
  /** A forming group of the seat’s alliance. */
  canJoin(rally: RallyView | undefined): boolean;
  /** The rally concerns the seat or an ally. */
  relevant(rally: RallyView): boolean;
  botAllies(): PublicCommander[];
  /** The shield’s time left, or nothing. */
  shield(player: PublicCommander): string;
  skillLabel(player: PublicCommander): string;
  /** The alliance’s name, and whether a computer plays. */
  faction(player: PublicCommander): string;
  crest(player: PublicCommander): string;
  /** The season insignia. */
  badge(player: Pick<PublicCommander, 'badge'>): string;
}

const HEX_COLOR = /^#[\da-f]{6}$/i;
const PLAIN_COLOR = '#80dfff';
const INSIGNIA = 16;
const LONGEST_QUERY = 40;

/** A text as searches compare it: without accents and capitals. */
export const foldPlace = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036F]/g, '')
    .toLowerCase();

/** Soldiers who guard a headquarters, or march there to do so. */
export const isGuard = ({ kind }: PublicMarch): boolean => kind === 'guard' || kind === 'reinforce';

/** An emblem in the commander's colour with the headquarters level. */
export const crestStyle = (color: string): string => `--crest:${HEX_COLOR.test(color) ? color : PLAIN_COLOR}`;

export function basesScreen(shell: Shell): BasesScreen {
  const { t, n, state, esc } = shell;

  const baseAt = (sector: number) => shell.v.players.find(({ home }) => home === sector);
  const friendly: BasesScreen['friendly'] = (player) =>
    !!player && (player.id === shell.m.id || (!!shell.m.alliance && player.alliance === shell.m.alliance));
  const canJoin: BasesScreen['canJoin'] = (rally) =>
    !!rally?.group && rally.phase === 'forming' && !!shell.m.alliance && rally.alliance === shell.m.alliance;
  const relevant = (rally: RallyView) => friendly(baseAt(rally.tile)) || friendly(shell.player(rally.leader));
  const botAllies = () => shell.v.players.filter((player) => player.bot && friendly(player));

  function shield({ shieldUntil }: PublicCommander): string {
    const left = shieldUntil - shell.v.time;
    return left > 0 ? `${t('Bouclier ', 'Shield ')}${shell.clock(left)}` : '';
  }

  const skillLabel = (player: PublicCommander) => (player.bot ? ` · ${shell.label(style(player))}` : '');

  /** Not escaped, for the search. */
  const factionName = ({ alliance, bot }: PublicCommander) =>
    (shell.alliance(alliance)?.name ?? t('Indépendant', 'Independent')) + (bot ? ` · ${t('IA', 'AI')}` : '');
  const faction = (player: PublicCommander) => esc(factionName(player));

  const crest = ({ color, hq }: PublicCommander) =>
    `<span class="vr-crest" style="${crestStyle(color)}">${shell.icon('base')}<b>${n(hq)}</b></span>`;

  const badge: BasesScreen['badge'] = ({ badge: insignia }) =>
    Number.isInteger(insignia) && insignia! >= 0 && insignia! < INSIGNIA
      ? picture('insignia', 4, 4, insignia!, `ms-badge ms-badge${insignia}`)
      : '';

  // The list.

  function baseRow(player: PublicCommander): string {
    const guard = shield(player) || `${t('Défense ', 'Defense ')}${n(player.defense)}`;
    const label = `${crest(player)}<span class="vr-flex">
      <small>${shell.coords(player.home)} · ${faction(player)}${skillLabel(player)}</small>
      <b>${badge(player)}${esc(player.name)}</b>
      <small>${guard} · ${n(player.score)} pts</small>
    </span><i>›</i>`;
    return shell.button('stronghold', label, 'vr-base', false, player.home);
  }

  function search(): string {
    const hint = t('Joueur, alliance ou case (B4)', 'Player, alliance or sector (B4)');
    return `<div class="vr-search">
      <input type="search" data-map-search maxlength="${LONGEST_QUERY}" autocomplete="off" enterkeyhint="search"
        placeholder="${hint}" aria-label="${hint}" value="${esc(state.mapQuery)}">
      ${shell.button('mapClear', '×', '', !state.mapQuery, '', `aria-label="${t('Effacer', 'Clear')}"`)}
    </div>`;
  }

  /** Humans first, each group in the board's order. */
  function found(): PublicCommander[] {
    const query = foldPlace(state.mapQuery.trim());
    const matches = (player: PublicCommander) =>
      !query ||
      foldPlace(`${player.name} ${factionName(player)}`).includes(query) ||
      shell.coords(player.home).toLowerCase() === query;
    return shell.v.players.filter(matches).sort((a, b) => Number(a.bot) - Number(b.bot));
  }

  function section(title: string, players: PublicCommander[]): string {
    return players.length ? shell.panel(`<h3>${title}</h3>${players.map(baseRow).join('')}`) : '';
  }

  function front(): string {
    const listed = found();
    const place = sectorAtName(state.mapQuery, shell.v.w);
    const show = `${t('Voir la case ', 'Show sector ')}${shell.coords(place)} ›`;
    const last = shell.coords(shell.v.tiles.length - 1);
    const none = `${t('Aucun résultat. Cases possibles de A1 à ', 'No result. Sectors run from A1 to ')}${last}.`;
    return [
      ...shell.v.rallies.filter(relevant).map((rally) => shell.screens.rallies.rallyCard(rally)),
      search(),
      place >= 0 ? shell.button('mapFind', show, 'vr-go vr-wide', false, place) : '',
      listed.length || place >= 0 ? '' : `<p class="vr-empty">${none}</p>`,
      foldPlace(state.mapQuery.trim())
        ? ''
        : shell.shortcuts(
            shell.go('reports', t('Rapports de combat', 'Battle reports')) +
              shell.go('operations', t('Mes armées et rappels', 'My armies and recalls')),
          ),
      section(
        t('Bases adverses', 'Enemy bases'),
        listed.filter((player) => !player.bot && !friendly(player)),
      ),
      section(t('Défense alliée', 'Allied defense'), listed.filter(friendly)),
      section(
        t('Autres joueurs IA', 'Other AI players'),
        listed.filter((player) => player.bot && !friendly(player)),
      ),
    ].join('');
  }

  // One headquarters.

  function origin(player: PublicCommander): string {
    if (!player.bot) return '';
    if (!player.independent) {
      return `<p>${t(
        'Cette alliance contrôlée par le jeu développe ses bases, conquiert des secteurs et lance ses propres attaques.',
        'This AI alliance develops its bases, captures sectors and launches its own attacks.',
      )}</p>`;
    }
    if (player.alliance) return '';
    return shell.button(
      'enTarget',
      t('Recruter ce joueur IA', 'Recruit this AI player'),
      'vr-blue vr-wide',
      false,
      player.id,
    );
  }

  function missions(player: PublicCommander): string {
    const { id, alliance, siegeTargets, reinforceTargets } = shell.m;
    const sector = player.home;
    if (player.id === id) return '';
    if (friendly(player)) {
      const closed = !reinforceTargets.includes(sector);
      return shell.control('reinforce', t(...missionNames.reinforce), closed, sector, 'vr-blue vr-wide');
    }
    const closed = !siegeTargets.includes(sector);
    const called = shell.v.rallies.some(({ tile }) => tile === sector);
    const look = called ? 'vr-blue vr-wide' : 'vr-go vr-wide';
    const group = alliance
      ? shell.control('rally', t('Organiser une attaque de groupe', 'Start a group attack'), closed, sector, look)
      : shell.button(
          'alliance',
          t('Rejoins une alliance pour attaquer en groupe', 'Join an alliance to attack together'),
          'vr-wide',
        );
    return shell.control('siege', t(...missionNames.siege), closed, sector, 'vr-danger vr-wide') + group;
  }

  function identity(player: PublicCommander): string {
    const { id, alliance, home, name, hq } = player;
    const guard = shield(player);
    const caption = `${faction(player)}${skillLabel(player)} · ${shell.coords(home)}`;
    const visitable = shell.m.visits.towns.includes(home);
    return shell.panel(`
      ${shell.row(shell.title(caption, badge(player) + esc(name)), crest(player))}
      ${shell.row(
        `${t('Niveau du QG', 'HQ level')} · ${n(hq)}`,
        `${t('Secteurs', 'Sectors')} · ${n(shell.holdings(id))}`,
      )}
      ${origin(player)}
      ${rows(
        shell.row(t('Défense', 'Defense'), `<b>${n(player.defense)}</b>`),
        shell.row(t('Renforts en poste', 'Stationed reinforcements'), shell.numeric('troops', player.reinforcements)),
      )}
      ${shell.panels.tarrowen.embassy.notice(alliance ?? `solo:${id}`)}
      ${guard && `<p class="vr-gold">${guard}</p>`}
      ${missions(player)}
      ${visitable ? shell.panels.plaza.visitButton(player) : ''}
      ${shell.button('showBase', t('Voir sur la carte', 'Show on map'), 'vr-wide', false, home)}
    `);
  }

  /** A computer ally may lead an attack on the seat's behalf. */
  function delegation(player: PublicCommander): string {
    if (friendly(player) || !botAllies().length || shell.v.rallies.some(({ tile }) => tile === player.home)) return '';
    const order = t('Demander une attaque de groupe', 'Request group attack');
    return shell.panel(`
      ${shell.title(t('Commandement allié', 'Allied command'), t('Confier le départ à un allié IA', 'Let an AI ally lead'))}
      <p>${t(
        'Les commandants disponibles se regroupent ici. Tu as 45 secondes pour les rejoindre. Ils partiront même sans toi.',
        'Available commanders rally here. You have 45 seconds to join. They will march even without you.',
      )}</p>
      ${
        shell.m.delegateTargets.includes(player.home)
          ? shell.control('requestRally', order, false, player.home, 'vr-blue vr-wide')
          : `<p class="vr-muted">${t(
              'Aucun chef disponible pour cette cible. Vérifie les armées alliées ou réessaie après la protection.',
              'No leader available for this target. Check allied armies or wait for protection to expire.',
            )}</p>`
      }
    `);
  }

  function guardCard(march: PublicMarch): string {
    const mine = march.id === shell.m.id;
    const athome = march.tile === shell.m.home;
    const dismiss = () =>
      shell.control('dismissGuard', t('Renvoyer les renforts', 'Send guards home'), false, march.id, 'vr-wide');
    const who = `<b>${esc(shell.player(march.id)?.name)} · ${shell.armyName(march.army, march.id)}</b>`;
    return shell.panel(`
      ${shell.row(who, shell.numeric('troops', march.count))}
      <p>${shell.orderLabel(march)} · ${shell.orderTime(march)}</p>
      ${mine ? shell.screens.rallies.recallButton(march) : athome ? dismiss() : ''}
    `);
  }

  function stronghold(): string {
    const sector = state.tile;
    const player = baseAt(sector);
    if (!player) return front();
    const { panels, screens } = shell;
    return [
      ...shell.v.rallies.filter(({ tile }) => tile === sector).map((rally) => screens.rallies.rallyCard(rally)),
      identity(player),
      delegation(player),
      panels.tarrowen.share(sector),
      player.id === shell.m.id ? panels.garrison.link() + screens.rallies.requestPanel() : '',
      ...shell.v.marches.filter((march) => march.tile === sector && isGuard(march)).map(guardCard),
      shell.go('front', t('Toutes les bases', 'All bases')),
    ].join('');
  }

  return {
    front,
    stronghold,
    baseRow,
    findSector(sector) {
      if (!shell.v.tiles[sector]) return;
      shell.goto('world');
      shell.centerMap(sector);
      state.watching = null;
      state.mapCam.zoom = shell.closeZoom();
      state.mapCam.freePan = true;
    },
    baseAt,
    friendly,
    canJoin,
    relevant,
    botAllies,
    shield,
    skillLabel,
    faction,
    crest,
    badge,
  };
}
