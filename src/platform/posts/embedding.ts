/**
 * Draws a post, an account, a feed and whatever else people share into any element, by its id alone. Screens call it as `platform.papi`;
 * other sites reach it through the page that they show in a frame.
 *
 *     const shown = await platform.papi.post(txid, el, { comments: "no" });
 *     shown.close();
 *
 * What was drawn ends by itself with the screen around its element, or when that element leaves the page. Screens that embed one
 * another with data of their own use `screen.embed`.
 */
import { CodedError } from "../../base/coded-error";
import { dataPart } from "../../base/base64";
import { makeid } from "../../base/ids";
import { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { hostOf } from "../../frame/hosts";
import { splitHref } from "../../frame/href";
import { siteOf } from "../../frame/links";
import type { EssenseData, Opened } from "../../frame/load-record";
import type { pShare } from "../../payloads/shown-post";
import type { pUserInfo } from "../../payloads/shown-profile";
import { rifticker } from "../../page/ticker";
import { html, icon, type Template } from "../../ui/html";
import { draw } from "../../ui/insert";
import { resize } from "../../ui/picture-conversion";
import { Strip } from "../../ui/strip";
import "../../ui/kit/insets.css";

type App = Pick<Application, "localization" | "map" | "nav" | "options" | "platform" | "sdk">;
type PostData = EssenseData<"post">;
type FeedData = EssenseData<"lenta">;
type CollectionData = EssenseData<"collection">;
type CommentsData = EssenseData<"comments">;

/** Only these reach the screens: settings of foreign pages may name anything. */
const OF_POST = [
  ...(["hr", "repost", "fromempty", "comments", "video", "autoplay", "opensvi", "jury"] as const),
] satisfies readonly (keyof PostData)[];
const OF_FEED = [
  ...(["author", "video", "openapi", "renderClbk", "loaderkey", "from", "r", "shuffle", "filterTopAuthors"] as const),
  ...(["page", "tags", "lang", "filter", "ended", "afterload", "count", "hasshares", "comments"] as const),
] satisfies readonly (keyof FeedData)[];
const OF_POSTS = ["openapi", "renderClbk", "comments"] as const satisfies readonly (keyof FeedData)[];
const OF_COLLECTION = ["comments", "fullscreenvideo", "jury"] as const satisfies readonly (keyof CollectionData)[];
const OF_COMMENTS = ["openapi", "jury"] as const satisfies readonly (keyof CommentsData)[];

export type PostEmbedding = Pick<PostData, (typeof OF_POST)[number] | "openapi" | "eid">;
export type FeedEmbedding = Pick<FeedData, (typeof OF_FEED)[number]> & Named & Filmed;
export type CollectionEmbedding = Pick<CollectionData, (typeof OF_COLLECTION)[number] | "openapi">;
export type CommentsEmbedding = Pick<CommentsData, (typeof OF_COMMENTS)[number] | "commentPs">;

interface Named {
  /** Another one of this name takes its place. */
  readonly id?: string;
}
interface Filmed {
  /** The first video that somebody plays fills the screen. */
  readonly fullscreenvideo?: boolean;
}
interface Captioned {
  readonly caption?: string;
}
interface AccountEmbedding {
  /** Tells it apart from the same account elsewhere on the page. */
  readonly eid?: string;
  readonly jury?: boolean;
}
export interface PeopleEmbedding extends Named, Captioned {
  /** Words that their names hold. */
  readonly value?: string;
  readonly count?: number;
  readonly loaded?: (users: readonly pUserInfo[]) => void;
}
export interface CroppingOptions {
  /** The picture has to fit into this. */
  readonly w?: number;
  readonly h?: number;
  readonly aspectRatio?: number;
  readonly autoCropArea?: number;
  readonly apply?: boolean;
}

/** What requests of other sites are called in a card. */
const REQUESTS = { pay: ["wallet", "payLink"], auth: ["user", "authLink"] } as const;

export class Embedding {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Asked for first, with its author: the screen finds both here. */
  async post(id: string, el: HTMLElement, options: PostEmbedding = {}): Promise<Opened<"post">> {
    const { shares } = this.#app.sdk.node;
    // Why it can't be read the screen says itself
    await shares
      .getbyid(id)
      .then((posts) => shares.users(posts, true))
      .catch(() => {});
    const eid = id + (options.eid ?? "");
    const { openapi = true } = options;
    const essenseData = { ...only(options, OF_POST), share: id, eid, openapi };
    return this.#app.nav.api.load({ id: "post", el, eid, essenseData });
  }

  /** One that may not be published yet. Without an element it stands in a window. */
  async postpreview(shareobj: pShare, el?: HTMLElement): Promise<Opened<"post">> {
    const eid = "postpreview";
    const quiet = { comments: "no", video: false, autoplay: false } as const;
    const essenseData = { ...quiet, shareobj, eid, preview: true };
    return this.#app.nav.api.load({ id: "post", eid, essenseData, ...(el ? { el } : { inWnd: true, history: true }) });
  }

  /** Exactly these posts, also those of blocked people. */
  async lenta(
    ids: string | readonly string[],
    el: HTMLElement,
    options: Pick<FeedData, (typeof OF_POSTS)[number]> & Filmed = {},
  ): Promise<Opened<"lenta">> {
    const fixed = { notscrollloading: true, second: true, allowblocked: true };
    const essenseData = { ...only(options, OF_POSTS), ...filmed(options), ...fixed, txids: [ids].flat() };
    return this.#app.nav.api.load({ id: "lenta", el, eid: makeid(), essenseData });
  }

  async clenta(el: HTMLElement, options: FeedEmbedding = {}): Promise<Opened<"lenta">> {
    return this.#feed(el, options);
  }

  async horizontalLenta(el: HTMLElement, options: FeedEmbedding & Captioned = {}): Promise<Opened<"lenta">> {
    const strip = await this.#strip(el, options);
    const hasshares = (posts: readonly pShare[]) => {
      strip.hasItems();
      options.hasshares?.(posts);
    };
    return this.#feed(strip.inner, { ...options, hasshares }, { horizontal: true, window: strip.window });
  }

  async horizontalSearchUsers(el: HTMLElement, options: PeopleEmbedding = {}): Promise<Opened<"searchusers">> {
    const strip = await this.#strip(el, options);
    const { id: eid = makeid(), value, count } = options;
    const loaded = (users: readonly pUserInfo[]) => {
      if (users.length > 0) strip.hasItems();
      options.loaded?.(users);
    };
    const asked = { ...(value !== undefined && { value }), ...(count !== undefined && { count }) };
    const essenseData = { ...asked, loaded, horizontal: true, window: strip.window };
    return this.#app.nav.api.load({ id: "searchusers", el: strip.inner, eid, essenseData });
  }

  async collection(txid: string, el: HTMLElement, options: CollectionEmbedding = {}): Promise<Opened<"collection">> {
    const { openapi = true } = options;
    const essenseData = { ...only(options, OF_COLLECTION), txid, openapi };
    return this.#app.nav.api.load({ id: "collection", el, eid: txid, essenseData });
  }

  /** A card without the posts. */
  async collectionpreview(
    txid: string,
    el: HTMLElement,
    { openonclick = false }: Pick<CollectionData, "openonclick"> = {},
  ): Promise<Opened<"collection">> {
    const essenseData = { txid, openapi: true, preview: true, openonclick };
    return this.#app.nav.api.load({ id: "collection", el, eid: `collectionpreview${makeid()}`, essenseData });
  }

  /** An account's card, from a link that invites to a chat. */
  async connect(id: string, el: HTMLElement, { eid = "" }: AccountEmbedding = {}): Promise<Opened<"channel">> {
    return this.#account(id, el, id + eid, { id, connect: true });
  }

  /** The card of an account, by its address or its name. The name of one of our own pages gives a link to it. */
  async channel(
    name: string,
    el: HTMLElement,
    { eid = "", jury }: AccountEmbedding = {},
    { url }: { readonly url?: string } = {},
  ): Promise<Opened<"channel"> | undefined> {
    const { map, sdk } = this.#app;
    const key = name.replace(/\W/g, "");
    const own = Object.values(map).find(({ href }) => href.toLowerCase() === key.toLowerCase());
    if (own) {
      await this.route(own.href, el, url);
      return undefined;
    }
    let unknown: string | undefined;
    const id = await sdk.users.addressByName(key).catch(() => {
      // Nobody could be asked; the card can try again
      unknown = key;
      return undefined;
    });
    const data = {
      openapi: true,
      ...(jury !== undefined && { jury }),
      ...(id !== undefined && { id }),
      ...(unknown !== undefined && { name: unknown }),
    };
    return this.#account(id, el, (id ?? key) + eid, data);
  }

  /** The comments of a post, or one of them with what it answers. */
  async comment(txid: string, el: HTMLElement, options: CommentsEmbedding = {}): Promise<Opened<"comments">> {
    const { commentPs } = options;
    const whole = { init: true, preview: false, fromtop: true };
    const named = commentPs?.commentid ? { commentPs } : {};
    const essenseData = { ...only(options, OF_COMMENTS), ...whole, ...named, txid };
    const eid = `${txid}post_${commentPs?.commentid ?? ""}`;
    return this.#app.nav.api.load({ id: "comments", el, eid, essenseData });
  }

  /** `verify` decides whether what was found may be shown. */
  async transaction(
    txid: string,
    el: HTMLElement,
    { node, verify }: { readonly node?: string; readonly verify?: (transaction: unknown) => boolean } = {},
  ): Promise<Opened<"transactionview">> {
    return this.#app.nav.api.load({ id: "transactionview", el, eid: makeid(), essenseData: { txid, node, verify } });
  }

  /** A card with a link to a page of ours. `url` is the whole link: it may name a part of the page, or hold what another site asks for. */
  async route(href: string, el: HTMLElement, url = ""): Promise<void> {
    const { localization, nav, options } = this.#app;
    await localization.more("interface");
    const { ext } = splitHref(url).parameters;
    const address = url || `${siteOf(options)}/${href}`;
    draw(el, ext === undefined ? card(address, "link-simple", address) : await this.#request(url, ext));
    nav.api.links(el, hostOf(el) ?? new Scope());
  }

  /** Lets the person crop one picture and answers it as a data URL; nothing when they have left the editor. */
  async editImage(source: string, options: CroppingOptions = {}): Promise<string | undefined> {
    const { w = 1920, h = 1080, aspectRatio, autoCropArea = 1, apply } = options;
    const crop = { autoCropArea, style: "apply", ...(aspectRatio !== undefined && { aspectRatio }) } as const;
    const images = [{ original: source, index: 0 }];
    const question = { images, initialValue: 0, crop, ...(apply !== undefined && { apply }) };
    const [edited] = (await this.#app.nav.api.ask("imageGalleryEdit", question)) ?? [];
    if (!edited) return undefined;
    const picture = await resize(edited.original, w, h);
    if (!dataPart(picture)) throw new CodedError("error");
    return picture;
  }

  #feed(el: HTMLElement, options: FeedEmbedding, strip: Partial<FeedData> = {}): Promise<Opened<"lenta">> {
    const essenseData = { ...only(options, OF_FEED), ...filmed(options), ...strip, second: true };
    return this.#app.nav.api.load({ id: "lenta", el, eid: options.id ?? makeid(), essenseData });
  }

  async #strip(el: HTMLElement, { caption = "" }: Captioned): Promise<Strip> {
    await rifticker.frame();
    return new Strip(el, caption, this.#app.localization.e);
  }

  async #account(
    address: string | undefined,
    el: HTMLElement,
    eid: string,
    essenseData: EssenseData<"channel">,
  ): Promise<Opened<"channel">> {
    if (address) await this.#app.sdk.users.get(address).catch(() => {});
    return this.#app.nav.api.load({ id: "channel", el, eid, essenseData });
  }

  async #request(url: string, ext: string): Promise<Template> {
    const { localization, sdk } = this.#app;
    try {
      const action = await sdk.external.type(ext);
      const [sign, label] = REQUESTS[action as keyof typeof REQUESTS];
      return card(url, sign, localization.e(label));
    } catch {
      return card(url, "link-simple", localization.e("undefinedLink"));
    }
  }
}

function card(href: string, sign: "link-simple" | "user" | "wallet", words: string): Template {
  return html`<a class="link-card" href="${href}">
    <span class="link-card-mark">${icon(sign)}</span>
    <span class="link-card-text"><strong class="clamp">${words}</strong></span>
  </a>`;
}

function filmed({ fullscreenvideo }: Filmed): Pick<FeedData, "enterFullScreenVideo"> {
  return fullscreenvideo ? { enterFullScreenVideo: true } : {};
}

function only<Options extends object, Key extends keyof Options>(
  options: Options,
  keys: readonly Key[],
): Pick<Options, Key> {
  const given = keys.filter((key) => options[key] !== undefined).map((key) => [key, options[key]]);
  return Object.fromEntries(given) as Pick<Options, Key>;
}
