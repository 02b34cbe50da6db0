/**
 * Windows, dialogs, menus, popovers and notes: what screens hand over and what they get back. Screens find all of them in
 * `screen.widgets`. Words are `Content`: plain text is escaped, markup has to be `SafeHtml` or a template.
 */
import type { SafeHtml } from "../base/safe-html";
import type { Translate } from "../localization/texts";
import type { ButtonKind } from "./button";
import type { Content } from "./html";
import type { IconName } from "./icon-names";
import type { Side } from "./placement";

export interface Widgets {
  /** Settles when a window can be opened. Fails when the code for it doesn't come. */
  prepare(): Promise<void>;
  /** A window of the page, after `prepare`. Most screens get theirs from the frame by having a member `wnd`. */
  wnd(descriptor: WindowDescriptor): Wnd;
  dialog(options: DialogOptions): Dialog;
  /** A question to wait for: true for the first button, false for every other way out. */
  ask(
    question: Content,
    options?: Pick<DialogOptions, "header" | "btn1text" | "btn2text" | "btn1kind">,
  ): Promise<boolean>;
  /** Closes what stands on top, unless the browser's history knows it. Answers whether it did. */
  stepOut(): boolean;
  /** Closes all that `dialog` and `ask` have asked, without an answer. */
  closeQuestions(): void;
  menuDialog(options: MenuOptions): Menu;
  /** What the touch layout shows in place of a popover. */
  tooltipMobileDialog(options: { html: Content; label?: string; clbk?(element: HTMLElement): void }): Dialog;
  /** A small page at an element: a profile, a list. */
  tooltip(options: PopoverOptions): Popover;
  /** A note at the page's edge that goes by itself. Answers the function that takes it away. */
  sitemessage(message: string | SafeHtml, options?: ToastOptions): () => void;
  /** The short animated mark after something succeeded. */
  successCheck(options?: { el?: HTMLElement }): void;
  /** The spinner over the whole page. It goes by itself after 7 s, unless `noremove`. */
  globalpreloader(show: boolean, dark?: boolean, noremove?: boolean): void;
  /** The thin bar at the page's top; 0 and 100 finish it. */
  topPreloader2(percent: number, text?: string): void;
}

export interface WindowDescriptor {
  /** The body. A window without content draws nothing and never reports. */
  content?: Content;
  /** Where the window is put; else among the page's other windows. */
  el?: HTMLElement;
  header?: Content;
  /** The accessible name of a window without a header; else the first heading in it. */
  label?: string;
  /** Extra class of the inner panel. */
  type?: string;
  /** `normalizedmobile`: a sheet in the touch layout. `withoutButtons`. `fromtop`, `maxheight`, `by-content`, `wnd-full`: see the kit. */
  class?: string;
  leftbg?: Content;
  buttons?: Readonly<Record<string, WindowButton>>;
  noButtons?: boolean;
  noCloseButton?: boolean;
  /** Buttons to minimize, close and restore in place of the round cross. */
  allowHide?: boolean;
  minimizeOnBgClick?: boolean;
  /** A press beside the panel does nothing. */
  noCloseBack?: boolean;
  showbetter?: boolean;
  /** A small window that does not lock the page and survives its changes. */
  pip?: boolean;
  /** The browser's history closes it on the way back. */
  hasPlace?: boolean;
  /** The page behind keeps scrolling. */
  nooverflow?: boolean;
  /** A sheet reports at once, not after it has arrived. */
  fastClbk?: boolean;
  /** Pulled upward to close. */
  reversePrlx?: boolean;
  /** Which part answers to pulling; else the whole panel. */
  parallaxselector?: string;
  /** Parts that keep their scroll position in `redraw`. */
  scrollers?: string;
  /** Prepares the window; `clbk` follows once it has settled. */
  postRender?(element: HTMLElement, wnd: Wnd): void | Promise<void>;
  clbk?(wnd: Wnd, element: HTMLElement): void;
  /** Runs on every close; `closecross` only when the person closed it, `onclose` as the very last. */
  close?(element: HTMLElement, wnd: Wnd): void;
  closecross?(element: HTMLElement, wnd: Wnd): void;
  onclose?(): void;
  /** Picture in picture: back to the full view, after the small window has closed. */
  expand?(): void;
  /** Runs after `redraw`. */
  success?(element: HTMLElement, wnd: Wnd): void;
}

export interface WindowButton {
  html?: Content;
  /** `strong` for the one main button, `accent` where coins leave the wallet. */
  kind?: ButtonKind;
  class?: string;
  /** The window stays open unless this closes it. While a promise is open the button shows it and takes no press. */
  fn?(element: HTMLElement, wnd: Wnd): unknown;
  action?: "close" | "hide" | "show" | "expand";
}

/** Why something closed: "auto" when the address no longer names it, else whatever its owner says. */
export type CloseKey = string;

export interface Wnd {
  /** Built at once, in the page from the next frame on; absent once the window has closed. */
  readonly el: HTMLElement | undefined;
  /** Closed windows have none. `byPerson` also runs `closecross`. */
  readonly close: ((byPerson?: boolean, key?: CloseKey) => void) | undefined;
  readonly independent: boolean;
  minimizeOnBgClick: boolean;
  /** The owner's part of closing; set after construction. */
  essenseDestroy: ((key: CloseKey | undefined) => void) | undefined;
  find<Found extends Element = HTMLElement>(selector: string): Found[];
  hide(): void;
  show(): void;
  redraw(): void;
  buttonState(key: string, enabled: boolean | (() => boolean)): void;
}

export interface DialogOptions {
  header?: Content;
  html?: Content;
  btn1text?: Content;
  btn2text?: Content;
  /** `danger` and `accent` also keep Enter from taking the first button at once. */
  btn1kind?: ButtonKind;
  /** With `wrap` the first two decide: a true answer, also promised, closes the dialog; anything else keeps it open. */
  success?(dialog: Dialog): unknown;
  fail?(dialog: Dialog): unknown;
  close?(dialog: Dialog): unknown;
  wrap?: boolean;
  clbk?(element: HTMLElement, dialog: Dialog): void;
  render?(element: HTMLElement): void;
  destroy?(dialog: Dialog): void;
  onDestroy?(): void;
  /** `one`: only the first button, where there is nothing to decline. */
  class?: string;
  /** The post composer's poll editor. Whoever asks for it imports `kit/fields.css`. */
  poll?: boolean;
  /** Label of a tick that starts set; its state is `dialog.nomoreask`. */
  nomoreask?: Content;
  /** A dialog that was declined under this id never shows again. */
  id?: string;
  /** Locks the page behind. */
  removescroll?: boolean;
}

export interface Menu {
  readonly el: HTMLElement | undefined;
  destroy(): void;
}

export interface Dialog {
  /** Absent when a remembered dialog was not shown. */
  readonly el: HTMLElement | undefined;
  readonly nomoreask: boolean;
  destroy(): void;
  replacehtml(html: Content): void;
}

export interface MenuOptions {
  header?: Content;
  items: readonly MenuItem[];
  /** Wide pages show the menu at this element; without one it stands in the middle. */
  anchor?: Element;
}

export interface MenuItem {
  text: Content;
  icon?: IconName;
  /** `itemmain` for the main one, `menu-danger` for what cannot be undone. */
  class?: string;
  /** What is chosen now. */
  present?: boolean;
  /** The menu stays until `done` is called. Without an action the item only closes it. */
  action?(done: () => void): unknown;
  /** Takes files that are dropped on the item, which closes the menu. */
  drop?(files: readonly File[]): void;
}

export interface PopoverOptions {
  el: HTMLElement;
  content: Content;
  event?: "click" | "mouseenter";
  position?: Side;
  /** Shows it at once; without it the first click or the pointer does. */
  open?: boolean;
  clbk?(popover: { el: HTMLElement }): void;
  destroy?(): void;
}

export interface Popover {
  /** The popover's element while it is shown. */
  el(): HTMLElement | undefined;
  close(): void;
}

export interface ToastOptions {
  /** Milliseconds, 5000 unless told otherwise; "inf" stays until it is taken away. */
  delay?: number | "inf";
  /** Runs when the note goes. */
  func?(): void;
  /** Its button also takes the note away. */
  action?: { text: string; do?(): unknown };
  class?: string;
}

/** What the widgets ask of the page that they stand in. */
export interface WidgetHost {
  /** Where windows go; dialogs, menus and notes go to the body. */
  readonly windows: HTMLElement;
  /** The page's own place for the spinner over everything. */
  readonly preloader: HTMLElement;
  /** The touch layout is on; read at every use, because it changes. */
  readonly touch: () => boolean;
  readonly scroll: { offScroll(): boolean; onScroll(): void };
  readonly bars: { set(layer: string, mode: "sheet" | "gallery" | undefined): void };
  readonly e: Translate;
  readonly storage: Pick<Storage, "getItem" | "setItem">;
}
