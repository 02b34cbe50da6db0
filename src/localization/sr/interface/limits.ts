/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  limitsHint: "Обнављају се у року од једног дана",
  limitLeft: ({ left, most }) => `Остало: ${left} од ${most}`,
  limitsUsed: "Нека ограничења сте достигли",
  limitsLow: "Приближили сте се неким ограничењима",
  moreWithCoins: "Са 10 ZELT на налогу можете више",
  moreWithReputation: "С репутацијом од 100 можете више",
  moreWithTrial: "Моћи ћете више кад ваше објаве оцене људи с високом репутацијом",
  moreInApplication: `У апликацији ${name} за то је потребно мање новчића и мања репутација`,

  // Invitations
  invitesToChat: `вас позива на ћаскање на мрежи ${name}`,
});
