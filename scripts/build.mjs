// `npm run build`: writes what an app ships into `dist/`, and our preview around it into `dist-host/`.
import { rmSync } from 'node:fs';
import { installPackages, project, run, tool } from './setUp.mjs';

installPackages();
for (const folder of ['dist', 'dist-host']) rmSync(`${project}${folder}`, { recursive: true, force: true });
run(tool('vite'), ['build', '--app', '--logLevel', 'warn']);
console.log('Built dist/ (the page) and dist-host/ (the preview).');
