// @vitest-environment happy-dom
/** Another proxy takes the application over, and Tor goes with the one on this computer. */
import { expect, test, vi } from "vitest";
import type { Proxy16 } from "../../net/proxy";
import { retries } from "../../ui/pictures";
import { isBlockedByTor, tellTorMode, useProxy } from "./proxy-choice";

function openDevice({ isSignedIn = true } = {}) {
  const done: unknown[] = [];
  const make = (id: string, kind: object = {}) => {
    const ping = vi.fn(async () => ({}));
    const request = async (command: string) => done.push(`${id}: ${command}`);
    const get = { info: async () => ({ info: { tor: { enabled3: "always" } } }) };
    return {
      id,
      direct: false,
      localnodes: false,
      ...kind,
      api: { ping },
      get,
      system: { request },
    } as unknown as Proxy16;
  };
  const own = make("own", { direct: true });
  const [server, dead, gateway] = [make("server"), make("dead"), make("gateway", { direct: true, localnodes: true })];
  vi.mocked(dead.api.ping).mockRejectedValue(new Error("silent"));
  let current = own;
  const use = async (id: string, _: boolean, isChosen = false) => {
    current = [own, server, dead, gateway].find((proxy) => proxy.id === id) ?? own;
    if (isChosen) done.push(`chosen: ${id}`);
  };
  const api = { get: { current: () => current }, set: { current: use, currentwithnode: use } };
  const shell = { channels: { send: (_: string, message: unknown) => done.push(message) } };
  const app = { api, shell, user: { getstate: () => Number(isSignedIn) } } as unknown as Parameters<typeof useProxy>[0];
  return { app, own, server, dead, gateway, done, current: () => current };
}

test("a silent one changes nothing; Tor ends and begins with the proxy on this computer", async () => {
  const { app, own, server, dead, gateway, done, current } = openDevice();
  expect([await useProxy(app, dead), current(), done]).toEqual([false, own, []]);
  expect(await isBlockedByTor(app)).toBe(true);
  expect([await useProxy(app, server), current()]).toEqual([true, server]);
  await vi.waitFor(() => expect(done.splice(0)).toEqual([{ torMode: "neveruse", direct: false }, "own: tor.stop"]));
  await useProxy(app, own);
  await vi.waitFor(() => expect(done).toHaveLength(2));
  expect(done.splice(0)).toEqual([{ torMode: "always", direct: true }, "own: tor.start"]);
  await useProxy(app, gateway);
  expect(done).toEqual(["chosen: gateway"]);
});

test("nobody starts Tor who isn't signed in, and the shell doesn't count on it", async () => {
  const { app, own, server, done } = openDevice({ isSignedIn: false });
  await useProxy(app, server);
  await vi.waitFor(() => expect(done.splice(0)).toHaveLength(2));
  expect(await useProxy(app, own)).toBe(true);
  await new Promise((resolve) => setTimeout(resolve));
  expect(done).toEqual([]);
});

test("pictures that Tor has kept away come once it is off", () => {
  const { app, own } = openDevice();
  const again = vi.fn();
  retries.add(again);
  tellTorMode(app, own, "neveruse");
  expect(again).toHaveBeenCalledTimes(1);
});

test("the shell hears nothing of how other proxies use Tor", () => {
  const { app, server, gateway, done } = openDevice();
  for (const proxy of [server, gateway]) tellTorMode(app, proxy, "neveruse");
  expect(done).toEqual([]);
});
