/** Everything else that can be done with a post and its author. Only what works for this person, here and now, is listed. */
import { playerPage } from "../../base/peertube-link";
import { parseUrl } from "../../base/video-link";
import type { PostPlace } from "../../cards/host";
import { openPost } from "../../cards/post-opening";
import { postHref } from "../../cards/post-body";
import type { Application } from "../../frame/application";
import { siteOf } from "../../frame/links";
import type { LabelKey } from "../../localization/texts";
import { copycleartext } from "../../page/clipboard";
import { isRecorded } from "../../payloads/post-kinds";
import type { pShare } from "../../payloads/shown-post";
import type { IconName } from "../../ui/icon-names";
import type { MenuItem } from "../../ui/widgets";
import type { SavedState } from "../../video/saved-posts";
import { sendGift } from "./donation-dialog";
import { forgetPost, savePost, saveVideo } from "./saving-posts";

interface Opening {
  readonly post: pShare;
  readonly anchor: HTMLElement;
  readonly place: PostPlace;
  /** Whether it is kept on the device; nothing when nobody can say. */
  readonly kept: SavedState | undefined;
}

interface Item {
  readonly name: LabelKey;
  readonly sign: IconName;
  readonly if: boolean;
  readonly do: () => unknown;
  /** It can't be undone. */
  readonly isDanger?: boolean;
}

export function openPostMenu(app: Application, { post, anchor, place, kept }: Opening): void {
  const { localization, mobile, platform, widgets } = app;
  const { e } = localization;
  const menuItem = ({ name, sign, do: act, isDanger }: Item): MenuItem => ({
    text: e(name as "pin"),
    icon: sign,
    ...(isDanger && { class: "menu-danger" }),
    action: (done) => {
      mobile.vibration.small();
      done();
      // The menu is gone: nobody waits beside it
      void Promise.resolve(act()).catch((error: unknown) => platform.errorHandler(error));
    },
  });
  const items = itemsFor(app, { post, anchor, place, kept }).filter((item) => item.if);
  if (items.length > 0) widgets.menuDialog({ anchor, items: items.map(menuItem) });
  // With a removed one there is nothing left to do, unless it is somebody else's
  else widgets.sitemessage(e("postRemoved"));
}

function itemsFor(app: Application, { post, anchor, place, kept }: Opening): readonly Item[] {
  const { nav, platform, sdk, user, widgets, zsdk, localization } = app;
  const { txid, address, url } = post;
  const { e } = localization;
  const { api } = platform;
  const controls = platform.ui.postControls;
  const isMember = user.getstate() === 1;
  const isMine = isMember && address === user.address.value;
  const isOthers = isMember && !isMine;
  const { follows, blocked } = api.bond(address);
  const isPinned = zsdk.accSet.get(address)?.pin === txid;
  // Until the chain has it, it can't be changed
  const isOut = !post.temp && !post.relay && !post.deleted;
  const sure = (question: LabelKey) => widgets.ask(e(question as "pin"), { btn1text: e("dyes"), btn2text: e("dno") });
  const pin = async (question: LabelKey, pinned: string) => {
    if (await sure(question)) await sdk.user.accSetMy({ pin: pinned });
  };
  const film = parseUrl(url);
  const isOpen = sdk.node.shares.checkvisibility(post) === false;
  return [
    {
      name: "recommendations_menu_caption",
      sign: "info",
      if: sdk.recommendations.sharesinfo.has(txid) && Boolean(controls.why),
      do: () => controls.why?.(post),
    },
    { name: "opennewwindow", sign: "arrow-square-out", if: isOut, do: () => openElsewhere(app, post) },
    {
      name: "openOriginal",
      sign: "repeat",
      if: post.repost !== "",
      do: () => openPost(nav, postHref({ txid: post.repost })),
    },
    { name: "share", sign: "share-fat", if: isOut && Boolean(controls.share), do: () => controls.share?.(post, place) },
    {
      name: "liftUpThePost",
      sign: "lightning",
      if: isMember && isOut && Boolean(controls.boost) && !app.zeltdisable,
      do: () => controls.boost?.(post),
    },
    {
      name: "videoshare",
      sign: "link-simple",
      if: isOpen && Boolean(film.type),
      do: async () => {
        // Those of the network's own servers have a page that plays them
        if (await copycleartext(playerPage(siteOf(app.options), txid, url) || url))
          widgets.sitemessage(e("videoCopied"));
      },
    },
    {
      name: "addToCollection",
      sign: "stack",
      if: isMember && isOut,
      do: () => sdk.collections.addcontent(txid),
    },
    ...savingItems(app, { post, kept, isOpen }),
    { name: "pin", sign: "map-pin", if: isMine && isOut && !isPinned, do: () => pin("pinPostDialog", txid) },
    { name: "unpin", sign: "map-pin", if: isMine && isPinned, do: () => pin("unpinPostDialog", "") },
    {
      name: "editpost",
      sign: "pencil-simple",
      if: isMine && isOut && canEdit(post),
      do: () => editPost(app, post),
    },
    {
      name: "removepost",
      sign: "trash",
      if: isMine && isOut,
      isDanger: true,
      do: async () => {
        if (await sure("removePostDialog")) await sdk.node.shares.delete(txid);
      },
    },
    {
      name: "donate",
      sign: "hand-coins",
      if: isOthers && !app.zeltdisable,
      do: () => sendGift(app, address),
    },
    {
      name: "object_htls",
      sign: "lock-simple",
      // No screen gets such coins out again, so only where they are worth nothing
      if: app.test && isOthers && isOut && !app.zeltdisable,
      do: () => nav.api.ask("wallet", { api: true, action: "htls", htls: txid }),
    },
    {
      name: "startchat",
      sign: "chat-circle",
      if: isOthers && !blocked && !app.television && platform.matrixchat.startchat !== undefined,
      do: () => platform.matrixchat.startchat?.(address),
    },
    { name: "follow", sign: "user-plus", if: isOthers && !follows && !blocked, do: () => api.follow(address, anchor) },
    { name: "unfollow", sign: "user-minus", if: isOthers && follows, do: () => api.unfollow(address) },
    {
      name: "reportpost",
      sign: "flag",
      if: isOthers && isOut && Boolean(controls.complain),
      do: () => controls.complain?.(post),
    },
    { name: "blockuser", sign: "prohibit", if: isOthers && !blocked, do: () => api.block(address), isDanger: true },
    { name: "unblockuser", sign: "prohibit", if: isOthers && blocked, do: () => api.unblock(address) },
  ];
}

function savingItems(
  app: Application,
  { post, kept, isOpen }: Pick<Opening, "post" | "kept"> & { readonly isOpen: boolean },
): readonly Item[] {
  const isHere = kept === "saved" || kept === "paused";
  const isOut = !post.temp && !post.relay && !post.deleted;
  const canSave = isOut && isOpen && (kept === "cansave" || kept === "paused");
  const hasVideo = app.savesupported() && isRecorded(post);
  return [
    { name: "downloadVideo", sign: "download-simple", if: canSave && hasVideo, do: () => saveVideo(app, post) },
    { name: "savePost", sign: "bookmark-simple", if: canSave, do: () => savePost(app, post) },
    {
      name: hasVideo ? "deleteSavedVideo" : "deleteSavedPost",
      sign: "trash",
      if: isHere,
      do: () => forgetPost(app, post),
    },
  ];
}

/** A tab of its own; on phones the post's page, and from there the browser. */
async function openElsewhere({ mobileview, nav, options, shell }: Application, post: pShare): Promise<void> {
  const isFilm = post.itisvideo() && shell.kind !== "phone" && !mobileview;
  const path = isFilm ? `index?video=1&v=${post.txid}` : postHref(post);
  if (shell.kind === "phone" && nav.get.href() !== "post") {
    await nav.api.load({ href: path, history: true });
    return;
  }
  window.open(`${siteOf(options)}/${path}`, shell.kind === "phone" ? "_system" : "_blank", "noopener");
}

/** Articles have an editor of their own; those of its first version can't be changed any more. */
function canEdit(post: pShare): boolean {
  return !post.itisarticle() || Number(post.settings.version) >= 2;
}

/** In the composer, or in the editor of articles. */
export async function editPost({ nav, shell, zsdk }: Application, post: pShare): Promise<void> {
  const { txid } = post;
  // Saved by an older version, which kept pictures in place of their addresses: they would be published
  const isSaved = post.images.some((image) => image.startsWith("data:"));
  if (isSaved) await zsdk.share.load(txid, true);
  const share = await ((isSaved && zsdk.share.get(txid)) || post).alias();
  if (post.itisarticle()) {
    const history = shell.kind === "phone";
    await nav.api.load({ id: "articlev", inWnd: true, history, essenseData: { editing: share } });
    return;
  }
  const composer = nav.api.load({
    id: "share",
    inWnd: true,
    essenseData: { share, notClear: true, hash: share.shash(), post: () => void composer.then(({ close }) => close()) },
  });
  await composer;
}
