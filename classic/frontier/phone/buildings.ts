import type { Shell } from './state.ts';

/** The building catalogue and a building’s own dialog. */
export interface BuildingsScreen {
  /** The `buildings` dialog. */
  construction(): string;
  /** Enlarging the city. */
  expansion(): string;
  /** The `building` dialog. */
  structure(): string;
  /** What this building at this level is a condition for. */
  nextSites(id: string, level: number): string;
  /** Collects a building’s surplus; embedded mode. */
  collect(id: string): void;
  harvestButton(id: string): string;
}

// stand-in: buildings
export function buildingsScreen(_shell: Shell): BuildingsScreen {
  return {
    construction: () => '',
    expansion: () => '',
    structure: () => '',
    nextSites: () => '',
    collect: () => undefined,
    harvestButton: () => '',
  };
}
