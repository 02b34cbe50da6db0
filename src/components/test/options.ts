/**
 * What the editor of one's own profile is opened with:
 *
 *     const isSaved = await nav.api.ask("test", { reason: "changeUserName" });
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    test: ProfileEditorOptions;
  }
  interface ScreenAnswers {
    test: true;
  }
}

export interface ProfileEditorOptions {
  /** Signing up: only what a newcomer has to say. */
  readonly wizard?: boolean;
  /** Stands above the fields. */
  readonly caption?: string;
  /** Why somebody has to write here now. */
  readonly reason?: "changeUserName";
  /** A place of the opener's own for the buttons that save and cancel. */
  readonly panel?: HTMLElement;
  /** Gets the editor's functions as soon as it stands, for buttons of the opener's own. */
  readonly events?: (events: ProfileEditorEvents) => void;
  /** Runs once the name is known to be free, before anything is sent. If it answers false, nothing is sent. */
  readonly presave?: () => Promise<boolean>;
  /** Runs once the profile is on its way. */
  readonly presuccess?: () => Promise<void>;
  /** Stays where it is after saving. */
  readonly reloadOnly?: boolean;
}

export interface ProfileEditorEvents {
  save(): Promise<void>;
  /** Shows the profile again as it is. */
  cancel(): void;
  signout(): Promise<void>;
}
