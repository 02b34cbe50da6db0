import { expect, test } from "vitest";
import { onDemand } from "./on-demand";

class Tags {
  readonly #known = ["bread"];
  find = (text: string) => Promise.resolve(this.#known.filter((tag) => tag.startsWith(text)));
  async add(tag: string) {
    this.#known.push(tag);
  }
  clear() {
    this.#known.length = 0;
  }
}

test("a service is loaded by its first call, once, and not by being handed around or cleared", async () => {
  let loads = 0;
  const load = async () => {
    if (++loads === 1) throw new Error("no network");
    return new Tags();
  };
  const tags = await Promise.resolve(onDemand(load));
  tags.clear();
  expect(loads).toBe(0);
  await expect(tags.find("b")).rejects.toMatchObject({ code: "notloaded" });
  await Promise.all([tags.add("butter"), tags.add("salt")]);
  expect(await tags.find("b")).toEqual(["bread", "butter"]);
  tags.clear();
  expect([await tags.find("b"), loads]).toEqual([[], 2]);
});

test("who keeps nothing is told to forget, too", async () => {
  const clock = onDemand(async () => ({ now: async () => 5 })) as { now(): Promise<number>; clear(): void };
  await clock.now();
  clock.clear();
  // A failure would reach the page's error report
  expect(await clock.now()).toBe(5);
});
