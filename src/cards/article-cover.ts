/** The picture over an article. It stands before the article's own code has come. */
import { checkIfAllowedImageApply } from "../base/addresses-of-pictures";
import { surroundings } from "../payloads/surroundings";
import { html, nothing, type Content } from "../ui/html";
import { pictureAddress } from "../ui/pictures";

export function articleCover([cover = ""]: readonly string[]): Content {
  const address = allowedPicture(cover);
  return address ? html`<img class="article-cover" src="${address}" alt="" />` : nothing;
}

/** Nothing for a picture from elsewhere. */
export function allowedPicture(address: string): string {
  return checkIfAllowedImageApply(pictureAddress(address), surroundings.pictureDomains);
}
