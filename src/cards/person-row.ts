/** One of a list of people. */
import type { ShortForm } from "../records/profiles";
import { html, nothing, type Content, type Template } from "../ui/html";
import { authorHref, face, markUser, nameOf, type MarkHost } from "./person";

export interface RowOptions {
  /** At the row's end: buttons, a score. */
  readonly beside?: Content;
  /** Where the person stands in a list of which only a part is in the page. */
  readonly number?: number;
  readonly of?: number;
}

/** One of a list of people (`role="list"`). Under a thumb the name opens the small card, elsewhere the author's page. */
export function personRow(form: ShortForm, host: MarkHost, note: Content, options: RowOptions = {}): Template {
  const { beside = nothing, number, of } = options;
  const href = authorHref(form);
  const card = JSON.stringify({ id: "channel", essenseData: { id: form.address, openprofilebutton: true } });
  return html`
    <div class="list-row" role="listitem" aria-posinset="${number ?? nothing}" aria-setsize="${of ?? nothing}">
      <a class="avatar" href="${href}" mobilepreview="${card}" tabindex="-1" aria-hidden="true">${face(form)}</a>
      <div class="person-text">
        <a class="person-name" href="${href}" mobilepreview="${card}">
          <span>${nameOf(form)}</span>${markUser(form, host)}
        </a>
        <span class="person-note">${note}</span>
      </div>
      ${beside}
    </div>
  `;
}
