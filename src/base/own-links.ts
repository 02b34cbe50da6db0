/**
 * Links to the network's own site. They come as the site's address, as an address of the page that is open, and in the short
 * form `corvella://post?s=...`, in which texts are stored. Link handling and texts with links recognise and rewrite them.
 */

export interface Site {
  /** Word of the link scheme. */
  readonly protocol: string;
  /** Host of the web site on the present network; empty when the deployment names none. */
  readonly host: string;
  /** Path under which a site serves the application, with both slashes. */
  readonly publicPath: string;
  /** The page's own address. */
  readonly page: Pick<Location, "protocol" | "host">;
  /** In the phone's or the desktop's shell, where the page has no address that others could open. */
  readonly shell: boolean;
}

/** An own link without what names the site. Its case is kept: addresses of accounts depend on it. */
interface OwnLink {
  readonly form: "short" | "application" | "site";
  /** Path and query as written, below the public path for links to the application. */
  readonly path: string;
}

const ADDRESS = /^([a-z][a-z\d+.-]*):\/\/([^/?#\\]*)([^]*)$/i;
/** Pages of the site that are not part of the application. */
const FOREIGN_PATHS = ["/embedvideo.php", "/docs", "/blockexplorer"];

export class OwnLinks {
  readonly #site: Site;

  constructor(site: Site) {
    this.#site = site;
  }

  /** The scheme that own links are built with, colon included. */
  getcommonlinkProtocol(): string {
    return this.#site.shell ? "https:" : this.#site.page.protocol;
  }

  thislink(link = ""): boolean {
    return this.#read(link) !== undefined;
  }

  /** The in-app href of an own link; nothing for links of others. Old links have it behind "#!". */
  inApp(link: string): string | undefined {
    return this.#read(link)?.path.replace(/^#!|#[^]*/, "");
  }

  /** The short form, for texts that are stored. A link to the bare site stays as it is. */
  formatInternalLinkReverse(link = ""): string {
    const own = this.#read(link);
    return own?.path ? `${this.#site.protocol}://${own.path}` : link;
  }

  /** The site's address for a short form, for people to read and copy. */
  formatInternalLink(link = ""): string {
    const own = this.#read(link);
    return own?.form === "short" && this.#site.host ? `https://${this.#site.host}/${own.path}` : link;
  }

  /** An address on the page's own host, so that a click stays in the web build that is open. */
  formatInternalLinkHref(link = ""): string {
    const own = this.#site.shell ? undefined : this.#read(link);
    if (!own || own.form === "site") return link;
    const { page, host, publicPath } = this.#site;
    return `${this.getcommonlinkProtocol()}//${page.host || host}${publicPath}${own.path}`;
  }

  #read(link: string): OwnLink | undefined {
    const [, scheme = "", host = "", rest = ""] = ADDRESS.exec(link.trim()) ?? [];
    const own = this.#place(scheme.toLowerCase(), host, rest);
    const place = `/${own?.path.replace(/[?#][^]*/, "").toLowerCase()}/`;
    return FOREIGN_PATHS.some((foreign) => place.includes(`${foreign}/`)) ? undefined : own;
  }

  #place(scheme: string, host: string, rest: string): OwnLink | undefined {
    const { protocol, host: site, page, publicPath } = this.#site;
    if (scheme === protocol) return { form: "short", path: host + rest };
    if (host === "" || (scheme !== "http" && scheme !== "https")) return undefined;
    const name = host.toLowerCase();
    const onSite = site !== "" && (name === site || name === `www.${site}`);
    const onPage = name === page.host && `${scheme}:` === this.getcommonlinkProtocol();
    if (rest.startsWith(publicPath) && (onSite || onPage))
      return { form: "application", path: rest.slice(publicPath.length) };
    return onSite ? { form: "site", path: rest.replace(/^\//, "") } : undefined;
  }
}
