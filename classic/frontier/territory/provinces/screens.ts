import './panel.css';
import { tileOf } from '../../ground/lookups.ts';
import { objectiveTile } from '../../ground/geography.ts';
import type { Tile } from '../../ground/records.ts';
import { contested, coords, player, terrain } from '../../phone/kit/board.ts';
import { once } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { openDialog, scrollTop, showSector } from '../../phone/kit/navigation.ts';
import { armed, confirmed, control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, howTo, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { numeric } from '../../phone/kit/stocks.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import { landmark } from '../hub/pieces.ts';
import { regionAt, siteName } from '../hub/state.ts';
import { PULSE } from '../season/tables.ts';
import { type BoardSite, cost, limit, rank } from './board.ts';
import {
  EDICT_COST,
  EDICT_PULSES,
  EDICT_REST,
  edicts,
  GOVERNOR_HQ,
  INFLUENCE_LIMIT,
  type ProvinceType,
  thresholds,
  TOP_LEVEL,
  types,
  YIELD_GAINS,
} from './tables.ts';

type Texts = readonly [fr: string, en: string];

const GOODS: Record<ProvinceType['yields'], Texts> = {
  food: ['vivres', 'food'],
  metal: ['métal', 'metal'],
  points: ['points', 'points'],
  cores: ['cristaux', 'crystals'],
};

const LAND_A_PAGE = 12;

// What stands where.

const board = ({ v }: Phone) => v.provinces;
const siteAt = (phone: Phone, tile: number) => board(phone).sites.find((site) => site.tile === tile);
const lawAt = (phone: Phone, tile: number) => board(phone).laws.find((law) => law.tile === tile);
const lockAt = (phone: Phone, tile: number) => board(phone).locks.find((lock) => lock.tile === tile);
const isMine = ({ v, m }: Phone, tile: number): boolean => v.tiles[tile]?.owner === m.id;
const ownSites = (phone: Phone) => board(phone).sites.filter(({ tile }) => isMine(phone, tile));

const cutOff = once((isolated: readonly number[]) => new Set(isolated));
const connected = ({ v }: Phone, tile: number): boolean => !cutOff(v.tarrowen.isolated).has(tile);

/** Time to the n-th next payment, in which works and edicts count. */
const pulses = ({ v }: Phone, count: number): string =>
  clock(Math.max(0, v.nextProvince - v.time) + PULSE * (count - 1));

const art = ({ kind, level }: Pick<BoardSite, 'kind' | 'level'>): string =>
  picture('provinces', kind + types.length * Math.max(0, level - 1));

const goods = (kind: number): string => t(...GOODS[types[kind]!.yields]);
/** Crystals come by the minute, all else with every payment. */
const slow = (kind: number): boolean => types[kind]!.yields === 'cores';

function status(phone: Phone, { kind, reserve, linked, left, amount }: BoardSite): string {
  if (reserve) return t('En réserve', 'In reserve');
  if (!linked) return t('Liaison coupée', 'Disconnected');
  if (left) return `${t('Chantier', 'Work')} · ${pulses(phone, left)}`;
  return `+${n(amount)} ${goods(kind)}${slow(kind) ? t(' / min active', ' / active min') : ` / ${PULSE} s`}`;
}

const siteCard = (phone: Phone, site: BoardSite): string =>
  caption(
    art(site),
    `${coords(phone, site.tile)} · ${t('Niveau ', 'Level ')}${site.level}`,
    label(types[site.kind]),
    status(phone, site),
  );

const pick = (id: number, text: string): string =>
  button('pvPick', `<span class="vr-flex">${text}</span> ›`, { id, look: 'vr-wide vr-open' });

/** A link for a site or an edict, or for a sector that the seat may develop; else empty. */
export function link(phone: Phone, tile: number): string {
  const sector = phone.v.tiles[tile];
  if (!sector || sector.kind === 'base') return '';
  const site = siteAt(phone, tile);
  if (!site && !lawAt(phone, tile) && !isMine(phone, tile)) return '';
  if (site) return pick(tile, `${label(types[site.kind])} · ${status(phone, site)}`);
  return pick(
    tile,
    objectiveTile(sector) ? t('Décrets de ville', 'City edicts') : t('Développer ce secteur', 'Develop this sector'),
  );
}

// The governor's page.

function governor(phone: Phone): string {
  const { xp, influence } = phone.m.governor;
  const own = ownSites(phone);
  const waiting = own.filter(({ reserve }) => reserve).length;
  const reached = rank(phone.m);
  const next = thresholds[reached];
  const ahead = (next: number) => `${meter(xp / next)}${tiny(`${n(xp)} / ${n(next)} XP`)}`;
  const [best] = [...own].sort((a, b) => b.level - a.level);
  return `
    ${plaque(
      art(best ?? { kind: 2, level: TOP_LEVEL }),
      `${title(`${t('Influence', 'Influence')} ${n(influence)}/${INFLUENCE_LIMIT}`, `${t('Gouverneur', 'Governor')} · ${reached}/${thresholds.length}`)}
      ${next === undefined ? '' : ahead(next)}
      ${row(t('Provinces', 'Provinces'), `<b>${own.length - waiting} / ${limit(phone.m)}</b>`)}`,
    )}
    ${
      waiting
        ? panel(`
          ${row(t('En réserve', 'In reserve'), `<b>${waiting}</b>`)}
          ${tiny(
            t(
              'Ouvre une province en réserve pour lui donner la place d’une autre. Son bâtiment reste intact.',
              'Open a reserve province to give it another province’s slot. Its building stays intact.',
            ),
          )}
        `)
        : ''
    }
  `;
}

function cities(phone: Phone): string {
  const list = phone.v.tiles.filter((tile) => objectiveTile(tile) && (isMine(phone, tile.id) || lawAt(phone, tile.id)));
  const state = (tile: number): string => {
    const law = lawAt(phone, tile);
    const lock = lockAt(phone, tile);
    if (law?.left) return label(edicts[law.kind]);
    const cool = law?.cool ?? lock?.cool;
    return cool ? pulses(phone, cool) : '';
  };
  const city = (id: number) => {
    const face = picture('regions', regionAt(phone, id));
    return button('pvPick', caption(face, siteName(phone, id), coords(phone, id), state(id)), {
      id,
      look: 'vr-launch',
    });
  };
  return panel(`
    <h3>${t('Décrets de ville', 'City edicts')}</h3>
    <p>${t(
      `Prends une ville ou la capitale. Dépense ${EDICT_COST} influence pour soutenir les QG reliés pendant ${EDICT_PULSES} versements.`,
      `Take a city or the capital. Spend ${EDICT_COST} influence to support connected HQs for ${EDICT_PULSES} payouts.`,
    )}</p>
    ${list.map(({ id }) => city(id)).join('')}
  `);
}

/** What a commander without land for a province does next. */
const firstStep = (phone: Phone): string =>
  phone.m.buildings.hq < GOVERNOR_HQ
    ? button('building', t('Améliorer le QG', 'Upgrade HQ'), { id: 'hq', look: 'vr-wide' })
    : button('gdVisit', t('Conquérir un secteur', 'Capture a sector'), { id: 'capture', look: 'vr-wide' });

/** Sectors of the seat that may take a province, and the page of them that shows. */
function openLand(phone: Phone): { list: Tile[]; page: number; last: number } {
  const taken = new Set(board(phone).sites.map(({ tile }) => tile));
  const list = phone.v.tiles.filter(
    (tile) => tile.owner === phone.m.id && tile.kind !== 'base' && !objectiveTile(tile) && !taken.has(tile.id),
  );
  const last = Math.max(0, Math.ceil(list.length / LAND_A_PAGE) - 1);
  return { list, page: Math.min(last, phone.chosen.provinces.page), last };
}

function land(phone: Phone): string {
  const { list, page, last } = openLand(phone);
  const shown = list.slice(page * LAND_A_PAGE, (page + 1) * LAND_A_PAGE);
  const sector = ({ id, kind }: (typeof list)[number]) =>
    button(
      'pvPick',
      `${landmark(phone, id)}<span>${coords(phone, id)} · ${terrain(kind)}${connected(phone, id) ? '' : ' ×'}</span>`,
      { id, look: 'pv-land' },
    );
  const turn = (id: string, sign: string, disabled: boolean) =>
    button('pvPage', sign, { id, disabled, spoken: sign === '‹' ? t('Précédent', 'Previous') : t('Suivant', 'Next') });
  return panel(`
    <h3>${t('Terrains disponibles', 'Available land')}</h3>
    <p>${t(
      `Dès le QG ${GOVERNOR_HQ}, choisis un secteur conquis et relié. Un seul chantier provincial à la fois.`,
      `From HQ ${GOVERNOR_HQ}, choose a connected sector you own. One regional project at a time.`,
    )}</p>
    ${list.length ? `<div class="vr-two">${shown.map(sector).join('')}</div>` : firstStep(phone)}
    ${
      last
        ? `<div class="vr-steps">${turn('-1', '‹', page === 0)}<span>${page + 1} / ${last + 1}</span>${turn('1', '›', page === last)}</div>`
        : ''
    }
  `);
}

function home(phone: Phone): string {
  const own = ownSites(phone).map((site) =>
    button('pvPick', siteCard(phone, site), { id: site.tile, look: 'vr-launch' }),
  );
  return [
    governor(phone),
    own.length ? `<div class="vr-links">${own.join('')}</div>` : '',
    cities(phone),
    land(phone),
    howTo(
      t(
        `Toutes les ${PULSE} s, au moins une province active donne 1 XP et 1 influence. Chaque rang ouvre une province de plus. Le rang et l’influence survivent à la saison.`,
        `Every ${PULSE} s, having at least one active province earns 1 XP and 1 influence. Each rank opens another province. Rank and influence carry over between seasons.`,
      ),
      t(
        'Une tarrowen transfère le bâtiment terminé et interrompt les travaux. Une liaison coupée suspend la production.',
        'Tarrowen transfers completed buildings and cancels work. Losing the connection suspends production.',
      ),
    ),
  ].join('');
}

// One sector.

/** Why the seat cannot govern the sector now; empty when it can. */
function obstacle(phone: Phone, tile: number): string {
  if (!isMine(phone, tile)) return t('Décision du propriétaire', 'Owner decides');
  if (!connected(phone, tile)) return t('Rétablis la liaison au QG.', 'Reconnect to HQ.');
  if (phone.m.buildings.hq < GOVERNOR_HQ) return t(`QG ${GOVERNOR_HQ} requis`, `HQ ${GOVERNOR_HQ} required`);
  return contested(phone, tile) ? t('Secteur disputé', 'Contested sector') : '';
}

function decree(phone: Phone, tile: number): string {
  const lock = lockAt(phone, tile);
  const law = lawAt(phone, tile);
  const next = t('Prochain décret', 'Next edict');
  if (lock) {
    return panel(`
      ${row(next, `<b class="vr-gold">${pulses(phone, lock.cool)}</b>`)}
      <p>${t(
        'La prise de la ville interrompt le décret. Son délai reste attaché à la ville.',
        'Capturing a city ends the edict. Its cooldown stays with the city.',
      )}</p>
    `);
  }
  const running = ({ kind, left, cool, members }: NonNullable<typeof law>) => `
    ${row(`<b>${label(edicts[kind])}</b>`, `<b class="vr-gold">${left ? pulses(phone, left) : t('Terminé', 'Ended')}</b>`)}
    ${row(next, `<b>${pulses(phone, cool)}</b>`)}
    <p>${members.map((id) => esc(player(phone, id)?.name)).join(' · ')}</p>
  `;
  const closed = !!obstacle(phone, tile) || phone.m.governor.influence < EDICT_COST;
  const offer = (edict: (typeof edicts)[number], kind: number) =>
    control(
      phone,
      'pvLaw',
      `<span><b>${label(edict)}</b><small>${t(edict.effectFr, edict.effectEn)} · ${EDICT_COST} influence</small></span>`,
      { id: kind, look: 'vr-wide pv-edict', disabled: closed },
    );
  return panel(`
    <h3>${t('Décrets', 'Edicts')}</h3>
    ${law ? running(law) : edicts.map(offer).join('')}
    ${tiny(
      t(
        `${EDICT_PULSES} versements espacés de ${PULSE} s. Nouvelle décision après ${EDICT_REST} versements. Les décrets identiques ne se cumulent pas. Une coupure suspend le bénéfice, mais le temps continue.`,
        `${EDICT_PULSES} payouts, ${PULSE} s apart. Decide again after ${EDICT_REST} payouts. Identical edicts do not stack. A cut link stops benefits while the timer continues.`,
      ),
    )}
  `);
}

/** Changes when the works end or the level rises, so that an old press confirms nothing. */
const siteKey = ({ tile, kind, level, left }: BoardSite): string => [tile, kind, level, left > 0].join('/');

function details(phone: Phone, site: BoardSite): string {
  const { tile, match, city, variety, left } = site;
  const mark = (on: boolean) => `<b class="${on ? 'vr-good' : ''}">${on ? '✓' : '—'}</b>`;
  const remove = () => {
    const asked = armed(phone, siteKey(site));
    const text = asked
      ? t('Confirmer sans remboursement ?', 'Confirm without refund?')
      : left
        ? t('Annuler les travaux', 'Cancel work')
        : t('Retirer la province', 'Remove province');
    return control(phone, 'pvRetire', text, {
      id: siteKey(site),
      look: asked ? 'vr-danger vr-wide' : 'vr-wide',
      disabled: phone.m.buildings.hq < GOVERNOR_HQ || contested(phone, tile),
    });
  };
  return panel(`
    ${siteCard(phone, site)}
    ${rows(
      row(t('Terrain favorable', 'Matching terrain'), mark(match)),
      row(t('Ville voisine', 'Adjacent city'), mark(city)),
      row(t('Diversité', 'Variety'), `<b>${Math.min(2, variety)}/2</b>`),
    )}
    ${isMine(phone, tile) ? remove() : ''}
  `);
}

function swaps(phone: Phone, site: BoardSite): string {
  const { tile } = site;
  const wait = (phone.m.governor.swapAfter ?? 0) - phone.v.time;
  const closed = !!obstacle(phone, tile) || wait > 0;
  const offer = (other: BoardSite) =>
    control(phone, 'pvSwap', siteCard(phone, other), {
      id: other.tile,
      look: 'vr-launch',
      disabled: closed || other.left > 0 || contested(phone, other.tile),
    });
  const choice = () =>
    panel(`
      <h3>${t('Remplacer gratuitement une province', 'Swap with a province for free')}</h3>
      <p>${t(
        'La province choisie passera en réserve. Termine ses travaux et attends la fin des combats avant de la remplacer.',
        'The selected province will enter reserve. Finish work and wait for combat to end before replacing it.',
      )}</p>
      ${tiny(t('Un remplacement par minute.', 'One swap per minute.') + (wait > 0 ? ` · ${clock(wait)}` : ''))}
      ${ownSites(phone)
        .filter(({ reserve }) => !reserve)
        .map(offer)
        .join('')}
    `);
  return `
    <p class="vr-note">${t(
      'Cette province conserve son niveau. Elle ne produit rien en réserve et ne contribue pas à la diversité. Un rang supérieur ou une place libérée peut la remettre en service.',
      'This province keeps its level. It produces nothing in reserve and does not count toward variety. A higher rank or a free slot can bring it back into service.',
    )}</p>
    ${isMine(phone, tile) ? choice() : ''}
  `;
}

function build(phone: Phone, tile: number, kind: number, site: BoardSite | undefined): string {
  const { m, v } = phone;
  const type = types[kind]!;
  const level = site?.level ?? 0;
  const price = cost(level);
  const own = ownSites(phone);
  const match = type.terrain.includes(tileOf(v, tile).kind as (typeof type.terrain)[number]);
  const per = slow(kind)
    ? t(' par minute active et niveau', ' per active minute per level')
    : t(` par niveau toutes les ${PULSE} s`, ` per level every ${PULSE} s`);
  const lands = `${type.terrain.map(terrain).join(' / ')} +${YIELD_GAINS.terrain} % ${match ? '✓' : ''}`;
  const offer = ({ food, metal, pulses: time, rank: needed }: NonNullable<typeof price>) => {
    const elsewhere = own.some((other) => other.left > 0 && other.tile !== tile);
    const full = !site && own.length >= limit(m);
    const short = m.food < food || m.metal < metal;
    return `
      <div class="vr-cost">
        ${numeric('food', food, m.food < food)}${numeric('metal', metal, m.metal < metal)}<span>◷ ${pulses(phone, time)}</span>
      </div>
      ${control(phone, 'pvBuild', `${t('Niveau ', 'Level ')}${level + 1} · ${t('Gouverneur ', 'Governor ')}${needed}`, {
        id: kind,
        look: match || site ? 'vr-go vr-wide' : 'vr-wide',
        disabled: !!obstacle(phone, tile) || full || elsewhere || rank(m) < needed || short,
        about: label(type),
      })}
    `;
  };
  return panel(`
    ${caption(
      art({ kind, level: Math.min(TOP_LEVEL, level + 1) }),
      lands,
      label(type),
      `+${type.base} ${goods(kind)}${per}`,
    )}
    ${price && isMine(phone, tile) && !site?.left ? offer(price) : ''}
  `);
}

function works(phone: Phone, tile: number, site: BoardSite | undefined): string {
  const own = ownSites(phone);
  const notes = [
    !site && isMine(phone, tile) && own.length >= limit(phone.m)
      ? t('Limite atteinte. Monte en rang ou retire une province.', 'Limit reached. Rank up or retire a province.')
      : '',
    !site?.left && own.some((other) => other.left > 0 && other.tile !== tile)
      ? t('Un autre chantier est en cours.', 'Another site is under construction.')
      : '',
  ];
  const here = tileOf(phone.v, tile).kind;
  // What suits the land comes first.
  const kinds = types
    .map((_, kind) => kind)
    .filter((kind) => !site || site.kind === kind)
    .sort((a, b) => Number(types[b]!.terrain.includes(here)) - Number(types[a]!.terrain.includes(here)));
  return [
    ...notes.filter(Boolean).map((text) => `<p class="vr-note">${text}</p>`),
    ...kinds.map((kind) => build(phone, tile, kind, site)),
    tiny(
      t(
        `Une ville adjacente ajoute ${YIELD_GAINS.city} %. Chaque autre type de province alliée adjacente ajoute ${YIELD_GAINS.variety} %, jusqu’à deux types. Rendement arrondi.`,
        `An adjacent city adds ${YIELD_GAINS.city}%. Each different neighbouring allied province type adds ${YIELD_GAINS.variety}%, up to two. Output is rounded.`,
      ),
    ),
  ].join('');
}

function local(phone: Phone): string {
  const { tile } = phone.chosen.provinces;
  const sector = phone.v.tiles[tile];
  if (!sector) return home(phone);
  const site = siteAt(phone, tile);
  const reason = obstacle(phone, tile);
  const owner = esc(player(phone, sector.owner)?.name) || '—';
  const body = () => {
    if (objectiveTile(sector)) return decree(phone, tile);
    if (!site) return works(phone, tile, site);
    return details(phone, site) + (site.reserve ? swaps(phone, site) : works(phone, tile, site));
  };
  return `
    ${panel(`
      ${row(title(owner, `${coords(phone, tile)} · ${terrain(sector.kind)}`), button('pvMap', t('Voir sur la carte', 'Show on map')))}
      ${reason ? `<p class="vr-low">${reason}</p>` : ''}
    `)}
    ${body()}
    ${go('pvHome', t('Provinces', 'Provinces'))}
  `;
}

export const dialogs: Screens['dialogs'] = { pvHome: home, pvSite: local };

export const taps: Screens['taps'] = {
  pvPick(phone, id) {
    phone.chosen.provinces.tile = Number(id);
    openDialog(phone, 'pvSite');
    scrollTop(phone);
  },
  pvPage(phone, id) {
    phone.chosen.provinces.page = Math.max(0, openLand(phone).page + Number(id));
  },
  pvMap: (phone) => showSector(phone, phone.chosen.provinces.tile),
  pvBuild(phone, id) {
    const { tile } = phone.chosen.provinces;
    phone.send({ type: 'provinceBuild', tile, kind: Number(id), level: siteAt(phone, tile)?.level ?? 0 });
  },
  pvLaw: (phone, id) => phone.send({ type: 'provinceLaw', tile: phone.chosen.provinces.tile, kind: Number(id) }),
  pvSwap: (phone, id) => phone.send({ type: 'provinceSwap', tile: phone.chosen.provinces.tile, replace: Number(id) }),
  pvRetire(phone, key) {
    const site = siteAt(phone, phone.chosen.provinces.tile);
    if (!site || siteKey(site) !== key || !confirmed(phone, key)) return;
    const { tile, kind, level, left } = site;
    phone.send({ type: 'provinceRetire', tile, kind, level, working: left > 0 });
  },
};
