/**
 * The editor of one's own profile: name, picture, a few words. The first one that somebody saves registers their
 * account.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { signOut } from "../../platform/leaving";
import { html } from "../../ui/html";
import { clear, draw as drawInto } from "../../ui/insert";
import { giveFocusBack } from "../../ui/kept-focus";
import type { WindowDescriptor } from "../../ui/widgets";
import type { ProfileEditorOptions } from "./options";
import { buttons, index, type Data } from "./templates";
import { ProfileWriting } from "./writing";
import "./index.css";

export default nModule("test", { create: (screen) => new ProfileEditor(screen), index });

class ProfileEditor {
  readonly #screen: Screen<"test">;
  #options: ProfileEditorOptions = {};
  #stands: OpeningOf["stands"] = "page";
  /** Missing if the profile couldn't be loaded: then nothing may take its place. */
  #writing: ProfileWriting | undefined;
  /** The person is on their way to another screen, so this one leads them nowhere after saving. */
  #isLeaving = false;
  #draw = () => {};
  #el: HTMLElement | undefined;

  constructor(screen: Screen<"test">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("e13186"), noButtons: true };
  }

  async getdata({ essenseData, scope, stands }: OpeningOf<"test">): Promise<Data> {
    const { app, sdk, user, zsdk } = this.#screen;
    this.#options = essenseData;
    this.#stands = stands;
    this.#writing = undefined;
    this.#draw = () => {};
    const { userInfo } = zsdk;
    const isMember = (await user.isState()) === 1;
    const isAnswered =
      !isMember ||
      (await userInfo.load(user.address.value, true).then(
        () => true,
        () => false,
      ));
    const isMissing = !userInfo.getmy() && (!isAnswered || user.userRegistrationStatus() === "registered");
    if (isMissing) return this.#data;
    const host = {
      scope,
      draw: () => this.#draw(),
      saved: () => this.#saved(),
      settled: (pressed?: HTMLElement) => giveFocusBack(pressed, this.#el?.closest("[role$='dialog'], main")),
    };
    const writing = new ProfileWriting(this.#screen, essenseData, host);
    this.#writing = writing;
    if (writing.isFirst && app.ref && !user.isItMe(app.ref)) {
      await sdk.users.get([app.ref], true).catch(() => undefined);
      if (userInfo.get(app.ref)) writing.referrer = app.ref;
    }
    return this.#data;
  }

  init({ draw, el, scope }: Started<"test", Data>): void {
    this.#el = el;
    const writing = this.#writing;
    const { app, user, zsdk } = this.#screen;
    const { panel, events } = this.#options;
    const drawPanel = () => panel && drawInto(panel, html`${buttons(this.#data, this.#screen.e)}`);
    this.#draw = () => {
      draw(this.#data);
      drawPanel();
    };
    if (!writing) return;
    // Draws what has come while the screen was opening, such as the news that the name is taken
    this.#draw();
    if (panel) scope.own(() => clear(panel));
    events?.({ save: writing.save, cancel: () => writing.cancel(), signout: () => signOut(app) });
    const follow = () => {
      if (!scope.closed) writing.follow();
    };
    scope.own(app.Actions.on("change", follow));
    // Another device may have changed the profile since it was last read here
    if (!writing.isFirst) void zsdk.userInfo.load(user.address.value, true, true).then(follow, () => {});
  }

  /** Asks before unsaved changes would be lost, for example by a press on a link. Answers whether the screen may go. */
  async leave(): Promise<boolean> {
    const { e, widgets } = this.#screen;
    const writing = this.#writing;
    if (!writing?.isChanged) return true;
    const wish = await new Promise<"save" | "discard" | "stay">((resolve) => {
      widgets.dialog({
        html: e("usavechanges"),
        btn1text: e("settings_save"),
        btn2text: e("settings_discard"),
        success: () => resolve("save"),
        fail: () => resolve("discard"),
        onDestroy: () => resolve("stay"),
      });
    });
    if (wish === "discard") writing.giveUp();
    if (wish !== "save") return wish === "discard";
    this.#isLeaving = true;
    await writing.save();
    this.#isLeaving = false;
    return !writing.isChanged;
  }

  get #data(): Data {
    return {
      writing: this.#writing,
      options: this.#options,
      stands: this.#stands,
      on: { again: () => void this.#screen.restart(), signout: () => void signOut(this.#screen.app) },
    };
  }

  async #saved(): Promise<void> {
    const { answer, app, nav } = this.#screen;
    const { presuccess, reloadOnly, wizard } = this.#options;
    await presuccess?.();
    if (this.#isLeaving) return;
    if (this.#stands === "page" && !reloadOnly)
      return void nav.api.load({ href: "index", history: true }).catch(() => {});
    // In the account's hub the editor stays, and says that the change is on its way
    if (this.#stands === "window" || wizard) answer(true);
    if (!wizard) void app.module("menu")?.restart();
  }
}
