/**
 * All films of somebody: those that wait for their post, those that have one, and how they do. A server that doesn't
 * answer takes nothing else away.
 */
import type { Scope } from "../../base/scope";
import { allRatings } from "../../cards/film-ratings";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { rifticker } from "../../page/ticker";
import type { ActionOutcome } from "../../payloads/acts";
import { focused, takeFocus } from "../../ui/focus";
import { watchListEnd } from "../../ui/list-end";
import type { WindowDescriptor } from "../../ui/widgets";
import { isWorking, working } from "../../ui/working";
import { failureNote } from "../../video/failure-text";
import type { ScreenHandles } from "../../frame/load-record";
import { FilmDeeds } from "./deeds";
import { allViews, knownViews } from "./figures";
import { SORTS, type Sort } from "./posted";
import { PostedList } from "./posted-list";
import { index, type Asked, type Data, type Day } from "./templates";
import { UnpostedList } from "./unposted-list";
import "../../ui/kit/desk.css";
import "../../ui/kit/fields.css";
import "../../ui/kit/figures.css";
import "../../ui/kit/progress.css";
import "./index.css";

const SORT = { type: "videoCabinetSortType", direction: "videoCabinetSortDirection" };
/** Milliseconds after which the makers hear that it took long, and people see what the device knows. */
const LONG = 10_000;
/** How much room the films without a post took when they were last seen, and whose they were. */
let lastRoom = { address: "", height: 0 };

export default nModule("videoCabinet", { create: (screen) => new Cabinet(screen), index });

/** What belongs to one opening. */
interface Lists {
  readonly scope: Scope;
  readonly deeds: FilmDeeds;
  readonly posted: PostedList;
  readonly unposted: UnpostedList;
}

class Cabinet {
  readonly #screen: Screen<"videoCabinet">;
  #stands: OpeningOf["stands"] = "part";
  #lists: Lists | undefined;
  #isRefused = false;
  /** The latest try to sign in at the video server: an earlier one may fail after it. */
  #entering: symbol | undefined;
  #views: Data["views"] = "loading";
  #ratings: Data["ratings"] = "loading";
  #quota: Asked<Day> = "loading";
  /** Servers that didn't say how often their films were seen. */
  #silent: readonly string[] = [];
  #stream: ScreenHandles["streampeertube"] | undefined;
  #lookAtEnd = () => {};
  #started: Started<"videoCabinet", Data> | undefined;

  constructor(screen: Screen<"videoCabinet">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("videoCabinet"), noButtons: true };
  }

  getdata({ hear, scope, stands }: OpeningOf<"videoCabinet">): Data {
    const screen = this.#screen;
    const changed = () => this.#draw();
    const deeds: FilmDeeds = new FilmDeeds(screen, scope, {
      changed: (id) => {
        lists.unposted.redraw(id);
        lists.posted.redraw();
      },
      removed: (link) => {
        const list = lists.unposted.has(link) ? "unposted" : "posted";
        lists.unposted.removed(link);
        lists.posted.removed(link);
        changed();
        // The film may have had the focus, which goes to the heading of its list
        const heading = this.#started?.el.querySelector<HTMLElement>(`section:has([data-${list}]) h2`);
        if (heading && !focused()) takeFocus(heading);
      },
      renewed: (link) => {
        if (lists.unposted.has(link)) void lists.unposted.renew(link);
        void lists.posted.renew(link);
      },
    });
    const lists: Lists = {
      scope,
      deeds,
      posted: new PostedList(screen, scope, { deeds, sort: this.#storedSort, changed }),
      unposted: new UnpostedList(screen, scope, { deeds, changed }),
    };
    this.#lists = lists;
    this.#stands = stands;
    this.#isRefused = false;
    this.#views = knownViews(screen.app) || "loading";
    this.#ratings = this.#quota = "loading";
    this.#silent = [];
    hear(screen.platform.actionListeners, (outcome) => this.#follow(outcome));
    hear(screen.zsdk.changelisteners, ({ kind, ids }) => {
      if (kind !== "share") return;
      lists.posted.redraw(ids);
      changed();
    });
    return this.#data;
  }

  async init(started: Started<"videoCabinet", Data>): Promise<void> {
    const lists = this.#lists;
    const { el, scope } = started;
    const [unposted, posted] = ["unposted", "posted"].map((name) => el.querySelector<HTMLElement>(`[data-${name}]`));
    if (!lists || !unposted || !posted) return;
    this.#started = started;
    const begin = Date.now();
    lists.unposted.begin(unposted);
    const waiting = unposted.closest<HTMLElement>("[data-waiting]");
    const address = this.#screen.user.address.value;
    scope.own(() => {
      if (waiting?.offsetHeight && !lists.unposted.isLoading) lastRoom = { address, height: waiting.offsetHeight };
    });
    this.#attach();
    scope.own(() => this.#stream?.close());
    scope.hear(this.#screen.iclbks, () => {
      if (!this.#screen.errors.connection()) this.#again();
    });
    void this.#enter();
    void this.#readFigures();
    await lists.posted.begin(posted);
    if (scope.closed) return;
    const loadingTime = Date.now() - begin;
    if (loadingTime > LONG)
      this.#screen.Logger.error({
        err: "LONG_CABINET_LOADING",
        code: 485,
        level: "warning",
        payload: { loadingTime },
      });
    this.#watchEnd(started);
  }

  /** The next films come a screen before the end can be seen. */
  #watchEnd({ el, scope }: Started<"videoCabinet", Data>): void {
    const end = el.querySelector(".films-end");
    if (!end) return;
    const more = async () => {
      const posted = this.#lists?.posted;
      if (posted?.progress !== "more") return false;
      await posted.more();
      return true;
    };
    this.#lookAtEnd = watchListEnd(end, { ahead: "100%", more }, scope);
  }

  // ---------- What the account's own server tells ----------

  async #enter(): Promise<void> {
    const { Logger, sdk } = this.#screen;
    const { scope, unposted } = this.#lists ?? {};
    if (!scope || !unposted) return;
    const entering = (this.#entering = Symbol("entering"));
    const stop = scope.timeout(() => void unposted.loadRemembered().catch(reportError), LONG);
    try {
      const { host } = await scope.wait(sdk.peertubeHandler.me()).finally(stop);
      this.#isRefused = false;
      void this.#readQuota();
      await unposted.load(host);
    } catch (error) {
      if (scope.closed || entering !== this.#entering) return;
      sdk.peertubeHandler.clear();
      Logger.error({ err: "PEERTUBE_AUTH_ERROR_CABINET", code: 501, payload: failureNote(error) });
      this.#isRefused = true;
      this.#draw();
      rifticker.add(() => this.#explain());
      // This device remembers films, too
      await unposted.load(undefined);
    }
  }

  #explain(): void {
    const place = this.#started?.el.querySelector<HTMLElement>("[data-refusal]");
    if (place) void this.#screen.embed("abilityincrease", place, { template: "video" }).catch(() => {});
  }

  async #readQuota(): Promise<void> {
    if (this.#quota === "failed") this.#quota = "loading";
    this.#draw();
    this.#quota = await this.#screen.sdk.peertubeHandler.getQuotaStatus().catch((error: unknown) => {
      this.#report(error);
      return this.#quota === "loading" ? "failed" : this.#quota;
    });
    this.#draw();
  }

  // ---------- Figures ----------

  async #readFigures(): Promise<void> {
    const { app } = this.#screen;
    const ratings = allRatings(app).then(
      (all) => (this.#ratings = all),
      () => (this.#ratings = "failed"),
    );
    const views = allViews(app).then(
      ({ silent, total }) => {
        this.#silent = silent;
        this.#views = total ?? "failed";
      },
      (error: unknown) => {
        this.#report(error);
        this.#views = knownViews(app) || "failed";
      },
    );
    for (const asked of [ratings, views]) void asked.then(() => this.#draw());
    await Promise.all([ratings, views]);
  }

  #report(error: unknown): void {
    this.#screen.Logger.error({ err: "videoCabinetError", code: 502, payload: failureNote(error) });
  }

  // ---------- What the person does ----------

  /** Asks again for what hasn't been answered, and only for that. */
  #again(): void {
    const { posted, unposted } = this.#lists ?? {};
    const { films, silent = [] } = unposted ?? {};
    if (this.#isRefused || films?.isListMissing || films?.arePostsUnknown || silent.length > 0) void this.#enter();
    else if (this.#quota === "failed") void this.#readQuota();
    if (this.#views === "failed" || this.#ratings === "failed" || this.#silent.length > 0) void this.#readFigures();
    if (posted?.progress === "failed") void posted.more().then(this.#lookAtEnd);
    else void posted?.again();
  }

  #follow(outcome: ActionOutcome): void {
    const { posted, unposted } = this.#lists ?? {};
    const { status, type } = outcome;
    if (type === "contentDelete") return this.#lookAgain(outcome.alias.txid, status === "rejected");
    if (type !== "share" || !this.#screen.user.isItMe(outcome.alias.actor ?? outcome.alias.address)) return;
    const isFilm = outcome.alias.itisvideo();
    if (!isFilm && !outcome.alias.itisaudio()) return;
    if (outcome.alias.editing) return posted?.redraw([outcome.alias.txid]);
    // Recordings wait for their post as films do; those that have one aren't listed
    if (isFilm) posted?.follow(outcome);
    const { txid, url } = outcome.alias;
    const isPosted = status !== "rejected" || posted?.shows(url, txid) === true;
    if (unposted?.films.posted(url, isPosted)) unposted.show();
    this.#draw();
  }

  /** A post was deleted, or its deletion refused. A film without a post waits for another one. */
  #lookAgain(txid: string, isThere: boolean): void {
    const { posted, unposted } = this.#lists ?? {};
    const link = posted?.linkOf(txid);
    if (!posted || !unposted || !link) return;
    if (unposted.films.posted(link, isThere || posted.shows(link, txid))) unposted.show();
    posted.redraw([txid]);
    this.#draw();
  }

  #begin(words: string, sort: Sort): void {
    const place = this.#started?.el.querySelector<HTMLElement>("[data-posted]");
    if (place) void this.#lists?.posted.begin(place, words, sort).then(this.#lookAtEnd);
  }

  get #storedSort(): Sort {
    const { deviceStorage } = this.#screen.app;
    const [type, direction] = [SORT.type, SORT.direction].map((key) => deviceStorage.getItem(key));
    return SORTS.find((sort) => sort === `${type ?? "id"} ${direction ?? "desc"}`) ?? "id desc";
  }

  #keepSort(sort: Sort): void {
    const { deviceStorage } = this.#screen.app;
    const [type = "", direction = ""] = sort.split(" ");
    deviceStorage.setItem(SORT.type, type);
    deviceStorage.setItem(SORT.direction, direction);
  }

  // ---------- New films ----------

  async #upload(): Promise<void> {
    const running = this.#running;
    if (running) return running.show();
    const record = { id: "uploadpeertube", inWnd: true, history: false, independent: true } as const;
    await this.#screen.nav.api.load({ ...record, essenseData: {} });
    this.#attach();
  }

  /** The button is busy until the window stands: another press would open a second one. */
  #open({ currentTarget: button }: Event, open: () => Promise<void>): void {
    if (button instanceof Element && !isWorking(button)) void working(button, open()).catch(() => {});
  }

  get #running() {
    return this.#screen.app.module("uploadpeertube")?.hooks?.running;
  }

  /** Listens to the upload that is running, also if it was begun elsewhere. It goes on when the cabinet has closed. */
  #attach(): void {
    const { scope } = this.#lists ?? {};
    const running = this.#running;
    if (!running || !scope) return;
    scope.hear(running.clbks.added, (link) => this.#arrived(link));
    scope.own(() => {
      if (!running.uploading()) running.close();
    });
  }

  async #goLive(): Promise<void> {
    this.#stream?.close();
    const { api } = this.#screen.nav;
    const record = { id: "streampeertube", inWnd: true, history: false, independent: true } as const;
    const { handle } = await api.load({ ...record, essenseData: { isAlone: true } });
    const { scope } = this.#lists ?? {};
    if (!scope || scope.closed) return handle.close();
    this.#stream = handle;
    scope.hear(handle.clbks.added, (link) => this.#arrived(link));
    scope.hear(handle.clbks.closed, () => {
      if (this.#stream === handle) this.#stream = undefined;
    });
  }

  #arrived(link: string): void {
    void this.#lists?.unposted.renew(link);
    void this.#readQuota();
  }

  // ---------- What is shown ----------

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    const { posted, unposted } = this.#lists ?? {};
    const { films, isLoading = true } = unposted ?? {};
    const problems: LabelKey[] = [];
    if (films?.isListMissing) problems.push("cabinet_listMissing");
    if (films?.arePostsUnknown) problems.push("cabinet_postsUnknown");
    return {
      stands: this.#stands,
      isRefused: this.#isRefused,
      views: this.#views,
      ratings: this.#ratings,
      quota: this.#quota,
      unposted: {
        count: films?.films.length ?? 0,
        isLoading,
        room: lastRoom.address === this.#screen.user.address.value ? lastRoom.height : 0,
        hasMore: unposted?.hasMore ?? false,
        problems,
      },
      posted: {
        count: posted?.count ?? 0,
        progress: posted?.progress ?? "loading",
        words: posted?.words ?? "",
        sort: posted?.sort ?? "id desc",
      },
      // If the video server doesn't let the person in, the page says so already
      silent: [
        ...new Set([...(this.#isRefused ? [] : this.#silent), ...(posted?.silent ?? []), ...(unposted?.silent ?? [])]),
      ],
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    upload: (event) => this.#open(event, () => this.#upload()),
    stream: (event) => this.#open(event, () => this.#goLive()),
    search: (words) => {
      const { posted } = this.#lists ?? {};
      if (posted && words !== posted.words) this.#begin(words, posted.sort);
    },
    order: (sort) => {
      this.#keepSort(sort);
      this.#begin(this.#lists?.posted.words ?? "", sort);
    },
    all: () => this.#lists?.unposted.showAll(),
    more: () => void this.#lists?.posted.more().then(this.#lookAtEnd),
    again: () => this.#again(),
  };
}
