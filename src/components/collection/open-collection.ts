/** A collection that somebody has opened: its record, its posts, and what else its author has collected. */
import { codeOf } from "../../base/coded-error";
import { stateOf } from "../../cards/collection";
import type { Scope } from "../../base/scope";
import type { Parameters } from "../../frame/href";
import { siteOf } from "../../frame/links";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import type { pCollection } from "../../payloads/shown-collection";
import { lightCircles } from "../../ui/circles";
import { showPresentWay } from "../../ui/present-way";
import type { Data, View } from "./templates";

/** Milliseconds after which the author's other collections come in any case. */
const PATIENCE = 5000;

export class OpenCollection {
  readonly #screen: Screen<"collection">;
  readonly #options: OpeningOf<"collection">["essenseData"];
  readonly #stands: OpeningOf<"collection">["stands"];
  readonly #parameters: Parameters;
  readonly #scope: Scope;
  /** Ends when the address names another collection; late answers to this one are dropped. */
  #life: Scope;
  #txid: string;
  #collection: pCollection | undefined;
  #lack: View["lack"] = "loading";
  /** Posts that can be read, in the collection's order; missing until that is known. */
  #posts: readonly string[] | undefined;
  #hasFailed = false;
  #others: readonly pCollection[] = [];
  /** The posts have been drawn. Only then something comes below them: otherwise it would jump. */
  #isSettled = false;
  #isBusy = false;
  #el: HTMLElement | undefined;
  #feed: { readonly place: Element; readonly opening: Promise<void> } | undefined;
  #draw = () => {};

  constructor(screen: Screen<"collection">, { essenseData, parameters, scope, stands }: OpeningOf<"collection">) {
    this.#screen = screen;
    this.#options = essenseData;
    this.#stands = stands;
    this.#parameters = parameters;
    this.#scope = scope;
    this.#life = scope.child();
    this.#txid = essenseData.txid ?? named(parameters);
    this.#take();
  }

  get data(): Data {
    const collection = this.#collection;
    const { openapi = false, preview = false, jury = false, openonclick = false } = this.#options;
    const { user } = this.#screen;
    const isMine = collection !== undefined && user.isItMe(collection.address);
    return {
      view: {
        txid: this.#txid,
        collection,
        lack: this.#lack,
        stands: this.#stands,
        isEmbedded: openapi,
        isPreview: preview,
        isJury: jury,
        leads: openonclick,
        isMine,
        canComplain: !isMine && user.getstate() === 1,
        edit: this.#edit,
        isBusy: this.#isBusy,
        posts: this.#posts,
        hasFailed: this.#hasFailed,
        others: this.#isSettled ? this.#others : [],
        on: this.#on,
      },
    };
  }

  /** Whether the author's last change is on its way or was refused. */
  get #edit(): View["edit"] {
    const { collection } = this.#screen.zsdk;
    const last = collection.tempGet(({ txid, editing }) => txid === this.#txid && editing === true).at(-1);
    if (!last) return undefined;
    const state = stateOf(last);
    return state === "rejected" ? state : state && "editing";
  }

  /** The collection is shown without its posts: as a card, or to be judged. */
  get #isCard(): boolean {
    return this.#options.preview === true || this.#options.jury === true;
  }

  async start({ el, draw }: Started<"collection", Data>): Promise<void> {
    this.#el = el;
    this.#draw = () => {
      if (this.#scope.closed) return;
      draw(this.data);
      rifticker.add(() => this.#drawn());
    };
    this.#listen();
    this.#draw();
    this.#claimAddress();
    await this.#load();
    // The posts have to stand before this settles: whoever comes back to a place in the collection needs it as tall as
    // it was
    await rifticker.frame();
    await this.#feed?.opening;
  }

  /**
   * Old links name the collection in the parameter `s`. Posts that open over the page need that, so the collection
   * moves to `c`.
   */
  #claimAddress(): void {
    const { c, s } = this.#parameters;
    if (this.#stands !== "page" || c || !s) return;
    this.#screen.nav.api.history.addRemoveParameters("s", { c: s }, { replaceState: true });
  }

  /** The address names another collection, which takes the place of this one. */
  async follow(parameters: Parameters): Promise<void> {
    const txid = named(parameters);
    if (this.#options.txid !== undefined || txid === this.#txid) return;
    this.#life.close();
    this.#life = this.#scope.child();
    this.#txid = txid;
    this.#collection = undefined;
    this.#posts = undefined;
    this.#others = [];
    this.#isSettled = false;
    this.#lack = "loading";
    this.#take();
    this.#draw();
    await this.#load();
  }

  #take(): void {
    const found = this.#txid ? this.#screen.zsdk.collection.get(this.#txid) : undefined;
    if (!found) return;
    this.#collection = found;
    this.#lack = undefined;
  }

  async #load(): Promise<void> {
    const life = this.#life;
    const { sdk } = this.#screen;
    try {
      const found = await sdk.collections.byid(this.#txid, this.#options.refresh);
      if (life.closed) return;
      this.#collection = found;
      this.#lack = undefined;
      this.#draw();
      await sdk.users.get(found.address, true).catch(() => {});
    } catch (error) {
      if (life.closed) return;
      if (!this.#collection) this.#lack = codeOf(error) === "collectionNotFound" || !this.#txid ? "unknown" : "failed";
    }
    if (life.closed) return;
    this.#draw();
    if (this.#isCard || !this.#collection || this.#collection.deleted) return;
    void this.#loadOthers();
    await this.#loadPosts();
  }

  // ---------- Posts ----------

  async #loadPosts(): Promise<void> {
    const life = this.#life;
    const ids = this.#collection?.contentIds ?? [];
    const { shares } = this.#screen.sdk.node;
    life.timeout(() => this.#settle(), PATIENCE);
    try {
      const posts = ids.length > 0 ? await shares.getbyid(ids) : [];
      if (life.closed || ids.join() !== this.#collection?.contentIds.join()) return;
      this.#posts = posts.flatMap(({ txid, address, deleted }) => (txid && address && !deleted ? txid : []));
      this.#hasFailed = false;
    } catch {
      if (life.closed) return;
      this.#hasFailed = this.#posts === undefined;
    }
    if (this.#posts?.length === 0) this.#isSettled = true;
    this.#draw();
  }

  /** Called when the posts have been drawn, or take too long. */
  #settle(): void {
    if (this.#isSettled) return;
    this.#isSettled = true;
    this.#draw();
  }

  async #loadOthers(): Promise<void> {
    const life = this.#life;
    const { txid, openapi } = this.#options;
    const author = this.#collection?.address;
    if (txid !== undefined || openapi || !author) return;
    const all = await this.#screen.sdk.collections.profile(author).catch(() => []);
    if (life.closed) return;
    const others = all.filter(({ deleted }) => !deleted);
    this.#others = others.length > 1 ? others : [];
    this.#draw();
  }

  // ---------- What is shown ----------

  #drawn(): void {
    const el = this.#el;
    if (!el || this.#scope.closed) return;
    if (this.#stands === "page") this.#screen.platform.titleManager.page(this.#collection?.caption ?? "");
    const ground = el.querySelector<HTMLElement>(".collection-ground:empty");
    if (ground) lightCircles(ground, { quantity: 5 });
    const place = el.querySelector<HTMLElement>("[data-feed]");
    if (place && place !== this.#feed?.place) this.#feed = { place, opening: this.#openFeed(place) };
    const strip = el.querySelector<HTMLElement>(".collection-strip");
    if (strip && strip.dataset["at"] !== this.#txid) {
      strip.dataset["at"] = this.#txid;
      showPresentWay(strip);
    }
  }

  async #openFeed(place: HTMLElement): Promise<void> {
    const { openapi = false, comments = "no", fullscreenvideo: enterFullScreenVideo = false } = this.#options;
    const fixed = { notscrollloading: true, second: true, allowblocked: true, comments, enterFullScreenVideo };
    const renderClbk = () => this.#settle();
    try {
      await this.#screen.embed("lenta", place, { ...fixed, txids: this.#posts ?? [], openapi, renderClbk });
    } catch {
      // Its code couldn't be loaded: the next drawing tries again
      if (this.#feed?.place === place) this.#feed = undefined;
    }
  }

  #listen(): void {
    const { errors, platform, sdk, zsdk } = this.#screen;
    const scope = this.#scope;
    scope.hear(sdk.newmaterials.clbks.update, () => this.#draw());
    scope.hear(platform.actionListeners, ({ type, alias }) => {
      if (type !== "collection" && type !== "contentDelete") return;
      this.#refresh();
      if (alias.actor === this.#collection?.address && !this.#isCard) void this.#loadOthers();
    });
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => {
      if (kind === "collection" && ids.has(this.#txid)) this.#refresh();
      if (kind === "userInfo" && ids.has(this.#collection?.address ?? "")) this.#draw();
    });
    scope.hear(errors.clbks, () => {
      if (!errors.connection() && (this.#lack === "failed" || this.#hasFailed)) this.#on.again();
    });
  }

  /** The author has changed the collection, or a change has come to the chain. */
  #refresh(): void {
    const before = this.#collection;
    this.#take();
    const now = this.#collection;
    this.#draw();
    if (!before || !now || this.#isCard || now.deleted) return;
    if (before.contentIds.join() !== now.contentIds.join()) void this.#loadPosts();
  }

  // ---------- What people do with it ----------

  readonly #on: View["on"] = {
    again: () => {
      this.#hasFailed = false;
      if (this.#lack === "failed") this.#lack = "loading";
      this.#draw();
      void this.#load();
    },
    share: () => {
      const collection = this.#collection;
      const { app, e, nav, platform } = this.#screen;
      if (!collection) return;
      const name = (address: string) => platform.api.name(address) ?? address;
      const essenseData = {
        url: `${siteOf(app.options)}/collection?c=${this.#txid}`,
        caption: collection.caption || e("e13133"),
        sharing: collection.social({ name, e }),
        embedding: { type: "collection", id: this.#txid },
      } as const;
      void nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }).catch(() => {});
    },
    edit: () => void this.#screen.sdk.collections.opennewcollectionwindow(this.#txid).catch(() => {}),
    remove: () => void this.#remove(),
    complain: () => {
      const obj = this.#collection;
      if (!obj) return;
      const essenseData = { item: "collection", obj } as const;
      void this.#screen.nav.api.load({ id: "complain", inWnd: true, essenseData }).catch(() => {});
    },
    open: () => {
      const { nav } = this.#screen;
      const essenseData = { txid: this.#txid };
      void nav.api.load({ id: "collection", eid: "window", inWnd: true, essenseData }).catch(() => {});
    },
  };

  async #remove(): Promise<void> {
    const { e, nav, sdk, widgets } = this.#screen;
    const txid = this.#txid;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("removeCollectionDialog"), question))) return;
    this.#isBusy = true;
    this.#draw();
    const author = this.#collection?.address ?? "";
    const isDeleted = await sdk.collections.delete(txid);
    this.#isBusy = false;
    this.#draw();
    if (!isDeleted || this.#scope.closed || this.#stands !== "page") return;
    void nav.api.load({ href: `authorn?address=${encodeURIComponent(author)}`, history: true }).catch(() => {});
  }
}

function named({ c, s }: Parameters): string {
  return c || s || "";
}
