/** Beside an author's posts on a wide page: their collections, and some of the people they have to do with. */
import { authorHref, face, nameOf } from "../../cards/person";
import { html, nothing, type Template } from "../../ui/html";
import type { People } from "./frames";
import type { All } from "./templates";
import { writersFor } from "./writers";

/** Some people of a list, and how many there are in all. */
export interface Acquaintances {
  readonly list: Exclude<People, "blocking">;
  readonly some: readonly string[];
  readonly count: number;
}

export function beside(data: All): Template {
  const { shown, e } = data;
  const { isMine, people, canSeeCollections, deeds } = shown;
  return html`
    ${canSeeCollections ? html`<div class="author-collections"></div>` : nothing}
    ${people.map((group) => (group.some.length > 0 ? faces(group, data) : nothing))}
    ${
      isMine
        ? html`<button class="text-button author-more" @click=${() => void deeds.people("blocking")}>
            ${e("showblockedusers")}
          </button>`
        : nothing
    }
  `;
}

function faces({ list, some, count }: Acquaintances, { shown, e, zsdk, app }: All): Template {
  const number = writersFor(app.localization.tag).whole.format(count);
  return html`
    <section class="stack" style="--gap: var(--space-3)">
      <h2 class="section-title">
        ${e(list)}
        <button
          class="text-button reach"
          aria-label="${number}, ${e("labelled", { label: e("showall"), value: e(list) })}"
          @click=${() => void shown.deeds.people(list)}
        >
          ${number}
        </button>
      </h2>
      <div class="author-faces">
        ${some.map((address) => {
          const form = zsdk.userInfo.getShortForm(address);
          const name = nameOf(form);
          return html`<a class="avatar" href="${authorHref(form)}" aria-label="${name}" title="${name}"
            >${face(form)}</a
          >`;
        })}
      </div>
    </section>
  `;
}
