/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for signing in, creating an account with its private key, and
 * choosing first topics and authors. The given name is built into the welcome texts and the
 * address label when texts is called. Entries with HTML tags are made with markup, and the others
 * are plain strings, so a caller has to treat the two kinds differently. In congratulations the
 * name is a slot of the markup template, which hands it to markup apart from the literal tags;
 * joining the strings beforehand would lose that separation.
 */
export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "QR-Code hochladen",
  staysafe: "Auf einem Gerät, das auch andere benutzen, ist das nicht sicher. Trotzdem weiter?",
  or: "oder",

  // Sign-up and its key
  id71: "Neues Konto erstellen",
  id72: "Schon dabei? Anmelden",
  // The flag changes a single word, the place where the QR code is saved: true gives "Ihrem
  // Gerät", false gives "Ihrem PC". The warning about the lost key is the same in both cases.
  rtip2: (onPhone) =>
    `Unten sehen Sie Ihren privaten Schlüssel. Schreiben Sie ihn auf, speichern Sie den QR-Code auf Ihrem ${onPhone ? "Gerät" : "PC"} und verlieren Sie beides nicht. Wir speichern keine persönlichen Daten. Ein verlorener privater Schlüssel kann nicht wiederhergestellt werden!`,
  generatepkey: "Privaten Schlüssel erzeugen",
  rtip3: "Bewahren Sie Ihren privaten Schlüssel sicher auf. Wir können ihn nicht wiederherstellen",
  saveqrcode: "QR-Code speichern",
  congratulations: markup`Herzlichen Glückwunsch! Sie sind jetzt bei <span class="tslabel">${name}</span>`,
  creatingpreloader: "Ihr Konto wird erstellt",
  removepaste: "Einfügen ist hier ausgeschaltet, damit Sie den Schlüssel wirklich aufschreiben",
  keysnotmatch: "Die Schlüssel stimmen nicht überein",
  confirmkey: "Privaten Schlüssel bestätigen",
  confirmkeyLabel: markup`Bitte bestätigen Sie Ihren privaten Schlüssel. Geben Sie ihn ein oder <b>laden Sie den QR-Code hoch</b>`,
  repeatetocreate: "Anderen Schlüssel erzeugen",
  confirmcreate: "Konto erstellen",
  joinnow: "Jetzt beitreten",
  e13135: "Dieser Benutzer hat keinen privaten Schlüssel",

  // First steps
  useractivation: "Ihr Konto wird aktiviert",
  wesentmoney: "Wir senden Ihnen ein paar Münzen, mit denen Ihr Konto registriert wird",
  wesentmoneym: "Die Münzen sind unterwegs",
  wesentmoneydelay: "Das dauert länger als sonst. Sie können die Seite offen lassen oder später wiederkommen",
  funetworkproblems: "Es gibt ein Problem mit der Verbindung",
  welcometotessarine: `Willkommen bei ${name}`,
  continuewithvendrix: "Weiter mit Vendrix",
  chooseThemes: "Welche Themen interessieren Sie?",
  bloggers: "Autoren",
  chooseBloggers: "Folgen Sie beliebten Autoren",
  showmorebloggers: "Mehr Autoren anzeigen",
  welcomecaption1: `Schreiben, lesen und reden auf ${name}`,
  welcomecaption2: "Lesen, was andere weglassen",
  welcomecaption3: "Privat chatten – ohne Telefonnummer",

  // An account's own pages
  rstate: "Reputation",
  rstatistic: "Statistik",
  rsystem: "System",
  rconnection: "Verbindung",
  tsrnAddress: `${name}-Adresse`,
});
