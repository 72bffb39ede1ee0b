/**
 * The layers of the house, for the linter. A file imports its own layer and those above it in the list, so that layers
 * never run in a circle. Types are free; tests may import everything.
 */
import { dirname, relative, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';

const LAYERS = [
  ['ground'],
  ['progression'],
  ['numbers'],
  ['alliance', 'territory'],
  ['missions', 'events'],
  ['battles'],
  ['engine'],
  ['art', 'phone/kit'],
  ['phone'],
];
const layer = (folder) => LAYERS.findIndex((folders) => folders.includes(folder));
const ENGINE = layer('engine');
const SCREENS = layer('phone');

const ROOT = fileURLToPath(new URL('..', import.meta.url));
const GAME = 'classic/frontier/';

/** The layer of a file of the game. Tables belong to the first one and screens to the last, wherever they stand. */
function layerOf(path) {
  if (!path.startsWith(GAME)) return -1;
  const [folder, inner, ...rest] = path.slice(GAME.length).split('/');
  if (folder === 'phone') return rest.length && inner === 'kit' ? layer('phone/kit') : SCREENS;
  if (folder === 'art') return layer('art');
  // The hub has no rules of its own: it shows those of the whole territory.
  if (folder === 'territory' && inner === 'hub') return SCREENS;
  const name = rest.at(-1) ?? inner;
  if (name === 'tables.ts') return 0;
  if (/^(.+-)?(panel|screens|renderer)\.ts$/.test(name)) return SCREENS;
  return layer(folder);
}

/** Why one file may not import another; nothing when it may. */
function refusal(from, to) {
  const own = layerOf(from);
  const other = layerOf(to);
  const isPage = own > ENGINE || (own < 0 && /^(classic|front)\//.test(from));
  if (to.startsWith('host/') && !/^(host|tools|tests)\//.test(from)) return 'Only the host imports the host.';
  if (other === ENGINE && isPage) return 'The engine room belongs to the host alone: a page loads no part of it.';
  if (to.startsWith('front/realm/') && !/^(front\/realm|host|tools|tests)\//.test(from))
    return 'The engine room of the strategic worlds belongs to the host alone.';
  if (from.startsWith('front/realm/') && /\b(panel|renderer|binding)\.ts$/.test(to)) return 'Rules import no screen.';
  if (other > ENGINE && from.startsWith('host/')) return 'The host imports no screen.';
  if (own >= 0 && other > own)
    return `${LAYERS[other].join(' and ')} stand above this file: hand the function in, or move it down.`;
}

const isType = ({ importKind, exportKind, specifiers = [] }) =>
  [importKind, exportKind].includes('type') ||
  (specifiers.length > 0 && specifiers.every((one) => [one.importKind, one.exportKind].includes('type')));

const layers = {
  create(context) {
    const path = (file) => relative(ROOT, file).replaceAll('\\', '/');
    const check = (node) => {
      const name = node.source?.value;
      if (typeof name !== 'string' || !name.startsWith('.') || isType(node)) return;
      const message = refusal(path(context.filename), path(resolve(dirname(context.filename), name)));
      if (message) context.report({ node, message });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

export default { meta: { name: 'house' }, rules: { layers } };
