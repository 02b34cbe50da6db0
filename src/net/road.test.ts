import { expect, test } from "vitest";
import { roadTo, throughTor } from "./road";

const never = () => new Promise<never>(() => {});
const fails = () => Promise.reject(new Error("No plugin"));

test.each([
  ["ALWAYS", () => Promise.resolve({ redirect: true }), "tor"],
  ["ALWAYS", () => Promise.resolve({}), "direct"],
  ["ALWAYS", fails, "none"],
  ["ALWAYS", never, "none"],
  ["ALWAYS", undefined, "none"],
  ["AUTO", () => Promise.resolve({ redirect: true }), "tor"],
  ["AUTO", fails, "direct"],
  [undefined, never, "direct"],
] as const)("Tor %s, whose plugin says %s: %s", async (mode, isUseWithTor, road) => {
  const settings = () => ({ ...(mode && { torMode: mode }) });
  expect(await roadTo("http://a.example/", { settings, ...(isUseWithTor && { isUseWithTor }) })).toBe(road);
});

test("without Tor addresses are their own road; with it they stand in one of its", async () => {
  expect(await roadTo("http://a.example/", undefined)).toBe("direct");
  expect(throughTor("http://a.example:1/b?c")).toBe("http://localhost:8181/http%3A%2F%2Fa.example%3A1%2Fb%3Fc");
});
