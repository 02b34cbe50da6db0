/**
 * The accounts of this device. People who are signed in to one of a pack go on as another without its words. The screen
 * of accounts shows them; signing in puts the account into a pack of its own if it is in none.
 *
 * All tabs share what is stored: each change reads it anew, and only one tab changes it at a time.
 */
import { CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { canEncrypt } from "../../identity/cryptography";
import { keysPairFromPrivate } from "../../identity/keys";
import { fieldsOf } from "../../page/device-record";
import { replaceItem } from "../../page/device-storage";
import { exclusively } from "../../page/taking-turns";
import { record } from "../../payloads/reading";
import {
  emptyPack,
  memberOf,
  openedBy,
  secretOf,
  withMember,
  withoutMember,
  withPhrase,
  type AccountPack,
  type Member,
  type OpenPack,
} from "./account-pack";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly pool: OnDemand<AccountPool>;
  }
}

type App = Pick<Application, "deviceStorage" | "meta" | "user">;
/** By their ids, in the order in which they were made. */
type Packs = Map<string, AccountPack>;

interface Stored {
  readonly text: string;
  readonly packs: Packs;
  /** Nothing in the text was damaged. */
  readonly isWhole: boolean;
}

const POOL = "pool";
/** So many accounts a pack has at most; on the test network more. */
const MOST = { main: 5, test: 20 };

export default class AccountPool {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Keeps the signed-in account with the others. */
  async init(): Promise<void> {
    if (this.#app.meta.embedded || !(await this.#app.user.isState())) return;
    await this.#change(() => {});
  }

  /** The signed-in account and those that can be reached from it, in the order in which they joined. */
  async members(): Promise<readonly string[]> {
    const { value: me } = this.#app.user.address;
    const { packs } = this.#read();
    return packs.get(packOf(packs, me) ?? "")?.addresses ?? (me ? [me] : []);
  }

  async isFull(): Promise<boolean> {
    return (await this.members()).length >= this.#most;
  }

  /**
   * Adds the account that a phrase or a private key opens, and answers its address. Fails with "failedkeypair", "hasinthispack",
   * "hasinanotherpack", "full", or "notkept" when the device can't keep it.
   */
  async add(secret: string): Promise<string> {
    const pair = await keysPairFromPrivate(secret);
    if (!pair) throw new CodedError("failedkeypair");
    const member = memberOf(pair, secret);
    const { address } = member;
    await this.#change(async (packs, id, open) => {
      if (open.pack.addresses.includes(address)) throw new CodedError("hasinthispack");
      const before = packOf(packs, address);
      const others = packs.get(before ?? "")?.addresses ?? [];
      if (others.length > 1) throw new CodedError("hasinanotherpack");
      if (open.pack.addresses.length >= this.#most) throw new CodedError("full");
      // It was alone in that pack, which nobody needs any more
      if (before) packs.delete(before);
      packs.set(id, await withMember(open, member));
    });
    return address;
  }

  /**
   * Takes an account off this device, also out of other tabs. False when it isn't here, or signed in: then it stays.
   */
  async remove(address: string): Promise<boolean> {
    const { user } = this.#app;
    let isRemoved = false;
    await this.#change(
      (packs, id, { pack }) => {
        isRemoved = pack.addresses.includes(address) && !user.isItMe(address);
        if (isRemoved) packs.set(id, withoutMember(pack, address));
      },
      // Before another tab has its turn: one that still shows the account would bring it back
      async () => {
        if (isRemoved) await user.forget(address);
      },
    );
    return isRemoved;
  }

  /** What opens a member: their words if they are known, else their key. Fails with "address" when it isn't here or can't be read. */
  async dumpKey(address: string): Promise<string> {
    const secret = await this.#change((_, __, open) => secretOf(open, address));
    if (!secret) throw new CodedError("address");
    return secret;
  }

  /**
   * Goes on as another member. Nothing changes unless the present account is surely kept; what it has on its way waits for it. Answers
   * false when another change has come in between.
   */
  async changeTo(address: string): Promise<boolean> {
    const { user } = this.#app;
    await user.opened();
    const before = user.keys();
    const secret = await this.dumpKey(address);
    // Whoever has signed out meanwhile, or is somebody else by now, stays that
    return user.keys() === before && (await user.changeTo(secret)) === 1;
  }

  get #most(): number {
    return this.#app.meta.test ? MOST.test : MOST.main;
  }

  /** Runs work on the packs, with that of the signed-in account open, and stores what has become of them; then what has to follow. */
  async #change<Result>(
    work: (packs: Packs, id: string, open: OpenPack) => Result | Promise<Result>,
    afterwards?: () => Promise<void>,
  ): Promise<Result> {
    if (!canEncrypt()) throw new CodedError("notkept");
    const me = await this.#me();
    return exclusively(POOL, async () => {
      if (this.#app.user.isSignedOutElsewhere()) throw new CodedError("state");
      const stored = this.#read();
      const { packs } = stored;
      const { id, open } = await ownPack(packs, me);
      const result = await work(packs, id, open);
      this.#write(stored);
      await afterwards?.();
      return result;
    });
  }

  async #me(): Promise<Member> {
    const { user } = this.#app;
    await user.opened();
    const pair = user.keys();
    // If the words aren't known, the key alone will do
    const secret = await user.secret();
    // Somebody else may have signed in meanwhile
    if (!pair || pair !== user.keys()) throw new CodedError("state");
    return memberOf(pair, secret);
  }

  #read(): Stored {
    const text = this.#app.deviceStorage.getItem(POOL) ?? "";
    const given = fieldsOf(text)?.["packs"];
    const stored = Object.entries(record(given));
    const packs = stored.filter((entry): entry is [string, AccountPack] => isPack(entry[1]));
    const isWhole = !text || (typeof given === "object" && packs.length === stored.length);
    return { text, packs: new Map(packs), isWhole };
  }

  /** Fails when the device doesn't keep it: nobody shall believe that an account is safe there. */
  #write({ text, packs, isWhole }: Stored): void {
    const { deviceStorage } = this.#app;
    const map = Object.fromEntries([...packs].flatMap(([id, { addresses }]) => addresses.map((one) => [one, id])));
    const changed = JSON.stringify({ map, packs: Object.fromEntries(packs) });
    if (changed === text) return;
    // Damaged texts may hold the only copy of a key
    const isSafe = isWhole || deviceStorage.setItem(`${POOL}.unreadable.${makeid()}`, text);
    if (!isSafe || !replaceItem(deviceStorage, POOL, changed)) throw new CodedError("notkept");
  }
}

/** If an address stands in two packs, the later one counts. */
function packOf(packs: Packs, address: string): string | undefined {
  return [...packs].findLast(([, { addresses }]) => addresses.includes(address))?.[0];
}

/** The pack of a signed-in account, made if there is none that it can open. */
async function ownPack(packs: Packs, me: Member): Promise<{ readonly id: string; readonly open: OpenPack }> {
  const known = packOf(packs, me.address);
  const pack = packs.get(known ?? "");
  if (known && pack) {
    const open = await openedBy(me, pack);
    if (open) {
      const whole = await withPhrase(open, me);
      packs.set(known, whole);
      return { id: known, open: { ...open, pack: whole } };
    }
    // Its damaged entry helps nobody; the others can still open theirs
    const rest = withoutMember(pack, me.address);
    if (rest.addresses.length > 0) packs.set(known, rest);
    else packs.delete(known);
  }
  const id = makeid();
  const fresh = emptyPack();
  const own = await withMember(fresh, me);
  packs.set(id, own);
  return { id, open: { ...fresh, pack: own } };
}

function isPack(value: unknown): value is AccountPack {
  const { addresses, keys, aes } = (value ?? {}) as Readonly<Record<string, unknown>>;
  const lists = [addresses, keys, aes];
  return lists.every(
    (list) =>
      Array.isArray(list) &&
      list.length === (addresses as unknown[]).length &&
      list.every((text) => typeof text === "string"),
  );
}
