/** Shows in the frame what its address asks for, and tells the page around it how tall that is. */
import { CorvellaApplication } from "../app/application";
import { moduleMap } from "../app/module-map";
import { useNetwork } from "../chain/networks";
import { readConfiguration, type PageFlags } from "../page/configuration";
import { detectShell } from "../page/shell";
import { html, icon, type Content } from "../ui/html";
import { draw } from "../ui/insert";
import "../ui/fonts.css";
import "../ui/tokens.css";
import "../ui/kit.css";
import { readAsked, type Asked } from "./asked";
import { followReader } from "./seen-part";
import { learnWords, wayToSite } from "./way";
import "./index.css";

export async function start(): Promise<void> {
  const asked = readAsked(location.search);
  const { black, ref } = asked.settings;
  document.documentElement.setAttribute("theme", black ? "black" : "white");
  const written = readConfiguration(window as PageFlags, location);
  // Neither reports nor strangers' nodes: people have come for one post
  const { metrics: _, chat: _chat, ...configuration } = { ...written, embedded: true, localNodeProxy: false };
  useNetwork(configuration.test);
  const app = new CorvellaApplication(configuration, detectShell({}), moduleMap);
  if (ref) app.setref(ref);
  tellHeight(app.el.content);
  followReader(app.el.windows);
  void app.api.initIf();
  app.pageSize.start(app.scope);
  await app.localization.init();
  app.nav.api.links(document.body, app.scope);
  app.relativeTimes.realtime((date) => app.platform.convertUTCSSrel(date), app.scope);
  await show(app, asked);
  app.isFilled();
  app.isReady();
}

async function show(app: CorvellaApplication, asked: Asked): Promise<void> {
  const { act, ids, settings } = asked;
  const { content } = app.el;
  const { e } = app.localization;
  const href = act?.href(ids[0] ?? "", settings) ?? "index";
  const say = (words: Content, again?: () => void) => {
    const button = again ? html`<button class="button" @click=${again}>${e("tryagain")}</button>` : "";
    draw(content, html`<p class="card embed-note">${icon("plugs")}<span>${words}</span>${button}${wayToSite(href)}</p>`);
  };
  if (!act) return draw(content, html`<p class="card embed-note">${wayToSite(href)}</p>`);
  try {
    if (act.isOfPosts) {
      const posts = await app.sdk.node.shares.getbyid(ids);
      if (posts.length === 0) return say(e("postNotFound"));
    }
    const place = document.createElement("div");
    content.replaceChildren(place);
    await act.show(app.platform.papi, ids, place, settings);
    if (!act.isOfPosts) {
      const end = document.createElement("footer");
      end.className = "embed-end";
      content.append(end);
      draw(end, wayToSite(href));
    }
  } catch {
    say(e("e13230"), () => void show(app, asked));
  }
  void learnWords(app).catch(() => {});
}

/** Its only word to the page around it. Nobody is listened to. */
function tellHeight(content: HTMLElement): void {
  let told = 0;
  new ResizeObserver(() => {
    const height = Math.ceil(content.getBoundingClientRect().height);
    if (height === told || parent === window) return;
    told = height;
    parent.postMessage(height, "*");
  }).observe(content);
}
