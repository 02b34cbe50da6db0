/** Sample screens, one for each way in which a screen can be built. */
import { CodedError } from "../../src/base/coded-error";
import { nModule } from "../../src/frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../src/frame/screen";
import type { ScreenId } from "../../src/frame/screen-ids";
import { html } from "../../src/ui/html";

/** A page that follows its parameters by itself. */
class Feed {
  readonly #screen: Screen<"main">;
  #el: HTMLElement | undefined;
  #times = 0;

  constructor(screen: Screen<"main">) {
    this.#screen = screen;
  }

  getdata({ parameters }: OpeningOf<"main">) {
    this.#times++;
    return { tab: parameters["r"] ?? "all", times: this.#times };
  }

  init({ el, scope }: Started<"main">): void {
    this.#el = el;
    scope.listen(el, "click", ({ target }) => {
      if (!(target instanceof Element)) return;
      const { nav, widgets } = this.#screen;
      if (target.matches("#window"))
        void nav.api.load({
          id: "post",
          href: "post?s=seven",
          essenseData: { share: "seven" },
          inWnd: true,
          history: true,
        });
      if (target.matches("#by-name")) void nav.api.load({ id: "help", history: true });
      if (target.matches("#popover") && target instanceof HTMLElement)
        void nav.api.load({
          id: "diagnosticsPage",
          el: target,
          inTooltip: true,
          essenseData: { addresses: ["Marta"] },
        });
      if (target.matches("#menu"))
        widgets.menuDialog({ anchor: target, items: [{ text: "Share" }, { text: "Report", class: "menu-danger" }] });
    });
  }

  async parametersHandler({ r = "all" }: Readonly<Record<string, string>>): Promise<void> {
    if (this.#el) this.#el.querySelector("#tab")?.replaceChildren(r);
  }
}

export const feed = nModule("main", {
  create: (screen) => new Feed(screen),
  index: ({ tab, times }: TemplateData<{ tab: string; times: number }, "main">) => html`
    <div class="columns">
      <section class="column-main">
        <h1>Feed</h1>
        <p>Tab: <span id="tab">${tab}</span>, drawn <span id="times">${times}</span></p>
        <p class="row">
          <a class="button" href="?r=best" handler>Best</a>
          <a class="button" href="post?s=one">First post</a>
          <a class="button" href="nobody">Nobody</a>
          <a class="button" href="wallet">Wallet</a>
          <a class="button" href="accounts">Accounts</a>
          <a class="button" id="foreign" href="https://elsewhere.example/page" donottrust>Elsewhere</a>
          <a class="button" id="script" href="${"javascript:document.title='broken'"}">Script</a>
        </p>
        <p class="row">
          <button class="button" id="window">Post in a window</button>
          <button class="button" id="by-name">Help by name</button>
          <button class="button" id="popover">People</button>
          <button class="button" id="menu">Menu</button>
        </p>
        <div style="height: 3000px">Long</div>
        <a class="button" id="below" href="post?s=two">Post far below</a>
      </section>
    </div>
  `,
});

/** Opens as a page, in a window and embedded; its window comes back with the history. */
export const post = nModule("post", {
  create: () => ({
    async getdata({ essenseData, parameters }) {
      const name = essenseData.share ?? parameters["s"] ?? "none";
      // One that has to be asked for
      if (name === "far")
        await fetch("config.js?far").catch((cause: unknown) => {
          throw new CodedError("network", { cause });
        });
      return { name };
    },
    wnd: { header: "A post", class: "normalizedmobile", noButtons: true },
  }),
  index: ({ name }: TemplateData<{ name: string }, "post">) => html`
    <div class="columns">
      <section class="column-main">
        <h1>Post ${name}</h1>
        <p class="row"><a class="button" href="post?s=three">Next post</a><a class="button" href="index">Home</a></p>
      </section>
    </div>
  `,
  restorable: true,
});

/** Embeds another screen twice and acquires one of everything that has to be given back. */
export const help = nModule("help", {
  create: (screen) => ({
    getdata: () => ({}),
    async init({ el, scope }) {
      scope.hear(screen.events.scroll, () => {});
      scope.hear(screen.iclbks, () => {});
      scope.listen(window, "keydown", () => {});
      scope.interval(() => {}, 1000);
      for (const place of el.querySelectorAll<HTMLElement>(".people"))
        await screen.embed("diagnosticsPage", place, { addresses: [place.dataset["name"] ?? ""] });
    },
  }),
  index: () => html`
    <div class="columns">
      <section class="column-main">
        <h1>Help</h1>
        <div class="people" data-name="Nora"></div>
        <div class="people" data-name="Theo"></div>
      </section>
    </div>
  `,
});

interface Lines {
  readonly lines: readonly string[];
}

const list = ({ lines }: Lines) =>
  html`<ul class="list">
    ${lines.map((line) => html`<li class="list-row">${line}</li>`)}
  </ul>`;

export const people = nModule("diagnosticsPage", { create: () => new People(), index: list });

/** Whoever opens it may tell it of more. */
class People {
  #lines: readonly string[] = [];
  #add = (_: string) => {};

  getdata({ essenseData, hear }: OpeningOf<"diagnosticsPage">): Lines {
    this.#lines = essenseData["addresses"] as string[];
    const news = essenseData["news"] as Map<string, (name: string) => void> | undefined;
    if (news) hear(news, (name) => this.#add(name));
    return { lines: this.#lines };
  }

  init({ draw, scope }: Started<"diagnosticsPage", Lines>): void {
    this.#add = (name) => {
      this.#lines = [...this.#lines, name];
      draw({ lines: this.#lines });
    };
    scope.interval(() => {}, 1000);
  }
}

/** Whoever embeds it can add lines. */
class Comments {
  #lines: readonly string[] = [];
  #draw = (_: Lines) => {};
  readonly handle = {
    attention: (text = "") => {
      this.#lines = [...this.#lines, text];
      this.#draw({ lines: this.#lines });
    },
    showBanner: () => {},
  };

  getdata({ essenseData }: OpeningOf<"comments">): Lines {
    this.#lines = [essenseData.txid ?? ""];
    return { lines: this.#lines };
  }

  init({ draw, scope }: Started<"comments", Lines>): void {
    this.#draw = draw;
    document.body.dataset["threads"] = "open";
    scope.own(() => (document.body.dataset["threads"] = "closed"));
  }
}

export const comments = nModule("comments", { create: () => new Comments(), index: list });

/** Asks for a solution, and draws itself again with each step. It can hold comments that it adds to. */
export const captcha = nModule("captcha", {
  create: (screen) => new Captcha(screen),
  index: ({ step, hasComments, next, done }: TemplateData<Question, "captcha">) => html`
    <h1>Captcha</h1>
    <p>Step <span id="step">${step}</span></p>
    <input aria-label="Solution" />
    ${hasComments ? html`<div class="comments"></div>` : ""}
    <button class="button" @click=${next}>Next</button>
    <button class="button button-strong" @click=${done}>Done</button>
  `,
});

class Captcha {
  readonly #screen: Screen<"captcha">;
  #draw = (_: Question) => {};
  #step = 1;

  constructor(screen: Screen<"captcha">) {
    this.#screen = screen;
  }

  getdata(): Question {
    return {
      step: this.#step,
      hasComments: this.#step < 3,
      next: () => {
        this.#step++;
        this.#draw(this.getdata());
      },
      done: () => this.#screen.answer({ id: `step ${this.#step}`, done: true }),
    };
  }

  async init({ el, draw }: Started<"captcha", Question>): Promise<void> {
    this.#draw = draw;
    const place = el.querySelector<HTMLElement>(".comments");
    if (!place) return;
    const { handle } = await this.#screen.embed("comments", place, { txid: "First" });
    handle.attention("Second");
  }
}

interface Question {
  readonly step: number;
  readonly hasComments: boolean;
  readonly next: () => void;
  readonly done: () => void;
}

/** A feed with another screen between its posts. */
export const channel = nModule("channel", {
  create: (screen) => ({
    getdata: () => ({}),
    async init({ el }) {
      const place = el.querySelector<HTMLElement>(".home-feed");
      const block = { key: "recommendations", position: 2, essenseData: () => ({}) } as const;
      if (place) await screen.embed("lenta", place, { extra: [block] });
    },
  }),
  index: () => html`
    <div class="columns">
      <section class="column-main"><div class="home-feed"></div></section>
    </div>
  `,
});

/** Has a field for words and a film that plays when somebody wants it. The page says how many of it live. */
export const recommendations = nModule("recommendations", {
  create: () => ({
    getdata: () => ({}),
    init({ el, scope }) {
      const { dataset } = document.body;
      const count = (more: number) => (dataset["live"] = String(Number(dataset["live"] ?? 0) + more));
      count(1);
      scope.own(() => count(-1));
      const film = el.querySelector("video");
      const canvas = document.createElement("canvas");
      const pen = canvas.getContext("2d");
      scope.interval(() => pen?.fillRect(Math.random() * 100, 0, 10, 10), 40);
      if (film) film.srcObject = canvas.captureStream(25);
    },
  }),
  index: () => html`
    <textarea aria-label="Answer"></textarea>
    <video muted playsinline></video>
    <button @click=${play}>Play</button>
  `,
});

function play({ currentTarget }: Event): void {
  const film = (currentTarget as Element).parentElement?.querySelector("video");
  void (film?.paused ? film.play() : film?.pause());
}

export const plain = (id: ScreenId) =>
  nModule(id, {
    create: () => ({ getdata: () => ({}) }),
    index: ({ module }) => html`<h1>Screen ${module.id}</h1>`,
  });
