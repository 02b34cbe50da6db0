/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "buy-zelt",
      name: "So kaufen Sie ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Wo kann ich ZELT kaufen?",
          a: markup`<p>Von anderen Menschen auf ${name}, die dafür Geld nehmen, oder in Ihrer Wallet mit einer anderen Kryptowährung: Drücken Sie dort auf „${e("buy")}“.</p>`,
        },
        {
          id: "buy-zelt23",
          q: "Wie finde ich jemanden, der verkauft?",
          a: markup`<p>Sehen Sie sich die Angebote auf dem Marktplatz an und wer sie geschrieben hat. Wählen Sie jemanden mit guter Reputation, der schon länger hier ist.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "Worüber sprechen wir zuerst?",
          a: markup`<p>Über den Preis, wie Sie zahlen und wer den Anfang macht. Schreiben Sie im Chat, und halten Sie dort fest, was Sie vereinbart haben.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "Was braucht die andere Seite von mir?",
          a: markup`<p>Nur Ihre Adresse. Sie steht in Ihrer Wallet unter „${e("wrecieve")}“. Geben Sie niemandem Ihre zwölf Wörter: Sie öffnen Ihr Konto.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "Wann kommen die Münzen an?",
          a: markup`<p>Meist wenige Minuten, nachdem sie gesendet wurden. Ihre Wallet zeigt sie von selbst.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "Und wenn etwas schiefgeht?",
          a: markup`<p>Niemand kann eine Zahlung zurückholen, auch ${name} nicht. Fangen Sie deshalb mit einem kleinen Betrag an, und kaufen Sie mehr, wenn er angekommen ist.</p>`,
        },
      ],
    },
  ],
});

export default questions;
