/** Asks whether a post is kept on the device with its video or without: videos are large. */
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, TemplateData } from "../../frame/screen";
import type { pShare } from "../../payloads/shown-post";
import { html, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";

declare module "../../frame/load-record" {
  interface ScreenData {
    downloadMedia: { readonly item?: "post"; readonly obj: Pick<pShare, "txid"> };
  }
  interface ScreenAnswers {
    /** Whether the video is kept as well. If the window is closed, nothing is kept. */
    downloadMedia: boolean;
  }
}

interface Data {
  readonly choose: (withVideo: boolean) => void;
}

export default nModule("downloadMedia", { create: (screen) => new DownloadQuestion(screen), index });

class DownloadQuestion {
  readonly #screen: Screen<"downloadMedia">;

  constructor(screen: Screen<"downloadMedia">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "withoutButtons normalizedmobile", header: this.#screen.e("doYouDownloadVideo") };
  }

  getdata({ essenseData: { obj } }: OpeningOf<"downloadMedia">): Data {
    if (!obj) throw notShown();
    return { choose: (withVideo) => this.#screen.answer(withVideo) };
  }
}

function index({ choose, e }: TemplateData<Data, "downloadMedia">): Template {
  return html`<div class="dialog-buttons">
    <button class="button no" @click=${() => choose(false)}>${e("no")}</button>
    <button class="button button-strong yes" @click=${() => choose(true)}>${e("yes")}</button>
  </div>`;
}
