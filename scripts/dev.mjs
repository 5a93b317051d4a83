// `npm run dev`: the preview of `npm start`, built anew and reloaded whenever a source changes.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { optionsKeptByNpm } from './optionsKeptByNpm.mjs';
import { buildWhenChanged, installPackages, project, sourcesChangedAt } from './setUp.mjs';

const pollMs = 300;

// Must come before `parseArgs`, which reads `process.argv` by itself.
process.argv.push(...optionsKeptByNpm(process.argv));
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { port: { type: 'string' }, 'no-open': { type: 'boolean' } },
});

installPackages();
/**
 * Taken before the build, so that a source saved while it runs differs from this value and the
 * first poll builds again.
 */
let builtFrom = sourcesChangedAt();
buildWhenChanged();
const vault = positionals[0] ?? (await demoVault());

/** The preview runs from a copy of the build, so it lives through a build that is under way or fails. */
const served = mkdtempSync(join(tmpdir(), 'orvu-dev-'));
const openPages = new Set();
const reloads = createServer((_request, response) => {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Access-Control-Allow-Origin': '*' }).flushHeaders();
  // `on` gives back the response itself, so the set holds open streams, and each leaves it when
  // its page goes.
  openPages.add(response.on('close', () => openPages.delete(response)));
});
// Port 0 lets the system choose a free one. `copyBuild` writes that number into the pages, so this
// has to listen before the first `serve`.
await once(reloads.listen(0, '127.0.0.1'), 'listening');

let server;
let { port } = values;
let address;
// A signal's default end would skip the `exit` handler below, and with it the server's stop and
// the removal of the copy.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(0));
process.once('exit', () => {
  server?.kill();
  rmSync(served, { recursive: true, force: true });
});
if (!(await serve(values['no-open']))) process.exit(1);
console.log(`Preview: ${address} over ${vault}`);
await followSources();

async function demoVault() {
  const { runnerImport } = await import('vite');
  const { module } = await runnerImport(`${project}host/server/demoCopy.ts`, { configFile: false, root: project });
  return module.copyDemoVault(`${project}demo-vault`);
}

/** Polls: on Linux, Node.js 20's recursive `watch` loses a file once an editor has saved it by renaming. */
async function followSources() {
  for (;;) {
    await setTimeout(pollMs);
    const changedAt = sourcesChangedAt();
    if (changedAt === builtFrom) continue;
    // Set before the build: what changes meanwhile counts at the next poll, and a failed build
    // waits for another change instead of repeating.
    builtFrom = changedAt;
    await rebuild();
  }
}

async function rebuild() {
  console.log('Building …');
  const build = spawn(process.execPath, [`${project}scripts/build.mjs`], { stdio: ['ignore', 'ignore', 'inherit'] });
  const [status] = await once(build, 'exit');
  if (status !== 0 || !(await serve(true))) return;
  // The blank line ends the event; without it the browser would go on waiting.
  for (const page of openPages) page.write('data: reload\n\n');
  console.log('Reloaded.');
}

/** Starts the server over the latest build, in place of the one before. False when it ends instead, having said why. */
async function serve(isOpen) {
  // Waits until the old process is gone, since the new one asks for the same port. `kill` answers
  // false for one that has already ended, whose `exit` would never come again.
  if (server?.kill()) await once(server, 'exit');
  copyBuild();
  const options = [...(port ? ['--port', port] : []), ...(isOpen ? ['--no-open'] : [])];
  server = spawn(process.execPath, [`${project}dist-host/main.js`, vault, '--project', served, ...options], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const lines = createInterface(server.stdout);
  // A server that ends without a word closes its output, which leaves `line` empty and makes the
  // answer false.
  const [line = ''] = await Promise.race([once(lines, 'line'), once(lines, 'close')]);
  lines.on('line', console.log);
  address = /http:\S+/.exec(line)?.[0] ?? address;
  port = address && new URL(address).port;
  return line !== '';
}

function copyBuild() {
  for (const folder of ['dist', 'dist-host/app', 'host/app/static']) {
    rmSync(join(served, folder), { recursive: true, force: true });
    cpSync(project + folder, join(served, folder), { recursive: true });
  }
  const reloadsOrigin = `http://127.0.0.1:${reloads.address().port}`;
  const pages = join(served, 'host/app/static');
  writeFileSync(join(pages, 'reload.js'), `new EventSource('${reloadsOrigin}').onmessage = () => location.reload();`);
  for (const name of ['index.html', 'gallery.html']) {
    // `$&` puts the matched text back, so the policy keeps 'self' and also allows the reload
    // stream, which has another origin.
    const html = readFileSync(join(pages, name), 'utf8')
      .replace("connect-src 'self'", `$& ${reloadsOrigin}`)
      .replace('</body>', '<script src="./reload.js"></script></body>');
    writeFileSync(join(pages, name), html);
  }
}
