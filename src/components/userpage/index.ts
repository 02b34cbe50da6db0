/**
 * Everything about one's own account: its entries beside the screen that was chosen among them. On phones it opens in a
 * window as the main menu. Its address names the entry: `userpage?id=wallet`.
 */
import { CodedError, codeOf } from "../../base/coded-error";
import { nModule } from "../../frame/module";
import { splitHref, type Parameters } from "../../frame/href";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { ScreenId } from "../../frame/screen-ids";
import type { Opened } from "../../frame/load-record";
import { copycleartext } from "../../page/clipboard";
import { rifticker } from "../../page/ticker";
import type { Relation } from "../../payloads/shown-profile";
import type { UserStateRecord } from "../../net/wire/records";
import { html, icon } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { draw } from "../../ui/insert";
import type { WindowDescriptor } from "../../ui/widgets";
import { isWorking, working } from "../../ui/working";
import { entriesOf, type Entry, type Own } from "./entries";
import type { AccountHubOptions } from "./options";
import { index, type Data } from "./templates";
import "../../ui/kit/fields.css";
import "./index.css";

/** Milliseconds until the menu closes when an entry opens elsewhere. That has to be seen first. */
const AFTERWARDS = 200;
/** Names the entry that is open in the window: a step back leads to the menu again. */
const ENTRY = "entry";

export default nModule("userpage", { create: (screen) => new AccountHub(screen), index });

class AccountHub {
  readonly #screen: Screen<"userpage">;
  #options: AccountHubOptions = {};
  #isPrimary = false;
  #state: UserStateRecord | undefined;
  #entries: readonly Entry[] = [];
  #present = "";
  /** The open entry has a place in the browser's history. */
  #hasPlace = false;
  #opened: Opened | undefined;
  /** Locks the application. Only for people who have a PIN. */
  #lock: (() => void) | undefined;
  /** Gets the newest release. Only where no store does that. */
  #update: ((event: Event) => void) | undefined;
  /** Counts the entries that were opened: only the last one is shown. */
  #openings = 0;
  #started: Started<"userpage", Data> | undefined;

  constructor(screen: Screen<"userpage">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return {
      class: "wnduserpage normalizedmobile maxheight by-content",
      label: this.#screen.e("menu"),
      noButtons: true,
    };
  }

  async getdata({ essenseData, parameters, stands }: OpeningOf<"userpage">): Promise<Data> {
    const { sdk } = this.#screen;
    this.#options = essenseData;
    this.#isPrimary = stands === "page";
    this.#opened = undefined;
    this.#state = await sdk.ustate.me().catch(() => undefined);
    this.#entries = entriesOf(this.#screen, this.#state);
    // Old links name entries that aren't there
    this.#present = (this.#chosenBy(parameters) ?? this.#chosenBy({}))?.id ?? "";
    this.#hasPlace = !this.#isPrimary && this.#present !== "";
    return this.#data;
  }

  async init(started: Started<"userpage", Data>): Promise<void> {
    const { Actions, app, errors, events, iclbks, platform, sdk, user } = this.#screen;
    const { scope } = started;
    this.#started = started;
    const refresh = () => {
      this.#entries = entriesOf(this.#screen, this.#state);
      started.draw(this.#data);
    };
    scope.hear(platform.actionListeners, refresh);
    scope.own(Actions.on("change", refresh));
    // Wide windows show the entries beside the page, narrow ones in a field above it
    let isTouch = app.mobileview;
    scope.hear(events.resize, () => {
      if (app.mobileview === isTouch) return;
      isTouch = app.mobileview;
      refresh();
    });
    // Takes over what came while the hub was opening
    refresh();
    void sdk.pinlock
      .load()
      .then((lock) => {
        const show = () => {
          this.#lock = lock.enabled() ? () => lock.lock() : undefined;
          started.draw(this.#data);
        };
        if (scope.closed) return;
        scope.hear(lock.clbks.change, show);
        show();
      })
      .catch(reportError);
    if (this.#screen.app.shell.plugins.packages)
      void sdk.updates.needmanagecheck().then((isOurs) => {
        this.#update = isOurs ? (event) => void this.#getUpdate(event) : undefined;
        if (isOurs && !scope.closed) started.draw(this.#data);
      }, reportError);
    // Nodes couldn't say whether the account is registered: once they can, the hub begins anew
    if (!user.validate() && errors.connection()) scope.hear(iclbks, () => void this.#screen.restart());
    const entry = this.#entries.find(({ id }) => id === this.#present);
    if (entry) await this.#show(entry);
  }

  async parametersHandler(parameters: Parameters): Promise<void> {
    const entry = this.#chosenBy(parameters);
    if (!entry && this.#hasPlace) return this.#showMenu();
    if (!entry || entry.id === this.#present) return;
    this.#hasPlace = !this.#isPrimary;
    await this.#show(entry);
  }

  /** The entry that an address names. In a window nothing is chosen at first. */
  #chosenBy({ id = "", [ENTRY]: inWindow }: Parameters): Entry | undefined {
    const { sdk, user } = this.#screen;
    if (!this.#isPrimary) return this.#entries.find((entry) => entry.id === inWindow);
    const first =
      user.getstate() === 0 ? "" : !user.validate() ? "test" : sdk.user.myaccauntdeleted() ? "wallet" : "ustate";
    return this.#entries.find((entry) => entry.id === (id || first)) ?? (id ? undefined : this.#firstThatIsThere());
  }

  /** The first entry that the hub can show, if the usual one isn't there. */
  #firstThatIsThere(): Entry | undefined {
    return this.#screen.user.getstate() === 0
      ? undefined
      : this.#entries.find(({ isListed, leaves }) => isListed && !leaves);
  }

  /** Opens an entry. Visitors need an account first: a new one, or with `entrance` their own. */
  async #choose(entry: Entry, entrance?: "authorization"): Promise<void> {
    const { app, close, mobile, nav, sdk } = this.#screen;
    if (app.mobileview) mobile.vibration.small();
    if (this.#isForMembers(entry)) {
      const href = `userpage?id=${entry.id}`;
      const open = () => void nav.api.load({ href, history: true }).catch(() => {});
      return sdk.user.stateAction(open, undefined, undefined, entrance);
    }
    if (entry.leaves) {
      void nav.api.load({ href: entry.report, history: true }).catch(() => {});
      if (!this.#isPrimary) setTimeout(() => close(), AFTERWARDS);
      return;
    }
    if (app.mobileview && !this.#isPrimary && entry.alone) {
      const id = entry.report as "notifications";
      void nav.api.load({ id, href: entry.id, inWnd: true, history: true }).catch(() => {});
      setTimeout(() => close(), AFTERWARDS);
      return;
    }
    if (this.#isPrimary && !this.#options.rmhistory) {
      const href = `userpage?id=${entry.id}`;
      return void nav.api.load({ href, history: true, replaceState: true, handler: true }).catch(() => {});
    }
    if (!this.#isPrimary) {
      nav.api.history.addParameters({ [ENTRY]: entry.id }, { window: "userpage" });
      this.#hasPlace = splitHref(nav.get.href()).parameters[ENTRY] === entry.id;
    }
    await this.#show(entry);
  }

  /** Whether an entry needs an account, and the person has none. */
  #isForMembers({ report }: Entry): boolean {
    const { app, user } = this.#screen;
    return user.getstate() === 0 && !(report in app.map && app.map[report as ScreenId].anonimus);
  }

  async #show(entry: Entry): Promise<void> {
    const { actions, platform } = this.#screen;
    const opening = ++this.#openings;
    this.#opened?.close();
    this.#opened = undefined;
    this.#present = entry.id;
    if (this.#isPrimary) platform.titleManager.page(entry.name);
    this.#started?.draw(this.#data);
    await new Promise<void>((resolve) => rifticker.add(() => resolve()));
    const place = this.#started?.el.querySelector<HTMLElement>(".hub-report");
    if (!place || opening !== this.#openings) return;
    // The person has just signed out in another tab, or follows an old link
    if (this.#isForMembers(entry)) return this.#invite(place, entry);
    const opened = await this.#load(entry.report, place).catch(() => {
      if (opening === this.#openings) this.#failed(place, entry);
      return undefined;
    });
    if (opening !== this.#openings) return opened?.close();
    this.#opened = opened;
    if (this.#isPrimary) actions.scroll(0);
  }

  #invite(place: HTMLElement, entry: Entry): void {
    const { e } = this.#screen;
    const signIn = () => void this.#choose(entry, "authorization").catch(reportError);
    const invitation = html`
      <div class="card empty">
        ${icon(entry.icon)}
        <p>${e("hubVisitor")}</p>
        <button class="button button-strong" @click=${signIn}>${e("signin")}</button>
      </div>
    `;
    draw(place, invitation);
  }

  #failed(place: HTMLElement, entry: Entry): void {
    const { e } = this.#screen;
    const again = () => void this.#show(entry);
    draw(place, notReached(e, again, { isCard: true }));
  }

  async #load(report: Own | ScreenId, el: HTMLElement): Promise<Opened | undefined> {
    const { dumpkey } = this.#options;
    if (report === "fillUser") return undefined;
    if (report === "followers" || report === "following" || report === "blocking") return this.#openPeople(report, el);
    const essenseData = { sub: undefined, ...(dumpkey !== undefined && { dumpkey }) };
    return this.#screen.embed(report as "system16", el, essenseData);
  }

  async #openPeople(kind: "followers" | "following" | "blocking", el: HTMLElement): Promise<Opened | undefined> {
    const { e, sdk, user, zsdk } = this.#screen;
    if (user.getstate() === 0) return undefined;
    const me = zsdk.userInfo.getmy();
    const key = ({ followers: "subscribers", following: "subscribes", blocking: "blocking" } as const)[kind];
    await me?.loadRelations([key], sdk.user.loadRelation);
    // If the list couldn't be loaded, it mustn't look as if it were empty
    if (!me?.[`${key}_loaded`]) throw new CodedError("e13230");
    const blocked = new Set(kind === "blocking" ? [] : me.blocking.map(addressOf));
    const addresses = me[key].map(addressOf).filter((address) => !blocked.has(address));
    const words = {
      followers: { empty: "aynofollowers", caption: "followers" },
      following: { empty: "aynofollowing", caption: "following" },
      blocking: { empty: "aynoblocked", caption: "blockedusers" },
    } as const;
    const { empty, caption } = words[kind];
    const options = { addresses, empty: e(empty), caption: e(caption), sort: "commonuserrelation" } as const;
    return this.#screen.embed("userslist", el, options);
  }

  #back(): void {
    this.#showMenu();
    this.#screen.nav.api.history.removeParameters(ENTRY, { window: "userpage", replaceState: true });
  }

  #showMenu(): void {
    this.#hasPlace = false;
    this.#openings += 1;
    this.#opened?.close();
    this.#opened = undefined;
    this.#present = "";
    this.#started?.draw(this.#data);
  }

  async #getUpdate({ currentTarget }: Event): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const button = currentTarget as Element;
    if (isWorking(button)) return;
    const get = async () => {
      await sdk.updates.hasupdatecheck();
      await sdk.updates.downloadAndInstall();
    };
    await working(button, get()).catch((error: unknown) =>
      widgets.sitemessage(e(codeOf(error) === "hasnotupdates" ? "hasnotupdates" : "cantmanageupdate")),
    );
  }

  /** Says which program has installed the application, for whoever helps people with their updates. */
  async #tellInstaller(event: Event): Promise<void> {
    const { app, e, sdk, widgets } = this.#screen;
    if (!app.shell.plugins.packages) return;
    event.preventDefault();
    const installer = await sdk.updates.needmanageinfo();
    if (installer) await widgets.ask(installer, { btn1text: e("dyes"), btn2text: e("dno") });
  }

  get #data(): Data {
    const { app, close, e, errors, platform, user, widgets, zsdk } = this.#screen;
    const { version, build } = app.meta;
    return {
      entries: this.#entries,
      present: this.#entries.find(({ id }) => id === this.#present),
      isPrimary: this.#isPrimary,
      isCut: errors.connection(),
      account: user.getstate() === 1 ? zsdk.userInfo.getShortForm(user.address.value) : undefined,
      version,
      lock: this.#lock,
      update: this.#update,
      on: {
        choose: (entry) => void this.#choose(entry),
        again: () => void this.#screen.restart().catch(() => {}),
        back: () => this.#back(),
        signOut: () => {
          void import("../../platform/leaving").then(({ signOut }) => signOut(app)).catch(reportError);
        },
        language: () => platform.ui.changeloc(() => !this.#isPrimary && close()),
        secret: () =>
          platform.ui.showmykey({ showsavelabel: false, text: "doyouwantseepk", success: "dyes", cancel: "dno" }),
        address: () =>
          void copycleartext(user.address.value).then(
            (isCopied) => isCopied && widgets.sitemessage(e("successcopied")),
          ),
        installer: (event) => void this.#tellInstaller(event).catch(reportError),
        version: () =>
          void copycleartext([version, build].filter(Boolean).join("-")).then(
            (isCopied) => isCopied && widgets.sitemessage(e("copybuiltfrom")),
          ),
      },
    };
  }
}

function addressOf(relation: Relation): string {
  return typeof relation === "string" ? relation : (relation.adddress ?? relation.address ?? "");
}
