/** Shows in the frame what its address asks for, and tells the page around it how tall that is. */
import "../ui/fonts.css";
import "../ui/tokens.css";
import "../ui/kit.css";
import { CorvellaApplication } from "../app/application";
import { moduleMap } from "../app/module-map";
import { useNetwork } from "../chain/networks";
import { readConfiguration, type PageFlags } from "../page/configuration";
import { detectShell } from "../page/shell";
import { html, type Content } from "../ui/html";
import { draw } from "../ui/insert";
import { readAsked, type Asked } from "./asked";
import { followReader } from "./seen-part";
import { learnWords, wayToSite } from "./way";
import "./index.css";

export async function start(): Promise<void> {
  const asked = readAsked(location.search);
  const { black, ref } = asked.settings;
  document.documentElement.setAttribute("theme", black ? "black" : "white");
  const page: PageFlags = Object.assign(window, { _OpenApi: true, localNodeProxy: false });
  // Without `metrics`, so that nobody is told which post people read on other sites
  const { metrics: _, ...configuration } = readConfiguration(page, location);
  useNetwork(configuration.test);
  const app = new CorvellaApplication(configuration, detectShell({}), moduleMap);
  if (ref) app.setref(ref);
  tellHeight(app.el.content);
  followReader(app.el.windows);
  void app.api.initIf().then(() => (configuration.archiveHost ? app.api.getPeertubeserversList() : undefined));
  // Both can load while the language's texts do
  void import("../platform/posts/embedding").catch(() => {});
  if (asked.act?.isPost) void app.sdk.node.shares.getbyid(asked.ids).catch(() => {});
  app.pageSize.start(app.scope);
  await app.localization.init();
  // The texts of the link below the post, which doesn't wait for them
  const words = learnWords(app).catch(() => {});
  app.nav.api.links(document.body, app.scope);
  app.relativeTimes.realtime((date) => app.platform.convertUTCSSrel(date), app.scope);
  await show(app, asked, words);
  app.isFilled();
  app.isReady();
}

/** Milliseconds after which people read that the network can't be reached. What comes later is still shown. */
const PATIENCE = 10_000;

async function show(app: CorvellaApplication, asked: Asked, words: Promise<void>): Promise<void> {
  const { act, ids, settings, href } = asked;
  const { content } = app.el;
  const { e } = app.localization;
  const [place, note] = [document.createElement("div"), document.createElement("div")];
  note.className = "card embed-note";
  let news: Content = "";
  const say = (next: Content) => {
    news = next;
    draw(note, html`${news}${wayToSite(href)}`);
  };
  say(act ? html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>` : "");
  content.replaceChildren(place, note);
  void words.then(() => say(news));
  if (!act) return;
  const stop = app.scope.timeout(() => say(html`<p role="status">${e("e13230")}</p>`), PATIENCE);
  try {
    if (act.isPost && (await app.sdk.node.shares.getbyid(ids)).length === 0)
      return say(html`<p>${e("postNotFound")}</p>`);
    place.className = act.hasCards ? "embed-cards" : "card embed-card";
    await act.show(app.platform.papi, ids, place, settings);
    nameFrame(app, ids, place);
    note.remove();
    if (act.hasCards) return;
    const end = document.createElement("footer");
    place.append(end);
    await words;
    draw(end, wayToSite(href));
  } catch {
    place.remove();
    const again = () => void show(app, asked, words);
    say(html`<p>${e("e13230")} <button class="text-button" @click=${again}>${e("tryagain")}</button></p>`);
  } finally {
    stop();
  }
}

/** Gives the frame a title and a heading, for people who have the page around it read to them. */
function nameFrame({ el, platform, zsdk }: CorvellaApplication, ids: readonly string[], place: HTMLElement): void {
  const post = zsdk.share.get(ids[0] ?? "");
  const name = post?.renders.messagec() ?? place.querySelector("h1, h2, h3, .person-name")?.textContent?.trim() ?? "";
  if (!name) return;
  platform.titleManager.page(name);
  const heading = document.createElement("h1");
  heading.className = "visually-hidden";
  heading.textContent = name;
  el.content.prepend(heading);
}

/** Tells the page around the frame how tall it is. That is all it says, and it listens to nobody. */
function tellHeight(content: HTMLElement): void {
  if (parent === window) return;
  let told = 0;
  const tell = () => {
    const height = Math.ceil(content.getBoundingClientRect().height);
    if (height === told) return;
    told = height;
    parent.postMessage(height, "*");
  };
  new ResizeObserver(tell).observe(content);
  // While the frame is out of sight, browsers don't tell of new sizes
  new MutationObserver(tell).observe(content, { subtree: true, childList: true, characterData: true });
  content.addEventListener("load", tell, true);
}
