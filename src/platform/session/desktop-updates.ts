/** The desktop's shell finds new releases of itself. Here people are asked whether they want them now. */
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { os } from "../../page/device";

declare module "../../page/desktop-channels" {
  interface Channels {
    "updater-message": { heard: UpdaterMessage | undefined };
    quitAndInstall: { told: undefined };
  }
}

type App = Pick<Application, "localization" | "meta" | "shell" | "widgets">;

interface UpdaterMessage {
  readonly type?: "info" | "error";
  readonly msg?: string;
  readonly linux?: boolean;
  readonly macos?: boolean;
  readonly silent?: boolean;
}

const DAY = 86_400_000;

export function offerDesktopUpdates(app: App, scope: Scope): void {
  const { channels } = app.shell;
  if (!channels) return;
  const { e } = app.localization;
  let isAsking = false;

  const offer = async (text: "e13347" | "e13349", accept: () => void): Promise<void> => {
    if (isAsking) return;
    isAsking = true;
    const wants = await app.widgets.ask(e(text), { btn1text: e("dyes"), btn2text: e("e13348") });
    isAsking = false;
    if (wants) accept();
    else scope.timeout(() => void offer(text, accept), DAY);
  };

  scope.own(
    channels.listen("updater-message", (message) => {
      const { type, msg, linux, macos, silent } = message ?? {};
      if (type !== "info") return;
      if (msg === "update-downloaded")
        return void offer("e13347", () => {
          app.widgets.globalpreloader(true);
          channels.send("quitAndInstall", undefined);
        });
      if (msg !== "update-available" || (!linux && !macos)) return;
      if (linux && silent) {
        for (const mark of document.querySelectorAll<HTMLElement>(".app-update-available")) mark.hidden = false;
        return;
      }
      const page = app.meta.applications?.ui?.[os() ?? ""]?.github?.page;
      if (page) void offer("e13349", () => window.open(page, "_blank", "noopener"));
    }),
  );
}
