/*
 * Lays out the marks for a set of task statuses and for priority levels 0 to 4 in one row, so that
 * they can be compared.
 */
import { statusGlyph } from '../../../../src/state/tasks/taskGlyphs';
import { emptyTaskVocabulary } from '../../../../src/state/tasks/taskVocabulary';
import { PriorityMark, StatusMark } from '../../../../src/tasks/marks/Marks';
import type { GallerySection } from '../section';

export const taskMarkSections: readonly GallerySection[] = [{ title: 'Tasks: status and priority', Samples: Marks }];

/**
 * Glyphs are looked up against this whole vocabulary. 'cancelled' counts as completed just as
 * 'done' does, so the two can be told apart here.
 */
const vocabulary = {
  ...emptyTaskVocabulary,
  status: ['backlog', 'todo', 'in-progress', 'review', 'done', 'cancelled'],
  completed: ['done', 'cancelled'],
};

function Marks() {
  return (
    <div class="gallery-row">
      {vocabulary.status.map((status) => (
        <StatusMark key={status} glyph={statusGlyph(status, vocabulary)} />
      ))}
      {[0, 1, 2, 3, 4].map((level) => (
        <PriorityMark key={level} level={level} />
      ))}
    </div>
  );
}
