/** People whose names match, as one row of cards above the posts that were found. */
import type { pUserInfo } from "../../payloads/shown-profile";

declare module "../../frame/load-record" {
  interface ScreenData {
    searchusers: FoundPeopleOptions;
  }
}

export interface FoundPeopleOptions {
  readonly value?: string;
  /** How many to ask for; 20 unless told otherwise. */
  readonly count?: number;
  /** People stand in a row that is swiped. */
  readonly horizontal?: boolean;
  /** Called before the people are shown, also if there is nobody. */
  readonly loaded?: (users: readonly pUserInfo[]) => void;
  /** The element that scrolls. */
  readonly window?: HTMLElement;
}
