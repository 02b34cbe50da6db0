/** People as lists and cards show them. */
import type { ShortForm } from "../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import { pictureAddress, showInstead } from "../ui/pictures";

export function authorHref({ address }: Pick<ShortForm, "address">): string {
  return `author?address=${encodeURIComponent(address)}`;
}

/** Names belong to registered accounts; others have the beginning of their address. */
export function nameOf({ name, address }: Pick<ShortForm, "name" | "address">): string {
  return name || `${address.slice(0, 8)}…`;
}

/** The picture, or the first letter where there is none. */
export function face({ image, letter }: Pick<ShortForm, "image" | "letter">): Template {
  const address = pictureAddress(image);
  return address
    ? html`<img src="${address}" alt="" decoding="async" @error=${showInstead(() => letter)} />`
    : html`${letter}`;
}

/** Picture, name and a line below it, with what stands beside them. */
export function person(form: ShortForm, note: Content, aside: Content = nothing): Template {
  const href = authorHref(form);
  return html`
    <header class="person">
      <a class="avatar" href="${href}" tabindex="-1" aria-hidden="true">${face(form)}</a>
      <div class="person-text">
        <a class="person-name" href="${href}">
          <span>${nameOf(form)}</span>${form.real || form.dev ? icon("seal-check-fill") : nothing}
        </a>
        <span class="person-note">${note}</span>
      </div>
      ${aside}
    </header>
  `;
}
