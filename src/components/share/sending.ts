/** Brings a post to the chain, with all that has to be true before. */
import { codeOf } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import { waitPromise } from "../../base/wait";
import type { LabelKey } from "../../localization/texts";
import type { Screen } from "../../frame/screen";
import type { Share } from "../../payloads/share";
import { publish, publishChange } from "../../platform/posts/publishing";

/** Why a post can't go as it stands, by what its `validation` answers. */
const PROBLEMS: Readonly<Record<string, LabelKey>> = {
  message: "emptymessage",
  videocaption: "entervideocaption",
  url: "e13164",
  ntime1: "emptyntime1",
  tags: "emptytags",
  zelt_commerce_tag: "zelt_commerce_tag_share_error",
};

/** So many milliseconds a live stream waits for its chat room. */
const CHAT = 5000;

interface Sending {
  /** Under this id a new post is published once, however often and from however many tabs it is sent. */
  readonly order: string;
  /** The writer's address, whoever is signed in when the post can go. */
  readonly author: string;
  /** The `shash` of the published post. If the post still has it there is nothing to send. */
  readonly hash?: string | undefined;
}

type Around = Pick<Screen<"share">, "app" | "e" | "Logger" | "localization" | "platform" | "sdk" | "widgets" | "zsdk">;

/** Answers why the post wasn't sent; the empty text once the queue has it. */
export async function sendPost(screen: Around, post: Share, { order, author, hash }: Sending): Promise<string> {
  const { app, e, Logger, localization, platform, sdk, widgets, zsdk } = screen;
  const say = (key: LabelKey) => e(key as "emptytags");
  const wrong = post.validation();
  if (wrong) return say(PROBLEMS[wrong] ?? "emptymessage");
  Logger.info({ actionId: "POST_CREATED" });
  if (sdk.user.reputationBlockedMe()) return say("lockedaccount");
  if (hash !== undefined && hash === post.shash()) return say("e13163");
  if (post.repost.v) {
    await sdk.node.shares.getbyid(post.repost.v).catch(() => []);
    if (zsdk.share.get(post.repost.v)?.address === author) return say("repostyourown");
  }
  post.language.set(localization.key);
  if (post.itisstream() && !post.aliasid) post.settings.c ||= await streamRoom(screen, post);
  await post.uploadImages(sdk.imageUploader.upload).catch(() => {});
  if (post.checkloaded()) return say("imageerror");
  if (post.hasexchangetag()) {
    post.repost.set("");
    post.url.set("");
  }
  if (post.hasexchangetag() || post.repost.v) post.settings.f = "0";
  const failed = (code: unknown) => platform.errorHandlerSimple(code) || e("e13230");
  try {
    if (post.aliasid) {
      await publishChange(app, post, author);
      return "";
    }
    const { outcome, act } = await publish(app, { id: order, payload: post, author });
    if (act?.currentState === "actions_checkFail")
      widgets.dialog({ html: e("info_actions_checkFail"), btn1text: e("ok"), class: "one" });
    if (outcome.status === "sent" && post.delayed())
      Logger.info({ actionId: "POST_CREATED_SUCCESS", actionValue: outcome.txid });
    return "";
  } catch (error) {
    return failed(codeOf(error));
  }
}

/** Makes the chat room for a live stream's viewers. Without a chat the stream goes without one. */
async function streamRoom({ platform }: Pick<Around, "platform">, { message }: Share): Promise<string> {
  const room = platform.matrixchat.createStreamRoom?.(makeid(message.v !== "")).catch(() => "");
  return (await Promise.race([room, waitPromise(CHAT)])) ?? "";
}
