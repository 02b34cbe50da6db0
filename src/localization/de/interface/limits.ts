/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for used-up allowances and the ways to raise them. The thresholds of
 * 10 ZELT and 100 reputation are fixed in the sentences, so they must be edited here when the
 * rules change.
 */
export const texts = (name: string): Catalogue => ({
  limitsHint: "Sie füllen sich innerhalb eines Tages wieder auf",
  // With left 3 and most 20 it reads "noch 3 von 20".
  limitLeft: ({ left, most }) => `noch ${left} von ${most}`,
  limitsUsed: "Einige Ihrer Limits sind aufgebraucht",
  limitsLow: "Einige Ihrer Limits sind fast aufgebraucht",
  moreWithCoins: "Mit 10 ZELT auf Ihrem Konto dürfen Sie mehr",
  moreWithReputation: "Mit einer Reputation von 100 dürfen Sie mehr",
  moreWithTrial: "Sie dürfen mehr, sobald Menschen mit hoher Reputation Ihre Beiträge bewertet haben",
  moreInApplication: `In der ${name}-App genügen weniger Münzen und weniger Reputation`,

  // Invitations
  invitesToChat: `lädt Sie zu einem Chat auf ${name} ein`,
});
