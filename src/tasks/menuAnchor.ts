/** The bottom-left corner of the clicked button, for its menu. */
export function underButton({ currentTarget, clientX, clientY }: MouseEvent): Element | { x: number; y: number } {
  return currentTarget instanceof Element ? currentTarget : { x: clientX, y: clientY };
}
