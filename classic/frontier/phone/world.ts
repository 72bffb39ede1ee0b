import type { Operation, Shell } from './state.ts';

/** The world tab and the sector dialog. */
export interface WorldScreen {
  world(): string;
  intel(): string;
  /** The operation does not fight for the sector it travels to. */
  independent(order: Operation): boolean;
  /** Somebody fights for the sector or marches on it. */
  contested(sector: number): boolean;
  titanCard(): string;
  /** A link to the radar’s signal on this sector. */
  radarLink(sector: number): string;
}

// stand-in: world
export function worldScreen(_shell: Shell): WorldScreen {
  return {
    world: () => '',
    intel: () => '',
    independent: () => false,
    contested: () => false,
    titanCard: () => '',
    radarLink: () => '',
  };
}
