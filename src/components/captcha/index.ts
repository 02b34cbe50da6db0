/** A captcha that a proxy wants solved before it gives first coins: a word to read, or a picture to put together first. */
import { codeOf } from "../../base/coded-error";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Scope } from "../../base/scope";
import { rifticker } from "../../page/ticker";
import { HexCaptcha } from "../../ui/hex-captcha";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { superXSS, type AllowList } from "../../ui/sanitise";
import type { WindowDescriptor } from "../../ui/widgets";
import type { Captcha, CaptchaQuestion } from "./options";
import "../../ui/kit/fields.css";
import "./index.css";

interface Data {
  readonly why: string;
  readonly task: string;
  readonly picture: Content;
  readonly words: string;
  readonly problem: string;
  readonly isBusy: boolean;
  readonly on: { type(event: Event): void; answer(event: Event): void; refresh(): void };
}

const ANSWER = /^[a-z\d]{4,}$/i;
/** What a drawing of letters consists of. Pictures in it may only be part of the text itself. */
const DRAWING: AllowList = Object.fromEntries(
  "svg g path rect line circle ellipse polygon polyline text tspan img".split(" ").map((tag) => [
    tag,
    `d x y x1 y1 x2 y2 cx cy r rx ry dx dy points width height viewbox viewBox fill fill-opacity fill-rule stroke stroke-width
     stroke-linecap opacity transform font-family font-size font-weight text-anchor rotate xmlns alt src`.split(/\s+/),
  ]),
);

export default nModule("captcha", { create: (screen) => new CaptchaWindow(screen), index });

class CaptchaWindow {
  readonly #screen: Screen<"captcha">;
  #question: CaptchaQuestion | undefined;
  #captcha: Captcha | undefined;
  #board: HexCaptcha | undefined;
  #boardScope: Scope | undefined;
  #words = "";
  #problem = "";
  #isBusy = false;
  #draw = () => {};

  constructor(screen: Screen<"captcha">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("captchaTitle"), noButtons: true };
  }

  getdata({ essenseData }: OpeningOf<"captcha">): Data {
    this.#question = essenseData as CaptchaQuestion;
    this.#take(this.#question.captcha);
    return this.#data;
  }

  init({ el, draw, scope }: Started<"captcha", Data>): void {
    this.#draw = () => {
      draw(this.#data);
      rifticker.add(() => this.#show(el, scope));
    };
    this.#show(el, scope);
  }

  #take(captcha: Captcha): void {
    this.#captcha = captcha;
    this.#board = undefined;
    this.#boardScope?.close();
    this.#words = "";
  }

  #show(el: HTMLElement, scope: Scope): void {
    const captcha = this.#captcha;
    const holder = el.querySelector<HTMLElement>(".captcha-board");
    if (!holder || this.#board || !captcha || !("frames" in captcha)) return;
    this.#boardScope = scope.child();
    const label = (tile: number) => this.#screen.e("captchaTile", tile);
    this.#board = new HexCaptcha({ holder, label, data: captcha }, this.#boardScope);
  }

  get #data(): Data {
    const { e } = this.#screen;
    const captcha = this.#captcha;
    const reason = this.#question?.reason;
    const drawing = captcha && "img" in captcha ? superXSS(captcha.img, DRAWING) : nothing;
    return {
      why: reason ? e(`actions_reason_${reason}`) : "",
      task: e(drawing === nothing ? "e13109h" : "e13109"),
      picture:
        drawing === nothing
          ? html`<div class="captcha-board"></div>`
          : html`<div class="captcha-word">${drawing}</div>`,
      words: this.#words,
      problem: this.#problem,
      isBusy: this.#isBusy,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    type: ({ currentTarget }) => {
      this.#words = (currentTarget as HTMLInputElement).value.trim();
      this.#problem = "";
      this.#draw();
    },
    answer: (event) => {
      event.preventDefault();
      if (ANSWER.test(this.#words) && !this.#isBusy) void this.#work(() => this.#answer());
    },
    refresh: () => void this.#work(() => this.#refresh()),
  };

  async #work(work: () => Promise<void>): Promise<void> {
    this.#isBusy = true;
    this.#problem = "";
    this.#draw();
    await work();
    this.#isBusy = false;
    this.#draw();
  }

  async #answer(): Promise<void> {
    const { answer, e, sdk, widgets } = this.#screen;
    const options = this.#question?.proxyOptions ?? {};
    const angles = this.#captcha && "frames" in this.#captcha ? (this.#board?.angles ?? []) : null;
    try {
      const solved = await sdk.captcha.make(this.#words, angles, options);
      if (!solved.done) return;
      answer(solved);
      widgets.successCheck();
    } catch (error) {
      const code = codeOf(error);
      this.#problem = e(code === "captchanotequal_angles" ? code : "e13118");
      // Too many tries: this one is used up
      if (code === "captchashots") await this.#refresh();
    }
  }

  async #refresh(): Promise<void> {
    try {
      const captcha = await this.#question?.getcapcha();
      if (captcha) this.#take(captcha);
    } catch {
      this.#problem = this.#screen.e("e13230");
    }
  }
}

function index({ why, task, picture, words, problem, isBusy, on, e }: TemplateData<Data, "captcha">): Template {
  return html`
    <form class="stack captcha-form" method="dialog" @submit=${on.answer}>
      ${why ? html`<p>${why}</p>` : nothing}
      <p class="note">${task}</p>
      ${picture}
      <div class="field">
        <span class="input">
          <input
            aria-label="${e("e13110")}"
            placeholder="${e("e13110")}"
            autocomplete="off"
            autocapitalize="none"
            .value=${words}
            aria-invalid="${problem ? "true" : nothing}"
            @input=${on.type}
          />
          <button
            type="button"
            class="icon-button"
            aria-label="${e("refresh")}"
            ?disabled=${isBusy}
            @click=${on.refresh}
          >
            ${icon("arrows-clockwise")}
          </button>
        </span>
        ${problem ? html`<span class="field-error" role="alert">${icon("warning-circle")}${problem}</span>` : nothing}
      </div>
      <button class="button button-strong button-wide" ?disabled=${isBusy || !ANSWER.test(words)}>${e("next")}</button>
    </form>
  `;
}
