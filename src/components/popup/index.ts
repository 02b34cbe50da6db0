/**
 * Invitations, one by key. What was shown when, and what the person does not want to see again, is remembered on the
 * device. Each says by itself whether it may come up now; nothing in the application opens one so far.
 */
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, TemplateData } from "../../frame/screen";
import { html, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { application } from "./application";
import { isDeclined, neverAgain } from "./remembered";

declare module "../../frame/load-record" {
  interface ScreenData {
    /** `always`: also for people who didn't want to see it again. */
    popup: { key: PopupKey; always?: boolean; data?: Readonly<Record<string, unknown>> };
  }
}

export interface Popup {
  allowed(screen: Screen<"popup">): boolean;
  readonly caption?: "loc_caption";
  template(data: TemplateData<Data, "popup">): Template;
  /** Runs each time the popup is shown. */
  shown?(screen: Screen<"popup">): void;
}

interface Data {
  readonly popup: Popup;
  readonly screen: Screen<"popup">;
}

const POPUPS = {
  application,
  /** For trying out how invitations work. */
  test: { allowed: () => true, caption: "loc_caption", template: () => html`` },
} as const satisfies Readonly<Record<string, Popup>>;

export type PopupKey = keyof typeof POPUPS;

export default nModule("popup", { create: (screen) => new KeyedPopup(screen), index });

class KeyedPopup {
  readonly #screen: Screen<"popup">;
  #popup: Popup | undefined;
  #key = "";

  constructor(screen: Screen<"popup">) {
    this.#screen = screen;
  }

  getdata({ essenseData: { key, always } }: OpeningOf<"popup">): Data {
    const popup: Popup | undefined = key && POPUPS[key];
    if (!key || !popup?.allowed(this.#screen)) throw notShown();
    if (!always && isDeclined(this.#screen, key)) throw notShown();
    this.#popup = popup;
    this.#key = key;
    return { popup, screen: this.#screen };
  }

  get wnd(): WindowDescriptor {
    const { e, app } = this.#screen;
    return {
      class: `popupwnd normalizedmobile ${this.#key}`,
      label: app.meta.displayName,
      ...(this.#popup?.caption && { header: e(this.#popup.caption) }),
      buttons: {
        donotshowagain: {
          html: e("donotshowagain"),
          fn: (_, wnd) => {
            neverAgain(this.#screen, this.#key);
            wnd.close?.(true);
          },
        },
        close: { html: e("close"), action: "close" },
      },
    };
  }

  init(): void {
    this.#popup?.shown?.(this.#screen);
  }
}

function index(data: TemplateData<Data, "popup">) {
  return data.popup.template(data);
}
