/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  managePaidSubscription: "Привилеговане претплате",
  paidsubscription_condition_caption: "Подешавање привилегованих претплата",
  paidsubscription_condition_text:
    "Одредите цену привилеговане претплате на свој канал, па ћете моћи да објављујете само за оне који вас подржавају. Корисник види ваш садржај ако вам је у том периоду послао бар онолико колико сте одредили.",
  paidsubscription_condition_hyvalue: "За шест месеци",
  paidsubscription_condition_yvalue: "За годину дана",
  paidsubscription_condition_value: "Месечна цена привилеговане претплате",
  paidsubscription_removecondition: "Искључи привилеговане претплате",
  paidsubscription_removecondition_question:
    "Желите ли заиста да искључите привилеговане претплате на свој канал? Ваше објаве ће тада видети сви који вас прате.",
  paidsubscription_addcondition: "Додај услове привилеговане претплате",
  paidsubscription_updatecondition: "Промени услове привилеговане претплате",
  paidsubscription_updatecondition_question:
    "Желите ли заиста да промените цену привилеговане претплате? Нови услови ће важити и за раније објаве.",
  paidsubscription_updatecondition_success:
    "Услови ваше привилеговане претплате су промењени. За кориснике ће почети да важе у року од једног дана.",
  getpaidsubscription2: "Постани привилеговани претплатник",
  getpaidsubscription3: "Обнови привилеговану претплату",
  getpaidsubscription_text: "Видећете све што аутор објављује за привилеговане претплатнике.",
  getpaidsubscription_acceptQuestion: "Потврђујете ли следеће радње: ",
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`Послати кориснику <b>${author}</b> <b>${amount} ZELT</b> за привилеговану претплату`,
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`Запратити аутора <b>${author}</b>`,
  getpaidsubscription_option_1m: "Купи претплату на 1 месец",
  getpaidsubscription_option_6m: "Купи претплату на 6 месеци",
  getpaidsubscription_option_1y: "Купи претплату на 1 годину",
  getpaidsubscription_option_1m_p: "Доплати претплату на 1 месец",
  getpaidsubscription_option_6m_p: "Доплати претплату на 6 месеци",
  getpaidsubscription_option_1y_p: "Доплати претплату на 1 годину",
  getpaidsubscription_select_option: "Изаберите како желите да платите привилеговану претплату",
  getpaidsubscription_option_p: (date) => `Претплата истиче ${date}, али касније може да се обнови за мање новца.`,
  getPaidSubscription: "Привилегована претплата",
  getpaidsubscription_paidsuccess_text: "Ваша привилегована претплата је већ плаћена.",
  getpaidsubscription_paidsuccess_until: (date) => markup`Претплата је плаћена до <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation:
    "Приступ објавама за привилеговане претплатнике је већ плаћен, остаје још само да запратите аутора",
  getpaidsubscription_paidsuccess_removecodition_text:
    "Аутор је искључио привилеговане претплате, па сада сви који га прате виде оно што је било објављено за привилеговане претплатнике.",
  getpaidsubscription_until: (date) => `до ${date}`,
  getpaidsubscription_given: "Већ послато",
  getpaidsubscription_toPay: "За плаћање",
  getpaidsubscription_pay: (amount) => `Плати ${amount} ZELT`,
  getpaidsubscription_changed: "Износ који недостаје се у међувремену променио. Сада ништа није плаћено.",
  getpaidsubscription_ends: "Истиче сама од себе: касније вам се ништа не наплаћује.",
  getpaidsubscription_noprice: "Овај аутор не нуди привилеговане претплате.",
});
