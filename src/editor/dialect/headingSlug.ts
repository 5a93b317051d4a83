/**
 * The name by which links reach a heading, and its `id` in rendered notes: letters and digits of any script in lower
 * case, joined by "-" where blanks, "-" or "_" stood between them. Other signs vanish.
 */
export function headingSlug(text: string): string {
  const words = text.toLowerCase().replace(/[^\p{L}\p{N}\s_-]/gu, '');
  return (
    words
      .split(/[\s_-]+/)
      .filter(Boolean)
      .join('-') || 'section'
  );
}
