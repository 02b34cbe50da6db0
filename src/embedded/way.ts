/** The link under everything that the frame shows. */
import type { Application } from "../frame/application";
import type { Family } from "../localization/pieces";
import { html, type Template } from "../ui/html";
import logo from "../ui/logo.svg?url";

/** Only the family of texts that has this link's: all others would weigh more than the post. */
const TEXTS = import.meta.glob<Family>("../localization/*/interface/share.ts", { import: "texts" });

let words = "";

export async function learnWords({ localization, meta }: Pick<Application, "localization" | "meta">): Promise<void> {
  const { key } = localization;
  words = meta.displayName;
  const texts = await TEXTS[`../localization/${key}/interface/share.ts`]?.();
  const { goOn } = texts?.(meta.displayName) ?? {};
  if (typeof goOn === "string") words = goOn;
}

export function wayToSite(href: string): Template {
  return html`<a class="embed-way" href="${href}"><img src="${logo}" alt="" width="24" height="24" />${words}</a>`;
}
