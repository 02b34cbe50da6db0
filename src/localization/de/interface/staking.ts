/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  stakingPrice: "Kurs von Zeltcoin",
  stakingHistory: "Kurs in US-Dollar",
  stakingSince: (change) => `${change} seit der letzten Änderung`,
  stakingTitle: "Staking-Rechner",
  stakingAmount: "Münzen in Ihrer Node",
  stakingNow: "Jetzt",
  staking6m: "6 Monate",
  staking1y: "1 Jahr",
  stakingEstimate: "Berechnet mit dem, was zurzeit in allen Nodes zusammen liegt. Versprechen kann das niemand",
  stakingAssumes: "Dabei bleibt in der Node, was Sie verdienen",
  stakingFold: "Rechner ausblenden",
  stakingUnfold: "Rechner anzeigen",
  stakingEarn: "Mit einer Node verdienen",
});
