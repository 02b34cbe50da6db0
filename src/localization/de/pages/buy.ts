/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "So kaufen Sie",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "Börsen für Kryptowährungen",
  howtobuy_c4: "Mit Visa oder Mastercard kaufen",
  howtobuy_c5: "ZELT mit Kryptowährung kaufen",
  howtobuy_c6: `ZELT Peer-to-Peer auf ${name} kaufen`,
  howtobuy_c7: "Manche Verkäufer nehmen Karten. Das steht dann in ihren Beiträgen.",
  howtobuy_c8:
    "Wählen Sie einen Verkäufer mit guter Reputation. Wenn er sein Wort nicht hält, kann Ihnen niemand das Geld zurückholen.",
  howtobuy_c9: "Gehen Sie dann in den Chat und besprechen Sie die Bedingungen",
  howtobuy_c10: "Verkäufer finden",
  howtobuy_c11: "Karten aus manchen Ländern gehen vielleicht nicht.",
  howtobuy_c12: "",
  howtobuy_c13: "",
  howtobuy_c14: "",
  howtobuy_c15: "",
  howtobuy_c16: "",
  howtobuy_c17: "",
  howtobuy_c18: "",
  howtobuy_c19: "",
  howtobuy_c20: "",
});
