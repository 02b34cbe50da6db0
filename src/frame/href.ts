/** In-app addresses: a path, which names a screen or an account, and parameters, in which screens keep their state. */
import { collectParameters, parameters as readParameters } from "../base/parameters";

export type Parameters = Readonly<Record<string, string>>;

export function splitHref(href: string): { path: string; parameters: Parameters } {
  const start = href.indexOf("?");
  if (start < 0) return { path: href, parameters: {} };
  const parameters = readParameters(href, true);
  return { path: href.slice(0, start), parameters: typeof parameters === "string" ? {} : parameters };
}

/** Parameters without a value are left out. */
export function joinHref(path: string, parameters: Parameters): string {
  return path + collectParameters(parameters);
}

/** The href with some parameters set over its own and some taken away. */
export function changeHref(href: string, set: Parameters, remove: readonly string[] = []): string {
  if (!href) return href;
  const { path, parameters } = splitHref(href);
  const left = Object.entries({ ...parameters, ...set }).filter(([name]) => !remove.includes(name));
  return joinHref(path, Object.fromEntries(left));
}
