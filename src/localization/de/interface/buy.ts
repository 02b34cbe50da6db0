/** Buying coins, and paying for them in another currency. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for buying ZELT and for following a payment in another currency,
 * from its address to the arrival of the coins. Nearly all entries are fixed strings. Two are
 * functions, because the minutes left and the error number are known only when the message is
 * shown. The minutes go through counted, which is set up for German once, when the module loads,
 * and is shared by all catalogues that texts returns.
 */
const counted = counting("de");

/**
 * Each call builds a new object, so changing one result leaves the others as they were. The
 * functions inside declare no parameter types, because they take them from Catalogue.
 */
export const texts = (): Catalogue => ({
  // Buying coins
  buyforcrypto: "Mit anderer Kryptowährung kaufen",
  buywithcreditcard: "Mit Karte kaufen",
  buylogo: "Zeltcoin (ZELT) kaufen",
  buypeertopeer: "Direkt von anderen kaufen",
  buy: "Kaufen",
  stakelogo: "WZELT staken",
  stakewrap: "ZELT in WZELT umwandeln",
  zelt_stake_info:
    "WZELT sind ZELT in Form eines Ethereum-Tokens. Dafür brauchen Sie eine Wallet im Browser, zum Beispiel Metamask.",
  stakewzelt: "WZELT staken",
  zelt_application_info: "ZELT in einer Mini-App für Zahlungen kaufen",
  buyswipelux: "Mit einer Mini-App für Zahlungen kaufen",
  buycard: "Mit Karte kaufen",
  buyusers: "Direkt von anderen kaufen",
  buyviacrypto: "Mit anderer Kryptowährung kaufen",
  buyzeltexchnage: "An einer Börse kaufen",
  buyzeltexchnage_info: "Mit einer anderen Kryptowährung oder mit Karte bezahlen",
  buyzeltexchnagep2p: "Direkt von anderen kaufen",
  howToBuy: "So kaufen Sie ZELT",
  zelt_commerce_tag_share_error:
    "Das Tag „zelt_commerce“ kann nur als einzelnes Tag verwendet werden. Ein Beitrag mit diesem Tag darf keine Videos oder Bilder enthalten",
  zelt_commerce_info:
    "Niemand prüft, was Menschen hier untereinander kaufen und verkaufen. Sie handeln auf eigenes Risiko.",
  e13181: "Das Angebot ließ sich nicht erstellen. Bitte versuchen Sie es erneut",
  e13197: "Münzen holen",

  // Paying in another currency
  notselected: "Nicht ausgewählt",
  donation: "Spende",
  // The template has no number of its own and leaves both number and noun to counted: 1 calls for
  // "Minute", 15 for "Minuten".
  e13074: (minutes) =>
    `Wir warten auf das Geld. Die Adresse gilt noch ${counted(minutes, { one: "Minute", other: "Minuten" })}`,
  e13075: "Die Zeit für diese Zahlung ist abgelaufen",
  reactivate: "Erneut aktivieren",
  e13076: "Scannen Sie diesen Code, um zu bezahlen",
  e13204: "Adresse für Ihre ZELT",
  e13205: "Optionen",
  e13206: "Sie bekommen",
  e13207: "Sie senden",
  e13208: "Verfügbar",
  e13209: "Mit einer anderen Kryptowährung kaufen",
  e13210: "Neue Zahlung",
  e13211: "Bitte füllen Sie diese Felder aus",
  amount: "Betrag",
  label: "Bezeichnung",
  message: "Nachricht",
  copylink: "Link kopieren",
  e13212: "QR-Code erstellen",
  e13213: "Adresse des Empfängers",
  process: "Weiter",
  source: "Von",
  yourmessage: "Ihre Nachricht",
  e13214: "Betrag in ZELT",
  currency: "Währung",
  e13215: "Währung wählen",
  e13216: "Aktuelle Währung",
  e13217: "Die Zeit für diese Zahlung ist abgelaufen.",
  e13218: "Warten auf Bestätigung der Blockchain",
  e13219: "Ihre ZELT werden gesendet",
  e13220: "Ihre ZELT sind angekommen",
  e13221: "Möchten Sie löschen, was wir über diese Zahlung wissen? Die Zahlung selbst lässt sich nicht mehr aufhalten.",
  e13198: "Voraussichtliche Wartezeit",
  dealList: "Ihre Käufe",
  dealOpen: "Ansehen",
  dealUpdate: "Erneut abfragen",
  // The number goes in as given, without plural or grouping: 502 ends the message with "(Fehler:
  // 502)".
  dealError: (number) =>
    `Etwas ist schiefgelaufen. Bitte laden Sie die Seite neu und versuchen Sie es erneut (Fehler: ${number})`,
});
