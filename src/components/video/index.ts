/** Presents the network with one film, and takes the addresses of people who want its news. */
import { urlextended } from "../../base/server-address";
import { outsideFrame } from "../../cards/outside-frame";
import { PLAYERS } from "../../cards/outside-player";
import { nModule, notShown } from "../../frame/module";
import { siteOf } from "../../frame/links";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Presentation } from "../../page/configuration";
import { offerFocus } from "../../ui/focus";
import { Form } from "../../ui/forms/form";
import { line } from "../../ui/forms/text-fields";
import { element, html, icon, type Template } from "../../ui/html";
import { draw as drawInto } from "../../ui/insert";
import "./index.css";

interface Data {
  readonly site: string;
  /** Asks for the visitor's address; missing if nothing here takes letters. */
  readonly join: (() => void) | undefined;
}

/** Addresses as the service for letters takes them. */
const EMAIL = /^[\w.-]+@[\w.-]+\.[A-Za-z]{2,4}$/;
const LIVE = "https://stream.brighteon.com/embed/";

export default nModule("video", { create: (screen) => new PresentationPage(screen), index });

class PresentationPage {
  readonly #screen: Screen<"video">;

  constructor(screen: Screen<"video">) {
    this.#screen = screen;
  }

  async getdata({ parameters }: OpeningOf<"video">): Promise<Data> {
    const { app, nav } = this.#screen;
    const { letters, presentation } = app.meta;
    if (!presentation || (parameters["v"] ?? presentation.id) !== presentation.id) {
      await nav.api.load({ id: "page404", href: "page404", history: true }).catch(() => {});
      throw notShown();
    }
    return { site: siteOf(app.options), join: letters ? () => this.#join() : undefined };
  }

  init({ el }: Started<"video", Data>): void {
    const { presentation } = this.#screen.app.meta;
    const place = el.querySelector(".presentation");
    if (!presentation || !place) return;
    const frame = outsideFrame(addressOf(presentation));
    frame.title = this.#screen.e("presentation_film");
    place.replaceChildren(frame);
  }

  #join(): void {
    const { e, sdk, widgets } = this.#screen;
    const place = element(html`<div class="stack"></div>`);
    let problem = "";
    const show = () =>
      drawInto(
        place,
        html`${form.draw()}
        ${problem ? html`<p class="field-error" role="alert">${icon("warning-circle")}${problem}</p>` : ""}`,
      );
    const isWrong = (email: string) => (EMAIL.test(email) ? undefined : () => e("fieldEmail"));
    const form = new Form(
      e,
      () => ({
        name: line({ label: e("presentation_name"), required: true, autocomplete: "name" }),
        email: line(
          { label: e("shareviagroupemail"), required: true, autocomplete: "email" },
          { type: "email", wrong: isWrong },
        ),
      }),
      { draw: () => show() },
    );
    show();
    widgets.dialog({
      class: "one joinbeta",
      header: e("presentation_join"),
      html: place,
      btn1text: e("presentation_send"),
      btn2text: e("ucancel"),
      wrap: true,
      clbk: () => offerFocus(form.control("name")),
      success: async () => {
        const written = form.check();
        if (!written) return false;
        try {
          await sdk.letters.send("viewer", written);
        } catch {
          problem = e("presentation_failed");
          show();
          return false;
        }
        const words = e("presentation_joined", written.email);
        widgets.dialog({ class: "one joinbeta", html: words, btn1text: e("okay") });
        return true;
      },
      fail: () => true,
    });
  }
}

/** The address of a film, as each site offers its films to others. */
function addressOf({ id, server = "", source = "youtube" }: Presentation): string {
  const film = encodeURIComponent(id);
  switch (source) {
    case "youtube":
      return `${PLAYERS["youtube"]}${film}?rel=0&autoplay=1`;
    case "vimeo":
      return `${PLAYERS["vimeo"]}${film}?title=0&byline=0&portrait=0`;
    case "bitchute":
      return `${PLAYERS["bitchute"]}${film}/`;
    case "peertube":
      return `${urlextended(server).current}/videos/embed/${film}/`;
    case "brighteon":
      return `${PLAYERS["brighteon"]}${film}`;
    case "stream.brighteon":
      return LIVE + film;
  }
}

function index({ e, join, site }: TemplateData<Data, "video">): Template {
  return html`
    <div class="stack">
      <div class="presentation"></div>
      <h1 class="page-title">${e("presentation_title")}</h1>
      <p>${e("presentation_words", site)}</p>
      <div class="row">
        <a class="button button-strong" href="registration">${e("createnew")}</a>
        ${join ? html`<button class="button joinbeta" @click=${join}>${icon("bell")}${e("presentation_join")}</button>` : ""}
      </div>
    </div>
  `;
}
