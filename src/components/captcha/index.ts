/**
 * A captcha that a proxy wants solved before it gives first coins: a word to read, or a picture to put together first.
 */
import { codeOf } from "../../base/coded-error";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Scope } from "../../base/scope";
import { rifticker } from "../../page/ticker";
import { HexCaptcha } from "../../ui/hex-captcha";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { superXSS, type AllowList } from "../../ui/sanitise";
import type { WindowDescriptor } from "../../ui/widgets";
import type { PathAnswer } from "../../net/proxy";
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
  readonly on: Readonly<Record<"type" | "reach" | "key" | "answer", (event: Event) => void>> & { refresh(): void };
}

const ANSWER = /^[a-z\d]{4,}$/i;
/** Milliseconds of a moment of the moving picture, and until the keyboard of a phone has come up. */
const MOMENT = 250;
const KEYBOARD = 200;
const SUCCESS = 200;
const WRONG_ANGLES = "captchanotequal_angles";
/** The markup that a drawing of letters consists of. Pictures may only be part of the text itself. */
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
  #isTurnedWrong = false;
  #isBusy = false;
  #draw = () => {};

  constructor(screen: Screen<"captcha">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { answer, e } = this.#screen;
    return {
      class: "normalizedmobile captchawindow",
      header: e("captchaTitle"),
      noButtons: true,
      // Somebody who turns tiles may press beside the window, and doesn't decline by that
      noCloseBack: true,
      closecross: () => answer("declined"),
    };
  }

  async getdata({ essenseData, stands }: OpeningOf<"captcha">): Promise<Data> {
    if (!essenseData.captcha) {
      // Opened by its address alone, the screen has no captcha to show
      if (stands === "page") await this.#screen.redirect("index");
      throw notShown();
    }
    this.#question = essenseData as CaptchaQuestion;
    this.#problem = "";
    this.#isBusy = false;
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
    const data = { frames: captcha.frames, overlay: captcha.overlay, duration: MOMENT };
    const proxy = this.#screen.api.get.byid(this.#question?.proxyOptions.proxy ?? "")?.url.https();
    this.#board = new HexCaptcha({ holder, label, data, ...(proxy && { proxy }) }, this.#boardScope);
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
    reach: ({ currentTarget }) => {
      const field = currentTarget as HTMLElement;
      if (this.#screen.app.mobileview) setTimeout(() => field.scrollIntoView({ block: "nearest" }), KEYBOARD);
    },
    key: (event) => {
      // Enter counts at once: the button would only work after the next drawing
      if ((event as KeyboardEvent).key === "Enter") this.#on.answer(event);
    },
    answer: (event) => {
      event.preventDefault();
      if (ANSWER.test(this.#words) && !this.#isBusy) void this.#work(() => this.#answer());
    },
    refresh: () => {
      if (!this.#isBusy) void this.#work(() => this.#refresh());
    },
  };

  async #work(work: () => Promise<void>): Promise<void> {
    this.#isBusy = true;
    this.#problem = "";
    this.#board?.show("loading");
    this.#draw();
    const board = this.#board;
    await work();
    this.#isBusy = false;
    if (board === this.#board) board?.show(this.#isTurnedWrong ? "error" : undefined);
    this.#draw();
  }

  async #answer(): Promise<void> {
    const { e, sdk } = this.#screen;
    const options = this.#question?.proxyOptions ?? {};
    const angles = this.#captcha && "frames" in this.#captcha ? (this.#board?.angles ?? []) : null;
    this.#isTurnedWrong = false;
    try {
      const solved = await sdk.captcha.make(this.#words, angles, options);
      if (solved.done) this.#succeed(solved);
    } catch (error) {
      const code = codeOf(error);
      this.#isTurnedWrong = code === WRONG_ANGLES;
      // Without an answer nobody has looked at the words, so they needn't be wrong
      const isUnheard = code === "network" || typeof code === "number";
      this.#problem = e(code === WRONG_ANGLES ? WRONG_ANGLES : isUnheard ? "e13230" : "e13118");
      // After too many tries this captcha is used up
      if (code === "captchashots") await this.#refresh();
    }
  }

  #succeed(solved: PathAnswer<"makecaptcha">): void {
    const { answer, widgets } = this.#screen;
    answer(solved);
    setTimeout(() => widgets.successCheck(), SUCCESS);
  }

  async #refresh(): Promise<void> {
    try {
      const captcha = await this.#question?.getcapcha();
      // The captcha was solved in another tab, or by the proxy itself
      if (captcha?.done) this.#succeed({ id: captcha.id, done: true });
      else if (captcha) this.#take(captcha);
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
            @focus=${on.reach}
            @input=${on.type}
            @keydown=${on.key}
          />
          <button type="button" class="icon-button" aria-label="${e("refresh")}" @click=${on.refresh}>
            ${icon("arrows-clockwise")}
          </button>
        </span>
        ${problem ? html`<span class="field-error" role="alert">${icon("warning-circle")}${problem}</span>` : nothing}
      </div>
      <button
        class="button button-strong button-wide"
        ?disabled=${!ANSWER.test(words)}
        aria-busy=${isBusy ? "true" : nothing}
      >
        ${e("next")}
      </button>
    </form>
  `;
}
