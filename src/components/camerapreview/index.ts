/** The phone's own pictures and its camera, for whoever adds pictures to something. Both lie over the whole page. */
import { toDataURL } from "../../base/base64";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { throttle } from "../../page/pace";
import type { LibraryPhoto } from "../../page/shell";
import { SwipeParallaxNew } from "../../ui/gestures";
import type { WindowDescriptor } from "../../ui/widgets";
import { PhoneLibrary } from "./library";
import type { PictureQuestion } from "./options";
import { index, type Data } from "./templates";
import "./index.css";

const LAYER = "camerapreview";
/** Millions of points in a picture of the camera. */
const MOST = 3;
const QUALITY = 95;
/** Pixels below the last pictures at which the next ones come. */
const AHEAD = 1000;
/** Milliseconds between two looks while somebody scrolls. */
const PACE = 30;
/** Pixels after which a swipe closes the window. */
const HOLD = 30;
/** On the root element while the page lets the camera shine through. */
const LIVE = "camera-live";
/** The camera that somebody has used last. */
let direction: "BACK" | "FRONT" = "BACK";

export default nModule("camerapreview", { create: (screen) => new CameraPreviewScreen(screen), index });

class CameraPreviewScreen {
  readonly #screen: Screen<"camerapreview">;
  /** Held here, since it stands in no page: Safari forgets such a field while somebody still chooses. */
  readonly #field = document.createElement("input");
  #options: PictureQuestion = {};
  #library: PhoneLibrary;
  #isGallery = true;
  /** The picture just taken, until it is used or another one is taken. */
  #taken = "";
  /** Whether each picture is marked, in the order in which they were marked first. */
  #marks = new Map<string, boolean>();
  #isBusy = false;
  #started: Started<"camerapreview", Data> | undefined;

  constructor(screen: Screen<"camerapreview">) {
    this.#screen = screen;
    this.#library = this.#makeLibrary();
  }

  get wnd(): WindowDescriptor {
    return { class: "wnd-full ink camera-window", label: this.#screen.e("imagegallery"), noButtons: true };
  }

  getdata({ essenseData }: OpeningOf<"camerapreview">): Data {
    this.#options = essenseData;
    this.#library = this.#makeLibrary();
    this.#isGallery = true;
    this.#taken = "";
    this.#marks = new Map();
    this.#isBusy = false;
    return this.#data;
  }

  async init(started: Started<"camerapreview", Data>): Promise<void> {
    this.#started = started;
    const { el, scope } = started;
    const { mobile, platform } = this.#screen;
    const library = this.#library;
    mobile.statusbar.push(LAYER, "gallery");
    mobile.unsleep(true);
    scope.own(() => {
      library.close();
      void this.#stop();
      mobile.unsleep(false);
      mobile.statusbar.pop(LAYER);
    });
    scope.register(platform.clbks._focus, LAYER, () => {
      void library.check().catch(reportError);
      void this.#start();
    });
    scope.register(platform.clbks._unfocus, LAYER, () => void this.#stop());
    const area = el.querySelector<HTMLElement>(".camera-library");
    if (area)
      scope.listen(
        area,
        "scroll",
        throttle(() => this.#fill(), PACE, scope),
        { passive: true },
      );
    const left = { trueshold: HOLD, clbk: () => this.#screen.close() };
    const swipe = new SwipeParallaxNew({ el, directions: { left } }).init();
    scope.own(() => swipe.destroy());
    await library.open().catch(reportError);
  }

  #makeLibrary(): PhoneLibrary {
    return new PhoneLibrary(this.#screen.app.shell.plugins.photoLibrary, () => this.#draw());
  }

  #draw(): void {
    this.#started?.draw(this.#data);
    this.#started?.scope.timeout(() => this.#fill(), PACE);
  }

  /** Shows more pictures once the last ones come near. */
  #fill(): void {
    const area = this.#started?.el.querySelector(".camera-library");
    if (!this.#isGallery || !area || this.#started?.scope.closed) return;
    if (area.scrollTop + area.clientHeight + AHEAD > area.scrollHeight) void this.#library.addPage().catch(reportError);
  }

  // ---------- Camera ----------

  get #camera() {
    return this.#screen.app.shell.plugins.camera;
  }

  async #start(): Promise<void> {
    if (this.#isGallery || !this.#camera || this.#started?.scope.closed) return;
    document.documentElement.classList.add(LIVE);
    await this.#camera.start({ width: innerWidth, height: innerHeight, direction }).catch(() => this.#sayUnavailable());
  }

  async #stop(): Promise<void> {
    const { classList } = document.documentElement;
    if (!classList.contains(LIVE)) return;
    classList.remove(LIVE);
    await this.#camera?.stop().catch(() => {});
  }

  async #turn(): Promise<void> {
    direction = direction === "BACK" ? "FRONT" : "BACK";
    await this.#stop();
    await this.#start();
  }

  async #take(): Promise<void> {
    const camera = this.#camera;
    if (!camera || this.#isBusy) return;
    this.#isBusy = true;
    const most = (this.#options.mp ?? MOST) * 1_000_000;
    const sizes = await camera.sizes().catch(() => []);
    const [size] = sizes
      .filter(({ height, width }) => width * height < most)
      .toSorted((one, other) => other.width * other.height - one.width * one.height);
    const picture = await camera.take({ ...size, quality: QUALITY }).catch(() => "");
    this.#isBusy = false;
    if (picture) this.#taken = `data:image/jpeg;base64,${picture}`;
    else this.#sayUnavailable();
    this.#draw();
  }

  async #useTaken(): Promise<void> {
    if (!this.#taken || this.#isBusy) return;
    this.#isBusy = true;
    const photo = await this.#library.take(this.#taken);
    this.#isBusy = false;
    this.#taken = "";
    this.#marks.set(photo.id, true);
    if (!this.#options.multiple) return this.#deliver();
    this.#show(true);
    this.#started?.el.querySelector(".camera-library")?.scrollTo(0, 0);
  }

  #sayUnavailable(): void {
    const { e, widgets } = this.#screen;
    widgets.sitemessage(e("cameranotavailable"));
  }

  #show(isGallery: boolean): void {
    this.#isGallery = isGallery;
    if (isGallery) void this.#stop();
    else void this.#start();
    this.#draw();
  }

  // ---------- Choosing ----------

  #mark({ id }: LibraryPhoto): void {
    if (this.#isBusy) return;
    const isMarked = !this.#options.multiple || !this.#marks.get(id);
    if (!this.#options.multiple) this.#marks.clear();
    this.#marks.set(id, isMarked);
    this.#draw();
    if (!this.#options.multiple) void this.#deliver();
  }

  /** Answers all marked pictures, or none: if one can't be read, the person is told and can leave it out. */
  async #deliver(): Promise<void> {
    if (this.#isBusy) return;
    this.#isBusy = true;
    this.#draw();
    const { e, widgets } = this.#screen;
    const library = this.#library;
    const marked = await library.find([...this.#marks].flatMap(([id, isMarked]) => (isMarked ? id : [])));
    const pictures = await Promise.all(marked.map((photo) => library.picture(photo).catch(() => "")));
    this.#isBusy = false;
    const unread = marked[pictures.indexOf("")];
    if (!unread && marked.length > 0) return this.#screen.answer(pictures);
    if (unread) widgets.sitemessage(e("pictureUnreadable", unread.fileName ?? String(library.numberOf(unread))));
    // None of the marked pictures is in the library any more
    else this.#marks.clear();
    if (!this.#options.multiple) this.#marks.clear();
    this.#draw();
  }

  #chooseFiles(): void {
    const { ext = ["png", "jpeg", "jpg", "gif", "webp", "avif"], multiple = false } = this.#options;
    const accept = ext.map((ending) => `.${ending}`).join(",");
    const onchange = () => void this.#useFiles([...(this.#field.files ?? [])]);
    // Without a value the same file can be chosen again
    Object.assign(this.#field, { type: "file", multiple, accept, value: "", onchange });
    this.#field.click();
  }

  /** Answers chosen files. One that lies in a cloud may not come. */
  async #useFiles(files: readonly File[]): Promise<void> {
    if (files.length === 0) return;
    const pictures = await Promise.all(files.map((file) => toDataURL(file).catch(() => "")));
    const unread = files[pictures.indexOf("")];
    if (!unread) return this.#screen.answer(pictures);
    const { e, widgets } = this.#screen;
    widgets.sitemessage(e("pictureUnreadable", unread.name));
  }

  get #data(): Data {
    return {
      hasCamera: this.#camera !== undefined,
      isGallery: this.#isGallery,
      isSingle: !this.#options.multiple,
      isBusy: this.#isBusy,
      hasMarks: [...this.#marks.values()].includes(true),
      taken: this.#taken,
      access: this.#library.access,
      isReadable: this.#library.isReadable,
      isEmpty: this.#library.isEmpty,
      tiles: this.#library.tiles.map((tile) => ({ ...tile, isMarked: this.#marks.get(tile.photo.id) === true })),
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    turnFace: () => this.#show(!this.#isGallery),
    files: () => this.#chooseFiles(),
    grant: () => void this.#library.grant().catch(reportError),
    manage: () => void this.#library.manage().catch(reportError),
    mark: (photo) => this.#mark(photo),
    use: () => void this.#deliver(),
    take: () => void this.#take(),
    turnCamera: () => void this.#turn(),
    again: () => {
      this.#taken = "";
      this.#draw();
    },
    useTaken: () => void this.#useTaken(),
  };
}
