/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "Cerrar",
  daccept: "Aceptar y continuar",
  dcancel: "Cancelar",
  ucancel: "Cancelar",
  okay: "Aceptar",
  dyes: "Sí",
  dno: "No",
  yes: "Sí",
  no: "No",
  donotshowagain: "No volver a mostrar",
  clearField: "Borrar",
  save: "Guardar",
  delete: "Eliminar",
  add: "Añadir",
  back: "Atrás",
  next: "Siguiente",
  more: "Más",
  copy: "Copiar",
  cancel: "Cancelar",
  all: "Todo",

  // Waiting
  loading: "Cargando",
  idle: "Espera un momento",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,
  labelled: ({ label, value }) => `${label}: ${value}`,
});
