/**
 * The developer's console: a new mini-app, or one of one's own, which is tried here, changed, published and deleted.
 */
import type { AppRecord, AppsHost, InstalledApp } from "../../apps/host-contract";
import { Publishing, type Publication } from "../../apps/publishing";
import { settled } from "../../apps/settled";
import { codeOf, CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { rifticker } from "../../page/ticker";
import { focused } from "../../ui/focus";
import { giveFocusBack } from "../../ui/kept-focus";
import { AppEditor, withoutMarks } from "./editor";
import { isPublic, type AppForm } from "./rules";
import { index, type Data, type Stage } from "./templates";

export default nModule("devapplication", { create: (screen) => new Console(screen), index });

const DOCUMENTATION = { id: "app.tessarine.docs", path: "dev/apps/miniapps/get-started.html" };
/** Milliseconds between looks at a registration that is on its way. */
const PAUSE = 10_000;

/** What the host and the files of an app may fail with. */
const PROBLEMS: ReadonlyMap<unknown, LabelKey> = new Map([
  ["import:manifest", "miniApp_importManifestError"],
  ["import:icon", "miniApp_importIconError"],
  ["broken:manifest", "miniApp_brokenManifestError"],
  ["broken:permissions", "miniApp_brokenPermissionsError"],
  ["broken:author", "miniApp_brokenAuthorError"],
  ["broken:scope", "miniApp_scopeInvalidMessage"],
  ["missing:id", "miniApp_missingIdError"],
  ["missing:name", "miniApp_missingNameError"],
  ["missing:resources", "miniApp_missingResourcesError"],
  ["missing:version", "miniApp_missingVersionError"],
  ["missing:description", "miniApp_missingDescriptionError"],
  ["missing:scope", "miniApp_missingScopeError"],
  ["discrepancy:id", "miniApp_discrepancyIdError"],
  ["discrepancy:develop", "miniApp_discrepancyDevelopError"],
  ["discrepancy:author", "miniApp_discrepancyAuthorError"],
  ["not_found:app_id", "miniApp_notFoundAppIdError"],
  ["conflict:id_already_exists", "miniApp_conflictIdAlreadyExistsError"],
]);

/** Why an app can't be opened here at all. Other failures may be over soon. */
const CLOSED: ReadonlyMap<unknown, LabelKey> = new Map([
  ["missing:application", "miniApp_notFoundAppIdError"],
  ["discrepancy:author", "miniApp_foreignMessage"],
]);

class Console {
  readonly #screen: Screen<"devapplication">;
  #id = "";
  #stage: Stage = { view: "waiting" };
  /** Something is being saved, published or deleted. */
  #isBusy = false;
  #scope: Scope | undefined;
  #show = () => {};
  #el: HTMLElement | undefined;
  #stopWaiting = () => {};
  #tagPlace: () => HTMLElement | null = () => null;
  /** Where the tags' field stands or will stand. It takes a moment, and the form is drawn again meanwhile. */
  #tagsAt: HTMLElement | undefined;

  constructor(screen: Screen<"devapplication">) {
    this.#screen = screen;
  }

  getdata({ parameters }: OpeningOf<"devapplication">): Data {
    this.#id = parameters["id"] ?? "";
    this.#stage = { view: "waiting" };
    this.#isBusy = false;
    this.#show = () => {};
    return this.#data;
  }

  async init({ draw, el, scope }: Started<"devapplication", Data>): Promise<void> {
    this.#scope = scope;
    this.#el = el;
    this.#show = () => {
      draw(this.#data);
      rifticker.add(() => this.#openTags());
    };
    this.#tagPlace = () => el.querySelector("[data-part=tags]:empty");
    const { platform, sdk } = this.#screen;
    scope.hear(sdk.newmaterials.clbks.update, () => this.#show());
    scope.hear(platform.actionListeners, ({ type }) => {
      if (type === "miniapp" && this.#stage.view === "manager" && !this.#isBusy) void this.#look();
    });
    let isMember = false;
    await sdk.user.stateAction(() => (isMember = true));
    if (scope.closed) return;
    if (isMember) await this.#load();
    else this.#leave();
  }

  #leave(): void {
    void this.#screen.nav.api.load({ href: "devapplications", history: true }).catch(() => {});
  }

  #host(): Promise<AppsHost> {
    return this.#screen.app.apps.host();
  }

  #turnTo(stage: Stage): void {
    const present = focused();
    const isOther = stage.view !== this.#stage.view;
    this.#stage = stage;
    this.#show();
    if (isOther && present && this.#el?.contains(present)) giveFocusBack(present, this.#el);
  }

  async #load(): Promise<void> {
    const scope = this.#scope;
    if (!scope || scope.closed) return;
    if (!this.#id) return this.#edit();
    try {
      const app = await this.#find(await this.#host());
      if (scope.closed) return;
      this.#turnTo({ view: "manager", app, publication: undefined });
      await this.#look();
    } catch (error) {
      const problem = CLOSED.get(codeOf(error)) ?? "miniApp_loadErrorMessage";
      if (!scope.closed) this.#turnTo({ view: "broken", problem });
    }
  }

  /** Finds the app that the address names. Fails if it is somebody else's: a link may have led here. */
  async #find(host: AppsHost): Promise<InstalledApp> {
    const { application } = await host.get.application(this.#id);
    const author = application.manifest?.author ?? application.address;
    if (!this.#screen.user.isItMe(author)) throw new CodedError("discrepancy:author");
    return application.installed ? application : host.install({ ...recordOf(application), develop: true });
  }

  /** Looks what has become of the app's registration. */
  async #look(): Promise<void> {
    const scope = this.#scope;
    const { app } = this.#stage.view === "manager" ? this.#stage : {};
    if (!app || !scope) return;
    const host = await this.#host();
    const publication = await new Publishing(this.#screen.app, host)
      .look(recordOf(app))
      .catch((): Publication => ({ state: "none" }));
    if (scope.closed || this.#stage.view !== "manager" || this.#stage.app !== app) return;
    await this.#take(publication);
  }

  async #take(publication: Publication): Promise<void> {
    const scope = this.#scope;
    if (this.#stage.view !== "manager" || !scope) return;
    const { app, publication: before } = this.#stage;
    // Once the chain has the app, it is known by its registration
    const isNews = publication.state === "done" && !app.hash;
    const present = isNews ? await this.#find(await this.#host()).catch(() => app) : app;
    this.#turnTo({ view: "manager", app: present, publication });
    const { e, widgets } = this.#screen;
    if (isNews && before) widgets.sitemessage(e("miniApp_publishSuccessMessage"));
    this.#stopWaiting();
    if (publication.state === "waiting") this.#stopWaiting = scope.timeout(() => void this.#look(), PAUSE);
  }

  // ---------- Writing ----------

  #edit(app?: InstalledApp): void {
    if (!this.#scope) return;
    const present = app && { record: recordOf(app), manifest: app.manifest };
    const editor = new AppEditor(this.#screen, present, () => this.#show(), this.#scope);
    this.#turnTo(app ? { view: "edit", app, editor } : { view: "create", editor });
  }

  #openTags(): void {
    const place = this.#tagPlace();
    const { editor } = this.#stage.view === "create" || this.#stage.view === "edit" ? this.#stage : {};
    if (!place || place === this.#tagsAt || !editor) return;
    this.#tagsAt = place;
    const { e } = this.#screen;
    void this.#screen
      .embed("taginput", place, {
        tags: () => editor.tags,
        addTag: (tag) => editor.addTag(tag),
        removeTag: (tag) => editor.removeTag(tag),
        addonlytags: true,
        placeholder: e("addtags"),
      })
      .then(({ handle }) => (editor.finishTags = () => handle.finish()))
      .catch(() => (this.#tagsAt = undefined));
  }

  /** Does one thing at a time: what is pressed meanwhile does nothing. If it fails, what was written stays. */
  async #work(work: (host: AppsHost) => Promise<void>, failure?: LabelKey): Promise<void> {
    if (this.#isBusy) return;
    const pressed = focused();
    this.#isBusy = true;
    this.#show();
    try {
      await work(await this.#host());
    } catch (error) {
      this.#explain(error, failure);
    } finally {
      this.#isBusy = false;
      this.#show();
      giveFocusBack(pressed, this.#el);
    }
  }

  #explain(error: unknown, failure: LabelKey = "miniApp_loadErrorMessage"): void {
    const { e, platform, widgets } = this.#screen;
    const code = codeOf(error);
    const label = PROBLEMS.get(code);
    widgets.sitemessage(label ? withoutMarks(e(label)) : `${e(failure)} ${platform.errorHandlerSimple(error)}`);
  }

  async #create(host: AppsHost, written: AppForm): Promise<void> {
    const record = { ...valuesOf(written), description: "", address: this.#screen.user.address.value };
    const { description, descriptions } = await host.validateResources(record);
    await host.addAppToConfig({ ...record, description: description || (descriptions.get("en") ?? "") });
    this.#id = written.id;
    if (this.#scope?.closed === false) this.#screen.nav.api.history.addParameters({ id: written.id });
  }

  /** Changes an app. If it is published, the change only counts once the network has taken it. */
  async #change(host: AppsHost, app: InstalledApp, written: AppForm): Promise<void> {
    const { e, platform, sdk, widgets } = this.#screen;
    const changed: AppRecord = { ...recordOf(app), ...valuesOf(written) };
    const manifest = await host.validateResources(changed);
    const { description, descriptions } = manifest;
    const record = { ...changed, description: description || (descriptions.get("en") ?? "") };
    if (!record.hash) {
      await host.editAppInConfig(record);
      return;
    }
    const { id, hash, address, name, scope, tscope, tags } = record;
    const registration = { id, hash, address, name, scope, tscope, tags, description: record.description };
    const order = makeid();
    const first = await platform.api.actions.miniapp(registration, order);
    if (first.status === "unclear") widgets.sitemessage(e("miniApp_editWaits"));
    const outcome = await settled(sdk, order, first);
    if (outcome.status === "refused") throw new CodedError(outcome.code, { cause: outcome.error });
    host.syncInstalledAppData({ ...record, develop: true }, manifest);
  }

  // ---------- What people press ----------

  readonly #on: Data["on"] = {
    edit: () => {
      if (this.#stage.view === "manager" && !this.#isBusy) this.#edit(this.#stage.app);
    },
    cancel: () => {
      const stage = this.#stage;
      if (stage.view !== "create" && stage.view !== "edit") return;
      stage.editor.forget();
      if (stage.view === "create") return this.#leave();
      this.#turnTo({ view: "waiting" });
      void this.#load();
    },
    save: (event) => {
      event.preventDefault();
      const { e, widgets } = this.#screen;
      const stage = this.#stage;
      if ((stage.view !== "create" && stage.view !== "edit") || this.#isBusy) return;
      if (!stage.editor.finishTags()) return;
      const written = stage.editor.check();
      if (!written) return;
      const save = async (host: AppsHost) => {
        if (stage.view === "create") await this.#create(host, written);
        else await this.#change(host, stage.app, written);
        stage.editor.forget();
        await this.#load();
        if (stage.view === "edit") widgets.sitemessage(e("miniApp_editSuccessMessage"));
      };
      void this.#work(save, stage.view === "edit" ? "miniApp_editErrorMessage" : undefined);
    },
    publish: () => void this.#publish().catch(reportError),
    delete: () => void this.#delete().catch(reportError),
    read: () =>
      void this.#host()
        .then((host) => host.openInWndById(DOCUMENTATION.id, DOCUMENTATION.path))
        .catch((error: unknown) => this.#explain(error)),
    ask: () => {
      const essenseData = { template: "common", parameters: { error: "", additionalData: {} } };
      void this.#screen.nav.api.load({ id: "support", inWnd: true, essenseData }).catch(() => {});
    },
  };

  async #publish(): Promise<void> {
    const { app } = this.#stage.view === "manager" ? this.#stage : {};
    if (!app || this.#isBusy) return;
    const { e, widgets } = this.#screen;
    const answers = { btn1text: e("miniApp_yesButton"), btn2text: e("miniApp_noButton"), btn1kind: "accent" } as const;
    if (!(await widgets.ask(e("miniApp_publishConfirmation"), answers)) || this.#isElsewhere(app)) return;
    if (!isPublic(app.scope, this.#screen.app.meta.localApps))
      return void widgets.sitemessage(e("miniApp_localhostScopeWarningMessage"));
    await this.#work(async (host) => {
      const { author = app.address, description = "", descriptions, name = "" } = app.manifest ?? {};
      const record = {
        ...recordOf(app),
        address: author,
        name: app.name || name,
        description: description || (descriptions?.get("en") ?? app.description),
      };
      // What was refused stands on the page, with the reason
      await this.#take(await new Publishing(this.#screen.app, host).publish(record));
    }, "miniApp_publishErrorMessage");
  }

  async #delete(): Promise<void> {
    const { app } = this.#stage.view === "manager" ? this.#stage : {};
    if (!app || this.#isBusy) return;
    const { e, widgets } = this.#screen;
    const answers = { btn1text: e("miniApp_yesButton"), btn2text: e("miniApp_noButton"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("miniApp_deleteConfirmation"), answers)) || this.#isElsewhere(app)) return;
    await this.#work(async (host) => {
      await host.deleteApp({ id: app.id, ...(app.hash && { hash: app.hash }) });
      widgets.sitemessage(e("miniApp_deleteSuccessMessage"));
      if (this.#scope?.closed === false) this.#leave();
    }, "miniApp_deleteErrorMessage");
  }

  /** The question was about another app, or the screen has closed. */
  #isElsewhere(app: InstalledApp): boolean {
    return this.#scope?.closed !== false || this.#stage.view !== "manager" || this.#stage.app.id !== app.id;
  }

  get #data(): Data {
    return { stage: this.#stage, isBusy: this.#isBusy, on: this.#on };
  }
}

/** The app's own record, without what the host adds to it. */
function recordOf(app: AppRecord): AppRecord {
  const { id, scope, tscope, name, description, tags, address, hash } = app;
  return { id, scope, tscope, name, description, tags, address, ...(hash && { hash }) };
}

function valuesOf({
  id,
  name,
  scope,
  tscope,
  tags,
}: AppForm): Pick<AppRecord, "id" | "name" | "scope" | "tscope" | "tags"> {
  return { id, name, scope, tscope, tags };
}
