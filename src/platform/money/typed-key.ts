/**
 * Payments with the coins of a private key that somebody types in. It gets a queue of its own, so that these payments are as safe as all
 * others. What has become of them is noted by the key's address, for whoever types it again or signs in with it; of the key itself nothing
 * stays on the device.
 */
import { CodedError } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import { addressOf, keysPairFromPrivate } from "../../identity/keys";
import type { DeviceStorage } from "../../page/device-storage";
import type { RecordOf } from "../../payloads/payload";
import type { StoredActs } from "../../queue/account";
import type { Action } from "../../queue/action";
import { Actions, readNoted, TYPED_KEYS, type NotedKey } from "../../queue/actions";
import { ACTS, HOUR, MINUTE, type QueueHost, type QueueStorage } from "../../queue/host";
import { isOrdered } from "../../queue/orders";
import type { Payer } from "./one-payment";
import OrdersService from "./orders.service";

export interface TypedKey extends Pick<Payer, "sdk" | "user"> {
  /** Nothing of its payments is open any more. */
  forget(): void;
}

/** Milliseconds after the last news. Refused payments turn up within a day; the rest is for clocks that have jumped. */
const KEPT = 7 * 24 * HOUR;
/** So long after a payment some nodes may still list its coins: whoever types the key again would spend them once more. */
const SPREADING = 5 * MINUTE;

/** Until the scope closes. Fails with "privatekey" when it is none; answers nothing when it is the one of whoever is signed in. */
export async function openTypedKey(host: QueueHost, secret: string, scope: Scope): Promise<TypedKey | undefined> {
  const keyPair = await keysPairFromPrivate(secret.trim());
  if (!keyPair) throw new CodedError("privatekey");
  const address = addressOf(keyPair.publicKey);
  if (address === host.signedIn()?.address) return undefined;
  const hasPaid = () =>
    [...actions.getAccounts().values()].some((known) => known.getWithRemains(() => true).length > 0);
  const { forget, ...storage } = storageFor(address, host, hasPaid);
  const { walletAddresses: _, ...common } = host;
  const actions: Actions = new Actions({
    ...common,
    storage,
    forgetsCoins: true,
    // Nobody gives it first coins, and it has no name
    prompts: {
      captcha: () => Promise.reject(new CodedError("close")),
      support: () => {},
      changeUserName: () => Promise.reject(new CodedError("close")),
    },
    signedIn: () => ({ address, keyPair }),
  });
  // What it has stored takes the place of all accounts, so that comes first
  actions.prepare();
  const account = actions.addAccount(address);
  account.status.value = true;
  scope.own(() => actions.destroy());
  // They also tell which of its payments have arrived
  await scope.wait(account.updateUnspents(0));
  const user = { address: { value: address } };
  const orders = new OrdersService({ Actions: { orders: () => Promise.resolve(actions.orders) }, user });
  return { user, sdk: { orders }, forget };
}

/**
 * What the key's account has paid while it was signed in here, or pays in another tab: one that was refused may still
 * arrive. What never left the device is no matter.
 */
function paidSignedIn(address: string, text: string | null): StoredActs {
  const { actions, over = [] } = readNoted<StoredActs>(text)?.[address] ?? {};
  const acts = (actions?.value ?? []) as readonly (RecordOf & Partial<Action>)[];
  const hasLeft = ({ refused = [], transaction, ttxid, ttxids = [] }: Partial<Action>) =>
    [transaction, ttxid, ...ttxids, ...refused].some(Boolean);
  return {
    actions: { value: acts.filter((act) => isOrdered(act.id ?? "") && hasLeft(act)) },
    over: over.filter(({ id }) => isOrdered(String(id))),
  };
}

/**
 * The device's storage as the key's queue sees it. Every queue keeps its own acts under `ACTS`, and looks under `TYPED_KEYS` for what another
 * queue has paid from the same address, so that neither sends what the other has sent. For an account the device has both in these places. For
 * the key they change places: its own acts are noted under `TYPED_KEYS`, and the other queue is the account's, whose acts stand under `ACTS`.
 *
 * Nothing else is stored, and acts only once something was paid: whoever just looks what a payment would cost leaves nothing behind.
 */
function storageFor(
  address: string,
  { now, storage: device, timeDifference }: QueueHost,
  hasPaid: () => boolean,
): QueueStorage & { forget(): void } {
  /** The network's. By a device's clock that is set a year ahead all notes would be too old. */
  const time = () => now() + timeDifference() * 1000;
  const memory = new Map<string, string>();
  const readNotes = () => readNoted<NotedKey>(device.getItem(TYPED_KEYS)) ?? {};
  /** Those of other keys stay until the next start, which knows how old they are. */
  const replaceNote = (note: NotedKey | undefined): boolean => {
    const others = Object.entries(readNotes()).filter(([other]) => other !== address);
    return storeNotes(device, note ? [...others, [address, note]] : others);
  };
  /** The account's acts in the form of a key's note, made anew only when they have changed. */
  let account: Readonly<Record<"acts" | "note", string | null>> = { acts: null, note: null };
  const readAccount = () => {
    const acts = device.getItem(ACTS);
    if (acts !== account.acts) {
      const note: NotedKey = { time: time(), acts: JSON.stringify({ [address]: paidSignedIn(address, acts) }) };
      account = { acts, note: JSON.stringify({ [address]: note }) };
    }
    return account.note;
  };
  return {
    ...device,
    getItem(key) {
      if (key === TYPED_KEYS) return readAccount();
      const noted = key === ACTS ? readNotes()[address]?.acts : undefined;
      return noted ?? memory.get(key) ?? null;
    },
    setItem(key, text) {
      if (key === ACTS && hasPaid()) return replaceNote({ time: time(), acts: text });
      memory.set(key, text);
      return true;
    },
    removeItem: (key) => void memory.delete(key),
    // The queue listens for its own acts alone. What is written there has those of other keys, too
    listen: (_, changed) => device.listen(TYPED_KEYS, () => changed(null)),
    forget() {
      if (!isSpreading(address, readNotes()[address], now())) replaceNote(undefined);
    },
  };
}

/** Without any the next start has nothing to look after. Answers whether they could be kept. */
function storeNotes(
  storage: Pick<QueueStorage, "removeItem" | "setItem">,
  noted: readonly (readonly [address: string, note: NotedKey])[],
): boolean {
  if (noted.length > 0) return storage.setItem(TYPED_KEYS, JSON.stringify(Object.fromEntries(noted)));
  storage.removeItem(TYPED_KEYS);
  return true;
}

function isSpreading(address: string, { acts }: Partial<NotedKey> = {}, now: number): boolean {
  const { actions } = readNoted<StoredActs>(acts ?? null)?.[address] ?? {};
  return (actions?.value ?? []).some(
    ({ completed, sent }) => !completed && typeof sent === "string" && Math.abs(now - Date.parse(sent)) < SPREADING,
  );
}

/** Removes what is too old, and what nobody has to hear of any more. `timeDifference`: seconds by which the network's clock is ahead. */
export function tidyNotes(storage: DeviceStorage, timeDifference: number, hasNews: (address: string) => boolean): void {
  const noted = Object.entries(readNoted<NotedKey>(storage.getItem(TYPED_KEYS)) ?? {});
  const now = Date.now();
  const left = noted.filter(
    ([address, note]) =>
      Math.abs(now + timeDifference * 1000 - note.time) < KEPT && (hasNews(address) || isSpreading(address, note, now)),
  );
  if (left.length === 0 || left.length < noted.length) storeNotes(storage, left);
}
