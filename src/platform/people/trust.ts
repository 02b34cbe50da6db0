/**
 * Judges accounts by what the record store already holds: who they are, whether people have to be kept from them, and what they may
 * not do yet. Nothing here asks the network.
 */
import type { OwnLinks } from "../../base/own-links";
import type { Application } from "../../frame/application";
import type { UserStateRecord } from "../../net/wire/records";
import type { Configuration } from "../../page/configuration";
import type { pUserInfo } from "../../payloads/shown-profile";
import { forbiddenWords } from "./forbidden-words";

type App = Pick<Application, "nav" | "shell" | "user" | "zsdk">;

/** What the deployment says of single accounts, by address. */
export interface AccountLists {
  /** Whose owners are known to be who they say they are. */
  readonly verified: ReadonlySet<string>;
  /** May carry the network's or the brand's name in theirs. */
  readonly named: ReadonlySet<string>;
  readonly hidden: ReadonlySet<string>;
  readonly hiddenOnSite: ReadonlySet<string>;
  /** The makers' own, for trying things out. */
  readonly tests: ReadonlySet<string>;
}

export function readAccountLists({ accounts = {} }: Configuration): AccountLists {
  const { verified, named, hidden, hiddenOnSite, tests } = accounts;
  return {
    verified: new Set(verified),
    named: new Set(named),
    hidden: new Set(hidden),
    hiddenOnSite: new Set(hiddenOnSite),
    tests: new Set(tests),
  };
}

type Standing = Partial<UserStateRecord> | pUserInfo;
interface Named {
  readonly name?: string;
  readonly address?: string;
}

export const DAY = 86_400_000;
const LOWEST_REPUTATION = -12;
const OWN_NAMES = ["tessarine", "corvella"];

export class Trust {
  protected readonly app: App;
  readonly #lists: AccountLists;
  readonly links: Pick<OwnLinks, "thislink">;

  constructor(app: App, lists: AccountLists, links: Pick<OwnLinks, "thislink">) {
    this.app = app;
    this.#lists = lists;
    this.links = links;
  }

  /** Whether the address is the person's own. While nobody is signed in, every address counts as that. */
  itisme = (address: string): boolean => this.myAddress === "" || this.myAddress === address;

  type(address = this.myAddress): "dev" | "real" | "moderator" | "shark" | "" {
    const { dev, real } = this.app.zsdk.userInfo.getShortForm(address);
    if (dev) return "dev";
    if (real) return "real";
    const { badges = [] } = (this.standing(address) ?? {}) as { readonly badges?: readonly string[] };
    return (["moderator", "shark"] as const).find((badge) => badges.includes(badge)) ?? "";
  }

  isjury(address?: string): boolean {
    return this.type(address) === "moderator";
  }

  /** Hidden as abusive. Unknown accounts are not. */
  reputationBlocked(address: string, lowest = LOWEST_REPUTATION): boolean {
    const standing = address ? this.standing(address) : undefined;
    if (!standing) return false;
    const { reputation = 0, likers_count: likers = 0, blockers_count: blockers = 0 } = standing;
    const { subscribers_count: followers = 0, postcnt = 0 } = standing;
    const { hidden, hiddenOnSite, verified } = this.#lists;
    const flags = Object.entries(standing.flags ?? {});
    const all = flags.reduce((sum, [, count]) => sum + count, 0);
    const weighted = flags.reduce((sum, [reason, count]) => sum + count * (reason === "2" ? 3 : 1), 0);
    const first = Object.values(standing.firstFlags ?? {}).reduce((sum, count) => sum + count, 0);
    const isTrusted = (likers > 100 && blockers < 100) || reputation > 5000;
    const days = Math.floor((Date.now() - registeredAt(standing)) / DAY);
    return (
      hidden.has(address) ||
      (hiddenOnSite.has(address) && this.app.shell.kind === "web") ||
      (reputation < 100 && blockers > 100 && followers < blockers && all > 50 && 2 * all > likers) ||
      (reputation <= lowest && !verified.has(address)) ||
      (!isTrusted && flags.some(([, count]) => count / (postcnt || 1) > 5)) ||
      (days <= 7 && weighted > 20 && likers < first) ||
      (first > 20 && likers < first) ||
      (weighted > 20 && 2 * likers < weighted) ||
      this.isNotAllowedName(this.app.zsdk.userInfo.get(address))
    );
  }

  reputationBlockedMe(address = this.myAddress, lowest?: number): boolean {
    return this.itisme(address) && this.reputationBlocked(address, lowest);
  }

  reputationBlockedNotMe(address: string, lowest?: number): boolean {
    return !this.itisme(address) && this.reputationBlocked(address, lowest);
  }

  /** Leaves the page of an account that is hidden; answers whether it did. */
  reputationBlockedRedirect(address: string): boolean {
    if (!this.reputationBlocked(address)) return false;
    const href = this.itisme(address) ? "userpage" : "page404";
    void this.app.nav.api.load({ href, open: true, history: true, replaceState: true }).catch(() => {});
    return true;
  }

  isNotAllowedName({ name = "", address = "" }: Named = {}): boolean {
    const letters = name.toLowerCase().replace(/[^a-z]/g, "");
    if (forbiddenWords.some((word) => letters.includes(word))) return true;
    return address !== "" && !this.#lists.named.has(address) && OWN_NAMES.some((own) => letters.includes(own));
  }

  isNotAllowedNameStr(name: string): boolean {
    return this.isNotAllowedName({ name });
  }

  maskNotAllowedName(name = ""): string {
    if (name.length < 2 || !this.isNotAllowedNameStr(name)) return name;
    return name.charAt(0) + name.slice(1, -1).replace(/[a-z]/gi, "*") + name.charAt(name.length - 1);
  }

  /** Only people whom others trust may give few stars. */
  upvotevalueblockcriteria(value: number, address = this.myAddress): boolean {
    return value <= 3 && (this.app.zsdk.userInfo.get(address)?.reputation ?? 0) < 100;
  }

  get myAddress(): string {
    return this.app.user.address.value;
  }

  /** What is known of an account. */
  standing(address: string): Standing | undefined {
    const { userState, userInfo } = this.app.zsdk;
    return userState.get(address) ?? userInfo.get(address);
  }
}

/** Milliseconds; who has no date has registered just now. */
export function registeredAt({ regdate }: Standing): number {
  if (regdate instanceof Date) return regdate.getTime();
  return regdate ? regdate * 1000 : Date.now();
}
