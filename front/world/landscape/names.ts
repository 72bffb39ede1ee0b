/** What lands and cities are called, as far as the scale leaves room to read it. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import { type Look, looks, takeRoom } from './labels.ts';
import { near, type Stage } from './stage.ts';
import { allianceColor, cityColor } from './scene.ts';
import { CITIES_FROM, citySize, siteSize } from './sizes.ts';

const PALE = '#eaf3ff';
const GOLD = '#ffe08a';

const inks = new Map<string, Look>();
/** Letters in a colour that is raised towards white until it can be read on any land. */
function letters(color: string): Look {
  let look = inks.get(color);
  if (!look) {
    const rgb = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16));
    const ink = rgb.every((part) => part >= 0)
      ? `rgb(${rgb.map((part) => Math.round(part + (255 - part) * 0.45)).join(' ')})`
      : PALE;
    inks.set(color, (look = { ink }));
  }
  return look;
}

/** From afar, alliances write their names across their lands. */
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
        size,
        look: letters(color),
        priority: (own ? 6.2 : 5.5) + Math.min(0.6, part.lands / 100),
      });
    });
}

export function names(stage: Stage, seen: number[]): void {
  const { scene, X, Y, z, labels } = stage;
  const political = scene.c.layer === 'political';
  const outbreak = scene.s.war?.outbreak;
  domains(stage);
  for (const id of seen) {
    const p = scene.places[id - 1]!;
    const { t } = p;
    const towns = scene.towns[id]!;
    const [x, y] = [X(p.x), Y(p.y)];
    const size = siteSize(p, z, towns.length > 0);
    const selected = id === scene.c.id;
    const marked = scene.marked.has(id) || scene.occupations.has(id);

    if (scene.c.layer === 'infection' && z >= 2.5) {
      const site = outbreak?.sites.find((q) => q.id === id);
      if (site) {
        const safe = id === outbreak!.choice || site.shield || site.sealed;
        const sign = safe ? '✓ ' : site.level > 0 ? '◆ ' : '';
        labels.push({
          text: `${sign}${Math.round(site.level)} %`,
          x,
          y: Y(t.y - 8),
          size: 12.5,
          look: safe ? looks.ally : looks.event,
          priority: 8,
          target: id,
        });
      }
    }
    if (p.royal || selected || marked || (p.regional && z >= 4) || (z >= 10 && !towns.length) || (t.owner && z >= 6)) {
      const tag = scene.occupations.has(id)
        ? '⚔ '
        : marked
          ? '◆ '
          : scene.harvested.has(id)
            ? '✓ '
            : scene.explored.has(id)
              ? '✦ '
              : '';
      const group = political && t.owner ? scene.groups.get(t.owner) : undefined;
      const text = p.royal ? 'Capitale mondiale' : group ? group.tag || group.name : p.name;
      labels.push({
        text: tag + text,
        x,
        y: y + 0.44 * size + 4,
        size: p.royal ? 14 : selected ? 13.5 : 12,
        look: p.royal || selected ? { ink: GOLD } : group ? letters(allianceColor(scene, t.owner)) : { ink: PALE },
        priority: p.royal ? 6 : selected ? 5 : marked ? 4 : p.regional ? 2 : 1,
        target: id,
      });
    }
    for (const q of towns) {
      const self = q.id === scene.player;
      const ally = !self && !!scene.mine && q.alliance === scene.mine.id;
      if (!self && (z < CITIES_FROM || (!ally && z < 5))) continue;
      const [u, v] = [X(q.x), Y(q.y)];
      if (!near(stage, u, v, 100)) continue;
      if (self) {
        const own = citySize(z, true);
        labels.push(takeRoom(u, v, 0.4 * own, 0.34 * own, 9.95));
      }
      const tag = scene.groups.get(q.alliance)?.tag;
      const level = q.hq > 0 ? `N${q.hq} · ` : '';
      const who = self ? 'Ma cité' : `${tag ? `[${tag}] ` : ''}${q.name}`;
      const free = !self && !q.alliance ? 'Libre · ' : '';
      labels.push({
        text: `${ally ? 'Allié · ' : free}${level}${who}`,
        x: u,
        y: v + 0.44 * citySize(z, self || ally) + (self ? 9 : 5),
        size: self ? 14.5 : 12,
        look: self ? looks.own : ally ? looks.ally : letters(cityColor(scene, q)),
        priority: self ? 10 : ally ? 9 : 3,
        target: { city: q.id },
      });
    }
  }
}
