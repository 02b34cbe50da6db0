/** The stars that the signed-in person has given. */
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly likes: OwnRatings;
  }
}

type App = Pick<Application, "user" | "zsdk">;

export class OwnRatings {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Loads the person's own for the posts and their last comments. Settles in any case. */
  async get(posts: readonly Pick<pShare, "txid" | "lastComment">[]): Promise<void> {
    const { user, zsdk } = this.#app;
    if (!(await user.isState())) return;
    const comments = posts.flatMap(({ lastComment }) =>
      lastComment && zsdk.comment.get(lastComment) ? lastComment : [],
    );
    await zsdk.myScore.load(
      posts.map(({ txid }) => txid),
      comments,
    );
  }
}
