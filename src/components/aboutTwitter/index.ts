/** For visitors who come from a site of short messages. */
import { nModule } from "../../frame/module";
import type { TemplateData } from "../../frame/screen";
import { html, type Template } from "../../ui/html";
import {
  comparison,
  earning,
  facts,
  hello,
  paragraphs,
  part,
  row,
  sayer,
  story,
  ticks,
  together,
} from "../../ui/landing";

export default nModule("aboutTwitter", { create: () => ({ getdata: () => ({}) }), index });

const ROWS = [3, 6, 9, 12, 15, 18, 21, 24, 27, 30, 33];

function index({ app: { localization } }: TemplateData<object, "aboutTwitter">): Template {
  const main = sayer(localization, "aboutMainBoard");
  const text = sayer(localization, "aboutTwitterMainDescriptionText");
  const column = sayer(localization, "aboutTwitterThreeColumn");
  const table = sayer(localization, "aboutTitterTable");
  const get = sayer(localization, "aboutTitterH3Section");
  const say = sayer(localization, "aboutTitterImgAndText");
  const earn = sayer(localization, "aboutTitterMainBoard");
  const steps = html`<ol>
    ${[9, 10, 11, 12, 13, 14].map((number) => html`<li>${say(number)}</li>`)}
  </ol>`;
  return story(html`
    ${hello(main(""), main(1), "write", html`<p>${together(text, 1, 2)}</p>`)}
    ${part(html`${text(3)} <mark>${text(4)}</mark>`, ticks(text, 5, 6, 7))}
    <section class="landing-three">
      <p>${together(column, 1, 2)}</p>
      <p>${together(column, 3, 4)}</p>
      <p>${column(5)}</p>
    </section>
    ${comparison(
      [table(1), table(2)],
      ROWS.map((first) => [table(first), table(first + 1), table(first + 2)]),
    )}
    ${part(
      get(1),
      facts([
        { title: get(2), text: get(3) },
        { title: get(4), text: get(5) },
      ]),
    )}
    ${row(
      say(1),
      html`<p><b>${say(2)}</b></p>
        ${paragraphs(say, 3, 4, 5)}`,
      "article",
    )}
    ${row(say(6), paragraphs(say, 7))} ${row(say(8), steps)}
    ${earning(earn(31), earn(32), earn(33), paragraphs(earn, 34, 35, 36, 37))}
  `);
}
