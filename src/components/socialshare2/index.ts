/** Passes something of the network on: its link, its picture, to other services, or into a post of one's own. */
import { codeOf } from "../../base/coded-error";
import { randInt } from "../../base/random";
import type { Scope } from "../../base/scope";
import { shapeOf } from "../../cards/post-link";
import { siteOf } from "../../frame/links";
import { nModule } from "../../frame/module";
import type { EssenseData } from "../../frame/load-record";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { openTab } from "../../page/tabs";
import { convertimages, imagetojpegifneed, srcToData } from "../../ui/picture-conversion";
import { SaveImages } from "../../ui/save-images";
import type { WindowDescriptor } from "../../ui/widgets";
import { codeFor, settingsFor, type Choices, type CodeHost, type Setting } from "./embedding";
import { linkToShare, withoutParameters } from "./link";
import type { EmbeddingTarget, SharingOptions } from "./options";
import { SERVICES, wordsFor, type Service } from "./services";
import { index, type Data, type View } from "./templates";
import "./index.css";
import "../../ui/kit/choices.css";

/** Milliseconds, so that people see what they have pressed. */
const BEFORE_CLOSING = 200;
const SETTING = "notincludedRef";
const POPUP = "popup,width=640,height=480";

export default nModule("socialshare2", { create: (screen) => new Sharing(screen), index });

class Sharing {
  readonly #screen: Screen<"socialshare2">;
  #request: SharingOptions = {};
  /** What is shared: the address that was given, or that of the page below. */
  #address = "";
  #isAnonymous = false;
  #shows: View["shows"] = "ways";
  #scope: Scope | undefined;
  /** Names the frame in the code for other sites. It stays the same as long as the window stands. */
  readonly #seed = randInt(10_000, 100_000);
  #choices: Choices = {};
  #isCodeShown = false;
  #draw = () => {};

  constructor(screen: Screen<"socialshare2">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { caption } = this.#request;
    return { class: "normalizedmobile sharing-window", header: caption || this.#screen.e("e13133"), noButtons: true };
  }

  getdata({ essenseData, scope }: OpeningOf<"socialshare2">): Data {
    const { settings, nav, app, sdk } = this.#screen;
    this.#request = essenseData;
    this.#choices = sdk.theme.current === "black" ? { black: true } : {};
    this.#scope = scope;
    this.#address = essenseData.withouturl ? "" : (essenseData.url ?? `${siteOf(app.options)}/${nav.get.href()}`);
    this.#isAnonymous = essenseData.notincludedRef ?? settings.get("socialshare2", SETTING) === true;
    return this.#data;
  }

  init({ draw }: Started<"socialshare2", Data>): void {
    this.#draw = () => draw(this.#data);
  }

  // ---------- What is sent ----------

  /** Who gets something if the link leads to a sign-up. */
  get #referrer(): string | undefined {
    const { user, app } = this.#screen;
    return user.address.value || app.ref || undefined;
  }

  get #link(): string {
    return this.#address && linkToShare(this.#address, this.#isAnonymous ? false : this.#referrer);
  }

  get #pictures(): readonly string[] {
    const { image, images = [] } = this.#request.sharing ?? {};
    return image ? [image] : images;
  }

  get #services(): readonly Service[] {
    const { kind, plugins } = this.#screen.app.shell;
    const apps = plugins.sharing?.apps !== undefined;
    return SERVICES.filter(({ needs }) => !needs || apps || (needs === "web" && kind !== "phone"));
  }

  get #data(): Data {
    const { app, platform, zsdk } = this.#screen;
    const { sharing, embedding, canmakepost, notincludedRef, style } = this.#request;
    const { sheet } = app.shell.plugins.sharing ?? {};
    const original = embedding?.type === "post" ? this.#original(embedding.id) : "";
    // The network takes no reposts of one's own posts
    const me = zsdk.userInfo.getmy()?.address;
    const isOwn = me !== undefined && zsdk.share.get(original)?.address === me;
    const link = this.#link;
    const [picture] = sharing?.images ?? [];
    return {
      view: {
        shows: this.#shows,
        link,
        style,
        // Whoever opened the window without a referrer means that link as it is
        isReferring: notincludedRef || !link || !this.#referrer ? undefined : !this.#isAnonymous,
        services: this.#services,
        refer: () => this.#refer(),
        copy: (field) => void this.#copy(field),
        back: () => this.#show("ways"),
        send: (service) => void this.#send(service),
        ways: {
          ...(sheet
            ? { others: () => void this.#sendNatively(sheet) }
            : sharing && link && { others: () => this.#show("services") }),
          ...(canmakepost && { write: () => this.#write(this.#draft) }),
          ...(original && !isOwn && { repost: () => this.#write({ repost: original }) }),
          ...(platform.matrixchat.share && { chat: () => void this.#chat() }),
          ...(picture && { save: () => void this.#save(picture) }),
          ...(embedding && { embed: () => this.#show("embedding") }),
        },
        ...(embedding && this.#shows === "embedding" && { embedding: this.#embedding(embedding) }),
      },
    };
  }

  #embedding(target: EmbeddingTarget): View["embedding"] {
    const { app, widgets, e, zsdk } = this.#screen;
    const post = target.type === "post" ? zsdk.share.get(target.id) : undefined;
    const film = post && zsdk.share.videos.get(post.url);
    const host: CodeHost = {
      target,
      post,
      shape: film && shapeOf(film),
      site: siteOf(app.options),
      seed: this.#seed,
      ref: this.#referrer,
    };
    const code = codeFor(host, this.#choices);
    return {
      code: this.#isCodeShown ? code : undefined,
      settings: settingsFor(host),
      choices: this.#choices,
      choose: (setting: Setting, value) => {
        this.#choices = { ...this.#choices, [setting]: value };
        this.#draw();
      },
      showCode: () => {
        this.#isCodeShown = !this.#isCodeShown;
        this.#draw();
      },
      copy: async () => {
        if (await copycleartext(code)) return void widgets.sitemessage(e("successcopied"));
        // Once the code is shown it can be copied by hand
        this.#isCodeShown = true;
        this.#draw();
      },
    };
  }

  #show(shows: View["shows"]): void {
    this.#shows = shows;
    this.#draw();
  }

  #refer(): void {
    this.#isAnonymous = !this.#isAnonymous;
    this.#screen.settings.set("socialshare2", SETTING, this.#isAnonymous);
    this.#draw();
  }

  // ---------- Ways ----------

  async #copy(field: HTMLInputElement | null): Promise<void> {
    const { widgets, e } = this.#screen;
    if (!(await copycleartext(this.#link))) return field?.select();
    widgets.sitemessage(e("urlsuccesscopied"));
    this.#closeSoon();
  }

  async #send({ key, app: name, page }: Service): Promise<void> {
    const { app, e, zsdk, platform } = this.#screen;
    const { sharing, title = app.meta.displayName } = this.#request;
    const { apps } = app.shell.plugins.sharing ?? {};
    const own = zsdk.userInfo.getmy()?.name ?? "";
    const sender = { e, name: key === "gmail" ? own : platform.api.clearname(own) };
    const link = this.#link;
    const text = wordsFor(key, sharing, link, sender);
    const subject = sharing?.title || title;
    const [image = ""] = this.#pictures;
    if (name && apps) {
      const files = image ? { files: [image] } : {};
      const things = {
        sms: { message: [text, link].filter(Boolean).join(" "), subject, ...files },
        instagram: { message: text, ...files },
        whatsapp: { message: text, url: link, ...files },
      };
      // If the person turns back in the other app, that has told them why
      await apps[name](things[name]).catch(() => {});
    } else if (page) this.#open(page({ title: subject, text, image, link }));
  }

  #open(address: string): void {
    const { browser } = this.#screen.app.shell.plugins;
    if (browser) browser.open(address, "_system");
    else if (address.startsWith("https:")) openTab(address, POPUP);
    // Belongs to another program, which needs no page of its own
    else location.assign(address);
  }

  async #sendNatively(sheet: (things: object) => Promise<void>): Promise<void> {
    const { body, title } = this.#request.sharing?.text ?? {};
    const link = this.#link;
    await this.#waiting(async () => {
      const files = await convertimages(this.#pictures);
      await sheet({
        ...(body && { message: body }),
        ...(title && { subject: title }),
        ...(files.length > 0 && { files }),
        ...(link && { url: link }),
      });
      this.#closeSoon();
    }).catch(() => {});
  }

  async #chat(): Promise<void> {
    const { share } = this.#screen.platform.matrixchat;
    const link = this.#link;
    const { image: _, ...card } = this.#request.sharing ?? {};
    const work = link
      ? share?.url(withoutParameters(link, ["ref"]))
      : this.#waiting(async () => share?.object({ ...card, images: await convertimages(this.#pictures) }));
    await work?.catch(() => {});
    this.#closeSoon();
  }

  async #save(address: string): Promise<void> {
    const { app, widgets, mobile, e } = this.#screen;
    const { vibration } = mobile;
    const saving = new SaveImages({ shell: app.shell, widgets, vibration, e, touch: () => app.mobileview });
    try {
      await this.#waiting(async () => {
        const { base64, name = "" } = await imagetojpegifneed({ base64: await srcToData(address) });
        await saving.save(base64, name);
      });
      widgets.successCheck();
    } catch (error) {
      widgets.sitemessage([e("e13230"), codeOf(error, "")].filter(Boolean).join(": "));
    }
  }

  // ---------- Posts ----------

  /** Opens the composer, for visitors once they have signed in. */
  #write(essenseData: EssenseData<"share">): void {
    const { nav, mobile, sdk } = this.#screen;
    mobile.vibration.small();
    void sdk.user.stateAction(() => void nav.api.load({ id: "share", inWnd: true, history: true, essenseData }));
    this.#closeSoon();
  }

  get #draft(): EssenseData<"share"> {
    const { title, text, tags = [] } = this.#request.sharing ?? {};
    const url = withoutParameters(this.#link, ["ref"]);
    const words = [title, text?.body].filter(Boolean).map((part) => `${part}\n`);
    const description = [...words, words.length > 0 && url ? "\n" : "", url].join("");
    return { dontsave: true, description, images: this.#pictures, tags, ...(url && { url }) };
  }

  #original(txid: string): string {
    return this.#screen.zsdk.share.get(txid)?.repost || txid;
  }

  // ---------- Around them ----------

  async #waiting(work: () => Promise<void>): Promise<void> {
    const { widgets } = this.#screen;
    widgets.globalpreloader(true, true, true);
    try {
      await work();
    } finally {
      widgets.globalpreloader(false);
    }
  }

  #closeSoon(): void {
    this.#scope?.timeout(() => this.#screen.close(), BEFORE_CLOSING);
  }
}
