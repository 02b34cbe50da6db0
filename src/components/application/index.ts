/** Opens one mini-app: in its frame, or with what there is to know before somebody installs it. */
import type { AppsHost, Found, InstalledApp } from "../../apps/host-contract";
import { scopeOf } from "../../apps/records";
import { hexDecodePath } from "../../base/whole-hex-text";
import { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import type { Parameters } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { focused, takeFocus } from "../../ui/focus";
import { keepInvitationAway } from "../../ui/uninvited";
import type { MenuItem, WindowDescriptor } from "../../ui/widgets";
import { isWorking, working } from "../../ui/working";
import { AppAddress } from "./address";
import { RunningApp, hear } from "./frame";
import type { ReviewsOfApp, View } from "./parts";
import { Reviews } from "./reviews";
import { index, type Data, type Shown } from "./templates";
import "../../ui/kit/app-head.css";
import "../../ui/kit/choices.css";
import "./index.css";

/** Milliseconds. An app that is known at once needs no placeholder. */
const AT_ONCE = 400;
const CALM = 2000;
const PROMPT = 2000;

export default nModule("application", { create: (screen) => new ApplicationPage(screen), index, restorable: true });

class ApplicationPage {
  readonly #screen: Screen<"application">;
  #opening: OpeningOf<"application"> | undefined;
  #address: AppAddress | undefined;
  #draw = () => {};
  #el: HTMLElement | undefined;
  #apps: AppsHost | undefined;
  /** Ends when another app takes the place of this one. */
  #life = new Scope();
  #found: Found | undefined;
  #frame: RunningApp | undefined;
  /** Only for apps that the chain knows. */
  #reviews: ReviewsOfApp | undefined;
  #isLoading = true;
  /** The same app is being opened anew. */
  #arriving: Promise<void> | undefined;
  /** Shows the host where the app's author works on it, in place of the one for everybody. */
  #isDeveloping = false;
  #isCalm = false;

  constructor(screen: Screen<"application">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const label = this.#found?.application.name || this.#screen.e("miniapps");
    return { class: "appwindow normalizedmobile maxheight", noButtons: true, label };
  }

  async getdata(opening: OpeningOf<"application">): Promise<Data> {
    const { essenseData, parameters, stands } = opening;
    this.#opening = opening;
    this.#apps = undefined;
    this.#address = new AppAddress(this.#screen.nav.api.history, opening);
    const id = essenseData.application ?? parameters["id"] ?? "";
    // A window without a path doesn't take that of the page below
    const path = essenseData.path ?? (stands === "page" ? parameters["p"] : "") ?? "";
    const view = stands === "page" ? parameters["view"] : undefined;
    await Promise.race([this.#open(id, path, view), waitPromise(AT_ONCE)]);
    return this.#data;
  }

  init({ draw, el, scope, essenseData, stands }: Started<"application", Data>): void {
    const { mobile, platform, app } = this.#screen;
    this.#el = el;
    this.#draw = () => draw(this.#data);
    scope.own(() => (this.#draw = () => {}));
    scope.hear(platform.matrixchat.unread.clbks, () => this.#draw());
    if (essenseData.application) this.#address?.write(true);
    // The invitation to install the application would lie over the app's foot
    keepInvitationAway(scope);
    if (stands === "page") {
      const { classList } = document.documentElement;
      const { miniapps } = app.el;
      classList.add("allcontent_application");
      miniapps.hidden = true;
      mobile.reload.destroyparallax();
      scope.own(() => {
        classList.remove("allcontent_application");
        miniapps.hidden = false;
        mobile.reload.initdestroyparallaxAuto();
      });
    }
    // Draws what was found since the template was filled
    this.#draw();
  }

  /** The person has gone back or forward, or followed a link to this page. */
  parametersHandler({ id, p = "", view }: Parameters): void {
    const address = this.#address;
    if (!address?.isHeard) return;
    if (this.#opening?.stands === "page" && id !== undefined && id !== this.#id) return void this.#open(id, p, view);
    const { path } = address;
    const before = this.#view;
    address.stand(this.#id, p, view);
    if (p !== path) this.#frame?.go(hexDecodePath(p));
    if (this.#view !== before) void this.#arrive(before).catch(reportError);
  }

  async #open(id: string, path: string, view?: string): Promise<void> {
    const { app } = this.#screen;
    const around = this.#opening?.scope;
    this.#life.close();
    if (!around || around.closed) return;
    const life = (this.#life = around.child());
    this.#address?.stand(id, path, view);
    this.#found = this.#frame = this.#reviews = undefined;
    this.#isCalm = false;
    this.#isLoading = true;
    this.#draw();
    try {
      const apps = (this.#apps ??= await life.wait(app.apps.host()));
      const again = ({ application }: { readonly application: { readonly id: string } }) => {
        if (application.id === id) this.#again();
      };
      hear(apps, life, "installed", again);
      hear(apps, life, "removed", again);
      hear(apps, life, "lost", again);
      const found = await life.wait(apps.get.application(id));
      this.#found = found;
      if (found.application.installed && found.application.manifest) this.#start(apps, found.application);
      void this.#findReviews(found, life).catch(() => {});
    } catch {
      // The page says that there is no such app
    }
    if (life.closed) return;
    this.#isLoading = false;
    this.#name();
    this.#draw();
  }

  get #id(): string {
    return this.#address?.id ?? "";
  }

  /** Until the reviews are there the app is shown, whatever the address says. */
  get #view(): View {
    return (this.#reviews && this.#address?.view) ?? "app";
  }

  #again(): void {
    this.#address?.turnTo("app");
    this.#arriving = this.#open(this.#id, this.#address?.path ?? "");
  }

  /** Looks for the app's reviews. They are drawn when they come; the app stands already. */
  async #findReviews({ application }: Found, scope: Scope): Promise<void> {
    const view = () => this.#view;
    const isCovered = () => this.#el?.closest("[inert]") != null;
    const reviews = new Reviews({
      screen: this.#screen,
      application,
      author: this.#author,
      scope,
      get view() {
        return view();
      },
      get isCovered() {
        return isCovered();
      },
      draw: () => this.#draw(),
      show: (next, focus) => void this.#look(next, focus).catch(reportError),
    });
    if (!(await reviews.hasReviewsSupport())) return;
    if (!application.installed || this.#address?.view !== "app") await reviews.load();
    if (scope.closed) return;
    this.#reviews = reviews;
    this.#draw();
  }

  #name(): void {
    if (this.#opening?.stands !== "page") return;
    this.#screen.platform.titleManager.page(this.#found?.application.name ?? this.#screen.e("miniapps"));
  }

  #start(apps: AppsHost, application: InstalledApp): void {
    const frame = new RunningApp({
      apps,
      application,
      isInWindow: this.#opening?.stands === "window",
      scope: this.#life,
      changed: () => this.#frameChanged(),
      moved: ({ encoded, replace }) => this.#address?.follow(encoded, replace || this.#view !== "app", this.#life),
    });
    this.#frame = frame;
    this.#isDeveloping = this.#canDevelop;
    this.#show();
  }

  #show(): void {
    const record = this.#found?.appdata?.data ?? this.#found?.application;
    if (!record) return;
    const site = this.#isDeveloping ? record.tscope : scopeOf(record, this.#screen.user.address.value);
    this.#frame?.open(site, hexDecodePath(this.#address?.path ?? ""));
    this.#life.timeout(() => {
      if (this.#frame?.state !== "lost") void this.#reviews?.prompt().catch(() => {});
    }, PROMPT);
  }

  #frameChanged(): void {
    this.#isCalm = false;
    if (this.#frame?.state === "shown")
      this.#life.timeout(() => {
        this.#isCalm = true;
        this.#draw();
      }, CALM);
    this.#draw();
  }

  get #author(): string {
    const { appdata, application } = this.#found ?? {};
    return appdata?.data.address ?? application?.address ?? "";
  }

  get #canDevelop(): boolean {
    const { scope, tscope } = this.#found?.appdata?.data ?? {};
    return Boolean(scope && tscope) && this.#screen.user.isItMe(this.#author);
  }

  get #shown(): Shown {
    const { application } = this.#found ?? {};
    if (this.#isLoading) return "loading";
    if (!application) return "missing";
    if (!application.installed) return "install";
    return !this.#frame || this.#frame.state === "lost" ? "silent" : "frame";
  }

  get #data(): Data {
    const { app, platform, sdk } = this.#screen;
    const { matrixchat } = platform;
    const hasChat = sdk.usersettings.meta.chatenabled.value !== false && matrixchat.apptochat !== undefined;
    return {
      shown: this.#shown,
      view: this.#view,
      application: this.#found?.application,
      frame: this.#frame,
      reviews: this.#reviews,
      isCalm: this.#isCalm,
      isDeveloping: this.#canDevelop ? this.#isDeveloping : undefined,
      unread: hasChat ? matrixchat.unread.count() : undefined,
      isDesktop: app.electronview,
      isWindow: this.#opening?.stands === "window",
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    leave: () => this.#leave(),
    back: () => history.back(),
    forward: () => history.forward(),
    reload: () => this.#screen.app.shell.channels?.send("electron-refresh", undefined),
    again: () => this.#again(),
    chat: () => {
      this.#screen.mobile.vibration.small();
      this.#screen.platform.matrixchat.apptochat?.();
    },
    about: () => this.#openAbout(),
    view: (view) => void this.#look(view).catch(reportError),
    menu: ({ currentTarget }) => this.#openMenu(currentTarget as HTMLElement),
    develop: ({ currentTarget }) => {
      this.#isDeveloping = (currentTarget as HTMLInputElement).checked;
      this.#show();
      this.#draw();
    },
    install: ({ currentTarget }) => {
      const button = currentTarget as HTMLElement;
      if (!isWorking(button)) void working(button, this.#install());
    },
  };

  #leave(): void {
    const { close, nav } = this.#screen;
    if (this.#opening?.stands !== "page") return close();
    const href = nav.api.backChainGet()?.full ?? "index";
    void nav.api.load({ href, history: true, back: true }).catch(() => {});
  }

  async #look(view: View, focus?: string): Promise<void> {
    const reviews = this.#reviews;
    if (view === "reviews" && this.#view === "app") await reviews?.load();
    if (reviews !== this.#reviews) return;
    this.#address?.turnTo(view);
    this.#turn(focus);
  }

  /** The browser's history has led to another view. */
  async #arrive(before: View): Promise<void> {
    this.#turn();
    if (before !== "app") return;
    await this.#reviews?.load();
    this.#draw();
  }

  /** Moves the focus to the heading of the new view, so that people who hear the page learn what stands there now. */
  #turn(focus = "h1"): void {
    this.#draw();
    rifticker.add(() => {
      const found = this.#el?.querySelector<HTMLElement>(focus);
      if (found) takeFocus(found);
    });
  }

  #openAbout(): void {
    const essenseData = { application: this.#id };
    void this.#screen.nav.api.load({ id: "applicationmeta", inWnd: true, essenseData }).catch(() => {});
  }

  #openMenu(anchor: HTMLElement): void {
    const { e, widgets } = this.#screen;
    const item = (text: string, icon: NonNullable<MenuItem["icon"]>, act: () => void): MenuItem => ({
      text,
      icon,
      action: (close) => {
        close();
        act();
      },
    });
    widgets.menuDialog({
      anchor,
      items: [
        ...(this.#found ? [item(e("application_settings"), "gear-six", () => this.#openAbout())] : []),
        ...(this.#reviews ? [item(e("reviewsAndRatingsMenu"), "star", () => void this.#look("reviews"))] : []),
        item(e("application_close"), "arrow-left", () => this.#leave()),
      ],
    });
  }

  async #install(): Promise<void> {
    const { e, widgets } = this.#screen;
    const { application } = this.#found ?? {};
    if (!application) return;
    try {
      await this.#apps?.install(application);
      widgets.successCheck();
      await this.#arriving;
      // The pressed button is gone with the next drawing
      await rifticker.frame();
      if (!focused()) this.#turn();
    } catch {
      widgets.sitemessage(e("miniApp_installErrorMessage"));
    }
  }
}
