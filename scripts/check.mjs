// `npm run check`: types, lint, layer rules and what is unused, side by side. Prints problems file by file, else nothing.
import { execFile } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { biomeCheck, installPackages, project, tool } from './setUp.mjs';

installPackages();
const everything = 'files,dependencies,exports,types';
const checks = [types('.'), types('host'), lint(), layers(), unused('--include', everything), unused('--production')];
const problems = (await Promise.all(checks)).flat();
for (const file of [...new Set(problems.map(({ file }) => file))].sort()) {
  const inFile = problems.filter((problem) => problem.file === file).sort((a, b) => a.line - b.line);
  // Both type checks read what the page and the host share.
  const lines = new Set(inFile.map(({ line, check, text }) => `  ${line}: [${check}] ${text}`));
  console.log([file, ...lines].join('\n'));
}
process.exitCode = problems.length > 0 ? 1 : 0;

function types(folder) {
  const pattern = /^(?<file>\S.*?)\((?<line>\d+),\d+\): error (?<text>.*(?:\n .*)*)/gm;
  return problemsOf('types', 'tsc', ['-p', folder, '--pretty', 'false'], (output) =>
    Array.from(output.matchAll(pattern), ({ groups }) => ({ ...groups, text: groups.text.replaceAll('\n', '\n    ') })),
  );
}

function lint() {
  const pattern = /^::(?:error|warning) title=(?<rule>.*?),file=(?<file>.*?),line=(?<line>\d+).*?::(?<text>.*)/gm;
  const args = [...biomeCheck(), '--error-on-warnings', '--reporter=github', '--max-diagnostics=none'];
  return problemsOf('lint', 'biome', args, (output) =>
    Array.from(output.matchAll(pattern), ({ groups: { rule, file, line, text } }) => ({
      file: relative(project, resolve(project, file)),
      line,
      text: rule === 'format' ? 'Not formatted: run `npm run format`.' : `${rule}: ${text}`,
    })),
  );
}

/** Files, packages and exports that nothing uses; with `--production`, files and packages that only tests use. */
function unused(...options) {
  return problemsOf('unused', 'knip', ['--no-progress', '--no-config-hints', ...options], () => []);
}

async function layers() {
  const { layerProblems } = await import('./layers.mjs');
  const read = (file) => readFileSync(project + file, 'utf8');
  const devPackages = Object.keys(JSON.parse(read('package.json')).devDependencies);
  return ['src', 'host', 'tests']
    .flatMap((top) => readdirSync(project + top, { recursive: true }).map((name) => `${top}/${name}`))
    .filter((file) => /\.([cm]?[jt]sx?|css)$/.test(file) && !file.includes('/__screenshots__/'))
    .flatMap((file) =>
      layerProblems(file, read(file), devPackages).map((problem) => ({ ...problem, file, check: 'layers' })),
    );
}

/** Runs a tool. When it fails without naming a file, all that it said is the problem. */
function problemsOf(check, name, args, read) {
  return new Promise((settle) => {
    execFile(tool(name), args, { cwd: project, maxBuffer: Number.POSITIVE_INFINITY }, (error, output) => {
      if (!error) return settle([]);
      const found = read(output);
      if (found.length === 0) found.push({ file: name, line: 0, text: `${error.message}\n${output}` });
      settle(found.map((problem) => ({ ...problem, check })));
    });
  });
}
