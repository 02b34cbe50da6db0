/** A search with the whole screen for what it finds, for phones: the same options as `SearchBox`, in a window from above. */
import { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import { html, icon, type Template } from "./html";
import { SearchBox, type SearchOptions } from "./search-box";
import type { Widgets, WindowDescriptor } from "./widgets";

/** The window around the field. */
export const searchWindow = {
  class: "normalizedmobile fromtop mobsearch",
  noButtons: true,
  reversePrlx: true,
  fastClbk: true,
} as const satisfies WindowDescriptor;

export const searchHead = (e: Translate, box: SearchBox, close: () => void): Template => html`
  <div class="search-head">
    <button class="icon-button" type="button" aria-label=${e("back")} @click=${close}>${icon("arrow-left")}</button>
    ${box.el}
  </div>
`;

interface Owner {
  readonly scope: Scope;
  /** Somebody has closed it, with these words in the field. */
  left(words: string): void;
}

/** Closes once something was chosen or searched, and with its owner. Answers the box, for whoever draws into it. */
export async function searchInWindow(
  { e, widgets }: { readonly e: Translate; readonly widgets: Pick<Widgets, "wnd" | "prepare"> },
  options: SearchOptions,
  { scope: life, left }: Owner,
): Promise<SearchBox | undefined> {
  // Right after the first screen has come, a press may be quicker than the windows' code
  await widgets.prepare();
  if (life.closed) return undefined;
  const scope = new Scope();
  const close = () => wnd.close?.();
  const box = new SearchBox(e, options, scope, close);
  const wnd = widgets.wnd({
    ...searchWindow,
    label: options.label,
    content: searchHead(e, box, close),
    clbk: () => box.focus(),
    onclose: () => {
      scope.close();
      if (!life.closed) left(box.words);
    },
  });
  scope.own(life.own(close));
  return box;
}
