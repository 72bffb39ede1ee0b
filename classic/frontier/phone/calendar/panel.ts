import type { PanelExtension, SectorContext } from '../../phone/context.ts';

// stand-in: calendar
export function calendarPhone(_ui: SectorContext): PanelExtension {
  return {};
}
