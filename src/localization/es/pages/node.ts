/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  IHave: "Tengo",
  downloadNode: "Descargar la aplicación para Windows con el nodo",
  months: "Meses",
  year: "Año",
  stakingCalculator: "Calculadora de staking: calcula cuánto ganas si pones Zeltcoin (ZELT) en un nodo.",
  easyNode_e2000: markup`Habla con libertad y <b>gana</b> monedas`,
  easyNode_e2001: `Zeltcoin (ZELT) es la moneda de ${name}. Nadie la vende desde un lugar central: la propia red la da a quienes la mantienen en marcha y a quienes escriben lo que gusta a los demás.`,
  easyNode_e2002: markup`Un nodo es un programa que guarda una copia de ${name} y la pasa a otros. Quien tiene uno <b>gana</b> monedas nuevas por ello. Cuantas más monedas haya en tu nodo, más <b>ganas</b>. Necesitas un equipo que esté siempre encendido y al menos 50 GB libres en un SSD.`,
  nodeAssumes: "Calculado con cifras fijas, como si retiraras lo que ganas. Nadie puede garantizarlo",
});
