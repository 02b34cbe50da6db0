/** Lists of people, search, and recommended authors and posts. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for lists of people, following, search and recommendations. Nearly
 * everything is a fixed string; the name given to texts goes only into the note on where
 * statistics are kept, and the follower count is filled in when it is shown. Some entries are the
 * beginning of a phrase: e13157 ends in "für", so the search words have to follow it on the
 * screen. That note promises that statistics stay on the device, so it must be changed together
 * with any change to how they are stored.
 */
export const texts = (name: string): Catalogue => ({
  // People
  users: "Personen",
  userstx: "Personen",
  user: "Person",
  postscount: "Beiträge",
  about: "Info",
  posts: "Beiträge",
  showmoreusers: "Mehr Personen anzeigen",
  // "Follower" has the same form for one and for many, so 1 and 250 both work without a plural
  // choice.
  followersCount: (count) => `${count} Follower`,
  horizontalSearchUsers: "Konten",
  information: "Informationen",
  showblockedusers: "Blockierte Benutzer anzeigen",
  e13290: "Möchten Sie diesem Autor folgen?",
  subscribers3: "Follower",
  e13263: "Folgen und von jedem neuen Beitrag erfahren",
  e13264: "Ohne Benachrichtigungen folgen",
  lunsubscribe: "Diesem Autor nicht mehr folgen?",
  lprivatepublic: "Sollen andere sehen, dass Sie diesem Autor folgen?",
  lprivate: "Nur ich",
  lpublic: "Alle",

  // Search
  searchRecent: "Zuletzt gesucht",
  searchbytext: "Nach Text suchen",
  searchbytags: "Nach Tags suchen",
  e13156: "Um die Suche einzugrenzen",
  e13157: "Wir haben nichts gefunden für",
  e13158: "Bitte versuchen Sie es mit anderen Wörtern.",
  e13159: "Bitte geben Sie ein, was Sie suchen",
  e13146: "Mehr Beiträge gibt es nicht",
  gotopage: "Zur Seite",

  // Recommendations
  topAuthors: "Empfohlene Autoren",
  recommendedPosts: "Empfohlene Beiträge",
  norecommendedvideos: "Noch gibt es keine empfohlenen Videos",
  recommendations_menu_caption: "Warum sehe ich das?",
  recommendations_caption_tags: "Themen, die Sie interessieren",
  recommendations_caption_users: "Menschen, auf die Sie reagieren",
  recommendations_caption_disclamer: `Die Statistiken werden nur auf Ihrem Gerät gespeichert, nicht an die ${name}-Server gesendet und nicht an Dritte weitergegeben`,
  recommendations_tags_table_caption: "Tag, Wahrscheinlichkeit, Punkte, letzte Reaktion",
  recommendations_tags_completed_caption: "Themen dieses Beitrags",
  recommendations_tags_anotherShares: "Andere Beiträge zu diesen Themen",
});
