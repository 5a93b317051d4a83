import { computed, signal } from '@preact/signals';
import type { VaultSyncStatus } from './syncStatus';
import { byteSizeText } from './syncTexts';

export interface LogLine {
  readonly at: string;
  readonly level: 'info' | 'warn' | 'error';
  readonly message: string;
  readonly path?: string;
}

// A build with a sync screen writes these; on the phone they stay as they are.
export const vaultSyncStatus = signal<VaultSyncStatus | null>(null);
export const vaultLogExtra = signal<readonly LogLine[]>([]);
export const emailLogLines = signal<readonly LogLine[]>([]);
export const syncLogSearch = signal('');
export const syncLogFilter = signal<'all' | 'email' | 'problems' | 'transfers'>('all');

/** When recent mail arrived, by account id. */
export const mailArrivals = signal<ReadonlyMap<string, readonly number[]>>(new Map());

/** The lines that a vault's record stands for: its refused files and its conflicts. */
export function vaultLogLines(record: VaultSyncStatus | null): LogLine[] {
  if (!record) return [];
  const warning = (at: string, path: string, message: string): LogLine => ({ at, level: 'warn', message, path });
  return [
    ...record.blocked.map(({ at, path, size }) =>
      warning(at, path, `File too large to sync (${byteSizeText(size)}) — the server refused it: ${path}`),
    ),
    ...record.conflicts.map(({ at, path, sidecar }) =>
      warning(at, sidecar, `${path} changed in two places; the other copy is in ${sidecar}`),
    ),
  ];
}

const byTime = (a: LogLine, b: LogLine) => Number(a.at > b.at) - Number(a.at < b.at);

function isWanted({ level, message }: LogLine, path = ''): boolean {
  if (syncLogFilter.value === 'problems' && level === 'info') return false;
  const search = syncLogSearch.value.trim().toLowerCase();
  return message.toLowerCase().includes(search) || path.toLowerCase().includes(search);
}

const isTransfer = ({ message }: LogLine) => /^(Uploading|Upload complete|Downloaded|Updated)/.test(message);

/** The vault's lines under the chosen filter and search, the oldest first. */
export const vaultLog = computed(() => {
  const filter = syncLogFilter.value;
  if (filter === 'email') return [];
  const known = new Set(vaultLogExtra.value.map(({ message }) => message));
  return [...vaultLogExtra.value, ...vaultLogLines(vaultSyncStatus.value).filter(({ message }) => !known.has(message))]
    .filter((line) => isWanted(line, line.path) && (filter !== 'transfers' || isTransfer(line)))
    .sort(byTime);
});

/** The vault's lines and those of mail under the chosen filter and search, the oldest first. */
export const combinedLog = computed(() => {
  const mail = syncLogFilter.value === 'transfers' ? [] : emailLogLines.value.filter((line) => isWanted(line));
  return [
    ...vaultLog.value.map((line) => ({ ...line, source: 'vault' as const })),
    ...mail.map((line) => ({ ...line, source: 'email' as const })),
  ].sort(byTime);
});
