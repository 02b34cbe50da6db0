import type { PermissionQuestion } from "../../apps/questions";

declare module "../../frame/load-record" {
  interface ScreenData {
    requestpermission: PermissionQuestion;
  }
  interface ScreenAnswers {
    /** Missing if the person has closed the window. */
    requestpermission: "granted" | "once" | "forbid";
  }
}
