/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "Как купить",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "Криптовалютные биржи",
  howtobuy_c4: "Купить с карты Visa/Mastercard",
  howtobuy_c5: "Купить ZELT за криптовалюту",
  howtobuy_c6: `Купить ZELT у других людей в ${name}`,
  howtobuy_c7: "Некоторые продавцы принимают карты. Они пишут об этом в своих публикациях.",
  howtobuy_c8:
    "Выбирайте продавца с хорошей репутацией. Если продавец не сдержит слово, вернуть ваши деньги не сможет никто.",
  howtobuy_c9: "Затем перейдите в чат и обсудите условия обмена",
  howtobuy_c10: "Найти продавцов",
  howtobuy_c11: "Карты некоторых стран могут не подойти.",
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
