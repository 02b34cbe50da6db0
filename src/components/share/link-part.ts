/** The link of the post that somebody writes. It comes from the words or with a video, and can be taken out again. */
import type { Scope } from "../../base/scope";
import { parseUrl } from "../../base/video-link";
import type { PostContent } from "./content";
import { filmAt } from "./film-at";
import { linksIn, withoutLinks } from "./found-in-text";

/** How words have come or gone in one step; nothing while somebody types. */
export type LinkWay = "pasted" | "undone" | undefined;

export class LinkPart {
  readonly #content: PostContent;
  readonly #scope: Scope;
  /** Addresses in the words, as they were written, that the writer doesn't want for the post's link. */
  unwanted: readonly string[] = [];
  /** The post's link, just pasted: its writer may still type more of it, cut off its end or paste another one. */
  #unfinished = "";
  /** The link whose preview is being loaded. */
  #asked = "";

  constructor(content: PostContent, scope: Scope) {
    this.#content = content;
    this.#scope = scope;
  }

  /** Makes the first address in the words the post's link, unless that has one. `way` is how the words have just changed. */
  takeFrom(words: string, way?: LinkWay): void {
    const { post } = this.#content;
    const { v: present } = post.url;
    const links = linksIn(words).filter((found) => !this.unwanted.includes(found.text));
    const isWritten = links.some(({ href }) => href === present);
    // It was pasted a moment ago, and has another end since, or others stand in its place
    const isChanged = present === this.#unfinished && !isWritten;
    const [link] = !present || isChanged ? links : [];
    if (link) this.#set(link.href);
    else if (isChanged && way === "undone") post.url.set("");
    // Whoever types on behind it is done with it
    if (link || !way || !isWritten) this.#unfinished = (way && link?.href) || "";
  }

  #set(link: string): void {
    const content = this.#content;
    content.post.url.set(link);
    content.changed();
    void this.loadPreview();
    void filmAt(link, content.screen.app.meta.fileGateway).then((film) => {
      if (film && content.post.url.v === link && !this.#scope.closed) this.#set(film);
    });
  }

  async loadPreview(): Promise<void> {
    const { post, screen } = this.#content;
    const { v: link } = post.url;
    const { remote, videos } = screen.sdk;
    if (!link || link === this.#asked || remote.storage.has(link)) return;
    this.#asked = link;
    await (parseUrl(link).type ? videos.info([link], true) : remote.getnew(link)).catch(() => undefined);
    this.#asked = "";
    if (!this.#scope.closed) this.#content.draw();
  }

  /**
   * Takes the link out of the post, and out of the words as well. If it has to stay in the words, it isn't taken from
   * there again.
   */
  remove(): void {
    const content = this.#content;
    const { post } = content;
    const link = post.url.v;
    const isIt = ({ href }: { readonly href: string }) =>
      href === link || content.stored(href) === content.stored(link);
    const before = content.words;
    const left = withoutLinks(before, isIt);
    const words = left === before ? before : left.trim();
    this.unwanted = [...this.unwanted, ...linksIn(words).flatMap((found) => (isIt(found) ? found.text : []))];
    // A video has brought its own order of the parts, which nobody has chosen
    if (post.itisvideo() || post.itisaudio()) post.settings.a = post.default.a;
    post.url.set("");
    content.words = words;
    content.changed();
  }

  /** The link stands in the words, too. It stays there when a video takes its place in the post. */
  get isWritten(): boolean {
    const { post, words } = this.#content;
    return linksIn(words).some(({ href }) => href === post.url.v);
  }

  /** Whether the page that the post links to has a picture, and its writer hasn't removed that. */
  get hasPicture(): boolean {
    const { post, screen } = this.#content;
    return Boolean(screen.sdk.remote.storage.get(post.url.v)?.image) && post.settings.image !== "r";
  }

  removePicture(): void {
    this.#content.post.settings.image = "r";
    this.#content.changed();
  }
}
