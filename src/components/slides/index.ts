/**
 * A wall of posts with one tag, for a screen that nobody touches: new ones come by themselves, for as long as it runs.
 */
import { shownTag } from "../../base/tag-text";
import { shortened } from "../../base/text";
import { face, nameOf } from "../../cards/person";
import { averageOf } from "../../cards/post-figures";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { tenths } from "../../page/tenths";
import { wordsOf } from "../../payloads/article-text";
import { listOf } from "../../payloads/reading";
import type { pShare } from "../../payloads/shown-post";
import { html, icon, nothing, type Template } from "../../ui/html";
import { pictureAddress } from "../../ui/pictures";
import logo from "../../ui/logo.svg?url";
import { Wall } from "./wall";
import "../../ui/kit/side-blocks.css";
import "./index.css";

interface Data {
  readonly tag: string;
  /** The newest first. */
  readonly batches: readonly (readonly pShare[])[];
  readonly isLoading: boolean;
}

/** Milliseconds. */
const FETCH = 30_000;
const RENDER = 3000;
const PORTS = { port: 8899, wss: 8099 };
const LONGEST = 280;

export default nModule("slides", { create: (screen) => new Slides(screen), index });

class Slides {
  readonly #screen: Screen<"slides">;
  #tag = "";
  #wall = new Wall();
  #batches: Data["batches"] = [];
  /** It isn't known yet whether there is anything to show. */
  #isLoading = true;
  /** Posts are being put up. */
  #isBusy = false;
  #started: Started<"slides", Data> | undefined;

  constructor(screen: Screen<"slides">) {
    this.#screen = screen;
  }

  getdata({ parameters }: OpeningOf<"slides">): Data {
    this.#tag = parameters["tag"] || "images";
    this.#wall = new Wall();
    this.#batches = [];
    this.#isLoading = true;
    return this.#data;
  }

  init(started: Started<"slides", Data>): void {
    this.#started = started;
    const { scope } = started;
    const { classList } = document.documentElement;
    classList.add("wall-alone");
    scope.own(() => classList.remove("wall-alone"));
    scope.interval(() => void this.#fetch(), FETCH);
    scope.interval(() => void this.#render(), RENDER);
    void this.#fetch().then(() => this.#render());
  }

  get #data(): Data {
    return { tag: this.#tag, batches: this.#batches, isLoading: this.#isLoading };
  }

  /** Loads the list of posts. A failure leaves it as it was; the next time comes soon. */
  async #fetch(): Promise<void> {
    const { api, app } = this.#screen;
    const wall = this.#wall;
    const { slidesHost } = app.meta;
    const proxy = slidesHost ? api.unlisted({ host: slidesHost, ...PORTS }) : undefined;
    const found = await api.fetch("slidemodule/get", { tag: this.#tag }, { proxy }).then(
      (answer) => listOf(answer).filter(({ dt }) => dt),
      () => undefined,
    );
    if (!found || wall !== this.#wall) return;
    wall.know(found);
    if (found.length === 0) this.#show();
  }

  #show(): void {
    this.#isLoading = false;
    this.#started?.draw(this.#data);
  }

  async #render(): Promise<void> {
    if (this.#isBusy) return;
    const wall = this.#wall;
    const { ids, isAnew } = wall.next();
    if (ids.length === 0) return;
    const { shares } = this.#screen.sdk.node;
    this.#isBusy = true;
    const posts = await shares.getbyid(ids).catch(() => undefined);
    const [shown = []] = posts
      ? await Promise.all([shares.readable(posts), shares.users(posts, true).catch(() => {})])
      : [];
    this.#isBusy = false;
    if (wall !== this.#wall) return;
    // The posts couldn't be loaded: their turn comes again
    if (!posts) return wall.takeBack();
    if (shown.length > 0) this.#batches = [shown, ...(isAnew ? [] : this.#batches)];
    this.#show();
  }
}

function index({ e, app, zsdk, tag, batches, isLoading }: TemplateData<Data, "slides">): Template {
  const slide = (post: pShare) => {
    const form = zsdk.userInfo.getShortForm(post.address);
    const picture = pictureAddress(post.images[0] ?? "");
    const words = shortened([post.caption, wordsOf(post.message)].filter(Boolean).join("\n"), LONGEST);
    return html`
      <article class="card post">
        ${picture ? html`<img class="slide-picture" src="${picture}" alt="" decoding="async" />` : nothing}
        ${words ? html`<p class="post-text" dir="auto">${words}</p>` : nothing}
        <footer class="person">
          <span class="avatar">${face(form)}</span>
          <div class="person-text">
            <span class="person-name"><span>${nameOf(form)}</span></span>
            <span class="person-note">${app.reltime(post.time)}</span>
          </div>
          ${
            post.scnt > 0
              ? html`<span class="slide-stars">${icon("star-fill")}${tenths(averageOf(post))}</span>`
              : nothing
          }
        </footer>
      </article>
    `;
  };
  return html`
    <div class="whole-page wall">
      <header class="wall-head">
        <a class="brand" href="index" aria-label="${app.meta.displayName}"
          ><img src="${logo}" alt="" width="36" height="36" /><span>${app.meta.displayName}</span></a
        >
        <h1 class="page-title" dir="auto">${shownTag(tag)}</h1>
      </header>
      ${batches.map((posts) => html`<div class="wall-batch">${posts.map(slide)}</div>`)}
      ${
        batches.length > 0
          ? nothing
          : isLoading
            ? html`<p class="wall-waits">
                <span class="spinner" style="--spinner: 2.75rem" role="status" aria-label="${e("loading")}"></span>
              </p>`
            : html`<div class="card side-empty" role="status">
                ${icon("slideshow")}
                <p>${e("slidesNone")}</p>
              </div>`
      }
    </div>
  `;
}
