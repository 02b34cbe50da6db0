/** Popups from an address: whoever answers there may say how they look, and nothing that acts. */
import { safeUrl } from "../base/safe-url";
import type { SafeHtml } from "../base/safe-html";
import { CodedError } from "../base/coded-error";
import { superXSS, type AllowList } from "./sanitise";
import type { ShadowPopupButton, ShadowPopupOptions } from "./shadow-popup";

const BOXES = "div section header footer h1 h2 h3 p span b strong i em small br ul ol li";
const ALLOWED: AllowList = {
  ...Object.fromEntries(BOXES.split(" ").map((tag) => [tag, ["class", "id"]])),
  a: ["class", "id", "href", "target"],
  img: ["class", "id", "src", "alt", "width", "height"],
};
const BUTTONS = ["button", "a"];
const ATTRIBUTES = /^(?:id|class|target|title|rel|href|aria-[a-z]+)$/i;

export function cleanTemplate(markup: string): SafeHtml {
  return superXSS(markup, ALLOWED);
}

/** Fails with "garbage" for what is no record. */
export function cleanOptions(record: unknown): ShadowPopupOptions {
  if (!isRecord(record)) throw new CodedError("garbage");
  const { title, content, template, buttons } = record;
  return {
    title: cleanTemplate(textOf(title)),
    content: cleanTemplate(textOf(content)),
    stylesheets: textsOf(record["stylesheets"]),
    fonts: textsOf(record["fonts"]),
    ...(typeof template === "string" && template && { template: cleanTemplate(template) }),
    ...(isRecord(template) && { template: { url: textOf(template["url"]) } }),
    buttons: Object.fromEntries(
      Object.entries(isRecord(buttons) ? buttons : {}).map(([key, button]) => [key, cleanButton(button)]),
    ),
  };
}

function cleanButton(button: unknown): ShadowPopupButton {
  const { type, text, attributes } = isRecord(button) ? button : {};
  const kept = Object.entries(isRecord(attributes) ? attributes : {})
    .filter(([name]) => ATTRIBUTES.test(name))
    .map(([name, value]) => [name, name.toLowerCase() === "href" ? safeUrl(textOf(value)) : textOf(value)])
    // An empty link would load the page again
    .filter(([, value]) => value !== "");
  return {
    type: BUTTONS.find((allowed) => allowed === type) ?? "button",
    text: cleanTemplate(textOf(text)),
    attributes: Object.fromEntries(kept) as Readonly<Record<string, string>>,
  };
}

function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

function textOf(value: unknown): string {
  return typeof value === "string" ? value : "";
}

function textsOf(value: unknown): readonly string[] {
  return Array.isArray(value) ? value.filter((entry) => typeof entry === "string") : [];
}
