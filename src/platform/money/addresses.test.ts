/** Coins may only ever go to addresses that their owner can spend from. */
import { expect, test } from "vitest";
import { startWorld } from "../../../localnet/world";
import { dumpKeys, walletAddress } from "../../identity/keys";
import type { WalletAddress } from "../../identity/user";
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
  const app = { api: { rpc: async () => [] }, deviceStorage, user };
  const addresses = new AddressesService(app as unknown as ConstructorParameters<typeof AddressesService>[0]);
  return { addresses, listed: () => user.wallet.map((one) => one.address) };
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
