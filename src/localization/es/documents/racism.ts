/** What is done against hatred. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

/**
 * Builds the page's title and text from the name of the network and from e, which is asked for the
 * words under the key reportpost. Quoting the menu entry through e keeps the instruction in step
 * with the menu if that label changes. The whole body is one markup template, so both values are
 * inserted as parts of it. The reputation limit of -12 is plain text here and follows no setting.
 */
const racism: LongText<Documents["racism"]> = ({ name }, e) => ({
  title: "¿Hay sitio aquí para el odio?",
  text: markup`
  <p>
    No. En ${name} puedes decir lo que piensas, también lo que a otros no les gusta oír. Amenazar a alguien, o pedir
    violencia contra personas por su origen, por lo que creen o por a quién quieren, no es una opinión.
  </p>
  <h2>Qué puedes hacer</h2>
  <ul>
    <li>Denúncialo: abre el menú de la publicación y elige «${e("reportpost")}». La revisan quienes hacen ${name}.</li>
    <li>Bloquea a quien lo escribe. Dejas de verlo, y no puede comentar tus publicaciones.</li>
    <li>No respondas con rabia. Esas publicaciones se escriben para llamar la atención.</li>
  </ul>
  <h2>Qué pasa después</h2>
  <p>
    Los moderadores pueden presentar una denuncia a un jurado. Si le da la razón, la publicación deja de mostrarse. Una
    cuenta que un jurado ha bloqueado, o cuya reputación cae a -12, ya no puede escribir.
  </p>
  <h2>Qué no puede hacer nadie</h2>
  <p>
    Nadie puede borrar una publicación de todas las copias de la red. Lo que aquí está oculto quizá se encuentre en otro
    sitio. Si alguien te amenaza, guarda una imagen y ve a la policía.
  </p>
`,
});

export default racism;
