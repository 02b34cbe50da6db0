/** What fields of every form say at their own place. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish messages that a form shows beside a field. Some ask the person to correct
 * the value, others report that it has already been changed, and the caller has to choose the one
 * that matches what happened. The plural helper, bound to Spanish once, serves the message about
 * decimals.
 */
const counted = counting("es");

export const texts = (): Catalogue => ({
  fieldMissing: "Rellena este campo",
  fieldMissingChoice: "Elige una opción",
  fieldMissingTick: "Actívalo para continuar",
  fieldNumber: "Escribe un número, por ejemplo 12.5",
  fieldWholeNumber: "Escribe un número entero",
  // Takes both readings of an unclear comma: for "1,234" whole would be 1234 and parts 1.234, and
  // the person decides.
  fieldUnclear: ({ whole, parts }) => `La coma puede significar ${whole} o ${parts}. Escribe el que quieres decir`,
  // Says that the value has already been lowered, so it fits only after the field was changed.
  fieldMost: (most) => `Cambiado a ${most}, el máximo posible`,
  fieldLeast: (least) => `Cambiado a ${least}, el mínimo posible`,
  // Asks for a larger value without claiming a change, unlike fieldLeast.
  fieldTooLittle: (least) => `Como mínimo ${least}`,
  // One decimal gives "decimal", two give "decimales". Rounding to none has its own sentence in
  // fieldRoundedWhole.
  fieldRounded: (decimals) => `Redondeado a ${counted(decimals, { one: "decimal", other: "decimales" })}`,
  fieldRoundedWhole: "Redondeado a un número entero",
  fieldLong: (most) => `Como máximo ${most} caracteres`,
  fieldSign: (sign) => `Quita el signo «${sign}»`,
  fieldNickname: "Solo letras de la a a la z, cifras y _, sin espacios",
  fieldEmail: "Una dirección de correo tiene esta forma: nombre@example.com",
  fieldLink: "Un enlace tiene esta forma: https://example.com",
  fieldPhone: "Escribe un número de teléfono",
  // The endings vary, but the 30 MB are fixed in the text and have to match the limit that is
  // applied.
  fieldFile: (endings) => `Elige un archivo que termine en ${endings}, de 30 MB como máximo`,
  fieldShow: "Mostrar lo escrito",
  fieldTreeSearch: "Buscar",
  fieldTreeGroup: (name) => `Contenido de ${name}`,
  fieldStrengthSimple: "Fácil de adivinar",
  fieldStrengthMedium: "Podría ser más segura",
  fieldStrengthStrong: "Segura",
  fieldStrengthSuper: "Muy segura",
});
