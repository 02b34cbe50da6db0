/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts on what an account may still do. The 10 coins and the reputation of
 * 100 are fixed in the wording, so they have to be kept in step with the real thresholds.
 */
export const texts = (name: string): Catalogue => ({
  limitsHint: "Лимиты восстанавливаются в течение суток",
  // Starts in lower case and reads as the end of a phrase: 3 and 10 give "осталось 3 из 10".
  limitLeft: ({ left, most }) => `осталось ${left} из ${most}`,
  limitsUsed: "Часть лимитов исчерпана",
  limitsLow: "Часть лимитов скоро закончится",
  moreWithCoins: "С 10 ZELT на аккаунте вам можно больше",
  moreWithReputation: "С репутацией 100 вам можно больше",
  moreWithTrial: "Вам станет можно больше, когда ваши публикации оценят люди с высокой репутацией",
  moreInApplication: `В приложении ${name} нужно меньше монет и меньше репутации`,

  // Invitations
  invitesToChat: `приглашает вас в чат в ${name}`,
});
