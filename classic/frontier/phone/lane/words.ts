/** What lane battles are called and rated wherever they are named. */
import type { LaneReport } from '../../battles/lane/report.ts';
import type { PowerKind } from '../../battles/powers/tables.ts';
import { needed } from '../../progression/outskirts/rules.ts';
import { t } from '../kit/text.ts';

/** What a run of the solo fronts was worth: stars, or the goals of its kind. */
export function laneStars({ expedition: run }: Pick<LaneReport, 'expedition'>): string {
  if (!run) return '';
  if (run.trail) return rating(`◆ ${run.trail.boxes}/3`);
  if (run.road?.elite) {
    const { charged, hits } = run.road;
    return rating(`◆ ${run.medals ?? Number(charged >= 2) + Number(hits === 0)}/3`);
  }
  if (run.site !== undefined) {
    const need = needed(run.site);
    return rating(`◆ ${Math.min(need, run.beacons)}/${need}`);
  }
  const spoken = ` role="img" aria-label="${run.stars} / 3"`;
  return rating(`${'★'.repeat(run.stars)}<i>${'★'.repeat(3 - run.stars)}</i>`, spoken);
}

const rating = (markup: string, attributes = ''): string => `<span class="vr-lanestars"${attributes}>${markup}</span>`;

const POWER_NAMES: Record<PowerKind, [fr: string, en: string]> = {
  shield: ['Bouclier', 'Shield'],
  heal: ['Renforts', 'Support'],
  fury: ['Fureur', 'Fury'],
  haste: ['Vitesse', 'Haste'],
  strike: ['Frappe', 'Strike'],
  wave: ['Onde', 'Wave'],
};

export const skillType = (kind: string): string =>
  Object.hasOwn(POWER_NAMES, kind) ? t(...POWER_NAMES[kind as PowerKind]) : '';

/** Seconds left, up to the next whole one. Battle times carry roundings, which must not make a fifth second of four. */
export const wholeSeconds = (left: number): number => Math.max(1, Math.ceil(left - 1e-6));
