/**
 * Push messages, which proxies send to this device while nobody looks: registers the device for who is signed in, and goes where a pressed
 * message leads. Mini-apps get tokens of their own through it.
 */
import { CodedError, codeOf } from "../base/coded-error";
import { hexDecode } from "../base/hex-text";
import { waitPromise } from "../base/wait";
import type { Application } from "../frame/application";
import { splitHref } from "../frame/href";
import type { Proxy16 } from "../net/proxy";
import type { PushRegistration } from "../net/wire/proxy";
import type { SocketMessage } from "../net/wire/socket";
import { parsed, record, text } from "../payloads/reading";
import { PushTokens } from "./push-tokens";

type App = Pick<
  Application,
  "Logger" | "api" | "appready" | "deviceStorage" | "meta" | "nav" | "options" | "platform" | "sdk" | "shell" | "user"
>;

export interface PushHost {
  /** As if it had come over the socket. */
  handle(message: SocketMessage): Promise<unknown>;
  /** Takes all pop-ups from the page. */
  destroyMessages(): void;
  /** Settles with true once nothing covers the page; with false when somebody else is here by then. */
  gate(slot: "nav" | "chat"): Promise<boolean>;
}

/** Milliseconds: for a proxy that may be dead, and for all of them at a sign-out, which must not hang on them. */
const PATIENCE = 8000;
const LEAVING = 2000;
const KINDS = {
  t: "transactions",
  u: "upvotes",
  d: "downvotes",
  c: "comments",
  a: "answers",
  f: "followers",
  cs: "commentScore",
  w: "win",
} as const;

export class Push {
  readonly #app: App;
  readonly #host: PushHost;
  readonly #tokens: PushTokens;
  #token: string | undefined;
  #isListening = false;
  #registering = Promise.resolve();

  constructor(app: App, host: PushHost) {
    this.#app = app;
    this.#host = host;
    this.#tokens = new PushTokens(app.deviceStorage);
  }

  /** Begins with each account. Without a permission or a network there are no push messages, and nothing else changes. */
  async init(): Promise<void> {
    const { push } = this.#app.shell.plugins;
    if (!push || this.#app.user.getstate() !== 1) return;
    if (!this.#isListening) {
      this.#isListening = true;
      push.onMessage((message) => void this.#hear(record(message)).catch(reportError));
      push.onToken((token) => this.#take(token));
    }
    try {
      if (!(await this.#isAllowed())) return;
      this.#take(await push.token());
      const proxy = await this.getNotificationsProxy();
      await (this.#registering = this.#register(proxy));
    } catch (error) {
      this.#note(error);
    }
  }

  /** The chat's servers send some, too. */
  #take(token: string | undefined): void {
    this.#token = token;
    this.#app.platform.matrixchat.changeFcm?.(token ?? "");
  }

  /** The person has chosen other kinds. */
  async settings(): Promise<void> {
    if (this.#token === undefined) return;
    const { device } = this.#app.options;
    try {
      const proxy = await this.getNotificationsProxy();
      await proxy.fetchauth("firebase/settings", { device, settings: this.#settings });
    } catch (error) {
      this.#note(error);
    }
  }

  /** The signed-in account leaves the device, which must not go on showing its coins and names. It can still sign. */
  async destroy(): Promise<void> {
    const { api, options, user } = this.#app;
    const address = user.address.value;
    const { device } = options;
    const revoke = async () => {
      // A proxy can't forget what is still on its way to it; one that never answers keeps no other from forgetting
      await Promise.race([this.#registering.catch(() => {}), waitPromise(LEAVING / 2)]);
      if (address !== user.address.value) return;
      const proxies = this.#tokens.proxiesOf(address).flatMap((id) => api.get.byid(id) ?? []);
      this.#tokens.forget(address);
      await Promise.allSettled(proxies.map((proxy) => proxy.fetchauth("firebase/revokedevice", { device })));
    };
    this.#token = undefined;
    await Promise.race([revoke(), waitPromise(LEAVING)]);
  }

  /** The same for an account of this device that isn't signed in, but that this secret opens. */
  async forget(secret: string): Promise<void> {
    const { api, options, platform } = this.#app;
    const { addressOf, keysOf, sign } = await import("../identity/keys");
    const pair = await keysOf(secret);
    if (!pair) return;
    const address = addressOf(pair.publicKey);
    const proxies = this.#tokens.proxiesOf(address).flatMap((id) => api.get.byid(id) ?? []);
    this.#tokens.forget(address);
    const revoke = async (proxy: Proxy16) => {
      // Its first answer names the session that signatures are made for
      if (!proxy.session) await proxy.api.ping();
      const date = new Date(Date.now() + platform.timeDifference * 1000);
      const request = { device: options.device, signature: sign(pair, proxy.session, 0, date) };
      await proxy.fetch("firebase/revokedevice", request);
    };
    await Promise.race([Promise.allSettled(proxies.map(revoke)), waitPromise(LEAVING)]);
  }

  /** Fails with "none" when no proxy sends push messages, and with "proxyfirebaseid" when it has none for this application. */
  async getNotificationsProxy(): Promise<Proxy16> {
    const proxy = await this.#findProxy();
    const { id } = await proxy.fetchauth("firebase/info");
    if (!id.split(",").includes(this.#application)) throw new CodedError("proxyfirebaseid");
    return proxy;
  }

  async isFirebaseConfigured(): Promise<boolean> {
    return this.#tokens.has(this.#application);
  }

  async addMiniappToken(appId: string, address: string, proxy: Proxy16) {
    if (!(await this.isFirebaseConfigured())) throw new CodedError("firebase:not_configured");
    const answer = await proxy.fetchauth("miniapp/addToken", { appId, address });
    const port = proxy.port ? `:${proxy.port}` : "";
    return { token: answer.token, address: answer.address, proxy: `https://${proxy.host}${port}` };
  }

  async checkMiniappToken(appId: string, address: string, proxy: Proxy16) {
    return proxy.fetchauth("miniapp/checkToken", { appId, address });
  }

  // ---------- Registration ----------

  /** Browsers want a press before their question. */
  async #isAllowed(): Promise<boolean> {
    const { push } = this.#app.shell.plugins;
    const settings = this.#app.meta.firebaseweb;
    if (!push) return false;
    if (push.configure) {
      if (!settings) return false;
      await push.configure(parsed(hexDecode(settings)));
    }
    const known = await push.allowed();
    if (known !== undefined) return known;
    if (this.#app.shell.kind !== "web") return push.ask();
    const { user } = this.#app;
    const address = user.address.value;
    await new Promise((resolve) => document.addEventListener("click", resolve, { once: true }));
    // A visitor's press, after the account has left, asks for nothing
    return user.isItMe(address) && push.ask();
  }

  /** The last one in the list that sends any. Those that don't answer are passed over. */
  async #findProxy(): Promise<Proxy16> {
    const asked = this.#app.api.get.proxies().map(async (proxy) => {
      const answer = await Promise.race([proxy.get.info().catch(() => undefined), waitPromise(PATIENCE)]);
      const { useNotifications, inited } = answer?.info.firebase ?? {};
      return useNotifications && inited ? proxy : undefined;
    });
    const found = (await Promise.all(asked)).findLast((proxy) => proxy !== undefined);
    if (!found) throw new CodedError("none");
    return found;
  }

  async #register(proxy: Proxy16): Promise<void> {
    const { api, options, user } = this.#app;
    const { device } = options;
    const address = user.address.value;
    const token = this.#token;
    const id = this.#application;
    if (token === undefined || !address) return;
    const { tokens } = await proxy.fetchauth("firebase/mytokens", { device });
    // Somebody else may be here by then
    if (address !== user.address.value) return;
    const isKnown = tokens.some(
      (one) => one.token === token && one.id === id && (one.address === undefined || one.address === address),
    );
    if (isKnown) return this.#tokens.add({ id, token, address, proxy: proxy.id });
    // Else the person would get each message twice
    if (this.#tokens.proxiesOf(address).length > 0) await api.fetchauthall("firebase/revokedevice", { device });
    if (address !== user.address.value) return;
    await proxy.fetchauth("firebase/set", { device, token, id, settings: this.#settings });
    this.#tokens.add({ id, token, address, proxy: proxy.id });
  }

  get #settings(): PushRegistration["settings"] {
    const { meta } = this.#app.sdk.usersettings;
    const kinds = Object.entries(KINDS).map(([key, name]) => [key, meta[name].value === true]);
    return { ...Object.fromEntries(kinds), web: this.#app.shell.kind !== "phone" };
  }

  /** Under which the push service knows the application. */
  get #application(): string {
    const { meta, shell } = this.#app;
    const { hostname } = location;
    const isPublic = hostname !== "" && hostname !== "localhost" && hostname !== "127.0.0.1";
    return shell.plugins.push?.application ?? (isPublic ? hostname : meta.domain);
  }

  #note(error: unknown): void {
    this.#app.Logger.error({ err: "PUSH", code: codeOf(error), level: "diagnostics" });
  }

  // ---------- Messages ----------

  async #hear({ data, room_id: room, tap, json }: Readonly<Record<string, unknown>>): Promise<void> {
    const { appready, nav, platform } = this.#app;
    await appready;
    if (data) void this.#host.handle(parsed(data) as SocketMessage);
    if (!tap) return;
    if (room) {
      if (!(await this.#host.gate("chat"))) return;
      return platform.matrixchat.openRoom?.(text(room));
    }
    this.#host.destroyMessages();
    if (!(await this.#host.gate("nav"))) return;
    const url = text(record(parsed(json))["url"]).replace("/index", "");
    const { s, commentid = "", parentid = "" } = splitHref(url).parameters;
    const opened = { inWnd: true, history: true } as const;
    if (url === "/userpage?id=wallet") await nav.api.load({ id: "wallet", ...opened });
    else if (s) {
      const reply = { answerid: commentid, parentid, noaction: true };
      const essenseData = { share: s, ...(commentid && { reply }) };
      await nav.api.load({ id: "post", href: `post?s=${encodeURIComponent(s)}`, ...opened, essenseData });
    } else await nav.api.load({ id: "notifications", ...opened });
  }
}
