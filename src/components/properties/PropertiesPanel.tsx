/*
 * Decides what the properties area of a note shows, then draws it. PropertiesPanel first settles
 * the cases that have no rows: a placement the user did not choose, a path that is not markdown,
 * bytes that are not text, a file not yet indexed. What is left goes to Properties, which holds
 * the state of adding and writing. There the frontmatter entries become fields shared by the rows,
 * the problem list and the row for a new property, and their writes go through usePropertyWrites.
 * Frontmatter that can't be edited field by field goes to the raw editor instead.
 */
import { signal, useSignalEffect } from '@preact/signals';
import { useState } from 'preact/hooks';
import { isMarkdownPath } from '../../bridge/fileKind';
import { errorText, isNotText } from '../../bridge/hostErrors';
import type { PropertySchema } from '../../bridge/records/schema';
import type { NoteMeta, PropertyProblem } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { IconButton } from '../../shared/controls/IconButton';
import { lazyDialog } from '../../shared/dialog/lazyDialog';
import { Icon } from '../../shared/icons/Icon';
import { withFallback } from '../../shared/withFallback';
import { preferences } from '../../state/settings/preferences';
import { taskSchema } from '../../state/tasks/taskSchema';
import { cacheUntilChange } from '../../state/vault/cacheUntilChange';
import { currentNoteMeta } from '../../state/vault/currentNoteMeta';
import { vaultSchema } from '../../state/vault/vaultSchema';
import { AddPropertyRow } from './AddPropertyRow';
import { noFrontmatterReason } from './noFrontmatterReason';
import { PropertyProblems } from './PropertyProblems';
import { PropertyRow } from './PropertyRow';
import { PropertySummary } from './PropertySummary';
import { type PropertiesBand, propertiesBand } from './propertiesBand';
import { declaredKeyRow, type PropertyField, propertyField } from './propertyField';
import { foldedByKeyboard, propertiesExpanded, setPropertiesExpanded } from './propertyFolds';
import { TagCloud } from './TagCloud';
import { usePropertyWrites } from './usePropertyWrites';

/** Set it to a path, and the first panel that shows that note opens its row for a new property. */
export const requestAddProperty = signal<string | null>(null);

interface PropertiesPanelProps {
  readonly path: string;
  /** "note": above a text, where it folds. "panel": by itself. */
  readonly variant: 'note' | 'panel';
  readonly taskBand?: boolean;
  /** Shows it wherever the user prefers properties to be. */
  readonly ignorePlacement?: boolean;
  /** Whether it is folded until the user unfolds it, whatever the preference says. */
  readonly startsFolded?: boolean;
  /** Properties that stand somewhere else on the screen. */
  readonly omit?: readonly string[];
  /** Else they are only read. */
  readonly editable?: boolean;
}

const placementOf = { note: 'page', panel: 'sidebar' } as const;
const invalidYaml = 'The frontmatter block is not valid YAML. The body still indexes and renders; edit the block here.';

/** With more fields than this, they are drawn only once they are unfolded, and then without a movement. */
const unfoldedLimit = 100;

const checked = cacheUntilChange((path) => vaultStore().check(path));

/** Null for a file that is no text. */
function problemsOf(path: string): readonly PropertyProblem[] | null {
  try {
    return checked(path);
  } catch (error) {
    // Null is kept for the one failure that means the file is no text. Any other error counts as
    // no problems found, so the rows are still drawn.
    return isNotText(errorText(error)) ? null : [];
  }
}

/** Few notes need it. */
const RawYamlEditor = lazyDialog(
  async () => (await import('./RawYamlEditor')).RawYamlEditor,
  () => {},
);

/** Lets the rows be shown, all as texts, while the host can't say what is declared. */
const noSchema: PropertySchema = { properties: {}, inference: { order: [], date_pattern: '', datetime_pattern: '' } };

/** The properties of a note, each in a field of its type. */
export function PropertiesPanel({
  path,
  variant,
  taskBand = true,
  ignorePlacement = false,
  startsFolded = false,
  omit = [],
  editable = true,
}: PropertiesPanelProps) {
  const placement = preferences.value.propertiesPlacement;
  // With 'sidebar' preferred, the variant 'note' maps to 'page' and draws nothing, while 'panel'
  // maps to 'sidebar' and goes on. The value 'both' lets either through.
  if (!ignorePlacement && placement !== 'both' && placement !== placementOf[variant]) return null;
  if (!isMarkdownPath(path)) {
    return variant === 'panel' ? (
      <NoticeBlock icon="file-code" title="No frontmatter" body={noFrontmatterReason(path)} />
    ) : null;
  }
  const meta = currentNoteMeta(path);
  const problems = meta ? problemsOf(path) : [];
  // An empty list is truthy, so only the null of problemsOf ends here, not a note without
  // problems.
  if (!problems) {
    const body = 'These bytes are not UTF-8 text, so there is nothing to read frontmatter from.';
    return <NoticeBlock icon="file-x" title="Not a text file" body={body} />;
  }
  // A missing meta can mean two things. A file that exists but has no record stops here; a path
  // with nothing behind it goes on with no entries, so that a first property can be added. The
  // fallback false treats a failed question like the second case.
  if (!meta && withFallback(() => vaultStore().exists(path), false)) {
    return <NoticeBlock icon="sliders-horizontal" title="Not indexed" body="This file is not in the index yet." />;
  }
  const task = propertiesBand.value?.isTask(path) ? propertiesBand.value : null;
  // The key gives each note its own instance. Without it, an open row for a new property and the
  // state of earlier writes would carry over to the next note when the path changes.
  return <Properties key={path} {...{ path, variant, meta, problems, task, taskBand, omit, startsFolded, editable }} />;
}

interface PropertiesProps extends Required<Omit<PropertiesPanelProps, 'ignorePlacement'>> {
  /** Null for the note of a folder that was never written. */
  readonly meta: NoteMeta | null;
  readonly problems: readonly PropertyProblem[];
  /** Null for any note but a task. */
  readonly task: PropertiesBand | null;
}

function Properties(props: PropertiesProps) {
  const { path, variant, meta, problems, task, taskBand, omit, startsFolded, editable } = props;
  const writes = usePropertyWrites(path, meta === null);
  const [isAdding, setAdding] = useState(false);
  useSignalEffect(() => {
    // Each mounted panel reads the signal, but only one for that path answers. Clearing it keeps a
    // second panel of the same note from opening a row too, and lets the same path be requested
    // again, since setting a signal to the value it holds tells nobody. A request made before the
    // panel is mounted is answered by the first run of the effect.
    if (requestAddProperty.value !== path) return;
    requestAddProperty.value = null;
    setAdding(true);
  });
  // This return has to stay below the hooks above, which must run in the same order on each
  // render. It replaces all rows when the block could not be parsed or when a write was turned
  // down as unsupported.
  if (meta && (!meta.fm_ok || writes.unsupported !== undefined)) {
    const kind = meta.fm_ok ? 'unsupported' : 'error';
    return (
      <RawYamlEditor
        path={path}
        hash={meta.hash}
        kind={kind}
        reason={writes.unsupported ?? invalidYaml}
        onDone={writes.forget}
      />
    );
  }
  const entries = Object.entries(meta?.frontmatter ?? {});
  const message = writes.message !== undefined && (
    <p class="orvu-props-diag" role="alert">
      {writes.message}
    </p>
  );
  // Above a text, a note without properties takes no room, unless a row is being added, the note
  // is a task, or a message has to be seen.
  if (variant === 'note' && entries.length === 0 && !isAdding && !task && !message) return null;

  // While neither schema can be had, noSchema stands in, so the rows below are still built.
  const schema = withFallback(task ? taskSchema : vaultSchema, noSchema);
  const fields = entries.map(([key, value]) => propertyField(key, value, path, schema));
  const keys = entries.map(([key]) => key);
  // The omitted keys are left out of the drawn rows and the count only. The full `fields` and
  // `keys` still hold them, so the row for a new property finds their values and a task doesn't
  // list them as unset.
  const shown = fields.filter(({ propKey }) => !omit.includes(propKey));
  const usualFold = startsFolded ? 'collapsed' : preferences.value.propertiesOpen;
  const fold = (expanded: boolean) => setPropertiesExpanded(path, expanded, 'pointer', usualFold);
  const startAdding = () => {
    setAdding(true);
    // isAdding alone already unfolds the note, but only while the row is open. Storing the fold as
    // well keeps the properties unfolded after the value is written or the row is cancelled.
    if (variant === 'note') fold(true);
  };
  const head = (
    <PropertiesHead withIcon={variant === 'panel'} count={shown.length} onAdd={editable ? startAdding : null} />
  );
  // Without fields no problem finds its value, so a panel that is only read shows the messages but
  // no buttons.
  const problemRows = <PropertyProblems problems={problems} fields={editable ? fields : []} onWrite={writes.set} />;
  const body = (
    <div class="orvu-props-body">
      {task && taskBand && <task.Band path={path} />}
      {[...shown, ...(task && editable ? unsetTaskFields(task, keys, path, schema) : [])].map((field) => (
        <PropertyRow
          key={field.propKey}
          {...field}
          editable={editable}
          onWrite={(value) => {
            // A write from one of the drawn rows closes the row for a new property, whatever the
            // outcome of the write.
            setAdding(false);
            return writes.set(field.propKey, value);
          }}
          onRemove={() => writes.remove(field.propKey)}
        />
      ))}
      {isAdding && (
        <AddPropertyRow
          {...{ path, schema, fields }}
          onWrite={(key, value) => {
            const isWritten = writes.set(key, value);
            // A refused write leaves the row open with what was typed. The same answer goes back
            // to the row, which uses it to tell whether it is over.
            setAdding(!isWritten);
            return isWritten;
          }}
          onCancel={() => setAdding(false)}
        />
      )}
    </div>
  );

  if (variant === 'panel') {
    return (
      <div class="orvu-props" data-variant="panel">
        {head}
        {body}
        <TagCloud tags={meta?.tags ?? []} />
        {problemRows}
        {message}
      </div>
    );
  }
  // An open row for a new property wins over the stored fold, so it is not hidden while in use. A
  // folded body is still drawn, but inert, as long as the note has fewer fields than
  // unfoldedLimit: 99 are drawn, 100 wait until they are unfolded.
  const expanded = isAdding || propertiesExpanded(path, usualFold);
  return (
    <div
      class="orvu-props"
      data-variant="note"
      data-collapsed={String(!expanded)}
      data-instant={String(foldedByKeyboard.value)}
    >
      <Twirl expanded={expanded} onToggle={() => fold(!expanded)} />
      {expanded ? (
        head
      ) : (
        <PropertySummary
          {...{ entries, schema }}
          isTask={task !== null}
          diagnostics={problems}
          onExpand={() => fold(true)}
        />
      )}
      <div class="orvu-props-fold" inert={!expanded}>
        {(expanded || fields.length < unfoldedLimit) && body}
      </div>
      {expanded && problemRows}
      {message}
    </div>
  );
}

function unsetTaskFields(
  task: PropertiesBand,
  keys: readonly string[],
  path: string,
  schema: PropertySchema,
): PropertyField[] {
  // What counts is whether the note has the key, not whether it has a value: a key with an empty
  // value already has its row, and a second one would give two rows the same `key`.
  return task
    .vocabulary()
    .declared.filter(({ key }) => !keys.includes(key))
    .map((declared) => declaredKeyRow(declared, path, schema));
}

function PropertiesHead({ withIcon, count, onAdd }: { withIcon: boolean; count: number; onAdd: (() => void) | null }) {
  return (
    <div class="orvu-props-head">
      {withIcon && <Icon name="sliders-horizontal" />}
      <span>Properties</span>
      <span class="orvu-badge mod-count orvu-tnum">{count}</span>
      <span class="orvu-spacer" />
      {onAdd && <IconButton icon="plus" label="Add property" onClick={onAdd} />}
    </div>
  );
}

function Twirl({ expanded, onToggle }: { expanded: boolean; onToggle: () => void }) {
  const label = expanded ? 'Collapse properties' : 'Expand properties';
  return (
    <button
      type="button"
      class="orvu-props-twirl"
      aria-expanded={expanded}
      aria-label={label}
      title={label}
      onClick={onToggle}
    >
      <Icon name="chevron-right" size={14} />
    </button>
  );
}
