/** For visitors who come from a site for videos. */
import { nModule } from "../../frame/module";
import type { TemplateData } from "../../frame/screen";
import { html, type Template } from "../../ui/html";
import {
  comparison,
  earning,
  hello,
  paragraphs,
  part,
  row,
  sayer,
  stop,
  story,
  ticks,
  together,
} from "../../ui/landing";

export default nModule("aboutYoutube", { create: () => ({ getdata: () => ({}) }), index });

const COLUMNS = [
  [1, 2, 3, 4, 5],
  [6, 7, 8, 9],
  [10, 11, 12],
] as const;

function index({ app: { localization, meta } }: TemplateData<object, "aboutYoutube">): Template {
  const main = sayer(localization, "aboutYoutubeMainDescription");
  const column = sayer(localization, "aboutYoutubeThreeColumn");
  const say = sayer(localization, "aboutYoutubeImgAndText");
  const second = sayer(localization, "aboutYoutubeSecondBoard");
  const third = sayer(localization, "aboutYoutubeThirdBoard");
  // Each row has a question and two answers, numbered one after the other. The fourth lacks its first answer, and takes
  // that of the third
  const rows = [1, 4, 7, 10, 12, 15, 18, 21].map((first) =>
    first === 10
      ? [third(10), html`${third(8)}${stop(third(8))}`, third(11)]
      : [third(first), third(first + 1), third(first + 2)],
  );
  return story(html`
    ${hello(second(1), together(main, 1, 2), "films")}
    ${part(html`${main(3)} <mark>${main(4)}</mark>`, ticks(main, 5, 6, 7))}
    <section class="landing-three">${COLUMNS.map((numbers) => html`<p>${together(column, ...numbers)}</p>`)}</section>
    ${part(sayer(localization, "aboutYoutubeH3Section")(""), comparison(["YouTube", meta.displayName], rows))}
    ${row(say(1), paragraphs(say, 2, 3), "write")} ${row(say(4), paragraphs(say, 5, 6))}
    ${row(say(7), paragraphs(say, 8), "wallet", true)} ${row(say(14), paragraphs(say, 15))}
    ${row(say(16), paragraphs(say, 17))} ${part(second(1), ticks(second, 2, 3, 4, 5, 6, 7, 8, 9))}
    ${earning(third(25), third(26), third(27), paragraphs(third, 28, 30, 31))}
  `);
}
