/** Camera and microphone: the phone's system has to allow them before the page may open them. The scanner of QR codes asks here. */
import { CodedError } from "../base/coded-error";
import { developerNote } from "./phone/developer-note";
import type { MediaKind, Shell } from "./shell";

export interface MediaSettings {
  readonly audio?: boolean;
  readonly video?: boolean;
}

export class CRVMediaCs {
  readonly #shell: Pick<Shell, "kind" | "ios" | "plugins">;

  constructor(shell: Pick<Shell, "kind" | "ios" | "plugins">) {
    this.#shell = shell;
  }

  /** Fails with "permissions" unless everything that is wanted may be used. Browsers ask by themselves, when the stream is opened. */
  async permissions({ audio, video }: MediaSettings): Promise<void> {
    if (this.#shell.kind !== "phone") return;
    const wanted: MediaKind[] = [];
    if (audio) wanted.push("microphone");
    // iOS opens no camera without the microphone
    if (video) wanted.push("camera", ...(this.#shell.ios ? (["microphone"] as const) : []));
    for (const kind of wanted) {
      if (await this.#isAllowed(kind)) continue;
      developerNote("No permission", kind);
      throw new CodedError("permissions");
    }
  }

  async get(settings: MediaSettings): Promise<MediaStream> {
    await this.permissions(settings);
    return navigator.mediaDevices.getUserMedia(settings);
  }

  async #isAllowed(kind: MediaKind): Promise<boolean> {
    const { heldPermissions, permissions } = this.#shell.plugins;
    const no = () => false;
    if (this.#shell.ios) return (await heldPermissions?.[kind]().catch(no)) === true;
    if (!permissions) return false;
    return (await permissions.check(kind).catch(no)) || (await permissions.request(kind).catch(no));
  }
}
