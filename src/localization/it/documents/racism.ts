/** What is done against hatred. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

/**
 * Builds the Italian page on hatred: a plain title, and one markup template holding the whole
 * body. The application's name is filled in twice, and e supplies the label of the report entry
 * from its key, so the instruction follows the wording of the menu. The line breaks and
 * indentation inside the template belong to the string, and HTML shows them as single spaces
 * within a paragraph.
 */
const racism: LongText<Documents["racism"]> = ({ name }, e) => ({
  title: "C'è posto per l'odio qui?",
  text: markup`
  <p>
    No. Su ${name} puoi dire quello che pensi, anche quello che ad altri non piace sentire. Minacciare qualcuno, o
    incitare alla violenza contro le persone per la loro origine, per ciò in cui credono o per chi amano, non è
    un'opinione.
  </p>
  <h2>Che cosa puoi fare</h2>
  <ul>
    <li>Segnalalo: apri il menu del post e scegli «${e("reportpost")}». Lo guarda chi fa ${name}.</li>
    <li>Blocca chi lo scrive. Non lo vedi più, e non può commentare i tuoi post.</li>
    <li>Non rispondere con rabbia. Quei post sono scritti per attirare attenzione.</li>
  </ul>
  <h2>Che cosa succede dopo</h2>
  <p>
    I moderatori possono sottoporre una segnalazione a una giuria. Se le dà ragione, il post non viene più mostrato. Un
    account che una giuria ha bloccato, o la cui reputazione scende a -12, non può più scrivere.
  </p>
  <h2>Che cosa non può fare nessuno</h2>
  <p>
    Nessuno può cancellare un post da tutte le copie della rete. Quello che qui è nascosto forse si trova altrove. Se
    qualcuno ti minaccia, conserva un'immagine e va' alla polizia.
  </p>
`,
});

/**
 * The reputation of -12 in the body is typed text, repeated in the banning answer of questions.ts,
 * so the two have to be changed together.
 */
export default racism;
