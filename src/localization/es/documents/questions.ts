/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "buy-zelt",
      name: "Cómo comprar ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "¿Dónde puedo comprar ZELT?",
          a: markup`<p>A otras personas en ${name}, que aceptan dinero, o en tu cartera con otra criptomoneda: pulsa allí «${e("buy")}».</p>`,
        },
        {
          id: "buy-zelt23",
          q: "¿Cómo encuentro un vendedor?",
          a: markup`<p>Mira las ofertas del mercado y quién las ha escrito. Elige a alguien con buena reputación que lleve tiempo aquí.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "¿De qué hablamos primero?",
          a: markup`<p>Del precio, de cómo pagas y de quién empieza. Escribe al vendedor en el chat y deja allí por escrito lo que acordéis.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "¿Qué necesita de mí el vendedor?",
          a: markup`<p>Solo tu dirección. Está en tu cartera, en «${e("wrecieve")}». No des nunca a nadie tus doce palabras: abren tu cuenta.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "¿Cuándo llegan las monedas?",
          a: markup`<p>Normalmente pocos minutos después de que el vendedor las envíe. Tu cartera las muestra sola.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "¿Y si algo sale mal?",
          a: markup`<p>Nadie puede recuperar un pago, tampoco ${name}. Por eso, empieza con una cantidad pequeña y compra más cuando haya llegado.</p>`,
        },
      ],
    },
  ],
});

export default questions;
