/** In the frame screens open only as parts of what it shows, and pictures over it. All else opens on the site. */
import { CodedError } from "../../../base/coded-error";
import type { LoadRecord, OpeningRecord } from "../../../frame/load-record";
import { Navigation as Whole, type NavigationHost } from "../../../frame/navigation";
import { readAsked } from "../../asked";
import { hasRoom } from "../../seen-part";
import { openOnSite } from "../../on-site";

export type { NavigationHost, Resolver } from "../../../frame/navigation";

const PARTS: ReadonlySet<string> = new Set(["channel", "collection", "comments", "lenta", "post", "transactionview"]);

export class Navigation extends Whole {
  constructor(host: NavigationHost) {
    super(host);
    const { api, get } = this;
    const { load } = api;
    const openPictures = (record: OpeningRecord) => {
      const opening = hasRoom().then((has) =>
        has ? load({ ...record, history: false } as LoadRecord) : openThere(record),
      );
      opening.catch(() => {});
      return opening;
    };
    const open = (record: OpeningRecord) => {
      const { id = "", el, inWnd } = record;
      if (PARTS.has(id) && el !== undefined && !inWnd) return load(record as LoadRecord);
      return id === "imagegallery" ? openPictures(record) : openThere(record);
    };
    const openThere = ({ href, completeHref = href }: OpeningRecord) => {
      // Windows have no address of their own, so the site opens what the frame is about
      openOnSite(host.app, completeHref ?? readAsked(location.search).href);
      const closed = Promise.reject(new CodedError("closed"));
      // Who doesn't listen need not catch it
      closed.catch(() => {});
      return closed;
    };
    Object.assign(api, { load: open, go: open, ask: (id: string) => open({ id } as OpeningRecord).catch(() => {}) });
    // Screens would read their state from the frame's address, which strangers have written
    Object.assign(get, { href: () => "index", pathname: () => "index" });
  }
}
