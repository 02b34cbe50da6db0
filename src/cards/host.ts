/** What cards are drawn with. Screens make it once with `cardHost`; controls that nobody offers aren't drawn. */
import type { Application } from "../frame/application";
import type { Translate } from "../localization/texts";
import type { pShare } from "../payloads/shown-post";
import type { Content } from "../ui/html";
import type { HiddenReason } from "./hidden-reason";

export interface CardHost {
  readonly app: Pick<Application, "zsdk" | "reltime" | "mobileview">;
  readonly e: Translate;
  readonly controls: PostControls;
  /** No node knows the post. */
  gone(txid: string): boolean;
  /** False when the person may read the post. */
  hidden(post: pShare): HiddenReason | false;
  /** What a linked page says of itself: null when it says nothing, nothing while nobody has asked. */
  preview(link: string): LinkWords | null | undefined;
  /** A stranger's text, with its links once those have been looked for. */
  words(text: string): Content;
}

export interface LinkWords {
  readonly title?: string;
  readonly description?: string;
  readonly image?: string;
}

/** What people can do with a post where it stands. */
export interface PostControls {
  readonly rate?: (post: pShare, stars: number) => void;
  readonly follow?: (author: string, anchor: Element) => void;
  readonly donate?: (post: pShare) => void;
  readonly share?: (post: pShare) => void;
  readonly menu?: (post: pShare, anchor: HTMLElement) => void;
}
