/** Decides who is invited to comment, to follow or to block, and how often. Threads and posts ask it after a rating. */
import type { OnDemand } from "../../base/on-demand";
import { makeid } from "../../base/ids";
import type { Application } from "../../frame/application";
import type { EssenseData, Opened } from "../../frame/load-record";
import { fieldsOf } from "../../page/device-record";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly commentbanner: OnDemand<CommentBanners>;
  }
}

type App = Pick<Application, "Logger" | "deviceStorage" | "nav" | "platform" | "zsdk">;

/** How often something was offered on a day; `NEVER` for people who want no more of it. */
const OFFERS = "commentBanner";
/** Accounts that nobody shall be asked to block again. */
const SPARED = "blockBanner";
const DAY = 86_400;
const NEVER = -1;
/** So many invitations come first, then as many offers to follow. */
const INVITATIONS = 2;
const MOST = 4;

export default class CommentBanners {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Shows it in `slot` if it is time for one. `address` is the post's author; `isBlock` after a single star. */
  async offer(slot: HTMLElement, address: string, isBlock = false): Promise<Opened<"commentBanner"> | undefined> {
    const registered = this.#app.zsdk.userInfo.getmy()?.regdate;
    if (!registered) return undefined;
    if (isBlock) {
      if (this.#spared.includes(address)) return undefined;
      return this.#show(slot, { address, block: true, dontShowAgain: () => this.#spare(address) });
    }
    const { count, next } = this.#offers;
    const now = Date.now() / 1000;
    if (count === NEVER) return undefined;
    if (now - registered.getTime() / 1000 < DAY) return this.#show(slot, {});
    if (this.#app.platform.api.bond(address).follows) return undefined;
    const isNewDay = now - DAY > next;
    const today = isNewDay ? { count: 1, next: now } : { count: count + 1, next };
    if (today.count > MOST) return undefined;
    this.#keep(today);
    if (today.count <= INVITATIONS) return this.#show(slot, {});
    return this.#show(slot, { address, dontShowAgain: () => this.#keep({ count: NEVER, next: this.#offers.next }) });
  }

  get #offers(): { count: number; next: number } {
    const { count, next } = fieldsOf(this.#app.deviceStorage.getItem(OFFERS)) ?? {};
    return { count: Number(count) || 0, next: Number(next) || 0 };
  }

  #keep(offers: { readonly count: number; readonly next: number }): void {
    this.#app.deviceStorage.setItem(OFFERS, JSON.stringify(offers));
  }

  get #spared(): readonly unknown[] {
    try {
      const list: unknown = JSON.parse(this.#app.deviceStorage.getItem(SPARED) ?? "");
      return Array.isArray(list) ? list : [];
    } catch {
      return [];
    }
  }

  #spare(address: string): void {
    this.#app.deviceStorage.setItem(SPARED, JSON.stringify([...new Set([...this.#spared, address])]));
  }

  async #show(el: HTMLElement, essenseData: EssenseData<"commentBanner">): Promise<Opened<"commentBanner">> {
    const { Logger, nav } = this.#app;
    Logger.info({ actionId: "COMMENT_BANNER_ALLOWED", actionValue: true });
    const banner = await nav.api.load({ id: "commentBanner", el, eid: makeid(), essenseData });
    Logger.info({ actionId: "COMMENT_BANNER_SHOWED", actionValue: el.constructor.name });
    return banner;
  }
}
