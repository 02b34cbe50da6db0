/**
 * The looks of a button; see the kit. A screen has one `strong` at most, `accent` is for coins that leave the wallet. That one and `danger` take
 * only presses that were meant for them: see `deliberate.ts`.
 */
export type ButtonKind = "" | "strong" | "accent" | "plain" | "danger";

export function buttonClass(kind: ButtonKind = ""): string {
  return kind ? `button button-${kind}` : "button";
}
