import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { findBrowser } from './browser.mjs';

/** The folder of the project; every command of ours runs in it. */
export const project = fileURLToPath(new URL('..', import.meta.url));

/** Runs a program in the project folder, output shown as it comes. Ends this process when the program fails. */
export function run(program, args, options = {}) {
  const { status, error } = spawnSync(program, args, { cwd: project, stdio: 'inherit', ...options });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

/** Installs the packages of the lock file unless they are there already. */
export function installPackages() {
  if (installedAsLocked()) return;
  console.log('Installing packages …');
  run('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error']);
}

function installedAsLocked() {
  if (!existsSync(`${project}node_modules/.package-lock.json`)) return false;
  const read = (name) => JSON.parse(readFileSync(`${project}${name}`, 'utf8')).packages;
  const wanted = read('package-lock.json');
  const present = read('node_modules/.package-lock.json');
  return Object.entries(wanted).every(
    ([path, entry]) => path === '' || entry.optional || present[path]?.version === entry.version,
  );
}

const sources = ['src', 'host', 'static', 'vite.config.ts', 'package-lock.json'];

/** When anything that goes into the build was last changed. */
export function sourcesChangedAt() {
  return newest(sources.map((name) => project + name));
}

/** Builds the page and the preview around it, unless nothing has changed since the last time. */
export function buildWhenChanged() {
  if (sourcesChangedAt() <= changedAt(`${project}dist-host/main.js`)) return;
  console.log('Building …');
  run(process.execPath, [`${project}scripts/build.mjs`], { stdio: ['ignore', 'ignore', 'inherit'] });
}

/** When the latest of these files was changed, those in folders included. */
function newest(places) {
  return Math.max(0, ...places.map((place) => Math.max(changedAt(place), newest(inside(place)))));
}

function inside(place) {
  return statSync(place, { throwIfNoEntry: false })?.isDirectory()
    ? readdirSync(place).map((name) => `${place}/${name}`)
    : [];
}

function changedAt(place) {
  return statSync(place, { throwIfNoEntry: false })?.mtimeMs ?? 0;
}

/** Makes sure that there is a browser for tests, from Debian's packages where we may install them. */
export function installBrowser() {
  if (findBrowser()) return;
  const mayInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (mayInstall) {
    console.log('Installing a browser for the tests …');
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    const quiet = { stdio: 'ignore', env };
    spawnSync('apt-get', ['update'], quiet);
    spawnSync('apt-get', ['install', '-y', 'chromium-headless-shell'], quiet);
  }
  if (findBrowser()) return;
  console.error(
    'The tests run in Chromium, and none was found. Install one (Debian: `apt install chromium-headless-shell`)',
  );
  console.error('or name it: `CHROMIUM=/path/to/chromium npm test`.');
  process.exit(1);
}

/** The path of a program that a package of ours brings. */
export function tool(name) {
  return `${project}node_modules/.bin/${name}`;
}

/** How Biome is called. It takes the list of ignored files from git, where the project is a checkout. */
export function biomeCheck() {
  return inCheckout() ? ['check'] : ['check', '--vcs-enabled=false'];
}

function inCheckout() {
  try {
    execFileSync('git', ['rev-parse', '--git-dir'], { cwd: project, stdio: 'ignore' });
    return true;
  } catch {
    return false;
  }
}
