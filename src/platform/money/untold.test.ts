import { expect, test, vi } from "vitest";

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
