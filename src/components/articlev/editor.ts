/** The editor of an article's parts, with all that can be put into one. */
import EditorJS, { type BlockAPI, type ToolConstructable } from "@editorjs/editorjs";
import Header from "@editorjs/header";
import ImageTool from "@editorjs/image";
import List from "@editorjs/list";
import type { ArticleBlock } from "../../payloads/article-document";
import { Delimiter, Film, LinkCard, PictureRow, Quote, type BlockHost } from "./blocks";
import { editorWords } from "./editor-words";
import { documentOf } from "./written-blocks";

/** `changed` hears of parts that have become others, some half a second late. */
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
            uploadByUrl: async (url: string) => ({ success: 1, file: { url } }),
          },
        },
      },
      carousel: own(PictureRow),
      linkTool: own(LinkCard),
      delimiter: own(Delimiter),
      quote: { ...own(Quote), inlineToolbar: true, shortcut: "CMD+SHIFT+O" },
      list: { class: List as unknown as ToolConstructable, inlineToolbar: true },
      embed: own(Film),
    },
    onChange: (_, changes) => {
      changed([changes].flat().map(({ detail }) => (detail as { readonly target: BlockAPI }).target));
    },
  });
}
