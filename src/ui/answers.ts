/** Groups of questions whose answers open. */
import type { Question, QuestionGroup } from "../localization/questions";
import { html, icon, nothing, type Content, type Template } from "./html";
import "./kit/answers.css";

/**
 * Pictures of the places in the application that answers speak of. Each is named by its question;
 * `scripts/photographs.mjs` makes them.
 */
const photographs: Readonly<Record<string, string>> = import.meta.glob("./screens/answers/*.webp", {
  eager: true,
  query: "?url",
  import: "default",
});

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
                <div class="answer-text">${one.a}${photograph(one)}${more?.(one) ?? nothing}</div>
              </details>
            `,
          )}
        </div>
      </section>
    `,
  );
}

/** The picture for an answer. The words above it say all that it shows, so it needs none of its own. */
function photograph({ id }: Question): Content {
  const address = photographs[`./screens/answers/${answerId(id)}.webp`];
  return address ? html`<img src="${address}" alt="" width="360" height="200" loading="lazy" />` : nothing;
}
