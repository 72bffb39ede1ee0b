/** Buildings whose pictures are on their way: their own colours in a plain shape. */
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import type { Grid } from '../../../../shared/drawing/sheets.ts';

/** Roof and walls of every building, three digits each; `tools/tiny-towns.mjs` prints them after new pictures. */
const HOUSES: Partial<Record<Grid, string>> = {
  village: '8a8ba7963a85b63b85ebba85db8984bdbbba',
  'village-elite': 'bd8996e64865da7a7497ba99ab9a96bec9c9',
  'village-ascended': '9c9bb8c73a86d94c95ca7a879b59a4bda7ba',
  upgrades: '288997d42a75677876979ba9ccb9a92c96a8',
  districts: 'b9678747b9aadcb998ca9986d97aa6e82b84b9798796da99abc788a98a97885876d42a85',
  'districts-elite': 'e92b74689aa7dcba96e76a86bb8ba7d82b85cca999b8aca7fda9989aaba7886975d53c95',
  'districts-ascended': 'ba5ca6dc9cb97cbab9a858a8b93a96b83db7ab7898799a89bca898cb8986998887aa3a72',
  works: 'eb2b9648c987e819754ca997c75b9686da87a5a965ea3a86',
  'works-elite': 'eb3ba658b997da7a855b9aa9d74a97a7ab95d89b95874a97',
  'works-ascended': 'cb7bc8987abacb8b95ab7ac9a95aa8ba5baad8ab7a676ba6',
  landmarks: '7db5ddcb28a26da697a62ca7bb6dcaa61b98bb8cccc63aa4bbbbbb767b99cb7cbae81eb6',
  eras: '576a85488886897a96ab9ab99c9bb8a979a8',
};

interface Art {
  sheet: Grid;
  cell: number;
}

/** Half the width and depth of its ground, the height of its walls and of its roof, in world units. */
const HOUSE = { a: 66, b: 41, walls: 54, roof: 50 };
const [SHADE, LIGHT] = ['#1c183038', '#ffffff2e'];

/** A building on the plot at (x, y), for pictures that are out of focus. */
export function firstHouse(c: Context, { sheet, cell }: Art, x: number, y: number, snowy: boolean): void {
  const colors = HOUSES[sheet]?.slice(6 * cell, 6 * cell + 6);
  if (!colors) return;
  const { a, b, walls, roof } = HOUSE;
  const eaves = y - walls;
  const face = (color: string, light: string, ...corners: number[]): void => {
    c.beginPath();
    for (let i = 0; i < corners.length; i += 2) c.lineTo(corners[i]!, corners[i + 1]!);
    for (c.fillStyle of [color, light]) c.fill();
  };
  const wall = `#${colors.slice(3)}`;
  const tiles = snowy ? '#e6ecf6' : `#${colors.slice(0, 3)}`;
  face(wall, LIGHT, x - a, y, x, y + b, x, eaves + b, x - a, eaves);
  face(wall, SHADE, x + a, y, x, y + b, x, eaves + b, x + a, eaves);
  face(tiles, LIGHT, x - a, eaves, x, eaves + b, x, eaves - roof);
  face(tiles, SHADE, x + a, eaves, x, eaves + b, x, eaves - roof);
}

/** What its picture covers around the plot's point, in world units, and how few pixels it has, which puts it out of focus. */
const AREA = { x: -100, y: -125, side: 200 };
const DOTS = 24;
let tiny: Context | undefined;

/** The same on ground that is sharp already; `c` is in world units around the plot's point. */
export function softHouse(c: Context, art: Art, snowy: boolean): void {
  const { x, y, side } = AREA;
  tiny ??= offscreen(DOTS, DOTS);
  tiny.setTransform(DOTS / side, 0, 0, DOTS / side, 0, 0);
  tiny.clearRect(0, 0, side, side);
  firstHouse(tiny, art, -x, -y, snowy);
  c.drawImage(tiny.canvas, x, y, side, side);
}
