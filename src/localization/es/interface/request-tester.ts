/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "Prueba de solicitudes",
  request_method: "Método",
  request_addHeader: "Añadir encabezado",
  request_header: "Encabezado",
  request_value: "Valor",
  request_failed:
    "No hay ninguna respuesta que esta página pueda leer. Puede que el servidor no responda o que oculte sus respuestas a otros sitios",
});
