/** The plain grid of all territories: the map of a world that sends no other. */
import { spelled } from '../../shared/typography.ts';
import { commanderOf } from '../kit/commander.ts';
import { dateTime, esc, grouped } from '../kit/markup.ts';
import { attributes, box, field, fold, kick, note, order, submit, text } from '../kit/pieces.ts';
import { press, type Taps } from '../kit/taps.ts';
import type { AllianceListing, Territory, With } from '../snapshot.ts';
import { CAPITAL, sector, SECTORS } from '../ground/geometry.ts';
import {
  CAPITAL_DAYS,
  CONQUEST,
  FULL_LANDS,
  LANDS_FOR_CAPITAL,
  PAUSE_MINUTES,
  SAFE_HOURS,
} from '../ground/tarrowen.ts';
import { council } from './council.ts';

/**
 * Background for a cell whose owner is absent or has an unusable colour.
 */
const NEUTRAL = '#263746';
/** A cell's edge in pixels. */
const ZOOM = { least: 32, most: 84, usual: 36 };
/** y mod 100 of the last row of each region. */
const LAST_ROW = 87;

/**
 * Id of the chosen territory, kept between renders. Ids count from 1, so 0 can stand for "nothing
 * chosen yet" and makes `map` pick one.
 */
let selected = 0;
/**
 * Kept here as well as in the page's style, so that the next render draws the cells at the size
 * the player last set.
 */
let zoom = ZOOM.usual;
/** What the detail card reads until the next render. */
let shown: { s: With<'social'>; owners: Map<number, AllianceListing> } | undefined;

/**
 * The banners put this value straight into a style attribute, so nothing but `#` and six hex
 * digits passes. A short form such as `#abc`, a colour name or a missing owner gives `NEUTRAL`.
 */
const colorOf = (owner: AllianceListing | undefined): string =>
  /^#[0-9a-f]{6}$/i.test(owner?.color ?? '') ? owner!.color : NEUTRAL;

/**
 * Builds the whole screen as markup and settles the module's state on the way. `shown` and
 * `selected` must be set before the template is put together, because `detail` takes no arguments
 * and reads both.
 */
export function map(s: With<'social'>): string {
  const { territories = [], alliances, government } = s.social;
  const owners = new Map(alliances.map((alliance) => [alliance.id, alliance]));
  // Another commander on the same page starts without the previous one's choice; this has to
  // compare before `shown` is overwritten.
  if (shown && commanderOf(shown.s) !== commanderOf(s)) selected = 0;
  shown = { s, owners };
  // An earlier choice survives the render. Otherwise the first territory that can be taken is
  // chosen, or the capital when there is none.
  selected ||= territories.find(({ available }) => available)?.id ?? CAPITAL;
  // The list is read as ordered by id, so the territory with id n sits at index n - 1. An owner
  // that matches no listed alliance reads as neutral.
  const ruler = owners.get(territories[CAPITAL - 1]?.owner ?? 0)?.name ?? 'neutre';
  const infection = s.war?.self.infection;
  const target = government?.motion?.sector;
  const banners = alliances
    .filter(({ lands }) => lands)
    .map((owner) => `<span style="border-color:${colorOf(owner)}">${esc(owner.name)} · ${grouped(owner.lands)}</span>`);
  // Compared with `undefined` because an infection of 0 is still worth showing; the text is left
  // out when there is no war state.
  const spread = infection === undefined ? '' : ` · Infection ${grouped(infection)} %`;
  return box(
    'fit',
    box(
      'pad',
      kick(`25 régions · ${SECTORS} territoires`),
      '<h1>Frontières du monde</h1>',
      text('', `Capitale · ${esc(ruler)}${spread}`),
      council(s, selected),
      `<section class="card" id="vd-sector" aria-live="polite">${detail()}</section>`,
      text(
        '',
        'Choisis une case. Les points indiquent une tarrowen possible. Les couleurs identifient les alliances. ★ Capitale mondiale · ◆ Capitale régionale · ▲ Forteresse',
      ),
      search(),
      '<div class="sg-chart" role="group" aria-label="Carte défilante">',
      `<div id="vd-grid" style="--cell:${zoom}px">`,
      ...territories.map((t) => cell(t, owners.get(t.owner), target)),
      '</div></div>',
      text('sg-badges', ...banners),
      note(
        `La première terre est librement choisie. Ensuite, avance par un côté commun. Chaque tarrowen rapporte ${CONQUEST} points et impose ${spelled(PAUSE_MINUTES)} minutes d’attente. Une terre reste protégée ${SAFE_HOURS} h. Au-delà de ${spelled(FULL_LANDS)} terres, le rendement diminue. La capitale exige ${spelled(LANDS_FOR_CAPITAL)} terres et ouvre les jours ${CAPITAL_DAYS.join(' et ')} de chaque semaine du monde.`,
      ),
    ),
  );
}

function search(): string {
  // Both coordinates run from 0 to 499 and start in the middle, at 250.
  const at = (label: string, name: string): string =>
    field(label, name, { type: 'number', min: 0, max: 499, value: 250, required: true });
  const range = attributes({ type: 'range', id: 'vd-zoom', min: ZOOM.least, max: ZOOM.most, value: zoom });
  return fold(
    'grid',
    'Zoom et recherche par coordonnées',
    'card',
    box(
      'fields',
      `<label>Zoom<input${range}></label>`,
      `<form id="vd-search" class="sg-search">${at('X', 'x')}${at('Y', 'y')}${submit('Localiser')}</form>`,
    ),
  );
}

/** Signs of places that count for more; the council's target covers them. */
const SIGNS: [beginning: string, sign: string][] = [
  ['Capitale', '◆'],
  ['Forteresse', '▲'],
];

/**
 * One button of the grid. Its `data-sector` is what `cellOf` looks up and what the `sector` tap
 * receives, so the attribute and the key in `taps` must keep the same name.
 */
function cell({ id, name, y, available }: Territory, owner: AllianceListing | undefined, target?: number): string {
  const title = `${name} · ${owner?.name ?? 'neutre'}`;
  // The world capital is tested by id first, so its star wins whatever its name begins with.
  const place = id === CAPITAL ? '★' : SIGNS.find(([beginning]) => name.startsWith(beginning))?.[1];
  // The row test repeats every 100 rows: y 87, 187 and 287 all get the boundary class, y 88
  // doesn't.
  const state = attributes({
    'data-sector': id,
    class: y % 100 === LAST_ROW ? 'vd-boundary' : '',
    'aria-pressed': String(id === selected),
    title,
    'aria-label': `${title}${available ? ' · tarrowen possible' : ''}`,
    style: `background:${colorOf(owner)}`,
  });
  // The flag replaces the sign of the place, while the dot is added independently: an available
  // target shows both flag and dot.
  return `<button type="button"${state}>${id === target ? '⚑' : (place ?? '')}${available ? '•' : ''}</button>`;
}

/** Why the selected territory cannot be taken now. */
function refusal({ owner, until }: Territory, { social, now }: With<'social'>): string {
  // The checks go from the most basic obstacle to the least certain. Ownership comes before the
  // delay, so an own land that is still protected reads as held, not as blocked. The last text
  // lists several possible causes because the fields tested here don't tell them apart.
  const mine = social.alliance?.id;
  if (!mine) return 'Rejoins une alliance pour conquérir.';
  if (owner === mine) return 'Sous ton contrôle.';
  if (until > now) return `Délai ou protection jusqu’au ${dateTime(until)}`;
  return 'Vérifie la frontière, la capacité du QG, les pactes et le calendrier de la capitale.';
}

/** The selected territory, as of the last render. */
function detail(): string {
  // Same rule as in `map`: id n is at index n - 1. Before the first render, or with no
  // territories, there is no land and the card stays empty.
  const land = shown?.s.social.territories?.[selected - 1];
  if (!shown || !land) return '';
  const { region, x, y, name, owner, rate, available, id } = land;
  return [
    kick(`Région ${region} · X ${x} / Y ${y}`),
    `<h2>${esc(name)}</h2>`,
    text('', `${esc(shown.owners.get(owner)?.name ?? 'Terre neutre')} · ${grouped(rate)} or/h de base`),
    available ? order('social.claim', { id }, 'Conquérir pour mon alliance', 'go') : text('', refusal(land, shown.s)),
  ].join('');
}

// The grid answers at once, without a render or a request -------------------------------------------------------------

const grid = (): HTMLElement | null => document.getElementById('vd-grid');
const cellOf = (id: number): HTMLElement | null | undefined =>
  grid()?.querySelector<HTMLElement>(`[data-sector="${id}"]`);

/**
 * Selects by clicking the cell, so a search takes the same path as a tap: `click()` runs its
 * listeners before it returns, and the card is up to date when scrolling starts. An id without a
 * cell does nothing and returns no element.
 */
function find(id: number): HTMLElement | null | undefined {
  const found = cellOf(id);
  found?.click();
  found?.scrollIntoView({ block: 'nearest', inline: 'center' });
  return found;
}

function choose(id: number, button: HTMLElement): void {
  // The old cell must be released before `selected` changes, since it is found by that id.
  // Choosing the same cell again ends correctly, because `true` is written last.
  cellOf(selected)?.setAttribute('aria-pressed', 'false');
  selected = id;
  button.setAttribute('aria-pressed', 'true');
  // Must follow the change of `selected`, which `detail` reads. The section is a live region, so
  // screen readers announce the new content.
  document.getElementById('vd-sector')!.innerHTML = detail();
}

/**
 * Ids arrive as strings. They are converted because `cell` compares `id === selected` strictly,
 * and a string would leave no cell marked after the next render.
 */
const taps: Taps<void> = {
  locate: (_, id) => void find(Number(id)),
  sector: (_, id, button) => choose(Number(id), button),
};

// Lets the module be imported where there is no DOM. The listeners sit on the document and are
// added once, so they keep working when a render replaces the grid and its forms.
if (typeof document !== 'undefined') {
  document.addEventListener('input', ({ target }) => {
    if ((target as HTMLElement).id !== 'vd-zoom') return;
    zoom = Number((target as HTMLInputElement).value);
    // The cells' size hangs on this one property, so dragging the slider resizes the grid without
    // drawing it again.
    grid()?.style.setProperty('--cell', `${zoom}px`);
  });
  document.addEventListener('submit', (event) => {
    const form = event.target as HTMLFormElement;
    if (form.id !== 'vd-search') return;
    // Without this the browser would send the form and load a page.
    event.preventDefault();
    const [x, y] = ['x', 'y'].map((name) => Number(new FormData(form).get(name)));
    // `find` has already centred the cell; a focus that scrolled too could move it again.
    find(sector(x!, y!))?.focus({ preventScroll: true });
  });
  // This listener outlives the screen, so taps are handled only while a grid is on the page.
  document.addEventListener('click', ({ target }) => void (grid() && press(taps, undefined, target)));
}
