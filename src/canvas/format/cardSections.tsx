/*
 * Draws the parts of the format panel that deal with cards: border, shape and text, and the
 * settings of file cards, link cards and groups. Values are read from the selected records, and a
 * change goes to `edit` as an undo label with a function that turns a node into a patch. Such a
 * function returns null to leave a node alone, and `undefined` for a setting that is off or at its
 * default. File choosers are awaited before `edit` is called. Converting to notes and collapsing a
 * group go through commands that take the session instead.
 */
import { canvasPattern } from '../../bridge/fileKind';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { PanelSection } from '../../shared/blocks/PanelSection';
import { IconButton } from '../../shared/controls/IconButton';
import { PanelRow } from '../../shared/controls/PanelRow';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { TextButton } from '../../shared/controls/TextButton';
import { TextSetting } from '../../shared/controls/TextSetting';
import { baseName } from '../../shared/pathParts';
import { text } from '../../shared/recordRules';
import { mayOpenAddress } from '../../shared/text/webAddress';
import { chooseFile } from '../../state/fileChooser';
import { openFile } from '../../state/navigate';
import { openUrl } from '../../state/openUrl';
import { openFileCard } from '../cardLinks';
import { cardFile } from '../cards/cardFile';
import { convertCardToNote } from '../commands/cardFiles';
import { toggleGroupCollapsed } from '../commands/layers';
import { canvasFlag } from '../document/readCanvas';
import type { PatchOf } from '../selectedItems';
import { cardBorderOptions, cardShapeOptions, textAlignOptions } from '../styleOptions';
import { StyleChoice, SwitchSetting } from './formatControls';
import type { SectionProps } from './formatEdit';

/**
 * The fit 'cover' is also what a group without `backgroundStyle` shows, so `GroupSection` stores
 * it as `undefined`.
 */
const backgroundFits = [
  { id: 'cover', label: 'Cover' },
  { id: 'ratio', label: 'Ratio' },
  { id: 'repeat', label: 'Repeat' },
] as const;

/**
 * Patches a flag only on nodes where it differs, so a mixed selection changes just where needed.
 * Off is written as `undefined`, not `false`: with `on` false, a node whose `portal` is set gets
 * `{ portal: undefined }`, and one without it gets null.
 */
function setFlag(key: 'dynamicHeight' | 'portal', on: boolean): PatchOf<CanvasNodeRecord> {
  return (node) => (canvasFlag(node, key) === on ? null : { [key]: on || undefined });
}

/**
 * The whole section is passed on because `StyleChoice` picks the records by `kind` and calls
 * `section.edit` itself.
 */
export function BorderSection(section: SectionProps) {
  return (
    <PanelSection label="Border">
      <StyleChoice section={section} kind="nodes" attribute="border" options={cardBorderOptions} label="Border" />
    </PanelSection>
  );
}

/**
 * Auto height shows as on only if every selected node has the flag. A mixed selection therefore
 * shows off, and the first press switches on the nodes that lack it.
 */
export function ShapeTextSections(section: SectionProps) {
  const { session, nodes, edit } = section;
  // The command takes one card, so it runs once for each selected id and does not pass through
  // `edit`.
  const convert = () => {
    for (const { id } of nodes) convertCardToNote(session, id);
  };
  return (
    <>
      <PanelSection label="Shape">
        <StyleChoice section={section} kind="nodes" attribute="shape" options={cardShapeOptions} label="Shape" tiles />
      </PanelSection>
      <PanelSection label="Text">
        <StyleChoice
          section={section}
          kind="nodes"
          attribute="textAlign"
          options={textAlignOptions}
          label="Text alignment"
        />
        <SwitchSetting
          label="Auto height"
          hint="Grow the card to fit its text"
          checked={nodes.every((node) => canvasFlag(node, 'dynamicHeight'))}
          onChange={(on) => edit('Auto height', { nodes: setFlag('dynamicHeight', on) })}
        />
        <div class="orvu-canvas-format-actions">
          <TextButton icon="file-plus" label="Convert to file…" onClick={convert} />
        </div>
      </PanelSection>
    </>
  );
}

/**
 * Points a card at another file. The subpath goes, since it names a heading or block of the old
 * file. A card that already has this file gets null, and so keeps its subpath.
 */
function swappedTo(file: string): PatchOf<CanvasNodeRecord> {
  // A portal shows a board, so the flag is dropped when the new file does not match
  // `canvasPattern`. Between two boards the empty object leaves it as it was.
  const portal = canvasPattern.test(file) ? {} : { portal: undefined };
  return (node) => (node.file === file ? null : { file, subpath: undefined, ...portal });
}

/**
 * The values shown are those of the first selected node, while `edit` addresses the selection.
 */
export function FileSection({ nodes: [node], edit }: SectionProps) {
  if (!node) return null;
  const file = cardFile(node);
  // Nothing is edited if the chooser returns no path. The selection may change while it is open,
  // but `edit` keeps to the one it was made with.
  const swap = async () => {
    const picked = await chooseFile('path');
    if (picked) edit('Swap file', { nodes: swappedTo(picked) });
  };
  const setSubpath = (text: string) => {
    // One leading `#` is taken off here and put back below, so 'heading' and '#heading' both
    // become '#heading'. An empty field or a lone '#' leaves an empty anchor, which is stored as
    // `undefined`.
    const anchor = text.trim().replace(/^#/, '');
    edit('Subpath', { nodes: () => ({ subpath: anchor === '' ? undefined : `#${anchor}` }) });
  };
  return (
    <PanelSection label="File">
      <PanelRow label={baseName(file) || 'No file'} hint={file}>
        <TextButton label="Swap file…" onClick={() => void swap()} />
      </PanelRow>
      <PanelRow label="Subpath" hint="A heading or block in the file">
        <TextSetting label="Subpath" placeholder="#heading" value={text(node.subpath, '')} onCommit={setSubpath} />
      </PanelRow>
      {canvasPattern.test(file) && (
        <SwitchSetting
          label="Portal"
          hint="Show the board inside the card"
          checked={canvasFlag(node, 'portal')}
          onChange={(on) => edit('Portal', { nodes: setFlag('portal', on) })}
        />
      )}
      <div class="orvu-canvas-format-actions">
        <TextButton icon="external-link" label="Open" onClick={() => openFileCard(node)} />
      </div>
    </PanelSection>
  );
}

export function LinkSection({ nodes: [node], edit }: SectionProps) {
  // Without a node this is an empty text, which also disables both buttons below.
  const url = text(node?.url, '');
  const disabled = url === '' || !mayOpenAddress(url);
  // A blank text yields null, so emptying the field leaves the link as it was.
  const setUrl = (text: string) => edit('Edit link', { nodes: () => (text.trim() ? { url: text.trim() } : null) });
  return (
    <PanelSection label="Link">
      <TextSetting label="URL" placeholder="https://" value={url} onCommit={setUrl} />
      <div class="orvu-canvas-format-actions">
        <TextButton
          icon="panel-right"
          label="Open in pane"
          disabled={disabled}
          onClick={() => openFile(url, { kind: 'web' })}
        />
        <TextButton
          icon="external-link"
          label="Open in browser"
          disabled={disabled}
          onClick={() => openUrl(url, true)}
        />
      </div>
    </PanelSection>
  );
}

/**
 * The Collapsed switch ignores the value it is handed: the command toggles whatever state the
 * group has.
 */
export function GroupSection({ session, nodes: [node], edit }: SectionProps) {
  if (!node) return null;
  // An empty text means that there is no background; the remove button and the choice of fit are
  // then hidden.
  const background = text(node.background, '');
  // Only the image is replaced, so a fit chosen for the previous background carries over.
  const choose = async () => {
    const picked = await chooseFile('image');
    if (picked) edit('Group background', { nodes: () => ({ background: picked }) });
  };
  // The fit is removed along with the image, so that a background chosen later starts at 'cover'
  // again.
  const remove = () =>
    edit('Group background', { nodes: () => ({ background: undefined, backgroundStyle: undefined }) });
  // Trimming serves only to detect a blank name, which removes the label. Any other text is stored
  // as typed, with its outer spaces.
  const rename = (text: string) => edit('Rename group', { nodes: () => ({ label: text.trim() ? text : undefined }) });
  return (
    <PanelSection label="Group">
      <PanelRow label="Label">
        <TextSetting label="Group label" placeholder="Untitled" value={text(node.label, '')} onCommit={rename} />
      </PanelRow>
      <PanelRow label="Background" hint={background || 'None'}>
        <TextButton label="Choose…" onClick={() => void choose()} />
        {background !== '' && <IconButton icon="x" label="Remove background" onClick={remove} />}
      </PanelRow>
      {background !== '' && (
        <SegmentedButtons
          label="Background fit"
          value={node.backgroundStyle ?? 'cover'}
          options={backgroundFits}
          onPick={(fit) =>
            edit('Background fit', { nodes: () => ({ backgroundStyle: fit === 'cover' ? undefined : fit }) })
          }
        />
      )}
      <SwitchSetting
        label="Collapsed"
        hint="Show only the label"
        checked={canvasFlag(node, 'collapsed')}
        onChange={() => toggleGroupCollapsed(session, node.id)}
      />
    </PanelSection>
  );
}
