/**
 * What the person has done, by kinds: acts on the chain, collections, watched videos, and what still waits to be sent.
 */
import type { Scope } from "../../base/scope";
import { parseUrl } from "../../base/video-link";
import { waitPromise } from "../../base/wait";
import { pendingAct } from "../../cards/pending-act";
import { openPost } from "../../cards/post-opening";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Translate } from "../../localization/texts";
import { takeBack } from "../../platform/posts/refused-posts";
import type { Action } from "../../queue/action";
import { html, icon, nothing, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { draw } from "../../ui/insert";
import { watchListEnd } from "../../ui/list-end";
import { LongList } from "../../ui/long-list";
import type { WindowDescriptor } from "../../ui/widgets";
import { quotedPost } from "./meaning";
import { ActivityPages, groupOf, type Activity } from "./pages";
import { isShown, row, videoRow, type RowHost, type Watched } from "./rows";
import { filtersOf, isTab, TAB_IDS, TABS, type TabId } from "./tabs";
import "../../ui/kit/money.css";
import "../../ui/kit/notice-rows.css";
import "../../ui/kit/tabs.css";
import "./index.css";

type Entry =
  | { readonly id: string; readonly group: ReturnType<typeof groupOf> }
  | { readonly id: string; readonly activity: Activity }
  | { readonly id: string; readonly watched: Watched };

interface Data {
  readonly tab: TabId;
  readonly pending: readonly Action[];
  readonly lack: "empty" | "failed" | undefined;
  /** Whether the screen shows its own name. A window has it above. */
  readonly hasTitle: boolean;
  readonly on: { choose(tab: TabId): void; cancel(act: Action): void; again(): void };
}

const STORED = "activityFilter";
/** Pixels: how long before its place can be seen the next page is asked for, and about how tall a row is. */
const AHEAD = "500px";
const ROW = 76;
/** Milliseconds until a page that didn't come is asked for again. */
const PAUSE = 3000;
/** Milliseconds after which somebody who waits for their films is told why. */
const PATIENCE = 10_000;

export default nModule("activities", { create: (screen) => new ActivityLog(screen), index });

class ActivityLog {
  readonly #screen: Screen<"activities">;
  #tab: TabId = "all";
  #lack: Data["lack"];
  #hasTitle = false;
  #started: Started<"activities", Data> | undefined;
  /** Ends when another tab of the log is opened: what comes late for this one isn't shown then. */
  #tabScope: Scope | undefined;

  constructor(screen: Screen<"activities">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("ractivities"), noButtons: true };
  }

  getdata({ essenseData: { activityFilter }, stands }: OpeningOf<"activities">): Data {
    const stored = this.#screen.app.deviceStorage.getItem(STORED);
    this.#tab = isTab(activityFilter) ? activityFilter : isTab(stored) ? stored : "all";
    this.#lack = undefined;
    this.#hasTitle = stands === "page";
    return this.#data;
  }

  init(started: Started<"activities", Data>): void {
    const { Actions } = this.#screen.app;
    this.#started = started;
    started.scope.own(Actions.on("change", () => started.draw(this.#data)));
    const again = () => {
      if (this.#lack === "failed") this.#apply(this.#tab);
    };
    started.scope.hear(this.#screen.iclbks, again);
    started.scope.listen(window, "online", again);
    void this.#meet().then(() => started.draw(this.#data), reportError);
    this.#apply(this.#tab);
  }

  /** Loads the people and posts that waiting acts are about, so that rows can name them. */
  async #meet(): Promise<void> {
    const { sdk, zsdk } = this.#screen;
    const acts = this.#data.pending.map((act) => act.get());
    const addresses = acts.flatMap((act) => ("address" in act && typeof act.address === "object" ? act.address.v : []));
    const posts = acts.flatMap((act) => (act.type === "upvoteShare" ? act.share.v : []));
    await Promise.allSettled([sdk.users.get(addresses, true), zsdk.share.load(posts)]);
  }

  get #data(): Data {
    const pending = this.#screen.app.Actions.getCurrentAccount()?.waiting ?? [];
    return {
      tab: this.#tab,
      pending: pending.toSorted((one, other) => Number(other.added) - Number(one.added)),
      lack: this.#lack,
      hasTitle: this.#hasTitle,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    choose: (tab) => {
      if (tab === this.#tab) return;
      this.#screen.app.deviceStorage.setItem(STORED, tab);
      this.#apply(tab);
    },
    cancel: (act) => void this.#cancel(act).catch((error: unknown) => this.#screen.platform.errorHandler(error)),
    again: () => this.#apply(this.#tab),
  };

  async #cancel(act: Action): Promise<void> {
    const { widgets, e, app } = this.#screen;
    if (await widgets.ask(e("actions_rejectedByUser_question"), { btn1text: e("dyes"), btn2text: e("dno") }))
      await takeBack(app, act);
  }

  #apply(tab: TabId): void {
    const { el, scope, draw: show } = this.#started ?? {};
    if (!el || !scope || !show) return;
    this.#tab = tab;
    this.#lack = undefined;
    show(this.#data);
    el.querySelector(`[data-tab="${tab}"]`)?.scrollIntoView({ block: "nearest", inline: "center" });
    this.#tabScope?.close();
    this.#tabScope = scope.child();
    const [rows, end] = [".activity-list", ".activity-end"].map((name) => el.querySelector<HTMLElement>(name));
    if (!rows || !end) return;
    rows.replaceChildren();
    draw(end, html``);
    const list = this.#list(rows, this.#tabScope);
    const filters = filtersOf(tab);
    if (filters) this.#read(new ActivityPages(this.#screen.app, filters), list, end, this.#tabScope);
    else if (tab === "video") void this.#showVideos(list, end, this.#tabScope);
  }

  #list(rows: HTMLElement, scope: Scope): LongList<Entry> {
    const { app, e, nav, platform } = this.#screen;
    const host: RowHost = {
      app,
      e,
      nav,
      platform,
      openPost: (href, options) => void openPost(nav, href, options),
    };
    const el = document.createElement("div");
    rows.append(el);
    return new LongList<Entry>({
      el,
      scope,
      key: ({ id }) => id,
      draw: (entry) =>
        "group" in entry
          ? html`<h2 class="activity-group">${e(entry.group)}</h2>`
          : "watched" in entry
            ? videoRow(entry.watched, host)
            : row(entry.activity, host),
      guess: ROW,
      scroller: rows.closest(".customscroll") ?? undefined,
    });
  }

  /** Loads page after page, each as the reader comes near to its place. */
  #read(pages: ActivityPages, list: LongList<Entry>, end: HTMLElement, scope: Scope): void {
    let group: string | undefined;
    let isLoading = false;
    /** Answers whether the page has come. */
    const more = async (): Promise<boolean> => {
      if (isLoading || pages.isOver) return true;
      isLoading = true;
      this.#showLoading(end);
      try {
        const page = await pages.next();
        await this.#loadQuoted(page);
        if (scope.closed) return true;
        const now = new Date();
        const entries = page.filter(isShown).flatMap((activity): readonly Entry[] => {
          const present = groupOf(new Date(activity.time * 1000), now);
          const entry = { id: activity.hash, activity };
          if (present === group) return [entry];
          group = present;
          return [{ id: `${present} ${activity.hash}`, group: present }, entry];
        });
        list.append(entries);
        if (pages.isOver && list.length === 0) this.#say("empty");
        return true;
      } catch {
        if (!scope.closed && list.length === 0) this.#say("failed");
        return false;
      } finally {
        isLoading = false;
        if (!scope.closed) draw(end, html``);
      }
    };
    const goOn = async () => {
      if (!(await more())) await waitPromise(PAUSE);
      return !pages.isOver && !this.#lack;
    };
    watchListEnd(end, { ahead: AHEAD, more: goOn }, scope);
  }

  /** Loads the posts that rows quote, and whether the person may read them. */
  async #loadQuoted(page: readonly Activity[]): Promise<void> {
    const { shares } = this.#screen.sdk.node;
    const ids = page.flatMap((activity) => (activity.txType === "collection" ? [] : (quotedPost(activity) ?? [])));
    if (ids.length > 0) await shares.askIfPaid(await shares.getbyid([...new Set(ids)]).catch(() => []));
  }

  async #showVideos(list: LongList<Entry>, end: HTMLElement, scope: Scope): Promise<void> {
    const { app, sdk, zsdk } = this.#screen;
    const { videos } = sdk;
    this.#showLoading(end);
    // Fails if the code for the history couldn't be loaded, as without a network
    const history = await videos.historygetall().catch(() => undefined);
    if (scope.closed) return;
    if (!history) {
      draw(end, html``);
      return this.#say("failed");
    }
    const watched = history.flatMap(({ date, share: post }) =>
      post && date && parseUrl(post.url).type === "peertube" ? { post, date } : [],
    );
    // Whether all films have an answer; "it is gone" is one, too
    const isAnswered = () => watched.every(({ post }) => videos.storage.has(post.url));
    const asking = videos.infoshares(watched.map(({ post }) => post)).catch(() => {});
    await Promise.race([asking, waitPromise(app.isonline() ? PATIENCE : 0)]);
    if (scope.closed) return;
    draw(end, html``);
    const known = watched.filter(({ post }) => zsdk.share.videos.has(post.url));
    const latest = known.toSorted((one, other) => Number(other.date) - Number(one.date));
    list.append(latest.map((video) => ({ id: video.post.txid, watched: video })));
    if (latest.length > 0) return;
    this.#say(isAnswered() ? "empty" : "failed");
    await asking;
    if (!scope.closed && this.#lack === "failed" && isAnswered()) this.#apply(this.#tab);
  }

  #showLoading(end: HTMLElement): void {
    draw(end, html`<span class="spinner" role="status" aria-label="${this.#screen.e("loading")}"></span>`);
  }

  #say(lack: Data["lack"]): void {
    this.#lack = lack;
    this.#started?.draw(this.#data);
  }
}

function index(data: TemplateData<Data, "activities">): Template {
  const { e, app, tab, pending, lack, hasTitle, on } = data;
  const name = (id: TabId) => html`
    <button
      class="tab"
      role="tab"
      data-tab="${id}"
      aria-selected="${id === tab}"
      tabindex="${id === tab ? "0" : "-1"}"
      @click=${() => on.choose(id)}
      @keydown=${(event: KeyboardEvent) => step(event, id, on.choose)}
    >
      ${e(TABS[id].label)}${
        id === "pending" && pending.length > 0 ? html` <span class="count">${pending.length}</span>` : nothing
      }
    </button>
  `;
  const acts = () =>
    pending.length === 0
      ? html`<p class="empty">${e("actions_no_pending_actions")}</p>`
      : html`<div class="list" role="list">
          ${pending.map((act) => pendingAct(act, { e, app, cancel: on.cancel }))}
        </div>`;
  return html`
    <div class="columns">
      <section class="column-main">
        ${hasTitle ? html`<h1 class="page-title">${e("ractivities")}</h1>` : nothing}
        <div class="tabs activity-tabs" role="tablist" aria-label="${e("ractivities")}">${TAB_IDS.map(name)}</div>
        <div role="tabpanel" aria-label="${e(TABS[tab].label)}">
          ${tab === "pending" ? acts() : lack ? instead(lack, e, on) : nothing}
          <div class="activity-list"></div>
          <div class="activity-end"></div>
        </div>
      </section>
    </div>
  `;
}

function instead(lack: NonNullable<Data["lack"]>, e: Translate, { again }: Data["on"]): Template {
  return lack === "empty"
    ? html`<div class="empty">
        ${icon("clock")}
        <p>${e("a_empty")}</p>
      </div>`
    : notReached(e, again);
}

/** Arrow keys go from tab to tab. */
function step(event: KeyboardEvent, tab: TabId, choose: (tab: TabId) => void): void {
  const way = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
  const next = way && TAB_IDS.at((TAB_IDS.indexOf(tab) + way) % TAB_IDS.length);
  if (!next) return;
  event.preventDefault();
  choose(next);
  const tabs = (event.currentTarget as HTMLElement).parentElement;
  tabs?.querySelector<HTMLElement>(`[data-tab="${next}"]`)?.focus();
}
