/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  stakingPrice: "Cours du Zeltcoin",
  stakingHistory: "Cours en dollars américains",
  stakingSince: (change) => `${change} depuis le dernier changement`,
  stakingTitle: "Calculateur de staking",
  stakingAmount: "Pièces dans votre nœud",
  stakingNow: "Maintenant",
  staking6m: "6 mois",
  staking1y: "1 an",
  stakingEstimate: "Calculé d'après ce que tous les nœuds réunissent aujourd'hui. Personne ne peut le garantir",
  stakingAssumes: "Ce calcul suppose que vos gains restent dans le nœud",
  stakingFold: "Masquer le calculateur",
  stakingUnfold: "Afficher le calculateur",
  stakingEarn: "Gagner avec un nœud",
});
