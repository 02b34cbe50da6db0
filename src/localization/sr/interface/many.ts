/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");
const ADDRESS = { one: "адреса", few: "адресе", other: "адреса" };
const TO_ADDRESS = { one: "адресу", few: "адресе", other: "адреса" };

export const texts = (): Catalogue => ({
  manyTitle: "Пошаљи на више адреса",
  manyReceivers: "Примаоци",
  manyReceiversExample: "адреса износ\nадреса износ",
  manyMessage: "Порука",
  manyMessageExample: "пример: a:donate",
  manyEmpty: "Списак је празан",
  manyCount: (count) => counted(count, ADDRESS),
  manySkipped: (lines) => `Ови редови нису адреса и износ, па су изостављени: ${lines}`,
  manyQuestion: ({ total, count }) => `Желите ли заиста да пошаљете ${total} на ${counted(count, TO_ADDRESS)}?`,
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`ВАЖНО! Број трансакција: <b>${String(groups)}</b>. Желите ли заиста да пошаљете ${total} на ${counted(count, TO_ADDRESS)}?`,
  manyFee: (fee) => `Накнада од ${fee} одбија се од износа.`,
  manyUnpaid: (count) => `Без уплате, и даље на списку: ${counted(count, ADDRESS)}.`,
  manyDone: "Шта је послато",
  manyWaits: "Чека и шаље се само",
  manyUnclear: "Можда је стигло. Немојте плаћати поново",
  splitTitle: "Пошаљи у деловима",
  splitKey: "Приватни кључ",
  splitKeyHint: "Ако је празно, новчићи иду с вашег налога",
  splitKeyWrong: "Ово није приватни кључ",
  splitOutputs: "Број делова",
  splitMessage: "Ваша порука",
  splitOwn: "Желите ли да пошаљете новчиће с тренутног налога?",
  splitOwnNo: "Не, откажи",
  splitNoReceiver: "Унесите адресу примаоца",
  splitNoAmount: "Унесите износ",
  splitTooSmall: "Износ не може да се подели на толико делова",
  splitPieces: "Делови",
  splitStay:
    "Оставите овај прозор отворен до тада: кључ се не чува. Ако га затворите, уплата се наставља чим се кључ овде поново употреби",
  splitSignIn:
    "Ранија уплата с овог кључа на ову адресу још није завршена. Пријавите се тим кључем да бисте је наставили",
  splitEarlier: "Ранија уплата",
  splitEarlierOnly: "Оно што сте управо унели није послато",
  splitDone: "Успело је!",
});
