import { vaultStore } from '../../bridge/vaultStore';
import { todayIso } from '../../shared/dates/days';
import { cutToBytes } from '../../shared/text/fileTitles';
import { toastIfFails } from '../../shared/toast/toast';
import { openNote } from '../../state/navigate';
import { preferences } from '../../state/settings/preferences';
import { wikilinkTo } from '../../state/vault/linkTargets';
import type { AskState } from './ask';

function freeAnswerPath(question: string): string {
  const words = question.replace(/[\\/:*?"<>|#^[\]]/g, '').match(/\S+/g) ?? [];
  const name = cutToBytes(`Ask ${todayIso()} ${words.slice(0, 5).join(' ')}`, 200);
  const stem = `${preferences.peek().meetingsFolder}/${name}`;
  let path = `${stem}.md`;
  for (let number = 2; vaultStore().exists(path); number++) path = `${stem} (${number}).md`;
  return path;
}

/** Unlike in the sheet, minutes go on past the hour. */
function sourceLine({ path, t }: AskState['citations'][number]): string {
  const seconds = String(Math.floor(t % 60)).padStart(2, '0');
  return `- ${wikilinkTo(path)} @ ${Math.floor(t / 60)}:${seconds}\n`;
}

/** Writes question, answer and sources into a new note among the meetings, and opens it. A failure is toasted. */
export function saveAnswerAsNote({ question, answer, citations }: AskState): void {
  const sources = citations.length > 0 ? `\n## Sources\n\n${citations.map(sourceLine).join('')}` : '';
  toastIfFails(() => {
    const path = freeAnswerPath(question);
    vaultStore().write(path, `# ${question}\n\n${answer.trim()}\n${sources}`, '');
    openNote(path);
  });
}
