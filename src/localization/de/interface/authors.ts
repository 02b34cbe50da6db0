/** Pages of authors: who they are, what they have written, whom they follow. */
import type { Catalogue } from "../../texts";

/**
 * Gives the German texts for the pages of authors. Unlike `de`, it takes no name of the network:
 * where `name` appears below, it is the parameter of that one entry and means the person whose
 * page is shown.
 */
export const texts = (): Catalogue => ({
  shareAuthor: "Seite des Autors teilen",
  // `date` is not formatted here; it must arrive as it should be read.
  authorSince: (date) => `Hier seit ${date}`,
  // Needs no number, because the German word is the same for one and for many: 1 Follower, 5
  // Follower.
  authorFollowers: () => "Follower",
  // A participle, which doesn't change with the number either: 1 gefolgt, 5 gefolgt.
  authorFollows: () => "gefolgt",
  authorReputation: "Reputation",
  // "von" spares the name a genitive ending, so it fits names that end in s as well.
  authorSections: (name) => `Beiträge von ${name}`,
  // The name stays unchanged after "über", so any name can go in.
  moreAboutAuthor: (name) => `Mehr über ${name}`,
  // The name stands in the middle, since the German verb comes last.
  sendCoinsTo: (name) => `Münzen an ${name} senden`,
  // Here too the verb closes the phrase, so the name can't simply be added at the end.
  chatWith: (name) => `Mit ${name} chatten`,
  changeCover: "Titelbild ändern",
  copyName: "Namen kopieren",
  copyAddress: "Adresse kopieren",
  addressLabel: "Adresse",
  openExplorer: "Im Block-Explorer anzeigen",
  searchClose: "Suche schließen",
  authorFailed: "Diese Seite ließ sich nicht laden. Bitte prüfen Sie Ihre Verbindung und versuchen Sie es erneut",
  // The unit belongs to the text; `amount` comes without it. 3 gives "3 ZELT im Monat".
  monthlyPrice: (amount) => `${amount} ZELT im Monat`,
  authorContents: "Inhalt",
  // The two values come by name, so they can't be mixed up by their order: `{ number: 2, all: 7 }`
  // gives "2 von 7". Nothing is added to `number`, so counting has to start at one before it gets
  // here.
  postOf: ({ number, all }) => `${number} von ${all}`,
});
