/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for paying many receivers and for splitting one sum into parts. A
 * payment list is first counted, then its incomplete lines are named, then the sender confirms the
 * total, and afterwards unpaid addresses are reported. Counts of addresses go through counted, set
 * up once for German.
 */
const counted = counting("de");
/**
 * Shared by manyCount and both confirmation questions so that they name the receivers alike; it
 * must not be changed at run time.
 */
const ADDRESS = { one: "Adresse", other: "Adressen" };

export const texts = (): Catalogue => ({
  manyTitle: "An viele senden",
  manyReceivers: "Empfänger",
  manyReceiversExample: "Adresse Betrag\nAdresse Betrag",
  manyMessage: "Nachricht",
  manyMessageExample: "Beispiel: a:donate",
  manyEmpty: "Die Liste ist leer",
  manyCount: (count) => counted(count, ADDRESS),
  manySkipped: (lines) => `In diesen Zeilen fehlt die Adresse oder der Betrag, sie werden ausgelassen: ${lines}`,
  // The total goes in unchanged and needs its currency already, while count is worded here: 1
  // takes "Adresse", 12 takes "Adressen".
  manyQuestion: ({ total, count }) => `Möchten Sie wirklich ${total} an ${counted(count, ADDRESS)} senden?`,
  // For a payment that needs several transactions. The bold number makes this a markup value, not
  // a plain string like manyQuestion, and groups is turned into a string before it goes in.
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`WICHTIG! Zahl der Transaktionen: <b>${String(groups)}</b>. Möchten Sie wirklich ${total} an ${counted(count, ADDRESS)} senden?`,
  manyFee: (fee) => `Die Gebühr von ${fee} wird von den Beträgen abgezogen.`,
  // The forms hold the rest of the sentence and not just the noun, because the verbs change too:
  // "hat" and "steht" for one address, "haben" and "stehen" for several.
  manyUnpaid: (count) =>
    counted(count, {
      one: "Adresse hat nichts bekommen und steht noch in der Liste.",
      other: "Adressen haben nichts bekommen und stehen noch in der Liste.",
    }),
  manyDone: "Was gesendet wurde",
  manyWaits: "Wartet und wird von selbst gesendet",
  manyUnclear: "Vielleicht schon angekommen. Bitte nicht noch einmal bezahlen",
  splitTitle: "In Teilen senden",
  splitKey: "Privater Schlüssel",
  splitKeyHint: "Leer: Die Münzen kommen von Ihrem Konto",
  splitKeyWrong: "Das ist kein privater Schlüssel",
  splitOutputs: "Anzahl der Teile",
  splitMessage: "Ihre Nachricht",
  splitOwn: "Möchten Sie Münzen vom aktuellen Konto senden?",
  splitOwnNo: "Nein, abbrechen",
  splitNoReceiver: "Bitte geben Sie die Adresse des Empfängers ein",
  splitNoAmount: "Bitte geben Sie einen Betrag ein",
  splitTooSmall: "In so viele Teile lässt sich der Betrag nicht teilen",
  splitPieces: "Teile",
  splitStay:
    "Lassen Sie dieses Fenster bis dahin geöffnet: Der Schlüssel wird nicht gespeichert. Wenn Sie es schließen, geht die Zahlung weiter, sobald der Schlüssel hier wieder verwendet wird",
  splitSignIn:
    "Eine frühere Zahlung mit diesem Schlüssel an diese Adresse ist noch offen. Bitte melden Sie sich mit dem Schlüssel an, um sie fortzusetzen",
  splitEarlier: "Eine frühere Zahlung",
  splitEarlierOnly: "Was Sie gerade eingegeben haben, wurde nicht gesendet",
  splitDone: "Geschafft!",
});
