/** Signing in with words or a key, and what becomes of them on this device. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  id0: "Inicia sesión en tu cuenta",
  id1: "Si ya tienes una cuenta, inicia sesión",
  stay: "Mantener la sesión iniciada",
  signinHint: "Doce palabras o una clave privada",
  showSecret: "Mostrar lo que has escrito",
  keyFromFile: "Usar una imagen o un archivo",
  secretLocked:
    "Tu clave está en este dispositivo, pero ahora mismo no se puede leer. Cierra esta página y vuelve a abrirla, o escribe aquí la clave",
  secretNotKept:
    "Este dispositivo no puede guardar tu clave. Tenla a mano: la próxima vez tendrás que iniciar sesión con ella",
  orcreate: "O crea una cuenta nueva",
  createnew: "Crear una cuenta",
  e13024: "Tu clave privada",
  e13025: "Crear una cuenta",
  e13026: `Registro en ${name}`,
  e13027: "Mantener la sesión iniciada",
  e13028: "Esta clave privada no es válida",
  unknownWord: (word) => `«${word}» no es una de las palabras que abren cuentas`,
  copyprivkey: "Copiar las palabras",
  filedamaged: "El archivo no contiene una clave privada válida",
  successfullycopied: "Clave copiada",
  signoutKey:
    "Sin tus doce palabras nadie puede volver a abrir esta cuenta, ni siquiera nosotros. Anótalas antes de salir",

  // What acts ask of visitors
  stateactionDefault: "Para hacer esto, regístrate o inicia sesión.",
});
