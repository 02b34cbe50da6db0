import { expect, test, vi } from "vitest";
import { FakePhone } from "../../tests/fake-phone";
import { joinedChannels } from "../../desktop/testing";
import { DesktopTor } from "./desktop-tor";
import { ProxyRequest } from "./proxy-request";
import { isNeverThroughTor, roadTo, throughTor, torMode } from "./road";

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

test("only the listed hosts and what is below them are never reached through Tor", () => {
  const isListed = (host: string) => isNeverThroughTor(`https://${host}/a`, ["films.example"]);
  expect(["films.example", "i.films.example", "films.example.spy.example", "myfilms.example"].map(isListed)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test("with all through Tor a phone's calls of proxies go nowhere else, whatever fails", async () => {
  const phone = new FakePhone();
  const settings = { torMode: "ALWAYS", torState: "RUNNING" };
  const tor = { settings: () => settings, isUseWithTor: vi.fn(async () => ({ redirect: true })) };
  const sent: string[] = [];
  const http = {
    send: async (url: string) => {
      sent.push(url);
      return Promise.reject(Object.assign(new Error("No Tor"), { status: -1 }));
    },
  };
  const host = { fetch, signer: { signedIn: () => false, signature: vi.fn() }, mobile: true };
  const request = new ProxyRequest({ ...host, plugins: { ...phone.plugins, http, tor } }, { session: "" });
  const ping = () => request.fetch("https://a.example", "ping");
  await expect(ping()).rejects.toThrow("network");
  settings.torState = "FAILED";
  await expect(ping()).rejects.toThrow("network");
  tor.isUseWithTor.mockRejectedValue(new Error("No plugin"));
  await expect(ping()).rejects.toMatchObject({ code: "proxy" });
  expect(sent).toEqual([throughTor("https://a.example/ping"), throughTor("https://a.example/ping")]);
  // Who doesn't need it isn't kept out by it
  settings.torMode = "AUTO";
  tor.isUseWithTor.mockResolvedValue({ redirect: true });
  await expect(ping()).rejects.toThrow("network");
  expect(sent.at(-1)).toBe("https://a.example/ping");
});

test("a Tor that has ended without a word keeps out nobody who only asks, unless all has to go through it", async () => {
  const settings = { torMode: "AUTO" };
  const tor = { settings: () => settings, isUseWithTor: async () => ({ redirect: true }) };
  const send = vi.fn(async (url: string) => {
    if (url.startsWith(throughTor(""))) throw Object.assign(new Error("Refused"), { status: -1 });
    return { status: 200, data: { data: "there" } };
  });
  const signer = { signedIn: () => false, signature: vi.fn() };
  const request = new ProxyRequest({ fetch, signer, mobile: true, plugins: { http: { send }, tor } }, { session: "" });
  const call = (method: string) => request.rpc("https://a.example", method);
  expect(await call("getnodeinfo")).toBe("there");
  await expect(call("sendrawtransaction")).rejects.toThrow("network");
  settings.torMode = "ALWAYS";
  await expect(call("getnodeinfo")).rejects.toThrow("network");
  expect(send).toHaveBeenCalledTimes(4);
});

test("the desktop's Tor is for who uses the proxy on this computer, and set there, also while nodes are asked without it", async () => {
  const { page, process } = joinedChannels();
  process.answer("AltTransportActive", async (address) => address === "https://blocked.example/");
  const info = vi.fn(async () => ({ info: { tor: { enabled3: "auto" } } }));
  const own = { direct: true, get: { info } };
  const current = { direct: false };
  const api = { initIf: async () => {}, get: { current: () => current, direct: () => own } };
  const tor = new DesktopTor(api as never, page);
  const road = async (address = "https://a.example/") => [await roadTo(address, tor), torMode(tor)];
  expect(await road()).toEqual(["direct", "never"]);
  current.direct = true;
  expect([await road(), await road("https://blocked.example/")]).toEqual([
    ["direct", "auto"],
    ["tor", "auto"],
  ]);
  info.mockResolvedValue({ info: { tor: { enabled3: "always" } } });
  expect(await road()).toEqual(["tor", "always"]);
  info.mockRejectedValue(new Error("It doesn't say"));
  expect(await road()).toEqual(["none", "always"]);
  // Also after a while with another proxy
  current.direct = false;
  expect(await road()).toEqual(["direct", "never"]);
  current.direct = true;
  expect(await road()).toEqual(["none", "always"]);
});
