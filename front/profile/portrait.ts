import { picture } from '../kit/markup.ts';
import { portraits } from './tables.ts';

/** The picture of a portrait number; anything else shows the first one. */
export function portrait(id: unknown): string {
  const [, sheet, columns, rows, cell] = portraits[Number(id) - 1] ?? portraits[0]!;
  return `<span class="face">${picture(sheet, columns, rows, cell)}</span>`;
}
