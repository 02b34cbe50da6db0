/**
 * Scripts and styles of other makers that lie beside the application, such as the chat. They are loaded when they are first
 * needed, each only once. Our own code comes with `import()`.
 */
import { CodedError } from "../base/coded-error";
import { waitPromise } from "../base/wait";

/** Milliseconds after which nobody waits any longer. The file may still arrive for the next one who asks. */
const PATIENCE = 60_000;

/**
 * These files keep their names, and browsers keep old copies. So a new version is only fetched with a new number here.
 */
const SCRIPTS = "v=120";
const STYLES = "v=118";

const files = new Map<string, Promise<void>>();

/** Settles when the script has run; fails with "notloaded" or "timeout". */
export function importScript(path: string): Promise<void> {
  return load(path, SCRIPTS, (address) => {
    const script = document.createElement("script");
    script.src = address;
    document.head.append(script);
    return script;
  });
}

/** One after another, because each may need those before it. */
export async function importScripts(paths: readonly string[]): Promise<void> {
  for (const path of paths) await importScript(path);
}

export function importCss(path: string): Promise<void> {
  return load(path, STYLES, (address) => {
    const link = document.createElement("link");
    link.rel = "stylesheet";
    link.href = address;
    document.body.append(link);
    return link;
  });
}

function load(path: string, version: string, add: (address: string) => HTMLElement): Promise<void> {
  const address = path.includes("v=") ? path : `${path}${path.includes("?") ? "&" : "?"}${version}`;
  let file = files.get(address);
  if (!file) {
    file = new Promise((resolve, reject) => {
      const element = add(address);
      element.addEventListener("load", () => resolve());
      element.addEventListener("error", () => {
        element.remove();
        files.delete(address);
        reject(new CodedError("notloaded"));
      });
    });
    files.set(address, file);
  }
  return Promise.race([file, waitPromise(PATIENCE).then(() => Promise.reject(new CodedError("timeout")))]);
}
