/** What fields of every form say at their own place. */
export const texts = () => ({
  fieldMissing: "Please fill this in",
  fieldMissingChoice: "Please choose one",
  fieldMissingTick: "This has to be on to go on",
  fieldNumber: "Please write a number, such as 12.5",
  fieldWholeNumber: "Please write a whole number",
  fieldUnclear: ({ whole, parts }: { whole: string; parts: string }) =>
    `The comma can mean ${whole} or ${parts}. Please write the one you mean`,
  fieldMost: (most: string) => `Changed to ${most}, the most that is possible`,
  fieldLeast: (least: string) => `Changed to ${least}, the least that is possible`,
  fieldTooLittle: (least: string) => `At least ${least}`,
  fieldRounded: (decimals: number) => `Rounded to ${decimals} decimals`,
  fieldRoundedWhole: "Rounded to a whole number",
  fieldLong: (most: number) => `At most ${most} characters, please`,
  fieldSign: (sign: string) => `Please leave out “${sign}”`,
  fieldNickname: "Only the letters a to z, digits and _, without spaces",
  fieldEmail: "An email address looks like name@example.com",
  fieldLink: "A link looks like https://example.com",
  fieldPhone: "Please write a phone number",
  fieldFile: (endings: string) => `Please choose a file that ends in ${endings}, of at most 30 MB`,
  fieldShow: "Show what is written",
  fieldTreeSearch: "Search",
  fieldTreeGroup: (name: string) => `What is in ${name}`,
  fieldStrengthSimple: "Easy to guess",
  fieldStrengthMedium: "Could be stronger",
  fieldStrengthStrong: "Strong",
  fieldStrengthSuper: "Very strong",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
