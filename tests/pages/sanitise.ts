/** The sanitiser, the reader of plain text and what draws articles within reach of `sanitise.test.ts`. */
import { decodeEntities } from "../../src/base/html-preview";
import { articleBody } from "../../src/cards/article";
import { render } from "../../src/ui/html";
import { clearStringXss, superXSS, type AllowList } from "../../src/ui/sanitise";

export interface SanitisePage {
  clean: (text: string, allowed?: AllowList) => string;
  clear: (text: string) => string;
  plain: (text: string) => string;
  /** The words of an article, given as nodes give it. */
  article: (message: string) => string;
}

const page: SanitisePage = {
  clean: (text, allowed) => superXSS(text, allowed).toString(),
  clear: (text) => clearStringXss(text).toString(),
  plain: decodeEntities,
  article: (message) => {
    const el = document.createElement("div");
    const host = {
      e: () => "(unknown)",
      words: (text: string) => text,
      inApp: String,
      openPicture: () => {},
      film: String,
    };
    render(articleBody(message, host as unknown as Parameters<typeof articleBody>[1]), el);
    return el.innerText.replace(/\s+/g, " ").trim();
  },
};
Object.assign(window, page);
