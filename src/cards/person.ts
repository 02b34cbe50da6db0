/** People as lists and cards show them. */
import type { Application } from "../frame/application";
import type { Translate } from "../localization/texts";
import type { ShortForm } from "../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import { showInstead } from "../ui/pictures";
import { allowedPicture } from "./allowed-picture";

/** Holds the place of a name that isn't known yet: as high as a name, and about as wide. */
const NO_NAME = "\u00a0".repeat(24);

const MARKS = {
  dev: { sign: "seal-code-fill", label: "stpdev" },
  real: { sign: "seal-check-fill", label: "stpreal" },
  moderator: { sign: "seal-crown-fill", label: "stpmoderator" },
  shark: { sign: "seal-flag-fill", label: "stpshark" },
} as const;

export interface MarkHost {
  readonly app: Pick<Application, "sdk">;
  readonly e: Translate;
}

/** A name that can stand in a link is the author's page by itself. */
export function authorHref({ address, clname = "" }: Pick<ShortForm, "address"> & Partial<ShortForm>): string {
  return clname ? encodeURIComponent(clname.toLowerCase()) : `authorn?address=${encodeURIComponent(address)}`;
}

/** Names belong to registered accounts; others have the beginning of their address. Before anybody knows, there is neither. */
export function nameOf({ name, address, awaited }: Pick<ShortForm, "name" | "address"> & Partial<ShortForm>): string {
  return name || `${awaited ? "" : address.slice(0, 8)}…`;
}

/**
 * A sign for the kind of account, as far as that has been loaded anyway; nothing for most. `dev`: notices that were
 * kept say by themselves who is a developer.
 */
export function markUser(
  { address, dev }: Pick<ShortForm, "address"> & Partial<ShortForm>,
  { app, e }: MarkHost,
): Content {
  const type = dev ? "dev" : app.sdk.user.type(address);
  if (!type) return nothing;
  const { sign, label } = MARKS[type];
  return html`<span class="user-mark" role="img" aria-label="${e(label)}" title="${e(label)}">${icon(sign)}</span>`;
}

/** The picture, or the first letter where there is none. */
export function face({ image, letter, awaited }: Pick<ShortForm, "image" | "letter"> & Partial<ShortForm>): Content {
  if (awaited) return nothing;
  const address = allowedPicture(image);
  // Hidden from screen readers: the name stands beside it
  const instead = () => Object.assign(document.createElement("span"), { ariaHidden: "true", textContent: letter });
  return address
    ? html`<img src="${address}" alt="" decoding="async" @error=${showInstead(instead)} />`
    : html`<span aria-hidden="true">${letter}</span>`;
}

/** Picture, name and a line below it, with what stands beside them. A name that is on its way has its room already. */
export function person(form: ShortForm, host: MarkHost, note: Content, aside: Content = nothing): Template {
  const href = authorHref(form);
  const name = form.awaited ? html`<span class="skeleton">${NO_NAME}</span>` : html`<span>${nameOf(form)}</span>`;
  return html`
    <header class="person">
      <a class="avatar" href="${href}" tabindex="-1" aria-hidden="true">${face(form)}</a>
      <div class="person-text">
        <a class="person-name" href="${href}" aria-label="${form.awaited ? form.address.slice(0, 8) : nothing}"
          >${name}${markUser(form, host)}</a
        >
        <span class="person-note">${note}</span>
      </div>
      ${aside}
    </header>
  `;
}
