import { IconButton } from '../../shared/controls/IconButton';

interface MailIconButtonProps {
  readonly label: string;
  readonly icon: string;
  readonly onClick: (button: HTMLElement) => void;
}

/** Hands over its element, for menus and pickers to open at. The press never reaches the row that it stands in. */
export function MailIconButton({ label, icon, onClick }: MailIconButtonProps) {
  const press = (event: MouseEvent) => {
    event.stopPropagation();
    if (event.currentTarget instanceof HTMLElement) onClick(event.currentTarget);
  };
  return <IconButton icon={icon} label={label} size={16} onClick={press} />;
}
