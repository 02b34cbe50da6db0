/** Name and description of a film on a video server while somebody changes them. The film's id is the draft's name. */
import type { DraftKind } from "./kept-drafts";

export const FILMS: DraftKind = { screen: "editVideoDescription", item: "film ", changed: new Map() };
