/** What fields of every form say at their own place. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("it");

export const texts = (): Catalogue => ({
  fieldMissing: "Compila questo campo",
  fieldMissingChoice: "Scegli qualcosa",
  fieldMissingTick: "Per continuare devi attivarlo",
  fieldNumber: "Scrivi un numero, per esempio 12.5",
  fieldWholeNumber: "Scrivi un numero intero",
  fieldUnclear: ({ whole, parts }) => `La virgola può voler dire ${whole} o ${parts}. Scrivi quello che intendi`,
  fieldMost: (most) => `Cambiato in ${most}, il massimo possibile`,
  fieldLeast: (least) => `Cambiato in ${least}, il minimo possibile`,
  fieldTooLittle: (least) => `Almeno ${least}`,
  fieldRounded: (decimals) => `Arrotondato a ${counted(decimals, { one: "decimale", other: "decimali" })}`,
  fieldRoundedWhole: "Arrotondato a un numero intero",
  fieldLong: (most) => `Al massimo ${counted(most, { one: "carattere", other: "caratteri" })}`,
  fieldSign: (sign) => `Scrivi senza «${sign}»`,
  fieldNickname: "Solo lettere dalla a alla z, cifre e _, senza spazi",
  fieldEmail: "Un indirizzo email è fatto così: name@example.com",
  fieldLink: "Un link è fatto così: https://example.com",
  fieldPhone: "Scrivi un numero di telefono",
  fieldFile: (endings) => `Scegli un file che finisce in ${endings}, al massimo di 30 MB`,
  fieldShow: "Mostra quello che è scritto",
  fieldTreeSearch: "Cerca",
  fieldTreeGroup: (name) => `Che cosa c'è in ${name}`,
  fieldStrengthSimple: "Facile da indovinare",
  fieldStrengthMedium: "Potrebbe essere più forte",
  fieldStrengthStrong: "Forte",
  fieldStrengthSuper: "Molto forte",
});
