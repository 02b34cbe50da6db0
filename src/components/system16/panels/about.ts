/** A question in its own words, and the one of many that it is about. */
import { html, type Template } from "../../../ui/html";

export function about(question: string, name: string): Template {
  return html`${question}<br /><strong><bdi>${name}</bdi></strong>`;
}
