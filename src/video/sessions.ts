/**
 * Lets the signed-in person in at video servers, with a signature of their key in place of a password. What servers give them for it is kept
 * encrypted, so that they aren't asked at each visit.
 */
import { Shared } from "../base/async";
import { CodedError } from "../base/coded-error";
import type { Application } from "../frame/application";
import { canEncrypt, decrypt, encrypt } from "../identity/cryptography";
import { installationKey, type InstallationKey } from "../identity/installation-key";
import type { RecordOf } from "../payloads/payload";
import { parsed, record, text } from "../payloads/reading";
import { contentOf, reach, type Question } from "./requests";
import { getClientId, type ServerClient } from "./sign-in";

interface Session {
  readonly access_token: string;
  readonly refresh_token: string;
  /** In seconds since 1970, a minute early. */
  readonly expires_in: number;
  readonly refresh_token_expires_in: number;
  readonly isNewUser: boolean;
}

/** What is needed to prolong a session that began on this page. */
interface Begun extends ServerClient {
  readonly externalAuthToken: string;
  readonly username: string;
  readonly isNewUser: boolean;
  /** Milliseconds since 1970. */
  readonly date?: number;
  readonly refresh_token?: string;
}

const CONTEXT = "peertube";
const MINUTE = 60;
/** Milliseconds for which a session can be prolonged. */
const FRESH = 900_000;

export class Sessions {
  readonly #app: Pick<Application, "deviceStorage" | "user">;
  readonly #key: InstallationKey;
  /** By the name under which they are stored, which says whose they are and where. */
  #open = new Map<string, Session>();
  #begun = new Map<string, Begun>();
  readonly #entering = new Shared<Session>();

  constructor(app: Pick<Application, "deviceStorage" | "shell" | "user">) {
    this.#app = app;
    this.#key = installationKey(app.shell.plugins.protectedStore);
  }

  /** Forgets the sessions of this page; stored ones stay. */
  clear(): void {
    this.#open = new Map();
    this.#begun = new Map();
  }

  /**
   * What opens the server to the signed-in person. With `renew` a new one, since the server has refused the present. Fails with
   * "notauthorized" when nobody is signed in, and as the server does.
   */
  async enter(host: string, renew = false): Promise<Session> {
    const address = this.#app.user.address.value;
    if (!address) throw new CodedError("notauthorized");
    const name = `token_${address}_${host}`;
    const known = renew ? undefined : (this.#open.get(name) ?? (await this.#stored(name)));
    if (known && now() <= known.expires_in) {
      this.#open.set(name, known);
      return known;
    }
    return this.#entering.run(name, async () => {
      const session = await this.#prolonged(name, host).catch(() => this.#begin(name, host));
      this.#open.set(name, session);
      await this.#store(name, session);
      return session;
    });
  }

  async #prolonged(name: string, host: string): Promise<Session> {
    const begun = this.#begun.get(name);
    if (!begun?.refresh_token || (begun.date ?? 0) < Date.now() - FRESH) throw new CodedError("getToken");
    return this.#getToken(name, host, begun);
  }

  async #begin(name: string, host: string): Promise<Session> {
    const client = await getClientId(host);
    const proof = { ...(await this.#app.user.signature(CONTEXT)) };
    // Somebody else may have signed in meanwhile
    if (!name.startsWith(`token_${proof.address}_`)) throw new CodedError("notauthorized");
    const { externalAuthToken, username, isNewUser } = await post(host, "users/blockChainAuth", proof);
    if (!externalAuthToken || !username) throw new CodedError("tessarineAuth");
    const person = { externalAuthToken: text(externalAuthToken), username: text(username) };
    return this.#getToken(name, host, { ...client, ...person, isNewUser: isNewUser === true });
  }

  async #getToken(name: string, host: string, { date: _, isNewUser, ...begun }: Begun): Promise<Session> {
    const grant_type = begun.refresh_token ? "refresh_token" : "password";
    const answer = await post(host, "users/token", { ...begun, isNewUser, response_type: "code", grant_type });
    const [access_token, refresh_token] = [text(answer["access_token"]), text(answer["refresh_token"])];
    if (!access_token || !refresh_token) throw new CodedError("getToken");
    this.#begun.set(name, { ...begun, isNewUser, refresh_token, date: Date.now() });
    const until = (seconds: unknown) => now() + (Number(seconds) || 0) - MINUTE;
    return {
      access_token,
      refresh_token,
      expires_in: until(answer["expires_in"]),
      refresh_token_expires_in: until(answer["refresh_token_expires_in"]),
      isNewUser,
    };
  }

  /** Nothing when it can't be read: then the person's signature opens the server again. */
  async #stored(name: string): Promise<Session | undefined> {
    const sealed = this.#app.deviceStorage.getItem(name);
    if (!sealed || !canEncrypt()) return undefined;
    try {
      const session = record(parsed(await decrypt(sealed, (await this.#key.find()) ?? "")));
      return text(session["access_token"]) ? (session as unknown as Session) : undefined;
    } catch {
      return undefined;
    }
  }

  /** Never in the clear, so where nothing can be encrypted it lives as long as the page. */
  async #store(name: string, session: Session): Promise<void> {
    if (!canEncrypt()) return;
    try {
      this.#app.deviceStorage.setItem(name, await encrypt(JSON.stringify(session), await this.#key.make()));
    } catch {
      // The next visit signs in again
    }
  }
}

async function post(host: string, path: string, form: Question["form"] & object): Promise<RecordOf> {
  return record(contentOf(host, await reach(host, path, { form, isPlain: true })));
}

function now(): number {
  return Math.floor(Date.now() / 1000);
}
