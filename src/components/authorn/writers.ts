/**
 * Dates and numbers as the reader's language writes them. To make a writer takes longer than all that the page has to
 * write, so each is kept.
 */
export interface Writers {
  readonly month: Intl.DateTimeFormat;
  readonly day: Intl.DateTimeFormat;
  readonly whole: Intl.NumberFormat;
  readonly decimal: Intl.NumberFormat;
}

const known = new Map<string, Writers>();

export function writersFor(language: string): Writers {
  let writers = known.get(language);
  if (!writers) {
    writers = {
      month: new Intl.DateTimeFormat(language, { month: "long", year: "numeric" }),
      day: new Intl.DateTimeFormat(language, { dateStyle: "long" }),
      whole: new Intl.NumberFormat(language),
      decimal: new Intl.NumberFormat(language, { minimumFractionDigits: 1, maximumFractionDigits: 1 }),
    };
    known.set(language, writers);
  }
  return writers;
}
