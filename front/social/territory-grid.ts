/** The plain grid of all territories: the map of a world that sends no other. */
import { dateTime, esc, grouped } from '../kit/markup.ts';
import type { AllianceListing, StateSnapshot, Territory } from '../snapshot.ts';
import { CAPITAL, sector } from '../ground/geometry.ts';
import { council } from './council.ts';
import { act } from './markup.ts';

const NEUTRAL = '#263746';
/** A cell's edge in pixels. */
const ZOOM = { least: 32, most: 84, usual: 36 };
/** y mod 100 of the last row of each region. */
const LAST_ROW = 87;

let selected = 0;
let zoom = ZOOM.usual;
/** What the detail card reads until the next render. */
let shown: { s: StateSnapshot; owners: Map<number, AllianceListing> } | undefined;

const colorOf = (owner: AllianceListing | undefined): string =>
  /^#[0-9a-f]{6}$/i.test(owner?.color ?? '') ? owner!.color : NEUTRAL;

export function map(s: StateSnapshot): string {
  const { territories = [], alliances, government } = s.social!;
  const owners = new Map(alliances.map((alliance) => [alliance.id, alliance]));
  shown = { s, owners };
  selected ||= territories.find(({ available }) => available)?.id ?? CAPITAL;
  const ruler = owners.get(territories[CAPITAL - 1]?.owner ?? 0)?.name ?? 'neutre';
  const infection = s.war?.self.infection;
  const target = government?.motion?.sector;
  const badges = alliances
    .filter(({ lands }) => lands)
    .map((owner) => `<span style="border-color:${colorOf(owner)}">${esc(owner.name)} · ${grouped(owner.lands)}</span>`);
  return `<div class="fit"><div class="pad"><span class="kick">25 régions · 500 territoires</span><h1>Frontières du monde</h1><p>Capitale · ${esc(ruler)}${
    infection === undefined ? '' : ` · Infection ${grouped(infection)} %`
  }</p>${council(s, selected)}<section class="card" id="vd-sector" aria-live="polite">${detail()}</section><p>Choisis une case. Les points indiquent une tarrowen possible. Les couleurs identifient les alliances. ★ Capitale mondiale · ◆ Capitale régionale · ▲ Forteresse</p><details class="card" data-disclosure="grid"><summary>Zoom et recherche par coordonnées</summary><div class="fields"><label>Zoom<input type="range" id="vd-zoom" min="${ZOOM.least}" max="${ZOOM.most}" value="${zoom}"></label><form id="vd-search" class="sg-search"><label>X<input type="number" name="x" min="0" max="499" value="250" required></label><label>Y<input type="number" name="y" min="0" max="499" value="250" required></label><button class="btn">Localiser</button></form></div></details><div class="sg-chart" role="group" aria-label="Carte défilante"><div id="vd-grid" style="--cell:${zoom}px">${territories
    .map((t) => cell(t, owners.get(t.owner), target))
    .join(
      '',
    )}</div></div><p class="sg-badges">${badges.join('')}</p><p class="muted">La première terre est librement choisie. Ensuite, avance par un côté commun. Chaque tarrowen rapporte 10 points et impose cinq minutes d’attente. Une terre reste protégée 24 h. Au-delà de cinq terres, le rendement diminue. La capitale exige deux terres et ouvre les jours 6 et 7 de chaque semaine du monde.</p></div></div>`;
}

function cell({ id, name, y, available }: Territory, owner: AllianceListing | undefined, target?: number): string {
  const title = `${name} · ${owner?.name ?? 'neutre'}`;
  const mark =
    id === target
      ? '⚑'
      : id === CAPITAL
        ? '★'
        : name.startsWith('Capitale')
          ? '◆'
          : name.startsWith('Forteresse')
            ? '▲'
            : '';
  return `<button type="button" data-sector="${id}" class="${y % 100 === LAST_ROW ? 'vd-boundary' : ''}" aria-pressed="${id === selected}" title="${esc(title)}" aria-label="${esc(title)}${available ? ' · tarrowen possible' : ''}" style="background:${colorOf(owner)}">${mark}${available ? '•' : ''}</button>`;
}

/** The selected territory, as of the last render. */
function detail(): string {
  const land = shown?.s.social?.territories?.[selected - 1];
  if (!shown || !land) return '';
  const { region, x, y, name, owner, rate, available, until, id } = land;
  const mine = shown.s.social!.alliance?.id;
  const state = available
    ? act('claim', id, 'Conquérir pour mon alliance', 'go')
    : `<p>${
        !mine
          ? 'Rejoins une alliance pour conquérir.'
          : owner === mine
            ? 'Sous ton contrôle.'
            : until > shown.s.now
              ? `Délai ou protection jusqu’au ${dateTime(until)}`
              : 'Vérifie la frontière, la capacité du QG, les pactes et le calendrier de la capitale.'
      }</p>`;
  return `<span class="kick">Région ${region} · X ${x} / Y ${y}</span><h2>${esc(name)}</h2><p>${esc(shown.owners.get(owner)?.name ?? 'Terre neutre')} · ${grouped(rate)} or/h de base</p>${state}`;
}

// The grid answers at once, without a render or a request -------------------------------------------------------------

const grid = (): HTMLElement | null => document.getElementById('vd-grid');
const cellOf = (id: number): HTMLElement | null | undefined =>
  grid()?.querySelector<HTMLElement>(`[data-sector="${id}"]`);

function find(id: number): HTMLElement | null | undefined {
  const found = cellOf(id);
  found?.click();
  found?.scrollIntoView({ block: 'nearest', inline: 'center' });
  return found;
}

function choose(button: HTMLElement): void {
  cellOf(selected)?.setAttribute('aria-pressed', 'false');
  selected = Number(button.dataset.sector);
  button.setAttribute('aria-pressed', 'true');
  document.getElementById('vd-sector')!.innerHTML = detail();
}

if (typeof document !== 'undefined') {
  document.addEventListener('input', ({ target }) => {
    if ((target as HTMLElement).id !== 'vd-zoom') return;
    zoom = Number((target as HTMLInputElement).value);
    grid()?.style.setProperty('--cell', `${zoom}px`);
  });
  document.addEventListener('submit', (event) => {
    const form = event.target as HTMLFormElement;
    if (form.id !== 'vd-search') return;
    event.preventDefault();
    const [x, y] = ['x', 'y'].map((name) => Number(new FormData(form).get(name)));
    find(sector(x!, y!))?.focus({ preventScroll: true });
  });
  document.addEventListener('click', ({ target }) => {
    if (!grid()) return;
    const located = (target as Element).closest<HTMLElement>('[data-locate]');
    if (located) return void find(Number(located.dataset.locate));
    const button = (target as Element).closest<HTMLElement>('#vd-grid [data-sector]');
    if (button) choose(button);
  });
}
