/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("it");
const ADDRESS = { one: "indirizzo", other: "indirizzi" };

export const texts = (): Catalogue => ({
  manyTitle: "Invia a più persone",
  manyReceivers: "Destinatari",
  manyReceiversExample: "indirizzo importo\nindirizzo importo",
  manyMessage: "Messaggio",
  manyMessageExample: "esempio: a:donate",
  manyEmpty: "L'elenco è vuoto",
  manyCount: (count) => counted(count, ADDRESS),
  manySkipped: (lines) => `Queste righe non contengono un indirizzo e un importo, quindi le saltiamo: ${lines}`,
  manyQuestion: ({ total, count }) => `Vuoi davvero inviare ${total} a ${counted(count, ADDRESS)}?`,
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`IMPORTANTE! Numero di transazioni: <b>${String(groups)}</b>. Vuoi davvero inviare ${total} a ${counted(count, ADDRESS)}?`,
  manyFee: (fee) => `La commissione di ${fee} viene tolta dagli importi.`,
  manyUnpaid: (count) =>
    `${counted(count, {
      one: "indirizzo non ha ricevuto nulla ed è ancora nell'elenco",
      other: "indirizzi non hanno ricevuto nulla e sono ancora nell'elenco",
    })}.`,
  manyDone: "Che cosa è stato inviato",
  manyWaits: "In attesa, parte da solo",
  manyUnclear: "Forse è arrivato. Non pagare di nuovo",
  splitTitle: "Invia in più parti",
  splitKey: "Chiave privata",
  splitKeyHint: "Se è vuoto, le monete vengono dal tuo account",
  splitKeyWrong: "Questa non è una chiave privata",
  splitOutputs: "Numero di parti",
  splitMessage: "Il tuo messaggio",
  splitOwn: "Vuoi inviare le monete dall'account in uso?",
  splitOwnNo: "No, annulla",
  splitNoReceiver: "Inserisci l'indirizzo del destinatario",
  splitNoAmount: "Inserisci l'importo",
  splitTooSmall: "L'importo non si può dividere in così tante parti",
  splitPieces: "Parti",
  splitStay:
    "Lascia aperta questa finestra fino ad allora: la chiave non viene salvata. Se la chiudi, il pagamento riprende appena la chiave viene usata di nuovo qui",
  splitSignIn:
    "Un pagamento precedente da questa chiave a questo indirizzo è ancora in sospeso. Accedi con la chiave per completarlo",
  splitEarlier: "Un pagamento precedente",
  splitEarlierOnly: "Quello che hai appena scritto non è stato inviato",
  splitDone: "Fatto!",
});
