/** Counts things by the rules of a language: English has two forms of a word, Russian three. The catalogues use it. */

type Forms = Readonly<Partial<Record<Intl.LDMLPluralRule, string>>> & { readonly other: string };

/** `counting("en")(3, { one: "star", other: "stars" })` is "3 stars". */
export function counting(language: string): (count: number, forms: Forms) => string {
  let rules: Intl.PluralRules | undefined;
  return (count, forms) => {
    rules ??= new Intl.PluralRules(language);
    return `${count} ${forms[rules.select(count)] ?? forms.other}`;
  };
}
