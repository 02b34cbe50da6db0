/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "Како купити",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "Берзе криптовалута",
  howtobuy_c4: "Куповина картицом Visa или Mastercard",
  howtobuy_c5: "Куповина ZELT новчића криптовалутом",
  howtobuy_c6: `Куповина ZELT новчића од других људи на мрежи ${name}`,
  howtobuy_c7: "Неки продавци примају картице. То пише у њиховим објавама.",
  howtobuy_c8: "Изаберите продавца с добром репутацијом. Ако продавац не одржи реч, нико не може да вам врати новац.",
  howtobuy_c9: "Затим се у ћаскању договорите о условима размене",
  howtobuy_c10: "Нађи продавце међу корисницима",
  howtobuy_c11: "Картице из неких земаља можда неће радити.",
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
