/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "buy-zelt",
      name: "Come comprare ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Dove posso comprare ZELT?",
          a: markup`<p>Da altre persone su ${name}, che accettano denaro, oppure nel tuo portafoglio con un'altra criptovaluta: lì premi «${e("buy")}».</p>`,
        },
        {
          id: "buy-zelt23",
          q: "Come trovo un venditore?",
          a: markup`<p>Guarda le offerte del mercato e chi le ha scritte. Scegli qualcuno con una buona reputazione che è qui da un po'.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "Di che cosa parliamo prima?",
          a: markup`<p>Del prezzo, di come paghi e di chi comincia. Scrivi al venditore in chat e lascia lì quello che avete concordato.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "Di che cosa ha bisogno il venditore?",
          a: markup`<p>Solo del tuo indirizzo. Lo trovi nel tuo portafoglio, sotto «${e("wrecieve")}». Non dare mai a nessuno le tue dodici parole: aprono il tuo account.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "Quando arrivano le monete?",
          a: markup`<p>Di solito pochi minuti dopo l'invio. Il tuo portafoglio le mostra da solo.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "E se qualcosa va storto?",
          a: markup`<p>Nessuno può riportare indietro un pagamento, nemmeno ${name}. Perciò comincia con un piccolo importo e compra altro quando è arrivato.</p>`,
        },
      ],
    },
  ],
});

export default questions;
