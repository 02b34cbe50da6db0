/** Words as a QR code, black on white in every theme. It is a picture: extensions that darken pages leave those alone. */
import { guard } from "lit-html/directives/guard.js";
import encode from "qr";
import { html, type Template } from "./html";
import "./kit/money.css";

/** White modules around it, without which cameras don't find it. */
const EDGE = 3;

/** Worked out anew only for other words, however often a screen draws itself. */
export function qrCode(words: string, label: string): Template {
  return html`${guard([words, label], () => codeOf(words, label))}`;
}

function codeOf(words: string, label: string): Template {
  const rows = encode(words, "raw");
  const size = rows.length + 2 * EDGE;
  const path = rows.flatMap((row, y) => row.flatMap((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : []))).join("");
  const drawing =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${-EDGE} ${-EDGE} ${size} ${size}" shape-rendering="crispEdges">` +
    `<path fill="#fff" d="M${-EDGE} ${-EDGE}h${size}v${size}h${-size}z"/><path fill="#161820" d="${path}"/></svg>`;
  return html`<img class="qr" src="data:image/svg+xml,${encodeURIComponent(drawing)}" alt="${label}" />`;
}
