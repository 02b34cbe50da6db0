/** A field for any number of values out of a tree, with groups that open and, if wanted, a search. */
import { repeat } from "lit-html/directives/repeat.js";
import { live } from "lit-html/directives/live.js";
import { choosesWord } from "../../page/inputs";
import { html, icon, nothing, type Template } from "../html";
import { framedGroup, type About, type Box, type Field } from "./field";
import type { TreeNode, ValueTree } from "./value-tree";
import "../kit/writing.css";
import "../kit/choices.css";

export interface TreeOptions extends About<readonly string[]> {
  /** Made once by the screen: it remembers which groups are open. */
  readonly tree: ValueTree;
  readonly autoSearch?: boolean;
}

/** Its value is the list of ids that the tree explains. */
export function tree(about: TreeOptions): Field<readonly string[]> {
  return {
    about,
    missing: (e) => e("fieldMissingChoice"),
    write: (value = about.value ?? []) => ({ words: value.join("\n") }),
    read: ({ words }) => ({ value: words.split("\n").filter(Boolean) }),
    draw(box) {
      const { value } = this.read(box.entry);
      const level = drawLevel(about.tree.shown(), { about, box, value });
      return framedGroup(about, box, html`${about.autoSearch ? drawSearch(about, box, value) : nothing}${level}`);
    },
  };
}

interface Drawn {
  readonly about: TreeOptions;
  readonly box: Box;
  readonly value: readonly string[];
}

function drawLevel(nodes: readonly TreeNode[], drawn: Drawn): Template {
  return html`<ul class="tree-level">
    ${repeat(
      nodes,
      ({ id }) => id,
      (node) => drawNode(node, drawn),
    )}
  </ul>`;
}

function drawNode(node: TreeNode, drawn: Drawn): Template {
  const { about, box, value } = drawn;
  const { id, name, values } = node;
  const isOpen = about.tree.isOpen(node);
  const isFirst = !about.autoSearch && node === about.tree.possibleValues[0];
  const choose = ({ currentTarget }: Event) => {
    const { checked } = currentTarget as HTMLInputElement;
    box.choose({ words: about.tree[checked ? "select" : "unselect"](value, id).join("\n") });
  };
  const toggle = () => {
    about.tree.toggle(node);
    box.put({});
  };
  const arrow = () => html`
    <button
      type="button"
      class="icon-button"
      aria-label=${box.e("fieldTreeGroup", name)}
      aria-expanded=${String(isOpen)}
      @click=${toggle}
    >
      ${icon(isOpen ? "caret-up" : "caret-down")}
    </button>
  `;
  return html`<li>
    <div class="tree-node">
      <label class="choice">
        <input
          class="check"
          id=${isFirst ? box.id : nothing}
          type="checkbox"
          .checked=${live(about.tree.isSelected(value, id))}
          @change=${choose}
        />
        <span>${name}</span>
      </label>
      ${values ? arrow() : nothing}
    </div>
    ${values && isOpen ? drawLevel(about.tree.shown(node), drawn) : nothing}
  </li>`;
}

/** Enter chooses the value whose id was written. */
function drawSearch({ tree: values }: TreeOptions, box: Box, value: readonly string[]): Template {
  const search = ({ currentTarget }: Event) => {
    values.search((currentTarget as HTMLInputElement).value);
    box.put({});
  };
  const press = (event: KeyboardEvent) => {
    if (event.key !== "Enter" || choosesWord(event)) return;
    // Else Enter would also send the form
    event.preventDefault();
    const control = event.currentTarget as HTMLInputElement;
    const id = control.value;
    if (id.length < 2) return;
    control.value = "";
    values.search("");
    box.choose({ words: values.select(value, id).join("\n") });
  };
  return html`<input
    class="input"
    type="search"
    id=${box.id}
    placeholder=${box.e("fieldTreeSearch")}
    aria-label=${box.e("fieldTreeSearch")}
    autocomplete="off"
    @input=${search}
    @keydown=${press}
  />`;
}
