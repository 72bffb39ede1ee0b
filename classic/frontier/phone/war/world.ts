import './war.css';
import { MAX_FORTIFICATION } from '../../numbers/economy/tables.ts';
import type { PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import { TILES } from '../../ground/vocabulary.ts';
import { keep, own } from '../kit/display.ts';
import { rows } from '../kit/pieces.ts';
import type { Operation, Shell } from '../kit/state.ts';

/** The world tab and the sector dialog. */
export interface WorldScreen {
  world(): string;
  intel(): string;
  /** The operation does not fight for the sector it travels to. */
  independent(order: Operation): boolean;
  /** Somebody fights for the sector or marches on it. */
  contested(sector: number): boolean;
  titanCard(): string;
  /** A link to the radar’s signal on this sector. */
  radarLink(sector: number): string;
}

/** Marches that only pass through the board. */
const INDEPENDENT = new Set(['hunt', 'convoy', 'freight', 'intercept', 'signal', 'survey', 'breach', 'bastion']);

/** What the card of a sector says and offers. */
interface Advice {
  hint?: string;
  action?: string;
}

export function worldScreen(shell: Shell): WorldScreen {
  const { t, n, state } = shell;

  const sectorAt = (sector: number) => shell.v.tiles[sector];
  const kindOf = (sector: number) => shell.label(own(TILES, sectorAt(sector)?.kind));
  const isMine = (sector: number) => sectorAt(sector)?.owner === shell.m.id;
  const isMarch = (order: Operation): order is PublicMarch => 'kind' in order;
  const independent = (order: Operation) => isMarch(order) && INDEPENDENT.has(order.kind);

  const disputed = keep(
    () => shell.v,
    () => {
      const fights = shell.v.battles.filter((battle) => !battle.expedition && !battle.titan);
      const marches = shell.v.marches.filter((march) => march.kind !== 'return' && !independent(march));
      return new Set([...fights, ...marches].map(({ tile }) => tile));
    },
  );
  const contested = (sector: number) => disputed().has(sector);

  /** Walls still help against the varrow, who are only on their way. */
  const invaded = (sector: number) =>
    isMine(sector) && shell.v.marches.some(({ kind, tile }) => kind === 'invasion' && tile === sector);

  const fortify = () =>
    shell.control('fortify', t('Fortifier', 'Fortify'), !shell.afford(shell.m.fortifyCost), state.tile, 'vr-blue');

  function titanCard(): string {
    const { titan } = shell.v;
    const life = `${n(titan.hp)} / ${n(titan.max)} ›`;
    const bar = `<span class="danger">${shell.meter(titan.hp / Math.max(1, titan.max))}</span>`;
    return shell.button('msTitan', `<b>${shell.label(titan)}</b><span>${life}</span>${bar}`, 'vr-wide vr-titan');
  }

  const titanHere = (sector: number) => (shell.v.titan.active && shell.v.titan.tile === sector ? titanCard() : '');

  function radarLink(sector: number): string {
    const { offers, active } = shell.m.radarBoard;
    const signal = [...offers, ...active].find(({ tile }) => tile === sector);
    if (!signal || !Object.hasOwn(shell.headings(), 'msRadar')) return '';
    return shell.go('msRadar', `${t('Signal radar', 'Radar signal')} · ${shell.coords(sector)}`, signal.id);
  }

  /** An operation that only passes by, with its way back. */
  const passage = (order: Operation) =>
    shell.row(
      `${shell.orderLabel(order)} · <span class="vr-gold">${shell.orderTime(order)}</span>`,
      shell.screens.rallies.recallButton(order),
    );

  // The map.

  function tools(): string {
    const { targets, gatherTargets } = shell.m;
    const tool = (action: string, key: string, name: string, disabled = false) =>
      shell.button(action, shell.icon(key), 'vr-icononly', disabled, '', `aria-label="${name}" title="${name}"`);
    return `<div class="vr-maptools">
      ${tool('home', 'base', t('Ma base', 'My base'))}
      ${shell.button('front', t('Bases', 'Bases'))}
      ${shell.button('next', t('Cible suivante', 'Next target'), '', !targets.length)}
      ${tool('resource', 'food', t('Ressource suivante', 'Next resource'), !gatherTargets.length)}
      ${tool('overview', 'world', t('Vue globale', 'World view'))}
    </div>`;
  }

  function links(): string {
    const { tarrowen, freight } = shell.panels;
    const { titan } = shell.v;
    const giant = titan?.active ? shell.label(titan) : t('Boss mondial', 'World boss');
    return `<div class="vr-maplinks">
      ${freight.mapLink(state.tile)}
      ${tarrowen.atlasLink(state.tile)}
      ${tarrowen.cityAlert()}
      ${tarrowen.joint.link()}
      ${tarrowen.convoy() ? shell.button('twConvoy', `${t('Convoi actif', 'Live convoy')} ›`) : ''}
      ${shell.button('twWorld', `${shell.icon('tarrowen')}<span>Tarrowen</span>`)}
      ${titan ? shell.button('msTitan', giant, titan.active ? 'vr-danger' : '') : ''}
    </div>`;
  }

  // The card of the selected sector.

  /** The followed march, not a lane battle. */
  function followed(): PublicMarch | undefined {
    const order = state.watching === null ? undefined : shell.operation(state.watching);
    return order && isMarch(order) ? order : undefined;
  }

  function tripAdvice(trip: PublicMarch): Advice {
    const label = `<span class="vr-gold">${shell.orderLabel(trip)} · ${shell.orderTime(trip)}</span>`;
    const travelled = (shell.v.time - trip.start) / Math.max(0.01, trip.end - trip.start);
    return {
      hint: trip.kind === 'guard' ? label : `${label}<span class="time">${shell.meter(travelled)}</span>`,
      action: shell.screens.rallies.recallButton(trip),
    };
  }

  function baseAdvice(player: PublicCommander): Advice {
    const friend = shell.screens.bases.friendly(player);
    const label = friend ? t('Défense', 'Defense') : t('Siège', 'Siege');
    return {
      hint: shell.screens.bases.shield(player) || `${t('Défense', 'Defense')} ${n(player.defense)}`,
      action: shell.button('stronghold', label, 'vr-blue', false, player.home),
    };
  }

  function landAdvice(sector: number): Advice {
    const tile = sectorAt(sector);
    if (contested(sector) && !invaded(sector)) return { hint: t('Secteur disputé', 'Contested sector') };
    if (isMine(sector) && tile.kind !== 'base') {
      if (tile.level >= MAX_FORTIFICATION) return { hint: t('Fortification maximale', 'Fully fortified') };
      return { hint: shell.cost(shell.m.fortifyCost), action: fortify() };
    }
    if (shell.m.targets.includes(sector)) {
      return {
        hint: `${t('Défense', 'Defense')} ${n(tile.power)}`,
        action: shell.control('attack', `${t('Prendre', 'Capture')} ›`, false, sector, 'vr-go'),
      };
    }
    if (shell.m.gatherTargets.includes(sector)) return {};
    return {
      hint:
        tile.kind === 'base' ? t('Base protégée', 'Protected base') : t('Hors de ta frontière', 'Beyond your frontier'),
    };
  }

  function advice(sector: number, trip: PublicMarch | undefined): Advice {
    if (trip?.tile === sector && !independent(trip)) return tripAdvice(trip);
    const base = shell.screens.bases.baseAt(sector);
    if (base) return baseAdvice(base);
    const { hint, action = '' } = landAdvice(sector);
    if (!shell.m.gatherTargets.includes(sector)) return { hint, action };
    // One saffron button in view: gathering takes it only where there is nothing to capture.
    const look = action ? 'vr-blue' : 'vr-go';
    return { hint, action: action + shell.control('gather', t('Récolter', 'Gather'), false, sector, look) };
  }

  function ownerName(owner: string | null): string {
    if (owner === 'ai') return t('Envahisseurs', 'Invaders');
    return shell.esc(shell.player(owner)?.name) || t('Neutre', 'Neutral');
  }

  function card(): string {
    const sector = state.tile;
    const tile = sectorAt(sector);
    if (!tile) return '';
    const trip = followed();
    const { hint = '', action = '' } = advice(sector, trip);
    const dialog = shell.screens.bases.baseAt(sector) ? 'stronghold' : 'intel';
    const place = `<small>${shell.coords(sector)} · ${ownerName(tile.owner)}</small><b>${kindOf(sector)} ›</b>`;
    return `<div class="vr-sector">
      ${trip?.tile === sector && independent(trip) ? passage(trip) : ''}
      ${radarLink(sector)}
      ${titanHere(sector)}
      <div class="vr-place">
        <div class="vr-flex">${shell.button(dialog, place, 'vr-bare', false, sector)}<div class="vr-tiny">${hint}</div></div>
        ${action && `<div class="vr-orders">${action}</div>`}
      </div>
    </div>`;
  }

  function world(): string {
    const label = t('Carte. Touche un secteur ou utilise les flèches.', 'Map. Tap a sector or use the arrow keys.');
    return `<div class="vr-world">
      <canvas class="vr-scene" data-art="world" tabindex="0" role="application" aria-label="${label}"></canvas>
      ${tools()}
      ${links()}
      ${shell.cameraTools()}
      ${card()}
    </div>`;
  }

  // The sector's own dialog.

  function orders(sector: number): string {
    const { targets, gatherTargets, fortifyCost } = shell.m;
    const { kind, level } = sectorAt(sector);
    const walls = isMine(sector) && kind !== 'base' && level < MAX_FORTIFICATION;
    const capture = targets.includes(sector);
    const gatherLook = capture ? 'vr-blue vr-wide' : 'vr-go vr-wide';
    return [
      capture ? shell.control('attack', t('Envoyer une armée', 'Send an army'), contested(sector), sector) : '',
      gatherTargets.includes(sector)
        ? shell.control('gather', t('Partir récolter', 'Gather resources'), false, sector, gatherLook)
        : '',
      walls ? shell.row(shell.cost(fortifyCost), fortify()) : '',
    ].join('');
  }

  function intel(): string {
    const sector = state.tile;
    const tile = sectorAt(sector);
    if (!tile) return '';
    const { dig, provinces, tarrowen } = shell.panels;
    const passing = shell.operations().filter((order) => independent(order) && order.tile === sector);
    const looted = shell.m.looted.includes(sector);
    return `
      ${shell.v.digTile === sector ? dig.link() : ''}
      ${passing.map((order) => shell.panel(passage(order))).join('')}
      ${radarLink(sector)}
      ${titanHere(sector)}
      ${provinces.link(sector)}
      ${tarrowen.sector(sector)}
      ${shell.panel(`
        ${shell.title(`${shell.coords(sector)} · ${shell.level(tile.level)}`, kindOf(sector))}
        <p>${shell.desc(own(TILES, tile.kind))}</p>
        ${rows(
          shell.row(t('Défense', 'Defense'), `<b>${n(tile.power)}</b>`),
          shell.row(t('Puissance de l’escouade', 'Squad power'), `<b>${n(shell.m.power)}</b>`),
        )}
        ${orders(sector)}
        ${shell.tiny(
          looted
            ? t('Butin déjà obtenu cette saison.', 'Loot already earned this season.')
            : t('Butin à la première tarrowen de la saison.', 'Loot on first capture each season.'),
        )}
        ${shell.row(t('Mes secteurs', 'My sectors'), `<b>${n(shell.holdings(shell.m.id))}</b>`)}
        ${shell.tiny(
          t(
            'Lance une marche depuis une frontière alliée. Quand ton armée arrive, glisse pour choisir tes portails et vaincre le gardien.',
            'March from your border or an ally’s. When your army arrives, drag to choose gates and defeat the guardian.',
          ),
        )}
      `)}
      ${shell.button('army', t('Préparer mon armée', 'Prepare army'), 'vr-wide')}
    `;
  }

  return { world, intel, independent, contested, titanCard, radarLink };
}
