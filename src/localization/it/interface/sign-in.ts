/** Signing in with words or a key, and what becomes of them on this device. */
import type { Catalogue } from "../../texts";

/**
 * Returns the Italian texts for signing in, creating an account and keeping a key, with the
 * network's name used only in the registration title e13026. Two warnings describe different
 * states: secretLocked means the key is on the device but can't be read now, secretNotKept means
 * the device can't store it and it will be needed again.
 */
export const texts = (name: string): Catalogue => ({
  id0: "Accedi a un account esistente",
  id1: "Se hai già un account, accedi",
  stay: "Mantieni l'accesso",
  signinHint: "Dodici parole o una chiave privata",
  showSecret: "Mostra quello che hai scritto",
  keyFromFile: "Carica la chiave da un file",
  secretLocked:
    "La tua chiave è su questo dispositivo, ma ora non si riesce a leggerla. Chiudi questa pagina e riaprila, oppure scrivi qui la chiave",
  secretNotKept:
    "Questo dispositivo non può conservare la tua chiave. Tienila a portata di mano: la prossima volta ti servirà di nuovo per accedere",
  orcreate: "Oppure crea un nuovo account",
  createnew: "Crea un nuovo account",
  e13024: "La tua chiave privata di accesso",
  e13025: "Crea un nuovo account",
  e13026: `Registrazione su ${name}`,
  e13027: "Mantieni l'accesso",
  e13028: "Questa chiave privata non è valida",
  // Repeats the entered word between guillemets, so the message contains a piece of what was typed
  // as a secret.
  unknownWord: (word) => `«${word}» non è tra le parole che aprono gli account`,
  copyprivkey: "Copia le parole",
  filedamaged: "Il file non contiene una chiave privata valida",
  successfullycopied: "Chiave copiata",
  signoutKey:
    "Senza le tue dodici parole nessuno può più aprire questo account, nemmeno noi. Prima scrivile su un foglio",

  // What acts ask of visitors
  stateactionDefault: "Per farlo devi registrarti o accedere al tuo account.",
});
