/** The editor of a collection: its cover and words, and its posts in the order that somebody gives them. */
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import type { WindowButton, WindowDescriptor, Wnd } from "../../ui/widgets";
import type { CollectionEditorHandle } from "./options";
import { sortable } from "../../ui/sorting";
import { index, title, type Data } from "./templates";
import { CollectionWriting } from "./writing";
import { draw as drawInto } from "../../ui/insert";
import "../../ui/kit/fields.css";
import "../../ui/kit/sort-list.css";
import "../../ui/kit/writing.css";
import "./index.css";

export default nModule("newcollection", { create: (screen) => new CollectionEditor(screen), index });

class CollectionEditor {
  readonly #screen: Screen<"newcollection">;
  #writing: CollectionWriting | undefined;
  #wnd: Wnd | undefined;
  #draw = () => {};
  /** In the window's header, which stays while the window is minimized. */
  readonly #title = document.createElement("span");

  constructor(screen: Screen<"newcollection">) {
    this.#screen = screen;
  }

  readonly handle: CollectionEditorHandle = {
    show: () => this.#wnd?.show(),
    addcontent: (txid) => this.#writing?.putFirst(txid),
  };

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    const isNew = !this.#writing?.editing;
    const first: WindowButton = isNew
      ? { html: e("clearcollection"), kind: "plain", fn: () => this.#clear() }
      : { html: e("deletecollection"), kind: "danger", fn: () => this.#delete() };
    return {
      class: "normalizedmobile maxheight collection-editor",
      header: this.#title,
      allowHide: true,
      minimizeOnBgClick: true,
      // A finger that moves a post must not take the window with it
      parallaxselector: ".wndheader",
      buttons: {
        first,
        close: { html: e("cancelcollection"), class: "push", fn: () => this.#cancel() },
        save: { html: e("savecollection"), kind: "strong", fn: () => this.#save() },
      },
    };
  }

  async getdata({ essenseData, scope, stands }: OpeningOf<"newcollection">): Promise<Data> {
    if (stands === "page") {
      // Only a window has the buttons that save it
      const { redirect, sdk } = this.#screen;
      await redirect("collections");
      void sdk.collections.opennewcollectionwindow().catch(() => {});
      throw notShown();
    }
    const writing = new CollectionWriting(this.#screen, essenseData, { scope, draw: () => this.#draw() });
    this.#writing = writing;
    await writing.start(essenseData.addContent);
    drawInto(this.#title, title(writing, this.#screen.e));
    return this.#dataOf(writing);
  }

  init({ draw, el, wnd, scope }: Started<"newcollection", Data>): void {
    const writing = this.#writing;
    if (!writing) return;
    this.#wnd = wnd;
    const bind = sortable(scope, (shown) => writing.order(shown));
    this.#draw = () => {
      if (scope.closed) return;
      draw(this.#dataOf(writing));
      drawInto(this.#title, title(writing, this.#screen.e));
      rifticker.add(() => bind(el.querySelector<HTMLElement>(".sort-list")));
    };
    this.#draw();
  }

  destroy(): void {
    const writing = this.#writing;
    if (!writing) return;
    writing.leave();
    void this.#screen.sdk.collections.unregisternewcollectionwindow(writing.editing);
  }

  #dataOf(writing: CollectionWriting): Data {
    return { writing, on: { pick: () => void writing.pick(() => this.#wnd?.hide()), move: this.#move } };
  }

  /** Moves a post one step by a button, for keyboards and for hands that can't drag. */
  readonly #move: Data["on"]["move"] = (shown, txid, step, pressed) => {
    const place = shown.indexOf(txid);
    const others = shown.filter((id) => id !== txid);
    this.#writing?.order(others.toSpliced(Math.max(place + step, 0), 0, txid));
    // An element that moves in the page loses the focus
    rifticker.add(() => pressed.focus());
  };

  async #cancel(): Promise<void> {
    if (await this.#writing?.cancel()) this.#screen.close();
  }

  async #save(): Promise<void> {
    const writing = this.#writing;
    if (!writing) return;
    if (await writing.save()) return this.#screen.close();
    if (writing.problem) rifticker.add(() => this.#attend(writing));
  }

  /** Scrolls to the part that is wrong, and moves the focus there if somebody can write in it. */
  #attend({ problem, captionControl }: CollectionWriting): void {
    if (problem?.of === "caption") captionControl?.focus();
    this.#wnd?.find(".field-error")[0]?.scrollIntoView({ block: "center" });
  }

  async #clear(): Promise<void> {
    const { widgets, e } = this.#screen;
    if (await widgets.ask(e("clearCollectionDialog"), { btn1text: e("dyes"), btn2text: e("dno") }))
      this.#writing?.clear();
  }

  async #delete(): Promise<void> {
    const { widgets, e, sdk } = this.#screen;
    const { editing = "" } = this.#writing ?? {};
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("removeCollectionDialog"), question))) return;
    if (await sdk.collections.delete(editing)) this.#screen.close();
  }
}
