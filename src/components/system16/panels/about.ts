/** A question that doesn't name what it is about, with that name below it. */
import { html, type Template } from "../../../ui/html";

export function about(question: string, name: string): Template {
  return html`${question}<br /><strong><bdi>${name}</bdi></strong>`;
}
