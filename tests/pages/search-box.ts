/** Search boxes, whose answers come when a test says so, for `search-box.test.ts`. */
import { Scope } from "../../src/base/scope";
import { Localization } from "../../src/localization/localization";
import { html, icon, render, type Template } from "../../src/ui/html";
import { SearchBox } from "../../src/ui/search-box";

const here = document.querySelector<HTMLElement>("#here") ?? document.body;
const localization = new Localization("Corvella", localStorage, {
  removeParameters() {},
  emit() {},
  reload: () => Promise.resolve(),
  clearlocal() {},
  changeLocalization() {},
});
await localization.init();
const { e } = localization;

const log: string[] = [];
/** Questions that wait for their answer, by their words. */
const answers = new Map<string, (found: readonly string[]) => void>();

const list = (title: string, found: readonly string[]): Template => html`
  <section class="found-group">
    <h2>${title}</h2>
    <div class="list">
      ${found.map((name) => html`<a class="list-row" href="#${name}">${icon("user")}<span>${name}</span></a>`)}
    </div>
  </section>
`;

const box = new SearchBox(
  {
    label: "Search on Corvella",
    fastsearch: async (words) => {
      log.push(`fast ${words}`);
      const found = await new Promise<readonly string[]>((resolve) => answers.set(words, resolve));
      if (found.length === 0) throw new Error("Nobody answers");
      return list("People", found);
    },
    search: async (words) => {
      log.push(`search ${words}`);
      await new Promise((resolve) => answers.set(`search ${words}`, resolve));
    },
    last: () => list("Recent", ["low tide", "Amara Diallo"]),
    clear: (words) => void log.push(`clear ${words ?? "by hand"}`),
    blank: () => void log.push("blank"),
  },
  { e, draw },
  new Scope(),
);
const target = new SearchBox(
  { label: "Search on Corvella", mobile: () => void log.push("window") },
  { e, draw },
  new Scope(),
);

function draw(): void {
  render(
    html`<h1>Search box</h1>
      <div class="card stack">
        ${box.draw()}
        <p>What follows</p>
        ${target.draw()}
      </div>`,
    here,
  );
}
draw();

const tools = { log, box, answer: (words: string, ...found: readonly string[]) => answers.get(words)?.(found) };
declare global {
  interface Window {
    searchTools: typeof tools;
  }
}
Object.assign(window, { searchTools: tools });
