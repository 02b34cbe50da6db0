/** Keeps posts on the device and lets them go again, with their film or sound where the device has room for it. A post's menu offers it. */
import { codeOf } from "../../base/coded-error";
import { loadArticleCode } from "../../cards/late-article";
import type { Application } from "../../frame/application";
import type { LabelKey } from "../../localization/texts";
import { isRecorded } from "../../payloads/post-kinds";
import type { pShare } from "../../payloads/shown-post";
import type { SavingOptions } from "../../video/saved-posts";

/** Milliseconds between two looks at a download. */
const LOOK = 500;
/** Of a hundred: a bar that can be seen before anything is here. */
const BEGUN = 4;

export async function savePost(app: Application, post: pShare): Promise<void> {
  const hasMedia = app.savesupported();
  // Only members can be asked. For visitors the download is a thing of its own
  if (hasMedia && isRecorded(post) && app.user.getstate() === 1) {
    const withVideo = await app.nav.api.ask("downloadMedia", { item: "post", obj: post });
    if (withVideo === undefined) return;
    if (withVideo) return saveVideo(app, post);
  }
  if (await keep(app, post, { hasMedia })) tellSaved(app, "postsaved", "gotosaved2");
}

/** Asks for the quality. A download that was stopped goes on in the one that it had. */
export async function saveVideo(app: Application, post: pShare): Promise<void> {
  const { localization, sdk, widgets } = app;
  const { e } = localization;
  if (await sdk.localshares.goOn(post.txid)) return;
  const half = await sdk.localshares.pausedQuality(post.txid);
  if (half !== undefined) return download(app, post, half);
  const { isLive, streamingPlaylists } = await sdk.localshares.details(post);
  const files = streamingPlaylists?.[0]?.files ?? [];
  if (isLive || files.length === 0)
    return void widgets.sitemessage(e(isLive ? "downloadAfterStream" : "waitForTranscoding"));
  widgets.menuDialog({
    header: e("selectQuality"),
    items: files.map(({ resolution }) => ({
      text: resolution.label,
      action: (done) => {
        done();
        void download(app, post, resolution.id);
      },
    })),
  });
}

async function download(app: Application, post: pShare, resolutionId: number): Promise<void> {
  if (await keep(app, post, { resolutionId })) tellSaved(app, "successdownloaded", "gotosaved");
}

/** Shows how far it has come as soon as it takes a while. Answers whether all of it is here. */
async function keep(app: Application, post: pShare, options: SavingOptions): Promise<boolean> {
  const { localization, sdk, widgets } = app;
  const { e } = localization;
  const look = async () => {
    const done = await sdk.localshares.videoDlProgress(post.txid);
    if (done !== undefined) widgets.topPreloader2(Math.min(Math.max(done * 100, BEGUN), 99), e("downloadingVideo"));
  };
  const follow = setInterval(() => void look(), LOOK);
  try {
    await sdk.localshares.saveShare(post, options);
    // Without a network the code that draws it can't come
    if (post.itisarticle()) void loadArticleCode().catch(() => {});
    return true;
  } catch (error) {
    // Another tab was quicker than this menu
    if (codeOf(error) === "Saved") return true;
    explain(app, error);
    return false;
  } finally {
    clearInterval(follow);
    widgets.topPreloader2(100);
  }
}

export async function forgetPost(app: Application, { txid }: pShare): Promise<void> {
  try {
    await app.sdk.localshares.deleteShare(txid);
    app.widgets.successCheck();
  } catch (error) {
    explain(app, error);
  }
}

function tellSaved({ localization, nav, widgets }: Application, said: LabelKey, way: LabelKey): void {
  const { e } = localization;
  const open = () => nav.api.load({ href: "index?r=saved", history: true, handler: true }).catch(() => {});
  widgets.sitemessage(e(said as "postsaved"), { action: { text: e(way as "gotosaved"), do: open } });
}

function explain({ localization, platform, widgets }: Application, error: unknown): void {
  const code = codeOf(error);
  // Whoever has stopped it knows, and whoever has begun it sees it
  if (code === "paused" || code === "saving") return;
  if (code === "storage") widgets.sitemessage(localization.e("noRoomToSave"));
  else if (code === "disk") widgets.sitemessage(localization.e("filesUnreachable"));
  else platform.errorHandler(error);
}
