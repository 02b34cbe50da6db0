/** Posts and comments in other languages, and in which one the person reads each post. Cards ask at once; nothing is kept on the device. */
import { Shared } from "../../base/async";
import { CodedError } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import { tell } from "../../page/listeners";
import { wordsOf } from "../../payloads/article-text";
import type { RecordOf } from "../../payloads/payload";
import type { Clearing } from "../session/clearing";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly translate: Translations;
  }
}

type App = Pick<Application, "api" | "meta" | "zsdk">;
type Kind = "share" | "comment";
/** By the id of what was translated, then by language. */
type Translated = Map<string, Map<string, RecordOf>>;

export class Translations {
  readonly #app: App;
  readonly #loading = new Shared<RecordOf>();
  readonly storage = { share: new Map() as Translated, comment: new Map() as Translated };
  /** What posts said when they were translated: an author may change them. */
  readonly #written = new Map<string, string>();
  /** The languages that were chosen. */
  readonly state = { share: new Map<string, string>(), comment: new Map<string, string>() };
  /** Told which post is read in another language now. */
  readonly changed = new Map<string, (txid: string) => void>();

  constructor(app: App) {
    this.#app = app;
  }

  readonly share = {
    /** The post's language and the person's own, where they differ. */
    needtranslate: (txid: string): readonly string[] => {
      const { meta, zsdk } = this.#app;
      const [written, read] = [zsdk.share.get(txid)?.language, zsdk.userInfo.getmy()?.language];
      return written && read && written !== read && meta.network.translateProxy ? [written, read] : [];
    },
    /** In which it is shown; null when nobody knows the post. */
    lang: (txid: string): string | null => {
      const chosen = this.share.get(txid) && this.state.share.get(txid);
      return chosen ?? this.#app.zsdk.share.get(txid)?.language ?? null;
    },
    /** Nothing when the post is shown as it was written. */
    get: (txid: string): RecordOf | undefined => {
      const translated = this.storage.share.get(txid)?.get(this.state.share.get(txid) ?? "");
      return translated && this.#written.get(txid) === this.#wordsOf(txid) ? translated : undefined;
    },
    set: (txid: string, language: string): void => {
      this.state.share.set(txid, language);
      tell(this.changed, txid);
    },
    /** Nothing for the language in which it was written. */
    request: async (txid: string, language: string): Promise<RecordOf | undefined> => {
      if (this.#app.zsdk.share.get(txid)?.language === language) return undefined;
      const words = this.#wordsOf(txid);
      if (this.#written.get(txid) !== words) this.storage.share.delete(txid);
      this.#written.set(txid, words);
      return this.#request("share", txid, language);
    },
  };

  readonly comment = {
    request: (id: string, language: string): Promise<RecordOf> => this.#request("comment", id, language),
    set: (id: string, language: string): void => void this.state.comment.set(id, language),
    needtranslate: (): undefined => undefined,
    lang: (): undefined => undefined,
  };

  /** Whoever comes back after a while goes on reading the same words. */
  clear(level: Clearing): void {
    if (level === "light") return;
    this.storage.share.clear();
    this.storage.comment.clear();
  }

  #wordsOf(txid: string): string {
    const { caption = "", message = "" } = this.#app.zsdk.share.get(txid) ?? {};
    return `${caption}\n${wordsOf(message)}`;
  }

  async #request(kind: Kind, id: string, language: string): Promise<RecordOf> {
    const known = this.storage[kind].get(id)?.get(language);
    if (known) return known;
    return this.#loading.run(`${kind} ${id} ${language}`, async () => {
      const { api, zsdk } = this.#app;
      const [translated] = zsdk[kind].cleanData([await api.translate[kind](id, language)]);
      if (!translated) throw new CodedError("translate.clean");
      const languages = this.storage[kind].get(id) ?? new Map<string, RecordOf>();
      this.storage[kind].set(id, languages.set(language, translated));
      return translated;
    });
  }
}
