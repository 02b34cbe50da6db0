/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "Comment acheter des",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "Plateformes d'échange de cryptomonnaies",
  howtobuy_c4: "Acheter avec une carte Visa/Mastercard",
  howtobuy_c5: "Acheter des ZELT avec une cryptomonnaie",
  howtobuy_c6: `Acheter des ZELT à d'autres personnes sur ${name}`,
  howtobuy_c7: "Certains vendeurs acceptent les cartes. Ils le disent dans leurs publications.",
  howtobuy_c8:
    "Choisissez un vendeur à la bonne réputation. Personne ne peut vous rendre votre argent si un vendeur ne tient pas parole.",
  howtobuy_c9: "Allez ensuite dans le chat et discutez des conditions de l'échange",
  howtobuy_c10: "Trouver des vendeurs particuliers",
  howtobuy_c11: "Les cartes de certains pays peuvent être refusées.",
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
