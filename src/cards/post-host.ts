/**
 * What posts are drawn with wherever they stand, and what they still lack: records, authors, what linked pages say. Each feed has one, and
 * each post that has a screen for itself.
 */
import type { Scope } from "../base/scope";
import { parseUrl } from "../base/video-link";
import { waitPromise } from "../base/wait";
import type { Application } from "../frame/application";
import { endLostParts, hostOf } from "../frame/hosts";
import type { Screen } from "../frame/screen";
import type { pShare } from "../payloads/shown-post";
import { nothing, type Content } from "../ui/html";
import type { HiddenReason } from "./hidden-reason";
import type * as filmsModule from "./films";
import type * as filmsInViewModule from "./films-in-view";
import type { CardHost, LinkWords, OwnScreen, PostControls, PostPlace } from "./host";
import { DEEPEST } from "./post-body";
import type * as lateModule from "./late-words";

/** Milliseconds to wait for the posts inside others. */
const PATIENCE = 1000;
/** Milliseconds until it is asked again whether somebody has paid; each time twice as long. */
const PAUSE = { first: 3000, longest: 300_000 };

/** Loaded after the first posts, for all feeds at once. */
let late: typeof lateModule | undefined;
/** Loaded with the first video that somebody plays. */
let films: typeof filmsModule | undefined;
/** Loaded with the first feed whose videos start by themselves, or stop when they are left behind. */
let filmsInView: typeof filmsInViewModule | undefined;

interface Surroundings extends Omit<PostPlace, "el"> {
  readonly own?: OwnScreen;
  /** Closes the screen whose video moves to the small window. */
  readonly closeFilm?: () => void;
  /** The first video that the person plays fills the screen. */
  readonly fillsScreen?: boolean;
  /** Each post's last comment is shown, too. */
  readonly hasComments?: boolean;
  /** Called when the person has given a post stars. */
  readonly rated?: ((post: pShare) => void) | undefined;
}

/** What has changed for posts that stand somewhere. Without either field all of them are concerned. */
interface PostNews {
  readonly posts?: ReadonlySet<string>;
  /** Their addresses. */
  readonly authors?: ReadonlySet<string>;
}

export class PostHost implements CardHost {
  readonly app: Application;
  readonly e: Screen["e"];
  readonly controls: PostControls;
  readonly own: OwnScreen | undefined;
  /** What stands around the posts; controls get it together with the post's element. */
  readonly #surroundings: Omit<PostPlace, "el">;
  readonly #closeFilm: (() => void) | undefined;
  #fillsScreen: boolean;
  readonly #hasComments: boolean;
  readonly #whole = new Set<string>();
  readonly #uncovered = new Set<string>();
  /** Posts that no node knows: nobody asks for them again. */
  readonly #gone = new Set<string>();
  /** People whose profiles were asked for. */
  readonly #asked = new Set<string>();
  /** When it is asked next whether the person pays an author, and how long to wait after that. Milliseconds. */
  readonly #payees = new Map<string, { readonly due: number; readonly pause: number }>();

  constructor(
    { app, e }: Pick<Screen, "app" | "e">,
    { own, rated, closeFilm, fillsScreen = false, hasComments = false, ...surroundings }: Surroundings = {},
  ) {
    this.app = app;
    this.e = e;
    const controls = app.platform.ui.postControls;
    const { rate } = controls;
    this.controls =
      rate && rated
        ? {
            ...controls,
            rate: async (post, stars, place) => {
              const isSent = await rate(post, stars, place);
              if (isSent) rated(post);
              return isSent;
            },
          }
        : controls;
    this.own = own;
    this.#closeFilm = closeFilm;
    this.#fillsScreen = fillsScreen;
    this.#hasComments = hasComments;
    this.#surroundings = surroundings;
  }

  readonly place = (pressed: EventTarget | null): PostPlace => {
    const control = pressed as HTMLElement;
    return { ...this.#surroundings, el: control.closest<HTMLElement>(".post") ?? control };
  };

  /** Whoever draws posts hears here when they have to be drawn again, whatever the reason. */
  follow(scope: Scope, changed: (news: PostNews) => void): void {
    const { app } = this;
    const { events, platform, sdk, user, zsdk } = app;
    const all = () => changed({});
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => {
      if (kind === "share") changed({ posts: ids });
      else if (kind === "comment" && this.#hasComments)
        changed({ posts: new Set([...ids].flatMap((id) => zsdk.comment.get(id)?.postid ?? [])) });
      // The reader's own record says whom they follow, which may concern any post
      else if (kind === "userInfo") changed(ids.has(user.address.value) ? {} : { authors: ids });
      // An account's state says whether it is a moderator, which is marked beside its name
      else if (kind === "userState") changed({ authors: ids });
    });
    // What the person does shows at once, and goes again when it is refused
    scope.hear(platform.actionListeners, all);
    scope.hear(platform.api.changed, all);
    // Posts of the author may also stand inside others
    scope.hear(sdk.paidsubscription.updatepaiddata, all);
    scope.hear(sdk.collections.changed, all);
    scope.hear(sdk.translate.changed, (txid) => changed({ posts: new Set([txid]) }));
    // Cards differ in the two layouts
    let isTouch = app.mobileview;
    scope.hear(events.resize, () => {
      if (app.mobileview === isTouch) return;
      isTouch = app.mobileview;
      all();
    });
  }

  readonly gone = (txid: string): boolean => this.#gone.has(txid);
  readonly hidden = (post: pShare): HiddenReason | false => this.app.sdk.node.shares.checkvisibility(post);
  readonly whole = (txid: string): boolean => this.#whole.has(txid);
  readonly covered = ({ txid, address }: pShare): boolean =>
    !this.#uncovered.has(txid) && this.app.platform.api.bond(address).blocked;
  readonly words = (text: string, isTitle?: boolean): Content =>
    late?.postWords(text, this.app.nav.ownLinks, isTitle) ?? text;
  readonly translation = (post: pShare): Content => late?.translation(post.txid, this) ?? nothing;
  readonly collecting = ({ txid }: pShare): Content =>
    this.app.sdk.collections.current ? (late?.collecting(txid, this) ?? nothing) : nothing;
  readonly preview = (link: string): LinkWords | null | undefined =>
    this.app.sdk.remote.storage.get(link) ?? (this.#previews ? undefined : null);

  readonly play = (post: pShare, place: HTMLElement): void => {
    const fillsScreen = this.#fillsScreen;
    this.#fillsScreen = false;
    void this.playFilm(post, place, { fillsScreen });
  };

  /** Settles when the video plays, or when the person has been told why not. */
  async playFilm(post: pShare, place: HTMLElement, wishes: filmsModule.FilmWishes = {}): Promise<void> {
    if (place.ariaBusy === "true") return;
    place.ariaBusy = "true";
    try {
      films ??= await import("./films");
      // In a feed the video stops when the reader scrolls on
      if (!this.own) void this.#watchFilms([place]).catch(() => {});
      await films.play(this.app, post, place, { close: this.#closeFilm, ...wishes });
    } catch {
      this.app.widgets.sitemessage(this.e("e13230"));
      this.#playLater(post, place, wishes);
    } finally {
      place.ariaBusy = null;
    }
  }

  /** If the device is offline, the video starts by itself once the network is back. */
  #playLater(post: pShare, place: HTMLElement, wishes: filmsModule.FilmWishes): void {
    const life = hostOf(place)?.child();
    if (!life || navigator.onLine) return life?.close();
    const play = () => {
      life.close();
      if (place.isConnected) void this.playFilm(post, place, { ...wishes, fillsScreen: false });
    };
    life.listen(window, "online", play);
  }

  /** Whether the post's video plays anywhere on the page. It goes on where the post is opened. */
  isPlaying(txid: string): boolean {
    return films?.playingFilm()?.txid === txid;
  }

  /** Where the video was left, in seconds. */
  placeOf(txid: string): number | undefined {
    return films?.placeOf(txid);
  }

  async #watchFilms(places: Iterable<HTMLElement>): Promise<void> {
    filmsInView ??= await import("./films-in-view");
    for (const place of places) if (place.isConnected) filmsInView.watchFilm(this.app, place);
  }

  get #previews(): boolean {
    return this.app.sdk.usersettings.meta.preview.value !== true;
  }

  /** The person has pressed a button of a post that asks for more of it; false for all other buttons. */
  show({ dataset }: HTMLElement): boolean {
    const { whole, uncover } = dataset;
    if (whole) this.#whole.add(whole);
    if (uncover) this.#uncovered.add(uncover);
    return Boolean(whole || uncover);
  }

  /** Shows a post although the person has blocked its author. */
  uncover(txid: string): void {
    this.#uncovered.add(txid);
  }

  showWhole(txid: string): void {
    this.#whole.add(txid);
  }

  /** Settles when the words of strangers can have links and be translated, and linked pages can be asked what they are about. */
  async loadLinks(): Promise<void> {
    late ??= await import("./late-words");
  }

  /** Loads posts. Answers nothing when all of them are known, or known not to exist. */
  load(ids: readonly string[]): Promise<void> | undefined {
    const open = ids.filter((id) => !this.#gone.has(id) && !this.app.zsdk.share.get(id));
    if (open.length === 0) return undefined;
    const { shares } = this.app.sdk.node;
    return shares.getbyid(open).then((posts) => {
      const found = new Set(posts.map(({ txid }) => txid));
      for (const id of open) if (!found.has(id)) this.#gone.add(id);
      return shares.users(posts);
    });
  }

  /** Loads posts and those inside them, but doesn't wait long for the latter. */
  loadWhole(ids: readonly string[]): Promise<void> | undefined {
    return this.load(ids)?.then(() => this.#loadInner(ids)) ?? this.#loadInner(ids);
  }

  #loadInner(ids: readonly string[], depth = 1): Promise<void> | undefined {
    const inner = ids.flatMap((id) => this.#withReposts(id)).flatMap(({ repost }) => repost || []);
    const loading = this.load(inner)?.then(() => (depth < DEEPEST ? this.#loadInner(ids, depth + 1) : undefined));
    return loading && Promise.race([loading, waitPromise(PATIENCE)]);
  }

  /**
   * Asks for what drawn posts still lack; `arrived` draws them again. The scope closes when the posts have been drawn
   * again for another reason.
   */
  complete(ids: readonly string[], scope: Scope, arrived: (ids: readonly string[]) => void): void {
    const rows = ids.map((id) => [id, this.#withReposts(id)] as const);
    const posts = rows.flatMap(([, row]) => row);
    const tell = () => arrived(ids);
    void this.#loadPeople(posts)?.then(tell, () => {});
    void this.load(posts.flatMap(({ repost }) => repost || []))?.then(tell, () => {});
    void this.#loadFilms(posts)?.then(tell, () => {});
    for (const post of posts) {
      this.#followPayments(post, scope);
      this.#askIfPaid(post, scope);
    }
    if (this.#previews) late?.askPages(rows, this.app, (id) => scope.closed || arrived([id]));
  }

  /** Loads the authors, and who has written the last comments. Each is asked for once; after a failure again. */
  #loadPeople(posts: readonly pShare[]): Promise<void> | undefined {
    const { zsdk, sdk } = this.app;
    const peopleOf = ({ address, txid }: pShare) => {
      const comment = this.#hasComments ? zsdk.share.lastComment(txid) : undefined;
      return comment ? [address, comment.address] : [address];
    };
    const isNameless = (address: string) => !this.#asked.has(address) && !zsdk.userInfo.get(address);
    const nameless = posts.filter((post) => peopleOf(post).some(isNameless));
    if (nameless.length === 0) return undefined;
    const people = nameless.flatMap(peopleOf);
    for (const address of people) this.#asked.add(address);
    return sdk.node.shares.users(nameless).catch((error: unknown) => {
      for (const address of people) this.#asked.delete(address);
      throw error;
    });
  }

  /** Pictures and lengths of videos that didn't come with their posts. */
  #loadFilms(posts: readonly pShare[]): Promise<void> | undefined {
    const { zsdk, sdk } = this.app;
    const unknown = posts.filter(
      ({ url }) => parseUrl(url).type === "peertube" && !this.#asked.has(url) && !zsdk.share.videos.has(url),
    );
    if (unknown.length === 0) return undefined;
    for (const { url } of unknown) this.#asked.add(url);
    return sdk.videos.infoshares(unknown).then(() => {
      // In long feeds the store forgets a video again. Then it has to be asked for when its post comes back
      for (const { url } of unknown) if (zsdk.share.videos.has(url)) this.#asked.delete(url);
    });
  }

  /** The post, what it reposts, and so on, as far as it is shown. */
  #withReposts(id: string): readonly pShare[] {
    const posts: pShare[] = [];
    for (let next = id; next && posts.length <= DEEPEST; next = posts.at(-1)?.repost ?? "") {
      const post = this.app.zsdk.share.get(next);
      if (!post) break;
      posts.push(post);
    }
    return posts;
  }

  /** The posts in an element were drawn again; `life` ends with it. */
  bind(el: Element, life: Scope): void {
    endLostParts(life);
    // Only phones have rows to swipe. Wide pages never need the code for them
    const rows = el.querySelectorAll<HTMLElement>(".picture-row");
    if (rows.length > 0)
      void import("../ui/carousel").then(
        ({ markPictures }) => markPictures(rows, life),
        () => {},
      );
    if (this.own || this.app.sdk.usersettings.meta.videoautoplay2.value !== true) return;
    const places = el.querySelectorAll<HTMLElement>("[data-film]");
    if (places.length > 0) void this.#watchFilms(places).catch(() => {});
  }

  /** While a closed post stands here, the person may pay for it elsewhere. */
  #followPayments(post: pShare, scope: Scope): void {
    const { paidsubscription } = this.app.sdk;
    if (scope.closed || this.hidden(post) !== "paid") return;
    scope.hear(paidsubscription.paidelsewhere, () => {
      void paidsubscription.checkvisibilityStrong(post.address, { update: true }).catch(() => {});
    });
  }

  /**
   * Asks whether the person has paid the author, again and again until somebody knows. The answer comes as news of the
   * person's subscriptions; until then the post stays closed.
   */
  #askIfPaid(post: pShare, scope: Scope): void {
    const { node, paidsubscription } = this.app.sdk;
    const { address } = post;
    if (scope.closed || !node.shares.mayBePaid(post)) return;
    const now = performance.now();
    let { due, pause } = this.#payees.get(address) ?? { due: now, pause: PAUSE.first };
    if (due <= now) {
      due = now + pause;
      pause = Math.min(2 * pause, PAUSE.longest);
      this.#payees.set(address, { due, pause });
      void paidsubscription.checkvisibilityStrong(address).catch(() => {});
    }
    scope.timeout(() => this.#askIfPaid(post, scope), due - now);
  }
}
