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
  readonly reason?: "changeUserName";
  /** Runs once the name is known to be free, before anything is sent. */
  readonly presave?: () => Promise<void>;
  /** Stays where it is after saving. */
  readonly reloadOnly?: boolean;
}
