/** Brings an overlay to life. */
export function OpenButton({
  label,
  onOpen,
}: {
  readonly label: string;
  /**
   * Gets the button itself, even when the press lands on the label inside it.
   */
  readonly onOpen: (button: HTMLElement) => void;
}) {
  return (
    <button type="button" class="orvu-btn" onClick={(event) => onOpen(event.currentTarget)}>
      <span>{label}</span>
    </button>
  );
}
