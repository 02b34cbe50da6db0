/**
 * Pictures on their way into the article: files that are still being made small, and those of other pages, which become its own.
 * Until then the part has the address that the picture came with.
 */
import { Fragment, Slice, type Node } from "prosemirror-model";
import { Plugin, type Transaction } from "prosemirror-state";
import { ReplaceAroundStep } from "prosemirror-transform";
import type { EditorView } from "prosemirror-view";
import { PageFile } from "../../../base/page-file";
import { allowedPicture } from "../../../cards/allowed-picture";
import { record, text } from "../../../payloads/reading";
import { takePicture } from "../../../ui/picture-conversion";
import { BOX, ELSEWHERE } from "../chosen-pictures";
import type { TextHost } from "./article-text";
import { holdLine } from "./picture-view";
import { schema } from "./schema";

const { picture, paragraph } = schema.nodes;

export class ArrivingPictures {
  readonly #host: TextHost;
  readonly #files = new Map<string, File>();
  readonly #arriving = new Map<string, Promise<void>>();
  /** By the address that it came with: its own one, or nothing if it can't be had. */
  readonly #arrived = new Map<string, string>();
  /** The writer knows that some can't be had. */
  #isTold = false;
  /** Own addresses. A picture may be long, so it isn't looked at twice. */
  readonly #own = new Set<string>();

  constructor(host: TextHost) {
    this.#host = host;
  }

  /** Answers the part for a file that somebody has chosen. */
  partFor(file: File): Node {
    const address = URL.createObjectURL(file);
    this.#files.set(address, file);
    return picture.createAndFill({ address }) as Node;
  }

  /** Pictures in drafts and posts are ready. */
  know(document: Node): void {
    // Those of the last article keep nobody waiting
    this.#arriving.clear();
    for (const { node } of picturesIn(document)) if (!isForeign(addressOf(node))) this.#own.add(addressOf(node));
  }

  /** Settles when all of them have arrived, or can't. */
  async settle(): Promise<void> {
    while (this.#arriving.size > 0) await Promise.all(this.#arriving.values());
  }

  get plugin(): Plugin {
    return new Plugin({
      view: (view) => ({ update: () => this.#look(view) }),
      // Also for one that comes back with a step back or forth
      appendTransaction: (_, before, { doc, tr }) => {
        if (before.doc === doc && this.#arrived.size === 0) return null;
        for (const { node, place } of picturesIn(doc).toReversed()) {
          const address = isOpened(node) ? undefined : this.#arrived.get(addressOf(node));
          if (address) tr.setNodeAttribute(place, "address", address);
          else if (address === "") leaveCaption(tr, node, place);
        }
        return tr.docChanged ? tr.setMeta("addToHistory", false) : null;
      },
    });
  }

  #look(view: EditorView): void {
    for (const { node } of picturesIn(view.state.doc)) {
      const address = addressOf(node);
      if (isOpened(node) || this.#own.has(address) || this.#arriving.has(address)) continue;
      if (/^https?:/i.test(address) && !isForeign(address)) this.#own.add(address);
      else this.#arriving.set(address, this.#bring(address, view));
    }
  }

  async #bring(address: string, view: EditorView): Promise<void> {
    const file = this.#files.get(address);
    const own = await this.#take(address, file).catch(() => {
      // Office programs name files that no page can read
      const name = file?.name ?? /^file:.*?([^/\\]+)$/i.exec(address)?.[1];
      if (file || !this.#isTold) this.#host.refusePicture(name);
      this.#isTold ||= !file;
      return "";
    });
    this.#own.add(own);
    // One that is small already comes as it was
    if (own !== address) this.#arrived.set(address, own);
    this.#arriving.delete(address);
    if (this.#arriving.size === 0) this.#isTold = false;
    if (!view.isDestroyed) holdLine(view, () => view.dispatch(view.state.tr));
    if (file) URL.revokeObjectURL(address);
  }

  async #take(address: string, file: File | undefined): Promise<string> {
    if (!address.startsWith("data:")) return this.#host.takePicture(file ?? new PageFile([address], ELSEWHERE));
    // The draft has it already
    const { data } = await takePicture(address, BOX);
    return data;
  }
}

/** Other clients may show pictures from anywhere. */
function isOpened({ attrs }: Node): boolean {
  return record(attrs["more"])["file"] !== undefined;
}

/** Readers wouldn't see a picture that stays there. */
export function isForeign(address: string): boolean {
  return /^https?:/i.test(address) && !allowedPicture(address);
}

/** What was written below a picture stays without it, and so does the caret there. */
function leaveCaption(tr: Transaction, { nodeSize, textContent }: Node, place: number): void {
  const end = place + nodeSize;
  const { from } = tr.selection;
  const line = new Slice(Fragment.from(paragraph.create()), 0, 0);
  if (textContent || (place < from && from < end))
    tr.step(new ReplaceAroundStep(place, end, place + 2, end - 2, line, 1));
  else tr.delete(place, end);
}

function picturesIn(document: Node): readonly { readonly node: Node; readonly place: number }[] {
  const found: { readonly node: Node; readonly place: number }[] = [];
  document.forEach((node, place) => {
    if (node.type === picture) found.push({ node, place });
  });
  return found;
}

function addressOf({ attrs }: Node): string {
  return text(attrs["address"]);
}
