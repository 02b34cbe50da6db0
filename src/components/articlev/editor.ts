/** The editor of an article's parts, with all that can be put into one. */
import { PageFile } from "../../base/page-file";
import EditorJS, {
  type BlockAPI,
  type HTMLPasteEvent,
  type ToolboxConfig,
  type ToolConstructable,
} from "@editorjs/editorjs";
import Header from "@editorjs/header";
import ImageTool from "@editorjs/image";
import List from "@editorjs/list";
import { fetchFile } from "../../page/requests";
import type { ArticleBlock } from "../../payloads/article-document";
import { allowedPicture } from "../../cards/allowed-picture";
import { Delimiter, Film, LinkCard, PictureRow, Quote, type BlockHost } from "./blocks";
import { editorWords } from "./editor-words";
import { documentOf } from "./written-blocks";

type ListItems = ReturnType<List["pasteHandler"]>["items"];

/** Lists with bullets or numbers. The package has more kinds, which readers don't see. */
class PlainList extends List {
  static override get toolbox(): ToolboxConfig {
    return [super.toolbox].flat().slice(0, 2);
  }

  override renderSettings() {
    return super.renderSettings().slice(0, 2);
  }

  /** The package would write the words of a list in an item twice, and leave out lists that stand between the items. */
  override onPaste({ detail: { data } }: HTMLPasteEvent): void {
    const items = itemsOf(data.matches("li") ? [data] : data.children);
    const style = data.matches("ol") ? "ordered" : "unordered";
    // With its style the package draws the list, so that comes last
    const meta = style === "ordered" ? { start: 1, counterType: "numeric" } : {};
    Object.assign(this, { data: { style, meta, items }, listStyle: style });
  }
}

function itemsOf(elements: Iterable<Element>): ListItems {
  const items: ListItems = [];
  for (const element of elements) {
    if (element.matches("ul, ol")) {
      (items.at(-1)?.items ?? items).push(...itemsOf(element.children));
      continue;
    }
    const lists = [...element.querySelectorAll(":scope > ul, :scope > ol")];
    for (const list of lists) list.remove();
    items.push({ content: element.innerHTML, meta: {}, items: itemsOf(lists.flatMap((list) => [...list.children])) });
  }
  return items;
}

/** `changed` gets the parts that have changed, some of them half a second late. */
export function openEditor(
  el: HTMLElement,
  blocks: readonly ArticleBlock[],
  host: BlockHost,
  changed: (parts: readonly BlockAPI[]) => void,
): EditorJS {
  const own = (tool: unknown) => ({ class: tool as ToolConstructable, config: { host } });
  return new EditorJS({
    holder: el,
    placeholder: host.e("art_placeholder"),
    data: documentOf(blocks),
    minHeight: 120,
    i18n: editorWords(host.e),
    tools: {
      header: {
        class: Header as unknown as ToolConstructable,
        config: { levels: [2, 3, 4], defaultLevel: 2 },
        shortcut: "CMD+SHIFT+H",
      },
      image: {
        class: ImageTool as unknown as ToolConstructable,
        config: {
          uploader: {
            uploadByFile: async (file: File) => ({ success: 1, file: { url: await host.takePicture(file) } }),
            uploadByUrl: async (url: string) => ({ success: 1, file: { url: await pictureFrom(url, host) } }),
          },
        },
      },
      carousel: own(PictureRow),
      linkTool: own(LinkCard),
      delimiter: own(Delimiter),
      quote: { ...own(Quote), inlineToolbar: true, shortcut: "CMD+SHIFT+O" },
      list: { class: PlainList as unknown as ToolConstructable, inlineToolbar: true },
      embed: own(Film),
    },
    onChange: (_, changes) => {
      changed([changes].flat().map(({ detail }) => (detail as { readonly target: BlockAPI }).target));
    },
  });
}

/**
 * A picture that was copied from another page. If posts can't show its address, it is fetched and becomes one of the
 * article's own; if that fails, the editor says so.
 */
async function pictureFrom(address: string, { takePicture }: BlockHost): Promise<string> {
  if (/^https?:/i.test(address) && allowedPicture(address)) return address;
  const picture = await fetchFile(address);
  return takePicture(new PageFile([picture], "pasted", { type: picture.type }));
}
