/**
 * Unfinished posts. Each letter is kept on the device at once, and every place where the same post is being written shows the same words:
 * the field on the home page, a window over it, another window of the browser. A repost has a draft beside the plain one.
 */
import type { ModuleSettings } from "../../frame/module-settings";
import { keepPictures, keptPictures } from "../../page/kept-pictures";
import { tell } from "../../page/listeners";
import type { RecordOf } from "../../payloads/payload";
import { record, texts } from "../../payloads/reading";

const SETTINGS = "share";
const DRAFT = "currentShare_v1";
/** Stands in the list for a picture that lies elsewhere. */
const KEPT = "kept:";

/** Told which draft has changed, and by whom. */
const changed = new Map<string, (change: { readonly name: string; readonly by: unknown }) => void>();

export class PostDrafts {
  readonly #settings: ModuleSettings;
  /** As they were written last, so that the same pictures aren't written with each letter. */
  readonly #pictures = new Map<string, string>();
  readonly changed = changed;

  constructor(settings: ModuleSettings) {
    this.#settings = settings;
  }

  /** Words and addresses are there at once. */
  get(repost = ""): RecordOf | undefined {
    const draft = this.#settings.get(SETTINGS, DRAFT + repost);
    return draft ? record(draft) : undefined;
  }

  /** With the pictures that haven't been uploaded. */
  async load(repost = ""): Promise<RecordOf | undefined> {
    const draft = this.get(repost);
    const images = texts(draft?.["images"]);
    if (!draft || !images.some(isKept)) return draft;
    const kept = await keptPictures(DRAFT + repost).catch(() => []);
    this.#pictures.set(repost, kept.join(" "));
    const whole = images.flatMap((image) => (isKept(image) ? (kept[Number(image.slice(KEPT.length))] ?? []) : image));
    return { ...draft, images: whole };
  }

  /** Settles with false when it will be gone with the page. */
  async put(post: RecordOf, repost = "", by?: unknown): Promise<boolean> {
    const pictures: string[] = [];
    const images = texts(post["images"]).map((image) =>
      image.startsWith("data:") ? `${KEPT}${pictures.push(image) - 1}` : image,
    );
    const isKeptNow = this.#settings.set(SETTINGS, DRAFT + repost, { ...post, images });
    tell(changed, { name: repost, by });
    const known = this.#pictures.get(repost) ?? "";
    const now = pictures.join(" ");
    if (now === known) return isKeptNow;
    this.#pictures.set(repost, now);
    return keepPictures(DRAFT + repost, pictures).then(
      () => isKeptNow,
      () => {
        this.#pictures.delete(repost);
        return false;
      },
    );
  }

  drop(repost = "", by?: unknown): void {
    this.#settings.delete(SETTINGS, DRAFT + repost);
    this.#pictures.delete(repost);
    void keepPictures(DRAFT + repost, []).catch(() => {});
    tell(changed, { name: repost, by });
  }

  /** Whether a change of the browser's storage is about them. */
  isTheirs({ key }: StorageEvent): boolean {
    return key === null || key === this.#settings.prefix + SETTINGS;
  }
}

function isKept(image: string): boolean {
  return image.startsWith(KEPT);
}
