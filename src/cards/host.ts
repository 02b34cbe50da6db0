/** What cards are drawn with. `PostHost` makes it for lists and for the screen of a post; controls that nobody offers aren't drawn. */
import type { Application } from "../frame/application";
import type { Translate } from "../localization/texts";
import type { pShare } from "../payloads/shown-post";
import type { Content } from "../ui/html";
import type { HiddenReason } from "./hidden-reason";

export interface CardHost {
  readonly app: Pick<Application, "mobileview" | "platform" | "reltime" | "sdk" | "widgets" | "zsdk">;
  readonly e: Translate;
  readonly controls: PostControls;
  /** The screen that one of the posts has for itself. */
  readonly own?: OwnScreen | undefined;
  /** The person wants to read all of a long text. */
  whole(txid: string): boolean;
  /** The person has blocked the author and hasn't asked for this post all the same. */
  covered(post: pShare): boolean;
  /** The way to the post's words in the reader's language, and back; nothing for posts that are written in it. */
  translation(post: pShare): Content;
  /** Puts the post into the collection that the person is filling, or takes it out; nothing while there is none. */
  collecting(post: pShare): Content;
  /** Where the post of a pressed control stands. */
  place(pressed: EventTarget | null): PostPlace;
  /** Plays the post's video in an element that shows its picture. */
  play?(post: pShare, place: HTMLElement): void;
  /** No node knows the post. */
  gone(txid: string): boolean;
  /** False when the person may read the post. */
  hidden(post: pShare): HiddenReason | false;
  /** What a linked page says of itself: null when it says nothing, nothing while nobody has asked. */
  preview(link: string): LinkWords | null | undefined;
  /** A stranger's text, with its links once those have been looked for. */
  words(text: string, isTitle?: boolean): Content;
}

export interface OwnScreen {
  /** It is the page, not a window over it or a part of another screen. */
  readonly isPage: boolean;
  /** Brings the comments into sight; absent where there are none. */
  readonly toComments?: () => void;
}

export interface LinkWords {
  readonly title?: string;
  readonly description?: string;
  readonly image?: string;
}

/**
 * What people can do with a post, the same in feeds and on its own screen. Each asks visitors to sign in first, shows its refusals
 * by itself, and is absent while nobody offers it; then its button isn't drawn either.
 */
export interface PostControls {
  /** Settles when the stars are on their way (true) or were refused. Until the chain knows them, the record store shows them. */
  readonly rate?: (post: pShare, stars: number, place: PostPlace) => Promise<boolean>;
  /** Who has given how many stars. */
  readonly scores?: (post: pShare, place: PostPlace) => void;
  readonly follow?: (author: string, anchor: Element) => void;
  readonly unblock?: (author: string) => void;
  readonly donate?: (post: pShare) => void;
  readonly boost?: (post: pShare) => void;
  /** Buys what the author offers to those who pay. */
  readonly subscribe?: (author: string) => void;
  readonly repost?: (txid: string) => void;
  readonly share?: (post: pShare, place: PostPlace) => void;
  readonly complain?: (post: pShare) => void;
  /** All pictures of the post and of those that it reposts, beginning with the one that was pressed. */
  readonly pictures?: (post: pShare, pressed: string) => void;
  /** The picture of the page that the post links to, alone. */
  readonly linkPicture?: (post: pShare, address: string) => void;
  /** For a post that only members may read. After the sign-up it leads back to its screen if it had one, else to its author. */
  readonly signUp?: (post: pShare, hasScreen: boolean) => void;
  /** Says why the post was recommended. */
  readonly why?: (post: pShare) => void;
  readonly menu?: (post: pShare, anchor: HTMLElement, place: PostPlace) => void;
}

/** Where a post stands while somebody does something with it. */
export interface PostPlace {
  /** The post's element; effects play over it. */
  readonly el: HTMLElement;
  /** Shown as a video, whose link leads to the player. */
  readonly isVideo?: boolean;
  /** How the path of its links begins; "index?" without it. */
  readonly hr?: string;
  /** The post's comments, where they stand with it. */
  thread?(): { showBanner(): void; attention(text?: string): void } | undefined;
  /** In a list: opens the way to comment on it, with a hint what to say. */
  invite?(post: Element, hint: string): void;
}
