/** The button that lets people pick an emoji for the field beside it. Phones have theirs on the keyboard. */
import type { LanguageKey } from "../localization/choice";
import type { Translate } from "../localization/texts";
import { html, icon, type Template } from "./html";
import { insertWords } from "./insert-words";
import type { Side } from "./placement";
import type { Widgets } from "./widgets";

export interface EmojiButtonOptions {
  readonly e: Translate;
  readonly language: LanguageKey;
  readonly widgets: Pick<Widgets, "tooltip" | "sitemessage">;
  /** Gets the emoji where its caret is. */
  readonly field: () => HTMLElement | undefined;
  readonly side?: Side;
}

export function emojiButton(options: EmojiButtonOptions): Template {
  return html`<button
    class="icon-button emoji-button wide-only"
    type="button"
    aria-label=${options.e("emojiAdd")}
    aria-haspopup="dialog"
    @click=${({ currentTarget }: Event) => open(currentTarget as HTMLElement, options)}
  >
    ${icon("smiley")}
  </button>`;
}

function open(button: HTMLElement, { e, language, widgets, field, side = "top" }: EmojiButtonOptions): void {
  const place = document.createElement("div");
  place.className = "emoji-place";
  const popover = widgets.tooltip({ el: button, content: place, open: true, position: side });
  const chosen = (emoji: string) => {
    popover.close();
    const control = field();
    if (control instanceof HTMLTextAreaElement || control instanceof HTMLInputElement) insertWords(control, emoji);
  };
  import("./emoji-picker")
    .then(({ emojiPicker }) => emojiPicker({ e, language, chosen, left: () => popover.close() }))
    .then((picker) => place.append(picker))
    .catch(() => {
      popover.close();
      widgets.sitemessage(e("emojiFailed"));
    });
}
