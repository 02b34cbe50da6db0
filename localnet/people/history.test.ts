/** What the seeded world promises to everybody who builds or tests with it. */
import { existsSync } from "node:fs";
import { isDeepStrictEqual } from "node:util";
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { HDKey } from "@scure/bip32";
import { mnemonicToSeedSync } from "@scure/bip39";
import { expect, test } from "vitest";
import { ANIMATED } from "../reels";
import { writeHistory } from "./history";

const options = { seed: "test", now: 1_767_000_000, pictures: "http://localhost:8080/pictures/", apps: 8089 };
const { people, acts, videos } = writeHistory(options);
const posts = acts.filter(({ tag }) => ["share", "video", "article"].includes(tag));
const records = posts.map(({ record }) => record as Readonly<Record<string, unknown>>);

test("is the same for the same seed, and another for another", () => {
  expect(isDeepStrictEqual(writeHistory(options), { people, acts, videos })).toBe(true);
  expect(writeHistory({ ...options, seed: "other" }).acts[0]?.txid).not.toBe(acts[0]?.txid);
});

test("has the people, posts and languages that everybody counts on", () => {
  expect(people).toHaveLength(201);
  expect(posts).toHaveLength(5000);
  expect(new Set(records.map(({ l }) => l)).size).toBe(9);
  expect(new Set(acts.map(({ txid }) => txid)).size).toBe(acts.length);
  expect(acts.every(({ txid, time }) => /^[\da-f]{64}$/.test(txid) && time <= options.now)).toBe(true);
  const names = people.map(({ name }) => name);
  expect(new Set(names.map((name) => name.toLowerCase())).size).toBe(names.length);
  expect(names.filter((name) => name.length > 20)).toEqual([]);
});

test("gives everybody the key of their address, and four a phrase that no seed changes", () => {
  const addresses = new Set(people.map(({ address }) => address));
  expect([...addresses].filter((address) => /^P[1-9A-HJ-NP-Za-km-z]{33}$/.test(address))).toHaveLength(people.length);
  const withPhrase = people.filter(({ phrase }) => phrase);
  expect(withPhrase).toHaveLength(4);
  for (const { phrase = "", privateKey } of withPhrase)
    expect(HDKey.fromMasterSeed(mnemonicToSeedSync(phrase)).derive("m/44'/0'/0'/0'").privateKey).toEqual(privateKey);
  const others = writeHistory({ ...options, seed: "other" }).people.filter(({ phrase }) => phrase);
  expect(others).toEqual(withPhrase);
  expect(people.every(({ privateKey }) => secp256k1.utils.isValidSecretKey(privateKey))).toBe(true);
});

test("never says the same twice in a language, except what people repeat", () => {
  const said = records.filter(({ txidRepost, m }) => !txidRepost && typeof m === "string" && m !== "");
  const texts = said.map(({ l, m }) => `${String(l)} ${String(m)}`);
  expect(texts.filter((text, index) => texts.indexOf(text) !== index)).toEqual([]);
});

test("shows only pictures that exist", () => {
  const named = JSON.stringify(acts).match(/(?<=\/pictures\/)[\w-]+\.svg/g) ?? [];
  const missing = [...new Set(named)].filter((name) => !existsSync(new URL(`../pictures/${name}`, import.meta.url)));
  expect(missing).toEqual([]);
  expect(new Set(named).size).toBeGreaterThan(90);
});

test("on show each film goes on with the picture of its card", () => {
  const shown = writeHistory({ ...options, isOnShow: true });
  const cards = [...shown.videos].flatMap(([link, { previewPath }]) => (link.endsWith("/audio") ? [] : previewPath));
  expect(cards.filter((card) => !ANIMATED.has(/(\w+)\.svg$/.exec(card ?? "")?.[1] ?? ""))).toEqual([]);
});
