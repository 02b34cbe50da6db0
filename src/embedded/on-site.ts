/**
 * Whatever people can do is done on the site, in a tab of its own. In the frame the page around it could have laid
 * something over the button.
 */
import type { Application } from "../frame/application";
import { joinHref, splitHref } from "../frame/href";
import { siteOf } from "../frame/links";

type App = Pick<Application, "options" | "ref">;

export function addressOnSite({ options, ref = "" }: App, href: string): string {
  const { path, parameters } = splitHref(href);
  return `${siteOf(options)}/${joinHref(path, { ...parameters, ...(ref && { ref }) })}`;
}

export function openOnSite(app: App, href: string): void {
  window.open(addressOnSite(app, href), "_blank", "noopener");
}
