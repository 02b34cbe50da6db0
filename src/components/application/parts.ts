/**
 * What the application page and its ratings and reviews ask of each other. The page has the bar with the way back, the
 * app's name and the menu; below it stands one view, and the app's frame rests beneath while it isn't "app".
 */
import type { KnownApp } from "../../apps/host-contract";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { Template } from "../../ui/html";

/** In the order in which they lie behind each other. */
export const VIEWS = ["app", "reviews", "rating"] as const;
export type View = (typeof VIEWS)[number];

/** The page, as `new Reviews(page)` gets it: one for each app that it shows. */
export interface ReviewedPage {
  readonly screen: Screen<"application">;
  readonly application: KnownApp;
  /** The author's address. */
  readonly author: string;
  /** Closes when the page shows another app, or none. */
  readonly scope: Scope;
  readonly view: View;
  /** Another window stands over it. */
  readonly isCovered: boolean;
  /** Draws the page with what the templates say now. */
  draw(): void;
  /** `focus`: a selector of what gets it there in place of the heading. */
  show(view: View, focus?: string): void;
}

export interface ReviewsOfApp {
  /** Whether the chain knows the app; without it nothing of all this is shown. Settles once, and never fails. */
  hasReviewsSupport(): Promise<boolean>;
  /** Scores and comments, before the install view and before the reviews. Never fails. */
  load(): Promise<void>;
  /** A taste of the reviews, below the button that installs the app. */
  preview(): Template;
  /** What stands in `.app-body` in the views "reviews" and "rating". */
  reviews(): Template;
  rating(): Template;
  /** Two seconds after a frame was drawn: asks who comes back whether they like the app. */
  prompt(): Promise<void>;
}
