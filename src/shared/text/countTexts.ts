const byteUnits = ['B', 'KB', 'MB', 'GB'] as const;

/** "1023 B", "1.0 KB", "10 KB": one decimal only where it says something. */
export function formatBytes(bytes: number): string {
  let value = bytes;
  let unit = 0;
  for (; unit < byteUnits.length - 1 && Math.round(value) >= 1024; unit++) value /= 1024;
  return `${unit > 0 && value < 9.95 ? value.toFixed(1) : Math.round(value)} ${byteUnits[unit]}`;
}

/** "1 note", "0 notes", "2 properties". */
export function pluralize(count: number, noun: string, plural = `${noun}s`): string {
  return `${count} ${count === 1 ? noun : plural}`;
}
