import { useMemo } from 'preact/hooks';
import { inputDraft, setInputDraft } from '../../state/inputDrafts';

/** What is typed into a field. It is there again after the page was left. */
export interface TypedText {
  value: string;
}

function keptText(key: string): TypedText {
  return {
    get value() {
      return inputDraft(key);
    },
    set value(text) {
      setInputDraft(key, text);
    },
  };
}

/** The two fields of a row that adds to a list. */
export function useAddRow(list: string) {
  return useMemo(() => {
    const name = keptText(`${list}:name`);
    const text = keptText(`${list}:text`);

    /** Empties the fields at once. Unless the save goes through, their text returns where nothing new was typed. */
    async function submit(save: (name: string, text: string) => Promise<boolean>): Promise<void> {
      const typed = [name.value, text.value] as const;
      name.value = '';
      text.value = '';
      const isSaved = await save(typed[0].trim(), typed[1]);
      if (!isSaved && name.value === '' && text.value === '') [name.value, text.value] = typed;
    }

    return { name, text, submit };
  }, [list]);
}
