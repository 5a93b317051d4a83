const written = /^(\d{4}-\d{2}-\d{2})([T ])(\d{2}:\d{2})(.*?)([+-]\d{2}:?\d{2})?$/;

/** What the clock on the wall is ahead of UTC at a time of its own: "+02:00". */
function clockOffset(time: string): string {
  const minutes = -new Date(time).getTimezoneOffset();
  const parts = [Math.floor(Math.abs(minutes) / 60), Math.abs(minutes) % 60];
  return (minutes < 0 ? '-' : '+') + parts.map((part) => `${part}`.padStart(2, '0')).join(':');
}

/**
 * A day and HH:MM as the value that it replaces is written, with its separator, seconds and offset. The offset that the
 * clock had then becomes the one that it has now: summer time may lie between.
 */
export function formatDateLike(old: string, time: string): string {
  const [, day, separator, clock, rest = '', offset = ''] = written.exec(old) ?? [];
  if (day === undefined || time.length !== 16) return time;
  const isClocks = offset.replace(':', '') === clockOffset(`${day}T${clock}`).replace(':', '');
  const next = isClocks && offset !== '' ? clockOffset(time) : offset;
  return time.slice(0, 10) + separator + time.slice(11) + rest + (offset.includes(':') ? next : next.replace(':', ''));
}
