/**
 * Makes the queue, with all the code that signs; it is loaded only for people who are signed in. The platform is the
 * first to hear what becomes of their acts.
 */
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
    // Without loading code first, which may fail: not every refusal is told again at the next start
    refused: (made, act) => giveBackPost(app, made, act),
    refusedComment: (comment, act) => void giveBackComment(app, comment, act).catch(reportError),
    refusedVerdict: (vote, reason) => void app.sdk.jury.refused(vote, reason).catch(reportError),
    lostPayment: ({ id, account, cost, receivers }) =>
      void bringNews(app, { id, author: account.address, text: "actions_lost", cost, receivers }).catch(reportError),
    collectionsChanged: (address) => void app.sdk.collections.setchanged(address).catch(reportError),
    rated(post, weight) {
      void app.sdk.memtags.add(post.tags, `l_${post.txid}`, weight).catch(reportError);
      // Whom people like decides which others they are shown
      if (weight > 0) void app.sdk.activity.adduser("like", post.address, weight).catch(reportError);
      if (weight === 1) app.sdk.recommendations.successRecommendation(post);
    },
  });
  return actions;
}
