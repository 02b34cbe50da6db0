/** What the network has reached, and what it wants to. */
import type { Documents, LongText } from "../../documents";

/**
 * Lists the steps of the network in German, in the order of time. The order is that of the array:
 * `d` is a text for people, "Februar 2019" or just "2022", which stands at three entries, so it
 * serves neither for sorting nor as a key. `r` is set by hand and doesn't follow from the date:
 * April 2021 has false, while June 2021 after it has true. No button is named here, so the
 * function leaves out the second parameter that the other long texts take, which TypeScript
 * allows.
 */
const roadmap: LongText<Documents["roadmap"]> = ({ name }) => ({
  entries: [
    { d: "Februar 2019", n: "Der erste Block und der erste Beitrag.", r: true },
    { d: "März 2019", n: "Bewertungen mit Sternen und eine Reputation, die mit ihnen wächst.", r: true },
    { d: "Mai 2019", n: "Kommentare und Antworten auf Kommentare.", r: true },
    { d: "Juli 2019", n: `${name} für Windows, macOS und Linux.`, r: true },
    { d: "September 2019", n: "Die Oberfläche in mehr als einer Sprache.", r: true },
    { d: "November 2019", n: "Eine eigene Wallet neben dem Konto und Links, die um Münzen bitten.", r: true },
    { d: "Januar 2020", n: "Der Block-Explorer: Jeder kann in die Kette hineinsehen.", r: true },
    { d: "April 2020", n: "Lange Artikel mit Bildern, Überschriften und Listen.", r: true },
    { d: "Juli 2020", n: `${name} für Android.`, r: true },
    { d: "September 2020", n: "Private Chats, verschlüsselt von Gerät zu Gerät.", r: true },
    { d: "Dezember 2020", n: "Videos auf Servern, die viele Menschen betreiben.", r: true },
    { d: "Februar 2021", n: "Spenden und Beiträge, die öfter gezeigt werden.", r: true },
    { d: "April 2021", n: "Zahlungen zwischen Fremden, über die ein Dritter wachen kann.", r: false },
    { d: "Juni 2021", n: "Livestreams.", r: true },
    { d: "August 2021", n: "Der Weg durch Tor, wo das Netzwerk gesperrt ist.", r: true },
    { d: "Oktober 2021", n: "Gruppen mit eigenen Regeln.", r: false },
    { d: "Dezember 2021", n: "Ein Marktplatz mit Angeboten aus der Nachbarschaft.", r: false },
    { d: "2022", n: "Nodes, die auf einem Telefon laufen.", r: false },
    { d: "2022", n: "Abstimmungen über die Regeln des Netzwerks.", r: false },
    { d: "2022", n: "Ein Name für jedes Konto, den auch andere Netzwerke verstehen.", r: false },
  ],
});

/**
 * `n` is a plain string, without tags. Two entries, those of July 2019 and July 2020, contain the
 * name, which is why this too is a function and not a ready list.
 */
export default roadmap;
