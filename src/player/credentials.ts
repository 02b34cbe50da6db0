/**
 * Requests to video servers, with the viewer's token where a server has given one. It goes to that server alone, and is renewed once when it
 * has run out. No screen stores tokens yet, so all requests go without.
 */
import { isRecord } from "./stored";

/** Texts by name, in a place that is encrypted at rest; else they live as long as the page. */
export interface ProtectedStorage {
  getItem(name: string): string | null;
  setItem(name: string, value: string): void;
  removeItem(name: string): void;
}

const TOKENS = ["access_token", "refresh_token", "token_type"] as const;

export class EmbedHttpClient {
  readonly #storage: ProtectedStorage;

  constructor(storage: ProtectedStorage = memory) {
    this.#storage = storage;
  }

  async fetch(url: string, signal: AbortSignal): Promise<Response> {
    const answer = await this.#send(url, signal);
    if (answer.status !== 401 || !this.#isIssuer(url)) return answer;
    await this.#renew(new URL(url).origin, signal);
    return this.#send(url, signal);
  }

  #send(url: string, signal: AbortSignal): Promise<Response> {
    const token = this.#isIssuer(url) ? this.#storage.getItem("access_token") : null;
    const type = this.#storage.getItem("token_type")?.replace(/^bearer$/, "Bearer");
    return fetch(url, {
      signal,
      credentials: "omit",
      ...(token && { headers: { authorization: `${type} ${token}` } }),
    });
  }

  /** Whether this server has given the token: no other one may see it. */
  #isIssuer(url: string): boolean {
    return this.#storage.getItem("issuer") === new URL(url).origin;
  }

  async #renew(issuer: string, signal: AbortSignal): Promise<void> {
    const value = (name: string) => this.#storage.getItem(name) ?? "";
    const body = new URLSearchParams({
      refresh_token: value("refresh_token"),
      client_id: value("client_id"),
      client_secret: value("client_secret"),
      response_type: "code",
      grant_type: "refresh_token",
    });
    try {
      const answer = await fetch(`${issuer}/api/v1/users/token`, { method: "POST", body, signal, credentials: "omit" });
      const renewed: unknown = answer.ok ? await answer.json() : undefined;
      if (!isRecord(renewed) || typeof renewed["access_token"] !== "string") return this.#forget();
      this.#storage.setItem("access_token", renewed["access_token"]);
      if (typeof renewed["refresh_token"] === "string")
        this.#storage.setItem("refresh_token", renewed["refresh_token"]);
    } catch {
      this.#forget();
    }
  }

  #forget(): void {
    for (const name of TOKENS) this.#storage.removeItem(name);
  }
}

const values = new Map<string, string>();
const memory: ProtectedStorage = {
  getItem: (name) => values.get(name) ?? null,
  setItem: (name, value) => void values.set(name, value),
  removeItem: (name) => void values.delete(name),
};
