/** The queue with all that signs. It comes for people who are signed in; before anybody else the platform hears what becomes of acts. */
import { giveBack as giveBackComment } from "../platform/posts/refused-comments";
import { giveBack as giveBackPost } from "../platform/posts/refused-posts";
import { bringNews } from "../platform/session/late-news";
import { relayOutcomes } from "../platform/session/outcomes";
import { Actions } from "../queue/actions";
import type { CorvellaApplication } from "./application";
import { queueHost } from "./queue-host";

export function openQueue(app: CorvellaApplication): Actions {
  const actions = new Actions(queueHost(app));
  app.scope.own(() => actions.destroy());
  relayOutcomes(app, actions, {
    videoPosted: (url) => void app.sdk.videos.forgetUnposted(url).catch(reportError),
    // At once: the next start doesn't hear of every refusal again, and code that still has to come may never do
    refused: (made, act) => giveBackPost(app, made, act),
    refusedComment: (comment, act) => void giveBackComment(app, comment, act).catch(reportError),
    refusedVerdict: (vote, reason) => void app.sdk.jury.refused(vote, reason).catch(reportError),
    lostPayment: ({ id, account, cost, receivers }) =>
      void bringNews(app, { id, author: account.address, text: "actions_lost", cost, receivers }).catch(reportError),
    collectionsChanged: (address) => void app.sdk.collections.setchanged(address).catch(reportError),
    rated(post, weight) {
      void app.sdk.memtags.add(post.tags, `l_${post.txid}`, weight).catch(reportError);
      // By whom people like they are shown others
      if (weight > 0) void app.sdk.activity.adduser("like", post.address, weight).catch(reportError);
      if (weight === 1) app.sdk.recommendations.successRecommendation(post);
    },
  });
  return actions;
}
