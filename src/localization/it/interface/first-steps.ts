/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "Carica il codice QR",
  staysafe: "Su un dispositivo condiviso non è sicuro. Vuoi continuare?",
  or: "o",

  // Sign-up and its key
  id71: "Crea un nuovo account",
  id72: "Hai già un account? Accedi",
  rtip2: (onPhone) =>
    `Qui sotto trovi la tua chiave privata. Scrivila, salva il codice QR sul tuo ${onPhone ? "dispositivo" : "computer"} e non perderli. Non salviamo i tuoi dati personali. Una chiave privata persa non può essere recuperata!`,
  generatepkey: "Crea la mia chiave privata",
  rtip3: "Conserva la chiave privata in un posto sicuro. Noi non possiamo recuperarla",
  saveqrcode: "Salva il codice QR",
  congratulations: markup`Congratulazioni! Ora sei su <span class="tslabel">${name}</span>`,
  creatingpreloader: "Creazione del tuo account",
  removepaste: "Qui non si può incollare: così siamo sicuri che hai scritto la chiave",
  keysnotmatch: "Le chiavi non corrispondono",
  confirmkey: "Conferma la tua chiave privata",
  confirmkeyLabel: markup`Conferma la tua chiave privata. Scrivila nel campo o <b>carica il codice QR</b>`,
  repeatetocreate: "Crea un'altra chiave",
  confirmcreate: "Crea l'account",
  joinnow: "Registrati ora",
  e13135: "Questo utente non ha una chiave privata",

  // First steps
  useractivation: "Attivazione del tuo account",
  wesentmoney: "Ti stiamo inviando qualche moneta per registrare il tuo account",
  wesentmoneym: "Le monete stanno arrivando",
  wesentmoneydelay: "Ci vuole più del solito. Puoi lasciare aperta la pagina o tornare più tardi",
  funetworkproblems: "C'è un problema con la connessione",
  welcometotessarine: `Ti diamo il benvenuto su ${name}`,
  continuewithvendrix: "Continua con Vendrix",
  chooseThemes: "Scegli i temi che ti interessano",
  bloggers: "Autori",
  chooseBloggers: "Segui gli autori più amati",
  showmorebloggers: "Mostra altri autori",
  welcomecaption1: `Scrivi, leggi e chiacchiera su ${name}`,
  welcomecaption2: "Leggi quello che altri tralasciano",
  welcomecaption3: "Chat privata senza numero di telefono",

  // An account's own pages
  rstate: "Reputazione",
  rstatistic: "Statistiche",
  rsystem: "Sistema",
  rconnection: "Connessione",
  tsrnAddress: `Indirizzo ${name}`,
});
