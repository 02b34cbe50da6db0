/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for a person's own videos: sorting, states, partial failures and
 * removal. The wording for removal depends on the state of the video: one question for a video
 * without a post, another where the post stays behind, and others where the server has left the
 * network. Nothing here chooses between them, so the caller must know the state first. Values such
 * as sizes, dates and titles are put in unchanged.
 */
export const texts = (): Catalogue => ({
  cabinet_upload: "Hochladen",
  cabinet_search: "Eigene Videos durchsuchen",
  cabinet_id_desc: "Neueste zuerst",
  cabinet_id_asc: "Älteste zuerst",
  cabinet_score_desc: "Am besten bewertet",
  cabinet_score_asc: "Am schlechtesten bewertet",
  cabinet_comment_desc: "Die meisten Kommentare",
  cabinet_comment_asc: "Die wenigsten Kommentare",
  // The unit has to be part of size, since none is added: "2 GB" gives "noch 2 GB".
  cabinet_left: (size) => `noch ${size}`,
  cabinet_noLimit: "Unbegrenzt",
  // The date must arrive already written the German way, because nothing here formats it.
  cabinet_kept: (date) => `Bleibt bis ${date} hier, wenn Sie es nicht veröffentlichen`,
  cabinet_processed: "Der Server bereitet es vor. Danach können Sie es veröffentlichen",
  cabinet_silent: "Sein Server antwortet nicht",
  cabinet_gone: "Der Server hat dieses Video nicht mehr. Der Beitrag ist noch da",
  cabinet_goneLabel: "Entfernt",
  cabinet_changing: "Wird geändert",
  cabinet_changingNote: "Ihr neuer Text erscheint in etwa einer Minute",
  cabinet_posting: "Wird veröffentlicht",
  cabinet_removing: "Wird entfernt",
  // Expects the server names as one finished piece of text, since no joining is done here.
  cabinet_serversSilent: (servers) =>
    `Keine Antwort von ${servers}. Die Videos dort stehen in der Liste, aber manche Angaben können fehlen`,
  cabinet_listMissing:
    "Ihr Videoserver hat Ihre Videos nicht genannt. Hier stehen die, an die sich dieses Gerät erinnert",
  cabinet_postsUnknown: "Wir konnten nicht feststellen, welche dieser Videos Sie schon veröffentlicht haben",
  cabinet_postedMissing: "Wir konnten nicht alle Ihre veröffentlichten Videos laden",
  cabinet_quotaMissing: "Wir konnten Ihr Limit nicht laden",
  cabinet_notFound: "Keines Ihrer Videos enthält diese Wörter",
  // The German quotation marks are added here, so the name comes without any. An untitled video
  // needs its substitute, such as cabinet_unnamed, before the call.
  cabinet_more: (name) => `Mehr zu „${name}“`,
  cabinet_removeTitle: (name) => `„${name}“ entfernen?`,
  cabinet_removeQuestion: "Das Video verschwindet endgültig von seinem Server.",
  cabinet_removePostedQuestion:
    "Das Video verschwindet endgültig von seinem Server. Ihr Beitrag bleibt mit seinen Kommentaren stehen, zeigt aber kein Video mehr.",
  cabinet_leftQuestion:
    "Der Server dieses Videos hat das Netzwerk verlassen, deshalb kann es dort niemand mehr entfernen. Aus dieser Liste nehmen?",
  cabinet_takeOff: "Aus der Liste nehmen",
  cabinet_leftPosted:
    "Der Server des Videos hat das Netzwerk verlassen, dort kann es niemand mehr entfernen. Den Beitrag können Sie trotzdem löschen.",
  cabinet_keep: "Behalten",
  cabinet_unnamed: "Ohne Titel",
});
