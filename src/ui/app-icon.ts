/** The icon of a mini-app. It lies on the app's own server, which may be gone: then its place stays empty. */
import { element, html, type Template } from "./html";
import { showInstead } from "./pictures";
import "./kit/app-icon.css";

export function appIcon(address: string, style = ""): Template {
  const nothing = () => element(html`<img class="app-icon ${style}" src="${NOTHING}" alt="" />`);
  return html`<img class="app-icon ${style}" src="${address}" alt="" loading="lazy" @error=${showInstead(nothing)} />`;
}

/** An empty picture. Without it browsers would go on showing a broken one. */
const NOTHING = "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg'/%3E";
