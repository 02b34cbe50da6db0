/** The bell, which is there before its list: `platform.notices`. It counts what the person hasn't seen yet. */
import type { Counter } from "../frame/services";
import { tell } from "../page/listeners";
import type { NoticeStore } from "./notice-store";

export class Bell implements Counter {
  /** Told when the list has come or gone, and of each change in it. */
  readonly clbks = new Map<string, () => void>();
  #list: NoticeStore | undefined;

  /** The signed-in person's notices, once they have been read from the device. */
  get list(): Pick<NoticeStore, "notices" | "seenAll"> | undefined {
    return this.#list;
  }

  count(): number {
    return this.#list?.unseen ?? 0;
  }

  use(list: NoticeStore | undefined): void {
    this.#list = list;
    this.changed();
  }

  readonly changed = (): void => tell(this.clbks);
}
