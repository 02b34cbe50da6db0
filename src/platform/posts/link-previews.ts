/** What linked pages say of themselves: title, description and picture. Cards show it, so each link is asked about once. */
import { Shared } from "../../base/async";
import { strangersWords } from "../../base/html-preview";
import { keepNewest } from "../../base/newest";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly remote: { readonly storage: KnownPreviews; clear(): void } & OnDemand<Pick<LinkPreviews, "getnew">>;
  }
}

type App = Pick<Application, "api" | "appfilled" | "apps" | "localization" | "nav">;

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

/** By the links as they were given. Cards whose preview is here show it at once. */
export type KnownPreviews = Map<string, LinkPreview>;

/** As many as there are posts at hand. Cards that lack theirs ask again. */
const AT_HAND = 100;
/** Begins a parameter in an address. Read as markup, "&region=" would begin with the sign "®". */
const LONE_AMPERSAND = /&(?!#?\w+;)/g;

export class LinkPreviews {
  readonly #app: App;
  readonly #known: KnownPreviews;
  readonly #loading = new Shared<LinkPreview | null>();
  readonly #failed = new Set<string>();

  constructor(app: App, known: KnownPreviews) {
    this.#app = app;
    this.#known = known;
  }

  /** Null when the page says nothing; it isn't asked again then. */
  async getnew(url: string, action: "urlPreview" | "bitchute" = "urlPreview"): Promise<LinkPreview | null> {
    const known = this.#known.get(url);
    if (known || this.#failed.has(url)) return known ?? null;
    return this.#loading.run(url, async () => {
      try {
        const preview = await this.#load(this.#inLanguage(url), action);
        this.#known.set(url, preview);
        keepNewest(this.#known, AT_HAND);
        return preview;
      } catch {
        this.#failed.add(url);
        return null;
      }
    });
  }

  async #load(url: string, action: "urlPreview" | "bitchute"): Promise<LinkPreview> {
    const app = await this.#findApp(url);
    if (app) return { ...words(app.meta), application: app.application, url: app.url };
    const { og, video } = await this.#app.api.fetch(action, { url });
    if (!og) throw new TypeError("The page says nothing");
    return { ...words(og), ...(video && { video: words(video) }) };
  }

  /** Links to our own site that lead into a mini-app; no proxy could read that page. Nothing for all others, and for apps that nobody knows. */
  async #findApp(link: string) {
    const { appfilled, apps, nav } = this.#app;
    if (!nav.ownLinks.inApp(link)?.startsWith("application?")) return undefined;
    await appfilled;
    return (await apps.host()).preview(link);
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
    typeof value === "string" || typeof value === "number"
      ? strangersWords(String(value).replace(LONE_AMPERSAND, "&amp;"))
      : "",
  ]);
  return Object.fromEntries(entries) as Record<string, string>;
}
