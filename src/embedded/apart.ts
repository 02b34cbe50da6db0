/**
 * Closes the doors between this page and the device, before any other module of the frame runs. A stranger's page may stand on the same site, and
 * then the browser would hand over all that the application keeps there: keys, records, the queue.
 */

/** To read them fails, as where the person has forbidden them: everything copes with that, and goes on in memory. */
const STORAGES = ["localStorage", "sessionStorage"] as const;
/** These look as in browsers that lack them. By some of them tabs could also talk to each other. */
const MISSING = ["indexedDB", "caches", "cookieStore", "BroadcastChannel", "SharedWorker", "Notification"] as const;
const MISSING_OF_BROWSER = ["locks", "serviceWorker", "storage", "credentials"] as const;

function close(owner: object, name: string, door: PropertyDescriptor): void {
  Object.defineProperty(owner, name, { configurable: false, ...door });
}

function refuse(): never {
  throw new DOMException("Nothing is kept in a frame", "SecurityError");
}

function standApart(): boolean {
  try {
    for (const name of STORAGES) close(window, name, { get: refuse });
    for (const name of MISSING) close(window, name, { value: undefined });
    for (const name of MISSING_OF_BROWSER) close(navigator, name, { value: undefined });
    close(document, "cookie", { get: () => "", set: () => {} });
    return true;
  } catch {
    return false;
  }
}

/** False if a door couldn't be closed. Then the frame shows nothing. */
export const isApart = standApart();
