/** Groups of questions whose answers open. */
import type { Question, QuestionGroup } from "../localization/questions";
import { html, icon, nothing, type Template } from "./html";
import "./kit/answers.css";

/** Some questions are named with blanks, which elements can't be. */
export const answerId = (question: string): string => question.replaceAll(" ", "-");

/** `more` stands below each answer. */
export function answers(
  groups: readonly QuestionGroup[],
  more?: (question: Question) => Template,
): readonly Template[] {
  return groups.map(
    ({ group, id, name }) => html`
      <section class="answers" id="${id}">
        <h2>${name}</h2>
        <div class="card">
          ${group.map(
            (one) => html`
              <details class="answer" id="${answerId(one.id)}">
                <summary>${one.q}${icon("caret-down")}</summary>
                <div class="answer-text">
                  ${one.a}${one.img ? html`<img src="${one.img}" alt="" loading="lazy" />` : nothing}${more?.(one) ?? nothing}
                </div>
              </details>
            `,
          )}
        </div>
      </section>
    `,
  );
}
