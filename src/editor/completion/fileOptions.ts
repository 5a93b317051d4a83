/*
 * Turns completion results whose labels are paths into a list that shows the file name first and
 * the folder behind it. `showAsFiles` splits the matches of each path between the two parts; the
 * marks of the name reach the editor through `getMatch`, those of the folder travel on the option.
 * `fileOptionLook` draws the folder and leaves options without one as they are.
 */
import type { autocompletion, Completion, CompletionResult } from '@codemirror/autocomplete';
import { newElement } from '../../shared/html/newElement';
import { baseName, dirName } from '../../shared/pathParts';
import type { MatchedRange } from '../../shared/text/fuzzyScore';
import type { RankedCompletion } from './rankCompletions';

/** An option whose label is a path. The name is shown first, and the folder behind it. */
interface FileOption extends Completion {
  readonly folder: string;
  readonly folderMarks: readonly MatchedRange[];
}

/** Shows a result as files. */
export function showAsFiles(result: CompletionResult, ranked: readonly RankedCompletion[]): CompletionResult {
  const nameMarks = new Map<Completion, readonly MatchedRange[]>();
  const options = result.options.map((option, index): FileOption => {
    const { label } = option;
    // Paired by index, so `ranked` must have the order of `result.options`.
    const marks = ranked[index]?.marks ?? [];
    const folder = dirName(label);
    const file = { ...option, displayLabel: baseName(label), folder, folderMarks: cutRanges(marks, 0, folder.length) };
    // Without a slash `lastIndexOf` gives -1, and the name starts at 0.
    nameMarks.set(file, cutRanges(marks, label.lastIndexOf('/') + 1, label.length));
    return file;
  });
  return { ...result, options, getMatch: (option) => nameMarks.get(option)?.flat() ?? [] };
}

/** What lies in a part of the text, counted from its start. */
function cutRanges(ranges: readonly MatchedRange[], from: number, to: number): readonly MatchedRange[] {
  // With a name that starts at 6, the match [4, 8] becomes [0, 2]. One that lies wholly outside
  // ends up with start >= end and is dropped.
  return ranges
    .map(([start, end]): MatchedRange => [Math.max(start, from) - from, Math.min(end, to) - from])
    .filter(([start, end]) => start < end);
}

const isFileOption = (option: Completion): option is FileOption => 'folder' in option;

/** How the editor draws such options. */
export const fileOptionLook: Parameters<typeof autocompletion>[0] = {
  optionClass: (option) => (isFileOption(option) ? 'orvu-file-option' : ''),
  addToOptions: [{ position: 80, render: (option) => (isFileOption(option) ? folderElement(option) : null) }],
};

function folderElement({ folder, folderMarks }: FileOption): HTMLElement {
  const element = newElement('span', { className: 'cm-completionDetail' });
  // Marks must ascend without overlapping, or letters would appear twice.
  let shownTo = 0;
  for (const [start, end] of folderMarks) {
    const matched = newElement('span', { className: 'cm-completionMatchedText' }, folder.slice(start, end));
    element.append(folder.slice(shownTo, start), matched);
    shownTo = end;
  }
  element.append(folder.slice(shownTo));
  return element;
}
