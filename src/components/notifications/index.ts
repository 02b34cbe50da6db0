/**
 * What has happened to the person, the newest first and in groups by age. Drops from the bell, fills a window on
 * phones, and is one of the account's own pages. Whatever was shown counts as seen.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { keyOf, type Notice } from "../../notify/notice";
import { viewOf } from "../../notify/notice-view";
import type { PopoverOptions, WindowDescriptor } from "../../ui/widgets";
import { grouped } from "./groups";
import { index, type Data } from "./templates";
import "./index.css";

export default nModule("notifications", { create: (screen) => new NoticeList(screen), index, restorable: true });

/** Milliseconds that the list has to stand before its notices count as seen. */
const SEEN = 50;

class NoticeList {
  readonly #screen: Screen<"notifications">;
  #stands: Data["stands"] = "page";
  /** Notices that were there when the list opened; all others arrive now. */
  #first: ReadonlySet<string> | undefined;
  /** Notices that the person hadn't seen before: they stay marked as long as the list is open. */
  #fresh = new Set<string>();
  #started: Started<"notifications", Data> | undefined;
  #stopSeeing = () => {};

  constructor(screen: Screen<"notifications">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return {
      class: "wndnotifications normalizedmobile maxheight",
      header: this.#screen.e("notifications"),
      noButtons: true,
    };
  }

  get tooltip(): Partial<PopoverOptions> {
    return { position: "bottom" };
  }

  getdata({ stands, hear }: OpeningOf<"notifications">): Data {
    const { errors, platform } = this.#screen;
    this.#stands = stands;
    this.#first = undefined;
    this.#fresh = new Set();
    const show = () => {
      this.#started?.draw(this.#data);
      this.#see();
    };
    hear(platform.notices.clbks, show);
    hear(platform.clbks._focus, show);
    hear(errors.clbks, show);
    return this.#data;
  }

  init(started: Started<"notifications", Data>): void {
    this.#started = started;
    this.#see();
  }

  /** Counts the notices as seen, unless the tab is in the background. */
  #see(): void {
    const { platform } = this.#screen;
    const { list } = platform.notices;
    this.#stopSeeing();
    if (!platform.focus || !list?.notices.some(({ seen }) => !seen)) return;
    this.#stopSeeing = this.#started?.scope.timeout(() => list.seenAll(), SEEN) ?? (() => {});
  }

  get #data(): Data {
    const { app, close, errors, nav, platform } = this.#screen;
    const notices = platform.notices.list?.notices;
    if (notices) this.#first ??= new Set(notices.map(keyOf));
    for (const notice of notices ?? []) if (!notice.seen) this.#fresh.add(keyOf(notice));
    const rows = (notices ?? []).flatMap((notice) => {
      const view = viewOf(notice, app);
      return view ? [{ key: keyOf(notice), notice, view }] : [];
    });
    return {
      stands: this.#stands,
      groups: grouped(rows, ({ key }) => this.#first?.has(key) === false, new Date()),
      look: rows.length > 0 ? "shown" : errors.connection() ? "offline" : notices ? "empty" : "waits",
      isOffline: errors.connection(),
      isFresh: (notice: Notice) => this.#fresh.has(keyOf(notice)),
      // A list that stands on a page stays there
      left: () => {
        if (this.#started?.popover || app.television) close();
      },
      close: () => close(),
      showAll: () => {
        close();
        void nav.api.load({ href: "userpage?id=notifications&report=notifications", history: true }).catch(() => {});
      },
    };
  }
}
