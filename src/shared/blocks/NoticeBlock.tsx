import type { ComponentChildren } from 'preact';
import { Icon } from '../icons/Icon';

export interface NoticeBlockProps {
  readonly icon: string;
  readonly title: string;
  readonly body?: ComponentChildren;
  readonly actions?: ComponentChildren;
  readonly class?: string;
}

/** Stands where a screen has nothing to show: what is so, why, and at most one way on. */
export function NoticeBlock({ icon, title, body, actions, class: extraClass }: NoticeBlockProps) {
  return (
    <div class={extraClass ? `orvu-empty ${extraClass}` : 'orvu-empty'}>
      <Icon name={icon} size={24} />
      <p class="orvu-empty-title">{title}</p>
      {body && <p class="orvu-empty-body">{body}</p>}
      {actions && <div class="orvu-empty-actions">{actions}</div>}
    </div>
  );
}
