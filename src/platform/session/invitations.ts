/**
 * Whoever reads in a browser is invited to the application for their device: in a bar at the page's lower edge, once in a visit, and not before
 * the time is over that they have asked for.
 */
import { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import { siteOf } from "../../frame/links";
import { isTablet } from "../../page/device";
import { isios } from "../../page/system";
import { html } from "../../ui/html";
import { ShadowPopup } from "../../ui/shadow-popup";
import usualStyles from "../../ui/shadow-popup-styles.css?inline";
import { quietMoment } from "./quiet-moment";

interface Device {
  /** A phone or a tablet. */
  readonly isTouch: boolean;
  readonly isApple: boolean;
  /** The page that stands. */
  readonly page: string | undefined;
  /** When each may come again, in milliseconds since 1970. */
  readonly stored: (key: Invitation) => string | null;
}

type Invitation = "android-app" | "desktop-app";

/** Days. */
const LATER = 21;
const ACCEPTED = 365;
/** Milliseconds that a press may take. */
const PRESS = 1000;
const FIELDS = "input, textarea, [contenteditable='true']";
/** Above the phone's bar, with no shadow on it, and below all windows. On a phone it leaves the screen to what is being read. */
const STYLES = `
  .popup { inset-block-end: var(--bottom-bar, 0px); z-index: calc(var(--z-window) - 1); clip-path: inset(-3rem 0 0); }
  h2 { margin: 0; font: inherit; }
  @media (width < 768px) {
    .popup { padding-block: var(--space-2); }
    .holder { gap: var(--space-1) }
    .header { flex-basis: 100%; font: 600 0.875rem/1.3 var(--font); }
  }
  @media print { .popup { display: none } }
`;
const TEXTS = {
  "android-app": ["androidPopupTitle", "androidPopupDisagree", "androidPopupAgree"],
  "desktop-app": ["desktopPopupTitle", "desktopPopupDisagree", "desktopPopupAgree"],
} as const;

export function invitationFor({ isApple, isTouch, page, stored }: Device, now = Date.now()): Invitation | undefined {
  const key = isTouch ? "android-app" : "desktop-app";
  // There is none for an iPhone, and who reads about boosts has something else in mind
  if (isTouch ? isApple : page === "boost") return undefined;
  return now > Number(stored(key) ?? 0) ? key : undefined;
}

export async function invite(app: Application): Promise<void> {
  const { deviceStorage, localization, meta, nav, options } = app;
  await quietMoment();
  const key = invitationFor({
    isTouch: isTablet(),
    isApple: isios(),
    page: nav.current?.map.id,
    stored: (name) => deviceStorage.getItem(name),
  });
  const store = meta.applications?.ui?.["android"]?.href;
  const href = key === "android-app" ? store : `${siteOf(options)}/applications`;
  if (!key || !href) return;
  await localization.more("interface");
  const [title, later, agree] = TEXTS[key];
  const { e } = localization;
  const scope = new Scope();
  const answer = (days: number) => () => {
    const again = new Date();
    again.setDate(again.getDate() + days);
    deviceStorage.setItem(key, String(again.getTime()));
    scope.close();
    popup.hide();
  };
  const popup = new ShadowPopup({
    title: html`<h2>${e(title)}</h2>`,
    stylesheets: [usualStyles, STYLES],
    shadowParent: Object.assign(document.createElement("div"), { className: "app-invitation" }),
    buttons: {
      later: { text: e(later), attributes: { class: "btn-secondary" }, actions: { click: answer(LATER) } },
      get: {
        type: "a",
        text: e(agree),
        attributes: { class: "btn-primary", href, target: "_blank", rel: "noopener" },
        actions: { click: answer(ACCEPTED) },
      },
    },
    // Building took a moment
    appear: () => !document.activeElement?.matches(FIELDS),
    onTransitionEnd: ({ popup: bar }) => keepClear(bar),
  });
  giveWay(popup, scope);
}

/** What people reach by key doesn't lie behind it. */
function keepClear(bar: HTMLElement | undefined): void {
  const height = bar?.classList.contains("visible") ? bar.offsetHeight : 0;
  const { style } = document.documentElement;
  style.scrollPaddingBlockEnd = height > 0 ? `calc(var(--bottom-bar) + ${height}px)` : "";
}

/** It never lies over what somebody writes. */
function giveWay(popup: ShadowPopup, scope: Scope): void {
  const hide = ({ target }: Event) => {
    if (!(target instanceof Element && target.matches(FIELDS))) return;
    popup.hide();
    // It needs a moment to go. Until then the line that somebody writes would stay behind the keyboard
    keepClear(undefined);
  };
  scope.listen(document, "focusin", hide);
  scope.listen(document, "input", hide);
  scope.listen(document, "focusout", () => {
    // Whoever leaves a field to press a button would meet it there
    void waitPromise(PRESS)
      .then(quietMoment)
      .then(() => {
        if (!scope.closed && !document.activeElement?.matches(FIELDS)) popup.show();
      });
  });
}
