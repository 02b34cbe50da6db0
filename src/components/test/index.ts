/** The editor of one's own profile: name, picture, a few words. The first one that somebody saves registers their account. */
import { codeOf, CodedError } from "../../base/coded-error";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { UserInfo } from "../../payloads/account";
import type { pUserInfo } from "../../payloads/shown-profile";
import { Form } from "../../ui/forms/form";
import { link, nickname, text } from "../../ui/forms/text-fields";
import { html, icon, nothing, type Template } from "../../ui/html";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { PictureField } from "../../ui/picture-field";
import type { WindowDescriptor } from "../../ui/widgets";
import type { ProfileEditorOptions } from "./options";
import "./index.css";

interface Data {
  readonly caption: string;
  readonly hint: string;
  readonly fields: Template;
  readonly picture: Template;
  readonly isBusy: boolean;
  /** The account is registered, but its profile could not be loaded: nothing may be replaced. */
  readonly isUnknown: boolean;
  readonly button: string;
  readonly on: { submit(event: Event): void; again(): void };
}

const AVATAR = { width: 150, height: 150 };
const LONGEST_NAME = 20;
/** Milliseconds after the last letter. */
const PAUSE = 300;

export default nModule("test", { create: (screen) => new ProfileEditor(screen), index });

class ProfileEditor {
  readonly #screen: Screen<"test">;
  #options: ProfileEditorOptions = {};
  #stands: OpeningOf["stands"] = "page";
  #profile: pUserInfo | undefined;
  #isUnknown = false;
  #isBusy = false;
  #form: ReturnType<ProfileEditor["fields"]>;
  #picture: PictureField | undefined;
  /** Names that somebody has. */
  readonly #taken = new Set<string>();
  #asked = "";
  #stopAsking = () => {};
  #draw = () => {};

  constructor(screen: Screen<"test">) {
    this.#screen = screen;
    this.#form = this.fields();
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("e13186"), noButtons: true };
  }

  async getdata({ essenseData, scope, stands }: OpeningOf<"test">): Promise<Data> {
    const { app, e, nav, sdk, user, zsdk } = this.#screen;
    this.#options = essenseData;
    this.#stands = stands;
    this.#isBusy = false;
    if (await user.isState()) await sdk.user.get().catch(() => undefined);
    this.#profile = zsdk.userInfo.getmy();
    this.#isUnknown = !this.#profile && user.getstate() === 1 && user.userRegistrationStatus() === "registered";
    this.#form = this.fields();
    const edit = async (original: string) => {
      const crop = { aspectRatio: 1, autoCropArea: 0.9, style: "round apply" } as const;
      const edited = await nav.api.ask("imageGalleryEdit", { images: [{ original, index: 0 }], apply: true, crop });
      return edited?.[0]?.original;
    };
    const hasEditor = !app.map.imageGalleryEdit.missing;
    this.#picture = new PictureField(
      { label: e("upic"), single: true, box: AVATAR, ...(hasEditor && { edit, editFirst: true }) },
      { e, draw: () => this.#draw() },
      scope,
      this.#profile?.image ? [this.#profile.image] : [],
    );
    this.#stopAsking = () => {};
    scope.own(() => this.#stopAsking());
    return this.#data;
  }

  init({ draw }: Started<"test", Data>): void {
    this.#draw = () => draw(this.#data);
  }

  private fields() {
    const { e } = this.#screen;
    return new Form(
      e,
      () => {
        const { name = "", about = "", site = "" } = this.#profile ?? {};
        const common = {
          name: nickname({
            label: e("unickname"),
            value: name,
            required: true,
            most: LONGEST_NAME,
            check: (value) => this.#problemOf(value),
          }),
          about: text({ label: e("uabout"), value: about, placeholder: e("e133512") }),
        };
        return { ...common, site: link({ label: e("uwebsite"), value: site }) };
      },
      {
        draw: () => {
          this.#askForName();
          this.#draw();
        },
      },
    );
  }

  #problemOf(name: string): string | undefined {
    const { e, sdk } = this.#screen;
    const letters = name.toLowerCase().replace(/[^a-z]/g, "");
    if (letters.includes("tessarine")) return e("namereservedts");
    if (letters.includes("corvella")) return e("namereservedcv");
    if (sdk.user.isNotAllowedNameStr(name)) return e("nametaken");
    return this.#taken.has(name.toLowerCase()) ? e("nametaken") : undefined;
  }

  /** While it is typed; the answer to an older name is dropped by itself. */
  #askForName(): void {
    const { name } = this.#form.values;
    if (name === this.#asked || name === "") return;
    this.#asked = name;
    this.#stopAsking();
    const timer = setTimeout(() => void this.#isFree(name, false).then(() => this.#draw()), PAUSE);
    this.#stopAsking = () => clearTimeout(timer);
  }

  /** The nodes decide when nobody answers. */
  async #isFree(name: string, reload: boolean): Promise<boolean> {
    const { sdk, user } = this.#screen;
    const owner = await sdk.users.nameExist(name.toLowerCase(), reload).catch(() => undefined);
    const isFree = !owner || user.isItMe(owner);
    if (isFree) this.#taken.delete(name.toLowerCase());
    else this.#taken.add(name.toLowerCase());
    return isFree;
  }

  get #data(): Data {
    const { e } = this.#screen;
    const { wizard, reason } = this.#options;
    return {
      caption: wizard ? e("signUpName") : "",
      hint: reason ? e(`reason_${reason}`) : wizard ? e("signUpNameHint") : "",
      fields: wizard ? this.#form.draw("name", "about") : this.#form.draw(),
      picture: this.#picture?.draw() ?? html``,
      isBusy: this.#isBusy,
      isUnknown: this.#isUnknown,
      button: e(wizard ? "createnewcontinue" : "usave"),
      on: { submit: this.#form.submit((values) => void this.#save(values)), again: () => void this.#screen.restart() },
    };
  }

  async #save({ name, about, site }: { name: string; about: string; site: string }): Promise<void> {
    const { app, e, nav, platform, sdk, user, widgets } = this.#screen;
    if (this.#isBusy) return;
    const profile = this.#profile;
    const [image = ""] = (await this.#picture?.settled()) ?? [];
    const info = new UserInfo();
    info.name.set(name);
    info.about.set(findAndReplaceLinkClearReverse(about.trim(), nav.ownLinks));
    info.site.set(site);
    info.image.set(image);
    info.language.set(profile?.language || app.localization.key);
    if (profile) info.addresses.set([...profile.addresses]);
    const isSame =
      profile &&
      name === profile.name &&
      info.about.v === profile.about &&
      site === profile.site &&
      image === profile.image;
    if (isSame) return void widgets.sitemessage(e("uchanges"));
    if (!(await platform.acceptterms())) return;
    this.#isBusy = true;
    this.#draw();
    try {
      if (!(await this.#isFree(name, true))) throw new CodedError("nametaken");
      await this.#options.presave?.();
      info.keys.set(user.cryptoKeys().map((pair) => pair.public));
      if (!profile && app.ref && !user.isItMe(app.ref)) info.ref.set(app.ref);
      await info.uploadImages(sdk.imageUploader.upload);
      await app.Actions.addActionAndSendIfCan(info);
      widgets.successCheck();
      this.#finish();
    } catch (error) {
      const code = codeOf(error);
      if (code === "nametaken") this.#form.check();
      else widgets.sitemessage(platform.errorHandlerSimple(code) || e("e13230"));
    } finally {
      this.#isBusy = false;
      this.#draw();
    }
  }

  #finish(): void {
    const { answer, nav } = this.#screen;
    if (this.#stands === "page" && !this.#options.reloadOnly)
      void nav.api.load({ href: "index", history: true }).catch(() => {});
    else answer(true);
  }
}

function index({
  caption,
  hint,
  fields,
  picture,
  isBusy,
  isUnknown,
  button,
  on,
  e,
}: TemplateData<Data, "test">): Template {
  if (isUnknown)
    return html`<div class="empty" role="alert">
      ${icon("plugs")}
      <p>${e("accountnotfound")}</p>
      <button class="button button-strong" @click=${on.again}>${e("tryagain")}</button>
    </div>`;
  return html`
    <form class="stack profile-editor" method="dialog" aria-busy="${isBusy}" @submit=${on.submit}>
      ${
        caption || hint
          ? html`<div class="stack" style="--gap: var(--space-2)">
              ${caption ? html`<h1>${caption}</h1>` : nothing}${hint ? html`<p class="note">${hint}</p>` : nothing}
            </div>`
          : nothing
      }
      <div class="profile-picture">${picture}</div>
      ${fields}
      <button class="button button-strong button-wide" ?disabled=${isBusy}>
        ${isBusy ? html`<span class="spinner"></span>` : nothing}${button}
      </button>
    </form>
  `;
}
