/** The countries of the continent, as its picture shows them. */
import type { Point } from '../../ground/geometry.ts';

/** The volcano's middle. */
const HOLLOW = { x: 250, y: 262 };

type Country = 'Varrow' | 'Bassin volcanique' | 'Montagne enneigée' | 'Désert' | 'Lagunes' | 'Forêt' | 'Plaine';

export function terrainName({ x, y }: Point): Country {
  const d = Math.hypot(x - HOLLOW.x, y - HOLLOW.y);
  if (d < 1) return 'Varrow';
  if (d < 38) return 'Bassin volcanique';
  if (d > 61 && y < 195 - 0.77 * Math.abs(x - 235)) return 'Montagne enneigée';
  if (d > 61 && x > 260 + 0.88 * Math.abs(y - 245)) return 'Désert';
  if (y > 340) return 'Lagunes';
  return x < 72 ? 'Forêt' : 'Plaine';
}
