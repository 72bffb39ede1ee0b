/*
 * Builds the markup of the town's sky switch: the bold line tells the present state, the small one
 * what a press will change.
 */
import { button } from '../../phone/kit/markup.ts';
import { t } from '../../phone/kit/text.ts';
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { palette, phases } from './tables.ts';

/** The town's time, cut to five minutes: 07:05. */
function timeOf(hour: number): string {
  // Rounds down, never up, so the hour cannot spill over: 7.1 is about six minutes past and reads
  // 07:05, while 7.99 reads 07:55.
  const minutes = 5 * Math.floor(((hour % 1) * 60) / 5);
  return `${String(Math.floor(hour)).padStart(2, '0')}:${String(minutes).padStart(2, '0')}`;
}

/** The switch between the sky's hours and fixed daylight. */
export function skyControl(enabled: boolean, sky: SkyState): string {
  const phase = phases[sky.phase];
  const season = palette[sky.id]!;
  const now = enabled
    ? `${phase.icon} ${t(phase.fr, phase.en)} · ${timeOf(sky.hour)} · ${t(season.fr, season.en)}`
    : `☀ ${t('Jour fixe', 'Fixed daylight')}`;
  const next = enabled ? t('Passer au jour fixe', 'Use fixed daylight') : t('Activer le cycle', 'Enable cycle');
  const look = `vr-wide vr-sky-switch${enabled ? ` sky-${sky.phase}` : ''}`;
  return button('citySky', `<b>${now}</b><small>${next}</small>`, { look, pressed: enabled });
}
