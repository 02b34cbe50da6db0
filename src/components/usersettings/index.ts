/**
 * What people can choose about the application, and what it keeps of theirs: a choice counts at once, in all tabs.
 * Whatever deletes something says what, and asks first.
 */
import { codeOf } from "../../base/coded-error";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { goesWithoutWords } from "../../platform/leaving";
import { SettingChoice } from "../../platform/settings/setting-choice";
import { settingGroups } from "../../platform/settings/setting-groups";
import type { WindowDescriptor } from "../../ui/widgets";
import { askToClearActs, askToClearDevice, removeAccount } from "./clearing";
import { findPinLock, type PinLock } from "./pin-lock";
import { index, type Data } from "./templates";
import "../../ui/kit/fields.css";
import "../../ui/kit/settings.css";
import "../../ui/kit/tabs.css";
import "./index.css";
import "../../ui/kit/choices.css";

export default nModule("usersettings", { create: (screen) => new SettingsScreen(screen), index });

class SettingsScreen {
  readonly #screen: Screen<"usersettings">;
  #stands: OpeningOf["stands"] = "page";
  #pin: PinLock | undefined;
  /** How many posts are saved with their videos; missing where that isn't possible. */
  #savedVideos: number | undefined;
  #draw = () => {};

  constructor(screen: Screen<"usersettings">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("rsettings"), noButtons: true };
  }

  async getdata({ stands, state }: OpeningOf<"usersettings">): Promise<Data> {
    const { app, sdk } = this.#screen;
    this.#stands = stands;
    // The desktop's shell may take its time over one of the settings
    void sdk.usersettings.init().then(() => this.#draw(), reportError);
    if (state === 1) await app.Actions.prepare().catch(() => {});
    this.#pin = state === 1 ? await findPinLock(app) : undefined;
    await this.#countVideos();
    return this.#data;
  }

  init({ draw, scope }: Started<"usersettings", Data>): void {
    const { Actions } = this.#screen.app;
    this.#draw = () => {
      if (!scope.closed) draw(this.#data);
    };
    scope.own(Actions.on("change", this.#draw));
    if (this.#pin) scope.register(this.#pin.clbks.change, "usersettings", this.#draw);
    // People may also choose in other tabs
    scope.listen(window, "storage", this.#draw);
    // Draws what came while the window was opening
    this.#draw();
  }

  async #countVideos(): Promise<void> {
    const { app, sdk } = this.#screen;
    if (app.shell.kind !== "phone") return;
    this.#savedVideos = (await sdk.localshares.getShareIds().catch(() => [])).length;
  }

  get #data(): Data {
    const { app } = this.#screen;
    const acts = app.Actions.getCurrentAccount()?.getTempActions(undefined, undefined, true) ?? [];
    return {
      stands: this.#stands,
      groups: settingGroups(app),
      pin: this.#pin,
      acts: acts.toSorted((one, other) => Number(other.added) - Number(one.added)),
      savedVideos: this.#savedVideos,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    choose: (key, value) => {
      const { app, sdk } = this.#screen;
      // Not through `sdk`, which would load this code first: the choice is stored before the page can be left
      void new SettingChoice(app, sdk.usersettings).set(key, value).catch(reportError);
      this.#draw();
    },
    theme: (key) => {
      this.#screen.sdk.theme.set(key);
      this.#draw();
    },
    scale: (key) => {
      this.#screen.sdk.uiScale.set(key);
      this.#draw();
    },
    openKeypad: (mode) => void this.#openKeypad(mode),
    copy: (text) => void this.#copy(text),
    clearActs: () => void askToClearActs(this.#screen).then(() => this.#draw()),
    clearDevice: () => void askToClearDevice(this.#screen),
    deleteVideos: () => void this.#deleteVideos(),
    removeAccount: () => void removeAccount(this.#screen),
  };

  async #openKeypad(mode: "set" | "change" | "disable"): Promise<void> {
    const { app, e, nav } = this.#screen;
    // Whoever forgets the PIN gets in with the account's words only, and can't look them up any more by then
    if (mode === "set" && !(await goesWithoutWords(app, e("pinlock_set")))) return;
    await nav.api.load({ id: "pinlock", inWnd: true, eid: "pinlocksettings", essenseData: { mode } }).catch(() => {});
  }

  async #copy(text: string): Promise<void> {
    const { e, widgets } = this.#screen;
    if (await copycleartext(text)) widgets.sitemessage(e("successcopied"));
  }

  async #deleteVideos(): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const answers = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("deleteAllVideoDialog"), answers))) return;
    try {
      await sdk.localshares.deleteAll();
      widgets.successCheck();
    } catch (error) {
      this.#screen.Logger.error({ err: "SAVED_VIDEOS", code: 801, payload: codeOf(error) });
      widgets.sitemessage(e("errorreload"));
    } finally {
      await this.#countVideos();
      this.#draw();
    }
  }
}
