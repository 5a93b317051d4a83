/** Words times in one form. Making a formatter takes far longer than using one, and lists format while they scroll. */
export function dateFormatter(
  locale: string | undefined,
  options: Intl.DateTimeFormatOptions,
): (time: number) => string {
  let format: Intl.DateTimeFormat | undefined;
  return (time) => {
    format ??= new Intl.DateTimeFormat(locale, options);
    // The date of a mail is whatever its sender wrote.
    return Number.isNaN(new Date(time).getTime()) ? '' : format.format(time);
  };
}

/** Hours and minutes, as the reader's language has them. */
export const timeOfDay = dateFormatter(undefined, { hour: '2-digit', minute: '2-digit' });
