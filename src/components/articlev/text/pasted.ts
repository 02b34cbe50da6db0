/** What is pasted or dropped into an article: words and pictures of other pages, and files. Any page can put anything there. */
import { Fragment, Slice } from "prosemirror-model";
import { AllSelection, Plugin, type EditorState } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { Scope } from "../../../base/scope";
import { text } from "../../../payloads/reading";
import { pastedMarkup } from "./pasted-markup";
import { moveParts, putParts } from "./pasted-parts";
import type { ArrivingPictures } from "./pictures";
import { isHeavy, schema, shownPicture } from "./schema";

/** The address of a picture, and nothing else. */
const PICTURE = /^https?:\/\/\S+\.(?:gif|jpe?g|png|webp)(?:\?\S*)?$/i;

export function pasting(pictures: ArrivingPictures): Plugin {
  const partsFor = (files: FileList | undefined) => [...(files ?? [])].map((file) => pictures.partFor(file));
  return new Plugin({
    props: {
      // The package would give each element its styles, of which an article needs none. It skips titles, also those in drawings
      transformPastedHTML: (markup) => markup.replace(/<(\/?)style/gi, "<$1title"),
      clipboardParser: pastedMarkup,
      // Readers would see a blank
      transformPastedText: (words) => words.replaceAll("\t", " "),
      // What is only moved in the article stays as it is
      // Who drags with a key held makes copies, which are parts of their own
      transformPasted: (slice, { dragging, state }) =>
        withoutPart(dragging ? Slice.fromJSON(schema, slice.toJSON()) : harmless(slice), state),
      transformCopied: withoutPicture,
      handlePaste: (view, { clipboardData }, pasted) => {
        const words = clipboardData?.getData("text/plain") ?? "";
        const address = clipboardData?.getData("text/html") ? undefined : PICTURE.exec(words)?.[0];
        // Word and others add a picture of the words
        const files = words ? [] : partsFor(clipboardData?.files);
        const parts = address ? [schema.nodes.picture.createAndFill({ address })] : files;
        const given = parts.length > 0 ? new Slice(Fragment.from(parts.flatMap((part) => part ?? [])), 0, 0) : pasted;
        return putParts(view, given);
      },
      handleDrop: (view, { clientX: left, clientY: top, dataTransfer }, slice, isMoved) => {
        const { selection } = view.state;
        const place = view.posAtCoords({ left, top })?.pos ?? selection.to;
        const parts = partsFor(dataTransfer?.files);
        if (parts.length > 0) view.dispatch(view.state.tr.insert(placeBelow(view, place), parts));
        if (parts.length > 0) return true;
        // A picture can be dragged without being marked
        const isMarked = isMoved && !selection.empty && selection.content().size === slice.size;
        const isThere = selection.from <= place && place <= selection.to;
        return isMarked && (isThere || moveParts(view, slice, place));
      },
    },
  });
}

/** What the package can't read, the browser itself would put into the page, with all that other pages want there. */
export function refuseUnread(holder: HTMLElement, view: EditorView, scope: Scope): void {
  for (const act of ["paste", "drop"] as const)
    scope.listen(holder, act, (event) => {
      if (event.defaultPrevented || event.target instanceof HTMLInputElement) return;
      event.preventDefault();
      // Beside the text nothing takes the place of what is marked in it
      if (act === "drop" && !view.dom.contains(event.target as Element)) return;
      const given = event instanceof DragEvent ? event.dataTransfer : event.clipboardData;
      view.pasteText(given?.getData("text/plain") ?? "");
    });
}

/**
 * What is pasted, without what any page could say in the editor's own name. Of what no article needs, such as a whole one around its parts, only the words
 * are left.
 */
function harmless({ content, openStart, openEnd }: Slice): Slice {
  if (!isHeavy(content) && content.firstChild?.type !== schema.nodes.doc)
    return new Slice(plain(content), openStart, openEnd);
  const lines = content.textBetween(0, content.size, "\n", " ").split("\n");
  const words = lines.flatMap((line) => (line ? schema.nodes.paragraph.create(null, schema.text(line)) : []));
  return Slice.maxOpen(Fragment.from(words));
}

/** Words of a caption leave without their picture, if that wasn't marked. */
function withoutPicture(slice: Slice): Slice {
  const { paragraph, picture } = schema.nodes;
  const { content, openStart, openEnd } = slice;
  const first = content.firstChild;
  if (openStart < 2 || first?.type !== picture) return slice;
  const words = paragraph.create(null, first.child(0).content);
  return new Slice(content.replaceChild(0, words), 1, content.childCount > 1 ? openEnd : 1);
}

/** Words out of one line don't bring their heading, list or quote into another line, unless that is still empty. */
function withoutPart(slice: Slice, { selection }: EditorState): Slice {
  const isEmptyLine = selection.empty && selection.$from.parent.childCount === 0;
  let { content, openStart, openEnd } = slice;
  while (openStart > 0 && openEnd > 0 && content.childCount === 1) {
    content = content.child(0).content;
    openStart -= 1;
    openEnd -= 1;
  }
  const isLine = content.firstChild?.isInline === true && !isEmptyLine && !(selection instanceof AllSelection);
  return isLine ? new Slice(content, 0, 0) : slice;
}

/** Parts around what is pasted come with attributes that were never read. Pictures that the writer can't see stay away. */
function plain({ content: nodes }: Fragment): Fragment {
  const { heading, inset, item, list } = schema.nodes;
  return Fragment.from(
    nodes.flatMap((node) => {
      const { type, attrs } = node;
      if (type === inset && !shownPicture(text(attrs["address"]))) return [];
      const inside = plain(node.content);
      if (type === heading)
        return heading.create({ level: /^[1-6]$/.test(text(attrs["level"])) ? attrs["level"] : 2 }, inside);
      if (type === list)
        return list.create({ style: attrs["style"] === "unordered" ? "unordered" : "ordered" }, inside);
      return type === item ? item.create(null, inside) : node.isText ? node : node.copy(inside);
    }),
  );
}

/** Between two parts. */
function placeBelow({ state }: EditorView, place: number): number {
  const $place = state.doc.resolve(place);
  return $place.depth === 0 ? place : $place.after(1);
}
