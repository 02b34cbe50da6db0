/** What comes once the first screen stands and loads in peace. */
import { loadArticleCode } from "../cards/late-article";
import { loadIcons } from "../ui/html";
import type { CorvellaApplication } from "./application";
import { followKeyboard } from "./keyboard";
import { registerWorker } from "./request-worker";

/**
 * Loads what the next presses need: texts and icons of other screens, and the code for following, for blocking and for
 * the buttons below posts. What can't be loaded now is loaded when it is needed.
 */
export function loadRest(app: CorvellaApplication): void {
  const { api, localization, meta, platform, relativeTimes, shell } = app;
  void localization.more("interface").catch(() => {});
  void loadIcons().catch(() => {});
  void platform.api.prepare().catch(() => {});
  void import("../platform/posts/post-deeds").catch(() => {});
  void prepareSaved(app).catch(() => {});
  // Nodes are looked at before somebody needs them
  const direct = api.get.direct();
  if (direct?.localnodes) void direct.api.actualping();
  relativeTimes.prepare();
  if (app.shell.kind !== "phone") followKeyboard(app);
  void registerWorker(app);
  if (meta.invitesToApps && shell.kind === "web")
    void import("../platform/session/invitations").then(({ invite }) => invite(app)).catch(() => {});
}

/** Saved posts are there for when the network is gone. Then their code can't come any more. */
async function prepareSaved({ sdk: { localshares, node } }: CorvellaApplication): Promise<void> {
  const feed = import("../components/lenta/saved-posts");
  await Promise.all([feed, localshares.canPause(), node.shares.getsavedbyids({})]);
  // There may be long reads among them
  if ((await localshares.getShareIds()).length > 0) await loadArticleCode();
}
