/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

/**
 * Returns the Italian guidance on buying ZELT, by exchange, by card or from other people on the
 * network. Only howtobuy_c6 uses the name passed in. The numbered keys tie each text to a place on
 * the page, so moving a sentence to another number moves it for readers too.
 */
export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "Come comprare",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "Exchange di criptovalute",
  howtobuy_c4: "Comprare con Visa/Mastercard",
  howtobuy_c5: "Comprare ZELT con criptovalute",
  howtobuy_c6: `Comprare ZELT da altre persone su ${name}`,
  howtobuy_c7: "Alcuni venditori accettano le carte. Lo scrivono nei loro post.",
  howtobuy_c8:
    "Scegli un venditore con una buona reputazione. Se un venditore non mantiene la parola, nessuno può restituirti i soldi.",
  howtobuy_c9: "Poi vai in chat e accordati sulle condizioni dello scambio",
  howtobuy_c10: "Trova altre persone che vendono",
  howtobuy_c11: "Le carte di alcuni Paesi potrebbero non funzionare.",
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
