import { expect, test } from "vitest";
import { hostOf, hostsIn } from "./peers";

test.each([
  ["node.example", true],
  ["  Node.Example ", true],
  ["8.8.4.4", true],
  ["[2001:db8::1]", true],
  ["192.168.0.1", false],
  ["127.20.1.2", false],
  ["fritz.lan", false],
  ["router", false],
  ["[fe80::1]", false],
])("%s is a host; the whole network reaches it: %s", (host, isPublic) => {
  expect(hostOf(host, true)).toBe(host.trim().toLowerCase());
  expect(hostOf(host, false)).toBe(isPublic ? host.trim().toLowerCase() : undefined);
});

test.each([
  "",
  "localhost",
  "127.0.0.1",
  "0.0.0.0",
  "a.example/stop?",
  "me@a.example",
  "a.example#",
  "a.example\\b",
  "0x7f.1",
  "2130706433",
  "a b",
  "long.i2p",
  null,
  7,
])("%s is no host", (host) => {
  expect(hostOf(host, true)).toBeUndefined();
});

test("of a list come at most 30 hosts, drawn by chance, each once and without its port", () => {
  const rows = Array.from({ length: 400 }, (_, place) => ({ addr: `n${place % 200}.example:${place}` }));
  const hosts = hostsIn(rows, false, Math.random);
  expect([hosts.length, new Set(hosts).size]).toEqual([30, 30]);
  expect(hostsIn(rows, false, Math.random)).not.toEqual(hosts);
  const strange = [null, 7, {}, { addr: 7 }, { addr: "x.i2p:1" }, { addr: "10.0.0.1:38081" }, { addr: "a.example:1" }];
  expect(hostsIn(strange, false, Math.random)).toEqual(["a.example"]);
  for (const answer of [undefined, {}, "text"]) expect(hostsIn(answer, false, Math.random)).toEqual([]);
});
