/** Words and addresses from strangers in a template, and words that change, for `html.test.ts`. */
import { markup } from "../../src/base/safe-html";
import { element, html, icon, joined, render } from "../../src/ui/html";

const hostile = `<img src=x onerror="document.title='broken'">`;
const script = "java\nscript:document.title='broken'";

const piece = (word: string) => html`<li title="${word}">${word}</li>`;

document.querySelector("#here")?.append(
  element(
    html`<div class="stack">
      <p id="text" title="${hostile}">${hostile}</p>
      <p id="markup">${markup`<b>Ours</b> and ${hostile}`}</p>
      <a id="script" class="button" href="${script}">Script</a>
      <a id="half" class="button" href="${"javascript"}:alert(1)">Half</a>
      <a id="post" class="button" href="${"post"}?s=1">Post</a>
      <a id="site" class="button" href="${"https://example.org/a"}">${icon("bell")} Site</a>
      <ul id="pieces">
        ${joined(["one", hostile, "three"].map(piece))}
      </ul>
    </div>`,
  ),
);

const left = document.createElement("button");
left.id = "left";
document.querySelector("#here")?.append(left);
const steps = ["3", "2", html`<b>no</b>`];
const draw = () => render(html`${steps.shift()} left`, left);
left.addEventListener("click", draw);
draw();
