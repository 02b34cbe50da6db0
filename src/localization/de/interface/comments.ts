/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for comments, from a single one and the whole thread to writing,
 * banners and the reasons for hiding. Two kinds of values come in at different times: the name
 * given to texts is fixed when the catalogue is built, while authors, counts and amounts are
 * passed to the single functions when they are shown. Only the number of answers needs counted,
 * since the other counts stand in phrases that don't change with the number.
 */
const counted = counting("de");

/**
 * The name is used just in commentBannerDescription, so another name needs a new call of texts.
 */
export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `Kommentar von ${author}`,
  commentOfAuthor: "Autor",
  // A count of zero is left out instead of shown: 0 gives "Guter Kommentar", 4 gives "Guter
  // Kommentar, 4". commentBad follows the same rule, so the two should change together.
  commentGood: (count) => (count > 0 ? `Guter Kommentar, ${count}` : "Guter Kommentar"),
  commentBad: (count) => (count > 0 ? `Schlechter Kommentar, ${count}` : "Schlechter Kommentar"),
  // The plus sign and the currency are added here, so the amount comes without either: 5 gives "+5
  // ZELT".
  commentGift: (amount) => `+${amount} ZELT`,
  // Index is shown as it is and must therefore start at one: index 1 and count 3 give "Bild 1 von
  // 3".
  commentPicture: ({ index, count }) => `Bild ${index} von ${count}`,
  actionWaitConf: "Die Aktion wartet auf eine Bestätigung in der Blockchain",
  commentFailed: "Dieser Kommentar wurde nicht gesendet",
  commentGivenBack: "Das Netzwerk hat Ihren Kommentar abgelehnt. Sie finden den Text unter dem Beitrag wieder",

  // The whole conversation
  commentsOrderLabel: "Reihenfolge",
  commentsNew: (count) => `${count} neu`,
  commentsShowAll: (count) => `Alle Kommentare anzeigen (${count})`,
  commentsFold: "Nur den letzten Kommentar anzeigen",
  commentsNotLoaded: "Die Kommentare ließen sich nicht laden",
  commentsNone: "Noch hat niemand kommentiert",
  commentsOf: "Kommentare",

  // Writing
  commentSendReply: "Antwort schreiben",
  commentYours: "Ihr Kommentar",
  commentAnswerTo: (author) => `Ihre Antwort an ${author}`,
  commentChange: "Kommentar bearbeiten",
  commentDrop: "Ihre Änderungen verwerfen?",
  commentClose: "Antwort schließen",
  commentCloseEdit: "Bearbeiten beenden",
  commentCoins: "Münzen für den Autor hinzufügen",
  commentUnsentAnswer: (author) => `Ihre Antwort an ${author} ist noch nicht gesendet`,
  commentUnsentChange: "Sie haben angefangen, einen Kommentar zu bearbeiten",
  // "Zeichen" is the same in singular and plural, so no plural form is chosen.
  charactersLeft: (count) => `Noch ${count} Zeichen`,
  // Takes the excess as a positive number, not the length: 1010 characters with a limit of 1000
  // call for 10.
  charactersOver: (count) => `${count} Zeichen zu viel`,

  // Below posts
  signToComment: "Zum Kommentieren anmelden",
  e13029: "Sie haben noch nichts geschrieben",
  e13030: "Dieser Kommentar ist zu lang. Bitte kürzen Sie ihn ein wenig",
  e13031: "Kommentar teilen",
  e13032: "Diesen Kommentar wirklich löschen?",
  e13033: "Der Kommentar wurde gelöscht",
  e13034: "Ja",
  e13035: "Nein, abbrechen",
  e13036: "Frühere Kommentare anzeigen",
  e13037: "Antworten",
  // Hands the whole result of counted on, with "Antwort" for 1 and "Antworten" for 0 or 2.
  answersCount: (count) => counted(count, { one: "Antwort", other: "Antworten" }),
  e13038: "Jetzt kommentieren",
  e13039: "Jetzt kommentieren",
  e13040: "Sie dürfen hier nicht kommentieren",
  commentBannerTitle: "Kommentieren Sie diesen Beitrag",
  commentBannerDescription: `Kommentieren schaltet Funktionen auf ${name} frei und hilft Ihnen, Freunde zu finden 😀`,
  commentBannerTitle2: (author) => `Folgen Sie ${author}, um mehr Beiträge zu sehen`,
  commentBannerDescription2: (author) => `Wenn Sie ${author} folgen, sehen Sie mehr solche Inhalte in Ihrem Feed.`,
  // The author's name opens the sentence, so it must not be empty.
  commentBannedWarning: (author) => `${author} hat Sie blockiert. Sie können hier nicht kommentieren.`,
  reply: "Antworten",
  editcomment: "Bearbeiten",
  e13122: "Neueste Kommentare",
  showhiddenComment: "Anzeigen",
  lockedaccountacomment:
    "Das Konto, von dem dieser Kommentar kommt, ist gesperrt, weil es gemeldet wurde oder weil die Jury so entschieden hat",
  blockedbymeHiddenCommentLabel: "Dieser Kommentar ist ausgeblendet, weil Sie seinen Autor blockiert haben",
  hiddenCommentsLabel: "Dieser Kommentar ist ausgeblendet, weil sein Autor schlecht bewertet ist",

  // Hidden ones
  hiddenCommentLabel:
    "Dieser Kommentar ist ausgeblendet, weil er schlecht bewertet ist oder weil sein Autor Sie blockiert hat",
  hiddenCommentLabelLink:
    "Dieser Kommentar ist ausgeblendet: Er enthält einen Link zu einer anderen Website, und dafür reicht die Reputation seines Autors nicht aus.",
});
