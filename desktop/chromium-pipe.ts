/** Starts Chromium and speaks with it through a pipe, which no other program can reach. */
import { spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import { waitPromise } from "../src/base/wait";

/** Milliseconds for Chromium to close by itself. */
const END = 5000;
/** Milliseconds for a page to answer. A page that shows a dialog of the browser, such as `confirm`, doesn't. */
const ANSWER = 5000;
const ENDED = "Chromium has ended";

export interface ChromiumOptions {
  /** Path of the program. */
  readonly program: string;
  /** Where it keeps what the page stores. */
  readonly profile: string;
  readonly address: string;
  /** Without a window, for tests. It doesn't end by itself then. */
  readonly headless?: boolean;
  /** Further ones, for tests. */
  readonly flags?: readonly string[];
  /** It writes to where it was started, as do programs that people open from it. */
  readonly speaks?: boolean;
}

interface Question {
  readonly resolve: (result: unknown) => void;
  readonly reject: (error: Error) => void;
}

interface Reply {
  readonly id?: number;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
}

export class Chromium {
  readonly #child;
  readonly #commands: Writable;
  readonly #waiting = new Map<number, Question>();
  #asked = 0;
  #hasEnded = false;
  /** Settles when it has ended, also when it couldn't begin. */
  readonly ended: Promise<void>;

  constructor({ program, profile, address, headless, flags: others = [], speaks }: ChromiumOptions) {
    const flags = [
      `--app=${address}`,
      `--user-data-dir=${profile}`,
      "--remote-debugging-pipe",
      // Otherwise the cookie with the socket's token would also go to all other ports of this computer
      "--enable-features=EnablePortBoundCookies",
      "--no-first-run",
      "--no-default-browser-check",
      // It isn't somebody's browser, and asks nobody on its own account
      "--disable-background-networking",
      "--disable-component-update",
      "--disable-sync",
      "--disable-features=Translate",
      // Its sandbox can't be built for this user
      ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []),
      ...(headless ? ["--headless=new"] : []),
      ...others,
    ];
    this.#child = spawn(program, flags, { stdio: ["ignore", "ignore", speaks ? "inherit" : "ignore", "pipe", "pipe"] });
    this.ended = new Promise((resolve) => {
      const end = () => {
        this.#hasEnded = true;
        for (const { reject } of this.#waiting.values()) reject(new Error(ENDED));
        this.#waiting.clear();
        resolve();
      };
      this.#child.once("error", end).once("exit", end);
    });
    const [, , , commands, replies] = this.#child.stdio as unknown as [null, null, null, Writable, Readable];
    // If this fails, Chromium has ended, which `ended` tells
    this.#commands = commands.on("error", () => {});
    replies.on("error", () => {});
    this.#hear(replies);
  }

  /** `session`: that of a page, from `Target.attachToTarget`. Without it the browser itself is asked. */
  async ask<Answer>(method: string, params: object = {}, session?: string): Promise<Answer> {
    if (this.#hasEnded) throw new Error(ENDED);
    const id = ++this.#asked;
    this.#commands.write(`${JSON.stringify({ id, method, params, ...(session && { sessionId: session }) })}\0`);
    return (await new Promise<unknown>((resolve, reject) => this.#waiting.set(id, { resolve, reject }))) as Answer;
  }

  /** Lets Chromium store what it still has to, but doesn't wait for ever. */
  async close(): Promise<void> {
    this.ask("Browser.close").catch(() => {});
    const impatient = setTimeout(() => this.#child.kill("SIGKILL"), END);
    await this.ended;
    clearTimeout(impatient);
  }

  /**
   * The path of a file that one of the pages below `address` shows under this id (`shell-page.ts`). Empty for a file
   * that lies nowhere on this computer.
   */
  async pathOf(id: string, address: string): Promise<string> {
    const { targetInfos } = await this.ask<{ targetInfos: readonly Target[] }>("Target.getTargets");
    const pages = targetInfos.filter(({ type, url }) => type === "page" && url.startsWith(address));
    const paths = pages.map(async ({ targetId }) => {
      const { sessionId } = await this.ask<{ sessionId: string }>("Target.attachToTarget", { targetId, flatten: true });
      try {
        const path = await Promise.race([this.#pathIn(sessionId, id), waitPromise(ANSWER)]);
        if (path) return path;
        throw new Error("It isn't there");
      } finally {
        void this.ask("Target.detachFromTarget", { sessionId }).catch(() => {});
      }
    });
    return Promise.any(paths).catch(() => "");
  }

  async #pathIn(session: string, id: string): Promise<string> {
    const expression = `corvellaShownFile(${JSON.stringify(id)})`;
    const { result } = await this.ask<{ result: { objectId?: string } }>("Runtime.evaluate", { expression }, session);
    if (!result.objectId) return "";
    return (await this.ask<{ path: string }>("DOM.getFileInfo", { objectId: result.objectId }, session)).path;
  }

  #hear(replies: Readable): void {
    let rest = "";
    replies.setEncoding("utf8").on("data", (text: string) => {
      const messages = (rest + text).split("\0");
      rest = messages.pop() ?? "";
      for (const message of messages) {
        const { id = 0, result, error } = JSON.parse(message) as Reply;
        const waiting = this.#waiting.get(id);
        this.#waiting.delete(id);
        if (error) waiting?.reject(new Error(error.message));
        else waiting?.resolve(result);
      }
    });
  }
}

interface Target {
  readonly targetId: string;
  readonly type: string;
  readonly url: string;
}
