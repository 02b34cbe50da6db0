import { beforeAll, expect, test } from "vitest";
import type { FeedRecord, ProfileRecord, UserStateRecord } from "../src/net/wire/records";
import { scriptOf } from "./chain/scripts";
import { maySpend } from "./chain/signatures";
import { spend } from "./chain/spending";
import { readTransaction } from "./chain/transaction";
import type { World } from "./contract";
import { activitiesOf } from "./proxy/activities";
import { missedBy } from "./proxy/notices";
import { startWorld } from "./world";

const NOW = 1_767_000_000;
const start = (): World => startWorld({ clock: () => NOW });
let world: World;
beforeAll(() => {
  world = start();
});

const ask = <Answer>(method: string, ...parameters: readonly unknown[]): Answer =>
  world.records.answer(method, parameters)?.data as Answer;
const home = (language: string, after = ""): FeedRecord =>
  ask("gethierarchicalstrip", 0, after, 20, language, [], [], [], [], []);

test("begins with fresh posts in every language, by people with names and faces", () => {
  for (const language of ["en", "ru", "de", "fr", "kr", "es", "sr", "it", "zh"]) {
    const { contents } = home(language);
    expect(contents).toHaveLength(20);
    expect(NOW - (contents[0]?.time ?? 0)).toBeLessThan(86_400);
    expect(new Set(contents.slice(0, 2).map(({ address }) => address)).size).toBe(2);
  }
  const authors = home("en").contents.map(({ address }) => address);
  const people = ask<readonly ProfileRecord[]>("getuserprofile", authors, "1");
  expect(people.filter(({ i }) => i !== "").length).toBeGreaterThan(8);
});

test("can be read to its first post without a gap or a repeat", () => {
  const seen: string[] = [];
  for (let page = home(""); page.contents.length > 0; page = home("", seen.at(-1)))
    seen.push(...page.contents.map(({ txid }) => txid));
  expect(new Set(seen).size).toBe(seen.length);
  expect(seen.length).toBeGreaterThan(4900);
});

test("tells all that somebody has done, page by page", () => {
  const [person] = world.people;
  if (!person) throw new Error("Somebody lives here");
  const seen: string[] = [];
  let below = world.chain.height + 1;
  for (;;) {
    const page = activitiesOf(person.address, below, ["comment", "answer"], world);
    seen.push(...page.map(({ hash }) => hash));
    if (page.length === 0) break;
    below = page.at(-1)?.height ?? 0;
  }
  const comments = world.records.since(0).filter(([{ author, tag }]) => author === person.address && tag === "comment");
  expect(comments.length).toBeGreaterThan(20);
  expect(seen).toEqual(comments.map(([{ txid }]) => txid));
});

test("gives everybody coins, and files what the chain takes and forgets", () => {
  const [person] = world.people.filter(({ phrase }) => phrase);
  expect(ask<readonly UserStateRecord[]>("getuserstate", [person?.address])).toMatchObject([
    { balance: 20_000_000_000 },
  ]);
  const record = { m: "hello", l: "en", t: ["first"] };
  if (!person) throw new Error("Four have a phrase");
  const act = { tag: "share", record };
  const txid = world.chain.send(spend(world.chain, person, { act }), record, act.tag);
  expect(home("en").contents[0]).toMatchObject({ txid, m: "hello" });
  world.chain.forget(txid);
  expect(home("en").contents[0]?.txid).not.toBe(txid);
});

test("leaves one act of each kind to who is there to meet the limits", () => {
  const tired = world.people.find(({ name }) => name === "Tilda Brimm");
  const [state = {}] = ask<readonly object[]>("getuserstate", [tired?.address]);
  const left = Object.entries(state).filter(([name]) => name.endsWith("_unspent"));
  expect(new Set(left.map(([, count]) => count as number))).toEqual(new Set([1]));
});

test("hides nobody by mistake: voices are trusted, pests are not", () => {
  const states = ask<readonly UserStateRecord[]>(
    "getuserstate",
    world.people.map(({ address }) => address),
  );
  const reputation = new Map(states.map((state) => [state.address, state.reputation]));
  const of = (name: string): number =>
    reputation.get(world.people.find((person) => person.name === name)?.address ?? "") ?? 0;
  expect(world.people.slice(0, 40).filter(({ name }) => of(name) < 100)).toEqual([]);
  expect(of("Free Flour Daily")).toBeLessThan(-12);
});

test("whoever comes back hears of coins among all the praise, but not of those that everybody began with", () => {
  const [{ address } = { address: "" }] = world.people;
  const from = world.chain.height - 10_000;
  world.chain.reward(address, 7, "comment");
  world.chain.mine();
  const [, ...notices] = missedBy(address, from, 30, world);
  expect(notices).toHaveLength(30);
  expect(notices.filter(({ msg }) => msg === "transaction")).toMatchObject([{ amount: "7" }]);
});

test("on show, those whom people can sign in as have paid others and been paid, as the chain wants it", () => {
  const { chain, people } = startWorld({ clock: () => NOW, isOnShow: true });
  const addresses = new Set(people.map(({ address }) => address));
  for (const { address } of people.filter(({ phrase }) => phrase)) {
    const payments = chain.touching([address]);
    const times = payments.map(({ nTime }) => nTime);
    expect(times.toSorted((one, other) => other - one)).toEqual(times);
    const signed = payments.filter(({ vin, coinstake }) => !coinstake && addresses.has(vin[0]?.address ?? ""));
    expect(signed.length).toBeGreaterThan(1);
    for (const { txid, vin } of signed) {
      const transaction = readTransaction(chain.bytes(txid));
      const isOpen = vin.map((from, place) =>
        maySpend(transaction, place, { value: 0, script: scriptOf(from.address ?? "") }),
      );
      expect(isOpen).not.toContain(false);
    }
  }
});
