/** Somebody's page while it is open: who it is, what changes them, and what the reader has chosen there. */
import { codeOf } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import { shuffled } from "../../base/random";
import { markup, type SafeHtml } from "../../base/safe-html";
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import { nameOf } from "../../cards/person";
import { joinHref, splitHref, type Parameters } from "../../frame/href";
import type { EssenseData } from "../../frame/load-record";
import type { Screen, Started } from "../../frame/screen";
import { ricfbl } from "../../page/idle";
import { rifticker } from "../../page/ticker";
import type { pUserInfo } from "../../payloads/shown-profile";
import { lightCircles } from "../../ui/circles";
import { showPresentWay } from "../../ui/present-way";
import { SearchBox } from "../../ui/search-box";
import { upbutton } from "../../ui/up-button";
import type { Acquaintances } from "./beside";
import { Content } from "./content";
import { AuthorDeeds } from "./deeds";
import { frames, isSearch, tagsIn, type Frame, type Section, type View } from "./frames";
import { peopleOf } from "./relations";
import { information, type Data, type Shown } from "./templates";

export interface Opening {
  /** An address or a name; one's own page without it. */
  readonly asked: string;
  readonly frame: keyof typeof frames;
  readonly address: Parameters;
  /** The page's address names what is shown. */
  readonly isPage: boolean;
  readonly returns: boolean;
  readonly scope: Scope;
}

/** How many people of each list stand beside the posts. */
const FACES = 10;

export class OpenAuthor {
  readonly #screen: Screen<"authorn">;
  readonly #scope: Scope;
  readonly #frame: Frame;
  readonly #isPage: boolean;
  readonly #asked: string;
  /** The account's address; until that is known, the name that was asked for. */
  #author: string;
  #lack: Shown["lack"];
  #known: pUserInfo | undefined;
  #address: Parameters;
  #view: View;
  /** The section that was read before the search. */
  #before: Section = "common";
  #returns: boolean;
  #deeds: AuthorDeeds;
  #content: Content | undefined;
  /** A cover that the person has just chosen, until it is theirs. */
  #newCover = "";
  #lostCover = "";
  #isCoverKnown = false;
  #isAboutWhole = false;
  #linked: ((words: string) => SafeHtml) | undefined;
  #search: SearchBox | undefined;
  #people: readonly Acquaintances[] = [];
  #el: HTMLElement | undefined;
  #draw: () => void = () => {};

  constructor(screen: Screen<"authorn">, { asked, frame, address, isPage, returns, scope }: Opening) {
    this.#screen = screen;
    this.#scope = scope;
    this.#frame = frames[frame];
    this.#isPage = isPage;
    this.#asked = asked || screen.user.address.value;
    this.#author = this.#asked;
    this.#address = address;
    this.#returns = returns;
    this.#view = this.#read(address);
    this.#deeds = new AuthorDeeds(screen, this.#author);
    this.#lack = this.#profile ? undefined : "loading";
    if (isSearch(this.#view)) this.#openSearch();
  }

  get asked(): string {
    return this.#asked;
  }

  // ---------- What is shown ----------

  get #profile(): pUserInfo | undefined {
    // The store may have dropped the record: long lists push others out
    return (this.#known = this.#screen.zsdk.userInfo.get(this.#author) ?? this.#known);
  }

  get data(): Data {
    const { app, sdk, user, zsdk } = this.#screen;
    const profile = this.#profile;
    const author = this.#author;
    const form = zsdk.userInfo.getShortForm(author);
    const isMine = user.isItMe(author);
    const about = profile?.about ?? "";
    return {
      shown: {
        form,
        profile,
        lack: this.#lack,
        isMine,
        isLocked: sdk.user.reputationBlocked(author),
        isPage: this.#isPage,
        cover: this.#cover,
        about: this.#linked?.(about) ?? about,
        isAboutWhole: this.#isAboutWhole,
        view: this.#view,
        tabs: this.#frame.tabs,
        search: this.#search?.el,
        canWrite: isMine && this.#isPage && !app.mobileview && !app.television && user.validate(),
        canChangeAccount: isMine && this.#frame === frames.reports,
        canSeeCollections: user.getstate() === 1 && !app.mobileview,
        people: this.#people,
        deeds: this.#deeds,
        hrefOf: (section) => this.#hrefOf({ section }),
        on: this.#on,
      },
    };
  }

  /** The picture on top; empty if the reader has blocked the author. */
  get #cover(): string {
    const { platform, zsdk } = this.#screen;
    if (this.#newCover) return this.#newCover;
    const cover = zsdk.accSet.get(this.#author)?.cover ?? "";
    const isHidden = platform.api.bond(this.#author).blocked || zsdk.userInfo.getShortForm(this.#author).deleted;
    return cover === this.#lostCover || isHidden ? "" : cover;
  }

  /** Loads what isn't known of the author. Settles when there is something to read, or the reason why not. */
  async start({ el, draw }: Pick<Started<"authorn", Data>, "el" | "draw">): Promise<void> {
    this.#el = el;
    this.#draw = () => {
      if (this.#scope.closed) return;
      draw(this.data);
      rifticker.add(() => this.#drawn());
    };
    // When the reader goes from one author to another, these places still hold what belongs to the one before
    for (const part of el.querySelectorAll(".author-collections, .author-write, .author-up, .author-ground"))
      part.replaceChildren();
    this.#listen();
    this.#drawn();
    const isKnown = this.#lack === undefined;
    const loading = this.#load();
    if (!isKnown) await loading;
    // Somebody who comes back finds the posts at once. For others the name is drawn first
    if (!isKnown || !this.#returns) await nameSeen();
    await this.#open();
  }

  #drawn(): void {
    const el = this.#el;
    if (!el || this.#scope.closed) return;
    const { platform, zsdk } = this.#screen;
    if (this.#isPage && !this.#lack) platform.titleManager.page(nameOf(zsdk.userInfo.getShortForm(this.#author)));
    // Circles in place of a cover. Behind one nobody would see them, and drawing them takes longer than all the rest
    const ground = this.#isCoverKnown && !this.#cover && el.querySelector<HTMLElement>(".author-ground:empty");
    if (ground) lightCircles(ground, { quantity: 15 });
    // The first tab can be seen in any case
    if (this.#view.section === "common") return;
    showPresentWay(el.querySelector(".author-bar > .tabs"));
  }

  // ---------- Who it is ----------

  async #load(): Promise<void> {
    const { sdk, zsdk } = this.#screen;
    try {
      const isKnown = this.#profile !== undefined;
      const author = isKnown ? this.#author : await this.#scope.wait(sdk.users.addressByName(this.#asked));
      if (author && author !== this.#author) {
        this.#author = author;
        this.#deeds = new AuthorDeeds(this.#screen, author);
      }
      if (author) await this.#scope.wait(zsdk.userInfo.load(author, true));
      if (this.#isWithoutProfile()) return;
      this.#lack = this.#profile ? undefined : "unknown";
    } catch (error) {
      if (this.#scope.closed || codeOf(error) === "closed") return;
      // What is known can be read all the same
      this.#lack = this.#profile ? undefined : "failed";
    }
    this.#draw();
    if (this.#lack) return;
    // One's own page is a beginning: no way leads back from here
    if (this.#frame === frames.reports && this.#isPage && this.#screen.user.isItMe(this.#author))
      this.#screen.nav.api.backChainClear();
    this.#showCover();
    ricfbl(() => {
      void this.#fillSides();
      if (!this.#screen.user.isItMe(this.#author)) void sdk.activity.adduser("visited", this.#author).catch(() => {});
    });
  }

  #showCover(): void {
    const show = () => {
      this.#isCoverKnown = true;
      this.#draw();
      this.#deeds.askIfPaid();
    };
    void this.#screen.zsdk.accSet.load(this.#author).then(show, show);
  }

  /**
   * People who have just registered, or whom others may not see, are led to their profile. Answers whether nothing can
   * be shown here.
   */
  #isWithoutProfile(): boolean {
    const { redirect, sdk, user } = this.#screen;
    if (!this.#isPage || !user.isItMe(this.#author)) return false;
    if (this.#profile && !sdk.user.reputationBlocked(this.#author)) return false;
    // A registered account has a profile: it just couldn't be loaded
    if (!this.#profile && user.validate()) {
      this.#lack = "failed";
      this.#draw();
      return true;
    }
    void redirect("userpage?id=test").catch(() => {});
    return true;
  }

  // ---------- What stands around ----------

  /** Fills the places around the posts, once the posts are on their way. */
  async #fillSides(): Promise<void> {
    const el = this.#el;
    if (!el || this.#scope.closed) return;
    const { app } = this.#screen;
    const write = el.querySelector<HTMLElement>(".author-write:empty");
    if (write) this.#embed("share", write, { minimized: true, post: () => {} });
    if (!this.#isPage || app.mobileview) return;
    const up = el.querySelector<HTMLElement>(".author-up:empty");
    if (up && !app.television) upbutton(up, this.#screen, this.#scope);
    const collections = el.querySelector<HTMLElement>(".author-collections:empty");
    if (collections) {
      const loaded = (count: number) => {
        if (!this.#scope.closed) collections.hidden = count === 0 && !this.#screen.user.isItMe(this.#author);
      };
      this.#embed("collections", collections, { address: this.#author, preview: true, loaded });
    }
    await this.#learnPeople();
  }

  /** Embeds a screen that ends with this author: the next one's page has the same places. */
  #embed<Id extends "share" | "collections">(id: Id, el: HTMLElement, essenseData: EssenseData<Id>): void {
    const record = { id, el, eid: makeid(), within: this.#scope, essenseData };
    void this.#screen.nav.api.load(record).catch(() => {});
  }

  /**
   * Chooses the people who stand beside the posts. Those who were shown stay where they are, unless they have left the
   * list.
   */
  async #learnPeople(): Promise<void> {
    const { app, sdk } = this.#screen;
    const isListed = this.#frame.tabs.some(({ section }) => section === "followers");
    if (!this.#isPage || app.mobileview || isListed) return;
    const groups = await Promise.all(
      (["following", "followers"] as const).map(async (list): Promise<Acquaintances> => {
        const found = await peopleOf(this.#screen, this.#author, list).catch(() => undefined);
        const known = this.#people.find((group) => group.list === list);
        if (!found) return known ?? { list, some: [], count: 0 };
        const { addresses, count } = found;
        const all = new Set(addresses);
        const before = known?.some.filter((one) => all.has(one)) ?? [];
        for (const one of before) all.delete(one);
        return { list, some: [...before, ...shuffled([...all])].slice(0, FACES), count };
      }),
    );
    const some = groups.flatMap((group) => group.some);
    if (some.length > 0) await sdk.users.get(some, true).catch(() => {});
    this.#people = groups;
    this.#draw();
  }

  #listen(): void {
    const { errors, events, platform, sdk, user, zsdk, app } = this.#screen;
    const scope = this.#scope;
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => {
      if (kind === "userInfo" && (ids.has(this.#author) || ids.has(user.address.value))) this.#draw();
    });
    scope.hear(platform.api.changed, (address) => {
      this.#draw();
      if (address === this.#author || user.isItMe(this.#author)) void this.#learnPeople();
    });
    scope.hear(platform.actionListeners, ({ type }) => {
      if (type === "userInfo" || type === "accDel" || type === "accSet") this.#draw();
    });
    scope.hear(sdk.newmaterials.clbks.update, () => this.#draw());
    scope.hear(sdk.paidsubscription.updatepaiddata, (address) => {
      if (address === this.#author) this.#draw();
    });
    const complete = () => {
      if (errors.connection()) return;
      if (this.#lack === "failed") return this.#on.again();
      if (this.#lack !== undefined) return;
      this.#lostCover = "";
      this.#showCover();
      void this.#fillSides();
    };
    // What was asked for without a network may fail only after it is back
    scope.hear(errors.clbks, complete);
    scope.listen(window, "online", complete);
    let isTouch = app.mobileview;
    scope.hear(events.resize, () => {
      if (app.mobileview === isTouch) return;
      isTouch = app.mobileview;
      this.#draw();
      ricfbl(() => void this.#fillSides());
    });
    // This makes links in what the author says of themselves. It is loaded late, since most of these texts have none
    void import("../../ui/linked-text").then(({ findAndReplaceLink }) => {
      this.#linked = (words) => findAndReplaceLink(markup`${words}`, this.#screen.nav.ownLinks, true);
      if (this.#profile?.about) this.#draw();
    }, reportError);
  }

  // ---------- What can be read ----------

  #read(address: Parameters): View {
    const view = this.#frame.read(address);
    return this.#screen.app.television ? { ...view, section: "video", words: "", tags: [] } : view;
  }

  /** Only the parameters of the address have changed, and it is still the same author. */
  async follow(address: Parameters, returns: boolean): Promise<void> {
    const before = JSON.stringify([this.#view, this.#address["s"], this.#address["r"]]);
    if (!isSearch(this.#view)) this.#before = this.#view.section;
    this.#address = address;
    this.#view = this.#read(address);
    this.#returns = returns;
    if (JSON.stringify([this.#view, address["s"], address["r"]]) === before) return;
    if (isSearch(this.#view)) this.#openSearch();
    else this.#search = undefined;
    const opening = this.#open();
    this.#draw();
    await opening;
  }

  async #open(): Promise<void> {
    const place = this.#el?.querySelector<HTMLElement>(".author-content");
    if (!place || this.#scope.closed) return;
    const { app, e } = this.#screen;
    this.#content ??= new Content(this.#screen, {
      author: this.#author,
      scope: this.#scope,
      isPage: this.#isPage,
      links: {
        all: this.#hrefOf({ section: "common" }),
        post: (txid) => this.#hrefOf({ section: "post", material: txid }),
        feedFrom: (txid) => this.#hrefOf({ section: "common" }, { s: txid, msh: "1" }),
      },
      info: () => information({ shown: this.data.shown, e, app }),
      cancelSearch: () => this.#go({ section: this.#before }),
    });
    await this.#content.open(place, this.#view, this.#address, this.#returns);
  }

  #hrefOf(view: Partial<View>, more: Parameters = {}): string {
    // From a window such a link opens the author's whole page
    if (!this.#isPage) return joinHref("author", { address: this.#author, ...this.#frame.write(view), ...more });
    const { path, parameters } = splitHref(this.#screen.nav.get.href());
    const named = { ...(parameters["address"] && { address: parameters["address"] }) };
    return joinHref(path, { ...named, ...this.#frame.write(view), ...more });
  }

  /** Shows another section. From a window the page's address doesn't change, since it is about something else. */
  #go(view: Partial<View>): void {
    if (!this.#isPage) return void this.follow(this.#frame.write(view), false);
    const href = this.#hrefOf(view);
    void this.#screen.nav.api.load({ href, history: true, handler: true, noscroll: true }).catch(() => {});
  }

  #openSearch(): void {
    const { e, zsdk } = this.#screen;
    const name = nameOf(zsdk.userInfo.getShortForm(this.#author));
    this.#search ??= new SearchBox(
      e,
      {
        label: e("searchAuthor", name),
        search: (words) => {
          const tags = words.includes("#") ? tagsIn(words) : [];
          this.#go({ section: "common", ...(tags.length > 0 ? { tags } : { words }) });
        },
        cleared: () => {
          if (isSearch(this.#view)) this.#go({ section: this.#before });
        },
      },
      this.#scope,
    );
    const { words, tags } = this.#view;
    this.#search.words = words || tags.map((tag) => `#${tag}`).join(" ");
  }

  // ---------- What people do with it ----------

  readonly #on: Shown["on"] = {
    again: () => {
      this.#lack = "loading";
      this.#draw();
      void this.#load().then(async () => {
        await nameSeen();
        await this.#open();
      });
    },
    section: (event: MouseEvent, section: Section) => {
      // With these keys the browser opens the link beside this page
      if (event.ctrlKey || event.metaKey || event.shiftKey) return;
      event.preventDefault();
      if (section !== this.#view.section || isSearch(this.#view)) this.#go({ section });
    },
    search: () => {
      if (this.#search) {
        this.#search = undefined;
        if (isSearch(this.#view)) this.#go({ section: this.#before });
      } else {
        this.#openSearch();
        rifticker.add(() => rifticker.add(() => this.#search?.focus()));
      }
      this.#draw();
    },
    changeCover: () => void this.#changeCover().catch((error: unknown) => this.#screen.platform.errorHandler(error)),
    showAbout: () => {
      this.#isAboutWhole = true;
      this.#draw();
    },
    coverFailed: () => {
      this.#lostCover = this.#cover;
      this.#draw();
    },
  };

  async #changeCover(): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const { chooseCover } = await import("./cover");
    const cover = await chooseCover(this.#screen);
    if (!cover || this.#scope.closed) return;
    this.#newCover = cover;
    this.#draw();
    const answers = { btn1text: e("setcoverquestionyes"), btn2text: e("setcoverquestionno") };
    const isWanted = await widgets.ask(e("setcoverquestion"), answers);
    try {
      // `setCover` tells the person what went wrong
      if (isWanted && (await sdk.users.setCover(cover).catch(() => undefined))) widgets.successCheck();
    } finally {
      this.#newCover = "";
      this.#draw();
    }
  }
}

/** Waits until the author's name is drawn. To begin with the posts takes long, and would hold it up. */
async function nameSeen(): Promise<void> {
  await rifticker.frame();
  await waitPromise(0);
}
