/** How each kind of activity looks in the log. */
import { coinsOf, units } from "../../base/amounts";
import { shortened } from "../../base/text";
import { allowedPicture } from "../../cards/allowed-picture";
import { authorHref, face, nameOf } from "../../cards/person";
import { pressedPost } from "../../cards/post-opening";
import { videoPicture } from "../../cards/post-link";
import { postHref } from "../../cards/post-body";
import { closedWords } from "../../cards/post-line";
import { averageOf } from "../../cards/post-figures";
import type { Screen } from "../../frame/screen";
import type { ActivityRecord, PersonInShort } from "../../net/wire/records";
import type { EssenseData } from "../../frame/load-record";
import type { pShare } from "../../payloads/shown-post";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { placed } from "../../ui/placed";
import { pictureAddress } from "../../ui/pictures";
import { decoded } from "../../payloads/article-text";
import { quotedPost, targetOf, valueOf, wordsOf } from "./meaning";
import type { Activity, CollectionActivity } from "./pages";

export interface RowHost extends Pick<Screen<"activities">, "app" | "e" | "nav" | "platform"> {
  openPost(href: string, options: EssenseData<"post">): void;
}

const LONGEST = 140;
/** Faces of people who were blocked at once. */
const FACES = 4;

/** Sentences with a place for somebody's name. */
type Deed = `activity${
  | "Transfer"
  | "Answer"
  | "Comment"
  | "Boost"
  | "Rating"
  | "Like"
  | "Dislike"
  | "Follow"
  | "Unfollow"
  | "Block"
  | "Unblock"}`;

export function row(activity: Activity, host: RowHost): Template {
  if (activity.txType === "collection") return collectionRow(activity, host);
  const { e } = host;
  const { txType, type, val = 0, multipleAddresses } = activity;
  switch (txType) {
    case 1:
      return personRow(activity, "hand-coins", "activityTransfer", host);
    case 204:
      return postRow(
        activity,
        { sign: "chat-circle-fill", deed: type === "answer" ? "activityAnswer" : "activityComment" },
        host,
      );
    case 208:
      return postRow(activity, { sign: "lightning-fill", isGiven: true, deed: "activityBoost" }, host);
    case 300: {
      const stars = html`<span
        class="stars"
        role="img"
        aria-label="${e("starsCount", Number(val))}"
        style="--rating: ${Number(val)}"
      ></span>`;
      return postRow(activity, { sign: "star-fill", isGiven: true, deed: "activityRating", below: stars }, host);
    }
    case 301: {
      const likes = Number(val) > 0;
      const deed = likes ? "activityLike" : "activityDislike";
      return postRow(activity, { sign: likes ? "thumbs-up-fill" : "thumbs-down-fill", deed }, host);
    }
    case 302:
    case 303:
      return personRow(activity, "user-check", "activityFollow", host);
    case 304:
      return personRow(activity, "user-minus", "activityUnfollow", host);
    case 305:
    case 306:
      return multipleAddresses
        ? peopleRow(activity, multipleAddresses, host)
        : personRow(activity, "prohibit", txType === 305 ? "activityBlock" : "activityUnblock", host);
    default:
      return html`<div hidden></div>`;
  }
}

/** Whether the log shows this kind of activity. */
export function isShown({ txType }: Activity): boolean {
  return txType === "collection" || [1, 204, 208, 300, 301, 302, 303, 304, 305, 306].includes(txType);
}

function time(activity: Activity, { app }: RowHost): string {
  return app.reltime(new Date(activity.time * 1000));
}

/** Names travel percent-encoded. */
const nameIn = ({ n }: PersonInShort) => decoded(n);

function picture(person: PersonInShort): Content {
  return face({ image: decoded(person.a), letter: Array.from(nameIn(person))[0]?.toUpperCase() ?? "U" });
}

const NOBODY: PersonInShort = { n: "", a: "" };

function faceOf(person: PersonInShort, sign: IconName, isGiven = false): Template {
  return html`<span class="notice-face ${isGiven ? "activity-given" : ""}"
    ><span class="avatar">${picture(person)}</span>${icon(sign)}</span
  >`;
}

interface PostRow {
  readonly sign: IconName;
  /** Stars and coins. */
  readonly isGiven?: boolean;
  readonly deed: Deed;
  readonly below?: Content;
}

function postRow(activity: ActivityRecord, { sign, isGiven, deed, below = nothing }: PostRow, host: RowHost): Template {
  const target = targetOf(activity);
  const person = activity.relatedContent?.account ?? NOBODY;
  const name = nameOf({ name: nameIn(person), address: activity.relatedContent?.address ?? "" });
  const { quote, image } = quoteOf(activity, host);
  const value = activity.txType === 204 || activity.txType === 208 ? valueOf(activity) : 0;
  const open = (event: MouseEvent) => {
    if (target && pressedPost(event, host.nav)) host.openPost(target.href, target.reply ? { reply: target.reply } : {});
  };
  return html`
    <a class="list-row" href="${target?.href ?? nothing}" @click=${open}>
      ${faceOf(person, sign, isGiven)}
      <span class="notice-text">
        <span>${placed((words) => host.e(deed, words), name, html`<strong>${name}</strong>`)}</span>
        ${below}${quote}
        <span class="note">${time(activity, host)}</span>
      </span>
      ${image ? html`<img class="notice-picture" src="${image}" alt="" loading="lazy" decoding="async" />` : nothing}
      ${value > 0 ? html`<span class="sum">${host.platform.mp.coin(coinsOf(units(value)))} ZELT</span>` : nothing}
    </a>
  `;
}

/**
 * What a row quotes of a post. Of one that is closed to the person it shows nothing, whatever they have given for it.
 */
function quoteOf(activity: ActivityRecord, { app, e }: RowHost): { readonly quote: Content; readonly image: string } {
  const id = quotedPost(activity);
  const post = id && app.zsdk.share.get(id);
  if (id && (!post || post.deleted || app.sdk.node.shares.checkvisibility(post)))
    return { quote: post ? html`<span class="note">${closedWords(post, e)}</span>` : nothing, image: "" };
  const { message, images } = wordsOf(activity);
  return {
    quote: message ? html`<q class="clamp" style="--lines: 1" dir="auto">${shortened(message, LONGEST)}</q>` : nothing,
    image: allowedPicture(images[0] ?? ""),
  };
}

/** A row about a person. A press leads to their page. */
function personRow(activity: ActivityRecord, sign: IconName, deed: Deed, host: RowHost): Template {
  const person = activity.account ?? activity.relatedContent?.account ?? NOBODY;
  const address = activity.relatedContent?.address ?? "";
  const name = nameOf({ name: nameIn(person), address });
  const href = authorHref({ address, clname: /^\w+$/.test(person.n) ? person.n : "" });
  const card = JSON.stringify({ id: "channel", essenseData: { id: address, openprofilebutton: true } });
  const link = html`<a href="${href}" mobilepreview="${card}"><strong>${name}</strong></a>`;
  return html`
    <div class="list-row">
      ${faceOf(person, sign, sign === "hand-coins")}
      <span class="notice-text">
        <span>${placed((words) => host.e(deed, words), name, link)}</span>
        <span class="note">${time(activity, host)}</span>
      </span>
    </div>
  `;
}

function peopleRow(
  activity: ActivityRecord,
  people: NonNullable<ActivityRecord["multipleAddresses"]>,
  host: RowHost,
): Template {
  const { e, nav } = host;
  const addresses = Object.keys(people);
  const open = () => {
    const essenseData = { addresses, caption: e("rblockinglist") };
    void nav.api.load({ id: "userslist", inWnd: true, history: true, essenseData }).catch(() => {});
  };
  return html`
    <button class="list-row activity-row" @click=${open}>
      <span class="avatar">${icon("prohibit")}</span>
      <span class="notice-text">
        <span>${e("a_block", addresses.length)}</span>
        <span class="activity-faces"
          >${Object.values(people)
            .slice(0, FACES)
            .map((person) => html`<span class="avatar avatar-small">${picture(person)}</span>`)}</span
        >
        <span class="note">${time(activity, host)}</span>
      </span>
    </button>
  `;
}

function collectionRow(activity: CollectionActivity, host: RowHost): Template {
  const { e, nav } = host;
  const { collection, hash: txid } = activity;
  const cover = pictureAddress(collection.image);
  const about = collection.renders.message();
  const caption = collection.renders.caption();
  const open = () =>
    void nav.api.load({ id: "collection", inWnd: true, history: true, essenseData: { txid } }).catch(() => {});
  return html`
    <button class="list-row activity-row" @click=${open}>
      <span class="avatar">${icon("stack")}</span>
      <span class="notice-text">
        <span
          >${placed((words) => e("activityCollection", words), caption, html`<strong dir="auto">${caption}</strong>`)}</span
        >
        ${about ? html`<q class="clamp" style="--lines: 1" dir="auto">${about}</q>` : nothing}
        <span class="note">${time(activity, host)} · ${e("collectionCount", collection.contentIds.length)}</span>
      </span>
      ${cover ? html`<img class="notice-picture" src="${cover}" alt="" loading="lazy" decoding="async" />` : nothing}
    </button>
  `;
}

export interface Watched {
  readonly post: pShare;
  readonly date: Date;
}

export function videoRow({ post, date }: Watched, host: RowHost): Template {
  const { app, e, nav } = host;
  const video = app.zsdk.share.videos.get(post.url);
  // A post that the person no longer pays for shows nothing of itself
  const isOpen = app.sdk.node.shares.checkvisibility(post) === false;
  const title = isOpen ? post.caption : e("postBy", nameOf(app.zsdk.userInfo.getShortForm(post.address)));
  const image = isOpen && pictureAddress(videoPicture(post.url, video));
  const rating = averageOf(post);
  const figures = [
    post.comments > 0 && e("commentsCount", post.comments),
    rating > 0 && Number(rating.toPrecision(2)),
    video && video.views > 0 && e("countviews", video.views),
    app.reltime(date),
  ];
  const open = (event: MouseEvent) => {
    if (pressedPost(event, nav)) host.openPost(postHref(post), { video: true });
  };
  return html`
    <a class="list-row" href="${postHref(post)}" @click=${open}>
      ${
        image
          ? html`<img class="notice-picture" src="${image}" alt="" loading="lazy" decoding="async" />`
          : html`<span class="avatar" title="${e(isOpen ? "a_unabledvideo" : "getpaidsubscription")}"
              >${icon(isOpen ? "prohibit" : "lock-simple")}</span
            >`
      }
      <span class="notice-text">
        <strong class="clamp" style="--lines: 2" dir="auto">${title}</strong>
        ${image || !isOpen ? nothing : html`<span>${e("a_unabledvideo")}</span>`}
        <span class="note">${figures.filter(Boolean).join(" · ")}</span>
      </span>
    </a>
  `;
}
