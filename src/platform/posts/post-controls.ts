/** What people can do with posts, as `platform.ui.postControls`. The code behind it comes with the first press. */
import { onDemand } from "../../base/on-demand";
import type { PostControls } from "../../cards/host";
import type { Application } from "../../frame/application";
import type { PeopleApi } from "../people/api";
import type { PostDeeds } from "./post-deeds";

interface Host {
  readonly api: Pick<PeopleApi, "follow" | "unblock">;
  errorHandler(error: unknown): void;
}

export function postControls(app: Application, { api, errorHandler }: Host): PostControls {
  const deeds = onDemand<PostDeeds>(async () => new (await import("./post-deeds")).PostDeeds(app));
  const press = (work: Promise<unknown>): void => void work.catch((error: unknown) => errorHandler(error));
  return {
    rate: (post, stars, place) =>
      deeds.rate(post, stars, place).catch((error: unknown) => {
        errorHandler(error);
        return false;
      }),
    follow: (author, anchor) => api.follow(author, anchor),
    unblock: (author) => api.unblock(author),
    menu: (post, anchor, place) => press(deeds.menu(post, anchor, place)),
    signUp: (post, hasScreen) => press(deeds.signUp(post, hasScreen)),
    why: (post) => press(deeds.why(post)),
    scores: (post) => press(deeds.scores(post)),
    ...(!app.zeltdisable && { donate: (post) => press(deeds.donate(post)) }),
    ...(app.boost && { boost: (post) => press(deeds.boost(post)) }),
    subscribe: (author) => press(deeds.subscribe(author)),
    repost: (txid) => press(deeds.repost(txid)),
    share: (post, place) => press(deeds.share(post, place)),
    complain: (post) => press(deeds.complain(post)),
    pictures: (post, pressed) => press(deeds.pictures(post, pressed)),
    linkPicture: (_, address) => press(deeds.picture(address)),
  };
}
