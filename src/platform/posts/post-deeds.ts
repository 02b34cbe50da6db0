/** Carries out what people do with a post, be it in a feed, on its own screen or in its menu. */
import type { PostPlace } from "../../cards/host";
import { postHref } from "../../cards/post-body";
import type { Application } from "../../frame/application";
import { siteOf } from "../../frame/links";
import type { LoadRecord } from "../../frame/load-record";
import type { ScreenId } from "../../frame/screen-ids";
import { parameters } from "../../base/parameters";
import { waitPromise } from "../../base/wait";
import type { pShare } from "../../payloads/shown-post";
import type { ShownAct } from "../../queue/action";
import { TAKEN_BACK } from "../session/late-refusals";
import { showAddress } from "./donation-dialog";
import { openPostMenu } from "./post-menu";

/** Authors whom others trust this much decide for themselves who may rate what only some can read. */
const TRUSTED = 50;
/** Milliseconds between five stars and the invitation to comment. */
const PRAISE = 300;
/** Milliseconds for which the menu of an own post waits to know whether it is pinned. */
const PATIENCE = 1000;
/** Posts that repost each other go no deeper. */
const DEEPEST = 10;

export class PostDeeds {
  readonly #app: Application;
  /** Posts that are being rated: a second press does nothing. */
  readonly #rating = new Set<string>();
  /** Acts with stars that were taken. A refusal that comes later is news to the person. */
  readonly #accepted = new Set<string>();
  /** The newest press for a menu. */
  #menuPress = {};

  constructor(app: Application) {
    this.#app = app;
    app.platform.actionListeners.set("stars", ({ alias, status }) => {
      const { actionId = "", rejected } = alias as Partial<ShownAct>;
      const isMissed = status === "rejected" && this.#accepted.delete(actionId);
      if (isMissed && !TAKEN_BACK.includes(rejected)) app.platform.errorHandler(rejected);
    });
  }

  // ---------- Stars ----------

  /** True once the stars are on their way. */
  async rate(post: pShare, stars: number, place: PostPlace): Promise<boolean> {
    const { sdk, user } = this.#app;
    let isSent = false;
    await this.#signedIn(async () => {
      const { txid } = post;
      if (post.address === user.address.value || sdk.user.myaccauntdeleted() || this.#rating.has(txid)) return;
      this.#rating.add(txid);
      try {
        isSent = await this.#rate(post, stars, place);
      } finally {
        this.#rating.delete(txid);
      }
    }, post);
    return isSent;
  }

  async #rate({ txid, ...rest }: pShare, stars: number, place: PostPlace): Promise<boolean> {
    const { Actions, localization, platform, sdk, test, user, widgets, zsdk } = this.#app;
    // Whoever goes on as another account meanwhile doesn't give these stars
    const { value: me } = user.address;
    const post = zsdk.share.get(txid) ?? (await sdk.node.shares.getbyid(txid))[0];
    if (!post || !this.#isOpenFor(post)) return false;
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    const refuse = (words: string) => {
      widgets.sitemessage(words);
      return false;
    };
    if (!test && sdk.user.upvotevalueblockcriteria(stars)) return refuse(e("ratingss3"));
    if (sdk.user.reputationBlockedMe()) return refuse(e("lockedaccount"));
    // Who has signed in just now may have rated it before
    await sdk.likes.get([post]);
    const score = await (zsdk.share.get(txid) ?? post).upvote(stars);
    if (!score) {
      platform.errorHandler(4);
      return false;
    }
    // On its own screen a post answers at once, in a feed when the stars are on their way
    const isWithThread = place.thread?.() !== undefined;
    if (stars === 5 && isWithThread) void this.#praise(place);
    if (stars === 1) void this.#offerBlock(rest.address, place);
    try {
      const { id } = await Actions.addActionAndSendIfCan(score, undefined, me);
      this.#accepted.add(id);
    } catch (error) {
      platform.errorHandler(error);
      return false;
    }
    if (stars === 5 && !isWithThread) void this.#invite(place);
    return true;
  }

  async #invite(place: PostPlace): Promise<void> {
    const { localization, platform } = this.#app;
    await platform.effects.commentstars(place.el, 5).catch(() => {});
    if (place.el.isConnected) place.invite?.(place.el, localization.e("starssendcomments"));
  }

  async #praise(place: PostPlace): Promise<void> {
    const { localization, platform } = this.#app;
    // Without a network its code may be missing. The invitation doesn't need it
    const stars = platform.effects.commentstars(place.el, 5).catch(() => {});
    await waitPromise(PRAISE);
    place.thread?.()?.showBanner();
    await stars;
    place.thread?.()?.attention(localization.e("starssendcomments"));
  }

  /** Who gives a single star may not want to see the author again. */
  async #offerBlock(author: string, { el }: PostPlace): Promise<void> {
    const slot = document.createElement("div");
    el.append(slot);
    const banner = await this.#app.sdk.commentbanner.offer(slot, author, true).catch(() => undefined);
    if (!banner) slot.remove();
  }

  /** False when the post is hidden from the person, and its author is `TRUSTED`. */
  #isOpenFor(post: pShare): boolean {
    const { sdk, zsdk } = this.#app;
    const { reputation = 0 } = zsdk.userInfo.get(post.address) ?? {};
    return sdk.node.shares.checkvisibility(post) === false || reputation < TRUSTED;
  }

  scores = ({ txid }: pShare): Promise<void> =>
    this.#signedIn(async () => {
      const post = this.#app.zsdk.share.get(txid);
      if (!post || !this.#isOpenFor(post)) return;
      const href = `postscores?p=${txid}`;
      await this.#open({ id: "postscores", href, history: true, essenseData: { share: txid } });
    });

  async why({ txid }: pShare): Promise<void> {
    const reason = this.#app.sdk.recommendations.sharesinfo.get(txid);
    await this.#open({ id: "recommendationinfo", history: true, essenseData: { ...reason, share: txid } });
  }

  // ---------- Words and pictures ----------

  async share(post: pShare, { isVideo, hr, thread }: PostPlace): Promise<void> {
    const { localization, nav, options, platform, shell } = this.#app;
    const isFilm = isVideo || post.itisvideo();
    // On a screen of its own the post is called a post or an article, and its link names the author's page it stands on
    const isOwnScreen = thread !== undefined;
    const address = isOwnScreen ? addressIn(nav.get.href()) : "";
    const plain = `${postHref(post)}${address && `&address=${encodeURIComponent(address)}`}`;
    const path = isFilm ? `${hr ?? "index?"}v=${post.txid}&mpost=true&video=1` : plain;
    const name = (author: string) => platform.api.name(author) ?? author;
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    // Whoever gets the link may not belong to those for whom it was written
    const isForAll = post.visibility() === null;
    await this.#open({
      id: "socialshare2",
      history: true,
      essenseData: {
        url: `${siteOf(options)}/${path}`,
        caption: e(isOwnScreen ? (post.itisarticle() ? "shareArticle" : "sharePost") : "e13133"),
        sharing: isForAll
          ? post.social({ name, e, sharesNatively: shell.plugins.sharing?.sheet !== undefined })
          : { title: e("postBy", name(post.address)) },
        embedding: { type: "post", id: post.txid },
      },
    });
  }

  repost = (txid: string): Promise<void> =>
    this.#signedIn(() => this.#open({ id: "share", essenseData: { repost: txid } }));

  complain = (post: pShare): Promise<void> =>
    this.#signedIn(() => this.#open({ id: "complain", essenseData: { item: "post", obj: post } }));

  /** Those of the post, then those of what it reposts, and so on. */
  async pictures(post: pShare, pressed: string): Promise<void> {
    const images = [...post.images];
    for (let { repost } = post, depth = 0; repost && depth < DEEPEST; depth++) {
      const { shares } = this.#app.sdk.node;
      const [inner] = await shares.getbyid(repost).catch(() => []);
      // Whoever may not read it doesn't see its pictures either
      if (!inner || shares.checkvisibility(inner) !== false) break;
      images.push(...inner.images);
      ({ repost } = inner);
    }
    if (images.length === 0) return;
    const number = Math.max(images.indexOf(pressed), 0);
    await this.#open({
      id: "imagegallery",
      href: `imagegallery?i=${post.txid}&num=${number}`,
      history: true,
      essenseData: {
        images: [...new Set(images)].map((src) => ({ src })),
        idName: "src",
        initialValue: images[number] ?? pressed,
      },
    });
  }

  picture(src: string): Promise<void> {
    return this.#open({ id: "imagegallery", history: true, essenseData: { images: [{ src }] } });
  }

  // ---------- Coins ----------

  /** Visitors, who have none to send from here, see where coins for the author go. */
  async donate(post: pShare): Promise<void> {
    const { localization, user } = this.#app;
    if (user.getstate() === 1) return this.#coins(post, "sendToAuthor");
    await localization.more("interface").catch(() => {});
    showAddress(this.#app, post.address);
  }

  boost = (post: pShare): Promise<void> => this.#coins(post, "liftUpThePost");

  #coins({ address, txid }: pShare, format: "sendToAuthor" | "liftUpThePost"): Promise<void> {
    return this.#signedIn(() => {
      const userinfo = this.#app.zsdk.userInfo.getShortForm(address);
      return this.#open({ id: "zelt", history: true, essenseData: { userinfo, id: txid, format } });
    });
  }

  subscribe = (address: string): Promise<void> =>
    this.#signedIn(() => this.#open({ id: "getpaidsubscription", history: true, essenseData: { address } }));

  // ---------- Ways ----------

  /** Leads a visitor to an account, and back to the post afterwards. */
  async signUp(post: pShare, hasScreen: boolean): Promise<void> {
    const { nav, sdk } = this.#app;
    const author = `authorn?address=${encodeURIComponent(post.address)}&s=${post.txid}`;
    sdk.registrations.redirect = hasScreen || post.itisvideo() ? postHref(post) : author;
    await nav.api.go({ href: "authorization", history: true });
  }

  async menu(post: pShare, anchor: HTMLElement, place: PostPlace): Promise<void> {
    const { localization, sdk, user, zsdk } = this.#app;
    const isMine = post.address === user.address.value;
    const press = (this.#menuPress = {});
    const [kept] = await Promise.all([
      sdk.localshares.status(post.txid).catch(() => undefined),
      localization.more("interface").catch(() => {}),
      isMine && Promise.race([zsdk.accSet.load(post.address).catch(() => {}), waitPromise(PATIENCE)]),
    ]);
    // Who presses again meanwhile gets one menu
    if (press !== this.#menuPress) return;
    openPostMenu(this.#app, { post: zsdk.share.get(post.txid) ?? post, anchor, place, kept });
  }

  async #open<Id extends ScreenId>(record: LoadRecord<Id>): Promise<void> {
    await this.#app.nav.api.load({ ...record, inWnd: true });
  }

  /** Runs it now, or once a visitor has an account. */
  async #signedIn(act: () => Promise<void>, post?: pShare): Promise<void> {
    const { mobile, sdk } = this.#app;
    mobile.vibration.small();
    let work: Promise<void> | undefined;
    const begin = () => {
      work = act();
    };
    await sdk.user.stateAction(begin, undefined, post?.txid);
    await work;
  }
}

function addressIn(href: string): string {
  const given = parameters(href, true);
  return typeof given === "string" ? "" : (given["address"] ?? "");
}
