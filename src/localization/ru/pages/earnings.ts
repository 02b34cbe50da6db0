/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  monet_title: "Зарабатывайте тем, что пишете в Corvella",
  monet_subtitle: "Рекламодатели платят за продвижение. Авторы делят то, что они заплатили.",
  monet_howworks_title: "Как это работает",
  monet_howworks_text_1:
    "Рекламодатели покупают Zeltcoin и продвигают за них свои публикации в Corvella. Часть этих монет получают авторы, чьи публикации люди читают, оценивают и обсуждают. Подробности для рекламодателей и владельцев нод есть на нашем сайте.",
  monet_participation_title: "Кто может участвовать",
  monet_participation_text_1: "Все, чьи собственные публикации получают честные оценки и комментарии.",
  monet_participation_text_2:
    "Откройте свой профиль в Corvella, выберите монетизацию и включите ее. Если есть вопросы, напишите в поддержку.",
  monet_participation_text_3: "Публикации, которые нарушают правила, ничего не приносят.",
  monet_monet_withdrawal_title: "Как вы получаете заработок",
  monet_monet_withdrawal_text_1:
    "Он приходит в ваш кошелек каждую неделю. Монеты можно хранить, тратить на продвижение или обменивать. Если чего-то не хватает, напишите в поддержку.",
  monet_calculation_title: "Как рассчитываются выплаты",
  monet_calculation_text1:
    "Мы считаем оценки и комментарии, которые ваши публикации получили за неделю от людей с хорошей репутацией, и сравниваем их с показателями всех авторов.",
  monet_increaseearnings_title: "Как зарабатывать больше",
  monet_increaseearnings_text1: "Пишите регулярно и о том, что знаете.",
  monet_increaseearnings_text2: "Отвечайте тем, кто комментирует ваши публикации.",
  monet_increaseearnings_text3: "Делитесь своими публикациями из Corvella на других сайтах по реферальной ссылке.",
  monet_footer_1: "Пишите в Corvella и получайте за это Zeltcoin",
  monet_signup: "Присоединиться к Corvella",
  monet_footer_2: "Есть вопрос? Напишите в поддержку.",
});
