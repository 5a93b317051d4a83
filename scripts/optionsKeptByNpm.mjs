/**
 * npm takes options for its own unless they stand behind "--", and passes on the rest: of "--port 4700" only the number.
 * It tells what it took in the environment.
 */
export function optionsKeptByNpm(args) {
  const { npm_config_port: port, npm_config_open: open } = process.env;
  const options = open === '' ? ['--no-open'] : [];
  if (!port) return options;
  const number = port === 'true' ? args.findIndex((arg) => /^\d+$/.test(arg)) : -1;
  return [...options, '--port', number > 0 ? args.splice(number, 1)[0] : port];
}
