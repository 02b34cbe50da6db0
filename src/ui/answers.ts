/** Groups of questions whose answers open. */
import type { QuestionGroup } from "../localization/questions";
import { html, icon, nothing, type Template } from "./html";
import "./kit/answers.css";

export function answers(groups: readonly QuestionGroup[]): readonly Template[] {
  return groups.map(
    ({ group, id, name }) => html`
      <section class="answers" id="${id}">
        <h2>${name}</h2>
        <div class="card">
          ${group.map(
            (one) => html`
              <details class="answer" id="${one.id}">
                <summary>${one.q}${icon("caret-down")}</summary>
                <div class="answer-text">
                  ${one.a}${one.img ? html`<img src="${one.img}" alt="" loading="lazy" />` : nothing}
                </div>
              </details>
            `,
          )}
        </div>
      </section>
    `,
  );
}
