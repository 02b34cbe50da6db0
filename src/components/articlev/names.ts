/**
 * What screen readers and translating browsers are told in the editor of articles: its package names neither the places
 * for words nor its buttons and menus, and guards no words.
 */
import type { Scope } from "../../base/scope";
import type { Translate } from "../../localization/texts";

/** Watches `holder`, in which parts, buttons and menus come and go. */
export function nameParts(holder: HTMLElement, e: Translate, scope: Scope): void {
  const buttons: Readonly<Record<string, string>> = {
    "convert-to": e("articleTurnInto"),
    link: e("partLink"),
    bold: e("articleBold"),
    italic: e("articleItalic"),
  };
  const name = () => {
    for (const field of holder.querySelectorAll<HTMLElement>("[contenteditable=true]:not([role])")) {
      const kind = field.matches(".ce-header") ? e("articleHeading") : e("partText");
      field.role = "textbox";
      field.ariaMultiLine = "true";
      field.ariaLabel = field.dataset["placeholder"] || kind;
      // Browsers that translate the page would change what somebody writes
      field.translate = false;
      field.classList.add("notranslate");
    }
    for (const item of holder.querySelectorAll<HTMLElement>(".ce-popover--inline [data-item-name]")) {
      const button = item.matches("button") ? item : item.querySelector("button");
      const label = buttons[item.dataset["itemName"] ?? ""];
      if (button && label && !item.querySelector(".ce-popover-item__title")) button.ariaLabel = label;
    }
    for (const menu of holder.querySelectorAll<HTMLElement>(".ce-popover--opened:not(.ce-popover--inline)"))
      nameMenu(menu);
  };
  const observer = new MutationObserver(name);
  observer.observe(holder, { subtree: true, childList: true, attributeFilter: ["class"] });
  scope.own(() => observer.disconnect());
}

/** The focus stays in its field while the arrows lead from item to item. */
function nameMenu(menu: HTMLElement): void {
  const list = menu.querySelector(".ce-popover__items");
  const field = menu.querySelector("input");
  if (!list || !field) return;
  list.id = "article-menu";
  list.role = "listbox";
  list.ariaLabel = field.placeholder;
  const items = [...list.querySelectorAll<HTMLElement>(".ce-popover-item")];
  for (const [place, item] of items.entries()) {
    item.role = "option";
    item.id ||= `article-menu-${place}`;
    item.ariaSelected = String(item.matches(".ce-popover-item--focused"));
  }
  field.role = "combobox";
  field.setAttribute("aria-controls", list.id);
  field.ariaExpanded = "true";
  field.ariaLabel = field.placeholder;
  field.setAttribute("aria-activedescendant", items.find((item) => item.ariaSelected === "true")?.id ?? "");
}
