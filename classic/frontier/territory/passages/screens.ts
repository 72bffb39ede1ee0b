/*
 * Renders the season passages as HTML strings for the phone: one dialog, and smaller pieces that
 * other screens can embed. The dialog stacks a header, tabs, either the map list or a path card,
 * the rewards received and the rules; a path card holds the choice buttons and one block per
 * stage. The figures come from the same functions in the rules module that drive payment and
 * progress. Choosing a path takes two taps: the first arms a key made of season, side and path,
 * the second sends the order only while that same key is armed.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { icons } from '../../art/world-map/cells.ts';
import { protectedPair } from '../../alliance/embassy/pacts.ts';
import { type PerTheme, theme, tileOf } from '../../ground/lookups.ts';
import type { Tile, TileKind } from '../../ground/records.ts';
import { coords, player } from '../../phone/kit/board.ts';
import { button, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { arm, armed, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import { holder, holds, landOf, network, routeTo } from '../network/rules.ts';
import { INCOME_EVERY } from '../season/tables.ts';
import { passagesName } from './panel.ts';
import { dividend, isPath, meets, passage, pathPrize, requirements, status } from './rules.ts';
import type { Corridor, Dividend, Goal, GoalStatus, PaidPassage, PathPrize } from './rules.ts';
import { DURATIONS, LAST_STAGE, PASSAGES, PAY } from './tables.ts';
import type { PathId } from './tables.ts';

type Texts = readonly [fr: string, en: string];

const PATHS: Record<PathId, { name: Texts; note: Texts }> = {
  supply: {
    name: ['Intendance', 'Supply'],
    note: [
      'Développe tes ressources, relie un passage et fortifie tes terres.',
      'Build up resources, link a passage and fortify your land.',
    ],
  },
  vanguard: {
    name: ['Avant-garde', 'Vanguard'],
    note: [
      'Étends ta frontière, tiens une ville et contrôle deux passages.',
      'Expand your frontier, hold a city and control two passages.',
    ],
  },
};

/**
 * The order of the keys is the order in which gains lists a prize. A dividend's key also indexes
 * this table, so both kinds of payment share the same words.
 */
const GOODS: Record<keyof PathPrize, Texts> = {
  food: ['vivres', 'food'],
  metal: ['métal', 'metal'],
  cores: ['cristaux', 'crystals'],
  points: ['pts', 'pts'],
  tickets: ['billets de recrutement', 'recruitment tickets'],
};

/**
 * goalName reads this with a non-null assertion, so each kind that requirements can attach to a
 * goal needs an entry here; spreading a missing one into t would throw.
 */
const LANDS: Partial<Record<TileKind, Texts>> = {
  farm: ['Fermes', 'Farms'],
  mine: ['Mines', 'Mines'],
  relay: ['Relais', 'Relays'],
  ruins: ['Ruines', 'Ruins'],
  fort: ['Forts', 'Forts'],
};

/**
 * The keys 'theme' and 'other' have no entry because requirements gives those goals a tile kind,
 * and goalName then takes the name from LANDS.
 */
const GOALS: Partial<Record<Goal['key'], Texts>> = {
  land: ['Secteurs', 'Sectors'],
  city: ['Villes ou capitale', 'Cities or capital'],
  pass: ['Centres de passage', 'Passage centers'],
  fort: ['Secteurs de niveau 2 ou plus', 'Level 2+ sectors'],
};

/** What the centres pay, by theme. */
const DIVIDENDS: PerTheme<Texts> = [
  [
    `${PAY.food} vivres par case reliée de ton camp dans la zone.`,
    `${PAY.food} food per connected friendly sector in the area.`,
  ],
  [
    `${PAY.metal} métal et ${PAY.metal} de plus par case alliée reliée de niveau 2 ou plus dans la zone.`,
    `${PAY.metal} metal plus ${PAY.metal} per connected friendly sector of level 2 or higher in the area.`,
  ],
  [
    `${PAY.points} points multipliés par le nombre de centres reliés de ton camp.`,
    `${PAY.points} points multiplied by the number of connected centers your side holds.`,
  ],
  [
    `${PAY.cores.few} cristal, ou ${PAY.cores.many} si ton camp relie au moins ${spelled(PAY.cores.from)} cases dans la zone.`,
    `${PAY.cores.few} crystal, or ${PAY.cores.many} if your side connects at least ${inEnglish(PAY.cores.from)} sectors in the area.`,
  ],
];

/**
 * The seat's own view, in the shape of PrivatePaths: its side, whether it may choose, the side's
 * team row or null, and its own rewards. The routes are read from the board v instead.
 */
const record = ({ m }: Phone) => m.tarrowen.paths;
const current = ({ v }: Phone) => PASSAGES[theme(v)];
const badge = ({ v }: Phone): string => picture('passages', theme(v));
export const pathName = (path: PathId): string => t(...PATHS[path].name);
const goalName = ({ key, kind }: Goal): string => t(...(kind ? LANDS[kind]! : GOALS[key]!));

const ARMY = 9;

/** What a goal asks for, as a picture. */
function goalArt(phone: Phone, { key, kind }: Goal): string {
  // A terrain goal shows its own tile. For the goals without a kind, a passage shows the season's
  // badge, and land is what remains for the last picture.
  if (kind) return picture('world', icons[kind]);
  if (key === 'pass') return badge(phone);
  return picture('world', key === 'city' ? icons.city : key === 'fort' ? icons.fort : ARMY);
}

/**
 * Goods with an amount of 0 are dropped, so a prize without tickets shows no "+0" part.
 */
const gains = (prize: PathPrize): string =>
  (Object.keys(GOODS) as (keyof PathPrize)[])
    .filter((key) => prize[key])
    .map((key) => `+${n(prize[key])} ${t(...GOODS[key])}`)
    .join(' · ');

const sectorLink = (phone: Phone, text: string, id: number): string =>
  button('twTile', `<span class="vr-flex">${text}${coords(phone, id)}</span> ›`, { id, look: 'vr-wide vr-open' });

// Pieces for other screens.

export function link(phone: Phone): string {
  const { order, leader } = record(phone);
  // A chosen path shows its count of finished stages. Without one, only a seat that may choose
  // gets the invitation; the others see the plain name.
  const state = () => {
    if (order) return `${pathName(order.path)} · ${order.stage} / ${LAST_STAGE}`;
    return leader ? t('Choisir une voie', 'Choose a path') : passagesName();
  };
  const text = `<span class="vr-flex"><b>${label(current(phone))}</b><small>${state()}</small></span>`;
  return button('twPaths', badge(phone) + text, { look: 'vr-launch ps-link' });
}

/** What a passage does for a march to that sector, or for whoever holds it; empty outside of them. */
export function hint(phone: Phone, sector: number, short = false): string {
  const route = passage(phone.v, sector);
  if (!route) return '';
  const head = `${label(current(phone))} · −${current(phone).discount} %`;
  if (short)
    return `<p class="vr-note">${head}${t(' sur le trajet (minimum 1 s).', ' travel time (1 s minimum).')}</p>`;
  // Only the centre counts for the passage goal in meets, so a sector elsewhere in the area is
  // told where its centre lies.
  const place =
    route.tile === sector
      ? t(
          'Centre du passage. Relie cette case à un QG allié pour les objectifs de saison.',
          'Passage center. Connect it to a friendly HQ for season objectives.',
        )
      : t('Zone du passage ', 'Passage area ') + coords(phone, route.tile);
  return panel(`<b>${head}</b><p>${place}</p>${link(phone)}`);
}

/**
 * Rows store a stage from 0 and no amounts. The label adds 1 and pathPrize recomputes the reward
 * from the present table: a row with stage 2 reads 3 and shows three times the base prize.
 */
const rewards = (list: PaidPassage[]): string =>
  rows(
    ...list.map(({ path, stage }) =>
      row(`<b>${pathName(path)} ${stage + 1}</b>${tiny(gains(pathPrize(path, stage)))}`),
    ),
  );

/** What the passages of a past season paid. */
export const archive = (list: PaidPassage[]): string =>
  list.length
    ? `<div><b>${t('Primes des passages déjà reçues', 'Passage rewards already paid')}</b>${rewards(list)}</div>`
    : '';

// The choice of a path.

/** A choice of another season or side never commits. */
const choiceKey = (phone: Phone, path: string): string => `path/${phone.v.season}/${record(phone).side}/${path}`;

function choice(phone: Phone, path: PathId): string {
  const { order, leader } = record(phone);
  // Once the side has a row, or for a seat that may not choose, the card carries no buttons. This
  // matches the conditions under which order would refuse.
  if (order || !leader) return '';
  // Blocks both the first button and the confirmation, while the cancel button stays usable.
  const disabled = unavailable(phone);
  if (!armed(phone, choiceKey(phone, path))) {
    const text = t('Choisir ', 'Choose ') + pathName(path);
    return button('spPathPick', text, { id: path, look: 'vr-go vr-wide', disabled });
  }
  const commit = t('Confirmer pour toute la saison', 'Confirm for the entire season');
  return `<div class="vr-stack">
    ${button('spCommit', commit, { id: path, look: 'vr-go vr-wide', disabled })}
    ${button('spCancel', t('Annuler', 'Cancel'), { look: 'vr-wide' })}
  </div>`;
}

// Goals, and where to meet them.

/** The sector that would help most: one that can be taken now, else the nearest. */
function target(phone: Phone, goal: Goal): { id: number; via?: number } | undefined {
  const { v, m } = phone;
  const { side } = record(phone);
  const net = network(v);
  // Fortifying concerns land already held, so this goal looks inward, while the goals below look
  // for sectors still to be won.
  if (goal.key === 'fort') {
    // Allies' sectors count toward the goal but are not suggested, as the owner must be this seat.
    // Bases are left out because status does not count them.
    const mine = landOf(v, net, side).filter((id) => tileOf(v, id).owner === m.id && tileOf(v, id).kind !== 'base');
    // Level 1 is one step short of the level 2 that meets asks for. Taking the lowest id keeps the
    // suggestion steady while the land is unchanged: with 40 at level 2 and 52 and 61 at level 1,
    // the answer is 52.
    const id = mine.toSorted((a, b) => a - b).find((tile) => tileOf(v, tile).level === 1);
    return id === undefined ? undefined : { id };
  }
  const { x, y } = tileOf(v, m.home);
  // Steps along both axes from the seat's home, so 3 across and 2 down is 5.
  const away = (tile: Tile) => Math.abs(tile.x - x) + Math.abs(tile.y - y);
  const { routes } = v.tarrowen.paths;
  // Keeps sectors that would raise the count: they meet the goal, the side does not hold them yet,
  // and no pact protects their holder from this side. The filter returns a new array, so the sort
  // leaves v.tiles in id order, which lookups by index such as v.tiles[id] need.
  const open = v.tiles
    .filter(
      (tile) =>
        tile.kind !== 'base' &&
        meets(goal, tile, routes) &&
        !holds(v, net, side, tile.id) &&
        !protectedPair(v, side, holder(net, tile)),
    )
    .sort((a, b) => away(a) - away(b));
  // The list is sorted, so find returns the nearest sector among the seat's targets. A target at
  // distance 5 thus beats a closer sector at 3 that cannot be aimed at; the closest one serves
  // only when no target is open.
  const best = open.find(({ id }) => m.targets.includes(id)) ?? open[0];
  if (!best) return undefined;
  // Skips the route's first entry, then looks for the first sector on the way that the side does
  // not hold.
  const first = routeTo(v, net, side, best.id)
    .slice(1)
    .find((id) => holder(net, v.tiles[id]) !== side);
  // A detour is offered only if it differs from the goal itself and is a target now. For a route
  // 10, 11, 12, 13 with 11 already held, the goal is 13 and via is 12, provided that 12 is in
  // m.targets.
  const via = first !== undefined && first !== best.id && m.targets.includes(first) ? first : undefined;
  return { id: best.id, via };
}

function openGoal(phone: Phone, goal: GoalStatus): string {
  const { key, count, need } = goal;
  const met = count >= need;
  const line = row(
    `<span class="ps-goal">${goalArt(phone, goal)}${goalName(goal)}</span>`,
    `<b${met ? ' class="vr-good"' : ''}>${met ? '✓ ' : ''}${count} / ${need}</b>`,
  );
  // A met goal skips the search and stays a single line, as does an open goal for which no sector
  // is found.
  const next = met ? undefined : target(phone, goal);
  if (!next) return line;
  const verb = key === 'fort' ? t('Fortifier ', 'Fortify ') : t('Objectif ', 'Objective ');
  const detour = t('Étendre la frontière par ', 'Extend the frontier via ');
  return `${line}${sectorLink(phone, verb, next.id)}${next.via === undefined ? '' : sectorLink(phone, detour, next.via)}`;
}

function stage(phone: Phone, path: PathId, k: number): string {
  const { order, side } = record(phone);
  // Without a path this is -1, so no k is below it and no stage gets a tick.
  const done = order ? order.stage : -1;
  const whole = DURATIONS[k]!;
  const tag = (state: string, seconds: number) =>
    row(
      `<span class="vr-level${k < done ? ' up' : ''}">${k + 1} / ${LAST_STAGE}</span>`,
      `<b class="vr-gold">${state}${clock(seconds)}</b>`,
    );
  const prize = tiny(gains(pathPrize(path, k)));
  // Only the side's present stage gets live counts; the others list bare requirements with their
  // full duration. With order.stage at 2, stages 0 and 1 are ticked, 2 is live and 3 is still to
  // come.
  if (!order || k !== done) {
    const goals = requirements(theme(phone.v), path, k).map(
      (goal) => `<span class="ps-goal">${goalArt(phone, goal)}<b>${goal.need}</b> ${goalName(goal)}</span>`,
    );
    return `<div class="ps-stage">${tag(k < done ? '✓ ' : '', whole)}<div class="ps-goals">${goals.join('')}</div>${prize}</div>`;
  }
  const goals = status(phone.v, network(phone.v), side, path, k);
  // The same test as in advancePaths: every goal must be met at once for time to run. A pause
  // keeps the seconds gathered so far, because that pass skips the team without resetting held.
  const held = goals.every(({ count, need }) => count >= need);
  const state = held ? t('En cours · ', 'Active · ') : t('En pause · ', 'Paused · ');
  // Shows the time left beside the share done: 40 seconds held of 100 gives 60 on the clock and
  // 0.4 on the meter.
  return `<div class="ps-stage now">
    ${tag(state, whole - order.held)}
    <div class="time">${meter(order.held / whole)}</div>
    ${goals.map((goal) => openGoal(phone, goal)).join('')}
    ${prize}
  </div>`;
}

function pathCard(phone: Phone, path: PathId): string {
  // Undefined means that the side has no path yet. A fresh path has stage 0, so the test below
  // compares with undefined rather than relying on truthiness.
  const now = record(phone).order?.stage;
  const binding = t(
    'Choix définitif pour cette saison. Relie les objectifs à un QG allié et garde un secteur à toi pour toucher les primes.',
    'The choice lasts this season. Connect objectives to a friendly HQ and hold a sector of your own to earn rewards.',
  );
  // Moves the present stage to the front while the stable sort keeps the rest in order: with now
  // at 2, the stages 0, 1, 2, 3 become 2, 0, 1, 3. Without a path nothing moves. The map creates a
  // new array, so DURATIONS keeps its order.
  const order = DURATIONS.map((_, k) => k).sort((a, b) => Number(b === now) - Number(a === now));
  return panel(`
    <h3>${pathName(path)}</h3><p>${t(...PATHS[path].note)}</p>
    ${now === undefined ? `<p class="vr-note">${binding}</p>` : ''}
    ${choice(phone, path)}
    ${order.map((k) => stage(phone, path, k)).join('')}
  `);
}

// The passages on the map.

function ownerName(phone: Phone, owner: string | null): string {
  // This owner is a fixed id with its own name, so it is tested before the player lookup.
  if (owner === 'ai') return t('La Varrow', 'The Varrow');
  return esc(player(phone, owner)?.name) || t('Neutre', 'Neutral');
}

function corridor(phone: Phone, route: Corridor): string {
  const { v } = phone;
  // payPassages uses the same function, so the amount is what the present links would pay. It is
  // undefined when the centre has no owner or is not linked, and the row then shows no payment.
  const share: Dividend | undefined = dividend(v, network(v), route);
  const pay = share ? ` · <span class="vr-good">+${n(share.amount)} ${t(...GOODS[share.key])}</span>` : '';
  const area = route.tiles.map((id) => coords(phone, id)).join(' · ');
  const text = `<b>${coords(phone, route.tile)} · ${ownerName(phone, tileOf(v, route.tile).owner)}${pay}</b><small>${area}</small>`;
  return button('twTile', `<span class="vr-flex">${text}</span>`, { id: route.tile, look: 'vr-launch' });
}

function corridors(phone: Phone): string {
  const { routes } = phone.v.tarrowen.paths;
  // INCOME_EVERY is in seconds and is divided by 60 for the text. Each language spells the number
  // with its own helper.
  const rule = t(
    `Toutes les ${spelled(INCOME_EVERY / 60)} minutes, le propriétaire de chaque centre relié reçoit une prime. `,
    `Every ${inEnglish(INCOME_EVERY / 60)} minutes, the owner of each connected center earns a bonus. `,
  );
  // nextIncome is a point in play time, not a remaining duration, hence the subtraction.
  const next = clock(phone.v.tarrowen.nextIncome - phone.v.time);
  return panel(`
    <h3>${t('Quatre passages', 'Four passages')}</h3>
    <p>${rule}${t(...DIVIDENDS[theme(phone.v)])}</p>
    ${row(t('Prochain versement', 'Next payment'), `<b class="vr-gold">${next}</b>`)}
    ${routes.map((route) => corridor(phone, route)).join('')}
  `);
}

// The dialog.

function head(phone: Phone): string {
  const { season, left } = phone.v;
  const { order, leader } = record(phone);
  // Kept as a function because it reads order without a null test; it is called only in the branch
  // where order exists.
  const chosen = () =>
    row(`<b>${pathName(order!.path)}</b>`, `<b>${order!.stage} / ${LAST_STAGE}</b>`) + meter(order!.stage / LAST_STAGE);
  const ask = leader
    ? t('Choisis la voie de ton camp', 'Choose your side’s path')
    : t('Le chef ou son second en intérim choisit la voie', 'Your leader or acting deputy chooses the path');
  return plaque(
    badge(phone),
    title(`${passagesName()} · S${season}`, label(current(phone))) +
      tiny(`◷ ${clock(left)}`) +
      (order ? chosen() : `<span>${ask}</span>`),
  );
}

function tabs(phone: Phone): string {
  const chosen = record(phone).order?.path;
  const { tab } = phone.chosen.passages;
  // A chosen path overrides the remembered tab unless the map is open. If the tab still says
  // supply while the side is on vanguard, Vanguard is pressed, and page picks its card by the same
  // rule.
  const pressed = tab === 'map' ? tab : (chosen ?? tab);
  // After the choice, only the side's own path keeps a tab beside the map.
  const names: [id: string, name: string][] = [
    ...(chosen ? [chosen] : (Object.keys(PATHS) as PathId[])).map((id): [string, string] => [id, pathName(id)]),
    ['map', t('Carte', 'Map')],
  ];
  return `<div class="vr-tabs">${names.map(([id, name]) => button('spTab', name, { id, pressed: id === pressed })).join('')}</div>`;
}

function rules(phone: Phone): string {
  const { v, m } = phone;
  const { discount } = current(phone);
  const { side } = record(phone);
  // The same condition that finishStage puts on a member: owning at least one sector of the side's
  // linked land that is not a base. A stage already paid to that commander is still skipped there.
  const settled = landOf(v, network(v), side).some(
    (id) => tileOf(v, id).owner === m.id && tileOf(v, id).kind !== 'base',
  );
  return panel(`
    <h3>${t('Règles', 'Rules')}</h3>
    <p class="vr-note ${settled ? 'good' : ''}"><b>${
      settled
        ? t('Territoire admissible', 'Eligible territory')
        : t('Relie un secteur pour recevoir les primes', 'Connect a sector to qualify for rewards')
    }</b></p>
    <p>${t(
      `Temps de marche vers les cases éclairées réduit de ${discount} % (minimum 1 s). Les départs groupés restent synchronisés.`,
      `March time to highlighted sectors reduced by ${discount}% (1 s minimum). Group arrivals remain synchronized.`,
    )}</p>
    ${tiny(
      t(
        'Une voie par camp pour toute la saison. Tiens les objectifs simultanément en les reliant à un QG de ton camp. Une coupure met le compte à rebours en pause. Seul le centre marqué compte pour le contrôle d’un passage.',
        'One path per side for the season. Hold the objectives together and connect them to a friendly HQ. Losing a link pauses the timer. Only the marked center counts toward passage control.',
      ),
    )}
    ${tiny(
      t(
        'À la fin de chaque étape, les membres qui possèdent au moins un secteur relié hors QG reçoivent la prime. Une fois par personne et par étape, même en changeant de camp.',
        'When a stage ends, members who own a connected sector outside HQ earn the reward. Once per commander per stage, even after changing sides.',
      ),
    )}
  `);
}

function page(phone: Phone): string {
  // The rewards belong to the seat, not to the side, so they are listed under either tab, even
  // when the present side has no path.
  const { order, paid } = record(phone);
  const { tab } = phone.chosen.passages;
  return [
    head(phone),
    tabs(phone),
    tab === 'map' ? corridors(phone) : pathCard(phone, order?.path ?? tab),
    paid.length ? panel(`<h3>${t('Tes primes reçues', 'Your rewards received')}</h3>${rewards(paid)}`) : '',
    rules(phone),
  ].join('');
}

export const dialogs: Screens['dialogs'] = { twPaths: page };

export const taps: Screens['taps'] = {
  spTab(phone, id) {
    // An id that is not a path, such as 'map', opens the map.
    phone.chosen.passages.tab = isPath(id) ? id : 'map';
  },
  spPathPick(phone, path) {
    // Sends nothing; it arms the key that makes choice replace this button with the confirmation.
    arm(phone, choiceKey(phone, path));
  },
  spCommit(phone, path) {
    // The key is rebuilt from the present season and side. If either changed after the first tap,
    // it no longer matches what was armed and nothing is sent.
    if (!isPath(path) || !armed(phone, choiceKey(phone, path))) return;
    // Side and season travel with the path because order compares both with the world's own values
    // and refuses a mismatch.
    phone.send({ type: 'seasonPath', side: record(phone).side, season: phone.v.season, path });
  },
  // Whatever was armed is forgotten with any other press.
  spCancel() {},
};
