/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  limitsHint: "Si ricaricano entro un giorno",
  limitLeft: ({ left, most }) => `Ancora ${left} su ${most}`,
  limitsUsed: "Hai esaurito alcuni dei tuoi limiti",
  limitsLow: "Alcuni dei tuoi limiti stanno per esaurirsi",
  moreWithCoins: "Con 10 ZELT sul tuo account puoi fare di più",
  moreWithReputation: "Con una reputazione di 100 puoi fare di più",
  moreWithTrial: "Potrai fare di più quando persone con una reputazione alta avranno valutato i tuoi post",
  moreInApplication: `Nell'app ${name} servono meno monete e meno reputazione`,

  // Invitations
  invitesToChat: `ti invita a una chat su ${name}`,
});
