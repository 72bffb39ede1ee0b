/** The town before its pictures have come: its own land, streets and houses, out of focus. */
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import type { Grid } from '../../../../shared/drawing/sheets.ts';
import { firstSight, type Tiny } from '../../../../shared/drawing/tiny-lands.ts';
import { SNOW } from '../../../../shared/drawing/season-land.ts';
import { diamond } from './drawing.ts';
import { CITADEL, FRESH_SNOW } from './ground/landscape.ts';
import { apron, layPaths, road } from './ground/paving.ts';
import { snowyPaving } from './ground/seasons.ts';
import { clipToSight } from './ground/walls.ts';
import { tint } from './air.ts';
import { buildingArt } from './models.ts';
import type { TownPaint } from './renderer.ts';
import type { CityScene } from './scene.ts';

/** The citadel's ground. */
const GROUND: Tiny = {
  w: 56,
  palette: '98b7518db04a7ca444377a314d8a3565933dacad75beb688908e6ad2c398787f5f67a069498f846d9385c3905daa734a',
  pixels:
    'efddddedddddeedefffccccccbbggbbbbcbbccccceeddddddddddddddddddeeddedeedefcccccbbbbaghjgabbcccccccfeeddddddddddddddddddeeeddeedeefbbbbbbbaghgigjjgbccccccccfeeeefeeeddddddddddddeddeefeccbaaaaallggiiiggjjhllcccccccfdddeeffeedddddddddddddffccbaaaaaaanmiiibbaaghhnmccccccccfedeededddddddddddddeecbbaaaaaaaghgkkcbbbbaaagghhbccccccccfeddeededdddddefedffcbbbaaaaahhikicbbbbbbabaggjjhccccccccccceddddeddeeefcfccbccbbbllhgkiabbbbbbbbbbbaaghjjllcccccbccffdddddddeefccccccccclmnkkbbbbbbaabbbbbbbaagghgmlccbbbbbcfeeedeeefccccccccccggikkbbbbbaaaaaabbbbbbaaaggghgabbbbbbcfffeedffccccccccbggiiibbaaaaaaaaaabbbbbbabbbaghjhgaaabbbccfccfcccccccllggiiiaaaaaabaaaaaaaaaaaaaabbbbaghjjhllbbbbbbcccccccccclmnkiaaaaabbbbaaaaabbaaaaaaabbbbbaaghhmlbbbbbbbbccccccchhikcaaaaaaabbbbbbbbbaaaaaaaaabbbbbbaahhjgaaaabaacccccajgkiabaaaabbbbbbbbbbaaaaaaaaaaababbbbbbaghjjgaaaaacclmihikaaaaaaabbbbbbbbbbaaaaaaabbaaaaaaaaabbbaggjjhmlbbcclnikiaaaaaaaabbbbbbbbbbaaaaaaaaaaaaaaaaaaaaabaaghhnlccccigggaaaaaaaaaaabbbbbbbaaaaaaaaabbbbbbbbbbaaaaaaahhikffbbbbgjjgaaaaaaaaabbbbbbbaaaaaaaabbbbbbbbbbbbaaaaghgkfffcbbbbbahjhaaaaaaabbbbbbbaaaaaaaabbbbbbbbbbbbbaaahhifffcccbbbbbbbgjjgaaaaabaaaaaaaaaaaaaabbbbbbbbbbbbbagjgkfccccccbbbbbbbbahjhaaaabbabaaaaaaaaabbbbbbbbbbbbaaaghifccccccbbbbbbbbbbbbgjjgabbaaaaaaaaaaaaaabbbbbbbbbaaghgkcbbbbbbbbbbbbbbbbbbbbbhjglbaaaaaaaaaaaaaaaaabbbbbblghifcccbbaaaaabbbbbabbbbbbbbggmlaaaaaaaaaaaaaaaaabbbbagmkkfcccccbbaaabebcbbbbabbbbbbbbighgaaaaaaaaaaaaaaabbbahgkffccccccbbbccfdeefcbbbbaaabbbccbhjhaaaaaaaaaaaaaabahhicbcccccccccccfddeedeefcbaaaaabcccccijjgaaaaaaaaaaaagjgkbaabbcccccccccfffceeedfbabbaaabbccccccgjhaaaaaaaaaahhicaaaabbcccccccccccccdddeffbffcaaabbccccccgjjgaaaaaaghgkcaaaaaabbcccfefccceeddddeeeceffcaabbbcbbbbcbgjopaaoohifcbaaaaaaabcfffdffefddeeddeeeedeefbabbbbbbbbccbaopioopkfcbbbaaaaaabbfefefeddddedddddddeeefcbfbbaaabbbcbbgiiigkefccbbbabbbbbcefeefeddddeddddeddeeeeffebaaabbbbbbbaiggifffccccbbbcfecfddecfedddddeddddedeeddeefcbaabbbbaaaahjhbccccccccbcfdefedddeedddded',
};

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
  eras: '576a85488886897a96ab9ab99c9bb8a979a8',
};

/** Pixels for one of the view: so few that stretching them puts all out of focus. */
const SOFT = 0.12;

interface Sketch {
  key: string;
  layer: Context;
}

const sketches = new WeakMap<HTMLCanvasElement, Sketch>();

function houses(c: Context, { town, season }: TownPaint, scene: CityScene): void {
  const snowy = season === SNOW;
  for (const { id, x, y } of scene.plots.toSorted((a, b) => a.y - b.y)) {
    diamond(c, x, y + 5, 1.9, '#7d6045');
    diamond(c, x, y, 1.9, snowy ? '#eef2fb' : '#d8c6a4');
    const level = town.buildings?.[id] ?? 0;
    const art = level > 0 && buildingArt(id, level);
    const colors = art && HOUSES[art.sheet]?.slice(6 * art.cell, 6 * art.cell + 6);
    if (!colors) continue;
    c.fillStyle = `#${colors.slice(3)}`;
    c.beginPath();
    c.roundRect(x - 62, y - 68, 124, 88, 40);
    c.fill();
    c.fillStyle = snowy ? '#e6ecf6' : `#${colors.slice(0, 3)}`;
    c.beginPath();
    c.ellipse(x, y - 76, 62, 44, 0, 0, 2 * Math.PI);
    c.fill();
  }
}

/** Shows the town out of focus. It is drawn once: the page has better things to do meanwhile. */
export function sketchTown(paint: TownPaint, scene: CityScene, era: number): void {
  const { c, view, season, options } = paint;
  const { w, h, x, y, s } = view.projection;
  const key = `${w} ${h} ${x} ${y} ${s} ${season} ${scene.sig}`;
  let sketch = sketches.get(c.canvas);
  if (sketch?.key !== key) {
    const layer = offscreen(Math.ceil(w * SOFT), Math.ceil(h * SOFT));
    sketches.set(c.canvas, (sketch = { key, layer }));
    layer.scale(SOFT, SOFT);
    layer.fillStyle = '#55803f';
    layer.fillRect(0, 0, w, h);
    layer.save();
    layer.translate(x, y);
    layer.scale(s, s);
    layer.drawImage(firstSight(GROUND), CITADEL.x, CITADEL.y, CITADEL.w, CITADEL.h);
    if (season === SNOW) {
      layer.fillStyle = FRESH_SNOW;
      layer.fillRect(-x / s, -y / s, w / s, h / s);
    }
    const paths = (scene.groundPaths ??= layPaths(scene.sites, scene.paths));
    clipToSight(layer);
    apron(layer, paths);
    if (season === SNOW) snowyPaving(layer, paths);
    road(layer, paths, era);
    houses(layer, paint, scene);
    layer.restore();
    if (options.sky) tint(layer, w, h, options.sky);
  }
  c.clearRect(0, 0, w, h);
  c.drawImage(sketch.layer.canvas, 0, 0, w, h);
}

/** The town itself stands. */
export const forgetSketch = (canvas: HTMLCanvasElement): boolean => sketches.delete(canvas);
