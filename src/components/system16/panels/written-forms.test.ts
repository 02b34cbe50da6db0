/** What people paste into the console's forms: bridges for Tor, posts by id or link. */
import { expect, test } from "vitest";
import { bridgesIn, isBridge } from "./bridges";
import { txidIn } from "./txids";

const PRINT = "0123456789ABCDEFabcdef012345678901234567";

test.each([
  `obfs4 192.0.2.7:443 ${PRINT} cert=aB3+/= iat-mode=0`,
  `obfs4 [2001:db8::7]:443 ${PRINT}\tcert=aB3 iat-mode=12`,
  `obfs3 192.0.2.7:443 ${PRINT}`,
  `webtunnel [2001:db8::7]:443 ${PRINT} url=https://reef.example/x`,
  `webtunnel 192.0.2.7:443 ${PRINT} url=http://reef.example/x ver=0.0.1`,
  "meek_lite 192.0.2.7:80 url=https://reef.example front=www.reef.example",
  "meek_lite 192.0.2.7:80 url=https://reef.example front=www.reef.example utls=hello",
  `192.0.2.7:443 ${PRINT}`,
])("a bridge: %s", (line) => expect(isBridge(line)).toBe(true));

test.each([
  "some words",
  `obfs4 192.0.2.7:443 ${PRINT}`,
  `OBFS4 192.0.2.7:443 ${PRINT} cert=a iat-mode=0`,
  `obfs3 192.0.2.7:443 ${PRINT}0`,
  "meek_lite [2001:db8::7]:80 url=https://reef.example front=www.reef.example",
  `webtunnel 192.0.2.7:443 ${PRINT} url=ftp://reef.example`,
  `192.0.2.7:443 ${PRINT} more`,
])("no bridge: %s", (line) => expect(isBridge(line)).toBe(false));

test("lines without anything are none", () => expect(bridgesIn(" one \r\n\n\t\ntwo\n")).toEqual(["one", "two"]));

test.each([
  ["f".repeat(64), "f".repeat(64)],
  ["https://corvella.example/post?s=abc", "abc"],
  ["https://corvella.example/index?video=1&v=def", "def"],
  ["https://corvella.example/index", undefined],
  ["bread", undefined],
  ["", undefined],
])("%s names the post %s", (words, txid) => expect(txidIn(words)).toBe(txid));
