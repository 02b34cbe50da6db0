/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

/**
 * Gives the Italian labels for a coin price and a staking calculator. Its caveats say that the
 * estimate uses what all nodes hold now and that earnings stay in the node.
 */
export const texts = (): Catalogue => ({
  stakingPrice: "Prezzo di Zeltcoin",
  stakingHistory: "Prezzo in dollari USA",
  // The change must arrive with its sign and unit: "+3%" gives "+3% dall'ultima variazione".
  stakingSince: (change) => `${change} dall'ultima variazione`,
  stakingTitle: "Calcolatore dello staking",
  stakingAmount: "Monete nel tuo nodo",
  stakingNow: "Ora",
  staking6m: "6 mesi",
  staking1y: "1 anno",
  stakingEstimate: "Calcolato su quello che tutti i nodi hanno ora insieme. Nessuno può garantirlo",
  stakingAssumes: "Si presume che quello che guadagni resti nel nodo",
  stakingFold: "Nascondi il calcolatore",
  stakingUnfold: "Mostra il calcolatore",
  stakingEarn: "Guadagna con un nodo",
});
