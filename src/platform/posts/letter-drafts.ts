/** Letters to the makers, kept until their mail server has taken them: one for each account and form. */
import type { DraftKind } from "./kept-drafts";

export const LETTERS: DraftKind = { screen: "support", item: "letter ", changed: new Map() };
