/** Every widget in every state, each behind a button of its own, for `widgets.test.ts`. */
import { Localization } from "../../src/localization/localization";
import { deviceClass } from "../../src/page/device";
import { ScrollLock } from "../../src/page/scroll-lock";
import { createWidgets } from "../../src/ui/create-widgets";
import { element, html } from "../../src/ui/html";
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
  touch: () => innerWidth < 768,
  scroll: { offScroll: () => lock.take(), onScroll: () => lock.release() },
  bars: { set: (layer, mode) => void log.push(`${layer.split(":")[0]} ${mode ?? "none"}`) },
  e,
  storage: localStorage,
});

const long = "The ferry had not started yet, and for half an hour the whole bay belonged to the birds. ".repeat(4);
const word = "Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft";
const paragraphs = Array.from({ length: 30 }, (_, index) => html`<p>Line ${index + 1}. ${long}</p>`);
let latest: Wnd | undefined;

const actions = {
  window: () =>
    (latest = widgets.wnd({
      header: "Send ZELT",
      content: html`<label class="field"><span class="field-label">To</span><input class="input" /></label>`,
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
      class: "normalizedmobile maxheight",
      noButtons: true,
    })),
  upload: () =>
    (latest = widgets.wnd({
      header: "Uploading your video",
      content: html`<p>38 %</p>`,
      allowHide: true,
      minimizeOnBgClick: true,
    })),
  small: () =>
    (latest = widgets.wnd({
      label: "Night over the hut",
      content: html`<div style="height: 8rem">Video</div>`,
      pip: true,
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
  remembered: () => widgets.dialog({ id: "tip", html: "A tip", btn1text: "Fine", btn2text: "Never" }),
  poll: () => widgets.dialog({ header: "Ask a question", html: "Up to five answers", poll: true }),
  ask: () => void widgets.ask("Delete the draft?").then((answer) => log.push(`asked ${answer}`)),
  menu: () =>
    widgets.menuDialog({
      anchor: find("menu"),
      items: [
        { text: "Share", icon: "share-fat", action: (done) => (log.push("share"), done()) },
        { text: "Save for later", icon: "bookmark-simple" },
        { text: `Block ${word}`, icon: "prohibit" },
        { text: "Report", icon: "flag", class: "menu-danger", action: note("report") },
      ],
    }),
  toast: () =>
    widgets.sitemessage("Post <b>saved</b>. You find it under Saved.", {
      action: { text: "Undo", do: note("undo") },
      func: note("gone"),
    }),
  success: () => widgets.successCheck(),
  busy: () => widgets.globalpreloader(true),
  progress: () => widgets.topPreloader2(40, "Saving"),
};

const person = html`<div class="stack">
  <h2>Amara Diallo</h2>
  <button class="button">Follow</button>
</div>`;
for (const [id, action] of Object.entries(actions)) {
  const button = element(html`<button class="button" id="${id}">${id}</button>`);
  button.addEventListener("click", () => void action());
  find("here").append(button);
}
const popover = element(html`<button class="button" id="popover">popover</button>`);
find("here").append(popover, element(html`<div style="height: 1500px"></div>`));
widgets.tooltip({ el: popover, content: person, destroy: note("popover gone") });

const tools = { actions, log, widgets, latest: () => latest };
declare global {
  interface Window {
    widgetTools: typeof tools;
  }
}
Object.assign(window, { widgetTools: tools });
