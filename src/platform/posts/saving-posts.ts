/** Keeps posts on the device and lets them go again, with their videos where the device has room for those. A post's menu offers it. */
import { codeOf } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { LabelKey } from "../../localization/texts";
import type { pShare } from "../../payloads/shown-post";

/** Milliseconds between two looks at a download. */
const LOOK = 500;

export async function savePost(app: Application, post: pShare): Promise<void> {
  const hasMedia = app.savesupported();
  if (hasMedia && post.itisvideo()) {
    const withVideo = await app.nav.api.ask("downloadMedia", { item: "post", obj: post });
    if (withVideo === undefined) return;
    if (withVideo) return saveVideo(app, post);
  }
  try {
    await app.sdk.localshares.saveShare(post, { hasMedia });
    tellSaved(app, "postsaved", "gotosaved2");
  } catch (error) {
    explain(app, error);
  }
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
  const { localization, sdk, widgets } = app;
  const { e } = localization;
  const look = async () => {
    const done = await sdk.localshares.videoDlProgress(post.txid);
    if (done) widgets.topPreloader2(Math.min(done * 100, 99), e("downloadingVideo"));
  };
  const follow = setInterval(() => void look(), LOOK);
  try {
    await sdk.localshares.saveShare(post, { resolutionId });
    tellSaved(app, "successdownloaded", "gotosaved");
  } catch (error) {
    explain(app, error);
  } finally {
    clearInterval(follow);
    widgets.topPreloader2(100);
  }
}

export async function forgetPost({ sdk, widgets }: Application, { txid }: pShare): Promise<void> {
  await sdk.localshares.deleteShare(txid);
  widgets.successCheck();
}

function tellSaved({ localization, nav, widgets }: Application, said: LabelKey, way: LabelKey): void {
  const { e } = localization;
  const open = () => nav.api.load({ href: "index?r=saved", history: true, handler: true }).catch(() => {});
  widgets.sitemessage(e(said as "postsaved"), { action: { text: e(way as "gotosaved"), do: open } });
}

function explain({ localization, platform, widgets }: Application, error: unknown): void {
  // Whoever has stopped it knows
  if (codeOf(error) === "paused") return;
  if (codeOf(error) === "storage") widgets.sitemessage(localization.e("noRoomToSave"));
  else platform.errorHandler(error);
}
