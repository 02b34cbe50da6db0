/**
 * Gives pictures a public address before a post, a comment or a profile names them. Three kinds of hosts take them; each is asked when those
 * before it don't. No picture leaves the device here with a word on where or with what it was taken.
 *
 *     const address = await sdk.imageUploader.upload(picture, { progress, signal });
 */
import { dataPart, toDataURL } from "../base/base64";
import { CodedError, codeOf } from "../base/coded-error";
import type { OnDemand } from "../base/on-demand";
import { randInt } from "../base/random";
import { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import { send, type Sending } from "../page/sending";
import { isPending } from "../payloads/payload";
import { cleanBytes } from "../ui/picture-conversion";
import { urlextended } from "../base/server-address";
import { roys } from "./server-choice";
import { getClientId, type ServerClient } from "./sign-in";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly imageUploader: OnDemand<ImageUploader>;
  }
}

type App = Pick<Application, "api" | "Logger" | "meta" | "options" | "user">;
export type UploadWatch = Pick<Sending, "progress" | "signal">;
type System = "peertube" | "up1" | "imgur";

interface PictureServer {
  readonly api: string;
  readonly client: ServerClient;
}

/** What hosts answer; each has some of it. */
interface Answer {
  readonly access_token?: string;
  readonly url?: string;
  readonly Result?: unknown;
  readonly status?: unknown;
  readonly result?: unknown;
  readonly error?: unknown;
  readonly success?: unknown;
  readonly data?: { readonly ident?: string; readonly link?: string };
}

/** Milliseconds for a server to let the application in. The picture travels only after that, and may take its time. */
const ENTRY = 40_000;

export default class ImageUploader {
  readonly #app: App;
  /** The server that takes the pictures. Another one is chosen only when it has failed. */
  #server: Promise<PictureServer> | undefined;

  constructor(app: App) {
    this.#app = app;
  }

  /**
   * Takes a file or a data URL; an address stays as it is. Fails as the last host does, or with "cancel" once the signal has ended it.
   */
  async upload(image: Blob | string, watch: UploadWatch = {}): Promise<string> {
    if (typeof image === "string" && !isPending(image)) return image;
    const picture = await cleanBytes(image);
    return this.#send("peertube", picture, watch)
      .catch((error: unknown) => this.#unlessCancelled(error, watch, () => this.#send("up1", picture, watch)))
      .catch((error: unknown) => this.#unlessCancelled(error, watch, () => this.#send("imgur", picture, watch)));
  }

  /** Asks one kind of host alone. */
  async uploadImage(image: Blob | string, system: System = "peertube", watch: UploadWatch = {}): Promise<string> {
    return this.#send(system, await cleanBytes(image), watch);
  }

  #unlessCancelled(error: unknown, { signal }: UploadWatch, next: () => Promise<string>): Promise<string> {
    if (signal?.aborted) throw error;
    return next();
  }

  async #send(system: System, picture: Blob, watch: UploadWatch): Promise<string> {
    const { Logger } = this.#app;
    try {
      const address = await this.#ways[system](picture, watch);
      if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) throw new CodedError("garbage");
      if (system === "peertube") Logger.info({ actionId: "IMG_PEERTUBE_UPLOAD_SUCCESS" });
      if (system === "imgur") Logger.info({ actionId: "IMG_IMGUR_UPLOAD_SUCCESS" });
      return address;
    } catch (error) {
      // The person has ended it, so it isn't logged as a failure
      if (watch.signal?.aborted) throw new CodedError("cancel", { cause: error });
      Logger.info({ actionId: `IMG_${system.toUpperCase() as Uppercase<System>}_UPLOAD_FAILED` });
      throw error;
    }
  }

  readonly #ways: Readonly<Record<System, (picture: Blob, watch: UploadWatch) => Promise<string>>> = {
    peertube: async (picture, watch) => {
      const server = (this.#server ??= this.#chooseServer());
      try {
        const { api, token } = await this.#enter(server, watch.signal);
        const form = new FormData();
        form.set("imagefile", picture);
        const headers = { authorization: `Bearer ${token}` };
        const { url = "", ...answer } = await ask(`${api}images/upload`, form, { ...watch, headers });
        const isDone = /^(?:success|ok)$/i.test(String(answer.Result ?? answer.status));
        if (!isDone && (answer.result === undefined || answer.error)) throw new CodedError("refused");
        return /^https?:\/\//i.test(url) ? url : url.replace(/^\/*/, "https://");
      } catch (error) {
        // For the next picture a server is chosen anew, perhaps a better one
        if (!watch.signal?.aborted && this.#server === server) this.#server = undefined;
        throw error;
      }
    },

    up1: async (picture, { progress, signal }) => {
      const host = this.#app.meta.pictureHosts?.own;
      if (!host) throw new CodedError("host");
      const form = new URLSearchParams({ file: dataPart(await toDataURL(picture)), api_key: host.key });
      let hasBegun = false;
      const told = (done: number) => {
        hasBegun = true;
        progress?.(done);
      };
      const { success, data } = await ask(host.upload, form, { progress: progress && told, signal }).catch(
        (error: unknown) => {
          // Browsers ask a host first if progress is wanted. One that only knows plain forms refuses: nothing was sent
          if (!progress || hasBegun || codeOf(error) !== "network") throw error;
          return ask(host.upload, form, { signal });
        },
      );
      if (success !== true || !data?.ident) throw new CodedError("refused");
      return host.pictures + data.ident;
    },

    imgur: async (picture, watch) => {
      const host = this.#app.meta.pictureHosts?.other;
      if (!host) throw new CodedError("host");
      const form = new URLSearchParams({ image: dataPart(await toDataURL(picture)) });
      const { token, clientId } = this.#app.user.imgur;
      const authorization = token ? `Bearer ${token}` : `Client-ID ${clientId || host.clientId}`;
      const headers = { authorization, accept: "application/json" };
      const { success, data } = await ask(`${host.api}image`, form, { ...watch, headers });
      if (success !== true || !data?.link) throw new CodedError("refused");
      return data.link;
    },
  };

  /** Each picture gets a token of its own. */
  async #enter(server: Promise<PictureServer>, signal?: AbortSignal): Promise<{ api: string; token: string }> {
    signal?.throwIfAborted();
    const life = new Scope();
    life.timeout(() => life.close(), ENTRY);
    if (signal) life.listen(signal, "abort", () => life.close());
    try {
      const { api, client } = await life.wait(server);
      const account = new URLSearchParams({ grant_type: "password", ...this.#app.options.peertubeCreds, ...client });
      const { access_token: token } = await ask(`${api}users/token`, account, { signal: life.signal });
      if (!token) throw new CodedError("getToken");
      return { api, token };
    } finally {
      life.close();
    }
  }

  /** Without a server in the options any of the network's is taken: so the work spreads over all of them. */
  async #chooseServer(): Promise<PictureServer> {
    const { api, options } = this.#app;
    const hosts = options.peertubeServer ? [options.peertubeServer] : await roys(api);
    const host = hosts[randInt(0, hosts.length)];
    if (!host) throw new CodedError("peertubeServer");
    return { api: `${urlextended(host).current}/api/v1/`, client: await getClientId(host) };
  }
}

async function ask(url: string, form: FormData | URLSearchParams, sending: Sending): Promise<Answer> {
  return (await send(url, form, sending)) ?? {};
}
