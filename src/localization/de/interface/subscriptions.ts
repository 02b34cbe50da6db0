/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  managePaidSubscription: "Privilegierte Abonnements",
  paidsubscription_condition_caption: "Privilegierte Abonnements einrichten",
  paidsubscription_condition_text:
    "Legen Sie fest, was ein privilegiertes Abonnement Ihres Kanals kostet. Dann können Sie Beiträge nur für die Menschen veröffentlichen, die Sie unterstützen. Wer sie sehen möchte, muss Ihnen im jeweiligen Zeitraum mindestens diesen Betrag überwiesen haben.",
  paidsubscription_condition_hyvalue: "Für sechs Monate",
  paidsubscription_condition_yvalue: "Pro Jahr",
  paidsubscription_condition_value: "Preis des privilegierten Abonnements pro Monat",
  paidsubscription_removecondition: "Privilegierte Abonnements ausschalten",
  paidsubscription_removecondition_question:
    "Möchten Sie die privilegierten Abonnements wirklich ausschalten? Dann sind Ihre Beiträge für alle sichtbar, die Ihnen folgen.",
  paidsubscription_addcondition: "Bedingungen für das privilegierte Abonnement festlegen",
  paidsubscription_updatecondition: "Bedingungen Ihres privilegierten Abonnements ändern",
  paidsubscription_updatecondition_question:
    "Möchten Sie den Preis Ihres privilegierten Abonnements wirklich ändern? Die neuen Bedingungen gelten auch für frühere Beiträge.",
  paidsubscription_updatecondition_success:
    "Die Bedingungen Ihres privilegierten Abonnements wurden geändert. Die Änderungen werden innerhalb eines Tages für die Benutzer übernommen.",
  getpaidsubscription2: "Privilegierter Abonnent werden",
  getpaidsubscription3: "Privilegiertes Abonnement verlängern",
  getpaidsubscription_text: "Sie sehen alles, was der Autor für privilegierte Abonnenten veröffentlicht.",
  getpaidsubscription_acceptQuestion: "Bestätigen Sie Folgendes: ",
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`Überweisung an <b>${author}</b>: <b>${amount} ZELT</b> für das privilegierte Abonnement`,
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`<b>${author}</b> folgen`,
  getpaidsubscription_option_1m: "Abonnement für 1 Monat kaufen",
  getpaidsubscription_option_6m: "Abonnement für 6 Monate kaufen",
  getpaidsubscription_option_1y: "Abonnement für 1 Jahr kaufen",
  getpaidsubscription_option_1m_p: "Für 1 Monat nachzahlen",
  getpaidsubscription_option_6m_p: "Für 6 Monate nachzahlen",
  getpaidsubscription_option_1y_p: "Für 1 Jahr nachzahlen",
  getpaidsubscription_select_option: "Bitte wählen Sie, für wie lange Sie das privilegierte Abonnement bezahlen",
  getpaidsubscription_option_p: (date) =>
    `Das Abonnement endet am ${date}, kann aber später günstiger verlängert werden.`,
  getPaidSubscription: "Privilegiertes Abonnement",
  getpaidsubscription_paidsuccess_text: "Ihr privilegiertes Abonnement ist schon bezahlt.",
  getpaidsubscription_paidsuccess_until: (date) => markup`Abonnement bezahlt bis <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation:
    "Der Zugang für privilegierte Abonnenten ist schon bezahlt. Jetzt müssen Sie dem Autor nur noch folgen",
  getpaidsubscription_paidsuccess_removecodition_text:
    "Der Autor hat die privilegierten Abonnements ausgeschaltet. Was nur für privilegierte Abonnenten war, können jetzt alle sehen, die ihm folgen.",
  getpaidsubscription_until: (date) => `bis ${date}`,
  getpaidsubscription_given: "Schon gegeben",
  getpaidsubscription_toPay: "Zu bezahlen",
  getpaidsubscription_pay: (amount) => `${amount} ZELT bezahlen`,
  getpaidsubscription_changed: "Der fehlende Betrag hat sich inzwischen geändert. Diesmal wurde nichts bezahlt.",
  getpaidsubscription_ends: "Es endet von selbst: Später wird nichts abgebucht.",
  getpaidsubscription_noprice: "Dieser Autor bietet keine privilegierten Abonnements an.",
});
