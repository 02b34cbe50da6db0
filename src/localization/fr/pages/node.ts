/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  IHave: "J'ai",
  downloadNode: "Télécharger l'application Windows avec le nœud",
  months: "Mois",
  year: "An",
  stakingCalculator:
    "Calculateur de staking : voyez ce que vous gagnez quand vous mettez des Zeltcoin (ZELT) dans un nœud.",
  easyNode_e2000: markup`Parlez librement et <b>gagnez</b> des pièces`,
  easyNode_e2001: `Zeltcoin (ZELT) est la monnaie de ${name}. Personne ne la vend depuis un point central : c'est le réseau lui-même qui la donne à ceux qui le font tourner et à ceux dont les publications plaisent.`,
  easyNode_e2002: markup`Un nœud est un programme qui garde une copie de ${name} et la transmet. Celui qui en fait tourner un <b>gagne</b> de nouvelles pièces. Plus votre nœud contient de pièces, plus vous <b>gagnez</b>. Il vous faut un ordinateur qui reste allumé et au moins 50 Go libres sur un SSD.`,
  nodeAssumes: "Calculé avec des chiffres fixes, comme si vous retiriez vos gains. Personne ne peut le garantir",
});
