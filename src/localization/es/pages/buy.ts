/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "Cómo comprar",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "Plataformas de intercambio",
  howtobuy_c4: "Comprar con Visa o Mastercard",
  howtobuy_c5: "Comprar ZELT con criptomonedas",
  howtobuy_c6: `Comprar ZELT a otros usuarios de ${name}`,
  howtobuy_c7: "Algunos vendedores aceptan tarjetas. Lo dicen en sus publicaciones.",
  howtobuy_c8:
    "Elige un vendedor con buena reputación. Nadie puede devolverte el dinero si un vendedor no cumple su palabra.",
  howtobuy_c9: "Después, ve al chat y acuerda las condiciones del intercambio",
  howtobuy_c10: "Buscar vendedores particulares",
  howtobuy_c11: "Puede que las tarjetas de algunos países no funcionen.",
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
