/**
 * What a click on a link does. Own links open inside the application, foreign ones outside it, and those from strangers ask
 * first. One listener on an element serves all links in it, also those drawn later.
 */
import type { OwnLinks } from "../base/own-links";
import { safeUrl, schemeOf } from "../base/safe-url";
import type { Scope } from "../base/scope";
import type { Shell } from "../page/shell";
import { DEFAULT_PATH } from "./address-bar";
import { joinHref, splitHref } from "./href";
import type { LoadRecord } from "./load-record";
import type { MiniAppsService, Services } from "./services";
import type { Widgets } from "../ui/widgets";
import type { Localization } from "../localization/localization";

/** The listeners are made before all services are, so these are read only at a click. */
export interface LinkHost {
  readonly own: OwnLinks;
  readonly shell: Shell;
  readonly embedded: boolean;
  /** The page's content, dimmed while another page is on its way. */
  readonly content: HTMLElement;
  readonly services: {
    readonly options: { readonly url: string };
    readonly ref: string | undefined;
    readonly apps: MiniAppsService;
    readonly platform: Services["platform"];
    readonly sdk: Pick<Services["sdk"], "external">;
    readonly widgets: Widgets;
    readonly localization: Pick<Localization, "e" | "more">;
    readonly user: { readonly address: { readonly value: string } };
  };
  readonly touch: () => boolean;
  tick(): void;
}

export type Open = (record: LoadRecord) => void;

/** Pages of our site that are no part of the application. */
const OUTSIDE = /^[^?#]*(?:blockexplorer|embedvideo\.php|docs\/|tessarine-crypto-challenge)/i;
const GUARD_MILLISECONDS = 800;

/**
 * The address at which others reach our site, without a slash at the end. That is `https://` and the usual port, except
 * where somebody tries the site out on another port or without a certificate: then it is the page's own origin.
 */
export function siteOf(
  { url }: { readonly url: string },
  page: Pick<Location, "hostname" | "origin" | "port" | "protocol"> = location,
): string {
  const [host = ""] = url.split("/");
  const isUnusual = page.hostname === host && (page.port !== "" || page.protocol === "http:");
  return isUnusual ? page.origin + url.slice(host.length) : `https://${url}`;
}

export class Links {
  readonly #host: LinkHost;
  readonly #stepBack: (href: string) => boolean;
  readonly #handled = new WeakSet<Event>();
  /** Until then further clicks are ignored: a trembling finger would open a page twice. */
  #guardedUntil = 0;

  /** `stepBack` returns to the page before if that is the one that a link back names. */
  constructor(host: LinkHost, stepBack: (href: string) => boolean) {
    this.#host = host;
    this.#stepBack = stepBack;
  }

  bind(el: HTMLElement, scope: Scope, open: Open, additionalActions?: (event: Event) => void): void {
    const each = (use: (link: HTMLAnchorElement, event: MouseEvent) => void) => (event: Event) => {
      // The screen itself may have opened what the link names: then the event's default is prevented
      if (this.#handled.has(event) || event.defaultPrevented || !(event.target instanceof Element)) return;
      const link = event.target.closest<HTMLAnchorElement>("a[href]");
      // Whoever presses a link among words that they write puts the caret there
      if (!link || !el.contains(link) || link.isContentEditable) return;
      this.#handled.add(event);
      use(link, event as MouseEvent);
    };
    // The browser's own ways to open a link (middle button, menu) need the finished address before the click
    scope.listen(
      el,
      "pointerdown",
      each((link) => this.#finish(link)),
    );
    scope.listen(
      el,
      "click",
      each((link, event) => this.#click(link, event, open, additionalActions)),
    );
  }

  /** The in-app href of an address of our own site, which without a path means the home page; others come back unchanged. */
  inApp(href: string): string {
    return this.#host.own.inApp(href)?.replace(/^(?=\?|$)/, DEFAULT_PATH) ?? href;
  }

  /** Whether the link opens inside the application. The page that other sites show in a frame is too small for that. */
  #isOwn(link: HTMLAnchorElement): boolean {
    return !this.#host.embedded && this.#namesPage(link);
  }

  #namesPage(link: HTMLAnchorElement): boolean {
    const href = link.getAttribute("href") ?? "";
    if (link.hasAttribute("external") || OUTSIDE.test(href)) return false;
    if (schemeOf(href) !== "" || href.startsWith("//")) return this.#host.own.inApp(href) !== undefined;
    // `example.com/page` is the address of another site, written without its scheme
    return !splitHref(href).path.includes("/");
  }

  /** Makes a foreign address complete and lets it open beside the application. */
  #finish(link: HTMLAnchorElement): void {
    const href = link.getAttribute("href") ?? "";
    if (href.startsWith("#") || this.#isOwn(link)) return;
    if (!/^https?:$/.test(schemeOf(href)) && this.#namesPage(link)) link.setAttribute("href", this.#onSite(href));
    // A path such as `/docs/` belongs to our site, while this page may have come from elsewhere, as in a phone's shell
    else if (/^\/(?!\/)/.test(href)) link.setAttribute("href", siteOf(this.#host.services.options) + href);
    else if (schemeOf(href) === "") link.setAttribute("href", `https://${href.replace(/^\/+/, "")}`);
    if (/^https?:$/.test(link.protocol)) link.target = "_blank";
    link.rel = "noopener noreferrer";
  }

  /** The public address of one of our pages. It passes on by whom the reader was brought here (`ref`). */
  #onSite(href: string): string {
    const { options, ref = "" } = this.#host.services;
    const { path, parameters } = splitHref(this.inApp(href));
    return `${siteOf(options)}/${joinHref(path, { ...parameters, ...(ref && { ref }) })}`;
  }

  #click(link: HTMLAnchorElement, event: MouseEvent, open: Open, additionalActions?: (event: Event) => void): void {
    const href = link.getAttribute("href") ?? "";
    if (href.startsWith("#") && href !== "#") return;
    if (href === "#" || safeUrl(href) === "") return event.preventDefault();
    if (!this.#isOwn(link)) return this.#clickForeign(link, event, open);
    // With these keys the browser opens the link in a new tab
    if (this.#host.shell.kind === "web" && (event.ctrlKey || event.metaKey || event.shiftKey)) return;
    event.preventDefault();
    if (event.timeStamp < this.#guardedUntil) return;
    this.#guardedUntil = event.timeStamp + GUARD_MILLISECONDS;
    if (this.#answersItself(link, open)) return;
    additionalActions?.(event);
    this.#host.tick();
    if (link.hasAttribute("back") && this.#stepBack(href)) return;
    const replace = link.hasAttribute("replace");
    open({
      href: this.inApp(href),
      history: true,
      handler: link.hasAttribute("handler"),
      replaceState: replace,
      force: replace,
      fade: this.#host.content,
    });
  }

  /** Some own links lead to something else than a page. */
  #answersItself(link: HTMLAnchorElement, open: Open): boolean {
    const { services, touch } = this.#host;
    const { path, parameters } = splitHref(this.inApp(link.getAttribute("href") ?? ""));
    if (path === "welcome" && services.user.address.value && (parameters["connect"] || parameters["publicroom"])) {
      const { matrixchat } = services.platform;
      matrixchat.connectWith = parameters["connect"];
      matrixchat.joinRoom = parameters["publicroom"];
      void matrixchat.connect();
      return true;
    }
    if (path === "index" && parameters["ext"]) {
      void this.#host.services.sdk.external.open(parameters["ext"]).catch(reportError);
      return true;
    }
    const preview = touch() ? link.getAttribute("mobilepreview") : null;
    if (preview) {
      try {
        const { id, essenseData } = JSON.parse(preview) as Extract<LoadRecord, { id: string }>;
        open({ id, essenseData, history: true, inWnd: true });
        return true;
      } catch (error) {
        reportError(error);
      }
    }
    return false;
  }

  #clickForeign(link: HTMLAnchorElement, event: MouseEvent, open: Open): void {
    this.#finish(link);
    // The page that other sites show in a frame has no room for the question
    if (!this.#host.embedded && link.hasAttribute("donottrust") && /^https?:$/.test(link.protocol)) {
      event.preventDefault();
      this.#host.tick();
      const { services } = this.#host;
      void import("./leaving").then(
        ({ askBeforeLeaving }) => askBeforeLeaving(services, link.href, open),
        () =>
          // Without a network this window's code doesn't come either, and navigation tells the person so
          open({ id: "anothersite", essenseData: { link: link.href }, inWnd: true }),
      );
      return;
    }
    const { browser } = this.#host.shell.plugins;
    if (!browser) return;
    event.preventDefault();
    browser.open(link.href, link.getAttribute("cordovalink") ?? "_system");
  }
}
