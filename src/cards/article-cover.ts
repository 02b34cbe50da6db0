/** The picture over an article. It stands before the article's own code has come. */
import { html, nothing, type Content } from "../ui/html";
import { allowedPicture } from "./allowed-picture";

export function articleCover([cover = ""]: readonly string[]): Content {
  const address = allowedPicture(cover);
  return address ? html`<img class="article-cover" src="${address}" alt="" @load=${markUpright} />` : nothing;
}

/** The frame is wide. Of an upright picture it would show a band. */
function markUpright({ target }: Event): void {
  if (!(target instanceof HTMLImageElement)) return;
  target.classList.toggle("upright", target.naturalHeight > target.naturalWidth);
}
