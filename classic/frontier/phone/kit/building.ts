/** A building on cards and headings: its picture, its name, and what its next level gives and costs. */
import './building.css';
import { nextLook } from '../../art/town/models.ts';
import { BUILDING_GAINS as GAINS } from '../../ground/gains.ts';
import { GROUP } from '../../progression/muster/tables.ts';
import { PICTURES } from '../../../../shared/drawing/sheets.ts';
import type { Cost, Label, Requirement } from '../../ground/records.ts';
import { type BuildingId, BUILDINGS } from '../../ground/vocabulary.ts';
import { beds } from '../../progression/clinic/rules.ts';
import { icon } from './icons.ts';
import { inWorld } from './in-world.ts';
import { own } from './lookups.ts';
import { button, go, row } from './markup.ts';
import { control } from './orders.ts';
import type { Job, Phone, Resource } from './phone.ts';
import { afford } from './stocks.ts';
import { clock, desc, label, n, t } from './text.ts';

/** Starter buildings, whose pictures also show them unbuilt. */
const STARTERS = ['hq', 'mill', 'foundry', 'hospital', 'lab', 'barracks'];
/**
 * The keys under which both a price and the seat's holdings are read; price lines on the card come
 * out in this order.
 */
const STOCKS = ['food', 'metal', 'cores'] as const;
/**
 * Limits the hero level that the lab's line promises: lab level 19 gives 38, level 20 gives 40,
 * and level 21 still gives 40.
 */
const HERO_CAP = 40;

/** A building's picture on cards and headings. */
export const facilityArt = (id: string, level = 0): string =>
  level === 0 && STARTERS.includes(id)
    ? `<img class="vr-facility" src="${PICTURES}outpost/${id}.png" alt="">`
    : `<canvas class="vr-facility" data-art="building" data-building="${id}" aria-hidden="true"></canvas>`;

export const buildingName = (id: string): string => label(own(BUILDINGS, id));

/** What a building gives, and how much of it at a level. */
type Stat = [label: string, at: (level: number) => number];

/**
 * Builds the gain lines for every building and picks the list of one. Each line holds a function
 * of the level, so the card can ask for the present and the next level from the same entry.
 */
function stats(phone: Phone, id: string, resources: Record<Resource, string>): Stat[] {
  const { m } = phone;
  const level = own(m.buildings, id) ?? 0;
  // `m.capacity` is the seat's total as it stands, so only the difference in levels is added. At
  // level 3 with 10 places per level, asking for 3 returns the capacity unchanged and asking for 4
  // returns it plus 10.
  const garrison = (places: number): Stat => [
    t('Places en garnison', 'Garrison capacity'),
    (next) => m.capacity + (next - level) * places,
  ];
  // Food takes the mill's rate and any other resource the metalworks' rate, which is why foundry
  // and quarry show the same figures for the same level.
  const income = (key: Resource): Stat => [
    `${resources[key]} ${t('de base / min', 'before bonuses / min')}`,
    (next) => GAINS[key === 'food' ? 'mill' : 'metalworks'] * next,
  ];
  const byBuilding: Partial<Record<BuildingId, Stat[]>> = {
    hq: [garrison(GAINS.hq), [t('Plafond des bâtiments', 'Building level cap'), (next) => next]],
    depot: [garrison(GAINS.depot)],
    barracks: [
      garrison(GAINS.barracks),
      [t('Recrues par groupe au maximum', 'Max recruits per batch'), (next) => GROUP.base + GROUP.perLevel * next],
    ],
    mill: [income('food')],
    foundry: [income('metal')],
    quarry: [income('metal')],
    lab: [[t('Niveau maximal des héros', 'Hero level cap'), (next) => Math.min(HERO_CAP, 2 * next)]],
    hospital: [[t('Lits', 'Beds'), (next) => beds({ ...m, buildings: { ...m.buildings, hospital: next } })]],
    walltower: [[t('Défense par secteur', 'Defense per sector'), (next) => GAINS.walltower * next]],
    radar: [
      phone.embedded
        ? [t('Récoltes dans le monde, en %', 'World harvests, %'), (next) => GAINS.reach * Math.ceil(next / 3)]
        : [t('Portée supplémentaire', 'Extra range'), (next) => Math.ceil(next / 3)],
    ],
  };
  // An id without an entry gives an empty list, and the card then leaves out its block of gains.
  return own(byBuilding, id) ?? [];
}

/** Level, gains, needs and the control that builds; `busy`: every crew works, `reserved`: the planner holds the building. */
export function upgradeCard(
  phone: Phone,
  id: string,
  info: Label,
  resources: Record<Resource, string>,
  job: Job | undefined,
  busy: boolean,
  reserved: boolean,
): string {
  const { m } = phone;
  // Level 0 stands for a building not yet placed; it changes the picture, the action and the
  // button's text below.
  const level = own(m.buildings, id) ?? 0;
  // Null means that there is no next level. It hides every arrow and the future look, and
  // `status()` then reports the maximum level.
  const cost = own(m.buildCosts, id) ?? null;
  const upTo = (text: string) => (cost ? ` <i>→</i> ${text}` : '');

  /** What the building will grow into. */
  function future(): string {
    // The returned number serves both as the level to draw and as the level printed under the
    // picture. An unbuilt building shows no future look.
    const from = cost ? nextLook(id, level) : undefined;
    if (!level || from === undefined) return '';
    return `<span class="vr-future"><canvas class="vr-facility" data-art="building" data-building="${id}" data-level="${from}" aria-hidden="true"></canvas>
      <small>${t('Niv.', 'Lv.')} ${from}</small></span>`;
  }

  function heading(): string {
    const next = upTo(`<b class="vr-level big up">${level + 1}</b>`);
    return `<div class="vr-facade">
      ${facilityArt(id, level)}
      <div><h3>${label(info)}</h3><p>${t('Niv.', 'Lv.')} <b class="vr-level big">${level}</b>${next}</p></div>
      ${future()}
    </div>`;
  }

  // Both figures are totals at a level, not increments. The radar's extra range at level 3 reads 1
  // → 2, since 3/3 is 1 and 4/3 rounds up to 2; at level 1 it reads 1 → 1.
  const gains = stats(phone, id, resources).map(([name, at]) =>
    row(name, `<span><b>${n(at(level))}</b>${upTo(`<b class="vr-good">${n(at(level + 1))}</b>`)}</span>`),
  );

  // A met requirement is a plain line with a tick; an unmet one becomes a link that carries the
  // required building's id and shows the progress, such as 1/2.
  function gateLine(gate: Requirement): string {
    const text = `${label(own(BUILDINGS, gate.id))} ${t('niv.', 'Lv.')} ${gate.level}`;
    if (gate.have >= gate.level) return row(text, '<i class="vr-check">✓</i>');
    return go('prerequisite', `<span class="vr-low">${text} · ${gate.have}/${gate.level}</span>`, gate.id);
  }

  function stockLine(key: (typeof STOCKS)[number], price: number): string {
    // Rounded up so that a fraction still counts as missing: with 119.6 in stock and a price of
    // 120 the line asks for 1 instead of showing a tick.
    const missing = Math.ceil(price - m[key]);
    const verdict =
      missing > 0
        ? `<small class="vr-low">${t('Il manque', 'Need')} ${n(missing)}</small>`
        : ' <i class="vr-check">✓</i>';
    const name = `<span class="vr-num ${key}">${icon(key)}${resources[key]}</span>`;
    return row(name, `<span class="vr-stock"><b>${n(m[key])}</b> / ${n(price)}</span>${verdict}`);
  }

  function needs(price: Cost): string {
    // Copied because the next step may insert an entry at the front, which would otherwise change
    // the list inside the snapshot's cost.
    const gates = [...(price.requires ?? [])];
    // Headquarters come from their own field of the price and are added here only while their
    // level is too low, ahead of the other requirements.
    if (price.hq > m.buildings.hq) gates.unshift({ id: 'hq', level: price.hq, have: m.buildings.hq });
    const priced = STOCKS.filter((key) => price[key] > 0);
    // Compares the raw amounts, so the link to the treasury appears exactly when at least one
    // stock line reports something missing.
    const short = priced.some((key) => m[key] < price[key]);
    const far = (price.land ?? 0) > m.land;
    return [
      gates.length ? `<h4>${t('Bâtiments requis', 'Required buildings')}</h4>${gates.map(gateLine).join('')}` : '',
      `<h4>${t('En réserve / coût', 'In stock / cost')}</h4>`,
      ...priced.map((key) => stockLine(key, price[key])),
      far
        ? button('gdJump', `${t('Agrandir au district', 'Expand to district')} ${price.land} ↓`, {
            id: 'expansion',
            look: 'vr-wide vr-open',
          })
        : '',
      short ? go('treasury', t('Trouver des ressources', 'Find resources')) : '',
      busy ? `<p class="vr-low">${t('Tous les chantiers sont occupés.', 'All builders are busy.')}</p>` : '',
    ].join('');
  }

  // An unbuilt building needs a plot first, so its button sends `place`; from level 1 on the same
  // button sends `build`.
  function order(price: Cost): string {
    const [action, text] = level
      ? ['build', t('Améliorer', 'Upgrade')]
      : ['place', t('Choisir le terrain', 'Choose plot')];
    // Hides the imported `label` function within this method; names of records cannot be looked up
    // below this point.
    const label = `${text} <small>· ${clock(price.seconds)}</small>`;
    return `<div class="vr-sticky">${control(phone, action, label, { id, disabled: busy || !afford(phone, price) })}</div>`;
  }

  // The order of the checks matters: running work wins over a reservation, and both win over the
  // maximum level. No text means that the upgrade can be offered.
  function status(): string {
    if (job) return t('Travaux en cours', 'Under construction');
    if (reserved) return t('Amélioration réservée', 'Upgrade reserved');
    return cost ? '' : t('Niveau maximal', 'Maximum level');
  }

  const state = status();
  // Any status replaces the list of needs, and the same test below drops the order button. A
  // missing cost already yields a status, so `!cost` mainly lets the compiler treat the cost as
  // present in `needs` and `order`.
  const body = state || !cost ? `<p class="vr-note"><b>${state}</b></p>` : needs(cost);
  return `<section class="vr-panel vr-upgrade">
    ${heading()}
    <p>${desc(info)}</p>
    ${inWorld(phone, `building.${id as BuildingId}`)}
    ${gains.length ? `<div class="vr-gains">${gains.join('')}</div>` : ''}
    ${body}
  </section>${state || !cost ? '' : order(cost)}`;
}
