// `npm start`: shows the app in a browser, over a folder of notes.
import { buildWhenChanged, installPackages, project } from './setUp.mjs';

const help = `npm start [folder] [--port N] [--no-open]

Shows the app in a browser, over a folder of Markdown notes. Without a folder it opens a private copy of the demo vault,
so that trying things out changes nothing here.

  --port N     the port to use (default: the first free one from 4600 on)
  --no-open    don't open the browser
  --help       this text (npm start -- --help)`;

process.argv.push(...optionsKeptByNpm(process.argv));
if (process.argv.includes('--help')) console.log(help);
else {
  installPackages();
  buildWhenChanged();
  await import(`${project}dist-host/main.js`);
}

/**
 * npm takes options for its own unless they stand behind "--", and passes on the rest: of "--port 4700" only the number.
 * It tells what it took in the environment.
 */
function optionsKeptByNpm(args) {
  const { npm_config_port: port, npm_config_open: open } = process.env;
  const options = open === '' ? ['--no-open'] : [];
  if (!port) return options;
  const number = port === 'true' ? args.findIndex((arg) => /^\d+$/.test(arg)) : -1;
  return [...options, '--port', number > 0 ? args.splice(number, 1)[0] : port];
}
