/** Keeps pictures of posts on the person's device. Screens that show such pictures make their own, so it loads with them. */
import { b64toBlob, dataPart } from "../base/base64";
import { codeOf } from "../base/coded-error";
import { fkit } from "../base/file-kinds";
import type { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import type { Mobile } from "../page/mobile";
import type { Shell } from "../page/shell";
import { longtap } from "./long-tap";
import { imagetojpegifneed, srcToData } from "./picture-conversion";
import { p_saveAs, p_saveAsOnPhone, type SavedFile } from "./saving";
import type { Widgets } from "./widgets";

export interface SaveImagesHost {
  readonly shell: Shell;
  readonly widgets: Pick<Widgets, "menuDialog" | "globalpreloader" | "successCheck" | "sitemessage">;
  readonly vibration: Mobile["vibration"];
  readonly e: Translate;
  /** The touch layout is on. */
  readonly touch: () => boolean;
}

export class SaveImages {
  readonly #host: SaveImagesHost;

  constructor(host: SaveImagesHost) {
    this.#host = host;
  }

  /** Offers to save the picture when a finger rests on it. */
  init(element: HTMLElement, scope: Scope): void {
    if (!this.#host.touch()) return;
    const offer = () => {
      this.#host.vibration.small();
      const address = ["original", "src", "i"].map((name) => element.getAttribute(name)).find(Boolean);
      const name = element.getAttribute("save") ?? "";
      if (address) scope.timeout(() => this.dialog(name, address), 200);
    };
    longtap(element, offer, scope);
  }

  /** The menu with the offer. It stays open for another try when the picture can't be loaded. */
  dialog(name: string, address: string): void {
    const { widgets, e } = this.#host;
    const action = async (done: () => void) => {
      widgets.globalpreloader(true, true);
      try {
        const file = await imagetojpegifneed({ base64: await srcToData(address), name });
        await this.save(file.base64, file.name ?? name).then(
          () => widgets.successCheck(),
          (error: unknown) => widgets.sitemessage([e("e13230"), codeOf(error, "")].filter(Boolean).join(": ")),
        );
        done();
      } catch {
        // The picture was not to be had
      } finally {
        widgets.globalpreloader(false);
      }
    };
    widgets.menuDialog({
      items: [{ text: e("saveimage"), icon: "download-simple", class: "itemmain", action }],
    });
  }

  /** Saves a picture under a file name. */
  async save(base64: string, fileName: string): Promise<SavedFile> {
    const [, name = fileName, format = fkit.extensionBase64(base64)] = /^(.+)\.([^.]+)$/.exec(fileName) ?? [];
    const { files } = this.#host.shell.plugins;
    if (files) {
      const type = `image/${format === "jpg" ? "jpeg" : format}`;
      return p_saveAsOnPhone(files, b64toBlob(dataPart(base64), type), `${name}.${format}`, true);
    }
    p_saveAs({ file: base64, format, name });
    return { name };
  }
}
