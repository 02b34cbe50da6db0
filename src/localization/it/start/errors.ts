/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Errore",
  errorreload: "Qualcosa è andato storto. Ricarica la pagina e riprova",
  tryagain: "Riprova",
  postWaitConf: "Il post è in attesa di conferma dalla blockchain",

  // Errors of the network, by their numbers
  e13230: "Ora non riusciamo a raggiungere la rete. Controlla la connessione e riprova",
  e13231: "La connessione è caduta. Controlla che internet funzioni",
  e13232: "Non riusciamo a raggiungere il nodo. Riprova tra un momento",
  e2000: "Non è arrivata nessuna risposta. Controlla la connessione e riprova",
  error408: "Errore, problema di connessione",
});
