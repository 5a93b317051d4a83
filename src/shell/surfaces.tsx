import { baseName } from '../bridge/paths';
import { NoticeBlock } from '../shared/blocks/NoticeBlock';
import { type LeafKind, leaves } from '../state/leaves';
import { loadEditorScript } from './editorScript';
import { fetchScreen, type LoadScreen, Screen, type ScreenProps } from './Screen';

interface SurfaceRow {
  /** What the open leaf counts as. */
  readonly leafKind: LeafKind;
  readonly title: (path: string) => string;
  /** A surface without a screen says that it isn't here yet. */
  readonly load?: LoadScreen;
}

const file = { leafKind: 'note', title: baseName } as const;

/** Everything that `mount` can show. */
export const surfaceTable = {
  markdown: { ...file, load: async () => (await loadEditorScript()).NoteScreen },
  code: { ...file, load: async () => (await loadEditorScript()).CodeScreen },
  base: file,
  sheet: file,
  pdf: file,
  image: file,
  audio: file,
  video: file,
  canvas: file,
  folder: { leafKind: 'folder', title: baseName, load: async () => (await loadEditorScript()).FolderScreen },
  tasks: { leafKind: 'tasks', title: (path) => path },
  calendar: { leafKind: 'calendar', title: () => 'Calendar' },
  mail: { leafKind: 'mail', title: () => 'Email' },
  'mail-thread': { leafKind: 'mail-thread', title: () => 'Email' },
  'mail-compose': { leafKind: 'mail-compose', title: () => 'New email' },
  voice: { leafKind: 'voice', title: () => 'Voice' },
} as const satisfies Readonly<Record<string, SurfaceRow>>;

export type Surface = keyof typeof surfaceTable;

export function isSurface(name: string): name is Surface {
  return Object.hasOwn(surfaceTable, name);
}

/** A saved query is edited as text, whichever surface its file was asked for as. */
function rowFor(surface: Surface, target: string): SurfaceRow {
  const row = surfaceTable[surface];
  return row.leafKind === 'note' && /\.table$/i.test(target) ? surfaceTable.code : row;
}

/** The screen of the one open leaf; `mount` renders it into `#surface`. */
export function SurfaceRenderer({ leafId, surface, initialView }: Omit<ScreenProps, 'target'>) {
  const target = leaves.value.get(leafId)?.target ?? null;
  if (target === null) return null;
  const { load } = rowFor(surface, target);
  return (
    <div class="orvu-embed-leaf" data-leaf={leafId} data-surface={surface}>
      {load ? (
        <Screen load={load} leafId={leafId} surface={surface} target={target} initialView={initialView} />
      ) : (
        <NoticeBlock icon="construction" title="Not here yet" body="This version can't show this kind of screen." />
      )}
    </div>
  );
}

/** Fetches the screens of texts once the page has nothing else to do: the first note then opens as fast as any other. */
export function startFetchingScreens(): void {
  requestIdleCallback(() => void fetchTextScreens(), { timeout: 2000 });
}

async function fetchTextScreens(): Promise<void> {
  const { markdown, folder, code } = surfaceTable;
  try {
    await Promise.all([markdown, folder, code].map(({ load }) => fetchScreen(load)));
  } catch {
    // A screen that is opened asks again, and says what is wrong.
    return;
  }
  const { warmUpNote } = await loadEditorScript();
  requestIdleCallback(() => {
    if (leaves.peek().size === 0) warmUpNote();
  });
}
