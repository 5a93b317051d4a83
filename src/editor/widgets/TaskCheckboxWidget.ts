import { WidgetType } from '@codemirror/view';

/** The check box of a task line. The editor's pointer handlers write its mark. */
export class TaskCheckboxWidget extends WidgetType {
  constructor(private readonly checked: boolean) {
    super();
  }

  override eq(other: TaskCheckboxWidget): boolean {
    return other.checked === this.checked;
  }

  toDOM(): HTMLElement {
    return document.createElement('input');
  }
}
