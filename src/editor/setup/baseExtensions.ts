import { autocompletion, closeBrackets, closeBracketsKeymap } from '@codemirror/autocomplete';
import { defaultKeymap, history, historyKeymap, indentWithTab } from '@codemirror/commands';
import { indentOnInput } from '@codemirror/language';
import { search, searchKeymap } from '@codemirror/search';
import { EditorState, type Extension } from '@codemirror/state';
import { drawSelection, dropCursor, EditorView, keymap } from '@codemirror/view';
import { createFindPanel } from '../find/FindPanel';
import { androidKeyboard } from '../input/androidKeyboard';
import { keepFileCharacters } from '../input/fileCharacters';
import { stepOverClosers } from '../input/stepOverClosers';
import { typeOver } from '../input/typeOver';
import { historyCompartment } from './compartments';
import { popupSpace } from './popupSpace';
import { restingCaret } from './restingCaret';
import { showSpecialChars } from './specialChars';
import { tabFocus } from './tabFocus';

/** The editor's own undo history and its keys: what `historyCompartment` holds unless a shared history undoes. */
export function localHistoryExtensions(): Extension {
  return [history(), keymap.of(historyKeymap)];
}

/** Whoever writes above the on-screen keyboard sees the next line, too. */
const roomBelowCaret = EditorView.scrollMargins.of(({ defaultLineHeight }) => ({ bottom: defaultLineHeight }));

/** What every text editor has, whatever it edits. For the order of transaction filters, see `noteExtensions`. */
export function baseExtensions(): Extension {
  return [
    EditorState.lineSeparator.of('\n'),
    keepFileCharacters(),
    historyCompartment.of(localHistoryExtensions()),
    EditorView.lineWrapping,
    drawSelection(),
    restingCaret,
    roomBelowCaret,
    dropCursor(),
    typeOver,
    androidKeyboard,
    showSpecialChars(),
    indentOnInput(),
    closeBrackets(),
    stepOverClosers,
    EditorState.allowMultipleSelections.of(true),
    autocompletion({ closeOnBlur: false, icons: false }),
    popupSpace,
    tabFocus,
    search({ top: true, literal: true, createPanel: createFindPanel }),
    keymap.of([...closeBracketsKeymap, ...defaultKeymap, ...searchKeymap, indentWithTab]),
  ];
}
