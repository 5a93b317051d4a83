/*
 * Sets out the limits, choices and labels of a person's dictation settings, with two small lookups
 * over them. The entry types are drawn from the settings record itself, so they follow it when its
 * lists change shape. The limits are plain numbers here; nothing in these lines enforces them.
 */
import type { AppKind, DictationStyle, VoicePersonSettings } from '../../bridge/records/voice';

export type DictionaryEntry = VoicePersonSettings['dictionary'][number];
export type VoiceSnippet = VoicePersonSettings['snippets'][number];
/**
 * A custom style is the part of DictationStyle that isn't a string, so a list of choices needs a
 * word of its own for it.
 */
export type StyleChoice = Extract<DictationStyle, string> | 'custom';

/** The most entries of a dictionary. The limits below count characters. */
export const dictionaryLimit = 2000;
export const dictionaryWordMax = 60;
export const snippetSayMax = 60;
export const snippetInsertMax = 4000;
export const customStyleMax = 500;

export const appKinds: readonly AppKind[] = ['messages', 'work-chat', 'email', 'documents', 'code', 'other'];

export const appKindLabels: Readonly<Record<AppKind, string>> = {
  messages: 'Messages',
  'work-chat': 'Work chat',
  email: 'Email',
  documents: 'Documents and notes',
  code: 'Code',
  other: 'Other',
};

export const styleChoices: readonly StyleChoice[] = ['formal', 'casual', 'very-casual', 'as-spoken', 'custom'];

export const styleLabels: Readonly<Record<StyleChoice, string>> = {
  formal: 'Formal',
  casual: 'Casual',
  'very-casual': 'Very casual',
  'as-spoken': 'As spoken',
  custom: 'Custom…',
};

/** What the choice list shows for a style. */
export function styleChoice(style: DictationStyle): StyleChoice {
  return typeof style === 'string' ? style : 'custom';
}

/** Words are the same whatever their case. */
export function hasWord(dictionary: readonly DictionaryEntry[], sought: string): boolean {
  // Only case is levelled: "Anna" finds "anna", but "anna " with a space after it does not.
  return dictionary.some(({ word }) => word.toLowerCase() === sought.toLowerCase());
}
