/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Gives the Italian wording for paid subscriptions from both sides: the author who sets, changes
 * or removes a price, and the reader who pays, renews or has already paid. Entries that put a
 * value in bold go through markup; the others are plain strings or functions that return them.
 * Several sentences state rules, for example that a new price also covers posts already published
 * and reaches users within a day, so they must be reworded if those rules change.
 * getPaidSubscription differs only in capitals from getpaidsubscription, a separate entry among
 * the post texts.
 */
export const texts = (): Catalogue => ({
  managePaidSubscription: "Abbonamenti privilegiati",
  paidsubscription_condition_caption: "Imposta gli abbonamenti privilegiati",
  paidsubscription_condition_text:
    "Scegli il prezzo di un abbonamento privilegiato al tuo canale: potrai pubblicare post solo per chi ti sostiene. Per vederli, un utente deve averti trasferito nel periodo almeno l'importo che hai fissato.",
  paidsubscription_condition_hyvalue: "In sei mesi",
  paidsubscription_condition_yvalue: "All'anno",
  paidsubscription_condition_value: "Prezzo mensile dell'abbonamento privilegiato",
  paidsubscription_removecondition: "Disattiva gli abbonamenti privilegiati",
  paidsubscription_removecondition_question:
    "Vuoi davvero disattivare gli abbonamenti privilegiati al tuo canale? Chiunque ti segue vedrà i tuoi post.",
  paidsubscription_addcondition: "Imposta il prezzo dell'abbonamento privilegiato",
  paidsubscription_updatecondition: "Cambia il prezzo dell'abbonamento privilegiato",
  paidsubscription_updatecondition_question:
    "Vuoi davvero cambiare il prezzo del tuo abbonamento privilegiato? Le nuove condizioni varranno anche per i post già pubblicati.",
  paidsubscription_updatecondition_success:
    "Le condizioni del tuo abbonamento privilegiato sono cambiate. Varranno per gli utenti entro un giorno.",
  getpaidsubscription2: "Attiva l'abbonamento privilegiato",
  getpaidsubscription3: "Rinnova l'abbonamento privilegiato",
  getpaidsubscription_text: "Vedrai tutto quello che l'autore pubblica per gli abbonati privilegiati.",
  getpaidsubscription_acceptQuestion: "Confermi queste operazioni: ",
  // Renames the incoming name to author while unpacking it. The unit is part of the text, so
  // amount 5 fills in as "5 ZELT", and the amount must come without one.
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`Trasferimento a <b>${author}</b> di <b>${amount} ZELT</b> per l'abbonamento privilegiato`,
  // This operation moves no coins, so only the name is unpacked and no amount is shown.
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`Iscriviti a <b>${author}</b>`,
  getpaidsubscription_option_1m: "Acquista un abbonamento di 1 mese",
  getpaidsubscription_option_6m: "Acquista un abbonamento di 6 mesi",
  getpaidsubscription_option_1y: "Acquista un abbonamento di 1 anno",
  getpaidsubscription_option_1m_p: "Paga la differenza per 1 mese",
  getpaidsubscription_option_6m_p: "Paga la differenza per 6 mesi",
  getpaidsubscription_option_1y_p: "Paga la differenza per 1 anno",
  getpaidsubscription_select_option: "Scegli come pagare l'abbonamento privilegiato",
  // The date is inserted as it comes, so the caller must already have written it in a form that
  // reads well after "il".
  getpaidsubscription_option_p: (date) =>
    `L'abbonamento terminerà il ${date}, ma potrà essere rinnovato in seguito a un prezzo inferiore.`,
  getPaidSubscription: "Abbonamento privilegiato",
  getpaidsubscription_paidsuccess_text: "Il tuo abbonamento privilegiato è già pagato.",
  getpaidsubscription_paidsuccess_until: (date) => markup`Abbonamento pagato fino al <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation:
    "L'accesso ai post per gli abbonati privilegiati è già pagato: non ti resta che seguire l'autore",
  getpaidsubscription_paidsuccess_removecodition_text:
    "L'autore ha disattivato gli abbonamenti privilegiati, quindi ora chiunque lo segue può vedere quello che era riservato agli abbonati privilegiati.",
  // Starts in lower case because it is a fragment that continues other text, unlike the full
  // sentence in getpaidsubscription_paidsuccess_until.
  getpaidsubscription_until: (date) => `fino al ${date}`,
  getpaidsubscription_given: "Già versato",
  getpaidsubscription_toPay: "Da pagare",
  // No rounding or number formatting happens here: 2.50 passed as a number reads "Paga 2.5 ZELT".
  getpaidsubscription_pay: (amount) => `Paga ${amount} ZELT`,
  getpaidsubscription_changed: "L'importo che manca è cambiato nel frattempo. Ora non è stato pagato nulla.",
  getpaidsubscription_ends: "Finisce da solo: dopo non ti viene addebitato nulla.",
  getpaidsubscription_noprice: "Questo autore non offre abbonamenti privilegiati.",
});
