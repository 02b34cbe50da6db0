/** The sanitiser and the reader of plain text within reach of `sanitise.test.ts`. */
import { decodeEntities } from "../../src/base/html-preview";
import { clearStringXss, superXSS, type AllowList } from "../../src/ui/sanitise";

export interface SanitisePage {
  clean: (text: string, allowed?: AllowList) => string;
  clear: (text: string) => string;
  plain: (text: string) => string;
}

const page: SanitisePage = {
  clean: (text, allowed) => superXSS(text, allowed).toString(),
  clear: (text) => clearStringXss(text).toString(),
  plain: decodeEntities,
};
Object.assign(window, page);
