/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  limitsHint: "Se recuperan en un día",
  limitLeft: ({ left, most }) => `${left} de ${most} disponibles`,
  limitsUsed: "Has agotado algunos de tus límites",
  limitsLow: "Algunos de tus límites se están agotando",
  moreWithCoins: "Con 10 ZELT en tu cuenta puedes hacer más",
  moreWithReputation: "Con una reputación de 100 puedes hacer más",
  moreWithTrial: "Podrás hacer más cuando personas con reputación alta valoren tus publicaciones",
  moreInApplication: `La aplicación de ${name} pide menos monedas y menos reputación`,

  // Invitations
  invitesToChat: `te invita a un chat en ${name}`,
});
