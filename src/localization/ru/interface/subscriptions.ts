/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  managePaidSubscription: "Привилегированные подписки",
  paidsubscription_condition_caption: "Настройка привилегированных подписок",
  paidsubscription_condition_text:
    "Назначьте цену привилегированной подписки, и вы сможете публиковать что-то только для тех, кто вас поддерживает. Такие публикации увидит тот, чьи переводы вам за это время составят не меньше этой суммы.",
  paidsubscription_condition_hyvalue: "За полгода",
  paidsubscription_condition_yvalue: "За год",
  paidsubscription_condition_value: "Цена привилегированной подписки в месяц",
  paidsubscription_removecondition: "Отключить привилегированные подписки",
  paidsubscription_removecondition_question:
    "Отключить привилегированные подписки на вас? Тогда ваши публикации увидят все, кто на вас подписан.",
  paidsubscription_addcondition: "Добавить условия привилегированной подписки",
  paidsubscription_updatecondition: "Изменить условия привилегированной подписки",
  paidsubscription_updatecondition_question:
    "Изменить цену привилегированной подписки? Новые условия будут действовать и для прежних публикаций.",
  paidsubscription_updatecondition_success:
    "Условия привилегированной подписки изменены. Для пользователей они начнут действовать в течение суток.",
  getpaidsubscription2: "Оформить привилегированную подписку",
  getpaidsubscription3: "Продлить привилегированную подписку",
  getpaidsubscription_text: "Вы увидите все, что автор публикует для привилегированных подписчиков.",
  getpaidsubscription_acceptQuestion: "Вы подтверждаете следующие действия: ",
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`Перевести автору <b>${author}</b> <b>${amount} ZELT</b> за привилегированную подписку`,
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`Подписаться на <b>${author}</b>`,
  getpaidsubscription_option_1m: "Купить подписку на 1 месяц",
  getpaidsubscription_option_6m: "Купить подписку на 6 месяцев",
  getpaidsubscription_option_1y: "Купить подписку на 1 год",
  getpaidsubscription_option_1m_p: "Доплатить за подписку на 1 месяц",
  getpaidsubscription_option_6m_p: "Доплатить за подписку на 6 месяцев",
  getpaidsubscription_option_1y_p: "Доплатить за подписку на 1 год",
  getpaidsubscription_select_option: "Выберите, за какой срок заплатить",
  getpaidsubscription_option_p: (date) => `Подписка закончится ${date}, но потом ее можно продлить дешевле.`,
  getPaidSubscription: "Привилегированная подписка",
  getpaidsubscription_paidsuccess_text: "Ваша привилегированная подписка уже оплачена.",
  getpaidsubscription_paidsuccess_until: (date) => markup`Подписка оплачена до <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation:
    "Публикации для привилегированных подписчиков уже оплачены, осталось только подписаться на автора",
  getpaidsubscription_paidsuccess_removecodition_text:
    "Автор отключил привилегированные подписки, поэтому публикации для привилегированных подписчиков теперь видят все, кто на него подписан.",
  getpaidsubscription_until: (date) => `до ${date}`,
  getpaidsubscription_given: "Уже переведено",
  getpaidsubscription_toPay: "К оплате",
  getpaidsubscription_pay: (amount) => `Заплатить ${amount} ZELT`,
  getpaidsubscription_changed: "Недостающая сумма за это время изменилась. Сейчас ничего не списано.",
  getpaidsubscription_ends: "Подписка закончится сама: потом ничего не спишется.",
  getpaidsubscription_noprice: "У этого автора нет привилегированной подписки.",
});
