// `npm test`: `npm run check`, then all tests. Words behind it go to the test runner: `npm test -- src/shared/menu`.
import { installBrowser, installPackages, project, run, tool } from './setUp.mjs';

const chosen = process.argv.slice(2);

installPackages();
installBrowser();
if (chosen.length === 0) run(process.execPath, [`${project}scripts/check.mjs`]);
run(tool('vitest'), ['run', ...chosen]);
