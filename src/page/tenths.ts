/** Averages and reputations as the page's language writes them: "4.6", or "4,6". */

/** All our other languages write a comma. */
const WITH_POINT = /^(?:en|ko|zh|$)/;

export function tenths(value: number): string {
  const { lang } = document.documentElement;
  // The browser's own format takes so long to load that the first post would come later
  if (Math.abs(value) < 999) {
    const text = (Math.round(value * 10) / 10).toFixed(1);
    return WITH_POINT.test(lang) ? text : text.replace(".", ",");
  }
  return new Intl.NumberFormat(lang || "en", { minimumFractionDigits: 1, maximumFractionDigits: 1 }).format(value);
}
