/** Puts templates into the page: drawn again in place, or added beside what is there. */
import { render, type Template } from "./html";

/** How content enters an element; `html` replaces what is there. */
export type Inner = "html" | "append" | "prepend" | "before" | "after" | "replaceWith";

const ends = new WeakMap<Element, Comment>();

/**
 * Makes a template the content of an element. Drawing the same template again only changes what differs, also when
 * something else has emptied the element in between.
 */
export function draw(el: Element, template: Template): void {
  let end = ends.get(el);
  if (end?.parentNode !== el) {
    end = document.createComment("");
    ends.set(el, end);
    el.replaceChildren(end);
  }
  render(template, el as HTMLElement, { renderBefore: end });
}

/** What has been put into the page. */
export interface Inserted {
  /** The element that holds it, or the new one for `replaceWith`. */
  readonly el: HTMLElement;
  /** Draws the same template with other values; elements that stay keep their focus and what was typed into them. */
  again(template: Template): void;
}

/** Adds a template as new elements. */
export function insert(el: HTMLElement, template: Template, inner: Inner): Inserted {
  if (inner === "html") {
    ends.delete(el);
    draw(el, template);
    return { el, again: (next) => draw(el, next) };
  }
  const content = document.createDocumentFragment();
  const end = document.createComment("");
  content.append(end);
  render(template, content, { renderBefore: end });
  const first = content.firstElementChild;
  el[inner](content);
  return {
    el: inner === "replaceWith" && first instanceof HTMLElement ? first : el,
    again: (next) => render(next, el, { renderBefore: end }),
  };
}

/** Empties an element, whatever filled it, and holds on to none of it. */
export function clear(el: Element): void {
  ends.delete(el);
  el.replaceChildren();
}
