/** Who has given a post how many stars, and which ones are the person's own. */
import type { Application } from "../frame/application";
import type { ScoreRecord } from "../net/wire";
import type { pShare } from "../payloads/shown-post";

export class Ratings {
  readonly #app: Application;

  constructor(app: Application) {
    this.#app = app;
  }

  get(txid: string): Promise<readonly ScoreRecord[]> {
    return this.#app.zsdk.postScores.load(txid);
  }
}

export class OwnRatings {
  readonly #app: Application;

  constructor(app: Application) {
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
