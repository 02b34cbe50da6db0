/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "Test de requêtes",
  request_method: "Méthode",
  request_addHeader: "Ajouter un en-tête",
  request_header: "En-tête",
  request_value: "Valeur",
  request_failed:
    "Aucune réponse que cette page puisse lire. Le serveur ne répond peut-être pas, ou cache ses réponses aux autres sites",
});
