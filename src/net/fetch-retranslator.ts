/** The page's part of the fetch bridge: it passes on what the worker and the desktop's process say to each other. */
import type { DesktopChannels } from "../page/desktop-channels";
import { openFetchChannel, type CarriedRequest, type FetchMessage } from "./fetch-bridge";

export class FetchRetranslator {
  readonly #ipc: DesktopChannels;
  readonly #worker;
  /** Of each request: ends the listening to its answer. */
  readonly #exchanges = new Map<string, () => void>();

  private constructor(channel: string, ipc: DesktopChannels) {
    this.#ipc = ipc;
    this.#worker = openFetchChannel(channel, (message) => this.#passOn(message));
    this.#worker.send({ name: "Begin", id: "" });
  }

  /**
   * One page at a time passes requests on, or the process would send each of them twice. Answers a function that ends
   * it; it also ends with the page.
   */
  static init(channel: string, ipc: DesktopChannels): () => void {
    const life = new AbortController();
    const serve = async () => {
      const page = new FetchRetranslator(channel, ipc);
      await new Promise((resolve) => life.signal.addEventListener("abort", resolve));
      page.#close();
    };
    const { locks } = navigator as Partial<Navigator>;
    const served = locks ? locks.request(channel, { signal: life.signal }, serve) : serve();
    // Nothing is wrong if it is ended before its turn comes
    served.catch((error: unknown) => !life.signal.aborted && reportError(error));
    return () => life.abort();
  }

  #passOn(message: FetchMessage): void {
    const { name, id } = message;
    if (name === "Request") this.#ask(id, message.data);
    else if (!this.#exchanges.has(id)) this.#worker.send({ name: "Error", id });
    else if (name === "Taken") this.#ipc.send(`FetchBridge:${id}:Taken`, message.data);
    else if (name === "Abort") this.#giveUp(id);
  }

  #ask(id: string, request: CarriedRequest): void {
    const { send } = this.#worker;
    const end = (name: "End" | "Error") => () => {
      send({ name, id });
      this.#forget(id);
    };
    const ends = [
      this.#ipc.listen(`FetchBridge:${id}:InitialData`, (data) => send({ name: "InitialData", id, data })),
      this.#ipc.listen(`FetchBridge:${id}:Data`, (data) => send({ name: "Data", id, data })),
      this.#ipc.listen(`FetchBridge:${id}:End`, end("End")),
      this.#ipc.listen(`FetchBridge:${id}:Error`, end("Error")),
      this.#ipc.listen("line-closed", end("Error")),
    ];
    this.#exchanges.set(id, () => {
      for (const leave of ends) leave();
    });
    this.#ipc.send("FetchBridge:Request", [id, request]);
  }

  /** Nothing more comes for it. */
  #giveUp(id: string): void {
    this.#forget(id);
    this.#ipc.send(`FetchBridge:${id}:Abort`, undefined);
  }

  #forget(id: string): void {
    this.#exchanges.get(id)?.();
    this.#exchanges.delete(id);
  }

  #close(): void {
    for (const id of this.#exchanges.keys()) this.#giveUp(id);
    this.#worker.close();
  }
}
