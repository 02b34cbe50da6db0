/**
 * The text of an article, in which somebody writes as in any other: one field for all parts. Pictures, films and links
 * stand among the words.
 */
import { dropCursor } from "prosemirror-dropcursor";
import { gapCursor } from "prosemirror-gapcursor";
import { closeHistory, history } from "prosemirror-history";
import type { Node } from "prosemirror-model";
import { EditorState, NodeSelection, Plugin, type Transaction } from "prosemirror-state";
import { ReplaceStep } from "prosemirror-transform";
import { EditorView } from "prosemirror-view";
import type { Scope } from "../../../base/scope";
import type { Translate } from "../../../localization/texts";
import type { ArticleBlock } from "../../../payloads/article-document";
import { text } from "../../../payloads/reading";
import { isKept } from "../../../platform/posts/article-draft";
import type { Widgets } from "../../../ui/widgets";
import { endOf } from "./acts";
import { KnownBlocks } from "./document";
import { keysOf } from "./keys";
import { linkView } from "./links";
import { deleteMarked } from "./marked";
import { partViews } from "./parts";
import { pasting, refuseUnread } from "./pasted";
import { scrollerOf } from "./picture-view";
import { ArrivingPictures } from "./pictures";
import { schema } from "./schema";
import { Tools } from "./tools";

export interface TextHost {
  readonly e: Translate;
  readonly widgets: Pick<Widgets, "menuDialog" | "prepare">;
  /** A picture as a data URL, small enough for an article. */
  readonly takePicture: (file: File) => Promise<string>;
  /** Tells the writer that a file of this name can't be read as a picture, or that one of another page can't be had. */
  readonly refusePicture: (name?: string) => void;
  /** What a linked page says of itself. */
  readonly preview: (
    link: string,
  ) => Promise<{ readonly title?: string; readonly description?: string; readonly image?: string } | null>;
}

/** Milliseconds. Letters that are typed without such a pause go back in one step. */
const PAUSE = 1000;

export class ArticleText {
  readonly #view: EditorView;
  readonly #known = new KnownBlocks();
  readonly #pictures: ArrivingPictures;
  readonly #plugins: readonly Plugin[];
  #last: Deed | undefined;

  /** `changed` is called with each letter, before the page can go. */
  constructor(place: HTMLElement, host: TextHost, changed: () => void, scope: Scope) {
    const { e } = host;
    const pictures = new ArrivingPictures(host);
    const tools = new Tools(place, host, (file) => pictures.partFor(file));
    this.#pictures = pictures;
    this.#plugins = [
      endsWithWords,
      tools.plugin,
      ...keysOf(tools.keys),
      history({ newGroupDelay: PAUSE }),
      dropCursor({ color: false, class: "article-drop" }),
      gapCursor(),
      pictures.plugin,
      pasting(pictures),
    ];
    this.#view = new EditorView(place, {
      state: this.#stateOf([]),
      attributes: {
        class: "article_body article-text notranslate",
        role: "textbox",
        "aria-multiline": "true",
        "aria-label": e("partText"),
        // Browsers that translate the page would change what somebody writes
        translate: "no",
      },
      nodeViews: partViews(host),
      markViews: { anchor: linkView },
      scrollThreshold: barsOver(place),
      scrollMargin: barsOver(place),
      dispatchTransaction: (given) => {
        const isCut = given.getMeta("uiEvent") === "cut";
        const transaction = isCut ? deleteMarked(this.#view.state.tr).scrollIntoView() : given;
        const deed = deedOf(transaction);
        // All but letters is a step of its own on the way back, and arriving pictures are none
        const isAct = deed !== undefined || transaction.selectionSet;
        if (isAct && (deed !== this.#last || deed === "other")) closeHistory(transaction);
        // The next letters belong to the one that took the place of marked words
        if (deed) this.#last = deed === "writes over" ? "types" : deed;
        const { doc } = this.#view.state;
        const next = this.#view.state.apply(transaction);
        // What no article can hold couldn't be kept either. Of what was pasted the words come then
        const isDropped = transaction.getMeta("uiEvent") === "drop";
        if (transaction.getMeta("paste") || isDropped) next.doc.check();
        const scroller = isDropped ? scrollerOf(this.#view.dom) : undefined;
        const top = scroller?.scrollTop ?? 0;
        this.#view.updateState(next);
        // Firefox would hold the line below in its place, and push what was dropped above it out of sight
        if (scroller) scroller.scrollTop = top;
        if (deed === "other") placeCaret(this.#view);
        // Also when a picture has arrived, which no act tells of
        if (this.#view.state.doc !== doc) changed();
      },
      handleDOMEvents: {
        // Otherwise it would close no window
        keydown: (_, { key }) => key === "Escape",
        // Firefox would put the caret into the words above
        dblclick: (view, { target }) => {
          if (!(target instanceof HTMLImageElement && target.matches(".article_image > img"))) return;
          const $place = view.state.doc.resolve(view.posAtDOM(target, 0));
          view.dispatch(view.state.tr.setSelection(NodeSelection.create(view.state.doc, $place.before(1))));
          // Also if only the browser has moved the caret yet
          view.focus();
        },
      },
      // As with films. Firefox would put the caret into the words above
      handleClickOn: markPicture,
    });
    const invitations = {
      invitation: e("art_placeholder"),
      quote: e("articleQuoteWords"),
      author: e("articleQuoteAuthor"),
      caption: e("articlePictureCaption"),
    };
    for (const [name, words] of Object.entries(invitations))
      place.style.setProperty(`--${name}`, JSON.stringify(words));
    refuseUnread(place, this.#view, scope);
    scope.own(() => this.#view.destroy());
  }

  show(blocks: readonly ArticleBlock[]): void {
    // Otherwise as much would stand marked in this article as in the last one
    const marked = getSelection();
    if (this.#view.dom.contains(marked?.focusNode ?? null)) marked?.removeAllRanges();
    this.#view.updateState(this.#stateOf(blocks));
  }

  #stateOf(blocks: readonly ArticleBlock[]): EditorState {
    const doc = this.#known.open(blocks);
    this.#pictures.know(doc);
    return EditorState.create({ doc, selection: endOf(doc, -1), plugins: this.#plugins });
  }

  get blocks(): readonly ArticleBlock[] {
    return this.#known.read(this.#view.state.doc);
  }

  focus(): void {
    this.#view.focus();
    const { tr, doc } = this.#view.state;
    this.#view.dispatch(tr.setSelection(endOf(doc, -1)).scrollIntoView());
  }

  /** Puts a picture that is ready to the article's end, above the line that waits for words. */
  putPicture(address: string): void {
    const { tr, doc } = this.#view.state;
    const { caption, picture } = schema.nodes;
    // The page went after the words around it were kept, and before the picture was: its place waits for it
    const waiting = doc.children.findIndex(({ type, attrs }) => type === picture && isKept(text(attrs["address"])));
    const last = doc.lastChild?.childCount === 0 ? doc.lastChild.nodeSize : 0;
    // A step back would leave the place without its picture
    if (waiting >= 0)
      tr.setNodeAttribute(doc.resolve(0).posAtIndex(waiting), "address", address).setMeta("addToHistory", false);
    else tr.insert(doc.content.size - last, picture.create({ address }, caption.create()));
    this.#view.dispatch(tr);
  }

  /** Settles when all pictures stand in the article. */
  settle(): Promise<void> {
    return this.#pictures.settle();
  }
}

function markPicture(
  { state, dispatch }: EditorView,
  _: number,
  { type }: Node,
  at: number,
  { target }: MouseEvent,
): boolean {
  const isPressed = type === schema.nodes.picture && target instanceof HTMLImageElement;
  if (isPressed) dispatch(state.tr.setSelection(NodeSelection.create(state.doc, at)));
  return isPressed;
}

/** How far bars cover the text at each edge: browsers know it from the styles, the package doesn't. */
function barsOver(holder: Element) {
  const styles = () => getComputedStyle(scrollerOf(holder));
  return {
    left: 0,
    right: 0,
    get top() {
      return Number.parseFloat(styles().scrollPaddingTop);
    },
    get bottom() {
      return Number.parseFloat(styles().scrollPaddingBottom);
    },
  };
}

/** Once a new part stands above the caret's line, Chromium would still type where that line was, unless the caret is put there again. */
function placeCaret(view: EditorView): void {
  const caret = getSelection();
  if (view.hasFocus() && caret?.isCollapsed) caret.collapse(caret.focusNode, caret.focusOffset);
}

type Deed = "types" | "writes over" | "deletes" | "other";

function deedOf(transaction: Transaction): Deed | undefined {
  if (!transaction.docChanged || transaction.getMeta("addToHistory") === false) return undefined;
  // One word, whatever stood there until it was chosen
  if (transaction.getMeta("composition") !== undefined) return "types";
  const [step, ...others] = transaction.steps;
  const isPasted = transaction.getMeta("paste") === true;
  if (isPasted || others.length > 0 || !(step instanceof ReplaceStep)) return "other";
  const { from, to, slice } = step;
  if (from === to && slice.content.firstChild?.isText) return "types";
  if (from < to && slice.content.textBetween(0, slice.content.size).length === 1) return "writes over";
  return to - from === 1 && slice.size === 0 ? "deletes" : "other";
}

/** Whoever wants to go on writing below a picture can. */
const endsWithWords = new Plugin({
  appendTransaction: (_, __, { doc, tr }) =>
    doc.lastChild?.type === schema.nodes.paragraph
      ? null
      : tr.insert(doc.content.size, schema.nodes.paragraph.create()),
});
