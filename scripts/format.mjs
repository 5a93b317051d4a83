// `npm run format`: formats all files, sorts their imports and applies the linter's safe fixes.
import { biomeCheck, installPackages, run, tool } from './setUp.mjs';

installPackages();
run(tool('biome'), [...biomeCheck(), '--write']);
