/**
 * Unfinished articles of the signed-in person, as they lie on the device. Pictures that haven't been uploaded lie beside the list, for which
 * they would be too large.
 */
import { CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { keepPictures, keptPictures } from "../../page/kept-pictures";
import { exclusively } from "../../page/taking-turns";
import { articleDecode, articleEncode, withTexts, type EditableDocument } from "../../payloads/article-document";
import { record, text, texts } from "../../payloads/reading";
import { Share, type ArticleDocument } from "../../payloads/share";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly articles: OnDemand<ArticlesService>;
  }
}

type App = Pick<Application, "deviceStorage" | "localization" | "sdk" | "user">;

export interface ArticleDraft {
  readonly id: string;
  caption: { value: string };
  images: readonly string[];
  content: EditableDocument | null;
  tags: readonly string[];
  u: string;
  version: number;
  /** When it was changed last. */
  time: string | null;
  cover: string;
  visibility: number | string;
  language: string;
  /** The published article that it changes, and what that was like. */
  editing?: string;
  shash?: string;
  /** Of the article that it has become, and when. */
  txid?: string;
  ptime?: number;
}

/** Those of the first editor can't be opened any more. */
const LISTED = 2;
const KEPT = "kept:";

export default class ArticlesService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** The last one begun comes first. Published ones aren't among them. */
  async getlist(): Promise<readonly ArticleDraft[]> {
    return this.#read().filter(({ version, txid }) => version >= LISTED && !txid);
  }

  async findlastdraft(): Promise<ArticleDraft | undefined> {
    return (await this.getlist())[0];
  }

  /** With its pictures. */
  async getbyid(id: string): Promise<ArticleDraft | undefined> {
    const draft = this.#read().find((one) => one.id === id);
    if (!draft) return undefined;
    const kept = await keptPictures(nameOf(id)).catch(() => []);
    const whole = (address: string) =>
      address.startsWith(KEPT) ? (kept[Number(address.slice(KEPT.length))] ?? "") : address;
    return { ...draft, cover: whole(draft.cover), content: draft.content && withTexts(draft.content, whole) };
  }

  async empty(): Promise<ArticleDraft> {
    return blank(this.#app.localization.key);
  }

  /** A draft has a title and something in it, and isn't the change of a published article. */
  async itisdraft({ editing, caption, content }: ArticleDraft): Promise<boolean> {
    return !editing && caption.value !== "" && (content?.blocks?.length ?? 0) > 0;
  }

  /** False when it isn't a draft yet. Fails when the device has no room for it. */
  async save(draft: ArticleDraft): Promise<boolean> {
    if (!(await this.itisdraft(draft))) return false;
    const pictures: string[] = [];
    const beside = (value: string) => (value.startsWith("data:") ? `${KEPT}${pictures.push(value) - 1}` : value);
    const light = { ...draft, cover: beside(draft.cover), content: draft.content && withTexts(draft.content, beside) };
    await keepPictures(nameOf(draft.id), pictures);
    await this.#change((list) =>
      list.some(({ id }) => id === draft.id)
        ? list.map((one) => (one.id === draft.id ? light : one))
        : [light, ...list],
    );
    return true;
  }

  async deletebyid(id: string): Promise<void> {
    await this.#change((list) => list.filter((one) => one.id !== id));
    await keepPictures(nameOf(id), []).catch(() => {});
  }

  /** To change a published article. */
  async fromshare(post: Share): Promise<ArticleDraft> {
    const { blocks, version } = record(post.message.v) as EditableDocument;
    return {
      ...blank(post.language.v),
      visibility: post.settings.f || "0",
      caption: { value: post.caption.v },
      tags: [...post.tags.v],
      time: post.time?.toISOString() ?? null,
      cover: post.images.v[0] ?? "",
      editing: post.aliasid,
      shash: post.shash(),
      content: withTexts({ ...(blocks && { blocks }), ...(version !== undefined && { version }) }, articleDecode),
    };
  }

  /** The post that publishes it. */
  async share(draft: ArticleDraft): Promise<Share> {
    const post = new Share(draft.language || this.#app.localization.key);
    const { blocks = [], version = "" } = withTexts(draft.content ?? { blocks: [] }, articleEncode);
    post.settings = { ...post.settings, v: "a", version: draft.version, f: String(draft.visibility || 0) };
    post.tags.set([...draft.tags]);
    post.caption.set(draft.caption.value);
    post.message.set({ blocks, version } satisfies ArticleDocument);
    post.images.set(draft.cover ? [draft.cover] : []);
    if (draft.editing) post.aliasid = draft.editing;
    return post;
  }

  /** All its pictures get an address. Fails with the first that can't be uploaded. */
  async uploadresources(draft: ArticleDraft): Promise<ArticleDraft> {
    const addresses = new Map<string, string>();
    const note = (value: string) => {
      if (value.startsWith("data:")) addresses.set(value, "");
      return value;
    };
    note(draft.cover);
    withTexts(draft.content ?? {}, note);
    const { upload } = this.#app.sdk.imageUploader;
    for (const picture of addresses.keys()) addresses.set(picture, await upload(picture));
    if ([...addresses.values()].includes("")) throw new CodedError("imageerror");
    const there = (value: string) => addresses.get(value) ?? value;
    return { ...draft, cover: there(draft.cover), content: draft.content && withTexts(draft.content, there) };
  }

  get #key(): string {
    return `${this.#app.user.address.value}articles`;
  }

  #read(): readonly ArticleDraft[] {
    try {
      const list: unknown = JSON.parse(this.#app.deviceStorage.getItem(this.#key) ?? "[]");
      return Array.isArray(list) ? list.flatMap(readDraft) : [];
    } catch {
      return [];
    }
  }

  /** Windows write one after the other. */
  #change(change: (list: readonly ArticleDraft[]) => readonly ArticleDraft[]): Promise<void> {
    const key = this.#key;
    return exclusively(key, () => {
      if (!this.#app.deviceStorage.setItem(key, JSON.stringify(change(this.#read())))) throw new CodedError("notkept");
    });
  }
}

function nameOf(id: string): string {
  return `article ${id}`;
}

function blank(language: string): ArticleDraft {
  return {
    id: makeid(),
    caption: { value: "" },
    images: [],
    content: null,
    tags: [],
    u: "",
    version: LISTED,
    time: null,
    cover: "",
    visibility: 0,
    language,
  };
}

function readDraft(stored: unknown): readonly ArticleDraft[] {
  const draft = record(stored) as Partial<ArticleDraft>;
  if (!text(draft.id)) return [];
  const { caption, tags } = draft;
  return [
    { ...blank(text(draft.language)), ...draft, caption: { value: text(record(caption)["value"]) }, tags: texts(tags) },
  ];
}
