/** The last browsers for Windows 7 and for phones of 2017 lack a few functions that everything here uses; without them they show an empty page. */

/** Functions of lists that answer a changed copy, each with the older one that changes the list itself. */
const ON_COPIES = { toSorted: "sort", toReversed: "reverse", toSpliced: "splice" } as const;

/** Has to be called before anything else runs. */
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
  for (const [name, older] of Object.entries(ON_COPIES))
    give(Array.prototype, name, function (this: readonly unknown[], ...how: unknown[]) {
      const copy = [...this];
      Reflect.apply(copy[older], copy, how);
      return copy;
    });
  give(Array.prototype, "with", function (this: readonly unknown[], place: number, value: unknown) {
    const copy = [...this];
    copy[place < 0 ? place + copy.length : place] = value;
    return copy;
  });
}

function give(owner: object, name: string, value: unknown): void {
  if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true });
}
