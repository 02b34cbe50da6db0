/** Files from the network that a phone keeps, by their addresses. They may go at any time: whoever needs one for good keeps it elsewhere. */
import { CodedError } from "../../base/coded-error";
import { MD5 } from "../../base/fingerprints";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { OwnFiles } from "../../page/shell";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly storage: OnDemand<KeptFiles>;
  }
}

const FOLDER = "internal";

export default class KeptFiles {
  readonly #files: OwnFiles | undefined;

  constructor({ shell }: Pick<Application, "shell">) {
    this.#files = shell.plugins.ownFiles;
  }

  /** Answers where the page finds it; nothing outside the phone. */
  async saveFile(address: string, data: Blob): Promise<string | undefined> {
    if (!this.#files) return undefined;
    await this.#files.write(pathOf(address), data);
    const files = await this.#files.list(FOLDER);
    return files.find(({ name }) => name === MD5(address))?.url;
  }

  /** Fails for what isn't there. */
  async loadFile(address: string): Promise<Blob> {
    if (!this.#files) throw new CodedError("notsupported");
    const file = await this.#files.load(pathOf(address));
    return file.type ? file : new Blob([file], { type: "file" });
  }

  /** Removes what was written at that time or before. One that stays doesn't keep the others. */
  async clearStorage(until: Date): Promise<void> {
    if (!(until instanceof Date) || Number.isNaN(until.getTime())) throw new Error("Invalid date object");
    if (!this.#files) throw new CodedError("notsupported");
    const files = this.#files;
    const old = (await files.list(FOLDER)).filter(
      ({ isFolder, changed = Infinity }) => !isFolder && changed <= until.getTime(),
    );
    await Promise.allSettled(old.map(({ name }) => files.remove(`${FOLDER}/${name}`)));
  }
}

function pathOf(address: string): string {
  return `${FOLDER}/${MD5(address)}`;
}
