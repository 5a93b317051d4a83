import { clockOffset } from './dateStamps';

const written = /^(\d{4}-\d{2}-\d{2})([T ])(\d{2}:\d{2})(.*?)([+-]\d{2}:?\d{2})?$/;

/**
 * A day and HH:MM as the value that it replaces is written, with its separator, seconds and offset. The offset that the
 * clock had then becomes the one that it has now: summer time may lie between.
 */
export function formatDateLike(old: string, time: string): string {
  const [, day, separator, clock, rest = '', offset = ''] = written.exec(old) ?? [];
  if (day === undefined || time.length !== 16) return time;
  const isClocks = offset.replace(':', '') === clockOffset(new Date(`${day}T${clock}`)).replace(':', '');
  const next = isClocks && offset !== '' ? clockOffset(new Date(time)) : offset;
  return time.slice(0, 10) + separator + time.slice(11) + rest + (offset.includes(':') ? next : next.replace(':', ''));
}
