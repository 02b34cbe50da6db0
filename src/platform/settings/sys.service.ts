/**
 * Chain nodes of the person's own: those that a proxy server lists for everybody, and those that only this device knows. The latter's users
 * and passwords are sealed, and never leave the device.
 */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { canEncrypt, decrypt, encrypt } from "../../identity/cryptography";
import { installationKey, type InstallationKey } from "../../identity/installation-key";
import { replaceItem } from "../../page/device-storage";
import { exclusively } from "../../page/taking-turns";
import { parsed, record } from "../../payloads/reading";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly sys: OnDemand<OwnNodes>;
  }
}

interface Credentials {
  readonly rpcuser?: string;
  readonly rpcpwd?: string;
}

interface Described {
  /** Names the node. */
  readonly host: string;
  readonly port?: string;
  /** Port of its socket. */
  readonly ws?: string;
  readonly nodename?: string;
  readonly locally?: boolean;
  /** Address of the account that has added it to this device. */
  readonly addedby?: string;
  /** A date's text. */
  readonly date?: string;
}

export interface OwnNode extends Described, Credentials {}

/** As it lies on the device. Older versions kept the credentials in the clear. */
interface Kept extends Described, Credentials {
  readonly sealed?: string;
}

type App = Pick<Application, "deviceStorage" | "sdk" | "shell" | "user">;

const STORED = "usernodes";

export default class OwnNodes {
  readonly #app: App;
  readonly #key: InstallationKey;

  constructor(app: App) {
    this.#app = app;
    this.#key = installationKey(app.shell.plugins.protectedStore);
  }

  // ---------- For everybody ----------

  createproxy(node: OwnNode): Promise<unknown> {
    return this.#app.sdk.apiProxy.api("nodes.create", withoutCredentials(node));
  }

  /** What the proxy itself has found out about the node doesn't go back to it. */
  updateproxy(node: OwnNode & { readonly stable?: unknown; readonly statistic?: unknown }): Promise<unknown> {
    const { stable: _, statistic: __, ...described } = node;
    return this.#app.sdk.apiProxy.api("nodes.update", withoutCredentials(described));
  }

  revokeproxy({ host }: Pick<OwnNode, "host">): Promise<unknown> {
    return this.#app.sdk.apiProxy.api("nodes.revoke", { host });
  }

  // ---------- On this device ----------

  /** The newest first. */
  list(): Promise<readonly OwnNode[]> {
    return exclusively(STORED, async () => Promise.all((await this.#read()).map((kept) => this.#open(kept))));
  }

  /** Fails with "nodethere" when the device has one with this host. */
  createlocally(node: OwnNode): Promise<OwnNode> {
    const added = { ...node, addedby: this.#app.user.address.value, date: new Date().toISOString() };
    return exclusively(STORED, async () => {
      const nodes = await this.#read();
      if (nodes.some(({ host }) => host === node.host)) throw new CodedError("nodethere");
      this.#write([await this.#seal(added), ...nodes]);
      return added;
    });
  }

  /** Takes over what the person can change. Fails with "ul100" when the device has none with this host. */
  updatelocally({ host, port, ws, nodename, rpcuser, rpcpwd }: OwnNode): Promise<OwnNode> {
    return exclusively(STORED, async () => {
      const nodes = await this.#read();
      const kept = nodes.find((node) => node.host === host);
      if (!kept) throw new CodedError("ul100");
      const described = { ...kept, ...given({ port, ws, nodename }) };
      const credentials = given({ rpcuser, rpcpwd });
      // Credentials that don't change stay sealed: the keystore may be out of reach just now
      const changed = Object.keys(credentials).length > 0 ? await this.#reseal(described, credentials) : described;
      this.#write(nodes.map((node) => (node === kept ? changed : node)));
      return this.#open(changed);
    });
  }

  revokelocally({ host }: Pick<OwnNode, "host">): Promise<void> {
    return exclusively(STORED, async () => {
      const nodes = await this.#read();
      const place = nodes.findIndex((node) => node.host === host);
      this.#write(nodes.filter((_, index) => index !== place));
    });
  }

  async #read(): Promise<readonly Kept[]> {
    const { list } = record(parsed(this.#app.deviceStorage.getItem(STORED)));
    const nodes = (Array.isArray(list) ? list : []).filter(
      (node): node is Kept => typeof record(node)["host"] === "string",
    );
    if (!nodes.some(isOpen)) return nodes;
    try {
      const sealed = await Promise.all(nodes.map(async (node) => (isOpen(node) ? this.#seal(node) : node)));
      this.#write(sealed);
      return sealed;
    } catch {
      // The next reading tries again
      return nodes;
    }
  }

  #write(list: readonly Kept[]): void {
    if (!replaceItem(this.#app.deviceStorage, STORED, JSON.stringify({ list }))) throw new CodedError("notkept");
  }

  async #seal({ rpcuser, rpcpwd, ...described }: OwnNode): Promise<Kept> {
    if (!rpcuser && !rpcpwd) return described;
    if (!canEncrypt()) throw new CodedError("notkept");
    const sealed = await encrypt(JSON.stringify({ rpcuser, rpcpwd }), await this.#key.make());
    return { ...described, sealed };
  }

  /** Seals changed credentials. Fails when the one that stays can't be read, as it would be lost. */
  async #reseal({ sealed, ...node }: Kept, credentials: Credentials): Promise<Kept> {
    const areAllNew = Object.keys(credentials).length === 2;
    const before = sealed && !areAllNew ? await this.#unseal(sealed) : {};
    return this.#seal({ ...node, ...before, ...credentials });
  }

  async #unseal(sealed: string): Promise<Credentials> {
    try {
      return record(JSON.parse(await decrypt(sealed, (await this.#key.find()) ?? "")));
    } catch (cause) {
      throw new CodedError("notkept", { cause });
    }
  }

  /**
   * Without its credentials if the installation's key isn't the one that has sealed them: people can write them anew.
   */
  async #open({ sealed, ...node }: Kept): Promise<OwnNode> {
    return sealed ? { ...node, ...(await this.#unseal(sealed).catch(() => ({}))) } : node;
  }
}

function given<Values extends object>(values: Values): Partial<Values> {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined)) as Partial<Values>;
}

function isOpen({ rpcuser, rpcpwd }: Credentials): boolean {
  return Boolean(rpcuser || rpcpwd);
}

function withoutCredentials({ rpcuser: _, rpcpwd: __, ...described }: OwnNode): Described {
  return described;
}
