// `npm test`: types, lint and all tests. Words behind it go to the test runner: `npm test -- src/shared/menu`.
import { inCheckout, installBrowser, installPackages, run, tool } from './setUp.mjs';

const chosen = process.argv.slice(2);

installPackages();
installBrowser();
if (chosen.length === 0) {
  run(tool('tsc'), ['-p', '.']);
  run(tool('tsc'), ['-p', 'host']);
  run(tool('biome'), ['check', '--error-on-warnings', ...(inCheckout() ? [] : ['--vcs-enabled=false'])]);
}
run(tool('vitest'), ['run', ...chosen]);
