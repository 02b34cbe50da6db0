/** The captcha. */
export const texts = () => ({
  e13109: "Please enter the words in the picture to receive Zeltcoin and continue",
  e13109lg: "Please enter the words in the picture to continue",
  e13109h: "Click on the hexagons to assemble the picture, then enter text from the resulting image",
  captchaTitle: "Are you a person?",
  captchaTile: (tile: number) => `Turn piece ${tile}`,
  e13110: "Enter words",
  e13118: "The words don't match",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
