/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for two ways of paying: a list with many receivers, and one sum sent
 * in parts. The entries for the list cover its check, the question before sending and what has or
 * hasn't gone out. Those for the parts cover the key, the number of outputs and an earlier payment
 * that is still unfinished.
 */
const counted = counting("ru");
/**
 * One table serves manyCount, both questions and manyUnpaid, because адрес has the same forms in
 * the nominative and after "на": 1 адрес, 3 адреса, 5 адресов.
 */
const ADDRESS = { one: "адрес", few: "адреса", many: "адресов", other: "адреса" };

export const texts = (): Catalogue => ({
  manyTitle: "Отправить многим",
  manyReceivers: "Получатели",
  manyReceiversExample: "адрес сумма\nадрес сумма",
  manyMessage: "Сообщение",
  manyMessageExample: "например: a:donate",
  manyEmpty: "Список пуст",
  manyCount: (count) => counted(count, ADDRESS),
  manySkipped: (lines) => `В этих строках нет адреса и суммы, они пропущены: ${lines}`,
  // The total is inserted as given and the sentence names no currency, so the total has to bring
  // it along.
  manyQuestion: ({ total, count }) => `Отправить ${total} на ${counted(count, ADDRESS)}?`,
  // Adds the number of transactions to the question. That number becomes a string before markup
  // receives it, and the word order spares it a plural form; the addresses still need counted.
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`ВАЖНО! Транзакций будет <b>${String(groups)}</b>. Отправить ${total} на ${counted(count, ADDRESS)}?`,
  manyFee: (fee) => `Комиссия ${fee} вычитается из сумм.`,
  // Counts the receivers left in the list, not the ones already paid.
  manyUnpaid: (count) => `В списке остается ${counted(count, ADDRESS)}: туда ничего не отправлено.`,
  manyDone: "Что отправлено",
  manyWaits: "Ждет и отправится само",
  manyUnclear: "Возможно, уже дошло. Не платите еще раз",
  splitTitle: "Отправить частями",
  splitKey: "Приватный ключ",
  splitKeyHint: "Если пусто, монеты берутся с вашего аккаунта",
  splitKeyWrong: "Это не приватный ключ",
  splitOutputs: "Количество выходов",
  splitMessage: "Ваше сообщение",
  splitOwn: "Отправить монеты с текущего аккаунта?",
  splitOwnNo: "Нет, отмена",
  splitNoReceiver: "Введите адрес получателя",
  splitNoAmount: "Введите сумму",
  splitTooSmall: "Частей больше, чем можно получить из этой суммы",
  splitPieces: "Части",
  splitStay:
    "До тех пор не закрывайте это окно: ключ не сохраняется. Если закрыть его, платеж продолжится, как только ключ снова введут здесь",
  splitSignIn:
    "Предыдущий платеж с этого ключа на этот адрес еще не завершен. Войдите с этим ключом, чтобы его продолжить",
  splitEarlier: "Предыдущий платеж",
  splitEarlierOnly: "То, что вы сейчас ввели, не отправлено",
  splitDone: "Готово!",
});
