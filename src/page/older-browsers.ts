/** The last browsers for Windows 7 and for phones of 2017 lack a few functions that everything here uses; without them they show an empty page. */

/** Functions of lists that answer a changed copy, each with the older one that changes the list itself. */
const ON_COPIES = { toSorted: "sort", toReversed: "reverse", toSpliced: "splice" } as const;
/** Lists of bytes have the same functions, and nothing can be signed without them. */
const LISTS = [Array.prototype, Object.getPrototypeOf(Uint8Array.prototype) as object];

/** Has to be called before the application starts. */
export function helpOlderBrowsers(): void {
  give(URL, "canParse", (...address: ConstructorParameters<typeof URL>) => {
    try {
      return Boolean(new URL(...address));
    } catch {
      return false;
    }
  });
  give(Element.prototype, "checkVisibility", function (this: Element) {
    return this.getClientRects().length > 0;
  });
  for (const lists of LISTS) {
    for (const [name, older] of Object.entries(ON_COPIES))
      give(lists, name, function (this: readonly unknown[], ...how: unknown[]) {
        const copy = this.slice();
        Reflect.apply(copy[older], copy, how);
        return copy;
      });
    give(lists, "with", function (this: readonly unknown[], place: number, value: unknown) {
      const copy = this.slice();
      copy[place < 0 ? place + copy.length : place] = value;
      return copy;
    });
  }
}

function give(owner: object, name: string, value: unknown): void {
  if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true });
}
