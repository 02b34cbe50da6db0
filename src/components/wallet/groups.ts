/** Where a person's coins lie: at their account's address, which everybody sees, and at those of their wallet. */
import type { Services } from "../../frame/services";
import type { LabelKey } from "../../localization/texts";

export type GroupId = "total" | "tsrnwallet" | "wallet";

export const LABELS: Readonly<Record<GroupId, LabelKey>> = {
  total: "tTotal",
  tsrnwallet: "tacaddress",
  wallet: "twallet",
};

export function addressesOf({ user }: Pick<Services, "user">, id: GroupId): readonly string[] {
  const account = user.address.value;
  const wallet = user.wallet.map(({ address }) => address);
  return { total: [account, ...wallet], tsrnwallet: [account], wallet }[id];
}

export interface Balance {
  readonly actual: number;
  /** Not to be spent yet: on its way, or too fresh. */
  readonly tempbalance: number;
}

export function balanceOf(services: Pick<Services, "user" | "Actions">, addresses: readonly string[]): Balance {
  const account = services.Actions.getCurrentAccount();
  return account?.actualBalance(addresses) ?? { actual: 0, tempbalance: 0 };
}
