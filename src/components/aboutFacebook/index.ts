/** For visitors who come from a site for friends. */
import { nModule } from "../../frame/module";
import type { TemplateData } from "../../frame/screen";
import { html, type Template } from "../../ui/html";
import { comparison, earning, facts, hello, paragraphs, part, row, sayer, story } from "../../ui/landing";

export default nModule("aboutFacebook", { create: () => ({ getdata: () => ({}) }), index });

const ROWS = [2, 5, 8, 11, 14, 17, 20, 23, 29, 32, 35];

function index({ app: { localization } }: TemplateData<object, "aboutFacebook">): Template {
  const main = sayer(localization, "aboutFbMainBoard");
  const quote = sayer(localization, "aboutFbMainDesc");
  const table = sayer(localization, "aboutFbTable");
  const get = sayer(localization, "aboutFbH3Section");
  const say = sayer(localization, "aboutFbImgAndText");
  const steps = html`<ol>
    ${[7, 8, 9, 10, 11, 12].map((number) => html`<li>${say(number)}</li>`)}
  </ol>`;
  return story(html`
    ${hello(main(""), main(1), "answer")}
    <blockquote class="landing-quote">
      ${quote("")} ${quote(1)}
      <footer>${quote(2)}</footer>
    </blockquote>
    ${comparison(
      [table(""), table(1)],
      ROWS.map((first) => [table(first), table(first + 1), table(first + 2)]),
    )}
    ${part(
      get(""),
      facts([
        { title: get(1), text: get(2) },
        { title: get(3), text: get(4) },
      ]),
    )}
    ${row(say(""), paragraphs(say, 2, 3), "home")} ${row(say(4), paragraphs(say, 5))} ${row(say(6), steps)}
    ${earning(main(3), main(31), main(32), paragraphs(main, 33, 34, 35))}
  `);
}
