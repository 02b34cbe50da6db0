/** The icon of a mini-app. It lies on the app's own server, which may be gone: then its place stays empty. */
import { html, type Template } from "./html";
import "./kit/app-icon.css";

export function appIcon(address: string, style = ""): Template {
  return html`<img class="app-icon ${style}" src="${address}" alt="" loading="lazy" @error=${lose} />`;
}

/** Without any picture browsers go on showing a broken one. */
const NOTHING = "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg'/%3E";

function lose({ currentTarget }: Event): void {
  const picture = currentTarget as HTMLImageElement;
  if (picture.src !== NOTHING) picture.src = NOTHING;
}
