/** What stands over an article while somebody writes it: the kind of the present part, marks for words, and what can be added. */
import type { MarkType, Node } from "prosemirror-model";
import { NodeSelection, Plugin, type Command, type EditorState } from "prosemirror-state";
import { Decoration, DecorationSet, type EditorView } from "prosemirror-view";
import { text, texts } from "../../../payloads/reading";
import { stepAside } from "../../../ui/focus";
import { html, icon, render, type Template } from "../../../ui/html";
import type { IconName } from "../../../ui/icon-names";
import type { Menu, MenuItem } from "../../../ui/widgets";
import { markedIn, move, partsOf, presentIn, put, remove, turnInto, writeAt, type Kind } from "./acts";
import type { TextHost } from "./article-text";
import { mark } from "./keys";
import { LinkField } from "./links";
import { isDivisible } from "./marked";
import { LOOKS, schema } from "./schema";

const { nodes, marks } = schema;

interface Choice {
  readonly kind: Kind;
  readonly level?: number;
  readonly text: string;
  readonly icon: IconName;
}

export class Tools {
  readonly #host: TextHost;
  readonly #partFor: (file: File) => Node;
  readonly #el = document.createElement("div");
  /** Held here, since it stands in no page: Safari forgets such a field while somebody still chooses. */
  readonly #file = document.createElement("input");
  readonly #link: LinkField;
  #view: EditorView | undefined;

  constructor(place: HTMLElement, host: TextHost, partFor: (file: File) => Node) {
    this.#host = host;
    this.#partFor = partFor;
    // Also the words that get the link are drawn anew
    this.#link = new LinkField(host.e, () => this.#view?.dispatch(this.#view.state.tr));
    this.#el.className = "article-tools";
    place.append(this.#el);
    // Before somebody types "/" and on
    void host.widgets.prepare().catch(() => {});
    this.#file.addEventListener("change", () => {
      const [file] = this.#file.files ?? [];
      if (this.#view && file) put(this.#view, this.#partFor(file));
    });
  }

  get keys(): Readonly<Record<string, Command>> {
    return {
      "Mod-k": () => {
        this.#link.open(this.#el);
        return true;
      },
      "/": ({ selection, tr }, dispatch) => {
        // Also right after a divider was put there
        if (selection instanceof NodeSelection && selection.node.isBlock) writeAt(tr, selection.to);
        const { empty, $from } = tr.selection;
        if (!empty || $from.parent.type !== nodes.paragraph || $from.parent.childCount > 0 || $from.depth > 1)
          return false;
        dispatch?.(tr.insertText("/"));
        void this.#search().catch(reportError);
        return true;
      },
    };
  }

  get plugin(): Plugin {
    return new Plugin({
      // Also called when another article is shown
      view: (view) => {
        this.#view = view;
        this.#draw();
        return { update: () => this.#draw() };
      },
      props: {
        handleDOMEvents: { focus: () => this.#link.close() },
        decorations: (state) => {
          const { from, to } = state.selection;
          const { parts, start } = markedIn(state);
          const shown: Decoration[] = [];
          let place = start;
          for (const part of parts) {
            const end = place + part.nodeSize;
            // Its settings stand in the toolbar, also while somebody writes below it
            const isPresent = part.type === nodes.picture && from === to;
            if (isPresent) shown.push(Decoration.node(place, end, { class: "present" }));
            // Browsers show marked words, but not which parts are marked whole
            if (!isDivisible(part) && from <= place && end <= to)
              shown.push(Decoration.node(place, end, { class: "article-taken" }));
            place = end;
          }
          // Words, too, only as long as they have the focus
          if (this.#link.isOpen) shown.push(Decoration.inline(from, to, { class: "article-marked" }));
          return DecorationSet.create(state.doc, shown);
        },
      },
    });
  }

  #draw(): void {
    const view = this.#view;
    if (view) render(this.#link.isOpen ? this.#link.template(view) : this.#buttons(view), this.#el);
  }

  #buttons(view: EditorView): Template {
    const { e } = this.#host;
    const { state } = view;
    const present = this.#presentKind(state);
    const { name } = presentIn(state).part.type;
    const shown = present ?? this.#wordless.find(({ kind }) => kind === name);
    const marking = (type: MarkType, sign: IconName, label: string) =>
      html`<button
        class="icon-button"
        aria-label="${label}"
        aria-pressed="${isMarked(state, type)}"
        tabindex="-1"
        @click=${() => this.#do(mark(type))}
      >
        ${icon(sign)}
      </button>`;
    return html`<div
      class="row"
      role="toolbar"
      aria-label="${e("partText")}"
      @mousedown=${stayInText}
      @keydown=${stepAside}
    >
      <button
        class="button button-small button-plain"
        aria-label="${shown?.text ?? e("partText")}"
        aria-haspopup="menu"
        aria-disabled="${!present}"
        @click=${this.#turn}
      >
        ${icon(shown?.icon ?? "article")}<span class="wide-only">${shown?.text ?? e("partText")}</span
        >${icon("caret-down", "small")}
      </button>
      ${marking(marks.bold, "text-b", e("articleBold"))} ${marking(marks.italic, "text-italic", e("articleItalic"))}
      <button
        class="icon-button"
        aria-label="${e("partLink")}"
        aria-pressed="${isMarked(state, marks.anchor)}"
        tabindex="-1"
        @click=${() => this.#link.open(this.#el)}
      >
        ${icon("link-simple")}
      </button>
      <button class="icon-button" aria-label="${e("add")}" aria-haspopup="menu" tabindex="-1" @click=${this.#add}>
        ${icon("plus")}
      </button>
      <button class="icon-button" aria-label="${e("more")}" aria-haspopup="menu" tabindex="-1" @click=${this.#change}>
        ${icon("dots-three")}
      </button>
    </div>`;
  }

  #do(command: Command): void {
    const view = this.#view;
    if (!view) return;
    // It scrolls to the caret only while it has the focus
    view.focus();
    command(view.state, view.dispatch, view);
  }

  // ---------- Kinds of parts ----------

  get #choices(): readonly Choice[] {
    const { e } = this.#host;
    const heading = (level: number, sign: IconName) =>
      ({ kind: "heading", level, text: e("articleHeadingOf", level), icon: sign }) as const;
    return [
      { kind: "paragraph", text: e("partText"), icon: "article" },
      heading(2, "text-h-two"),
      heading(3, "text-h-three"),
      heading(4, "text-h-four"),
      { kind: "quote", text: e("articleQuote"), icon: "quotes" },
      { kind: "list", text: e("articleListPlain"), icon: "list-bullets" },
      { kind: "numbers", text: e("articleListNumbered"), icon: "list-numbers" },
    ];
  }

  #presentKind(state: EditorState): Choice | undefined {
    const { type, attrs } = presentIn(state).part;
    const isNumbered = type === nodes.list && attrs["style"] !== "unordered";
    const name = isNumbered ? "numbers" : type.name;
    return this.#choices.find(({ kind, level }) => kind === name && (level ?? attrs["level"]) === attrs["level"]);
  }

  readonly #turn = ({ currentTarget }: Event): void => {
    const view = this.#view;
    if (!view) return;
    const present = this.#presentKind(view.state);
    if (!present) return;
    const items = this.#choices.map(({ kind, level, text: words, icon: sign }) => ({
      text: words,
      icon: sign,
      present: kind === present.kind && level === present.level,
      action: (done: () => void) => {
        done();
        this.#do(turnInto(kind, level));
      },
    }));
    this.#open(items, currentTarget as Element);
  };

  // ---------- New parts ----------

  get #wordless() {
    const { e } = this.#host;
    return [
      { kind: "picture", text: e("image"), icon: "image" },
      { kind: "row", text: e("articlePictures"), icon: "images" },
      { kind: "link", text: e("partLink"), icon: "link-simple" },
      { kind: "film", text: e("video"), icon: "video-camera" },
      { kind: "divider", text: e("articleDivider"), icon: "asterisk-simple" },
    ] as const;
  }

  get #additions(): readonly MenuItem[] {
    const item = (words: string, sign: IconName, make: () => Node | undefined) => ({
      text: words,
      icon: sign,
      action: (done: () => void) => {
        done();
        const fresh = make();
        if (this.#view && fresh) put(this.#view, fresh);
      },
    });
    const [words, ...others] = this.#choices.map((choice) =>
      item(choice.text, choice.icon, () => partsOf(choice.kind, [nodes.paragraph.create().content], choice.level)[0]),
    );
    const wordless = this.#wordless.map(({ kind, text: name, icon: sign }) =>
      item(name, sign, () => (kind === "picture" ? this.#choosePicture() : nodes[kind].create())),
    );
    return [...(words ? [words] : []), ...wordless, ...others];
  }

  readonly #add = ({ currentTarget }: Event): void => void this.#open(this.#additions, currentTarget as Element);

  #choosePicture(): undefined {
    // Without a value the same file can be chosen again
    Object.assign(this.#file, { type: "file", accept: "image/*", value: "" });
    this.#file.click();
  }

  /** "/" in an empty line opens the list, too. Letters that name nothing there go on as words. */
  async #search(): Promise<void> {
    const view = this.#view;
    await this.#host.widgets.prepare();
    if (view?.state.selection.$from.parent.textContent !== "/") return;
    const place = view.state.selection.from;
    const clear = () => view.dispatch(view.state.tr.delete(place - 1, place));
    const items = this.#additions.map((item) => ({
      ...item,
      action: (done: () => void) => {
        clear();
        return item.action?.(done);
      },
    }));
    const { node } = view.domAtPos(place);
    const menu = this.#open(items, node instanceof Element ? node : (node.parentElement ?? view.dom));
    let typed = "";
    menu.el?.addEventListener(
      "keydown",
      (event) => {
        if (event.key === "Backspace") {
          event.preventDefault();
          menu.destroy();
          if (typed) view.dispatch(view.state.tr.insertText(typed.slice(0, -1)));
          else clear();
          view.focus();
          return;
        }
        if (event.key.length !== 1 || event.ctrlKey || event.metaKey) return;
        typed += event.key;
        const names = items.map((item) => text(item.text).toLocaleLowerCase());
        const found = names.findIndex((name) => name.startsWith(typed.toLocaleLowerCase()));
        event.preventDefault();
        event.stopPropagation();
        // The list itself would forget slowly typed letters, and a blank would choose
        if (found >= 0) return menu.el?.querySelector<HTMLElement>(`[item="${found}"]`)?.focus();
        menu.destroy();
        view.dispatch(view.state.tr.insertText(typed));
        view.focus();
      },
      { capture: true },
    );
  }

  // ---------- The present part ----------

  readonly #change = ({ currentTarget }: Event): void => {
    const view = this.#view;
    if (!view) return;
    const { e } = this.#host;
    const { part, place } = presentIn(view.state);
    const item = (words: string, sign: IconName, command: Command, more: Partial<MenuItem> = {}) => ({
      text: words,
      icon: sign,
      ...more,
      action: (done: () => void) => {
        done();
        this.#do(command);
      },
    });
    const present = texts(part.attrs["looks"]);
    const names = {
      withBorder: e("articleBorder"),
      withBackground: e("articleBackground"),
      stretched: e("articleStretch"),
    };
    const looks = LOOKS.map((look) => {
      const others = present.filter((one) => one !== look);
      const next = others.length < present.length ? others : [...present, look];
      const take: Command = ({ tr }, dispatch) => {
        dispatch?.(tr.setNodeAttribute(place, "looks", next));
        return true;
      };
      return item(names[look], "frame-corners", take, { present: present.includes(look) });
    });
    const items = [
      ...(part.type === nodes.picture ? looks : []),
      item(e("collectionMoveUp"), "caret-up", move(-1)),
      item(e("collectionMoveDown"), "caret-down", move(1)),
      item(e("delete"), "trash", remove, { class: "menu-danger" }),
    ];
    this.#open(items, currentTarget as Element);
  };

  #open(items: readonly MenuItem[], anchor: Element): Menu {
    return this.#host.widgets.menuDialog({ items, anchor });
  }
}

/** A press on a button leaves the caret where it is. */
function stayInText(event: Event): void {
  event.preventDefault();
}

function isMarked({ doc, selection, storedMarks }: EditorState, type: MarkType): boolean {
  const { from, to, empty, $from } = selection;
  if (empty) return type.isInSet(storedMarks ?? $from.marks()) !== undefined;
  let isWhole = doc.rangeHasMark(from, to, type);
  doc.nodesBetween(from, to, (node) => {
    if (node.isText && !type.isInSet(node.marks)) isWhole = false;
  });
  return isWhole;
}
