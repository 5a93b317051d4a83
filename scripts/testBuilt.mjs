// `npm run test:built`: the built page over the demo vault. Words behind it go to the test runner.
import { buildWhenChanged, installBrowser, installPackages, run, tool } from './setUp.mjs';

installPackages();
installBrowser();
buildWhenChanged();
run(tool('vitest'), ['run', '--config', 'tests/built/vitest.config.ts', ...process.argv.slice(2)]);
