/** The gallery of fields for words: text areas with emoji and people, and search boxes, for `writing.test.ts`. */
import { Scope } from "../../src/base/scope";
import { Localization } from "../../src/localization/localization";
import { createWidgets } from "../../src/ui/create-widgets";
import { emojiButton } from "../../src/ui/emoji-button";
import { Form } from "../../src/ui/forms/form";
import { text } from "../../src/ui/forms/text-fields";
import { writing } from "../../src/ui/forms/writing";
import { html, icon, render, type Content, type Template } from "../../src/ui/html";
import { SearchBox, type SearchOptions } from "../../src/ui/search-box";
import { searchInWindow } from "../../src/ui/search-window";

const find = (id: string) => document.querySelector<HTMLElement>(`#${id}`) ?? document.body;
const log: string[] = [];
const localization = new Localization("Corvella", localStorage, {
  removeParameters() {},
  emit() {},
  reload: () => Promise.resolve(),
  clearlocal() {},
  changeLocalization() {},
});
await localization.init();
await localization.more("interface");
const { e } = localization;
const widgets = createWidgets({
  windows: find("windowsContainer"),
  preloader: find("globalpreloader"),
  touch: () => innerWidth < 768,
  scroll: { offScroll: () => true, onScroll() {} },
  bars: { set() {} },
  e,
  storage: localStorage,
});

const names = ["amara_d", "amaru", "artyom", "nora_vance", "wren"];
const people = async (start: string) => {
  log.push(`people ${start}`);
  return names.filter((name) => name.startsWith(start.toLowerCase())).map((name) => ({ name }));
};
const emoji = (key: "comment" | "post"): Template =>
  emojiButton({ e, widgets, language: localization.key, field: (): HTMLElement | undefined => form.control(key) });
const form = new Form(
  e,
  () => ({
    post: writing({ label: "Post", placeholder: "What did you see today?", isBare: true, people }),
    comment: writing({ label: "Comment", most: 100, people, end: emoji("comment") }),
    about: text({ label: "About" }),
  }),
  { draw },
);

/** Answers to searches, given when the test says so. */
const answers = new Map<string, (found: Content | undefined) => void>();
const row = (words: string, done: () => void) =>
  html`<button
    class="list-row"
    type="button"
    @click=${() => {
      log.push(`chose ${words}`);
      done();
    }}
  >
    ${icon("hash")}${words}
  </button>`;
const search: SearchOptions = {
  label: "Search apps",
  pause: 0,
  find: (words, { done }) =>
    new Promise((resolve) =>
      answers.set(words, () => resolve(["one", "two"].map((end) => row(`${words} ${end}`, done)))),
    ),
  recent: async ({ done }) => row("earlier", done),
  search: (words) => log.push(`search ${words}`),
  cleared: (words) => log.push(`cleared ${words}`),
};
const scope = new Scope();
const box = new SearchBox(e, search, scope);
const slow = new SearchBox(
  e,
  {
    label: "Search posts",
    find: async (words) => {
      log.push(`find ${words}`);
      return row(words, () => {});
    },
    search: () => {},
  },
  scope,
);

function draw(): void {
  render(
    html`<h1>Writing</h1>
      <div class="card stack">
        ${form.draw("post")}
        <div class="row">${emoji("post")}</div>
      </div>
      <div class="card stack">${form.draw("comment", "about")}</div>
      <div class="card stack">
        ${box.el}${slow.el}
        <button class="button" @click=${() => searchInWindow({ e, widgets }, search, { scope, left: () => {} })}>
          Search in a window
        </button>
      </div>`,
    find("here"),
  );
}
draw();

const tools = { log, form, draw, box, answer: (words: string) => answers.get(words)?.(undefined) };
declare global {
  interface Window {
    writingTools: typeof tools;
  }
}
Object.assign(window, { writingTools: tools });
