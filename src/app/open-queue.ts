/** The queue with all that signs. It comes for people who are signed in; before anybody else the platform hears what becomes of acts. */
import { relayOutcomes } from "../platform/session/outcomes";
import { Actions } from "../queue/actions";
import type { CorvellaApplication } from "./application";
import { queueHost } from "./queue-host";

export function openQueue(app: CorvellaApplication): Actions {
  const actions = new Actions(queueHost(app));
  relayOutcomes(app, actions, {
    videoPosted: (url) => void app.sdk.videos.forgetUnposted(url).catch(reportError),
    refused: (made, act) =>
      void import("../platform/posts/refused-posts")
        .then(({ giveBack }) => giveBack(app, made, act))
        .catch(reportError),
    refusedComment: (comment) =>
      void import("../platform/posts/refused-comments")
        .then(({ giveBack }) => giveBack(app, comment))
        .catch(reportError),
    collectionsChanged: (address) => void app.sdk.collections.setchanged(address).catch(reportError),
    rated(post, weight) {
      void app.sdk.memtags.add(post.tags, `l_${post.txid}`, weight).catch(reportError);
      if (weight === 1) app.sdk.recommendations.successRecommendation(post);
    },
  });
  return actions;
}
