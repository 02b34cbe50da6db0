/** A line with suggestions below it: who gets a payment. What is chosen shows its words and stands for its value; anything else may be written. */
import { live } from "lit-html/directives/live.js";
import { choosesWord } from "../../page/inputs";
import { html, icon, nothing, type Content, type Template } from "../html";
import { describedBy, framed, type About, type Box, type Entry, type Field } from "./field";
import "../kit/money.css";

export interface Suggestion {
  readonly value: string;
  /** What the line shows once it is chosen, and what is searched. */
  readonly words: string;
  /** How it looks in the list, if it is more than its words. */
  readonly content?: Content;
}

export interface SuggestionsOptions extends About<string> {
  readonly suggestions: readonly Suggestion[];
}

export function suggested(about: SuggestionsOptions): Field<string> {
  const { suggestions } = about;
  const find = (value: string) => suggestions.find((suggestion) => suggestion.value === value);
  return {
    about,
    write(value = about.value ?? "") {
      const known = find(value);
      return known ? chosen(known) : { words: value };
    },
    // Copied addresses may bring marks that nobody sees
    read: (entry) => ({ value: entry.chosen ?? entry.words.replace(/\p{Cf}/gu, "").trim() }),
    draw: (box) => framed(about, box, draw(about, box)),
  };
}

function chosen({ words, value }: Suggestion): Entry {
  return { words, chosen: value };
}

function draw(about: SuggestionsOptions, box: Box): Template {
  const { entry, id } = box;
  const { shown, marked, isOpen } = listOf(about, entry);
  // Several people may have the same name, so the address of the chosen one stands below it
  const isPlain = about.suggestions.some(({ value, content }) => value === entry.chosen && content === undefined);
  const open = () => box.put({ marked: -1 });
  const close = () => box.put({ marked: undefined });
  const choose = (suggestion: Suggestion) => box.choose({ ...chosen(suggestion), marked: undefined });

  const press = (event: KeyboardEvent): void => {
    const { key } = event;
    if (choosesWord(event)) return;
    // Several keys may have been pressed since the list was drawn
    const list = listOf(about, box.entry);
    if (key === "ArrowDown" || key === "ArrowUp") {
      event.preventDefault();
      const count = list.shown.length;
      const next = key === "ArrowDown" ? list.marked + 1 : list.marked < 0 ? count - 1 : list.marked - 1;
      box.put({ marked: next >= count ? -1 : next });
      document.getElementById(`${id}-${next}`)?.scrollIntoView({ block: "nearest" });
    } else if (key === "Enter" && list.isOpen) {
      const suggestion = list.shown[list.marked];
      // The first press of Enter belongs to the list, the next one to the form
      if (suggestion) event.preventDefault();
      if (suggestion) choose(suggestion);
    } else if (key === "Escape" && list.isOpen) {
      // Else the window around the field would close, too
      event.stopPropagation();
      event.preventDefault();
      close();
    }
  };

  return html`<div
    class="suggestions"
    @focusout=${({ currentTarget, relatedTarget }: FocusEvent) => {
      if (isOpen && !(currentTarget as Element).contains(relatedTarget as Node | null)) close();
    }}
  >
    <span class="input">
      <input
        id=${id}
        type="text"
        role="combobox"
        aria-autocomplete="list"
        aria-expanded=${String(isOpen)}
        aria-controls="${id}-list"
        aria-activedescendant=${isOpen && marked >= 0 ? `${id}-${marked}` : nothing}
        .value=${live(box.words)}
        placeholder=${about.placeholder ?? nothing}
        autocomplete="off"
        autocapitalize="none"
        spellcheck="false"
        aria-required=${about.required ? "true" : nothing}
        aria-invalid=${box.problem === undefined ? nothing : "true"}
        aria-describedby=${describedBy(about, box)}
        ?disabled=${about.disabled}
        @click=${() => !isOpen && open()}
        @keydown=${press}
        @input=${(event: Event) => {
          box.type(event);
          open();
        }}
      />
      ${about.suggestions.length > 0 ? icon("caret-down") : nothing}
    </span>
    <div class="suggestions-list" id="${id}-list" role="listbox" aria-label=${about.label} ?hidden=${!isOpen}>
      ${
        isOpen
          ? shown.map(
              (suggestion, index) =>
                html`<div
                  class="list-row"
                  id="${id}-${index}"
                  role="option"
                  aria-selected=${String(index === marked)}
                  @mousedown=${(event: Event) => event.preventDefault()}
                  @click=${() => choose(suggestion)}
                >
                  ${suggestion.content ?? suggestion.words}
                </div>`,
            )
          : nothing
      }
    </div>
    ${entry.chosen !== undefined && !isPlain && !isOpen ? html`<span class="field-hint code">${entry.chosen}</span>` : nothing}
  </div>`;
}

/** What the list shows, and which of it is marked: -1 for none. */
function listOf({ suggestions }: SuggestionsOptions, entry: Entry) {
  const shown = matching(suggestions, entry);
  const { marked = -1 } = entry;
  return { shown, marked, isOpen: entry.marked !== undefined && shown.length > 0 };
}

/** All of them until somebody writes. */
function matching(suggestions: readonly Suggestion[], { words, chosen: value }: Entry): readonly Suggestion[] {
  const wanted = words.trim().toLowerCase();
  if (value !== undefined || wanted === "") return suggestions;
  return suggestions.filter((suggestion) =>
    [suggestion.words, suggestion.value].some((text) => text.toLowerCase().includes(wanted)),
  );
}
