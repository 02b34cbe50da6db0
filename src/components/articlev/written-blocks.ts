/** What stands in the editor, block by block. An article may be long: only those that have changed are read anew. */
import type EditorJS from "@editorjs/editorjs";
import type { BlockAPI, OutputData } from "@editorjs/editorjs";
import { withTexts, type ArticleBlock } from "../../payloads/article-document";
import { record, text } from "../../payloads/reading";
import { FORMATTING, superXSS, type AllowList } from "../../ui/sanitise";
import { caretIn, putCaret } from "./caret";
import { toEditable, toStored } from "./half-links";
import { difference, Steps, type Act } from "./steps";

/** What may stand in the editor's texts, wherever they come from. */
export const EDITABLE: AllowList = { ...FORMATTING, a: ["href"], img: ["src"] };
/** An empty paragraph. It belongs to no article, but Ctrl+Z may lead back to it. */
const EMPTY: ArticleBlock = { type: "paragraph", data: { text: "" } };
/** Parts whose texts the editor puts into the page as markup. */
const MARKUP = ["paragraph", "header", "quote", "list"];

export class WrittenBlocks {
  readonly #editor: EditorJS;
  readonly #holder: HTMLElement;
  readonly #observer: MutationObserver;
  /** What each element of the editor stands for; nothing for one that is still empty. */
  #known = new WeakMap<Element, ArticleBlock | undefined>();
  readonly #changed = new Set<Element>();
  #steps = new Steps([]);
  #act: Act | undefined;
  #reading: Promise<readonly ArticleBlock[]> = Promise.resolve([]);
  #isOver = false;
  /** Settles when the editor shows its article: the one that it has begun with, or that of the last `show`. */
  standing: Promise<void>;

  /** `changed` is called with each letter, before the page can go. */
  constructor(editor: EditorJS, holder: HTMLElement, blocks: readonly ArticleBlock[], changed: () => void) {
    this.#editor = editor;
    this.#holder = holder;
    this.#observer = new MutationObserver((changes) => {
      const own = changes.filter(({ type, target }) => type !== "attributes" || !isMark(target));
      for (const { target } of own) this.#note(target);
      if (own.length > 0) changed();
    });
    // Typing in a field changes nothing that the observer sees
    holder.addEventListener("input", ({ target }) => {
      if (!(target instanceof HTMLInputElement)) return;
      this.#note(target);
      changed();
    });
    this.standing = editor.isReady.then(() => this.#begin(blocks));
  }

  #note(target: EventTarget | null): void {
    const element = target instanceof Element ? target : target instanceof Node ? target.parentElement : null;
    const block = element?.closest(".ce-block");
    if (block) this.#changed.add(block);
  }

  /** Notes a change that the observer doesn't see, such as what a linked page says of itself. */
  touch({ holder }: BlockAPI): void {
    this.#changed.add(holder);
  }

  /** Shows another article, after the one before: the editor draws a single one at a time. */
  show(blocks: readonly ArticleBlock[]): Promise<void> {
    const before = this.standing.catch(() => {});
    return (this.standing = before.then(async () => {
      if (this.#isOver) return;
      this.#observer.disconnect();
      this.#changed.clear();
      await this.#editor.render(documentOf(blocks));
      this.#begin(blocks);
    }));
  }

  /**
   * Called when these blocks stand in the editor. It would save some of them in another form, so those that nobody
   * touches aren't read from it.
   */
  #begin(blocks: readonly ArticleBlock[]): void {
    const elements = this.parts;
    this.#known = new WeakMap(
      elements.length === blocks.length ? elements.map((element, place) => [element, blocks[place]]) : [],
    );
    this.#steps = new Steps(elements.map((element) => this.#known.get(element) ?? EMPTY));
    const [redactor] = this.#holder.getElementsByClassName("codex-editor__redactor");
    // A tick in a list or a picture's frame changes nothing but attributes
    const changes = { childList: true, characterData: true, attributes: true, subtree: true };
    if (redactor && !this.#isOver) this.#observer.observe(redactor, changes);
  }

  /**
   * Reads what stands in the editor. It waits for nothing but the editor's own promises, so it is done before the page
   * does anything else. One reading follows the other: otherwise an earlier answer could come last.
   */
  read(): Promise<readonly ArticleBlock[]> {
    return (this.#reading = this.#reading.then(
      () => this.#read(),
      () => this.#read(),
    ));
  }

  async #read(): Promise<readonly ArticleBlock[]> {
    const steps = this.#steps;
    const blocks = await Promise.all(
      this.parts.map(async (element) =>
        this.#known.has(element) && !this.#changed.has(element) ? this.#known.get(element) : this.#ask(element),
      ),
    );
    steps.note(
      blocks.map((block) => block ?? EMPTY),
      this.#act,
    );
    return blocks.filter((block) => block !== undefined);
  }

  /** Somebody is about to change something: notes where the caret is. */
  noteAct(): void {
    this.#act = { caret: caretIn(this.parts) };
  }

  /** Goes to what stood there before the last step, or forth again. */
  async go(way: "back" | "forth"): Promise<void> {
    await this.read();
    const before = this.#steps.present;
    const next = this.#steps[way](caretIn(this.parts));
    if (!next || this.#isOver) return;
    const { start, end } = difference(before, next.blocks);
    const fresh = next.blocks.slice(start, end);
    const { blocks, caret } = this.#editor;
    // The editor is never without a part, so those that go do so last
    for (const [place, part] of documentOf(fresh).blocks.entries()) this.#insert(part, start + place);
    const gone = before.length - next.blocks.length + fresh.length;
    for (let count = 0; count < gone; count += 1) blocks.delete(end);
    const elements = this.parts;
    for (const [place, block] of fresh.entries()) {
      const element = elements[start + place];
      if (element) this.#known.set(element, block === EMPTY ? undefined : block);
    }
    const place = next.caret?.place ?? Math.max(start, end - 1);
    const part = elements[place];
    caret.setToBlock(place, "end");
    if (part && next.caret) putCaret(part, next.caret.letters);
  }

  /** A part that the editor can't draw gets a "stub" in its place, as when the article was opened. */
  #insert(part: OutputData["blocks"][number], place: number): void {
    const { blocks } = this.#editor;
    try {
      blocks.insertMany([part], place);
    } catch {
      blocks.insertMany([{ type: "stub", data: { title: part.type, savedData: part } }], place);
    }
  }

  end(): void {
    this.#isOver = true;
    this.#observer.disconnect();
  }

  get parts(): readonly HTMLElement[] {
    return [...this.#holder.querySelectorAll<HTMLElement>(".codex-editor__redactor > .ce-block")];
  }

  async #ask(element: HTMLElement): Promise<ArticleBlock | undefined> {
    this.#changed.delete(element);
    const block = this.#editor.blocks.getBlockByElement(element);
    const saved = await block?.save();
    if (!block || !saved) return this.#known.get(element);
    const { id, tool: type, data } = saved;
    const isWhole = await block.validate(data);
    // Looked up only now: the part may have been asked twice at once
    const known = this.#known.get(element);
    // The editor has no tool for this part, and shows a "stub" in its place: it stays as it was
    if (type === "stub") return known;
    // A copy, since the editor goes on changing its own record
    const own = Array.isArray(data) ? [...(data as readonly unknown[])] : { ...data };
    const asked = isWhole ? toStored({ id: known?.id ?? id, type, data: own }) : undefined;
    const isSame = JSON.stringify(known) === JSON.stringify(asked);
    this.#known.set(element, isSame ? known : asked);
    return isSame ? known : asked;
  }
}

/** The blocks as the editor takes them. They are copies, since its parts write into what they are given. */
export function documentOf(blocks: readonly ArticleBlock[]): OutputData {
  return { blocks: structuredClone(blocks.map(toEditable).map(harmless)) };
}

/**
 * What a published article says comes from a node, which may lie, and parts can be pasted from any page: a frame among
 * their words could ask for the keys.
 */
export function harmless(block: ArticleBlock): ArticleBlock {
  const { type, data } = block;
  if (type === "image") return { ...block, data: { ...record(data), caption: clean(text(record(data)["caption"])) } };
  if (!MARKUP.includes(type)) return block;
  const [part = block] = withTexts({ blocks: [block] }, (words) => words).blocks ?? [];
  return { ...part, data: cleaned(part.data) };
}

/** All that it says: the package also finds the words of lists where only earlier ones had them. */
function cleaned(data: unknown): unknown {
  if (typeof data === "string") return clean(data);
  if (Array.isArray(data)) return data.map(cleaned);
  if (typeof data !== "object" || data === null) return data;
  return Object.fromEntries(Object.entries(data).map(([name, value]) => [name, cleaned(value)]));
}

function clean(words: string): string {
  return words.includes("<") ? superXSS(words, EDITABLE).toString() : words;
}

/** The editor marks the part in which somebody writes. */
function isMark(target: Node): boolean {
  return target instanceof Element && target.matches(".ce-block");
}
