/** What lands and cities are called, as far as the scale leaves room to read it. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import { type Look, looks, takeRoom } from './labels.ts';
import { near, type Stage } from './stage.ts';
import type { CityPlace } from '../../ground/geometry.ts';
import type { SitePlace } from './places.ts';
import { allianceColor, cityColor, type Scene } from './scene.ts';
import { CITIES_FROM, citySize, siteSize } from './sizes.ts';

const PALE = '#eaf3ff';
const GOLD = '#ffe08a';
/** Strangers' cities are named from this scale on. */
const STRANGERS_FROM = 5;

const inks = new Map<string, Look>();
/** Letters in a colour that is raised towards white until it can be read on any land, a dark one more than a bright one. */
function letters(color: string): Look {
  let look = inks.get(color);
  if (!look) {
    const [r, g, b] = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16)) as [number, number, number];
    const raised = 0.8 - (0.4 * (0.3 * r + 0.59 * g + 0.11 * b)) / 255;
    const ink = raised ? `rgb(${[r, g, b].map((part) => Math.round(part + (255 - part) * raised)).join(' ')})` : PALE;
    inks.set(color, (look = { ink }));
  }
  return look;
}

/** Where a name may also stand whose place is taken, in heights of its letters. */
const ASIDE = [1.4, -1.4, 2.6, -2.6];

/** From afar, alliances write their names across their lands, beside signs and plaques. */
function domains({ scene, X, Y, z, labels, width }: Stage): void {
  if (z >= 4 || scene.c.layer !== 'political') return;
  for (const { id, name, color, parts } of scene.domains)
    parts.forEach((part, i) => {
      if (i && part.lands < 5) return;
      const size = clamp((part.width * z * 1.25) / Math.max(6, name.length), 11, Math.min(26, width / 18));
      if (!name || part.width * z < 14) return;
      const own = id === scene.mine?.id;
      labels.push({
        text: name,
        x: X(part.x),
        y: Y(part.y),
        elsewhere: ASIDE.map((lines) => Y(part.y) + lines * size),
        size,
        look: letters(color),
        priority: (own ? 6.2 : 5.5) + Math.min(0.6, part.lands / 100),
      });
    });
}

/** How far the outbreak has come, where it has a site. */
function infection({ scene, X, Y, z, labels }: Stage, { t }: SitePlace): void {
  const { outbreak } = scene.s.war ?? {};
  const site = scene.c.layer === 'infection' && z >= 2.5 && outbreak?.sites.find(({ id }) => id === t.id);
  if (!site) return;
  const safe = t.id === outbreak!.choice || site.shield || site.sealed;
  const sign = safe ? '✓ ' : site.level > 0 ? '◆ ' : '';
  labels.push({
    text: `${sign}${Math.round(site.level)} %`,
    x: X(t.x),
    y: Y(t.y - 8),
    size: 12.5,
    look: safe ? looks.ally : looks.event,
    priority: 8,
    target: t.id,
  });
}

/** What has been done here, or calls here. */
function tag({ occupations, marked, harvested, explored }: Scene, id: number): string {
  if (occupations.has(id)) return '⚔ ';
  if (marked.has(id)) return '◆ ';
  if (harvested.has(id)) return '✓ ';
  return explored.has(id) ? '✦ ' : '';
}

/** Its owner's short name, or else what stands there. */
function land({ scene, X, Y, z, labels }: Stage, place: SitePlace): void {
  const { t, royal, regional, name } = place;
  const busy = scene.towns[t.id]!.length > 0;
  const selected = t.id === scene.c.id;
  const marked = scene.marked.has(t.id) || scene.occupations.has(t.id);
  const close = (regional && z >= 4) || (!!t.owner && z >= 6) || (!busy && z >= 10);
  if (!royal && !selected && !marked && !close) return;
  const owner = scene.c.layer === 'political' && t.owner ? scene.groups.get(t.owner) : undefined;
  const size = siteSize(scene, place, z);
  labels.push({
    text: tag(scene, t.id) + (royal ? 'Capitale mondiale' : owner ? owner.tag || owner.name : name),
    x: X(place.x),
    y: Y(place.y) + 0.44 * size + 4,
    elsewhere: royal || selected ? [-0.5 * size - 8, 0.44 * size + 22].map((away) => Y(place.y) + away) : undefined,
    size: royal ? 14 : selected ? 13.5 : 12,
    look: royal || selected ? { ink: GOLD } : owner ? letters(allianceColor(scene, t.owner)) : { ink: PALE },
    priority: royal ? 6 : selected ? 5 : marked ? 4 : regional ? 2 : 1,
    target: t.id,
  });
}

function home({ scene, X, Y, z, labels }: Stage, q: CityPlace): void {
  const size = citySize(z, true);
  labels.push(takeRoom(X(q.x), Y(q.y), 0.4 * size, 0.34 * size, 9.95), {
    text: `${level(q)}Ma cité`,
    x: X(q.x),
    y: Y(q.y) + 0.44 * size + 9,
    elsewhere: [Y(q.y) - 0.44 * size - 9],
    size: 14.5,
    look: looks.own,
    priority: 10,
    target: { city: q.id },
  });
}

const level = ({ hq }: CityPlace): string => (hq > 0 ? `N${hq} · ` : '');

function city(stage: Stage, q: CityPlace): void {
  const { scene, X, Y, z, labels } = stage;
  const ally = !!scene.mine && q.alliance === scene.mine.id;
  if (z < (ally ? CITIES_FROM : STRANGERS_FROM)) return;
  const initials = scene.groups.get(q.alliance)?.tag;
  const side = ally ? 'Allié · ' : q.alliance ? '' : 'Libre · ';
  const away = 0.44 * citySize(z, ally) + 5;
  labels.push({
    text: `${side}${level(q)}${initials ? `[${initials}] ` : ''}${q.name}`,
    x: X(q.x),
    y: Y(q.y) + away,
    elsewhere: [Y(q.y) - away],
    size: 12,
    look: ally ? looks.ally : letters(cityColor(scene, q)),
    priority: ally ? 9 : 3,
    target: { city: q.id },
  });
}

export function names(stage: Stage, seen: number[]): void {
  const { scene, X, Y } = stage;
  domains(stage);
  for (const id of seen) {
    const place = scene.places[id - 1]!;
    infection(stage, place);
    land(stage, place);
    for (const q of scene.towns[id]!)
      if (near(stage, X(q.x), Y(q.y), 100)) (q.id === scene.player ? home : city)(stage, q);
  }
}
