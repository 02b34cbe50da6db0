/** The help centre's pages that consist only of words. */
import type { Documents } from "../../localization/documents";
import type { Translate } from "../../localization/texts";
import type { SafeHtml } from "../../base/safe-html";
import { html, icon, type Template } from "../../ui/html";

export const curation = (e: Translate): Template => html`
  <h2>${e("e14074")}</h2>
  <p>${e("e14075")}</p>
  <h2>${e("e14076")}</h2>
  ${e("e14077")}
`;

export const differents = (e: Translate): Template => html`
  <h2>${e("e14078")}</h2>
  <h3>${e("e14079")}</h3>
  <ul>
    ${(["e14080", "e14081", "e14082"] as const).map((key) => html`<li>${e(key)}</li>`)}
  </ul>
  <h3>${e("e14083")}</h3>
  <ul>
    ${(["e14084", "e14085", "e14086"] as const).map((key) => html`<li>${e(key)}</li>`)}
  </ul>
  <h2>${e("e14087")}</h2>
  <p>${e("e14088")} ${e("e14089")}</p>
  ${(
    [
      ["e14090", "e14091"],
      ["e14092", "e14093"],
      ["e14094", "e14095"],
      ["e14096", "e14097"],
      ["e14098", "e14099"],
    ] as const
  ).map(
    ([question, answer]) =>
      html`<h3>${e(question)}</h3>
        <p>${e(answer)}</p>`,
  )}
`;

export const racism = ({ title, text }: { readonly title: string; readonly text: SafeHtml }): Template => html`
  <h2>${title}</h2>
  ${text}
`;

export const roadmap = (e: Translate, { entries }: Documents["roadmap"]): Template => html`
  <h2>${e("e14103")}</h2>
  <ol class="roadmap">
    ${entries.map(
      ({ d, n, r }) => html`
        <li>
          <span class="roadmap-sign" aria-label="${e(r ? "helpReached" : "helpPlanned")}" role="img">
            ${r ? icon("check") : ""}
          </span>
          <span><span class="note">${d}</span><br />${n}</span>
        </li>
      `,
    )}
  </ol>
`;
