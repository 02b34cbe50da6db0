/**
 * Everything that an author has written, as a table of contents, and single posts with arrows to their neighbours in
 * it.
 */
import { shortened } from "../../base/text";
import type { Translate } from "../../localization/texts";
import { tenths } from "../../page/tenths";
import type { ContentGroup } from "../../platform/feeds/contents.service";
import { html, icon, nothing, type Template } from "../../ui/html";

/** Where its links lead: to the feed that begins with a post, and to a post by itself. */
export interface MaterialLinks {
  feedFrom(txid: string): string;
  post(txid: string): string;
  readonly all: string;
}

interface Host {
  readonly e: Translate;
  readonly links: MaterialLinks;
}

const LONGEST = 200;

export function contentsList(
  groups: readonly ContentGroup[],
  { links, e, material }: Host & { readonly material: string },
): Template {
  // A caption that still has markup in it may have been cut off anywhere, so it isn't listed
  const isWhole = ({ caption }: { readonly caption: string }) => caption !== "" && !/<|&lt;/.test(caption);
  const shown = groups.map(({ g, items }) => ({ g, items: items.filter(isWhole) }));
  return html`
    ${shown.map(({ g, items }) =>
      items.length > 0
        ? html`
            <section class="card stack author-contents" style="--gap: var(--space-2)">
              <h2 class="section-title">${g.key === "art" ? e("longreads") : e("uposts")}</h2>
              <ul class="list">
                ${items.map(
                  ({ txid, caption, score }) => html`
                    <li>
                      <a
                        class="list-row"
                        href="${links.feedFrom(txid)}"
                        handler
                        aria-current="${txid === material ? "true" : nothing}"
                      >
                        <span class="author-material" dir="auto">${shortened(caption, LONGEST)}</span>
                        ${score > 0 ? html`<span class="note row number" style="--gap: var(--space-1)">${tenths(score)} ${icon("star-fill", "small")}</span>` : nothing}
                      </a>
                    </li>
                  `,
                )}
              </ul>
            </section>
          `
        : nothing,
    )}
  `;
}

export function postWithArrows(txid: string, ids: readonly string[], { links, e }: Host): Template {
  const place = ids.indexOf(txid);
  const arrow = (id: string | undefined, name: "caret-left" | "caret-right", label: string) =>
    id === undefined
      ? nothing
      : html`<a class="icon-button" href="${links.post(id)}" handler aria-label="${label}">${icon(name)}</a>`;
  const bar = () => html`
    <nav class="card row author-arrows" aria-label="${e("authorContents")}">
      <a class="button button-plain button-small" href="${links.all}" handler>${e("uposts")}</a>
      <span class="row push">
        ${arrow(ids[place - 1], "caret-left", e("back"))}
        <span class="number">${e("postOf", { number: place + 1, all: ids.length })}</span>
        ${arrow(ids[place + 1], "caret-right", e("next"))}
      </span>
    </nav>
  `;
  return html`<div class="stack">
    ${bar()}
    <div class="author-post"></div>
    ${bar()}
  </div>`;
}
