/** Averages and reputations as the page's language writes them: "4.6", or "4,6". */
let language: string | undefined;
/** To make one takes longer than all that a feed has to write. */
let format: Intl.NumberFormat | undefined;

export function tenths(value: number): string {
  const { lang } = document.documentElement;
  if (!format || lang !== language)
    format = new Intl.NumberFormat(lang || "en", { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  language = lang;
  return format.format(value);
}
