/** One's own profile while it is edited: what was written, whether the name is free, and its way to the chain. */
import { codeOf, CodedError } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { LanguageKey } from "../../localization/choice";
import type { LabelKey } from "../../localization/texts";
import { rifticker } from "../../page/ticker";
import { UserInfo, type OtherAddress } from "../../payloads/account";
import { pUserInfo } from "../../payloads/shown-profile";
import { referrerOf } from "../../platform/people/account";
import { phonePictures } from "../../platform/posts/picture-editing";
import { choice } from "../../ui/forms/choice-fields";
import type { Field } from "../../ui/forms/field";
import { Form, type ValuesOf } from "../../ui/forms/form";
import { email, line, nickname, text } from "../../ui/forms/text-fields";
import { resizeGif } from "../../ui/gif-resizing";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { resize } from "../../ui/picture-conversion";
import { focused } from "../../ui/focus";
import { PictureField } from "../../ui/picture-field";
import { askForAddress } from "./donations";
import type { ProfileEditorOptions } from "./options";
import { UnsavedProfile } from "./unsaved";

const AVATAR = { width: 150, height: 150 };
const CROP = { aspectRatio: 1, autoCropArea: 0.9, style: "round apply" } as const;
/** So many milliseconds after the last letter nodes are asked whether the name is free. */
const PAUSE = 300;
/** Why the network takes no such name, by what `validation` answers. */
const WRONG_NAMES: Readonly<Record<string, LabelKey>> = {
  namelength: "name20symbols",
  tessarine: "namereservedts",
  corvella: "namereservedcv",
};

export interface ProfileWritingHost {
  readonly scope: Scope;
  draw(): void;
  /** Called when the profile is on its way. */
  saved(): Promise<void>;
  /** Called when the form can be used again. `pressed`: the button that had the focus before. */
  settled(pressed: HTMLElement | undefined): void;
}

type Values = ValuesOf<ReturnType<ProfileWriting["fields"]>>;

export class ProfileWriting {
  readonly #screen: Screen<"test">;
  readonly #options: ProfileEditorOptions;
  readonly #host: ProfileWritingHost;
  #profile: pUserInfo | undefined;
  /**
   * The profile that the chain has refused because somebody else was quicker with the name: only the name has to be
   * written anew.
   */
  readonly #refused: pUserInfo | undefined;
  /** Missing until somebody has changed them. */
  #addresses: readonly OtherAddress[] | undefined;
  /** The address of the person whose invitation a newcomer has followed. */
  referrer: string | undefined;
  isBusy = false;
  readonly form: Form<ReturnType<ProfileWriting["fields"]>>;
  readonly picture: PictureField;
  /** The address whose profile it is. Another account may sign in here while the profile is on its way. */
  readonly #owner: string;
  readonly #unsaved: UnsavedProfile;
  #isGivenUp = false;
  /** Names that somebody else has. */
  readonly #taken = new Set<string>();
  #asked = "";
  #stopAsking = () => {};

  constructor(screen: Screen<"test">, options: ProfileEditorOptions, host: ProfileWritingHost) {
    this.#screen = screen;
    this.#options = options;
    this.#host = host;
    const { e, localization, settings, user, zsdk } = screen;
    this.#owner = user.address.value;
    this.#unsaved = new UnsavedProfile(settings, options.wizard ? undefined : this.#owner);
    this.#profile = zsdk.userInfo.getmy();
    this.#refused = this.#findRefused();
    const kept = this.#unsaved.get();
    this.#addresses = kept?.addresses;
    const formHost = {
      draw: () => {
        this.#askForName();
        this.#keep();
        host.draw();
      },
      changed: (key: string) => {
        if (key === "language") void localization.lightSet(this.form.values.language).then(host.draw);
      },
    };
    this.form = new Form(e, () => this.fields(), formHost, kept?.entries);
    this.picture = new PictureField(
      {
        label: e("upic"),
        single: true,
        edit: (picture) => this.#cut(picture),
        editFirst: true,
        // Somebody who is signing up has no account for which the phone's pictures could be opened
        ...(this.#owner && phonePictures(screen.app, true)),
      },
      { e, draw: host.draw, changed: () => this.#keep() },
      host.scope,
      kept?.picture ?? this.#picture,
    );
    host.scope.own(() => this.#stopAsking());
    // Somebody was quicker with the name: the field says so from the beginning
    if (options.reason && this.#profile) void this.#isFree(this.#profile.name, true).then(() => host.draw());
  }

  #findRefused(): pUserInfo | undefined {
    if (this.#options.reason !== "changeUserName" || this.#profile) return undefined;
    const refused = this.#screen.Actions.getCurrentAccount()?.getActions("userInfo").at(-1)?.get();
    if (!(refused instanceof pUserInfo)) return undefined;
    this.#taken.add(refused.name.toLowerCase());
    return refused;
  }

  #keep(): void {
    // After signing out nothing of this account is kept here
    if (this.#isGivenUp || (this.#owner && !this.#screen.user.isItMe(this.#owner))) return;
    if (!this.isChanged) return this.#unsaved.drop();
    const picture = this.picture.values;
    this.#unsaved.put({
      entries: this.form.entries,
      picture: picture[0] === this.#picture[0] ? undefined : picture,
      addresses: this.#addresses,
    });
  }

  /** The person doesn't want to keep what they have written. */
  giveUp(): void {
    this.#isGivenUp = true;
    this.#unsaved.drop();
  }

  /** The profile that the fields show at first. */
  get #shown(): pUserInfo | undefined {
    return this.#profile ?? this.#refused;
  }

  /** The account has no profile yet. */
  get isFirst(): boolean {
    return this.#profile === undefined;
  }

  get addresses(): readonly OtherAddress[] {
    return this.#addresses ?? this.#profile?.addresses ?? [];
  }

  /** An earlier change has been sent, and can't be taken back. */
  get isWaiting(): boolean {
    return Boolean(this.#screen.app.Actions.getCurrentAccount()?.getTempUserInfo()?.transaction);
  }

  get isChanged(): boolean {
    const profile = this.#profile;
    const { name, about, site, language } = this.form.values;
    const written = [name, about, site, language, this.picture.values[0] ?? "", JSON.stringify(this.addresses)];
    const { image = "", addresses = [] } = profile ?? {};
    const stands = [profile?.name, profile?.about, profile?.site, this.#language, image, JSON.stringify(addresses)];
    return written.some((words, place) => words.trim() !== (stands[place] ?? "").trim());
  }

  /** Takes over what the chain says now. What somebody has written stays. */
  follow(): void {
    if (this.#owner && !this.#screen.user.isItMe(this.#owner)) return;
    const before = this.#picture;
    this.#profile = this.#screen.zsdk.userInfo.getmy();
    if (this.picture.values[0] === before[0]) this.picture.follow(this.#picture);
    this.#host.draw();
  }

  cancel(): void {
    this.#profile = this.#screen.zsdk.userInfo.getmy();
    this.#addresses = undefined;
    this.picture.follow(this.#picture);
    this.form.clear();
  }

  async addAddress(): Promise<void> {
    const { e, widgets } = this.#screen;
    const address = await askForAddress(e, widgets);
    if (address) this.#setAddresses([...this.addresses, address]);
  }

  readonly removeAddress = (address: OtherAddress): void => {
    this.#setAddresses(this.addresses.toSpliced(this.addresses.indexOf(address), 1));
    // The pressed button is gone
    document.getElementById("profile-add-address")?.focus();
  };

  removeReferrer(): void {
    this.referrer = undefined;
    this.#screen.app.deviceStorage.removeItem("ref");
    this.#host.draw();
  }

  readonly save = async (): Promise<void> => {
    const { e, widgets } = this.#screen;
    if (this.isBusy) return;
    if (!this.isFirst && !this.isChanged && !this.picture.isBusy) return void widgets.sitemessage(e("uchanges"));
    const values = this.form.check();
    if (!values) return;
    const pressed = focused();
    this.#setBusy(true);
    try {
      await this.#send(values);
    } finally {
      widgets.topPreloader2(100);
      this.#setBusy(false);
      this.#host.settled(pressed);
    }
  };

  /** The fields of `form`. Nobody else calls this. */
  fields() {
    const { app, e, localization } = this.#screen;
    const { about = "", site = "" } = this.#shown ?? {};
    const { available } = localization;
    // The profile's own language is offered as well: otherwise saving would change it
    const languages = [...new Set(["en", "ru", this.#language] as const)].map((key) => [key, available[key].name]);
    return {
      name: this.#nameField(),
      about: text({ label: e("uabout"), value: about, placeholder: e("e133512") }),
      site: line({ label: e("uwebsite"), value: site }),
      language: choice({
        label: e("ulanguage"),
        value: this.#language,
        choices: Object.fromEntries(languages) as Record<LanguageKey, string>,
      }),
      // Without a service for letters nobody would get this address
      email: email({ label: e("shareviagroupemail"), hint: e("e13111"), disabled: !app.meta.letters }),
    };
  }

  #nameField(): Field<string> {
    const { e } = this.#screen;
    const own = this.#shown?.name ?? "";
    const field = nickname({ label: e(own ? "nickname" : "unickname"), value: own, required: true });
    return {
      ...field,
      missing: e("uchangesvalid"),
      read: (entry) => {
        // Older names have signs that new ones can't have
        const found = entry.words === own ? { value: own } : field.read(entry);
        const problem = found.problem ?? this.#problemOf(found.value);
        return { ...found, problem, isUrgent: problem !== undefined };
      },
    };
  }

  #problemOf(name: string): string | undefined {
    const { e, sdk } = this.#screen;
    const info = new UserInfo();
    info.name.set(name);
    const wrong = WRONG_NAMES[info.validation() ?? ""];
    if (wrong) return e(wrong as "nametaken");
    const isForbidden = name !== this.#profile?.name && sdk.user.isNotAllowedNameStr(name);
    return isForbidden || this.#taken.has(name.toLowerCase()) ? e("nametaken") : undefined;
  }

  /** Asks while the name is typed. An answer for an earlier name says nothing about the present one. */
  #askForName(): void {
    const { name } = this.form.values;
    if (name === this.#asked) return;
    this.#asked = name;
    this.#stopAsking();
    if (name === "") return;
    const timer = setTimeout(() => void this.#isFree(name, false).then(() => this.#host.draw()), PAUSE);
    this.#stopAsking = () => clearTimeout(timer);
  }

  /** If nobody answers the name counts as free: the nodes decide when it is sent. */
  async #isFree(name: string, reload: boolean): Promise<boolean> {
    const { sdk, user } = this.#screen;
    const key = name.toLowerCase();
    const owner = await sdk.users.nameExist(key, reload).catch(() => undefined);
    const isFree = !owner || owner === this.#owner || user.isItMe(owner);
    if (isFree) this.#taken.delete(key);
    else this.#taken.add(key);
    return isFree;
  }

  async #send({ name, about, site, language, email: address }: Values): Promise<void> {
    const { app, e, nav, platform, sdk, user, widgets } = this.#screen;
    const { wizard, presave } = this.#options;
    const [image = ""] = await this.picture.settled();
    const info = new UserInfo();
    info.name.set(name);
    info.about.set(findAndReplaceLinkClearReverse(about.trim(), nav.ownLinks));
    info.site.set(site);
    info.image.set(image);
    info.language.set(language);
    info.addresses.set([...this.addresses]);
    if (this.referrer) info.ref.set(this.referrer);
    if (wizard && !(await platform.acceptterms())) return;
    const isFirst = this.isFirst;
    // Another account may sign in here meanwhile, and has other keys
    const keys = this.#owner ? user.cryptoKeys() : undefined;
    try {
      widgets.topPreloader2(30);
      if (!(await this.#isFree(name, true))) throw new CodedError("nametaken");
      widgets.topPreloader2(50);
      // Somebody who went to sign in instead has a name already, and keeps it
      if (wizard && this.#host.scope.closed) return;
      if ((await presave?.()) === false) return;
      const me = this.#owner || user.address.value;
      info.keys.set((keys ?? user.cryptoKeys()).map((pair) => pair.public));
      widgets.topPreloader2(70);
      await info.uploadImages(sdk.imageUploader.upload).catch((cause: unknown) => {
        throw new CodedError("imageerror", { cause });
      });
      if (address)
        void import("./mailing")
          .then(({ saveEmail }) => saveEmail(app, address))
          .catch(() => widgets.topPreloader2(100));
      await app.Actions.addActionAndSendIfCan(info, undefined, me);
      if (isFirst && this.referrer && !app.dsubref) app.deviceStorage.setItem(referrerOf(me), this.referrer);
    } catch (error) {
      if (codeOf(error) !== "nametaken") return platform.errorHandler(error);
      // Whoever has gone on sees no field
      if (this.#host.scope.closed) return void widgets.sitemessage(e("nametaken"));
      // The field says so itself: a note would still cover the next step when another name has been found. It can be brought
      // into view only when the form is no longer busy
      return void rifticker.frame().then(() => this.form.check());
    }
    this.#unsaved.drop();
    // The person is somewhere else by now, perhaps with another account
    if (this.#host.scope.closed && !wizard) return;
    // While signing up, the words that open the account come next: no sign of success may cover them
    if (!wizard) widgets.successCheck();
    this.cancel();
    await this.#host.saved();
  }

  /**
   * Makes the picture small. Only people who are known to be who they say they are may have a moving one; others choose
   * a part of it that stands still.
   */
  async #cut(original: string): Promise<string | undefined> {
    const { nav, user, widgets, zsdk } = this.#screen;
    if (original.startsWith("data:image/gif") && zsdk.userInfo.getShortForm(user.address.value).real) {
      widgets.globalpreloader(true);
      return resizeGif(original, AVATAR).finally(() => widgets.globalpreloader(false));
    }
    const images = [{ original, index: 0 }];
    const [cut] = (await nav.api.ask("imageGalleryEdit", { images, apply: true, crop: CROP })) ?? [];
    return cut && resize(cut.original, AVATAR.width, AVATAR.height);
  }

  #setAddresses(addresses: readonly OtherAddress[]): void {
    this.#addresses = addresses;
    this.#keep();
    this.#host.draw();
  }

  #setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
    this.#host.draw();
  }

  get #picture(): readonly string[] {
    return this.#shown?.image ? [this.#shown.image] : [];
  }

  get #language(): LanguageKey {
    const { available, key } = this.#screen.localization;
    const own = this.#shown?.language ?? "";
    return Object.hasOwn(available, own) ? (own as LanguageKey) : key;
  }
}
