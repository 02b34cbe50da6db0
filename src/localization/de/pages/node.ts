/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  IHave: "Ich habe",
  downloadNode: "Windows-App mit der Node herunterladen",
  months: "Monate",
  year: "Jahr",
  stakingCalculator: "Staking-Rechner: So viel verdienen Sie, wenn Sie Zeltcoin (ZELT) in eine Node legen.",
  easyNode_e2000: markup`Sprechen Sie frei und <b>verdienen</b> Sie Münzen`,
  easyNode_e2001: `Zeltcoin (ZELT) ist die Münze von ${name}. Niemand verkauft sie von einer zentralen Stelle aus: Das Netzwerk selbst gibt sie denen, die es am Laufen halten, und denen, die schreiben, was anderen gefällt.`,
  easyNode_e2002: markup`Eine Node ist ein Programm, das eine Kopie von ${name} aufbewahrt und weitergibt. Wer eine betreibt, <b>verdient</b> damit neue Münzen. Je mehr Münzen in Ihrer Node liegen, desto mehr <b>verdienen</b> Sie. Sie brauchen einen Computer, der an bleibt, und mindestens 50 GB freien Platz auf einer SSD.`,
  nodeAssumes:
    "Mit festen Zahlen berechnet, und als nähmen Sie heraus, was Sie verdienen. Versprechen kann das niemand",
});
