/** The conversation under a post. It is always a part of another screen: the post's own, a feed, what other sites show. */
import { nModule, type ScreenHooks } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { WindowDescriptor } from "../../ui/widgets";
import type { CommentsHandle } from "./options";
import { index, type Data } from "./templates";
import { Thread } from "./thread";
import "../../ui/kit/fields.css";
import "../../ui/kit/tabs.css";
import "./index.css";

const hooks: ScreenHooks["comments"] = { preparewriting: () => import("./writing") };

export default nModule("comments", { create: (screen) => new Comments(screen), index, hooks });

class Comments {
  readonly #screen: Screen<"comments">;
  /** Each opening has its own, so that answers to an earlier one never reach the next. */
  #thread: Thread | undefined;

  readonly handle: CommentsHandle = {
    showBanner: () => void this.#thread?.offer(),
    attention: (text) => this.#thread?.call(text),
  };

  constructor(screen: Screen<"comments">) {
    this.#screen = screen;
  }

  /** Without the post around it. */
  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", label: this.#screen.e("commentsOf"), noButtons: true };
  }

  async getdata(opening: OpeningOf<"comments">): Promise<Data> {
    const thread = new Thread(this.#screen, opening);
    this.#thread = thread;
    await thread.prepare();
    return { view: thread.view };
  }

  async init({ el, draw }: Started<"comments", Data>): Promise<void> {
    const thread = this.#thread;
    await thread?.start(el, () => draw({ view: thread.view }));
  }
}
