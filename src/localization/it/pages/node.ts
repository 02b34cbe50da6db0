/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Builds the Italian text that explains what a node is, what it needs and how it earns coins, with
 * the network's name filled in at the call. Sentences with bold words go through markup, while
 * easyNode_e2001 has no tags and stays a plain string. nodeAssumes describes an estimate from
 * fixed figures with earnings withdrawn, the opposite of stakingAssumes, so the two caveats are
 * not interchangeable.
 */
export const texts = (name: string): Catalogue => ({
  IHave: "Ho",
  downloadNode: "Scarica l'app per Windows con il nodo",
  months: "Mesi",
  year: "Anno",
  stakingCalculator: "Calcolatore dello staking: scopri quanto guadagni mettendo Zeltcoin (ZELT) in un nodo.",
  easyNode_e2000: markup`Parla liberamente e <b>guadagna</b> monete`,
  easyNode_e2001: `Zeltcoin (ZELT) è la moneta di ${name}. Nessuno la vende da un posto centrale: è la rete stessa a darla a chi la tiene in funzione e a chi scrive quello che piace agli altri.`,
  easyNode_e2002: markup`Un nodo è un programma che conserva una copia di ${name} e la trasmette. Chi ne tiene acceso uno <b>guadagna</b> nuove monete. Più monete ci sono nel tuo nodo, più <b>guadagni</b>. Ti serve un computer che resti acceso, con almeno 50 GB liberi su un SSD.`,
  nodeAssumes: "Calcolato con cifre fisse, come se ritirassi quello che guadagni. Nessuno può garantirlo",
});
