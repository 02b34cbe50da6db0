/** What a proxy does for those who administer it. Each proxy has its own state: what somebody changes there is changed nowhere else. */
import type { Administration, Command, ProxySettings, SettingsChange } from "../../src/net/wire/administration";
import type { ProxyPaths } from "../../src/net/wire/proxy";
import { Refusal } from "../contract";
import { Denial } from "./denial";
import type { Doors, Ports } from "./doors";
import type { FirstCoins } from "./first-coins";
import type { Kept, Memory } from "./memory";
import type { Nodes } from "./nodes";
import type { OwnNode } from "./own-node";

type Answer<Name extends Command> = Administration[Name]["answer"];
type Commands = {
  readonly [Name in Command]: (data: Administration[Name]["data"]) => Answer<Name> | Promise<Answer<Name>>;
};
/** Commands that have a path of their own. */
type Order =
  | "closeallwss"
  | "heapdump"
  | "clearrmt"
  | "clearcache"
  | "clearlogs"
  | "peertube/restart"
  | "wallet/clearexecuting"
  | "nodes/clearnodesstats"
  | "nodes/addfromtemp";
type Orders = { readonly [Path in Order]: (data: ProxyPaths[Path]["data"]) => object };

export interface Administered {
  readonly memory: Memory;
  readonly doors: Doors;
  readonly coins: FirstCoins;
  readonly nodes: Nodes;
  readonly ownNode: OwnNode;
  /** The proxy runs on somebody's own computer: whoever is signed in there may administer it. */
  readonly hasEverybody: boolean;
  /** Ends all lines of its socket. */
  hangUp(): void;
}

const HIGHEST_PORT = 65_535;
const done = {};

export class ProxyAdministration {
  readonly #about: Administered;
  readonly #commands: Commands;
  readonly orders: Orders;

  constructor(about: Administered) {
    this.#about = about;
    const { memory, coins, nodes, ownNode, hangUp } = about;
    const change = (news: Partial<Kept>) => {
      memory.change(news);
      return done;
    };
    const add = (list: "admins" | "bots" | "transactions", ...entries: readonly string[]) =>
      change({ [list]: [...memory.now[list], ...entries] });
    const remove = (list: "admins" | "bots" | "transactions", entry: string) =>
      change({ [list]: memory.now[list].filter((one) => one !== entry) });
    const count = (from: Partial<Kept["counted"]>) => change({ counted: { ...memory.now.counted, ...from } });
    const quietly = (act: () => void) => {
      act();
      return done;
    };
    const later = (work: Promise<void>) => work.then(() => done);
    this.#commands = {
      "get.settings": () => this.settings,
      "set.server.settings": ({ settings }) => this.#set(settings),
      "set.server.defaultssl": () => change({ certificate: "" }),
      "set.server.firebase.clear": () => change({ firebaseId: "" }),
      "set.admins.add": ({ address }) => add("admins", address),
      "set.admins.remove": ({ address }) => remove("admins", address),
      "set.wallet.setkey": ({ key, privatekey }) => quietly(() => coins.setKey(key, privatekey)),
      "set.wallet.apply": ({ key }) => quietly(() => coins.applyKey(key)),
      "set.wallet.removeKey": ({ key }) => quietly(() => coins.removeKey(key)),
      "set.translateapi.settings": ({ api }) => change({ translation: api }),
      "bots.get": () => ({ bots: memory.now.bots }),
      "bots.add": ({ address }) => add("bots", address),
      "bots.addlist": ({ addresses }) => add("bots", ...addresses),
      "bots.remove": ({ address }) => remove("bots", address),
      "atransactions.get": () => ({ atransactions: memory.now.transactions }),
      "atransactions.add": ({ txid }) => add("transactions", txid),
      "atransactions.addlist": ({ txids }) => add("transactions", ...txids),
      "atransactions.remove": ({ txid }) => remove("transactions", txid),
      "tor.start": () => change({ torSince: Date.now() }),
      "tor.stop": () => change({ torSince: 0 }),
      "node.install": () => later(ownNode.install()),
      "node.breakInstall": () => quietly(() => ownNode.breakInstall()),
      "node.update": () => later(ownNode.update()),
      "node.delete": ({ all = false }) => later(ownNode.remove(all)),
      "set.node.enabled": ({ enabled }) => quietly(() => ownNode.enable(enabled)),
      "set.node.defaultPaths": () => quietly(() => ownNode.place()),
      "set.node.check": () => done,
      // A proxy on somebody's computer opens a dialog for these two. Here somebody has chosen this
      "set.node.binPath": () => quietly(() => ownNode.place({ binPath: "/opt/tessarine/tessarined" })),
      "set.node.ndataPath": () => quietly(() => ownNode.place({ ndataPath: "/srv/tessarine/data" })),
      "set.node.dumpWallet": () => ({ filename: ownNode.exportWallet() }),
      "set.node.importWallet": () => quietly(() => ownNode.importWallet()),
      "set.node.wallet.getnewaddress": () => ownNode.newAddress(),
      "set.node.wallet.sendtoaddress": ({ address, amount }) => ownNode.send(address, amount),
    };
    this.orders = {
      closeallwss: () => quietly(hangUp),
      heapdump: () => done,
      clearrmt: () => count({ remote: Date.now() }),
      clearcache: () => count({ cache: Date.now() }),
      clearlogs: () => done,
      "peertube/restart": () => count({ videos: Date.now() }),
      "wallet/clearexecuting": () => quietly(() => coins.forgetPayments()),
      "nodes/clearnodesstats": () => count({ nodes: Date.now() }),
      "nodes/addfromtemp": ({ keynode }) => {
        if (!nodes.candidates.some(({ key }) => key === keynode)) throw new Denial("nonode");
        return change({ admitted: [...memory.now.admitted, keynode] });
      },
    };
  }

  /** Refuses whoever may not do this. `person`: an address, or "" for a visitor. */
  admit(person: string, action?: unknown): void {
    // The application on the same computer asks for the settings before anybody has signed in
    const isFree = this.#about.hasEverybody && action === "get.settings";
    if (!isFree && !this.mayChange(person)) throw new Denial("noadmin");
  }

  mayChange(person: string): boolean {
    const { memory, hasEverybody } = this.#about;
    return hasEverybody ? person !== "" : memory.now.admins.includes(person);
  }

  command({ action, data }: { readonly action: string; readonly data: object }): object | Promise<object> {
    if (!Object.hasOwn(this.#commands, action)) throw new Denial("action");
    return (this.#commands[action as Command] as (data: unknown) => object | Promise<object>)(data ?? {});
  }

  get settings(): ProxySettings {
    const { memory, doors } = this.#about;
    const { hexCaptcha, domain, tor, firebaseId, node } = memory.now;
    const { https, wss } = doors.ports;
    return {
      server: {
        enabled: doors.isOpen,
        hexCaptcha,
        domain,
        https: String(https),
        wss: String(wss),
        ports: { https, wss },
      },
      tor: { enabled3: tor.mode, useSnowFlake2: tor.useSnowFlake2, customObfs4: tor.customObfs4 },
      firebase: { id: firebaseId },
      node: { enabled: node.isOn, binPath: node.binPath, ndataPath: node.ndataPath },
    };
  }

  /** Of files and keys only the names stay: they have done their work once they are here. */
  async #set(settings: SettingsChange): Promise<object> {
    const { memory, doors } = this.#about;
    const { enabled = doors.isOpen, ports = {}, hexCaptcha, domain, ssl, firebase } = settings;
    const { torenabled3: mode, useSnowFlake2, customObfs4 } = settings;
    await this.#move(enabled, {
      https: Number(ports.https ?? doors.ports.https),
      wss: Number(ports.wss ?? doors.ports.wss),
    });
    memory.change({
      ...(hexCaptcha !== undefined && { hexCaptcha }),
      ...(domain !== undefined && { domain }),
      ...(ssl && { certificate: ssl.name }),
      ...(firebase && { firebaseId: firebase.id }),
      tor: {
        ...memory.now.tor,
        ...(mode && { mode }),
        ...(useSnowFlake2 !== undefined && { useSnowFlake2 }),
        ...(customObfs4 !== undefined && { customObfs4 }),
      },
      ...(mode && { torSince: Date.now() }),
    });
    return done;
  }

  async #move(isOpen: boolean, ports: Ports): Promise<void> {
    const { doors } = this.#about;
    for (const port of [ports.https, ports.wss])
      if (!Number.isInteger(port) || port < 1 || port > HIGHEST_PORT) throw new Refusal(-8, `No port: ${port}`);
    if (isOpen) await doors.open(ports);
    else doors.shut(ports);
  }
}
