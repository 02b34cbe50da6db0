/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  limitsHint: "Elles se rechargent en un jour",
  limitLeft: ({ left, most }) => `Reste ${left} sur ${most}`,
  limitsUsed: "Vous avez atteint certaines de vos limites",
  limitsLow: "Vous approchez de certaines de vos limites",
  moreWithCoins: "Avec 10 ZELT sur votre compte, vous pourrez en faire plus",
  moreWithReputation: "Avec une réputation de 100, vous pourrez en faire plus",
  moreWithTrial: "Vous pourrez en faire plus quand des personnes à la réputation élevée auront noté vos publications",
  moreInApplication: `L'application ${name} demande moins de pièces et de réputation`,

  // Invitations
  invitesToChat: `vous invite à discuter sur ${name}`,
});
