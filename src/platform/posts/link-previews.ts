/** What linked pages say of themselves: title, description and picture. Cards show it, so each link is asked about once. */
import { Shared } from "../../base/async";
import { decodeEntities } from "../../base/html-preview";
import { keepNewest } from "../../base/lists";
import { withoutTags } from "../../base/text";
import type { Application } from "../../frame/application";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly remote: LinkPreviews;
  }
}

type App = Pick<Application, "api" | "localization">;

/** Plain texts. Which ones there are is up to the page; those named here are usual. */
export interface LinkPreview {
  readonly title?: string;
  readonly description?: string;
  readonly image?: string;
  readonly [field: string]: unknown;
  readonly video?: Readonly<Record<string, string>>;
  /** The record of the mini-app that the link leads to, and its own address. */
  readonly application?: object;
  readonly url?: string;
}

/** Mini-apps of this network, which have no page that a proxy could read. */
export interface AppPreviews {
  /** Nothing when the link leads elsewhere, or to an app that nobody knows. */
  find(
    link: string,
  ): Promise<{ readonly meta: object; readonly application: object; readonly url: string } | undefined>;
}

/** Cards that lack theirs ask again. */
const AT_HAND = 300;

export class LinkPreviews {
  readonly #app: App;
  readonly #apps: AppPreviews;
  readonly #loading = new Shared<LinkPreview | null>();
  readonly #failed = new Set<string>();
  /** By the links as they were given. Cards whose preview is here show it at once. */
  readonly storage = new Map<string, LinkPreview>();

  constructor(app: App, apps: AppPreviews) {
    this.#app = app;
    this.#apps = apps;
  }

  /** Null when the page says nothing; it isn't asked again then. */
  async getnew(url: string, action: "urlPreview" | "bitchute" = "urlPreview"): Promise<LinkPreview | null> {
    const known = this.storage.get(url);
    if (known || this.#failed.has(url)) return known ?? null;
    return this.#loading.run(url, async () => {
      try {
        const preview = await this.#load(this.#inLanguage(url), action);
        this.storage.set(url, preview);
        keepNewest(this.storage, AT_HAND);
        return preview;
      } catch {
        this.#failed.add(url);
        return null;
      }
    });
  }

  clear(): void {
    this.storage.clear();
  }

  async #load(url: string, action: "urlPreview" | "bitchute"): Promise<LinkPreview> {
    const app = await this.#apps.find(url);
    if (app) return { ...words(app.meta), application: app.application, url: app.url };
    const { og, video } = await this.#app.api.fetch(action, { url });
    if (!og) throw new TypeError("The page says nothing");
    return { ...words(og), ...(video && { video: words(video) }) };
  }

  #inLanguage(url: string): string {
    if (!URL.canParse(url)) return url;
    const address = new URL(url);
    if (address.searchParams.has("lang")) return url;
    address.searchParams.set("lang", this.#app.localization.key);
    return address.href;
  }
}

/** Foreign pages write markup where words belong. */
function words(fields: object): Record<string, string> {
  const entries = Object.entries(fields).map(([name, value]) => [
    name,
    typeof value === "string" || typeof value === "number" ? decodeEntities(withoutTags(String(value))) : "",
  ]);
  return Object.fromEntries(entries) as Record<string, string>;
}
