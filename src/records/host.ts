/** What the record store asks of its surroundings. */
import type { Api } from "../net/api";
import type { Account } from "../queue/account";
import type { ShelfHost } from "./shelf";

export interface RecordStoreHost extends ShelfHost {
  readonly api: Pick<Api, "rpc">;
  readonly queue: { getCurrentAccount(): Pick<Account, "getTempActions"> | undefined };
  /** Of who is signed in, else the empty text. */
  address(): string;
  /** Accounts whose owners are known to be who they say they are. */
  isReal(address: string): boolean;
  /** A screen has this path, so that no link can say the same and mean an account. */
  isPath?(name: string): boolean;
}
