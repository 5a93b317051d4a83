import type { ComponentType } from 'preact';
import { useRef } from 'preact/hooks';
import { fetchBaseViews } from '../bases/embeds/baseEmbed';
import { filePathSet } from '../bridge/vaultTree';
import type { MediaSurface } from '../components/media/MediaView';
import { baseName } from '../shared/pathParts';
import { whenIdle } from '../shared/whenIdle';
import { whenStill } from '../shared/whenStill';
import { type LeafKind, leaves } from '../state/leaves';
import { isMeetingPath, openAsNoteLeaves } from '../voice/meetingIndex/meetings';
import { fetchScreen, type LoadScreen, Screen, type ScreenProps } from './Screen';
import { CodeScreen, FolderScreen, NoteScreen } from './textScreens';

/**
 * A `screen` is in the main script: members of `orvuContent` work on it as soon as `mount` has returned. Every other
 * one loads on demand.
 */
type SurfaceRow = {
  /** What the open leaf counts as. */
  readonly leafKind: LeafKind;
  readonly title: (path: string) => string;
} & ({ readonly screen: ComponentType<ScreenProps> } | { readonly load: LoadScreen });

const file = { leafKind: 'note', title: baseName } as const;

function media(surface: MediaSurface): SurfaceRow {
  const load: LoadScreen = async () => {
    const { MediaView } = await import('../components/media/MediaView');
    return ({ target }) => <MediaView path={target} surface={surface} />;
  };
  return { ...file, load };
}

const loadBase: LoadScreen = async () => {
  const [{ BaseView }] = await Promise.all([import('../bases/BaseView'), fetchBaseViews()]);
  return ({ target }) => <BaseView spec={target} />;
};

const meeting: SurfaceRow = {
  ...file,
  load: async () => {
    const { MeetingView } = await import('../voice/meeting/MeetingView');
    return ({ leafId, target, initialView }) => (
      <MeetingView leafId={leafId} path={target} initialView={initialView} shown focusable />
    );
  },
};

const loadSheet: LoadScreen = async () => {
  const { SheetView } = await import('../viewers/sheet/SheetView');
  return ({ target }) => <SheetView path={target} />;
};

const loadPdf: LoadScreen = async () => {
  const { PdfView } = await import('../viewers/pdf/PdfView');
  return ({ target }) => <PdfView path={target} />;
};

/** Everything that `mount` can show. */
export const surfaceTable = {
  markdown: { ...file, screen: NoteScreen },
  code: { ...file, screen: CodeScreen },
  base: { ...file, load: loadBase },
  sheet: { ...file, load: loadSheet },
  pdf: { ...file, load: loadPdf },
  image: media('image'),
  audio: media('audio'),
  video: media('video'),
  canvas: { ...file, load: async () => (await import('../canvas/board/CanvasScreen')).CanvasScreen },
  folder: { leafKind: 'folder', title: baseName, screen: FolderScreen },
  tasks: { leafKind: 'tasks', title: (path) => path, load: async () => (await import('../tasks/TasksView')).TasksView },
  calendar: {
    leafKind: 'calendar',
    title: () => 'Calendar',
    load: async () => (await import('../calendar/CalendarPane')).CalendarPane,
  },
  mail: { leafKind: 'mail', title: () => 'Email', load: async () => (await import('../mail/views/MailLeaf')).MailLeaf },
  'mail-thread': {
    leafKind: 'mail-thread',
    title: () => 'Email',
    load: async () => (await import('../mail/reader/ThreadReader')).MailThreadLeaf,
  },
  'mail-compose': {
    leafKind: 'mail-compose',
    title: () => 'New email',
    load: async () => (await import('../mail/compose/Composer')).MailComposeLeaf,
  },
  voice: { leafKind: 'voice', title: () => 'Voice', load: async () => (await import('../voice/VoiceLeaf')).VoiceLeaf },
} as const satisfies Readonly<Record<string, SurfaceRow>>;

export type Surface = keyof typeof surfaceTable;

export function isSurface(name: string): name is Surface {
  return Object.hasOwn(surfaceTable, name);
}

/** A saved query is edited as text, whichever surface its file was asked for as. A meeting's note has its own screen. */
function rowFor({ surface, target, leafId }: ScreenProps): SurfaceRow {
  if (surface === 'markdown' && isMeetingPath(target) && !openAsNoteLeaves.value.has(leafId)) return meeting;
  const row = surfaceTable[surface];
  return row.leafKind === 'note' && /\.table$/i.test(target) ? surfaceTable.code : row;
}

/** Fetches the scripts of all screens, one in each idle moment: the first opening of a screen then doesn't wait for them. */
export function startFetchingScreens(): void {
  // Unbundled, as tests load it, a screen is hundreds of files.
  if (import.meta.env.DEV) return;
  const loads = [...Object.values(surfaceTable), meeting].flatMap((row) => ('load' in row ? [row.load] : []));
  const later = () => whenStill('next screen', () => whenIdle(fetchNext));
  const fetchNext = () => {
    const load = loads.shift();
    // A screen that fails is fetched again when it is opened, and says what is wrong.
    if (load) void fetchScreen(load).then(later, () => {});
  };
  later();
}

/** The screen of the one open leaf; `mount` renders it into `#surface`. */
export function SurfaceRenderer({ leafId, surface, initialView }: Omit<ScreenProps, 'target'>) {
  const target = leaves.value.get(leafId)?.target ?? null;
  if (target === null) return null;
  return (
    <div class="orvu-embed-leaf" data-leaf={leafId} data-surface={surface}>
      <SurfaceScreen leafId={leafId} surface={surface} target={target} initialView={initialView} />
    </div>
  );
}

function SurfaceScreen(props: ScreenProps) {
  const shown = useRef<SurfaceRow | null>(null);
  // While its file is gone a meeting seems to be none. It may turn up under another name, and whoever writes in it goes on.
  const row = shown.current && !filePathSet.value.has(props.target) ? shown.current : rowFor(props);
  shown.current = row;
  return 'screen' in row ? <row.screen {...props} /> : <Screen load={row.load} {...props} />;
}
