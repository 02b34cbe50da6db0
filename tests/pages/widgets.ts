/** Every widget in every state, each behind a button of its own, for `widgets.test.ts`. */
import { Localization } from "../../src/localization/localization";
import { deviceClass } from "../../src/page/device";
import { ScrollLock } from "../../src/page/scroll-lock";
import { markup } from "../../src/base/safe-html";
import { createWidgets } from "../../src/ui/create-widgets";
import { holdPresses } from "../../src/ui/deliberate";
import { element, html } from "../../src/ui/html";
import "../../src/ui/kit/fields.css";
import "../../src/ui/kit/prose.css";
import type { Wnd } from "../../src/ui/widgets";

const device = deviceClass(navigator, screen);
if (device) document.documentElement.classList.add(device);

const find = (id: string) => document.querySelector<HTMLElement>(`#${id}`) ?? document.body;
const lock = new ScrollLock(undefined);
const log: string[] = [];
const note = (word: string) => () => void log.push(word);
const { e } = new Localization("Corvella", localStorage, {
  removeParameters() {},
  emit() {},
  reload: () => Promise.resolve(),
  clearlocal() {},
  changeLocalization() {},
});
const widgets = createWidgets({
  windows: find("windowsContainer"),
  preloader: find("globalpreloader"),
  touch: () => innerWidth < 768 || device !== undefined,
  scroll: { offScroll: () => lock.take(), onScroll: () => lock.release() },
  bars: { set: (layer, mode) => void log.push(`${layer.split(":")[0]} ${mode ?? "none"}`) },
  e,
  storage: localStorage,
});

const long = "The ferry had not started yet, and for half an hour the whole bay belonged to the birds. ".repeat(4);
const word = "Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft";
const paragraphs = Array.from({ length: 30 }, (_, index) => html`<p>Line ${index + 1}. ${long}</p>`);
let latest: Wnd | undefined;

const field = html`<label class="field"><span class="field-label">To</span><input class="input" /></label>`;

const person = html`<div class="stack">
  <h2>Amara Diallo</h2>
  <button class="button">Follow</button>
</div>`;

const actions = {
  window: () =>
    (latest = widgets.wnd({
      header: "Send ZELT",
      content: field,
      class: "normalizedmobile",
      buttons: { send: { html: "Send", kind: "strong", fn: note("send") } },
      clbk: note("ready"),
      closecross: note("cross"),
      close: note("close"),
      onclose: note("onclose"),
    })),
  sheet: () =>
    (latest = widgets.wnd({
      header: "126 ratings",
      content: html`<div class="stack">${paragraphs}</div>`,
      class: "normalizedmobile maxheight withoutButtons",
    })),
  fromtop: () =>
    (latest = widgets.wnd({ label: "Search", content: field, class: "normalizedmobile fromtop", noButtons: true })),
  full: () =>
    (latest = widgets.wnd({
      label: "Rules",
      content: html`<div class="prose">${paragraphs}</div>`,
      class: "wnd-full",
    })),
  upload: () =>
    (latest = widgets.wnd({
      content: html`<h2>Uploading your video of the harbour</h2>
        <p>38 %</p>`,
      class: "normalizedmobile",
      allowHide: true,
      noButtons: true,
    })),
  small: () =>
    (latest = widgets.wnd({
      label: "Night over the hut",
      content: html`<div style="height: 8rem; background: #223"></div>`,
      pip: true,
      expand: note("expand"),
    })),
  dialog: () =>
    widgets.dialog({
      header: `Leave without publishing? ${word}`,
      html: long,
      nomoreask: "Don’t ask again",
      success: (dialog) => log.push(`yes ${dialog.nomoreask}`),
      fail: note("no"),
      close: note("cross"),
    }),
  notice: () => widgets.dialog({ html: long, btn1text: "Okay", class: "one" }),
  remembered: () => widgets.dialog({ id: "tip", html: "A tip", btn1text: "Fine", btn2text: "Never" }),
  patient: () =>
    widgets.dialog({
      html: "Is the form complete?",
      wrap: true,
      success: () => log.push("asked") > 1,
      fail: note("no"),
    }),
  /** Answers when the test says so. */
  slow: () =>
    widgets.dialog({
      html: "Publish the post?",
      btn1text: "Publish",
      wrap: true,
      success: () => {
        log.push("asked");
        return new Promise((resolve) => Object.assign(tools, { answer: resolve }));
      },
    }),
  poll: () => widgets.dialog({ header: "Ask a question", poll: true, btn1text: "Add" }),
  ask: () => void widgets.ask("Delete the draft?").then((answer) => log.push(`asked ${answer}`)),
  delete: () =>
    void widgets
      .ask("The draft and its pictures can’t be brought back.", {
        header: "Delete the draft?",
        btn1text: "Delete",
        btn1kind: "danger",
      })
      .then((answer) => log.push(`delete ${answer}`)),
  menu: () =>
    widgets.menuDialog({
      anchor: find("menu"),
      items: [
        { text: "Share", icon: "share-fat", action: (done) => (log.push("share"), done()) },
        { text: "Save for later", icon: "bookmark-simple" },
        { text: `Block ${word}`, icon: "prohibit" },
        {
          text: "Report",
          icon: "flag",
          class: "menu-danger",
          action: async (done) => {
            log.push(`report ${await widgets.ask("Report this post?")}`);
            done();
          },
        },
      ],
    }),
  card: () => widgets.tooltip({ el: find("card"), content: person, open: true }),
  languages: () =>
    widgets.menuDialog({ header: "Language", items: [{ text: "English", class: "itemmain" }, { text: "Deutsch" }] }),
  toast: () =>
    widgets.sitemessage("Post <b>saved</b>. You find it under Saved.", {
      action: { text: "Undo", do: note("undo") },
      func: note("gone"),
    }),
  toasts: () => {
    widgets.sitemessage(markup`<b>${"O’Neil & <i>Co</i>"}</b> follows you`, { delay: "inf" });
    widgets.sitemessage(`${word} ${long}`, { delay: "inf" });
  },
  broken: () =>
    (latest = widgets.wnd({
      header: "Broken",
      content: "A screen that fails",
      close() {
        throw new Error("on purpose");
      },
    })),
  success: () => widgets.successCheck(),
  busy: () => widgets.globalpreloader(true),
  busydark: () => widgets.globalpreloader(true, true),
  progress: () => widgets.topPreloader2(40, "Saving"),
};

for (const [id, action] of Object.entries(actions)) {
  const button = element(html`<button class="button" id="${id}">${id}</button>`);
  button.addEventListener("click", () => void action());
  find("here").append(button);
}
for (const event of ["click", "mouseenter"] as const) {
  const id = event === "click" ? "popover" : "hover";
  const button = element(html`<button class="button" id="${id}">${id}</button>`);
  find("here").append(button);
  widgets.tooltip({ el: button, event, content: person, destroy: note(`${id} gone`) });
}
find("here").append(element(html`<button class="button" id="last">last</button>`));
find("here").append(element(html`<div style="height: 1500px"></div>`));

const tools = { actions, holdPresses, log, widgets, latest: () => latest, answer: (_right: boolean) => {} };
declare global {
  interface Window {
    widgetTools: typeof tools;
  }
}
Object.assign(window, { widgetTools: tools });
