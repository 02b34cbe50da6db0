/**
 * `platform.api`: what many screens ask about people and do with them. Names and links, how the reader stands to somebody, and following,
 * notices and blocking, whose buttons are in `cards/relation.ts`.
 */
import { onDemand, type OnDemand } from "../../base/on-demand";
import { authorHref } from "../../cards/person";
import type { Bond, RelationControls } from "../../cards/relation";
import type { Application } from "../../frame/application";
import type { ActionOutcome } from "../../frame/services";
import { tell } from "../../page/listeners";
import type { Relation, RelationKey } from "../../payloads/shown-profile";
import type { AccountActions } from "./account-actions";
import type { RelationPresses } from "./relation-presses";

declare module "../../page/desktop-channels" {
  interface Channels {
    "update-badge": { told: number | null };
    "update-badge-tray": { told: number | null };
  }
}

type App = Pick<
  Application,
  | "Actions"
  | "deviceStorage"
  | "localization"
  | "meta"
  | "mobile"
  | "platform"
  | "sdk"
  | "shell"
  | "user"
  | "widgets"
  | "zsdk"
>;

/** What a wish is about: a newer one replaces only those about the same. */
export type BondPart = "following" | "blocking";

const RELATIONS: ReadonlySet<string> = new Set([
  "subscribe",
  "subscribePrivate",
  "unsubscribe",
  "blocking",
  "unblocking",
]);

export class PeopleApi implements RelationControls {
  readonly #app: App;
  /** What was pressed and isn't in the queue yet, by who pressed and whom it is about. */
  readonly #expected = { following: new Map<string, Partial<Bond>>(), blocking: new Map<string, Partial<Bond>>() };
  readonly #unread = new Map<string, number>();
  readonly #presses: OnDemand<RelationPresses>;
  /** Listeners that are told whom the reader now follows or blocks, or does so no longer. */
  readonly changed = new Map<string, (address: string) => void>();
  /** Sends without a question. Each settles once the queue has the act, and fails with the code of why it was refused. */
  readonly actions: OnDemand<AccountActions>;

  constructor(app: App, outcomes: Map<string, (outcome: ActionOutcome) => void>) {
    this.#app = app;
    this.actions = onDemand(async () => {
      const { AccountActions: Actions } = await import("./account-actions");
      return new Actions(app, (me, address, part, bond) => this.#expect(me, address, part, bond));
    });
    this.#presses = onDemand(async () => {
      const [{ RelationPresses: Presses }] = await loadPresses();
      return new Presses(app, this.actions);
    });
    outcomes.set("api", ({ type, alias, status }) => {
      if (!RELATIONS.has(type)) return;
      tell(this.changed, (alias as { readonly address: { readonly v: string } }).address.v);
      if (status === "rejected") void this.actions.attend().catch(() => {});
    });
  }

  // ---------- Names and links ----------

  /** Only what plain Latin names are made of. With `mask`, names that are not allowed are covered with stars. */
  clearname(name: string | undefined, mask = false): string {
    const clear = (name ?? "").replace(/[^\w. *]/g, "");
    return mask ? this.#app.sdk.user.maskNotAllowedName(clear) : clear;
  }

  name(address: string): string | undefined {
    return this.#app.zsdk.userInfo.getShortForm(address).name || undefined;
  }

  authorlink(address: string): string {
    return authorHref(this.#app.zsdk.userInfo.getShortForm(address));
  }

  authororexplorerlink(address: string): string {
    return `${this.#app.meta.explorer ?? ""}address/${encodeURIComponent(address)}`;
  }

  // ---------- How the reader stands to somebody ----------

  /** The entry in the reader's own list; nothing when there is none, or no profile yet. */
  relation(address: string, type: RelationKey = "subscribes"): Relation | undefined {
    return this.#app.zsdk.userInfo.getmy()?.relation(address, type);
  }

  bond(address: string): Bond {
    const { following, blocking } = this.#expected;
    const key = `${this.#app.user.address.value} ${address}`;
    return { ...this.known(address), ...following.get(key), ...blocking.get(key) };
  }

  /** What chain and queue say, without presses that are still under way. */
  known(address: string): Bond {
    const me = this.#app.zsdk.userInfo.getmy();
    const following = me?.relation(address);
    return {
      follows: following !== undefined,
      notices: following !== undefined && bringsNotices(following),
      blocked: me?.relation(address, "blocking") !== undefined,
    };
  }

  prepare = async (): Promise<void> => {
    const { localization, widgets } = this.#app;
    await Promise.all([loadPresses(), widgets.prepare(), localization.more("interface")]);
  };
  follow = (address: string, anchor?: Element): void => void this.#presses.follow(address, anchor).catch(this.#say);
  unfollow = (address: string): void => void this.#presses.unfollow(address).catch(this.#say);
  setNotices = (address: string, wanted: boolean, asks = false): void => {
    const me = this.#app.user.address.value;
    // If there is no question to come, all screens show it at once, even while the code that sends it is loading
    const isSure = me !== "" && (wanted || !asks);
    const bond = { follows: true, notices: wanted };
    if (isSure) this.#expect(me, address, "following", bond);
    const press = this.#presses.setNotices(address, wanted, asks).catch(this.#say);
    // If that still stands, nothing was sent: the code didn't load, or the person has left the way to an account
    void press.then(() => {
      if (this.#expected.following.get(`${me} ${address}`) === bond) this.#expect(me, address, "following", undefined);
    });
  };
  block = (address: string): void => void this.#presses.block(address).catch(this.#say);
  unblock = (address: string): void => void this.#presses.unblock(address).catch(this.#say);

  // ---------- The desktop application's badge ----------

  /** What is unread, by who counts it; the window and the tray show the sum. */
  readonly desktopbadge = {
    notifications: (count: number, marker: string): void => {
      this.#unread.set(marker, count);
      const sum = [...this.#unread.values()].reduce((total, one) => total + one, 0);
      for (const channel of ["update-badge", "update-badge-tray"] as const)
        this.#app.shell.channels?.send(channel, sum === 0 ? null : sum);
    },
  };

  readonly #say = (error: unknown): void => this.#app.platform.errorHandler(error);

  #expect(me: string, address: string, part: BondPart, bond: Partial<Bond> | undefined): void {
    const key = `${me} ${address}`;
    if (bond) this.#expected[part].set(key, bond);
    else this.#expected[part].delete(key);
    tell(this.changed, address);
  }
}

/** The code for what follows a question is loaded with the question's, so that nobody waits after the answer. */
const loadPresses = () => Promise.all([import("./relation-presses"), import("./account-actions")]);

/** Whether following somebody brings notices. Nodes and other clients write that mark in three ways. */
function bringsNotices(following: Relation): boolean {
  return typeof following !== "string" && [true, "true", "1"].includes(following.private ?? false);
}
