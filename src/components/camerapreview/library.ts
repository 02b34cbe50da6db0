/**
 * The phone's pictures as somebody looks through them: whether they may be read, which are known, and which can be seen
 * by now. A library may have many thousands, so it is read in pieces and shown in pages.
 */
import { toDataURL } from "../../base/base64";
import { CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { LibraryPhoto, PhotoLibrary } from "../../page/shell";

const CHUNK = 60;
const PAGE = 20;
const THUMBNAIL = { width: 250, height: 250, quality: 0.8 };
const WHOLE = { width: 2048, height: 2048, quality: 0.9 };
/**
 * Addresses of thumbnails by their photo's id. They last as long as the page, so that the library is there at once when
 * it is opened again.
 */
const thumbnails = new Map<string, string>();

export class PhoneLibrary {
  readonly #plugin: PhotoLibrary | undefined;
  readonly #changed: () => void;
  /** What the system allows the application to read. */
  access: string | undefined;
  /** The library was read, and there is nothing in it. */
  isEmpty = false;
  #photos: readonly LibraryPhoto[] = [];
  /** How many photos, from the first one, have had their thumbnails asked for. */
  #shown = 0;
  /** Data URLs of photos that somebody has chosen, by their ids. */
  readonly #pictures = new Map<string, string>();
  /** Grows whenever the library is read anew: what was begun before that doesn't count. */
  #generation = 0;
  #isAdding = false;
  #reading: Promise<unknown> = Promise.resolve();
  /** The system asks the person something. It tells by itself what comes of that. */
  #isAsking = false;

  constructor(plugin: PhotoLibrary | undefined, changed: () => void) {
    this.#plugin = plugin;
    this.#changed = changed;
  }

  get isReadable(): boolean {
    return this.access === "full" || this.access === "limited";
  }

  /** The photos that can be seen, each with the address of its thumbnail. */
  get tiles(): readonly { readonly photo: LibraryPhoto; readonly address: string }[] {
    return this.#photos.slice(0, this.#shown).flatMap((photo) => {
      const address = thumbnails.get(photo.id);
      return address ? [{ photo, address }] : [];
    });
  }

  async open(): Promise<void> {
    if (this.#plugin) await this.#ask((plugin) => plugin.request());
    else this.access = "blocked";
    await this.#read();
  }

  /** Asks for access. The system asks people only once; after that they have to change its settings. */
  async grant(): Promise<void> {
    if (this.access === "blocked") return this.#plugin?.openSettings();
    await this.#ask((plugin) => plugin.request());
    await this.#read();
  }

  async manage(): Promise<void> {
    await this.#ask((plugin) => plugin.choose());
    await this.#read();
  }

  /** Called when somebody comes back to the application: they may have changed the system's settings. */
  async check(): Promise<void> {
    if (!this.#plugin || this.#isAsking) return;
    const access = await this.#plugin.access().catch(() => this.access);
    if (this.#isAsking || access === this.access) return;
    const wasReadable = this.isReadable;
    this.access = access;
    if (wasReadable || this.isReadable) await this.#read();
    else this.#changed();
  }

  /** Shows the next photos, unless some are on their way. */
  async addPage(): Promise<void> {
    const next = this.#photos.slice(this.#shown, this.#shown + PAGE);
    if (this.#isAdding || next.length === 0) return;
    const generation = this.#generation;
    this.#isAdding = true;
    // A photo without a thumbnail is left out
    await Promise.allSettled(next.map(({ id }) => this.#drawThumbnail(id)));
    if (generation !== this.#generation) return;
    this.#isAdding = false;
    this.#shown += next.length;
    this.#changed();
  }

  /**
   * Finds photos by their ids, also those that can't be seen yet. While the library is read anew some may be missing:
   * then it waits for the rest.
   */
  async find(ids: readonly string[]): Promise<readonly LibraryPhoto[]> {
    // A photo that was taken here may not be in the library
    const find = (id: string) =>
      this.#photos.find((photo) => photo.id === id) ?? (this.#pictures.has(id) ? { id } : []);
    const known = () => ids.flatMap(find);
    if (known().length < ids.length) await this.#reading.catch(() => {});
    return known();
  }

  /** The photo's place as people count them. */
  numberOf({ id }: LibraryPhoto): number {
    const place = this.tiles.findIndex(({ photo }) => photo.id === id);
    return 1 + (place < 0 ? this.#photos.findIndex((photo) => photo.id === id) : place);
  }

  async picture({ id }: LibraryPhoto): Promise<string> {
    const known = this.#pictures.get(id);
    if (known) return known;
    if (!this.#plugin) throw new CodedError("picture");
    const picture = await toDataURL(await this.#plugin.photo(id, WHOLE));
    this.#pictures.set(id, picture);
    return picture;
  }

  /** Makes a picture that was just taken the first of the library, if the system lets it. */
  async take(picture: string): Promise<LibraryPhoto> {
    const saved = await this.#plugin?.save(picture).catch(() => undefined);
    const photo = saved ?? { id: makeid() };
    this.#pictures.set(photo.id, picture);
    thumbnails.set(photo.id, picture);
    this.#photos = [photo, ...this.#photos.filter(({ id }) => id !== photo.id)];
    this.#shown += 1;
    this.isEmpty = false;
    return photo;
  }

  close(): void {
    this.#generation += 1;
  }

  async #ask(question: (plugin: PhotoLibrary) => Promise<string | undefined>): Promise<void> {
    if (!this.#plugin || this.#isAsking) return;
    this.#isAsking = true;
    this.access = (await question(this.#plugin).catch(() => undefined)) ?? "blocked";
    this.#isAsking = false;
  }

  async #read(): Promise<void> {
    const generation = (this.#generation += 1);
    this.#photos = [];
    this.#shown = 0;
    this.#isAdding = this.isEmpty = false;
    this.#changed();
    if (!this.#plugin || !this.isReadable) return;
    this.#reading = this.#plugin.read(CHUNK, (photos, isLast) => {
      if (generation !== this.#generation) return;
      this.#photos = [...this.#photos, ...photos];
      this.isEmpty = isLast && this.#photos.length === 0;
      this.#changed();
      // The first photos are shown while others are still being read
      if (this.#shown === 0) void this.addPage();
    });
    await this.#reading;
  }

  async #drawThumbnail(id: string): Promise<void> {
    if (thumbnails.has(id) || !this.#plugin) return;
    thumbnails.set(id, URL.createObjectURL(await this.#plugin.thumbnail(id, THUMBNAIL)));
  }
}
