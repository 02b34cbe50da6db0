/** What the network has reached, and what it wants to. */
import type { Documents, LongText } from "../../documents";

/**
 * Builds the Italian timeline as a flat array whose order is the order written here. Only the
 * application's name is taken from the arguments, for the entries on the computer and Android
 * programs; no labels are looked up and no markup is used, so each text is a plain string.
 */
const roadmap: LongText<Documents["roadmap"]> = ({ name }) => ({
  entries: [
    { d: "Febbraio 2019", n: "Il primo blocco e il primo post.", r: true },
    { d: "Marzo 2019", n: "Valutazioni con le stelle e una reputazione che cresce con loro.", r: true },
    { d: "Maggio 2019", n: "Commenti e risposte ai commenti.", r: true },
    { d: "Luglio 2019", n: `${name} per Windows, macOS e Linux.`, r: true },
    { d: "Settembre 2019", n: "L'interfaccia in più di una lingua.", r: true },
    { d: "Novembre 2019", n: "Un portafoglio proprio accanto all'account e link che chiedono monete.", r: true },
    { d: "Gennaio 2020", n: "L'esploratore dei blocchi: tutti possono guardare nella catena.", r: true },
    { d: "Aprile 2020", n: "Articoli lunghi con immagini, titoli ed elenchi.", r: true },
    { d: "Luglio 2020", n: `${name} per Android.`, r: true },
    { d: "Settembre 2020", n: "Chat private, cifrate da un dispositivo all'altro.", r: true },
    { d: "Dicembre 2020", n: "Video su server tenuti da molte persone.", r: true },
    { d: "Febbraio 2021", n: "Donazioni e post mostrati più spesso.", r: true },
    { d: "Aprile 2021", n: "Pagamenti fra sconosciuti che una terza persona può sorvegliare.", r: false },
    { d: "Giugno 2021", n: "Dirette.", r: true },
    { d: "Agosto 2021", n: "La strada attraverso Tor, dove la rete è bloccata.", r: true },
    { d: "Ottobre 2021", n: "Gruppi con regole proprie.", r: false },
    { d: "Dicembre 2021", n: "Un mercato con le offerte del quartiere.", r: false },
    { d: "2022", n: "Nodi che girano su un telefono.", r: false },
    { d: "2022", n: "Votazioni sulle regole della rete.", r: false },
    { d: "2022", n: "Un nome per ogni account che capiscano anche le altre reti.", r: false },
  ],
});

/**
 * The value of d is finished Italian text, so sorting by it would put the months in alphabetical
 * order; a new entry has to be placed by hand. It is not unique either, as the last three entries
 * share one value. The flag r is set for each entry separately and does not follow from its
 * position: the entry on payments between strangers has false, while the two after it have true.
 */
export default roadmap;
