/** An app's files: "b_manifest.json", which says what it is, and its icon "b_icon.png". */
import { CodedError } from "../base/coded-error";
import type { DeviceStorage } from "../page/device-storage";
import { bytesOf } from "./bytes";
import type { AppRecord, Manifest } from "./host-contract";
import { readManifest } from "./manifest";
import { scopeOf } from "./records";
import type { Sites } from "./sites";

/** Bytes: what is kept of apps lies beside keys, drafts and the queue. */
const MOST = { manifest: 100 * 1024, icon: 1024 * 1024 };
/** Milliseconds after which a manifest is asked for again. */
const FRESH = 2 * 60 * 60 * 1000;
const PATIENCE = 20_000;
const PASSED_ON = /^(?:missing|discrepancy):/;

export class Resources {
  readonly #sites: Sites;
  readonly #storage: DeviceStorage;
  readonly #me: string;

  /** `me`: the address of whom the apps work for. */
  constructor(sites: Sites, storage: DeviceStorage, me: string) {
    this.#sites = sites;
    this.#storage = storage;
    this.#me = me;
  }

  scopeOf(record: AppRecord): string {
    return scopeOf(record, this.#me);
  }

  /** Fails with the short code of what is wrong with them; the manifest's comes first, since without a server both are missing. */
  async load(record: AppRecord): Promise<Manifest> {
    const icon = this.#checkIcon(record);
    icon.catch(() => {});
    const manifest = await this.manifest(record);
    await icon;
    return manifest;
  }

  async manifest(record: AppRecord): Promise<Manifest> {
    const scope = this.#sites.originOf(this.scopeOf(record));
    try {
      const bytes = await bytesOf(await ask(`${scope}/b_manifest.json`), MOST.manifest);
      const manifest = readManifest(new TextDecoder().decode(bytes), scope);
      if (manifest.id !== record.id) throw new CodedError("discrepancy:id");
      if (manifest.develop !== (record.develop === true)) throw new CodedError("discrepancy:develop");
      // Anybody can register somebody else's host; its manifest says whose it is
      const isAuthor = manifest.author === record.address || (!record.address && !record.hash);
      if (!isAuthor) throw new CodedError("discrepancy:author");
      return manifest;
    } catch (error) {
      if (error instanceof CodedError && PASSED_ON.test(String(error.code))) throw error;
      throw new CodedError("import:manifest", { cause: error });
    }
  }

  /** The device has a new copy of the manifest. */
  stamp(id: string): void {
    this.#storage.setItem(stampOf(id), String(Date.now()));
  }

  /** Whether the copy on the device is still good. */
  isFresh(id: string): boolean {
    const age = Date.now() - Number(this.#storage.getItem(stampOf(id)));
    return age >= 0 && age < FRESH;
  }

  iconOf(record: AppRecord): string {
    try {
      return `${this.#sites.originOf(this.scopeOf(record))}/b_icon.png`;
    } catch {
      return "";
    }
  }

  async #checkIcon(record: AppRecord): Promise<void> {
    try {
      const answer = await ask(`${this.#sites.originOf(this.scopeOf(record))}/b_icon.png`);
      const { length } = await bytesOf(answer, MOST.icon);
      if (!answer.ok || length === 0) throw new CodedError("icon");
    } catch (error) {
      throw new CodedError("import:icon", { cause: error });
    }
  }
}

function ask(address: string): Promise<Response> {
  return fetch(address, { credentials: "omit", signal: AbortSignal.timeout(PATIENCE) });
}

function stampOf(id: string): string {
  return `res_ts_${id}_manifest`;
}
