// @vitest-environment happy-dom
import { afterEach, expect, test } from "vitest";
import { tenths } from "./tenths";

afterEach(() => {
  document.documentElement.lang = "en";
});

test.each(["en", "de", "es", "fr", "it", "ko", "ru", "sr", "zh"])("as browsers write them: %s", (lang) => {
  document.documentElement.lang = lang;
  const { format } = new Intl.NumberFormat(lang, { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  for (const value of [0, 4.25, 4.35, -2.6, 12.34, 998.96, 1234.5]) expect(tenths(value)).toBe(format(value));
});
