/**
 * Begins a live stream and gives what streaming software needs for it. The key stays covered until somebody wants to
 * see it.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { tell } from "../../page/listeners";
import { html, icon, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { failureText } from "../../video/failure-text";
import { parselink } from "../../base/peertube-link";
import type { LiveInfo } from "../../video/peertubeHandler.service";
import type { StreamWindow } from "./options";
import "../../ui/kit/fields.css";
import "../../ui/kit/money.css";

interface Data {
  /** Missing until the stream is there. */
  readonly live: LiveInfo | undefined;
  readonly isNew: boolean;
  readonly isKeyShown: boolean;
  readonly isAlone: boolean;
  readonly on: { copy(text: string): void; toggle(): void; done(): void };
}

export default nModule("streampeertube", { create: (screen) => new LiveStream(screen), index });

class LiveStream {
  readonly #screen: Screen<"streampeertube">;
  #live: LiveInfo | undefined;
  #link = "";
  #isNew = true;
  #isAlone = false;
  #isKeyShown = false;
  #draw = (_: Data) => {};

  constructor(screen: Screen<"streampeertube">) {
    this.#screen = screen;
  }

  readonly handle: StreamWindow = {
    clbks: { added: new Map(), closed: new Map() },
    close: () => this.#screen.close(),
  };

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    return {
      class: "normalizedmobile streampeertube",
      header: e("goLive"),
      noButtons: true,
      onclose: () => tell(this.handle.clbks.closed),
    };
  }

  getdata({ essenseData: { currentLink = "", isAlone = false } }: OpeningOf<"streampeertube">): Data {
    this.#link = currentLink.endsWith("/stream") ? currentLink : "";
    this.#isNew = !this.#link;
    this.#isAlone = isAlone;
    this.#live = undefined;
    this.#isKeyShown = false;
    return this.#data;
  }

  init({ draw, scope }: Started<"streampeertube", Data>): void {
    this.#draw = draw;
    // The stream's key lives no longer than the window
    scope.own(() => (this.#live = undefined));
    const read = async () => {
      const { peertubeHandler } = this.#screen.sdk;
      const { host, id } = parselink(this.#link);
      if (id) return { info: await peertubeHandler.getLiveInfo(id, { host }) };
      const { formattedLink, uuid, host: server } = await peertubeHandler.live();
      return { info: await peertubeHandler.getLiveInfo(uuid, { host: server }), created: formattedLink };
    };
    scope.wait(read()).then(
      ({ info, created }) => {
        this.#live = info;
        draw(this.#data);
        // By then the screen that has opened the window listens for the link
        if (created) scope.timeout(() => this.#hand(created), 0);
      },
      (error: unknown) => {
        if (scope.closed) return;
        this.#screen.widgets.sitemessage(failureText(error, this.#screen.e));
        this.#screen.close();
      },
    );
  }

  #hand(link: string): void {
    const { settings, user } = this.#screen;
    const { added } = this.handle.clbks;
    const address = user.address.value;
    settings.set("common", "lastuploadedvideo", { link, name: "", wasclbk: added.size > 0, address });
    tell(added, link);
  }

  get #data(): Data {
    return { live: this.#live, isNew: this.#isNew, isKeyShown: this.#isKeyShown, isAlone: this.#isAlone, on: this.#on };
  }

  readonly #on: Data["on"] = {
    copy: (text) => {
      const { e, widgets } = this.#screen;
      void copycleartext(text).then((isCopied) => isCopied && widgets.sitemessage(e("successcopied")));
    },
    toggle: () => {
      this.#isKeyShown = !this.#isKeyShown;
      this.#draw(this.#data);
    },
    done: () => this.#screen.close(),
  };
}

function index({ live, isNew, isKeyShown, isAlone, on, e }: TemplateData<Data, "streampeertube">): Template {
  if (!live)
    return html`<div class="empty">
      <span class="spinner" role="status" aria-label="${e("loading")}"></span>
      <p>${e(isNew ? "streamCreating" : "loading")}</p>
    </div>`;
  const copy = (text: string, name: string) => html`
    <button
      class="icon-button"
      aria-label="${e("labelled", { label: e("copy"), value: name })}"
      @click=${() => on.copy(text)}
    >
      ${icon("copy")}
    </button>
  `;
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      ${
        isNew
          ? html`<p class="notice notice-good" role="status">
              ${icon("check-circle")}<span>${e("streamCreated")}</span>
            </p>`
          : html`<p class="note">${e("streamLinks")}</p>`
      }
      <div class="field">
        <label class="field-label" for="stream-address">${e("linkRTMP")}</label>
        <span class="input">
          <input class="code" id="stream-address" readonly .value=${live.rtmpUrl} />${copy(live.rtmpUrl, e("linkRTMP"))}
        </span>
      </div>
      <div class="field">
        <label class="field-label" for="stream-key">${e("linkStreamKey")}</label>
        <span class="input">
          <input
            class="code"
            id="stream-key"
            type="${isKeyShown ? "text" : "password"}"
            readonly
            autocomplete="off"
            aria-describedby="stream-key-hint"
            .value=${live.streamKey}
          />
          <button
            class="icon-button"
            aria-label="${e(isKeyShown ? "streamKeyHide" : "streamKeyShow")}"
            @click=${on.toggle}
          >
            ${icon(isKeyShown ? "eye-slash" : "eye")}
          </button>
          ${copy(live.streamKey, e("linkStreamKey"))}
        </span>
        <span class="field-hint" id="stream-key-hint">${e("streamKeyWarning")}</span>
      </div>
      <p class="notice">${icon("info")}<span>${e("streamQuality")}</span></p>
      <button class="button button-strong" @click=${on.done}>${e(isAlone ? "pictureDone" : "streamGoOn")}</button>
    </div>
  `;
}
