/**
 * The camera as a reader of QR codes: requests of shops, links into the application, and addresses that get coins.
 * Everything else is passed over.
 */
import type decodeCode from "qr/decode.js";
import { toOutputScript } from "../../chain/address";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import type { ScannerOptions } from "./options";
import "./index.css";

interface Data {
  readonly look: "opens" | "reads" | "refused";
  readonly again: () => void;
}

/** Milliseconds between two looks through the camera. */
const PACE = 500;
/** Pixels of the picture that is searched. More would only take longer. */
const LARGEST = 800;

export default nModule("qrscanner", { create: (screen) => new Scanner(screen), index });

class Scanner {
  readonly #screen: Screen<"qrscanner">;
  #options: ScannerOptions = {};
  #look: Data["look"] = "opens";
  #started: Started<"qrscanner", Data> | undefined;

  constructor(screen: Screen<"qrscanner">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "qrscannerwnd normalizedmobile maxheight", header: this.#screen.e("scanqrcode"), noButtons: true };
  }

  getdata({ essenseData }: OpeningOf<"qrscanner">): Data {
    this.#options = essenseData;
    this.#look = "opens";
    return this.#data;
  }

  async init(started: Started<"qrscanner", Data>): Promise<void> {
    this.#started = started;
    await this.#start();
  }

  async #start(): Promise<void> {
    const { scope, el } = this.#started ?? {};
    const film = el?.querySelector("video");
    if (!scope || !film) return;
    try {
      const { CRVMediaCs } = await import("../../page/media-permissions");
      const camera = new CRVMediaCs(this.#screen.app.shell);
      await camera.permissions({ video: true });
      const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: "environment" } });
      const stop = () => {
        for (const track of stream.getTracks()) track.stop();
      };
      if (scope.closed) return stop();
      scope.own(stop);
      film.srcObject = stream;
      await film.play();
      this.#show("reads");
      const { default: decode } = await import("qr/decode.js");
      this.#read(film, decode);
    } catch {
      this.#show("refused");
    }
  }

  #read(film: HTMLVideoElement, decode: typeof decodeCode): void {
    const { scope } = this.#started ?? {};
    if (!scope || scope.closed) return;
    const words = wordsIn(film, decode);
    if (words && this.#take(words)) return;
    scope.timeout(() => this.#read(film, decode), PACE);
  }

  /** Does what a code asks for. Answers false if it is nothing that the scanner knows. */
  #take(words: string): boolean {
    const { answer, close, nav, sdk } = this.#screen;
    const { answers, typeoflink } = this.#options;
    if (answers) {
      answer(words);
      return true;
    }
    if (!typeoflink && isAddress(words)) {
      close();
      const essenseData = { action: "send", address: words, simple: true } as const;
      void nav.api.load({ id: "wallet", inWnd: true, history: true, essenseData }).catch(() => {});
      return true;
    }
    if (!URL.canParse(words)) return false;
    const ext = new URL(words).searchParams.get("ext");
    const kind = ext ? "pay" : nav.ownLinks.thislink(words) ? "redirect" : undefined;
    if (typeoflink && kind !== typeoflink) return false;
    close();
    // Read from the link as it is written: `URLSearchParams` would turn a plus into a space
    if (ext) void sdk.external.open(/[?&]ext=([^&]*)/.exec(words)?.[1] ?? ext).catch(reportError);
    else if (kind === "redirect") void nav.api.load({ href: nav.thisSiteLink(words), history: true }).catch(() => {});
    return true;
  }

  #show(look: Data["look"]): void {
    this.#look = look;
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    return { look: this.#look, again: () => void this.#start() };
  }
}

/** Codes of most wallets hold just an address. */
function isAddress(words: string): boolean {
  try {
    toOutputScript(words);
    return true;
  } catch {
    return false;
  }
}

function wordsIn(film: HTMLVideoElement, decode: typeof decodeCode): string | undefined {
  const { videoWidth, videoHeight } = film;
  const part = Math.min(1, LARGEST / Math.max(videoWidth, videoHeight, 1));
  const [width, height] = [Math.round(videoWidth * part), Math.round(videoHeight * part)];
  if (width === 0 || height === 0) return undefined;
  const context = new OffscreenCanvas(width, height).getContext("2d", { willReadFrequently: true });
  context?.drawImage(film, 0, 0, width, height);
  const pixels = context?.getImageData(0, 0, width, height);
  try {
    return pixels && decode(pixels);
  } catch {
    return undefined;
  }
}

function index({ again, e, look }: TemplateData<Data, "qrscanner">): Template {
  return html`
    <div class="scanner">
      <video playsinline muted ?hidden=${look === "refused"} aria-label="${e("scanqrcode")}"></video>
      ${
        look === "refused"
          ? html`<div class="empty" role="alert">
              ${icon("camera")}
              <p>${e("cameranotavailable")}</p>
              <button class="button" @click=${again}>${e("tryagain")}</button>
            </div>`
          : html`<span class="scanner-frame" aria-hidden="true"></span>`
      }
    </div>
  `;
}
