import type { Shell } from './state.ts';

// stand-in: catalogue

/** The group of buildings that an id belongs to. */
export function districtOf(_building: string): string {
  return 'city';
}

/** The building can be started or upgraded now. */
export function eligible(_shell: Shell, _building: string): boolean {
  return false;
}

/** Buildings that pass both filters, in table order. */
export function catalogIds(_shell: Shell, _catalog: string, _district: string): string[] {
  return [];
}

/** The same in the order in which the catalogue shows them. */
export function catalogOrder(shell: Shell, catalog: string, district: string): string[] {
  return catalogIds(shell, catalog, district);
}
