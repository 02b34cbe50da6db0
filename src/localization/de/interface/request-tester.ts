/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "Anfragen testen",
  request_method: "Methode",
  request_addHeader: "Kopfzeile hinzufügen",
  request_header: "Kopfzeile",
  request_value: "Wert",
  request_failed:
    "Es gibt keine Antwort, die diese Seite lesen darf. Vielleicht schweigt der Server, oder er verbirgt seine Antworten vor anderen Websites",
});
