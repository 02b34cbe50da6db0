/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for signing in, creating an account and the first steps after that.
 * The texts about the private key follow a path: it is announced, generated, saved and typed again
 * before the account is created. The later ones cover the wait for the coins that register the
 * account, then the choice of themes and authors. The two texts with tags are built with markup,
 * the others are strings or return one. The network's name is inserted when the catalogue is
 * built.
 */
export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "Subir código QR",
  staysafe: "En un dispositivo compartido no es seguro. ¿Quieres continuar?",
  or: "o",

  // Sign-up and its key
  id71: "Crear una cuenta",
  id72: "¿Ya tienes cuenta? Inicia sesión",
  // Only one word depends on the flag: true gives "dispositivo", false "equipo". The sentence
  // announces the key, so it has to be shown before the key is. Its warning that a lost key can't
  // be recovered belongs to both cases.
  rtip2: (onPhone) =>
    `A continuación verás tu clave privada. Anótala, guarda el código QR en tu ${onPhone ? "dispositivo" : "equipo"} y no los pierdas. No guardamos tus datos personales. ¡Una clave privada perdida no se puede recuperar!`,
  generatepkey: "Generar mi clave privada",
  rtip3: "Guarda tu clave privada en un lugar seguro. Nosotros no podemos recuperarla",
  saveqrcode: "Guardar el código QR",
  congratulations: markup`¡Felicidades! Ya estás en <span class="tslabel">${name}</span>`,
  creatingpreloader: "Creando tu cuenta",
  removepaste: "Aquí no se puede pegar: escribe la clave para comprobar que la has anotado bien",
  keysnotmatch: "Las claves no coinciden",
  confirmkey: "Confirma tu clave privada",
  confirmkeyLabel: markup`Confirma tu clave privada. Escríbela aquí o <b>sube el código QR</b>`,
  repeatetocreate: "Generar otra clave",
  confirmcreate: "Crear cuenta",
  joinnow: "Únete ahora",
  e13135: "Este usuario no tiene clave privada",

  // First steps
  useractivation: "Activando tu cuenta",
  wesentmoney: "Te estamos enviando unas monedas para registrar tu cuenta",
  wesentmoneym: "Las monedas están en camino",
  wesentmoneydelay: "Está tardando más de lo normal. Puedes dejar la página abierta o volver más tarde",
  funetworkproblems: "Hay un problema con la conexión",
  welcometotessarine: `Te damos la bienvenida a ${name}`,
  continuewithvendrix: "Continuar con Vendrix",
  chooseThemes: "Elige los temas que te interesan",
  bloggers: "Autores",
  chooseBloggers: "Sigue a autores populares",
  showmorebloggers: "Mostrar más autores",
  welcomecaption1: `Escribe, lee y habla en ${name}`,
  welcomecaption2: "Lee lo que otros callan",
  welcomecaption3: "Chat privado sin número de teléfono",

  // An account's own pages
  rstate: "Reputación",
  rstatistic: "Estadísticas",
  rsystem: "Sistema",
  rconnection: "Conexión",
  tsrnAddress: `Dirección de ${name}`,
});
