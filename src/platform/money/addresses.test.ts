/** Coins may only ever go to addresses that their owner can spend from. */
import { expect, test, vi } from "vitest";
import { startWorld } from "../../../localnet/world";
import { CodedError } from "../../base/coded-error";
import { dumpKeys, walletAddress } from "../../identity/keys";
import type { WalletAddress } from "../../identity/user";
import { isUnanswered } from "../../net/failures";
import AddressesService from "./addresses.service";

const [nora, wren] = startWorld().people.filter(({ phrase }) => phrase);
const addressOf = (n: number, key = nora?.privateKey ?? new Uint8Array()) => walletAddress(n, key);

function openWindow(
  stored: Map<string, string>,
  { address, privateKey } = nora ?? { address: "", privateKey: new Uint8Array() },
) {
  const user = {
    address: { value: address },
    wallet: [] as readonly WalletAddress[],
    walletAddress: (n: number) => ({ address: addressOf(n, privateKey), keyPair: dumpKeys(n, privateKey) }),
  };
  const deviceStorage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => Boolean(stored.set(key, value)),
  };
  const api = { rpc: vi.fn(async () => []) };
  const app = { api, deviceStorage, user };
  const addresses = new AddressesService(app as unknown as ConstructorParameters<typeof AddressesService>[0]);
  return { addresses, api, listed: () => user.wallet.map((one) => one.address) };
}

test("a damaged record sends no coins to strangers, and two windows that add addresses lose none", async () => {
  const stored = new Map<string, string>();
  await openWindow(stored).addresses.init();
  const right = Array.from({ length: 10 }, (_, n) => addressOf(n));
  const key = `${nora?.address}wallets2`;
  expect(JSON.parse(stored.get(key) ?? "")).toEqual(right);

  stored.set(key, JSON.stringify([addressOf(0, wren?.privateKey), "", ...right.slice(3)]));
  const [one, other] = [openWindow(stored), openWindow(stored)];
  for (const { addresses } of [one, other]) {
    await addresses.init();
    await addresses.prove();
  }
  expect([one.listed(), JSON.parse(stored.get(key) ?? "")]).toEqual([right, right]);

  await one.addresses.add();
  await one.addresses.add();
  expect(await other.addresses.add()).toBe(addressOf(12));
  expect(stored.get(`${nora?.address}addressesNum`)).toBe("13");
});

test("a node that is too busy hasn't said that no coins lie at further addresses", async () => {
  const { addresses, api } = openWindow(new Map());
  for (const code of [-28, 429]) {
    api.rpc.mockRejectedValueOnce(new CodedError(code));
    // By that the start knows that it has to ask again
    expect(isUnanswered(await addresses.lookFurther().catch((error: unknown) => error))).toBe(true);
  }
});
