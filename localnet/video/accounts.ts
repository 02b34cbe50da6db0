/** Who may upload to a video server: people sign in with their key in place of a password, and may send so much in a day. */
import { randomBytes } from "node:crypto";
import { Refusal, type World } from "../contract";
import { signer } from "../proxy/signature";

export const CLIENT = { client_id: "local-client", client_secret: "local-secret" };
const COINS = 5 * 100_000_000;
const REPUTATION = 100;
const GIGABYTE = 1024 ** 3;
const DAY = 86_400_000;

export interface Author {
  readonly address: string;
  readonly username: string;
  readonly channel: number;
  /** What was sent, and when. */
  readonly sent: { readonly bytes: number; readonly time: number }[];
}

/** A text of a form; empty where somebody has sent a file in its place. */
export function fieldOf(form: FormData, name: string): string {
  const value = form.get(name);
  return typeof value === "string" ? value : "";
}

export class Authors {
  /** Bytes that everybody may send in a day. */
  daily = 4 * GIGABYTE;
  /** Seconds for which a token opens the server. */
  tokenLasts = 14_400;
  readonly #world: () => World;
  readonly #authors = new Map<string, Author>();
  /** By what stands for a password; each sign-in gets another. */
  readonly #passwords = new Map<string, Author>();
  readonly #tokens = new Map<string, { readonly author: Author; readonly until: number }>();
  readonly #refreshes = new Map<string, Author>();

  constructor(world: () => World) {
    this.#world = world;
  }

  /** Refuses newcomers: files are large, and accounts cost nothing. */
  enter(proof: Readonly<Record<string, unknown>>) {
    const address = signer({ ...proof, v: Number(proof["v"]) }, "peertube");
    const { data } = this.#world().records.answer("getuserstate", [[address]]) ?? {};
    const [state] = Array.isArray(data) ? (data as { balance: number; reputation: number }[]) : [];
    if ((state?.balance ?? 0) < COINS && (state?.reputation ?? 0) < REPUTATION)
      throw new Refusal(403, "You need more coins or a better reputation");
    const isNewUser = !this.#authors.has(address);
    const author = this.author(address);
    const externalAuthToken = randomBytes(20).toString("hex");
    this.#passwords.set(externalAuthToken, author);
    return { externalAuthToken, username: author.username, isNewUser };
  }

  /** Nothing when the form isn't an author's, but for the account that everybody shares. */
  token(form: FormData) {
    const [password, refresh] = [fieldOf(form, "externalAuthToken"), fieldOf(form, "refresh_token")];
    if (!password && !refresh) return undefined;
    const isKnown = Object.entries(CLIENT).every(([name, value]) => form.get(name) === value);
    const isRefresh = form.get("grant_type") === "refresh_token";
    const author = isRefresh ? this.#refreshes.get(refresh) : this.#passwords.get(password);
    if (!isKnown || author?.username !== form.get("username")) throw new Refusal(400, "invalid_grant");
    const [access_token, refresh_token] = [randomBytes(20).toString("hex"), randomBytes(20).toString("hex")];
    this.#tokens.set(access_token, { author, until: Date.now() + this.tokenLasts * 1000 });
    this.#refreshes.set(refresh_token, author);
    return {
      token_type: "Bearer",
      access_token,
      refresh_token,
      expires_in: this.tokenLasts,
      refresh_token_expires_in: 1_209_600,
    };
  }

  /** All tokens end at once, as when a server starts anew. */
  forgetTokens(): void {
    this.#tokens.clear();
  }

  /** Whose token it is; nothing when it opens nothing any more. */
  owner(authorization = ""): Author | undefined {
    const { author, until = 0 } = this.#tokens.get(authorization.replace("Bearer ", "")) ?? {};
    return until > Date.now() ? author : undefined;
  }

  usedToday({ sent }: Author): number {
    return sent.reduce((sum, { bytes, time }) => (time + DAY > Date.now() ? sum + bytes : sum), 0);
  }

  author(address: string): Author {
    const known = this.#authors.get(address);
    if (known) return known;
    const author = { address, username: address.toLowerCase(), channel: this.#authors.size + 1, sent: [] };
    this.#authors.set(address, author);
    return author;
  }
}
