/** A text with what somebody typed standing out in it. */
import { html, type Content } from "./html";

export function marked(text: string, words: string): Content {
  const place = words ? text.toLowerCase().indexOf(words.toLowerCase()) : -1;
  if (place < 0) return text;
  const end = place + words.length;
  return html`${text.slice(0, place)}<b>${text.slice(place, end)}</b>${text.slice(end)}`;
}
