/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "Prova delle richieste",
  request_method: "Metodo",
  request_addHeader: "Aggiungi intestazione",
  request_header: "Intestazione",
  request_value: "Valore",
  request_failed:
    "Non c'è nessuna risposta che questa pagina possa leggere. Forse il server tace, o nasconde le sue risposte agli altri siti",
});
