/** What somebody does to their pictures: tries filters and frames on a copy, and saves them on the picture itself. */
import { codeOf } from "../../base/coded-error";
import { latestOnly } from "../../base/latest";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { NOISE } from "../../ui/canvas-noise";
import { FILTER_NAMES, type FilterName } from "../../ui/picture-filters";
import type { Size } from "../../ui/picture-sizes";
import { firstBox, moved, resized, within, type Grip, type Part } from "./crop-box";
import type { EditedPicture, PictureEditorOptions } from "./options";
import { copyOf, edited, filtered, smallCopy, type Copy } from "./pictures";

/** Pixels of the page. In a smaller frame the grips would cover each other. */
const SMALLEST = 80;

export class PictureEditor {
  readonly options: Partial<PictureEditorOptions>;
  readonly #screen: Screen<"imageGalleryEdit">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  pictures: readonly EditedPicture[];
  num: number;
  state: "loading" | "shown" | "missing" = "loading";
  /** Holds the picture with all that is tried on it. */
  readonly canvas = document.createElement("canvas");
  filter: FilterName = "normal";
  /** The part of the original that is left after crops. */
  #part: Part | undefined;
  /** The frame while the crop tool is on, as a part of what is shown. */
  box: Part | undefined;
  /** Somebody has moved the frame: otherwise it wouldn't be saved with the picture. */
  #isBoxMeant = false;
  hasFilters = false;
  /** Each filter on a small copy, as they get ready. */
  previews: ReadonlyMap<FilterName, HTMLCanvasElement> = new Map();
  isSaving = false;
  #copy: Copy | undefined;
  /** The uncropped copy, on which filters are offered also after a crop. */
  #whole: ImageBitmap | undefined;
  readonly #showing: ReturnType<typeof latestOnly<Shown>>;
  readonly #previewing: ReturnType<typeof latestOnly<void>>;

  constructor(
    screen: Screen<"imageGalleryEdit">,
    options: Partial<PictureEditorOptions>,
    { scope, draw }: { readonly scope: Scope; readonly draw: () => void },
  ) {
    const { images = [], initialValue = 0 } = options;
    this.#screen = screen;
    this.options = options;
    this.#scope = scope;
    this.#draw = draw;
    this.pictures = images;
    this.num = images[initialValue] ? initialValue : 0;
    this.#showing = latestOnly(scope);
    this.#previewing = latestOnly(scope);
  }

  get isApply(): boolean {
    return this.options.apply === true;
  }

  /** Width and height of what is shown, in pixels of the original. */
  get size(): Size {
    return this.#copy?.size ?? { width: 1, height: 1 };
  }

  /** Something would be lost if the picture were left as it is. */
  get hasChanges(): boolean {
    return this.filter !== "normal" || this.#part !== undefined || (this.box !== undefined && this.#isBoxMeant);
  }

  // ---------- Which picture ----------

  /** Shows the picture anew, without anything that was tried on it. */
  async show(): Promise<void> {
    this.state = "loading";
    this.#forget();
    this.previews = new Map();
    this.#previewing.cancel();
    this.#draw();
    if (!(await this.#show()) || !this.isApply) return;
    this.hasFilters = true;
    this.toggleCrop();
    void this.#preview();
  }

  /** Goes on to another picture, and saves what was done to this one. If that fails, this one stays. */
  async move(by: -1 | 1): Promise<void> {
    if (this.isSaving || (this.hasChanges && !(await this.save()))) return;
    const count = this.pictures.length;
    this.num = (this.num + by + count) % count;
    await this.show();
  }

  #forget(): void {
    this.filter = "normal";
    this.#part = undefined;
    this.#copy = undefined;
    this.#whole = undefined;
    this.#closeBox();
  }

  /** Answers false if another picture or look has been asked for meanwhile. */
  async #show(): Promise<boolean> {
    const original = this.pictures[this.num]?.original ?? "";
    const { filter } = this;
    const part = this.#part;
    const copied = this.#copy?.part === part ? this.#copy : undefined;
    const work = async () => {
      const copy = copied ?? (await copyOf(original, part));
      return { copy, look: filter === "normal" ? copy.bitmap : await filtered(copy.bitmap, filter) };
    };
    let isShown = false;
    try {
      await this.#showing(work, (shown) => {
        this.#paint(shown);
        isShown = true;
      });
    } catch {
      this.state = "missing";
      this.#draw();
    }
    return isShown;
  }

  #paint({ copy, look }: Shown): void {
    paint(this.canvas, look);
    this.#copy = copy;
    this.#whole ??= copy.bitmap;
    this.state = "shown";
    this.#draw();
    void this.#preview();
  }

  // ---------- Filters ----------

  toggleFilters(): void {
    this.hasFilters = !this.hasFilters;
    this.#draw();
    void this.#preview();
  }

  setFilter(filter: FilterName): void {
    if (this.isSaving || this.state !== "shown") return;
    this.filter = filter;
    this.#draw();
    void this.#show();
  }

  async #preview(): Promise<void> {
    const whole = this.#whole;
    if (!whole || !this.hasFilters || this.previews.size > 0) return;
    const work = async (signal: AbortSignal) => {
      const small = await smallCopy(whole);
      for (const name of FILTER_NAMES) {
        const look = await filtered(small, name);
        if (signal.aborted) return;
        this.previews = new Map([...this.previews, [name, paint(document.createElement("canvas"), look)]]);
        this.#draw();
      }
    };
    // Without previews the filters' names are still there
    await this.#previewing(work, () => {}).catch(() => {});
  }

  // ---------- The frame ----------

  toggleCrop(): void {
    // After a crop the shown picture is about to change, and a frame belongs to what is shown
    if (this.isSaving || this.state !== "shown" || this.#copy?.part !== this.#part) return;
    if (this.box) this.#closeBox();
    else this.box = firstBox(this.options.crop?.autoCropArea ?? 0.9, this.#ratio);
    this.#draw();
  }

  #closeBox(): void {
    this.box = undefined;
    this.#isBoxMeant = false;
  }

  /** Width by height of the frame, both as fractions of the picture. */
  get #ratio(): number | undefined {
    const { aspectRatio } = this.options.crop ?? {};
    const { width, height } = this.size;
    return aspectRatio && (aspectRatio * height) / width;
  }

  /** Moves the frame, or with a grip its edges. `from` is where it was when the hand took it. */
  drag(from: Part, by: { readonly right: number; readonly down: number }, grip?: Grip): void {
    if (!this.box || this.isSaving) return;
    const { clientWidth, clientHeight } = this.canvas;
    const least = { w: SMALLEST / clientWidth, h: SMALLEST / clientHeight };
    this.box = grip ? resized(from, grip, by, { ratio: this.#ratio, least }) : moved(from, by.right, by.down);
    this.#draw();
  }

  /** The hand has let go of the frame. Until then nothing around it may change its place. */
  mean(): void {
    this.#isBoxMeant = true;
    this.#draw();
  }

  crop(): void {
    if (!this.box || this.isSaving) return;
    this.#part = within(this.#part, this.box);
    this.#closeBox();
    void this.#show();
  }

  // ---------- The end ----------

  /** Answers whether the picture is now as the editor showed it. */
  async save(): Promise<boolean> {
    const picture = this.pictures[this.num];
    if (this.isSaving || !picture) return false;
    const { widgets, e } = this.#screen;
    const part = this.box && (this.isApply || this.#isBoxMeant) ? within(this.#part, this.box) : this.#part;
    this.isSaving = true;
    this.#draw();
    widgets.globalpreloader(true);
    try {
      const original = await edited(picture.original, part, this.filter);
      if (this.#scope.closed) return false;
      this.pictures = this.pictures.with(this.num, { ...picture, original });
      return true;
    } catch (error) {
      // A face or a cover stays whole then: without this step there would be none
      if (this.isApply && this.filter === "normal" && codeOf(error) === NOISE) return !this.#scope.closed;
      if (!this.#scope.closed) widgets.sitemessage(e("pictureNotSaved"));
      return false;
    } finally {
      widgets.globalpreloader(false);
      this.isSaving = false;
      this.#draw();
    }
  }

  async saveAndShow(): Promise<void> {
    if (await this.save()) await this.show();
  }

  async done(): Promise<void> {
    if (this.isApply && !(this.box && (await this.save()))) return;
    if (!this.#scope.closed) this.#screen.answer(this.pictures);
  }
}

interface Shown {
  readonly copy: Copy;
  readonly look: ImageBitmap;
}

function paint(canvas: HTMLCanvasElement, picture: ImageBitmap): HTMLCanvasElement {
  canvas.width = picture.width;
  canvas.height = picture.height;
  canvas.getContext("2d")?.drawImage(picture, 0, 0);
  return canvas;
}
