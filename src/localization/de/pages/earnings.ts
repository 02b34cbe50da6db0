/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  monet_title: "Verdienen Sie mit dem, was Sie auf Corvella schreiben",
  monet_subtitle: "Wer wirbt, zahlt für Boosts. Was er zahlt, teilen sich die Autoren.",
  monet_howworks_title: "So funktioniert es",
  monet_howworks_text_1:
    "Wer auf Corvella werben möchte, kauft Zeltcoin und boostet damit seine Beiträge. Ein Teil davon geht an die Autoren, deren Beiträge gelesen, bewertet und diskutiert werden. Mehr für Werbende und für Betreiber von Nodes steht auf unserer Website.",
  monet_participation_title: "Wer mitmachen kann",
  monet_participation_text_1: "Alle, deren eigene Beiträge ehrliche Bewertungen und Kommentare bekommen.",
  monet_participation_text_2:
    "Öffnen Sie Ihr Profil auf Corvella, wählen Sie „Monetarisierung“ und schalten Sie sie ein. Wenn Sie Fragen haben, schreiben Sie an den Support.",
  monet_participation_text_3: "Beiträge, die gegen die Regeln verstoßen, bringen nichts ein.",
  monet_monet_withdrawal_title: "So bekommen Sie Ihr Geld",
  monet_monet_withdrawal_text_1:
    "Es kommt jede Woche in Ihre Wallet. Sie können es behalten, für Boosts ausgeben oder umtauschen. Wenn etwas fehlt, schreiben Sie an den Support.",
  monet_calculation_title: "So werden die Zahlungen berechnet",
  monet_calculation_text1:
    "Wir zählen die Bewertungen und Kommentare, die Ihre Beiträge in der Woche von Menschen mit guter Reputation bekommen haben, und vergleichen sie mit denen aller Autoren.",
  monet_increaseearnings_title: "So verdienen Sie mehr",
  monet_increaseearnings_text1: "Schreiben Sie regelmäßig, und zwar über das, was Sie kennen.",
  monet_increaseearnings_text2: "Antworten Sie denen, die Ihre Beiträge kommentieren.",
  monet_increaseearnings_text3: "Teilen Sie Ihre Beiträge von Corvella mit Ihrem Einladungslink auf anderen Websites.",
  monet_footer_1: "Schreiben Sie auf Corvella und verdienen Sie damit Zeltcoin",
  monet_signup: "Bei Corvella registrieren",
  monet_footer_2: "Haben Sie eine Frage? Schreiben Sie an den Support.",
});
