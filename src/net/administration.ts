/**
 * The one client for whoever watches a proxy or administers it. It belongs to one server for good: what a screen has begun with it ends there,
 * whatever is watched meanwhile. Each answer is checked once, when it arrives; what comes out may be shown as it is.
 *
 *     const server = new Administration(proxy, { charted: CHARTED });
 *     const report = await server.report();
 *     await server.command("set.admins.add", { address });
 *
 * It fails with `Refused` when the server has said no. With any other failure nobody knows whether it was done; nothing is ever sent twice.
 * No failure carries a cause: servers may repeat what they were sent, secrets too.
 */
import { CodedError, codeOf } from "../base/coded-error";
import type { Scope } from "../base/scope";
import { toOutputScript } from "../chain/address";
import { isUnanswered, NetworkFailure, TIMED_OUT } from "./failures";
import type { Path as PathName, PathData, Proxy16 } from "./proxy";
import { ServerHistory, type Way } from "./server-history";
import { at, figure, lines, membersOf, readReport, words, type ServerReport } from "./server-report";
import type { Administration as Commands, Command, TorMode } from "./wire/administration";
import type { BlockLink } from "./wire/proxy";

export type { ServerReport } from "./server-report";

/** What only administrators get to see. */
export interface ServerSettings {
  readonly isOn: boolean;
  readonly hexCaptcha: boolean;
  readonly domain: string;
  readonly https: number;
  readonly wss: number;
  readonly tor: TorMode | "";
  readonly useSnowFlake2: boolean;
  readonly bridges: readonly string[];
  /** The application that gets push messages. */
  readonly firebaseId: string;
  readonly node: { readonly isOn: boolean; readonly binPath: string; readonly ndataPath: string };
}

/** Which blocks the server's nodes hold. */
export interface Forks {
  readonly chains: readonly (readonly Link[])[];
  readonly common: readonly Link[];
  readonly commonHeight: number;
}
interface Link {
  readonly height: number;
  readonly hash: string;
}

/** A figure about push messages, by whatever name the server keeps it. */
export interface NamedFigure {
  readonly name: string;
  readonly value: string;
}

/** The server has answered, and won't. */
export class Refused extends CodedError {
  /** What it said, as plain text on one line; empty where it may have repeated a secret. */
  readonly words: string;

  constructor(code: string | number, answer: string) {
    super(code);
    this.words = answer;
  }
}

/** Paths without an answer that anybody reads. */
type Order = Extract<
  PathName,
  | "closeallwss"
  | "heapdump"
  | "clearrmt"
  | "clearcache"
  | "clearlogs"
  | "peertube/restart"
  | "wallet/clearexecuting"
  | "nodes/clearnodesstats"
  | "nodes/addfromtemp"
>;

/** The person isn't known there: nothing was done. */
const UNPROVEN = 401;
/** The person has closed a dialog of the server's own. */
export const CANCELLED = "cancel";
/** These send secrets, which no error may repeat. */
const SECRET: ReadonlySet<Command> = new Set(["set.server.settings", "set.wallet.setkey", "set.translateapi.settings"]);
const TXID = /^[\da-f]{64}$/i;
const CHAINS = 1000;
const LINKS = 1000;

export interface Heard {
  /** A new state. `isPoint`: the charts have one more point. */
  report?(report: ServerReport, isPoint: boolean): void;
  /** Only when they have changed. */
  settings?(settings: ServerSettings): void;
  /** It has other ports or another name now. */
  moved?(): void;
  /** The application asks another of its nodes. */
  node?(): void;
}

export class Administration {
  readonly proxy: Proxy16;
  readonly history: ServerHistory;

  /** `charted`: the figures that charts can show. */
  constructor(proxy: Proxy16, { charted = [] }: { readonly charted?: readonly Way[] } = {}) {
    this.proxy = proxy;
    this.history = new ServerHistory(charted);
  }

  /** How people know it. It changes when the server moves. */
  get name(): string {
    return words(this.proxy.get.name());
  }

  /** "gateway": the page itself asks nodes, and there is nothing to administer. */
  get kind(): "server" | "computer" | "gateway" {
    if (this.proxy.localnodes) return "gateway";
    return this.proxy.direct ? "computer" : "server";
  }

  /** Everybody who is signed in administers the proxy of their own computer. `address`: theirs, or "". */
  isAdministrator(address: string, report: ServerReport | undefined): boolean {
    if (!address || !report || this.kind === "gateway") return false;
    return this.kind === "computer" || report.admins.includes(address);
  }

  async report(): Promise<ServerReport> {
    const { info } = await this.#safely(this.proxy.get.info());
    // A server that says nothing of itself would look like one at rest
    if (Object.keys(membersOf(info)).length === 0) throw new NetworkFailure();
    this.history.add(info, Date.now());
    return readReport(info);
  }

  /** What it has kept of its past goes into `history`. False when that is nothing that anybody can read. */
  async recall(): Promise<boolean> {
    const points = at(await this.#safely(this.proxy.get.stats()), "stats");
    if (!Array.isArray(points)) return false;
    this.history.take(points, Date.now());
    return true;
  }

  async forks(): Promise<Forks | undefined> {
    const chain = at(await this.#safely(this.proxy.fetch("nodes/chain")), "chain");
    if (!chain) return undefined;
    const chains = Object.values(at(chain, "chains") ?? {}).slice(0, CHAINS);
    return {
      chains: chains.map(readLinks),
      common: readLinks(at(chain, "commonchain")),
      commonHeight: figure(at(chain, "commonHeight")),
    };
  }

  async settings(): Promise<ServerSettings> {
    const settings = await this.#ask("get.settings", {});
    // They would read as if all were off
    if (Object.keys(membersOf(settings)).length === 0) throw new NetworkFailure();
    return readSettings(settings);
  }

  async bots(): Promise<readonly string[]> {
    return lines(at(await this.#ask("bots.get", {}), "bots"));
  }

  /** Posts that the server's feeds make use of. */
  async transactions(): Promise<readonly string[]> {
    return lines(at(await this.#ask("atransactions.get", {}), "atransactions"));
  }

  async pushFigures(): Promise<readonly NamedFigure[]> {
    return named(await this.#safely(this.proxy.fetchauth("notifications/stats")));
  }

  /** Settles when the server has said that it did it. */
  async command<Name extends Command>(name: Name, data: Commands[Name]["data"]): Promise<void> {
    await this.#ask(name, data);
  }

  /** The same for what has a path of its own. */
  async order<Name extends Order>(path: Name, data: PathData<Name>): Promise<void> {
    await this.#safely(this.proxy.fetchauth(path, data));
  }

  /** The name of the file in which the node's wallet was saved. */
  async saveWallet(): Promise<string> {
    return words(at(await this.#ask("set.node.dumpWallet", {}), "filename"));
  }

  /** A new address of the node's wallet. What nobody on this network can own is a failure: coins would go there. */
  async depositAddress(): Promise<string> {
    const address: unknown = await this.#ask("set.node.wallet.getnewaddress", {});
    if (typeof address !== "string") throw new Refused("address", "");
    try {
      toOutputScript(address);
      return address;
    } catch {
      throw new Refused("address", "");
    }
  }

  /** Coins of the node's wallet. A node knows no orders: when nobody answers, they may have gone. */
  async withdraw(address: string, amount: number): Promise<string> {
    const txid: unknown = await this.#ask("set.node.wallet.sendtoaddress", { address, amount });
    if (typeof txid !== "string" || !TXID.test(txid)) throw new NetworkFailure();
    return txid;
  }

  /** Tells what the server says by itself: only the one that the application uses does, and that of this computer. */
  follow(scope: Scope, heard: Heard): void {
    const { clbks, system } = this.proxy;
    scope.hear(clbks.tick, (state) => {
      const isPoint = this.history.add(state, Date.now());
      heard.report?.(readReport(state), isPoint);
    });
    scope.hear(system.clbks.tick, (settings, _, isChanged) => {
      if (isChanged && Object.keys(membersOf(settings)).length > 0) heard.settings?.(readSettings(settings));
    });
    scope.hear(clbks.changed, () => heard.moved?.());
    scope.hear(clbks.changednode, () => heard.node?.());
  }

  #ask<Name extends Command>(name: Name, data: Commands[Name]["data"]): Promise<unknown> {
    return this.#safely(this.proxy.system.request(name, data), SECRET.has(name));
  }

  async #safely<Answer>(asked: Promise<Answer>, isSecret = false): Promise<Answer> {
    try {
      return await asked;
    } catch (error) {
      // Whatever a server says against it has a code
      if (!(error instanceof CodedError) && codeOf(error) !== "desktop") throw new NetworkFailure();
      const code = at((error as Error).cause, "cancel") === true ? CANCELLED : codeOf(error, TIMED_OUT);
      if ((isUnanswered(error) && code !== UNPROVEN) || code === "desktop") throw new CodedError(code);
      throw new Refused(typeof code === "string" && isSecret ? "refused" : code, isSecret ? "" : said(error));
    }
  }
}

/** Texts of errors come as the code itself, or in a record below the error. */
function said(error: unknown): string {
  const { cause, code } = error as { readonly cause?: unknown; readonly code?: unknown };
  return (
    words(at(cause, "message")) || words(at(cause, "error", "message")) || (typeof code === "string" ? words(code) : "")
  );
}

function readLinks(links: unknown): readonly Link[] {
  if (!Array.isArray(links)) return [];
  return (links as readonly Partial<BlockLink>[]).slice(-LINKS).flatMap((link) => {
    const hash = words(at(link, "blockhash"));
    return hash ? [{ height: figure(at(link, "height")), hash }] : [];
  });
}

function readSettings(settings: unknown): ServerSettings {
  const server = at(settings, "server");
  const port = (name: string) => figure(at(server, name)) || figure(at(server, "ports", name));
  const mode = words(at(settings, "tor", "enabled3"));
  return {
    isOn: at(server, "enabled") === true,
    hexCaptcha: at(server, "hexCaptcha") === true,
    domain: words(at(server, "domain")),
    https: port("https"),
    wss: port("wss"),
    tor: mode === "neveruse" || mode === "auto" || mode === "always" ? mode : "",
    useSnowFlake2: at(settings, "tor", "useSnowFlake2") === true,
    bridges: lines(at(settings, "tor", "customObfs4")),
    firebaseId: words(at(settings, "firebase", "id")),
    node: {
      isOn: at(settings, "node", "enabled") === true,
      binPath: words(at(settings, "node", "binPath")),
      ndataPath: words(at(settings, "node", "ndataPath")),
    },
  };
}

const DEEP = 3;
const FIGURES = 200;

/** Whatever stands in a record, as lines: "ios sent" and 12. */
function named(answer: unknown, before = "", depth = 0): readonly NamedFigure[] {
  if (typeof answer !== "object" || answer === null) return before ? [{ name: before, value: words(answer) }] : [];
  if (depth === DEEP) return [];
  const found: NamedFigure[] = [];
  for (const name in answer) {
    if (found.length >= FIGURES) break;
    if (Object.hasOwn(answer, name)) found.push(...named(at(answer, name), words(`${before} ${name}`), depth + 1));
  }
  return found;
}
