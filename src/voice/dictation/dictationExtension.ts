import type { Extension } from '@codemirror/state';
import { correctionListener } from './corrections';
import { dictationFocusHandlers, followFocus, installDictation } from './dictation';
import { dictationPartialField } from './partialText';

/** Makes a note editor a place that dictated text can land in. */
export function dictationExtension(): Extension {
  installDictation();
  return [dictationPartialField, correctionListener, dictationFocusHandlers, followFocus];
}
