import { expect, onTestFinished, test, vi } from "vitest";
import { startNetwork } from "../localnet/network";
import { Visitor } from "../localnet/proxy/visitor";
import { codeOf } from "../src/base/coded-error";
import { createSystem16 } from "../src/net/system16";
import { servePage } from "./index";
import { joinedChannels, quietHost } from "./testing";

const open = (ownProxy?: string) => {
  const { page, process } = joinedChannels();
  onTestFinished(servePage(process, quietHost({ ownProxy })));
  return page;
};

test("pages administer the proxy that plays this computer's, and hear how it is doing", async () => {
  const network = await startNetwork({ ownProxy: true });
  const { ownProxy } = network;
  if (!ownProxy) throw new Error("It was wanted");
  const ann = new Visitor(ownProxy, "Ann");
  const signer = { signedIn: () => true, signature: async () => ann.sign() };
  const bridge = createSystem16(
    undefined,
    open(new URL("/own-proxy", network.address).href.replace("http", "ws")),
    signer,
  );
  bridge.listen();
  const ticks = vi.fn();
  bridge.clbks.tick.set("test", ticks);
  await bridge.request("bots.add", { address: "a" });
  expect(await bridge.request("bots.get", {})).toEqual({ bots: ["a"] });
  expect(await bridge.fetch("info", {})).toMatchObject({ info: { admins: [] } });
  expect(await bridge.rpc("getnodeinfo", [], {})).toMatchObject({ chain: "main" });
  const [settings, state] = [{ server: { enabled: false } }, { nodeControl: { hasbin: false } }];
  await vi.waitFor(() => expect(ticks).toHaveBeenCalledWith(objectLike(settings), objectLike(state), true), 30_000);

  const heard = vi.fn();
  bridge.wssdummy.listen(heard);
  bridge.wssdummy.send(JSON.stringify({ signature: ann.sign(), address: ann.address }));
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith(expect.stringContaining("registered")), 30_000);

  // Whoever waits for an answer hears that none will come, though the work may be done. The next question fails because
  // no proxy is there
  const waiting = bridge.request("node.install", {}).catch(codeOf);
  await vi.waitFor(async () =>
    expect(await bridge.fetch("info", {})).toMatchObject({ info: { nodeControl: { hold: "install" } } }),
  );
  await network.close();
  expect([await waiting, await bridge.request("get.settings", {}).catch(codeOf)]).toEqual([2000, "proxy"]);
});

test("without one everybody who asks hears that there is none", async () => {
  const bridge = createSystem16(undefined, open(), { signedIn: () => false, signature: vi.fn() });
  expect(await bridge.request("get.settings", {}).catch(codeOf)).toBe("proxy");
});

function objectLike(shape: object): unknown {
  return expect.objectContaining(
    Object.fromEntries(Object.entries(shape).map(([name, value]) => [name, expect.objectContaining(value as object)])),
  );
}
