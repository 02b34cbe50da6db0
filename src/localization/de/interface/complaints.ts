/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for reporting content and for the jury's vote on it. Every entry is
 * a finished string, so nothing can be filled in after texts has run; name enters just the jury's
 * questions and captions, which speak of the rules of that place. Posts, comments and users have
 * their own sentences because the German article and verb change with the noun, so the caller
 * picks the entry by the kind of content. The juryQuestion entries point to a reason that follows
 * and don't contain it, so that reason has to be displayed next to them.
 */
export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "Vorerst sind 1 und 2 Sterne nur für verbotene Inhalte gedacht:",
  lowstar_reason_1: "Erotik/Porno",
  lowstar_reason_2: "Ausbeutung von Kindern",
  lowstar_reason_3: "Direkte Androhung von Gewalt",
  lowstar_reason_4: "Illegale Drogen",
  lowstar_reason_5: "Urheberrechtlich geschützter Inhalt",
  lowstar_reason_6: "Spam",
  lowstar2: "Bitte geben Sie 1 oder 2 Sterne nicht aus anderen Gründen.",
  lowstar3: "Wenn Ihnen ein Beitrag einfach nicht gefällt, lesen Sie weiter oder blockieren Sie seinen Autor.",
  lowstaragree: "Ich bestätige, dass dieser Beitrag verbotene Inhalte dieser Art enthält",
  e13148: "Möchten Sie diesen Beitrag melden?",
  lcomlaindialog: "Möchten Sie diesen Beitrag melden?",
  complain_success: "Ihre Meldung ist angekommen",

  // The jury
  juryQuestionPost: `Können Sie bestätigen, dass dieser Beitrag aus folgendem Grund nicht auf ${name} gehört`,
  juryQuestionComment: `Können Sie bestätigen, dass dieser Kommentar aus folgendem Grund nicht auf ${name} gehört`,
  juryQuestionUser: `Können Sie bestätigen, dass dieser Benutzer aus folgendem Grund gegen die Regeln von ${name} verstößt`,
  juryvote_success: "Ihre Stimme ist angekommen",
  juryconfirm: "Bleiben Sie bei Ihrer Entscheidung?",
  juryCaptionPost: `Verstößt die Veröffentlichung gegen die Regeln für Inhalte auf ${name}?`,
  juryCaptionComment: `Verstößt der Kommentar gegen die Regeln für Inhalte auf ${name}?`,
  juryCaptionUser: `Verstößt das Benutzerprofil gegen die Regeln für Inhalte auf ${name}?`,
  juryCaptionCollection: `Verstößt die Sammlung (Titel, Beschreibung, Titelbild) gegen die Regeln für Inhalte auf ${name}?`,
  juryCaptionReason: "Grund",
  juryYes: "Ja, Verstoß",
  juryNo: "Nein, kein Verstoß",
  juryEmpty: "Zurzeit gibt es nichts zu beurteilen",
  sysmodcrv: "Moderationssystem für Inhalte auf Corvella",
});
