/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "Chiudi",
  daccept: "Accetta e continua",
  dcancel: "Annulla",
  ucancel: "Annulla",
  okay: "Va bene",
  dyes: "Sì",
  dno: "No",
  yes: "Sì",
  no: "No",
  donotshowagain: "Non mostrare più",
  clearField: "Svuota",
  save: "Salva",
  delete: "Elimina",
  add: "Aggiungi",
  back: "Indietro",
  next: "Avanti",
  more: "Altro",
  copy: "Copia",
  cancel: "Annulla",
  all: "Tutto",

  // Waiting
  loading: "Caricamento",
  idle: "Attendi un momento",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,
  labelled: ({ label, value }) => `${label}: ${value}`,
});
