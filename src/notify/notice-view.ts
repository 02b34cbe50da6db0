/** What a notice says, to whom it is worth a word and a sound, and where it leads. The list and the pop-ups draw it. */
import { addressesIn } from "../base/addresses-in-text";
import { coinsOf, units } from "../base/amounts";
import { flb } from "../base/letters";
import { nl2space, shortened } from "../base/text";
import { parseUrl } from "../base/video-link";
import { authorHref } from "../cards/person";
import { postHref } from "../cards/post-body";
import type { Application } from "../frame/application";
import type { LoadRecord } from "../frame/load-record";
import type { pComment } from "../payloads/shown-comment";
import type { pShare } from "../payloads/shown-post";
import { emoji } from "../ui/emoji";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import type { IconName } from "../ui/icon-names";
import { kindOf, type Actor, type Notice } from "./notice";

export type NoticeHost = Pick<
  Application,
  | "localization"
  | "meta"
  | "mobileview"
  | "nav"
  | "reltime"
  | "platform"
  | "sdk"
  | "television"
  | "user"
  | "zeltdisable"
  | "zsdk"
>;

export interface NoticeView {
  /** Nobody for what the network itself says. */
  readonly who?: Actor | undefined;
  /** What it is about, and whether something was given. */
  readonly sign: IconName;
  readonly given?: boolean;
  /** Follows the name. */
  readonly says: Content;
  readonly stars?: number;
  readonly quote?: Content;
  /** What the quoted post holds beside its words. */
  readonly holds?: Content;
  /** The post that it is about. */
  readonly about?: Content;
  /** One stands beside the words, several in a row below them. */
  readonly pictures?: readonly string[];
  readonly href?: string;
  /** Over the page; without it the link opens a page. */
  readonly opens?: LoadRecord;
  readonly answers?: LoadRecord;
  readonly effect?: "donatehearts" | "paidsubscription";
}

/** Fewer coins are not worth a notice. */
const LEAST = 0.05;
const QUOTED = 180;
const ABOUT = 60;
/** As many as a post may be written with; the chain takes more. */
const PICTURES = 10;
/** Words that the application itself sends with coins. */
const THANKS: readonly unknown[] = ["a:donate", "a:reward", "a:a", "a:monetization"];
const SUBSCRIPTION = "a:subscription";

/** Nothing where there is nothing to say: for what didn't load, and for people whom the person has blocked. */
export function viewOf(notice: Notice, host: NoticeHost): NoticeView | undefined {
  const { comment, share, user, addrFrom, address, mesType, reason, upvoteVal } = notice;
  const { e } = host.localization;
  const kind = kindOf(notice);
  const isForAll = kind === "postfromprivate" || kind === "sharetessarine" || notice.cointype !== undefined;
  if (!isForAll && isBlocked(addrFrom ?? address, host)) return undefined;
  switch (kind) {
    case "transaction":
      return coinsView(notice, host);
    case "comment":
      return reason === "system"
        ? { sign: "info", says: html`<strong>${e("noticeOfSystem")}</strong>`, quote: notice.text ?? "" }
        : commentView(notice, host);
    case "cScore": {
      if (!comment || comment.deleted) return undefined;
      const isLike = Number(upvoteVal) > 0;
      return {
        who: user,
        sign: isLike ? "thumbs-up-fill" : "thumbs-down-fill",
        // The thumb says it to those who see it
        says: isLike ? said(e("upvoteCommentMessage")) : html`<span class="visually-hidden">${e("e13329")}</span>`,
        quote: wordsOf(comment),
        ...toPost(comment.postid, comment.id, comment.parentid),
      };
    }
    case "reshare": {
      const { shareReposted: reposted } = notice;
      if (!share || !reposted) return undefined;
      const about = postView(reposted, host);
      return {
        who: user,
        sign: "repeat",
        says: said(e("e13331")),
        ...postView(share, host),
        about: about.quote,
        ...toPost(share.txid),
      };
    }
    case "postfromprivate":
    case "sharetessarine":
      if (!share) return undefined;
      return {
        who: user,
        sign: "article",
        says: said(e("e13332")),
        // Streams and posts for paying readers stand out
        ...(kind === "postfromprivate" && (share.itisstream() || isPaid(share)) && { given: true }),
        ...postView(share, host),
        ...toNewPost(share, host),
      };
    case "message":
      return { who: user, sign: "chats-circle", says: said(e("e13345")), ...toAuthor(user) };
    case "event": {
      if (mesType === "subscribe" || mesType === "subscribePrivate")
        return { who: user, sign: "user-plus", says: said(e("subscribeUserMessage")), ...toAuthor(user) };
      if (mesType !== "upvoteShare" || !share) return undefined;
      const stars = Number(upvoteVal) || 0;
      const { quote: about, holds, pictures } = postView(share, host);
      return {
        who: user,
        sign: "star-fill",
        given: true,
        says: said(e(stars > 2 ? "upvoteShareMessage" : "downvoteShareMessage")),
        stars,
        about: holds ? html`${shortened(about, ABOUT)} ${holds}` : shortened(about, ABOUT),
        pictures: pictures.slice(0, 1),
        ...toPost(share.txid),
      };
    }
    default:
      return undefined;
  }
}

/** Whether the person wants to hear of such things when they happen. */
export function isWanted(notice: Notice, { sdk, user, zeltdisable }: NoticeHost): boolean {
  const { mesType, reason, upvoteVal, cointype, tx, amountall = 0 } = notice;
  const { win, transactions, comments, answers, commentScore, downvotes, upvotes, followers } = sdk.usersettings.meta;
  const isGood = Number(upvoteVal) > (kindOf(notice) === "cScore" ? 0 : 2);
  switch (kindOf(notice)) {
    case "transaction":
      if (zeltdisable || !tx) return false;
      if (cointype) return win.value === true;
      return (
        notice.address !== user.address.value &&
        transactions.value === true &&
        (amountall >= LEAST || tx.amount >= LEAST)
      );
    case "comment":
      return reason === "system" || (reason === "answer" || mesType === "answer" ? answers : comments).value === true;
    case "cScore":
      return commentScore.value === true && (isGood || downvotes.value === true);
    case "event":
      return (mesType === "upvoteShare" ? (isGood ? upvotes : downvotes) : followers).value === true;
    default:
      return true;
  }
}

/** What is worth a sound to those who look elsewhere. Smaller coins and what nobody sees are among it. */
export function isHeard(notice: Notice, host: NoticeHost): boolean {
  const { mesType, tx, share, comment, user, upvoteVal } = notice;
  const { win, transactions } = host.sdk.usersettings.meta;
  switch (kindOf(notice)) {
    case "transaction":
      if (!tx || host.zeltdisable) return false;
      return tx.coinbase
        ? win.value === true
        : notice.address !== host.user.address.value && transactions.value === true;
    case "comment":
    case "cScore":
      return comment !== undefined && user !== undefined && isWanted({ ...notice, upvoteVal: 1 }, host);
    case "event":
      if (mesType === "subscribe") return isWanted(notice, host);
      return mesType === "upvoteShare" && share !== undefined && Number(upvoteVal) > 2 && isWanted(notice, host);
    case "message":
      return true;
    default:
      return share !== undefined;
  }
}

function coinsView(
  notice: Notice,
  { localization, meta, mobileview, platform, user: me }: NoticeHost,
): NoticeView | undefined {
  const { amountall, tx, cointype, opmessage = "", user, address, txid = "" } = notice;
  const { e } = localization;
  if (!tx) return undefined;
  const amount = platform.mp.coin(amountall || tx.amount);
  const transaction: Pick<NoticeView, "href" | "opens"> = {
    href: `transactionview?stx=${encodeURIComponent(txid)}`,
    opens: { id: "transactionview", inWnd: true, essenseData: { txid, share: true } },
  };
  if (cointype) return { sign: "gift", says: e(`coinbaseSuccess${cointype}`, amount), ...transaction };
  if (address === me.address.value || !user?.name) return undefined;
  const coins = { who: user, given: true, ...transaction };
  if (opmessage === SUBSCRIPTION)
    return {
      ...coins,
      sign: "crown-simple",
      says: e("sentSubscription", amount),
      effect: "paidsubscription",
    };
  if (!THANKS.includes(opmessage))
    return { ...coins, sign: "zelt", says: e("userSent", amount), ...(opmessage && { quote: e("quoted", opmessage) }) };
  const thanks = { ...coins, sign: "zelt", effect: "donatehearts" } as const;
  if (opmessage === "a:donate") return { ...thanks, says: e("sentDonation", amount) };
  if (opmessage !== "a:monetization") return { ...thanks, says: e("userSent", amount) };
  const says = e("sentReward", amount);
  if (!meta.network.monetization) return { ...thanks, says };
  // On phones the hub doesn't have it
  const href = mobileview ? "earnings" : "userpage?id=earnings";
  return { ...thanks, says, href, opens: { href, inWnd: mobileview, history: true } };
}

function commentView(notice: Notice, host: NoticeHost): NoticeView | undefined {
  const { comment, user, donation, amount, reason, mesType, share, commentid = "", posttxid = "", parentid } = notice;
  const { e } = host.localization;
  if (!comment || !user) return undefined;
  const isAnswer = reason === "answer" || mesType === "answer";
  const coins = donation && amount ? coinsOf(units(Math.round(Number(amount)) || 0)) : undefined;
  const { opens, ...way } = toPost(posttxid || comment.postid, commentid, parentid);
  return {
    who: user,
    sign: "chat-circle-fill",
    says:
      coins === undefined
        ? said(e(isAnswer ? "e13338" : "e13337"))
        : html`${e("donated")} <strong class="amount">+${coins} ZELT</strong>`,
    ...(coins !== undefined && ({ given: true, effect: "donatehearts" } as const)),
    quote: wordsOf(comment),
    pictures: [...comment.images, ...(share ? postView(share, host).pictures : [])].slice(0, 1),
    ...way,
    opens,
    answers: toPost(posttxid || comment.postid, commentid, parentid, false).opens,
  };
}

/** Of posts for paying readers nobody else sees a word. */
function postView(post: pShare, host: NoticeHost) {
  const { localization } = host;
  if (isPaid(post)) return { quote: localization.e("fastmessagepaidsubscription_share"), holds: "", pictures: [] };
  const words = shortened(nl2space(post.renders.text()), QUOTED);
  const instead = post.repost ? localization.e("reposted") : "";
  return { quote: words || instead, holds: holdsOf(post, host), pictures: post.images.slice(0, PICTURES) };
}

/** "+ Video", or else "+ Images (3), Links (1), Tags (2)"; the empty text for a post of words alone. */
function holdsOf(post: pShare, { localization: { e } }: NoticeHost): Template | string {
  const { images, message, tags, url } = post;
  if (parseUrl(url).type)
    return html`+ <strong>${e(post.itisaudio() ? "audio" : "video")}</strong> ${icon("play-fill")}`;
  const counts = [
    [e("timages"), images.length],
    [e("tlinks"), typeof message === "string" ? addressesIn(message).length : 0],
    [e("e13280"), tags.length],
  ] as const;
  const kinds = counts.filter(([, count]) => count > 0).map(([name, count]) => `${flb(name)}\u00a0(${count})`);
  return kinds.length > 0 ? `+ ${kinds.join(", ")}` : "";
}

/** Only for paying readers, even in shells that sell no subscriptions. */
function isPaid(post: pShare): boolean {
  return post.visibility() === "paid";
}

function wordsOf(comment: pComment): Content {
  return comment.message ? comment.renders.preview(emoji) : nothing;
}

/** With a comment the post opens there; `isQuiet`: without beginning an answer. */
function toPost(txid: string, comment = "", parent = "", isQuiet = true): Required<Pick<NoticeView, "href" | "opens">> {
  const parentid = parent === "0" ? "" : parent;
  const place =
    comment && `&commentid=${encodeURIComponent(comment)}${parentid && `&parentid=${encodeURIComponent(parentid)}`}`;
  const href = postHref({ txid });
  const reply = { answerid: comment, parentid, ...(isQuiet && { noaction: true }) };
  return {
    href: href + place,
    opens: { id: "post", href, inWnd: true, history: true, essenseData: { share: txid, ...(comment && { reply }) } },
  };
}

/** Streams, and on televisions all videos, are watched among the others. */
function toNewPost(post: pShare, { television }: NoticeHost): Pick<NoticeView, "href" | "opens"> {
  if (!post.itisstream() && !(television && post.itisvideo())) return toPost(post.txid);
  const href = `index?video=1&v=${encodeURIComponent(post.txid)}`;
  return { href, opens: { href, history: true } };
}

function toAuthor(user: Actor | undefined): Pick<NoticeView, "href"> {
  return user ? { href: authorHref(user) } : {};
}

function isBlocked(address: string | undefined, { zsdk }: NoticeHost): boolean {
  return address !== undefined && zsdk.userInfo.getmy()?.relation(address, "blocking") !== undefined;
}

/** Without the colon that ends these texts in some languages: here a new line follows, not a quote. */
function said(words: string): string {
  return words.trim().replace(/\s*[:：]$/, "");
}
