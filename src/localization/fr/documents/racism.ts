/** What is done against hatred. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const racism: LongText<Documents["racism"]> = ({ name }, e) => ({
  title: "Y a-t-il une place pour la haine ici ?",
  text: markup`
  <p>
    Non. Sur ${name}, vous pouvez dire ce que vous pensez, même ce que d'autres n'aiment pas entendre. Menacer des gens,
    ou appeler à la violence contre eux pour leur origine, leurs croyances ou ceux qu'ils aiment, n'est pas une opinion.
  </p>
  <h2>Ce que vous pouvez faire</h2>
  <ul>
    <li>Signalez : ouvrez le menu de la publication et choisissez « ${e("reportpost")} ». Les auteurs de ${name} la regardent.</li>
    <li>Bloquez qui l'écrit. Vous ne le voyez plus, et il ne peut plus commenter vos publications.</li>
    <li>Ne répondez pas sous le coup de la colère. Ces publications sont écrites pour attirer l'attention.</li>
  </ul>
  <h2>Ce qui se passe ensuite</h2>
  <p>
    Les modérateurs peuvent soumettre un signalement à un jury. S'il lui donne raison, la publication n'est plus montrée.
    Un compte qu'un jury a bloqué, ou dont la réputation tombe à -12, ne peut plus écrire.
  </p>
  <h2>Ce que personne ne peut faire</h2>
  <p>
    Personne ne peut effacer une publication de toutes les copies du réseau. Ce qui est caché ici peut se trouver
    ailleurs. Si quelqu'un vous menace, gardez-en une image et allez voir la police.
  </p>
`,
});

export default racism;
