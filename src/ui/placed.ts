/** For sentences with a link or a bold name in them: each language has its own place for it. Rows and notes use it. */
import { html, type Template } from "./html";

/** A character that no text contains. */
const END = "\u{E000}";

/** `placed((name) => e("activityBlock", name), "Anna", html`<strong>Anna</strong>`)`. The text gets the value as words: some go by its first letter. */
export function placed(text: (value: string) => string, value: string, shown: Template): Template {
  const words = text(value + END);
  const end = words.indexOf(END);
  return html`${words.slice(0, end - value.length)}${shown}${words.slice(end + END.length)}`;
}
