// `npm run bench`: measures what the project claims, each time against a peer in the same run.
import { buildWhenChanged, installBrowser, installPackages, project } from './setUp.mjs';

const help = `npm run bench [-- <word> …]

Measures the app in a browser, in some ten minutes. With words, only what has one of them in its name.
Other busy programs blur the numbers: run it when the machine is calm.`;

if (process.argv.includes('--help')) console.log(help);
else {
  installPackages();
  installBrowser();
  buildWhenChanged();
  const { runnerImport } = await import('vite');
  const { module } = await runnerImport(`${project}bench/main.ts`, { configFile: false, root: project });
  process.exit((await module.main(project, process.argv.slice(2))) ? 0 : 1);
}
