/** Pictures over the whole page: one at a time, enlarged and moved on by fingers, mouse, wheel and keys. */
import { latestOnly } from "../../base/latest";
import { nModule } from "../../frame/module";
import type { Parameters } from "../../frame/href";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { pictureAddress } from "../../ui/pictures";
import { SaveImages } from "../../ui/save-images";
import type { WindowDescriptor } from "../../ui/widgets";
import { Hands } from "./hands";
import type { GalleryOptions, Picture } from "./options";
import { index, type Data, type Slide } from "./templates";
import "../../ui/kit/gallery.css";
import "./index.css";

const LAYER = "imagegallery";

export default nModule("imagegallery", { create: (screen) => new Gallery(screen), index });

class Gallery {
  readonly #screen: Screen<"imagegallery">;
  readonly clearparameters = ["i", "num", "com"];
  #options: Partial<GalleryOptions> = {};
  #images: readonly Picture[] = [];
  #number = 0;
  /**
   * The number of steps from the first picture. It goes on beyond both ends: after the last picture the first one comes
   * from the right.
   */
  #key = 0;
  /** The picture that is shown, if the opener has to prepare it first. */
  #prepared: Picture | undefined;
  #prepare = latestOnly<Picture>();
  /** Whether each picture has loaded, by its address. */
  readonly #states = new Map<string, Slide["state"]>();
  /** Picture elements that a resting finger can save already. */
  readonly #saved = new WeakSet<Element>();
  #save = (_picture: HTMLImageElement) => {};
  #hands: Hands | undefined;
  #draw = () => {};

  constructor(screen: Screen<"imagegallery">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "wnd-full ink gallery-window", label: this.#screen.e("imagegallery"), noButtons: true };
  }

  getdata({ essenseData, scope }: OpeningOf<"imagegallery">): Data {
    const { idName = "name", initialValue } = essenseData;
    const { app, e, mobile, widgets } = this.#screen;
    const { vibration } = mobile;
    const saving = new SaveImages({ shell: app.shell, widgets, vibration, e, touch: () => app.mobileview });
    // Not in `init`: a picture that the page has shown before is loaded by then
    this.#save = (picture) => saving.init(picture, scope);
    this.#options = essenseData;
    this.#prepare = latestOnly<Picture>(scope);
    this.#refresh();
    const first = initialValue ? this.#images.findIndex((picture) => picture[idName] === initialValue) : 0;
    this.#number = Math.max(0, first);
    return this.#data;
  }

  init({ el, scope, draw, wnd }: Started<"imagegallery", Data>): void {
    const { events, mobile } = this.#screen;
    this.#draw = () => draw(this.#data);
    mobile.statusbar.push(LAYER, "gallery");
    scope.own(() => mobile.statusbar.pop(LAYER));

    const frame = el.querySelector<HTMLElement>(".gallery-area");
    if (!frame) return;
    const picture = () => frame.querySelector<HTMLElement>(".gallery-shown > .loaded") ?? undefined;
    const hands = new Hands({ frame, picture, step: (by) => this.#step(by), close: () => this.#close() }, scope);
    this.#hands = hands;
    scope.register(events.resize, LAYER, () => hands.settle());
    scope.listen(wnd?.el ?? el, "keydown", (event) => this.#press(event));
    this.#show(true);
  }

  /** The person went back to an earlier picture. */
  parametersHandler({ num }: Parameters): void {
    if (num === undefined) return;
    this.#refresh();
    const number = this.#images[Number(num)] ? Number(num) : 0;
    if (number !== this.#number) this.#go(number - this.#number);
  }

  // ---------- Which picture ----------

  #refresh(): void {
    const { images = [], getImages } = this.#options;
    this.#images = getImages?.() ?? images;
  }

  /** Another picture, by arrows or keys. They wait for one that is still loading. */
  #turn(by: -1 | 1): void {
    if (this.#stateOf(this.#addressOf(0)) !== "loading") this.#step(by);
  }

  #step(by: -1 | 1): void {
    if (this.#images.length < 2) return;
    this.#refresh();
    this.#go(by);
  }

  #go(by: number): void {
    this.#hands?.reset();
    this.#key += by;
    this.#number = this.#indexOf(by);
    this.#show(false);
  }

  /**
   * Shows the picture and names it in the address, so that the way back leads through the pictures. From the first one
   * it leads out of the window.
   */
  #show(isFirst: boolean): void {
    const { nav } = this.#screen;
    const { getImage } = this.#options;
    const picture = this.#images[this.#number];
    nav.api.history.addParameters({ num: String(this.#number) }, { window: LAYER, replaceState: isFirst });
    this.#prepared = undefined;
    if (getImage && picture) {
      const use = (prepared: Picture) => {
        this.#prepared = prepared;
        this.#draw();
      };
      // A picture that can't be prepared is shown as it is
      void this.#prepare(() => getImage({ ...picture, csrc: addressOf(picture) }).catch(() => picture), use);
    }
    this.#draw();
  }

  #indexOf(side: number): number {
    const count = this.#images.length;
    return count === 0 ? 0 : (((this.#number + side) % count) + count) % count;
  }

  // ---------- What is shown ----------

  get #data(): Data {
    const isLoading = this.#stateOf(this.#addressOf(0)) === "loading";
    // Neighbours wait until the shown one is there
    const sides = [-1, 0, 1].filter(
      (side) =>
        this.#images.length > (side === 0 ? 0 : 1) &&
        (side === 0 || !isLoading || this.#stateOf(this.#addressOf(side)) === "loaded"),
    );
    return {
      view: {
        slides: sides.map((side) => {
          const address = this.#addressOf(side);
          const number = this.#indexOf(side) + 1;
          return { key: this.#key + side, side, number, address, state: this.#stateOf(address) };
        }),
        count: this.#images.length,
        step: (by) => this.#turn(by),
        share: () => void this.#share(),
        close: () => this.#close(),
        settled: (address, picture, isLoaded) => this.#settled(address, picture, isLoaded),
      },
    };
  }

  /**
   * The address from which a picture is loaded. Neighbours that have to be prepared have none until it is their turn.
   */
  #addressOf(side: number): string | undefined {
    const given = this.#images[this.#indexOf(side)];
    const picture = this.#options.getImage ? (side === 0 ? this.#prepared : undefined) : given;
    return picture && addressOf(picture);
  }

  #stateOf(address: string | undefined): Slide["state"] {
    return address === "" ? "failed" : (this.#states.get(address ?? "") ?? "loading");
  }

  #settled(address: string, picture: HTMLImageElement, isLoaded: boolean): void {
    this.#states.set(address, isLoaded ? "loaded" : "failed");
    if (isLoaded && !this.#saved.has(picture)) {
      this.#saved.add(picture);
      this.#save(picture);
    }
    this.#draw();
  }

  // ---------- What people do ----------

  #press(event: KeyboardEvent): void {
    if (event.ctrlKey || event.altKey || event.metaKey) return;
    const actions: Readonly<Record<string, () => void>> = {
      ArrowLeft: () => this.#turn(-1),
      ArrowRight: () => this.#turn(1),
      "+": () => this.#hands?.enlarge(1),
      "-": () => this.#hands?.enlarge(-1),
    };
    const action = actions[event.key];
    if (!action) return;
    event.preventDefault();
    action();
  }

  async #share(): Promise<void> {
    const { nav, e } = this.#screen;
    const address = this.#addressOf(0);
    if (!address) return;
    const essenseData = { caption: e("e13133"), withouturl: true, sharing: { images: [address] } };
    await nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }).catch(() => {});
    if (this.#options.removeWhenShare) this.#close();
  }

  #close(): void {
    this.#screen.close();
  }
}

function addressOf({ csrc, src }: Picture): string {
  return csrc ?? pictureAddress(src);
}
