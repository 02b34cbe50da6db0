/**
 * Payments with the coins of a private key that somebody types in. It gets a queue of its own, so that these payments are as safe as all
 * others; that lives in memory, for nothing of the key may stay on the device.
 */
import { CodedError } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import { addressOf, keysPairFromPrivate } from "../../identity/keys";
import { Actions } from "../../queue/actions";
import type { QueueHost } from "../../queue/host";
import OrdersService from "./orders.service";

export interface TypedKey {
  readonly address: string;
  readonly orders: OrdersService;
}

/** Until the scope closes. Fails with "privatekey" when it is none. */
export async function openTypedKey(host: QueueHost, secret: string, scope: Scope): Promise<TypedKey> {
  const keyPair = await keysPairFromPrivate(secret.trim());
  if (!keyPair) throw new CodedError("privatekey");
  const address = addressOf(keyPair.publicKey);
  const actions = new Actions({
    ...host,
    storage: memory(host.storage),
    // Nobody gives it first coins, and it has no name
    prompts: {
      captcha: () => Promise.reject(new CodedError("close")),
      support: () => {},
      changeUserName: () => Promise.reject(new CodedError("close")),
    },
    signedIn: () => ({ address, keyPair }),
    walletAddresses: () => [],
  });
  // What it has stored takes the place of all accounts, so that comes first
  actions.prepare();
  const account = actions.addAccount(address);
  account.status.value = true;
  scope.own(() => actions.destroy());
  await scope.wait(account.updateUnspents());
  const orders = new OrdersService({
    Actions: { orders: () => Promise.resolve(actions.orders) },
    user: { address: { value: address } },
  });
  return { address, orders };
}

/** Whoever has to take turns does so as everywhere. */
function memory({ exclusively }: QueueHost["storage"]): QueueHost["storage"] {
  const stored = new Map<string, string>();
  return {
    getItem: (key) => stored.get(key) ?? null,
    setItem: (key, text) => Boolean(stored.set(key, text)),
    listen: () => () => {},
    exclusively,
  };
}
