import type { WidgetType } from '@codemirror/view';
import { type FileKind, fileKind, isMarkdownPath } from '../../bridge/fileKind';
import { fileUrl } from '../../bridge/fileUrl';
import { baseName, fileExtensionOf } from '../../shared/pathParts';
import { embedClass } from '../preview/previewClasses';
import { EmbedNoticeWidget } from './EmbedNoticeWidget';
import { EmbedViewWidget } from './EmbedViewWidget';
import { embedViewOf } from './embedViews';
import { vaultPicture } from './ImageWidget';
import type { WidgetOptions } from './livePreviewWidgets';
import { AudioWidget, VideoWidget } from './mediaWidgets';
import { NoteEmbedWidget } from './NoteEmbedWidget';
import { previewRevisions } from './previewRevisions';

/** A file that a note shows. */
export interface EmbeddedFile {
  readonly path: string;
  /** The place in the file that is meant. */
  readonly anchor: string | null;
  /** What stands behind the "|": a size, or words for those who can't see the picture. */
  readonly alias: string;
  /** The link as it is written. */
  readonly target: string;
  /** Whether it has whole lines for itself. */
  readonly block: boolean;
  /** Whether the note around it can be written on. */
  readonly editable: boolean;
}

type MakeWidget = (file: EmbeddedFile, options: WidgetOptions) => WidgetType;

/** What shows a kind of file, where no feature offers a view of its own. */
const widgets: Readonly<Record<FileKind, MakeWidget>> = {
  markdown: note,
  artifact: note,
  image,
  binary: image,
  // WebKit draws the first page.
  pdf: image,
  audio: ({ path }) => new AudioWidget(fileUrl(path), baseName(path)),
  video: ({ path }) => new VideoWidget(fileUrl(path), baseName(path)),
  base: notice,
  canvas: notice,
  sheet: notice,
  code: notice,
};

/** Embedded notes that are editors now: how many, and the revision of the vault that the first was made at. */
const openEditors = new Map<string, { readonly gen: number; count: number }>();

/** A whole note may be written on in its place. An editor follows its file by itself, and outlives changes of the vault. */
function note({ path, anchor, target, block, editable }: EmbeddedFile, options: WidgetOptions): WidgetType {
  const mayMount = editable && block && anchor === null && isMarkdownPath(path) && path !== options.path;
  const gen = (mayMount ? openEditors.get(path)?.gen : undefined) ?? previewRevisions.vault;
  const mount = (element: HTMLElement) => {
    const release = options.mountEmbed(element, path);
    if (!release) return null;
    const open = openEditors.get(path) ?? { gen, count: 0 };
    open.count += 1;
    openEditors.set(path, open);
    return () => {
      open.count -= 1;
      if (open.count === 0) openEditors.delete(path);
      release();
    };
  };
  return new NoteEmbedWidget(path, anchor, target, block, gen, options.renderNote, mayMount ? mount : null);
}

/** Files of an unknown kind count as pictures: the web view may know more kinds than we do. */
function image({ path, alias, block }: EmbeddedFile): WidgetType {
  return vaultPicture(path, alias, block);
}

function notice({ target, block }: EmbeddedFile): WidgetType {
  return new EmbedNoticeWidget(embedClass.missing, 'no preview', target, block);
}

/** The widget that shows a file of the vault in a note. */
export function embedWidgetFor(file: EmbeddedFile, options: WidgetOptions): WidgetType {
  const { path, anchor } = file;
  const kind = fileExtensionOf(path);
  const view = embedViewOf({ path, kind });
  if (view) return new EmbedViewWidget(view, { kind, path, text: '', anchor, notePath: options.path });
  return widgets[fileKind(path)](file, options);
}
