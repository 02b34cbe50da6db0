import { beforeEach, expect, test, vi } from "vitest";

beforeEach(() => {
  vi.resetModules();
});

test("what an earlier version has kept with the tab is found once, beside what the device keeps", async () => {
  const places = [{ "untold many me": '[["old",1]]' }, { "untold many me": '[["new",2]]' }].map((texts) => {
    const stored = new Map<string, string>(Object.entries(texts));
    return {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, text: string) => void stored.set(key, text),
      removeItem: (key: string) => void stored.delete(key),
    };
  });
  vi.stubGlobal("sessionStorage", places[0]);
  vi.stubGlobal("localStorage", places[1]);
  const { Untold } = await import("./untold");
  const untold = new Untold<number>("many", { user: { address: { value: "me" } } });
  expect([...untold.orders]).toEqual([
    ["old", 1],
    ["new", 2],
  ]);
  untold.remove("old");
  expect([...untold.orders.keys()]).toEqual(["new"]);
});

test("what two tabs note at the same moment is there afterwards", async () => {
  const stored: Record<string, string> = {};
  // No tab can read yet what the other one has written
  const seen = Object.create({
    getItem: (key: string) => seen[key] ?? null,
    setItem: (key: string, text: string) => void (stored[key] = text),
  }) as Record<string, string>;
  vi.stubGlobal("sessionStorage", { getItem: () => null });
  vi.stubGlobal("localStorage", seen);
  const { Untold } = await import("./untold");
  const untold = new Untold<number>("many", { user: { address: { value: "me" } } });
  untold.add("one", 1);
  untold.add("another", 2);
  Object.assign(seen, stored);
  expect(Object.fromEntries(untold.orders)).toEqual({ one: 1, another: 2 });
});
