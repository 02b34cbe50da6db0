/** Words as a QR code, black on white in every theme. */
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
  return html`
    <svg
      class="qr"
      viewBox="${-EDGE} ${-EDGE} ${size} ${size}"
      role="img"
      aria-label="${label}"
      shape-rendering="crispEdges"
    >
      <path d="${path}" />
    </svg>
  `;
}
