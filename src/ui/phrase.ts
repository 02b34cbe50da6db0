/**
 * Secret words, one by one, in the order in which they open the account; a private key is one long word. Browsers that translate pages leave them
 * alone, and send them to nobody: translated words open nothing.
 */
import { html, type Template } from "./html";
import "./kit/keys.css";

export function phraseOf(secret: string): Template {
  const words = secret.trim().split(/\s+/);
  if (words.length === 1) return html`<code class="inset secret-key notranslate" translate="no">${secret}</code>`;
  return html`<ol class="phrase notranslate" translate="no">
    ${words.map((word) => html`<li>${word}</li>`)}
  </ol>`;
}
