import type { PanelContext } from '../../phone/context.ts';
import type { SkyState } from './clock.ts';

/** The switch between the sky's hours and fixed daylight. */
export function skyControl(
  _t: PanelContext['t'],
  _button: PanelContext['button'],
  _enabled: boolean,
  _sky: SkyState,
): string {
  // stand-in: sky control
  return '';
}
