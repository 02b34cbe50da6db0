/**
 * Questions and answers in groups, with the list of the groups beside them. It stands alone, in the help centre and in
 * the landing.
 */
import { decodeEntities } from "../../base/html-preview";
import { trimHtml } from "../../base/markup-edits";
import { markup } from "../../base/safe-html";
import { nModule } from "../../frame/module";
import { siteOf } from "../../frame/links";
import type { Parameters } from "../../frame/href";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Question, QuestionGroup } from "../../localization/questions";
import { QUOTED } from "../../payloads/shown";
import { rifticker } from "../../page/ticker";
import { answerId, answers } from "../../ui/answers";
import { html, icon, nothing, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { showPresentWay } from "../../ui/present-way";
import "../../ui/kit/guide.css";

declare module "../../frame/load-record" {
  interface ScreenData {
    faq: {
      /** The question that stands open; else the address names it. */
      readonly question?: string | undefined;
    };
  }
}

interface Data {
  readonly isPage: boolean;
  readonly groups: readonly QuestionGroup[];
  /** The group that is being read. */
  readonly current: string;
  readonly share: (question: Question) => void;
  readonly again: () => void;
}

/** Milliseconds until pictures and letters have their places. */
const SETTLED = 300;
/** Pixels from the window's top. A link from the list brings its group a little above this line. */
const ARRIVAL = 200;

export default nModule("faq", { create: (screen) => new Questions(screen), index });

class Questions {
  readonly #screen: Screen<"faq">;
  #data: Data;
  #el: HTMLElement | undefined;

  constructor(screen: Screen<"faq">) {
    this.#screen = screen;
    this.#data = {
      isPage: false,
      groups: [],
      current: "",
      share: (question) => this.#share(question),
      again: () => void screen.restart(),
    };
  }

  async getdata({ stands }: OpeningOf<"faq">): Promise<Data> {
    const { sdk } = this.#screen;
    const [first, ...others] = await sdk.faqLangs.get();
    const groups = first ? [{ ...first, group: this.#withAndroid(first.group) }, ...others] : [];
    this.#data = { ...this.#data, groups, current: first?.id ?? "", isPage: stands === "page" };
    return this.#data;
  }

  /**
   * Adds the question about the Android application. People who read this in the phone's application have that already.
   */
  #withAndroid(questions: readonly Question[]): readonly Question[] {
    const { app, e } = this.#screen;
    const address = app.meta.applications?.ui?.["android"]?.href;
    if (app.shell.kind === "phone" || !address) return questions;
    const a = markup`<p><a href="${address}">${address}</a> ${e("e14110")}</p>`;
    return questions.toSpliced(1, 0, { id: "downloadandroid", q: e("e14109"), a });
  }

  init({ draw, el, essenseData, parameters, scope, stands }: Started<"faq", Data>): void {
    this.#el = el;
    const asked = essenseData.question ?? (stands === "page" ? parameters["id"] : undefined);
    if (asked) scope.timeout(() => this.#open(asked), SETTLED);
    const read = new Set<string>();
    const eyes = new IntersectionObserver(
      (looks) => {
        for (const { target, isIntersecting } of looks) read[isIntersecting ? "add" : "delete"](target.id);
        const current = this.#data.groups.find(({ id }) => read.has(id))?.id;
        if (!current || current === this.#data.current) return;
        this.#data = { ...this.#data, current };
        draw(this.#data);
        rifticker.add(() => showPresentWay(el.querySelector(".guide-list")));
      },
      // A group counts as the one that is read when it reaches the middle half of the window. In low windows that begins
      // above the place where links bring their group, and the group before would count
      { rootMargin: `${-Math.max(innerHeight / 4, ARRIVAL)}px 0px -25%` },
    );
    for (const group of el.querySelectorAll(".answers")) eyes.observe(group);
    scope.own(() => eyes.disconnect());
  }

  parametersHandler({ id }: Parameters): void {
    if (id) this.#open(id);
  }

  /** Opens the answer that a link names. Some services write the blanks in a link as a plus. */
  #open(question: string): void {
    const answer = this.#el?.querySelector<HTMLDetailsElement>(
      `#${CSS.escape(answerId(question.replaceAll("+", " ")))}`,
    );
    if (!answer) return;
    answer.open = true;
    answer.scrollIntoView();
  }

  #share({ id, q, a }: Question): void {
    const { app, e, nav } = this.#screen;
    const text = decodeEntities(a).trim();
    const sharing = {
      title: q,
      html: { body: String(a), preview: String(trimHtml(a, QUOTED.html)) },
      text: { body: text, preview: decodeEntities(trimHtml(markup`${text}`, QUOTED.html)) },
    };
    const url = `${siteOf(app.options)}/help?page=faq&id=${encodeURIComponent(id)}`;
    const essenseData = { url, sharing, caption: e("faqShare") };
    void nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }).catch(() => {});
  }
}

function index({ again, current, e, groups, isPage, share }: TemplateData<Data, "faq">): Template {
  if (groups.length === 0) return notReached(e, again);
  const list = html`
    <div class="guide">
      <div class="guide-columns">
        <nav class="guide-list" aria-label="${e("faqGroups")}">
          ${groups.map(
            ({ id, name }) => html`
              <a
                class="side-link"
                href="#${id}"
                aria-current="${id === current ? "true" : nothing}"
                @click=${(event: Event) => show(event, id)}
              >
                <span>${name}</span>
              </a>
            `,
          )}
        </nav>
        <div class="guide-text">
          ${isPage ? html`<h1 class="page-title">${e("faqTitle")}</h1>` : nothing}
          ${answers(
            groups,
            (question) => html`
              <button class="button button-small" @click=${() => share(question)}>
                ${icon("share-fat")}${e("e14108")}
              </button>
            `,
          )}
        </div>
      </div>
    </div>
  `;
  return isPage ? html`<div class="columns"><div class="column-main column-wide">${list}</div></div>` : list;
}

function show(event: Event, group: string): void {
  event.preventDefault();
  document.getElementById(group)?.scrollIntoView();
}
