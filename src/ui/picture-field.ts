/**
 * Pictures that somebody adds to what they write: chosen, dropped or pasted, made small and upright, and uploaded one by one while the person goes
 * on. Posts, comments, profiles, collections and articles use it:
 *
 *     readonly #pictures = new PictureField(
 *       { label: e("images"), upload: this.#screen.sdk.imageUploader.upload },
 *       { e, draw: () => this.#draw(), changed: () => this.#keep({ images: this.#pictures.values }) },
 *       scope,
 *       draft.images,
 *     );
 *
 *     html`<form @paste=${this.#pictures.paste} @drop=${this.#pictures.drop}>… ${this.#pictures.draw()} …</form>`
 *
 * Its value is a list of texts, as payloads hold pictures: an address once a picture is uploaded, before that the picture itself as a data
 * URL. A field that begins with such a list goes on where the other stopped.
 */
import { fkit } from "../base/file-kinds";
import { PageFile } from "../base/page-file";
import type { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import { rifticker } from "../page/ticker";
import type { Template } from "./html";
import { catchMissedDrops, holdsFiles } from "./missed-drops";
import { resize, takePicture } from "./picture-conversion";
import { drawPictures } from "./picture-field-template";
import type { Size } from "./picture-sizes";
import { MOST, takenOf, valueOf, type FieldPicture, type Step } from "./picture-steps";
import type { TakenPicture } from "./picture-worker";

export interface PictureFieldOptions {
  readonly label: string;
  /** One picture, for which another one can be chosen. */
  readonly single?: boolean;
  /** What is larger is made to fit. */
  readonly box?: Size;
  readonly endings?: readonly string[];
  /** Shows nothing while there is no picture: the screen has a button that calls `choose`. */
  readonly isQuiet?: boolean;
  /** Without it pictures stay data URLs, and whoever sends them uploads them. */
  upload?(picture: Blob, watch: UploadWatch): Promise<string>;
  /** Opens the editor of pictures. Answers nothing when the person has left it. */
  edit?(picture: string): Promise<string | undefined>;
  /** In place of `edit`: the editor gets all pictures that the field still has itself, begins with one, and answers them in their order. */
  editAll?(pictures: readonly string[], first: number): Promise<readonly string[] | undefined>;
  /** The editor comes before anything else, for pictures that need a shape of their own. */
  readonly editFirst?: boolean;
  /** The phone's own camera and pictures, in place of the list of files. */
  library?(): Promise<readonly string[]>;
}

export interface UploadWatch {
  /** Gets the part that has arrived, 0 to 1. */
  readonly progress: (done: number) => void;
  readonly signal: AbortSignal;
}

export interface PictureFieldHost {
  readonly e: Translate;
  draw(): void;
  /** The value is another one. */
  changed?(): void;
}

const ENDINGS = ["png", "jpeg", "jpg", "gif", "jfif", "avif", "webp"];
/** Megabytes. */
const LARGEST = 30;
const BOX = { width: 2048, height: 2048 };
/** JPEG quality of photographs that have been edited. */
const QUALITY = 0.95;
/** Most uploads at a time. More would only share the same line, and all of them would be late. */
const AT_ONCE = 3;
let ids = 0;

export class PictureField {
  readonly options: PictureFieldOptions;
  readonly host: PictureFieldHost;
  readonly #scope: Scope;
  readonly id = `pictures${++ids}`;
  #pictures: readonly FieldPicture[] = [];
  /** Why a file was not taken. */
  problem = "";
  /** A file is dragged over the field. */
  isOver = false;
  readonly #uploads = new Map<number, AbortController>();
  readonly #waiting = new Set<() => void>();
  readonly #files = document.createElement("input");
  #isMaking = false;
  #isDrawing = false;

  constructor(options: PictureFieldOptions, host: PictureFieldHost, scope: Scope, values: readonly string[] = []) {
    this.options = options;
    this.host = host;
    this.#scope = scope;
    catchMissedDrops(scope);
    scope.listen(this.#files, "change", () => this.add([...(this.#files.files ?? [])]));
    scope.own(() => {
      for (const { id } of this.#pictures) this.#end(id);
    });
    this.#pictures = values.map(pictureOf);
    this.#goOn();
  }

  /** Takes a value that was changed elsewhere. What is just being made small can't be in it yet, and stays. */
  follow(values: readonly string[]): void {
    const known = this.#pictures.filter(({ step }) => valueOf(step).length > 0);
    const making = this.#pictures.filter((picture) => !known.includes(picture));
    const followed = values.map((value) => {
      const place = known.findIndex(({ step }) => valueOf(step)[0] === value);
      return known.splice(place, place < 0 ? 0 : 1)[0] ?? pictureOf(value);
    });
    for (const { id } of known) this.#end(id);
    this.#pictures = [...followed, ...making];
    this.#goOn();
  }

  get pictures(): readonly FieldPicture[] {
    return this.#pictures;
  }

  /** Addresses of the uploaded ones, data URLs of the others. Those just chosen are missing until they are small. */
  get values(): readonly string[] {
    return this.#pictures.flatMap(({ step }) => valueOf(step));
  }

  /** Those just chosen. A draft keeps them until they are small, too. */
  get files(): readonly File[] {
    return this.#pictures.flatMap(({ step }) =>
      step.is === "new" && step.file instanceof PageFile ? [step.file] : [],
    );
  }

  /** Something is still being made small or uploaded. */
  get isBusy(): boolean {
    return this.#pictures.some(({ step }) => step.is === "new" || step.is === "sending" || this.#isInLine(step));
  }

  /** The value once nothing is on its way any more. What failed is still a data URL. */
  async settled(): Promise<readonly string[]> {
    if (this.isBusy) await this.#scope.wait(new Promise<void>((resolve) => this.#waiting.add(resolve)));
    return this.values;
  }

  draw(): Template {
    return drawPictures(this);
  }

  /** Lets the person choose: in the phone's own pictures where there are some, else among files. */
  readonly choose = async (): Promise<void> => {
    const { library, single, endings = ENDINGS } = this.options;
    if (library) {
      const chosen = await library().catch(() => []);
      return this.#begin(chosen.map((file, place) => ({ name: String(place + 1), file })));
    }
    const control = this.#files;
    Object.assign(control, {
      type: "file",
      multiple: !single,
      accept: endings.map((ending) => `.${ending}`).join(","),
      // Else the same file could not be chosen again
      value: "",
    });
    control.click();
  };

  /** For `@paste`: takes pictures. Words are left to the field that they were meant for. */
  readonly paste = (event: ClipboardEvent): void => {
    const { clipboardData } = event;
    const files = [...(clipboardData?.files ?? [])].filter(({ type }) => type.startsWith("image/"));
    if (event.defaultPrevented || files.length === 0 || clipboardData?.getData("text/plain")) return;
    event.preventDefault();
    this.add(files);
  };

  /** For `@drop`. */
  readonly drop = (event: DragEvent): void => {
    this.over(false);
    if (event.defaultPrevented || !holdsFiles(event)) return;
    event.preventDefault();
    this.add([...(event.dataTransfer?.files ?? [])]);
  };

  over(isOver: boolean): void {
    if (this.isOver === isOver) return;
    this.isOver = isOver;
    this.host.draw();
  }

  add(files: readonly File[]): void {
    this.problem = "";
    const right = files.filter((file) => this.#isRight(file));
    this.#begin(right.map((file) => ({ name: file.name, file })));
  }

  /** Removes a picture, also while it is being uploaded. */
  remove(id: number): void {
    const place = this.#pictures.findIndex((picture) => picture.id === id);
    const next = this.#pictures[place + 1] ?? this.#pictures[place - 1];
    this.#drop(id);
    this.problem = "";
    this.#tell();
    this.host.draw();
    // The pressed button has gone with its picture, so the next one gets the focus
    document.getElementById(next ? `${this.id}-${next.id}` : `${this.id}-add`)?.focus();
  }

  /** Tries one that failed once more, or all of them. */
  again(id?: number): void {
    for (const { id: one, step } of this.#pictures)
      if (step.is === "failed" && (id === undefined || one === id)) this.#step(one, { is: "made", taken: step.taken });
    this.#goOn();
    this.host.draw();
  }

  async edit(id: number): Promise<void> {
    const { edit, editAll } = this.options;
    const offered = this.#pictures.flatMap(({ id: one, step }) => {
      const taken = takenOf(step);
      return taken && (editAll || one === id) ? { one, taken } : [];
    });
    const first = offered.findIndex(({ one }) => one === id);
    const originals = offered.map(({ taken }) => taken.data);
    const pressed = originals[first];
    if (!pressed) return;
    const edited = editAll ? await editAll(originals, first) : [await edit?.(pressed)];
    // All change at once. If somebody sends the post now, it waits for the edited pictures, and none goes out as it was
    // before
    for (const [place, { one, taken }] of offered.entries()) {
      const file = edited?.[place];
      if (!file || file === taken.data) continue;
      this.#end(one);
      this.#step(one, { is: "new", file, isChosen: false, wasJpeg: isJpeg(taken) });
    }
    this.#goOn();
  }

  /**
   * Makes a picture ready. The editor answers PNG, in which a photograph is many times as large: what was a JPEG
   * becomes one again.
   */
  async #take(file: Blob | string, wasJpeg = false): Promise<TakenPicture> {
    const { box = BOX } = this.options;
    const isEdited = wasJpeg && typeof file === "string";
    return takePicture(isEdited ? await resize(file, box.width, box.height, "jpeg", QUALITY) : file, box);
  }

  #begin(files: readonly { readonly name: string; readonly file: Blob | string }[]): void {
    if (this.#scope.closed) return;
    const room = this.options.single ? 1 : MOST - this.#pictures.length;
    if (files.length > room) this.problem = this.host.e("maximages");
    const added = files.slice(0, room).map(({ name, file }): FieldPicture => {
      return { id: ++ids, name, preview: "", step: { is: "new", file, isChosen: true } };
    });
    this.#pictures = [...this.#pictures, ...added];
    this.#goOn();
    this.host.draw();
  }

  #isRight(file: File): boolean {
    const { e } = this.host;
    const { endings = ENDINGS } = this.options;
    // Some phones hand over pictures without a real name
    const kinds = [fkit.getExtension(file), file.type.replace("image/", "")];
    if (file.size > LARGEST * 1024 * 1024) this.problem = e("photohassizegreater", LARGEST);
    else if (!kinds.some((kind) => endings.includes(kind))) this.problem = e("invalidformat");
    else return true;
    return false;
  }

  /** Takes the next steps that can be taken now. */
  #goOn(): void {
    if (this.#scope.closed) return;
    const next = this.#pictures.find(({ step }) => step.is === "new");
    // One after the other: each needs as much memory as its pixels
    if (next && !this.#isMaking) void this.#make(next);
    for (const { id, step } of this.#pictures)
      if (step.is === "made" && this.#isInLine(step) && this.#uploads.size < AT_ONCE) void this.#send(id, step.taken);
    if (this.isBusy) return;
    for (const resolve of this.#waiting) resolve();
    this.#waiting.clear();
  }

  async #make({ id, name, step }: FieldPicture): Promise<void> {
    if (step.is !== "new") return;
    const { edit, editFirst = false, single = false } = this.options;
    const isCurrent = () => !this.#scope.closed && this.#find(id)?.step === step;
    this.#isMaking = true;
    try {
      let taken = await this.#take(step.file, step.wasJpeg);
      if (edit && editFirst && step.isChosen && isCurrent()) {
        const edited = await edit(taken.data);
        if (edited) taken = await this.#take(edited, edited !== taken.data && isJpeg(taken));
        else if (isCurrent()) return this.#drop(id);
      }
      if (!isCurrent()) return;
      this.#change(id, { preview: taken.preview, step: { is: "made", taken } });
      if (single) for (const other of this.#pictures) if (other.id < id) this.#drop(other.id);
      this.#tell();
    } catch {
      if (!isCurrent()) return;
      this.#drop(id);
      this.problem ||= this.host.e("pictureUnreadable", name);
    } finally {
      this.#isMaking = false;
      this.#goOn();
      this.#drawSoon();
    }
  }

  async #send(id: number, taken: TakenPicture): Promise<void> {
    const upload = new AbortController();
    const isCurrent = () => !this.#scope.closed && this.#uploads.get(id) === upload;
    this.#uploads.set(id, upload);
    this.#step(id, { is: "sending", taken });
    const progress = (done: number) => {
      if (isCurrent()) this.#step(id, { is: "sending", taken, done });
    };
    try {
      const address = await this.options.upload?.(taken.file, { progress, signal: upload.signal });
      if (!isCurrent() || address === undefined) return;
      this.#step(id, { is: "there", address, taken });
      this.#tell();
    } catch {
      if (isCurrent()) this.#step(id, { is: "failed", taken });
    } finally {
      if (isCurrent()) this.#uploads.delete(id);
      this.#goOn();
    }
  }

  /** Waits for its upload. */
  #isInLine(step: Step): boolean {
    return step.is === "made" && this.options.upload !== undefined;
  }

  #find(id: number): FieldPicture | undefined {
    return this.#pictures.find((picture) => picture.id === id);
  }

  #step(id: number, step: Step): void {
    this.#change(id, { step });
  }

  #change(id: number, change: Partial<FieldPicture>): void {
    this.#pictures = this.#pictures.map((picture) => (picture.id === id ? { ...picture, ...change } : picture));
    this.#drawSoon();
  }

  #drop(id: number): void {
    this.#pictures = this.#pictures.filter((picture) => picture.id !== id);
    this.#end(id);
    this.#goOn();
  }

  /** Forgets the upload first, so that its failure reaches nobody. */
  #end(id: number): void {
    const upload = this.#uploads.get(id);
    this.#uploads.delete(id);
    upload?.abort();
  }

  #tell(): void {
    this.host.changed?.();
  }

  /** Uploads report often, several at once. */
  #drawSoon(): void {
    if (this.#isDrawing) return;
    this.#isDrawing = true;
    rifticker.add(() => {
      this.#isDrawing = false;
      if (!this.#scope.closed) this.host.draw();
    });
  }
}

function pictureOf(value: string): FieldPicture {
  const isData = value.startsWith("data:");
  const step: Step = isData ? { is: "new", file: value, isChosen: false } : { is: "there", address: value };
  return { id: ++ids, name: "", preview: isData ? "" : value, step };
}

function isJpeg({ file }: TakenPicture): boolean {
  return file.type === "image/jpeg";
}
