/** What is done against hatred. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

/**
 * Gives the German page against hatred as a plain title and one long piece of `markup`. The name
 * of the network and the label of the report button, fetched by `e("reportpost")`, are put in when
 * the function is called. Line breaks and indentation inside the template are only for reading
 * here, as HTML folds them into single spaces.
 */
const racism: LongText<Documents["racism"]> = ({ name }, e) => ({
  title: "Ist hier Platz für Hass?",
  text: markup`
  <p>
    Nein. Auf ${name} können Sie sagen, was Sie denken, auch wenn andere es nicht gern hören. Menschen zu drohen oder zu
    Gewalt gegen sie aufzurufen, weil sie anderswo herkommen, anders glauben oder anders lieben, ist keine Meinung.
  </p>
  <h2>Was Sie tun können</h2>
  <ul>
    <li>Melden: Öffnen Sie das Menü des Beitrags und wählen Sie „${e("reportpost")}“. Die Menschen hinter ${name} sehen ihn sich an.</li>
    <li>Wer so etwas schreibt, lässt sich blockieren. Sie sehen ihn dann nicht mehr, und er kann Ihre Beiträge nicht kommentieren.</li>
    <li>Antworten Sie nicht im Zorn. Solche Beiträge werden für Aufmerksamkeit geschrieben.</li>
  </ul>
  <h2>Was dann geschieht</h2>
  <p>
    Moderatoren können eine Meldung einer Jury vorlegen. Gibt die ihr recht, wird der Beitrag nicht mehr gezeigt. Ein
    Konto, das eine Jury gesperrt hat oder dessen Reputation auf -12 fällt, kann nichts mehr schreiben.
  </p>
  <h2>Was niemand kann</h2>
  <p>
    Niemand kann einen Beitrag aus jeder Kopie des Netzwerks löschen. Was hier ausgeblendet ist, lässt sich vielleicht
    anderswo finden. Wenn Ihnen jemand droht, heben Sie ein Bild davon auf und gehen Sie zur Polizei.
  </p>
`,
});

/**
 * The reputation of -12 is typed into the text, as it is in the answer "banning" in questions.ts;
 * whoever changes one should change the other.
 */
export default racism;
