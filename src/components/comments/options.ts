/**
 * What the comments of a post are embedded with, and what the post around them can ask of them:
 *
 *     const thread = await screen.embed("comments", el, { txid, receiver: post.address, listpreview: true });
 *     thread.handle.attention(e("starssendcomments"));
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    comments: CommentsOptions;
  }
  interface ScreenHandles {
    comments: CommentsHandle;
  }
}

export interface CommentsOptions {
  /** The post's id. */
  readonly txid: string;
  /** The post's author, who gets the coins that a comment carries. */
  readonly receiver?: string;
  /** The field for a new comment is small until somebody touches it. */
  readonly preview?: boolean;
  /** Only the last comment, until the person wants all. */
  readonly listpreview?: boolean;
  /** The whole thread can be folded back to that. */
  readonly close?: boolean;
  /** Whether the reader comes back, and finds it as they have left it. Without this field it isn't kept for that. */
  readonly returns?: boolean;
  /** The first field takes the focus. */
  readonly init?: boolean;
  /** New comments come first. */
  readonly fromtop?: boolean;
  /** Opens at this comment, and answers it unless `noaction` is set. */
  readonly reply?: { readonly answerid?: string; readonly parentid?: string; readonly noaction?: boolean };
  /** Only this comment and the one above it. */
  readonly commentPs?: { readonly commentid?: string; readonly parentid?: string };
  /** The post's address, from which links to comments are made. */
  readonly hr?: string;
  /** The person may not read the post, and so can't take part. */
  readonly cantsend?: boolean;
  readonly jury?: boolean;
  /** Part of another site. */
  readonly openapi?: boolean;
  /** The person has written a new comment. */
  readonly send?: () => void;
  /** The list was drawn, perhaps with another height. */
  readonly renderClbk?: () => void;
  /** The person follows a link in a comment. */
  readonly additionalActions?: () => void;
}

export interface CommentsHandle {
  /** Offers to follow the author to people who haven't commented. */
  showBanner(): void;
  /** Draws the eye to the field for a new comment and puts the text into it as a hint. */
  attention(text?: string): void;
}
