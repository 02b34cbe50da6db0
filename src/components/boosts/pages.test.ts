import { expect, test } from "vitest";
import type { BoostRecord } from "../../net/wire/records";
import { Pages } from "./pages";

/** A node that knows one more boost with each block. */
function node(count: number) {
  let height = count;
  let fails = false;
  const boostOf = (number: number) => ({ txid: String(number), direction: "sent" }) as BoostRecord;
  const transactions = {
    getboostsbyaddress: async ({ topHeight = 0, count: size = 0, offset = 0 }) => {
      if (fails) throw new Error("no answer");
      const top = topHeight || height;
      const boosts = Array.from({ length: top }, (_, place) => boostOf(top - place)).slice(offset, offset + size);
      return { height: top, totals: { sent: top }, boosts };
    },
  };
  const app = { sdk: { transactions } } as unknown as ConstructorParameters<typeof Pages>[0];
  return { app, mine: () => (height += 1), fail: (now: boolean) => (fails = now) };
}

test("pages go on without a gap or a repetition while new boosts are made and an answer fails", async () => {
  const { app, mine, fail } = node(45);
  const pages = new Pages(app, { address: "a", direction: "sent" });
  const found: string[] = [];
  while (!pages.isWhole) {
    fail(found.length === 20);
    const page = await pages.next().catch(() => {
      fail(false);
      return pages.next();
    });
    found.push(...page.map(({ txid }) => txid));
    mine();
  }
  expect(found).toEqual(Array.from({ length: 45 }, (_, place) => String(45 - place)));
});

test.each([
  ["as many as a page holds", { totals: { sent: 20 }, length: 20 }, true],
  ["more than that", { totals: { sent: 25 }, length: 20 }, false],
  ["a node that doesn't say how many", { totals: undefined, length: 20 }, true],
])("the list ends: %s", async (_, { totals, length }, isWhole) => {
  const boosts = Array.from({ length }, () => ({}));
  const transactions = { getboostsbyaddress: async () => ({ height: 1, totals, boosts }) };
  const app = { sdk: { transactions } } as unknown as ConstructorParameters<typeof Pages>[0];
  const pages = new Pages(app, { address: "a", direction: "sent" });
  await pages.next();
  expect(pages.isWhole).toBe(isWhole);
});
