/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("es");
const ADDRESS = { one: "dirección", other: "direcciones" };

export const texts = (): Catalogue => ({
  manyTitle: "Enviar a varios",
  manyReceivers: "Destinatarios",
  manyReceiversExample: "dirección importe\ndirección importe",
  manyMessage: "Mensaje",
  manyMessageExample: "ejemplo: a:donate",
  manyEmpty: "Lista vacía",
  manyCount: (count) => counted(count, ADDRESS),
  manySkipped: (lines) => `Estas líneas no son una dirección y un importe, y se omiten: ${lines}`,
  manyQuestion: ({ total, count }) => `¿Seguro que quieres enviar ${total} a ${counted(count, ADDRESS)}?`,
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`¡Importante! Transacciones necesarias: <b>${String(groups)}</b>. ¿Seguro que quieres enviar ${total} a ${counted(count, ADDRESS)}?`,
  manyFee: (fee) => `La comisión de ${fee} se descuenta de los importes.`,
  manyUnpaid: (count) => `Sin pagar y aún en la lista: ${counted(count, ADDRESS)}.`,
  manyDone: "Lo que se ha enviado",
  manyWaits: "En espera, se envía solo",
  manyUnclear: "Puede que haya llegado. No vuelvas a pagar",
  splitTitle: "Enviar en partes",
  splitKey: "Clave privada",
  splitKeyHint: "Vacío: las monedas salen de tu cuenta",
  splitKeyWrong: "Esto no es una clave privada",
  splitOutputs: "Número de partes",
  splitMessage: "Tu mensaje",
  splitOwn: "¿Quieres enviar monedas desde la cuenta actual?",
  splitOwnNo: "No, cancelar",
  splitNoReceiver: "Escribe la dirección del destinatario",
  splitNoAmount: "Escribe el importe",
  splitTooSmall: "El importe no se puede dividir en tantas partes",
  splitPieces: "Partes",
  splitStay:
    "Deja esta ventana abierta hasta entonces: la clave no se guarda. Si la cierras, el pago seguirá en cuanto la clave se vuelva a usar aquí",
  splitSignIn:
    "Un pago anterior de esta clave a esta dirección sigue pendiente. Inicia sesión con la clave para continuarlo",
  splitEarlier: "Un pago anterior",
  splitEarlierOnly: "Lo que acabas de escribir no se ha enviado",
  splitDone: "¡Listo!",
});
