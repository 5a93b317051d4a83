import { useSignal } from '@preact/signals';

/** The two fields of a row that adds to a list. */
export function useAddRow() {
  const name = useSignal('');
  const text = useSignal('');

  /** Empties the fields at once. Unless the save goes through, their text returns where nothing new was typed. */
  async function submit(save: (name: string, text: string) => Promise<boolean>): Promise<void> {
    const typed = [name.peek(), text.peek()] as const;
    name.value = '';
    text.value = '';
    const isSaved = await save(typed[0].trim(), typed[1]);
    if (!isSaved && name.peek() === '' && text.peek() === '') [name.value, text.value] = typed;
  }

  return { name, text, submit };
}
