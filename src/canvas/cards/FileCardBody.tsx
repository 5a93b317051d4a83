/*
 * Chooses how a file card shows its file. FileCardBody resolves the path, reports a file that the
 * vault lacks, and otherwise goes by the kind of file: rendered HTML for a note or one section of
 * it, an image, the first page of a PDF, a mounted view for a base or sheet, and a portal or a
 * chip for the rest. The revision passed down makes notes and views that aren't live draw again
 * after the vault has changed.
 */
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { fileKind } from '../../bridge/fileKind';
import { errorText } from '../../bridge/hostErrors';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { filePathSet } from '../../bridge/vaultTree';
import { sliceEmbedSection } from '../../editor/widgets/embedSection';
import { embedViewOf } from '../../editor/widgets/embedViews';
import { type CleanHtml, cleanHtml } from '../../shared/html/cleanHtml';
import { Icon } from '../../shared/icons/Icon';
import { baseName, fileExtensionOf, splitExtension } from '../../shared/pathParts';
import { text } from '../../shared/recordRules';
import { imageUrl } from '../../state/thumbnails';
import { renderedNoteHtml } from '../../state/vault/renderedNotes';
import { presentIf } from '../board/boxStyle';
import { isPortalCard } from '../scene/portals';
import type { BoardSession } from '../session';
import { CardFileChip } from './CardFileChip';
import { cardFile } from './cardFile';
import { EditDrawingButton } from './EditDrawingButton';
import { PdfCardBody } from './PdfCardBody';
import { PortalCardBody } from './PortalCardBody';
import { cardProblemHtml } from './renderCardText';
import { CardHtml } from './TextCardBody';

interface FileProps {
  readonly path: string;
  /** Goes up when the vault has changed. */
  readonly revision: number;
}

/** A note, or the section of it that a subpath like "#Goals" names. */
function noteSectionHtml(path: string, subpath: string): CleanHtml {
  // Whatever fails while the note is rendered or cut becomes a message on this card, so the error
  // doesn't escape into the rendering of the board.
  try {
    const html = renderedNoteHtml(path);
    // Covers both no subpath and a lone "#": the whole note is shown.
    if (subpath.length <= 1) return html;
    // For "#Goals" the section is looked up as "Goals". Its blocks are joined as a plain string,
    // which has to pass cleanHtml again to count as CleanHtml.
    const section = sliceEmbedSection(new DOMParser().parseFromString(html, 'text/html').body, subpath.slice(1));
    return section
      ? cleanHtml(section.map((block) => block.outerHTML).join(''))
      : cardProblemHtml(`${subpath} not found`);
  } catch (error) {
    return cardProblemHtml(errorText(error));
  }
}

function NoteCardBody({ path, subpath, revision }: FileProps & { readonly subpath: string }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for the file
  const html = useMemo(() => noteSectionHtml(path, subpath), [path, subpath, revision]);
  // The title names the section as well: "Plan.md" with "#Goals" reads "Plan #Goals".
  const { stem } = splitExtension(baseName(path));
  return (
    <>
      <div class="orvu-canvas-file-title">
        <Icon name="file-text" />
        <span>{subpath ? `${stem} ${subpath}` : stem}</span>
      </div>
      <CardHtml html={html} />
    </>
  );
}

/** A base or a sheet, drawn by whoever shows it in notes. Presses reach it only while its card is selected. */
function MountedCardBody({ path, selected, revision }: FileProps & { readonly selected: boolean }) {
  const body = useRef<HTMLDivElement>(null);
  const kind = fileExtensionOf(path);
  const view = embedViewOf({ path, kind });
  // Null stays the same from one revision to the next, so a live view isn't torn down and mounted
  // again when the vault changes.
  const shownRevision = view?.isLive ? null : revision;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a view that isn't live is drawn anew when the vault changes
  useLayoutEffect(() => {
    if (!view) return;
    // Each drawing gets an element of its own, which the cleanup removes after ending the view.
    // The next drawing so starts empty.
    const element = document.createElement('div');
    body.current?.append(element);
    const end = view.draw(element, { kind, path, text: '', anchor: null, notePath: null }, null);
    return () => {
      end();
      element.remove();
    };
  }, [path, kind, view, shownRevision]);
  // Stands after the hooks, which must run in the same order on every render. The effect has
  // returned early in this case.
  if (!view) return <CardFileChip path={path} />;
  return (
    <div
      ref={body}
      class="orvu-canvas-card-body orvu-canvas-card-view"
      data-canvas-scroll="true"
      data-canvas-interactive={presentIf(selected)}
    />
  );
}

interface FileCardBodyProps {
  readonly session: BoardSession;
  readonly node: CanvasNodeRecord;
  readonly selected: boolean;
  readonly revision: number;
}

/** What a file card shows of its file. */
export function FileCardBody({ session, node, selected, revision }: FileCardBodyProps) {
  const path = cardFile(node);
  // Reading the signal here renders the card again when the set of files changes, so a missing
  // file appears once it is there. An empty path ends up here as well.
  if (!filePathSet.value.has(path)) {
    return (
      <div class="orvu-canvas-card-body orvu-canvas-missing">
        <Icon name="file-x" size={24} />
        <span title={path}>Missing: {path || 'no file'}</span>
      </div>
    );
  }
  const subpath = text(node.subpath, '');
  switch (fileKind(path)) {
    case 'markdown':
      // A subpath that doesn't begin with "#" is ignored, and the whole note is shown.
      return <NoteCardBody path={path} subpath={subpath.startsWith('#') ? subpath : ''} revision={revision} />;
    case 'image':
      return (
        <>
          <img
            class="orvu-canvas-card-image"
            src={imageUrl(path)}
            alt={baseName(path)}
            draggable={false}
            decoding="async"
          />
          {selected && <EditDrawingButton session={session} id={node.id} path={path} />}
        </>
      );
    case 'pdf':
      // The key mounts a new component for another path. Otherwise the page of the old file would
      // stay in its state until the new one has loaded.
      return <PdfCardBody key={path} path={path} width={node.width} />;
    case 'base':
    case 'sheet':
      return <MountedCardBody path={path} selected={selected} revision={revision} />;
    default:
      return isPortalCard(node) ? (
        <PortalCardBody node={node} path={path} boardPath={session.path} />
      ) : (
        <CardFileChip path={path} />
      );
  }
}
