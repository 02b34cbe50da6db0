/**
 * For tests of every folder: the whole application, as the page makes it, on a local network. Files that use it need a page and begin
 * with `// @vitest-environment happy-dom`. What only a real browser shows belongs to `tests/`.
 */
import { runInThisContext } from "node:vm";
import { expect, onTestFinished, vi } from "vitest";
import { WebSocket } from "ws";
import type { Person } from "../../localnet/contract";
import type { Network } from "../../localnet/network";
import { openNetwork } from "../../tests/network";
import { bytesToHex } from "../base/hex-bytes";
import { useNetwork } from "../chain/networks";
import { readConfiguration, type Configuration, type PageFlags } from "../page/configuration";
import { detectShell, type Shell } from "../page/shell";
import { bringErrorTable } from "../platform/session/errors";
import { CorvellaApplication } from "./application";
import { moduleMap } from "./module-map";

interface TestOptions {
  /** Name of somebody who lives on the local network; a visitor has none. */
  readonly as?: string;
  /** What earlier visits have left in the browser's storage, by key. */
  readonly stored?: Readonly<Record<string, string>>;
  /** What the deployment sets beside the network's own. */
  readonly configuration?: Partial<Configuration>;
  readonly shell?: Partial<Shell>;
}

interface TestApplication {
  readonly app: CorvellaApplication;
  /** Orders faults (`proxy.faults.next`), counts requests, mines blocks. Its time is `Date`, as everybody's: `vi.setSystemTime`. */
  readonly network: Network;
  /** What was reported as an error. The test fails if something is left here. */
  readonly problems: unknown[];
  person(name: string): Person;
  /** Closes the page. Storage and network stay for the next one. */
  close(): void;
}

/** What all pages of one test share. */
let device: { readonly network: Network; readonly problems: unknown[] } | undefined;

/**
 * A second call in one test opens another tab on the same device, or the next visit if the first page is closed. The
 * device keeps all but the account: each call says who it is.
 */
export async function testApplication({ as, stored = {}, ...given }: TestOptions = {}): Promise<TestApplication> {
  const { network, problems } = (device ??= await openDevice());
  for (const [key, text] of Object.entries(stored)) localStorage.setItem(key, text);
  const configuration = { ...readConfiguration(globalThis as PageFlags, location), ...given.configuration };
  useNetwork(configuration.test);
  bringErrorTable();
  const app = new CorvellaApplication(configuration, { ...detectShell({}), ...given.shell }, moduleMap);
  const close = () => {
    app.notifications?.destroy();
    app.scope.close();
  };
  onTestFinished(close);

  const person = (name: string) => {
    const found = network.world.people.find((one) => one.name === name);
    if (!found) throw new Error(`Nobody here is called ${name}`);
    return found;
  };
  app.sdk.syncStorage.init(app.scope);
  await Promise.all([app.localization.init(), app.api.initIf()]);
  await app.platform.prepare();
  if (as !== undefined) await app.user.signin(bytesToHex(person(as).privateKey));
  return { app, network, problems, person, close };
}

async function openDevice() {
  const network = await openNetwork();
  const problems: unknown[] = [];
  const asked = new Set<Promise<unknown>>();
  const browserFetch = fetch;
  vi.stubGlobal("fetch", (...request: Parameters<typeof fetch>) => {
    const answer = browserFetch(...request);
    asked.add(answer);
    return answer;
  });
  vi.stubGlobal("reportError", (error: unknown) => problems.push(error));
  vi.stubGlobal("WebSocket", WebSocket);
  // The queue sends nothing without locks, of which the tests' page has only the name
  Object.defineProperty(navigator, "locks", { configurable: true, value: locks() });
  window.happyDOM.setURL(network.address);
  runInThisContext(await (await fetch("config.js")).text());
  onTestFinished(async () => {
    device = undefined;
    // The tests' page reports each request as an error that a server leaves without an answer
    await Promise.allSettled(asked);
    await network.close();
    localStorage.clear();
    sessionStorage.clear();
    document.body.replaceChildren();
    vi.unstubAllGlobals();
    expect(problems, "reported errors").toEqual([]);
  });
  return { network, problems };
}

/** Locks that all tabs of a test share: they get them one after the other. */
function locks(): { request(name: string, work: () => unknown): Promise<unknown>; query(): Promise<object> } {
  const last = new Map<string, Promise<unknown>>();
  return {
    request(name, work) {
      const turn = (last.get(name) ?? Promise.resolve()).then(work, work);
      last.set(name, turn);
      return turn;
    },
    query: async () => ({}),
  };
}

declare global {
  interface Window {
    readonly happyDOM: { setURL(address: string): void };
  }
}
