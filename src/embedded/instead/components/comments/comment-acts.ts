/** Comments in the frame can be read. What people do with them they do on the site. */
import type * as whole from "../../../../components/comments/comment-acts";
import { allowedPicture } from "../../../../cards/allowed-picture";
import type { pComment } from "../../../../payloads/shown-comment";
import { openOnSite } from "../../../on-site";

export const hrefOf = ({ id, postid, parentid }: pComment) =>
  `post?${new URLSearchParams({ s: postid, commentid: id, ...(parentid && { parentid }) }).toString()}`;

export const rate: typeof whole.rate = async ({ app }, comment) => {
  openOnSite(app, hrefOf(comment));
  return undefined;
};

export const openMenu: typeof whole.openMenu = ({ app }, comment) => openOnSite(app, hrefOf(comment));

export const openPicture: typeof whole.openPicture = async ({ nav }, comment, pressed) => {
  const images = comment.images.filter(allowedPicture).map((src) => ({ src }));
  const essenseData = { images, idName: "src", initialValue: pressed } as const;
  await nav.api.load({ id: "imagegallery", href: hrefOf(comment), inWnd: true, essenseData }).catch(() => {});
};
