/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  id0: "Accedi a un account esistente",
  id1: "Se hai già un account, accedi",
  stay: "Mantieni l'accesso",
  signin: "Accedi",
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
  unknownWord: (word) => `"${word}" non è tra le parole che aprono gli account`,

  // Sign-up and its key
  rtip1: "Scrivi le tue dodici parole su un foglio",
  copyprivkey: "Copia le parole",
  rcontinue: "Continua",
  filedamaged: "Il file non contiene una chiave privata valida",
  successfullycopied: "Chiave copiata",
  refresh: "Aggiorna",
  skip: "Salta",
  registration: "Registrazione",
  signoutKey:
    "Senza le tue dodici parole nessuno può più aprire questo account, nemmeno noi. Prima scrivile su un foglio",

  // First steps
  welcome: "Ti diamo il benvenuto",
  stateactionDefault: "Per farlo devi registrarti o accedere al tuo account.",

  // An account's own pages
  rprofile: "Profilo",
  rwallet: "Portafoglio",
  mypage: "La mia pagina",
  raccounts: "Account",
  rsettings: "Impostazioni",
  profile: "Profilo",
  signout: "Esci",
  ractivities: "La mia attività",
  notifications: "Notifiche",
  reputation: "Reputazione",
});
