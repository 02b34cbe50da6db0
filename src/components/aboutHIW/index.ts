/** How the network works, for visitors who want to know. */
import { nModule } from "../../frame/module";
import type { TemplateData } from "../../frame/screen";
import { html, type Template } from "../../ui/html";
import { comparison, hello, paragraphs, part, row, sayer, story, together } from "../../ui/landing";

export default nModule("aboutHIW", { create: () => ({ getdata: () => ({}) }), index });

function index({ app: { localization } }: TemplateData<object, "aboutHIW">): Template {
  const main = sayer(localization, "aboutHowItWMainBoard");
  const say = sayer(localization, "aboutHowItWImgAndText");
  const table = sayer(localization, "HIVTable");
  const steps = html`<ol>
    ${[27, 28, 29, 291].map((number) => html`<li>${say(number)}</li>`)}
  </ol>`;
  return story(html`
    ${hello(main(""), together(main, 1, 2), "home", html`<p>${sayer(localization, "aboutHowItWMD")("")}</p>`)}
    ${row(
      say(""),
      html`<h3>${say(1)}</h3>
        ${paragraphs(say, 2, 3, 4, 5, 6)}`,
      "article",
    )}
    ${part(
      say(7),
      html`<div class="landing-three">
        ${[
          [8, 9, 10, 11],
          [12, 13],
          [14, 15],
        ].map((numbers) => html`<p>${together(say, ...numbers)}</p>`)}
      </div>`,
    )}
    ${row(
      say(16),
      html`<h3>${say(17)}</h3>
        ${paragraphs(say, 18)}
        <p><b>${say(19)}</b></p>
        ${paragraphs(say, 20)}`,
      "answer",
      true,
    )}
    ${row(
      together(say, 23, 24),
      html`<h3>${say(25)}</h3>
        ${paragraphs(say, 26)}${steps}${paragraphs(say, 30)}
        <p><b>${say(31)}</b></p>`,
      "write",
    )}
    ${part(say(51), paragraphs(say, 52))}
    ${comparison(
      [1, 2, 3].map(table),
      [4, 8, 12, 16, 20].map((first) => [0, 1, 2, 3].map((more) => table(first + more))),
      html`<p class="note">${table(24)}</p>`,
    )}
  `);
}
