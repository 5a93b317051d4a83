// Which folder may import which. `npm run check` holds every source file against this table.
import { isBuiltin } from 'node:module';
import { posix } from 'node:path';
import { importsOf } from './importsOf.mjs';

const featureFolders = ['bases', 'tasks', 'calendar', 'canvas', 'live', 'mail', 'voice', 'viewers'].map(
  (name) => `src/${name}`,
);

/** The editor's folders from the bottom up: each may import those before it. Its few loose files count as one. */
const editorFolders = [
  'src/editor/dialect',
  'src/editor/text',
  'src/editor/code',
  'src/editor/autosave',
  'src/editor/diagrams',
  'src/editor/find',
  'src/editor/fold',
  'src/editor/input',
  'src/editor/title',
  'src/editor/setup',
  'src/editor/format',
  'src/editor/completion',
  'src/editor/preview',
  'src/editor/widgets',
  'src/editor',
  'src/editor/noteEditor',
];

// Each layer with all that lies below it.
const shared = ['src/shared'];
const contract = ['src/bridge/records', ...shared];
const bridge = ['src/bridge', ...contract];
const state = ['src/state', ...bridge];
const belowEditor = ['src/diagram', ...state];
const editor = [...editorFolders, ...belowEditor];
const components = ['src/components', ...editor];
const features = [...featureFolders, ...components];
const page = ['src/shell', ...features];

/** Of `shared/` the host can use pure functions only: `host/tsconfig.json` has no DOM. */
const hostCore = ['host/core', 'src/editor/dialect', ...contract];

/** Tests, measurements and scripts: they may import anything, and nothing that ships imports them. */
const tooling = { isTooling: true };

/**
 * What the files of a folder may import besides each other and the packages that ship; `node` adds Node.js's own modules.
 * A file belongs to the deepest folder that has a row.
 */
const layers = new Map([
  ['src/shell', { imports: page }],
  ...featureFolders.map((folder) => [folder, { imports: features }]),
  ['src/components', { imports: components }],
  ...editorFolders.map((folder, i) => [folder, { imports: [...editorFolders.slice(0, i), ...belowEditor] }]),
  // The host reads notes with it, too: this row takes the place of the one above.
  ['src/editor/dialect', { imports: [] }],
  ['src/state', { imports: state }],
  ['src/bridge', { imports: bridge }],
  ['src/bridge/records', { imports: contract }],
  ['src/shared', { imports: [] }],
  ['src/diagram', { imports: shared }],
  ['src/design', { imports: [] }],
  ['src/design/components', { imports: [] }],
  ['host/core', { imports: hostCore }],
  ['host/server', { imports: hostCore, node: true }],
  ['host/app', { imports: ['host/core', ...contract] }],
  ['host/app/gallery', { imports: ['host/app', 'host/core', 'src/design/components', ...page] }],
  ['tests/page', tooling],
  ['tests/support', tooling],
  ['tests/built', tooling],
  ['bench', tooling],
  ['scripts', tooling],
]);

/**
 * What a source file does against the table, as `{ line, text }`. `file` is its path in the project; `devPackages` names
 * the packages that don't ship.
 */
export function layerProblems(file, source, devPackages) {
  const folder = layerOf(file);
  if (!folder) return [{ line: 1, text: `${posix.dirname(file)}/ is no layer: scripts/layers.mjs has no row for it` }];
  if (layers.get(folder).isTooling || isTest(file) || file.endsWith('.css')) return [];
  return importsOf(file, source).flatMap(({ specifier, line }) => {
    const refused = /^[./]/.test(specifier)
      ? refusedFile(folder, resolve(file, specifier))
      : refusedPackage(folder, specifier, devPackages);
    return refused ? [{ line, text: `${folder}/ may not import ${refused}: '${specifier}'` }] : [];
  });
}

function refusedFile(folder, target) {
  if (isTest(target)) return 'a test';
  if (target.endsWith('.css')) return 'a style sheet';
  const targetFolder = layerOf(target);
  if (targetFolder === folder || layers.get(folder).imports.includes(targetFolder)) return null;
  return `${targetFolder ?? posix.dirname(target)}/`;
}

function refusedPackage(folder, specifier, devPackages) {
  if (isBuiltin(specifier) || specifier.startsWith('node:')) return layers.get(folder).node ? null : 'Node.js';
  return devPackages.some((name) => `${specifier}/`.startsWith(`${name}/`)) ? 'a package for development' : null;
}

function layerOf(path) {
  if (path === '.') return undefined;
  return layers.has(path) ? path : layerOf(posix.dirname(path));
}

/** As in Vite, a leading slash means the project's folder. */
function resolve(file, specifier) {
  return posix.join(specifier.startsWith('/') ? '.' : posix.dirname(file), specifier).replace(/\/$/, '');
}

function isTest(path) {
  return /\.test(\.\w+)?$/.test(path);
}
