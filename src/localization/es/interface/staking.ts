/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  stakingPrice: "Precio de Zeltcoin",
  stakingHistory: "Precio en dólares estadounidenses",
  stakingSince: (change) => `${change} desde el último cambio`,
  stakingTitle: "Calculadora de staking",
  stakingAmount: "Monedas en tu nodo",
  stakingNow: "Ahora",
  staking6m: "6 meses",
  staking1y: "1 año",
  stakingEstimate: "Calculado con lo que tienen ahora todos los nodos juntos. Nadie puede garantizarlo",
  stakingAssumes: "El cálculo cuenta con que lo que ganas se queda en el nodo",
  stakingFold: "Ocultar la calculadora",
  stakingUnfold: "Mostrar la calculadora",
  stakingEarn: "Ganar con un nodo",
});
