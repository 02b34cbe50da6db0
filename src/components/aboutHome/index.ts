/** The product's own story, for visitors. */
import { parselink } from "../../base/peertube-link";
import { siteOf } from "../../frame/links";
import { nModule } from "../../frame/module";
import type { TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { facts, part, paragraphs, photograph, sayer, story, ticks, together } from "../../ui/landing";

export default nModule("aboutHome", { create: () => ({ getdata: () => ({}) }), index });

const SERVICES = [
  [1, 2, 3],
  [4, 5, 6],
  [7, 8, 9],
  [11, 13],
  [14, 15, 16, 17],
  [18, 19, 20, 21],
] as const;

const ALLOWED = "accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture";

function index({ app, e, state }: TemplateData<object, "aboutHome">): Template {
  const { localization, meta } = app;
  const [main, works, services, more] = ["MainBoard", "works", "aboutServices", "aboutNewBlock"].map((family) =>
    sayer(localization, family),
  );
  if (!main || !works || !services || !more) return html``;
  const { android, windows } = meta.applications?.ui ?? {};
  const store = android?.href;
  const installer = windows?.href ?? windows?.github?.page;
  return story(html`
    <section class="landing-hello">
      <div class="landing-words">
        <h1 class="landing-title">${main("")}</h1>
        <p class="landing-lead">${main(1)}</p>
        <div class="row">
          ${state === 1 ? nothing : html`<a class="button button-strong" href="registration">${e("signupmenu")}</a>`}
          <a class="button" href="index">${e("aboutOpen2")}</a>
        </div>
      </div>
      <div class="landing-screens">
        ${photograph("home", "screen-wide")}${photograph("write", "screen-first")}${photograph("answer", "screen-phone")}
      </div>
    </section>
    <section class="landing-facts">
      <h2 class="visually-hidden">${e("aboutus")}</h2>
      ${facts([
        { title: main(2), text: main(3) },
        { title: main(4), text: together(main, 5, 55) },
      ])}
      <div class="row">
        ${store ? html`<a class="button" href="${store}">${icon("fa-android")}${main(6)} ${main(7)}</a>` : nothing}
        ${installer ? html`<a class="button" href="${installer}">${icon("fa-windows")}${main(8)} Windows</a>` : nothing}
      </div>
    </section>
    <section class="landing-row">
      <div>
        <h2 class="landing-heading">${works("")}</h2>
        ${paragraphs(works, 1, 2, 3)}
      </div>
      ${photograph("article")}
    </section>
    <section class="landing-coin ink">
      <h2 class="landing-heading">${works(4)}</h2>
      ${ticks(works, 5, 6, 7)}
    </section>
    ${part(
      services(""),
      facts(SERVICES.map(([title, ...texts]) => ({ title: services(title), text: together(services, ...texts) }))),
    )}
    ${part(
      more(""),
      facts([
        { title: more(1), text: more(2) },
        { title: more(5), text: more(6) },
      ]),
    )}
    ${films(app, e("aboutShorts"))}
  `);
}

/** Films that play in the site's own page for films. */
function films({ meta, options }: TemplateData<object, "aboutHome">["app"], title: string): Content {
  const links = meta.landingVideos ?? [];
  if (links.length === 0) return nothing;
  const film = (link: string, place: number) => {
    const address = `${siteOf(options)}/embedVideo.php?${new URLSearchParams({ embed: "true", ...parselink(link) }).toString()}`;
    return html`<iframe
      src="${address}"
      title="${title}: ${place + 1}"
      width="320"
      height="180"
      style="max-width: 100%; border: 0"
      loading="lazy"
      allow="${ALLOWED}"
      allowfullscreen
    ></iframe>`;
  };
  return part(title, html`<div class="row">${links.map(film)}</div>`);
}
