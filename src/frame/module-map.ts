/** How the table of all screens is written. The table itself is `src/app/module-map.ts`. */
import type { Piece } from "../localization/pieces";
import type { OpeningRecord } from "./load-record";
import type { ScreenModule } from "./module";
import type { ElementKey } from "./page-elements";
import type { ScreenId } from "./screen-ids";

export interface ModuleEntry {
  readonly id: ScreenId;
  /** The path that opens the screen; public, because people share links. */
  readonly href: string;
  readonly load: () => Promise<{ readonly default: ScreenModule }>;
  /** Which texts it needs beside those that the page starts with; "start" when it needs no others. */
  readonly texts: Piece;
  readonly add: Insertion | ((record: OpeningRecord) => Insertion);
  /** Opens for visitors; all others need somebody signed in. */
  readonly anonimus?: boolean;
  /** Where people go who may not open it: `auth` for visitors, `validate` for those whose account isn't ready. */
  readonly redirect?: { readonly auth?: string; readonly validate?: string };
  /** Always on the page; opened before the first screen. */
  readonly now?: boolean;
  /** Only other screens open it, as a part of theirs: its path leads nowhere. */
  readonly isPart?: boolean;
  /** With `now`: the first screen does not wait for it. */
  readonly dontwait?: boolean;
  /** With `now`: it opens after the first screen, or earlier if that takes long. */
  readonly afterwards?: boolean;
  /** Restarted when somebody signs in or out. */
  readonly reload?: boolean;
  /** Restarted when the layout changes between touch and wide. */
  readonly viewchangereload?: boolean;
  /** Shows its template `preshell` on phones until the data is there. */
  readonly preshell?: boolean;
  /** The menu's search offers it. */
  readonly insearch?: boolean;
  /** Browsers never hand it over to the desktop application. */
  readonly electronDontOpen?: boolean | (() => boolean);
  /** A change of parameters always opens it anew. */
  readonly exhandler?: boolean;
}

export type Insertion = { readonly el: ElementKey } | { readonly insert: "wnd" | "tooltip" };
export type ModuleMap = Readonly<Record<ScreenId, ModuleEntry>>;
