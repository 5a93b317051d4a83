import { useRef } from 'preact/hooks';

/**
 * The path by which a screen opens its file. It stays the same when the file is moved, so that what was opened goes on:
 * `followed` is where that has its file now, or undefined while nothing is open.
 */
export function useOpenedPath(path: string, followed: string | undefined): string {
  const opened = useRef(path);
  if (followed !== path) opened.current = path;
  return opened.current;
}
