/**
 * What there is to know of an app, with switches for what it may do. It is installed, removed and reported here, too.
 */
import { live } from "lit-html/directives/live.js";
import type { Permission } from "../../apps/action";
import type {
  AppsHost,
  Decision,
  Found,
  HostEvents,
  InstalledApp,
  Manifest,
  PermissionEntry,
} from "../../apps/host-contract";
import { person } from "../../cards/person";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import type { ShortForm } from "../../records/profiles";
import { appIcon } from "../../ui/app-icon";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { isWorking, working } from "../../ui/working";
import "../../ui/kit/app-head.css";
import "../../ui/kit/choices.css";
import "./index.css";

interface Row {
  readonly name: LabelKey;
  readonly isGranted: boolean;
  /** Something else has to be allowed first. */
  readonly isLocked?: boolean;
  /** Settles when the person has decided. */
  change(): Promise<void>;
}

interface Data extends Pick<Found, "application"> {
  readonly name: string;
  readonly version: string;
  readonly about: string;
  readonly author: ShortForm | undefined;
  readonly rows: readonly Row[];
  readonly canReport: boolean;
  readonly on: Readonly<Record<"install" | "remove" | "report", (event: Event) => void>> & { change(row: Row): void };
}

export default nModule("applicationmeta", { create: (screen) => new AboutApp(screen), index });

class AboutApp {
  readonly #screen: Screen<"applicationmeta">;
  #apps!: AppsHost;
  #found!: Found;
  #manifest: Manifest | undefined;
  #author: ShortForm | undefined;
  #onremove: (() => void) | undefined;
  #draw = () => {};

  constructor(screen: Screen<"applicationmeta">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const label = this.#screen.e("application_settings");
    return { class: "applicationmetaWindow normalizedmobile maxheight by-content", noButtons: true, label };
  }

  async getdata({ essenseData, parameters }: OpeningOf<"applicationmeta">): Promise<Data> {
    const id = essenseData.application ?? parameters["id"] ?? "";
    this.#onremove = essenseData.onremove;
    this.#author = undefined;
    try {
      this.#apps = await this.#screen.app.apps.host();
      this.#found = await this.#apps.get.applicationall(id);
    } catch {
      throw notShown();
    }
    this.#manifest = this.#found.application.manifest;
    return this.#data;
  }

  init({ draw, scope }: Started<"applicationmeta", Data>): void {
    const apps = this.#apps;
    const { id } = this.#found.application;
    this.#draw = () => draw(this.#data);
    const gone = ({ application }: HostEvents["installed"]) => {
      if (application.id === id) this.#screen.close();
    };
    // The app's permissions may change while this window stands, also in another tab
    const changed = ({ application }: HostEvents["permissions:changed"]) => {
      if (application === id) this.#draw();
    };
    apps.on("installed", gone);
    apps.on("removed", gone);
    apps.on("permissions:changed", changed);
    scope.own(() => {
      apps.off("installed", gone);
      apps.off("removed", gone);
      apps.off("permissions:changed", changed);
    });
    void this.#loadAuthor().catch(() => {});
    void this.#loadManifest().catch(() => {});
  }

  /** Tells people what an app may ask for before they install it. */
  async #loadManifest(): Promise<void> {
    const { application } = this.#found;
    if (application.installed) return;
    this.#manifest = await this.#apps.validateResources(application);
    this.#draw();
  }

  async #loadAuthor(): Promise<void> {
    const { sdk, zsdk } = this.#screen;
    const { application } = this.#found;
    const address = application.manifest?.author ?? application.address;
    if (!address) return;
    await sdk.users.get([address], true);
    const author = zsdk.userInfo.getShortForm(address);
    if (!author.name) return;
    this.#author = author;
    this.#draw();
  }

  get #data(): Data {
    const { localization, user } = this.#screen;
    const { application, appdata } = this.#found;
    const manifest = this.#manifest;
    const descriptions = manifest?.descriptions;
    const isMine = user.isItMe(appdata?.data.address ?? application.address);
    return {
      application,
      name: manifest?.name ?? application.name,
      version: manifest?.versiontxt ?? "",
      about: descriptions?.get(localization.key) ?? descriptions?.get("en") ?? application.description,
      author: this.#author,
      rows: this.#rows,
      canReport: user.getstate() === 1 && !isMine && application.hash !== undefined,
      on: this.#on,
    };
  }

  /**
   * The switches for what the app may do. Permissions that are asked for with every use have none, since no answer
   * lasts.
   */
  get #rows(): readonly Row[] {
    const apps = this.#apps;
    const { application } = this.#found;
    const table = apps.info().permissions;
    return (this.#manifest?.permissions ?? []).flatMap((name) => {
      const entry = table.get(name);
      const permission = name as Permission;
      if (!entry || entry.uniq) return [];
      const isDecided = (state: Decision) => apps.checkPermission(application.id, permission, state);
      const isGranted = isDecided("granted") || (entry.auto === true && !isDecided("forbid"));
      const row = { name: entry.name, isGranted, change: () => this.#change(permission, entry, isGranted) };
      return permission === "mobilecamera" ? [row, this.#filming(!isGranted)] : [row];
    });
  }

  /** The switch for filming by itself. Photos need no such permission: they come out of our own camera screen. */
  #filming(isLocked: boolean): Row {
    const apps = this.#apps;
    const { application } = this.#found;
    const isGranted = apps.allowOf(application.id).split("; ").includes("camera");
    const change = async () => {
      if (!application.installed) return;
      if (isGranted) apps.givePermission(application, "mobilecamera");
      else await this.#ask(application, "mobilecamera", { noonce: true, isBeforehand: true });
    };
    return { name: "permissions_name_camera", isGranted, isLocked, change };
  }

  readonly #on: Data["on"] = {
    change: (row) => void row.change().finally(() => this.#draw()),
    install: ({ currentTarget }) => {
      const { e, widgets } = this.#screen;
      const install = async () => {
        await this.#apps.install(this.#found.application);
        widgets.successCheck();
      };
      this.#work(currentTarget, install, e("miniApp_installErrorMessage"));
    },
    remove: ({ currentTarget }) => {
      const { e, widgets } = this.#screen;
      const { develop, hash, id } = this.#found.application;
      const remove = async () => {
        // `develop` alone doesn't tell: registered apps are installed with it, too
        const question = develop && !hash ? "deleteapplicationQuestionDevelop" : "deleteapplicationQuestion";
        const answers = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
        if (!(await widgets.ask(e(question), answers))) return;
        await this.#apps.remove(id);
        // The app may just have asked to be rated: that question goes as well
        widgets.closeQuestions();
        this.#onremove?.();
        widgets.successCheck();
      };
      this.#work(currentTarget, remove, e("miniApp_deleteErrorMessage"));
    },
    report: ({ currentTarget }) => {
      const { e, nav, sdk } = this.#screen;
      const report = async () => {
        const obj = await sdk.miniapps.getbyid(this.#found.application.id);
        if (!obj) throw new TypeError("No registration");
        await nav.api.load({ id: "complain", inWnd: true, essenseData: { item: "miniapp", obj } });
      };
      this.#work(currentTarget, report, e("errorreload"));
    },
  };

  async #change(permission: Permission, entry: PermissionEntry, isGranted: boolean): Promise<void> {
    const apps = this.#apps;
    const { application } = this.#found;
    if (!application.installed) return;
    if (isGranted) apps.removePermission(application, permission);
    else if (entry.auto || entry.level > 5) apps.givePermission(application, permission);
    else if (apps.clearPermission(application, permission)) await this.#ask(application, permission, { noonce: true });
  }

  /** Asks the person. A refusal changes nothing. */
  #ask(
    application: InstalledApp,
    permission: Permission,
    settings: Parameters<AppsHost["requestPermissions"]>[3],
  ): Promise<void> {
    return this.#apps.requestPermissions(application, [permission], undefined, settings).catch(() => {});
  }

  #work(button: EventTarget | null, act: () => Promise<void>, problem: string): void {
    if (!(button instanceof Element) || isWorking(button)) return;
    working(button, act()).catch(() => this.#screen.widgets.sitemessage(problem));
  }
}

function index(data: TemplateData<Data, "applicationmeta">): Template {
  const { e, application, name, version, about, author, rows, canReport, on } = data;
  const { cantdelete, icon: picture, installed } = application;
  return html`
    <div class="stack app-meta">
      <div class="app-head">
        ${appIcon(picture)}
        <div>
          <h1>${name || e("application_unnamed")}</h1>
          ${version ? html`<p class="note">${e("applicationversion")}: ${version}</p>` : nothing}
        </div>
      </div>
      ${about ? html`<p class="app-about">${about}</p>` : nothing}
      ${author ? person(author, data, e("miniApp_authorLabel")) : nothing}
      ${
        rows.length > 0
          ? html`<section class="stack app-permissions">
              <h2>${e("permissions")}</h2>
              <div class="${installed ? "list" : ""}">
                ${rows.map((row) =>
                  installed
                    ? html`<label class="choice list-row"
                        ><span>${e(row.name)}</span
                        ><input
                          class="switch"
                          type="checkbox"
                          role="switch"
                          .checked=${live(row.isGranted)}
                          ?disabled=${row.isLocked}
                          @change=${() => on.change(row)}
                      /></label>`
                    : html`<p>${e(row.name)}</p>`,
                )}
              </div>
            </section>`
          : nothing
      }
      <p class="row">
        ${
          cantdelete
            ? nothing
            : installed
              ? html`<button class="button button-danger" @click=${on.remove}>${e("deleteapplication")}</button>`
              : html`<button class="button button-strong" @click=${on.install}>
                  ${icon("download-simple")}${e("installpplication")}
                </button>`
        }
        ${
          canReport
            ? html`<button class="button button-plain push" @click=${on.report}>
                ${icon("flag")}${e("reportminiapp")}
              </button>`
            : nothing
        }
      </p>
    </div>
  `;
}
