import { beforeEach, expect, test, vi } from "vitest";
import { joinedChannels } from "../../../desktop/testing";
import { openDeviceStorage } from "../../page/device-storage";
import OwnNodes from "./sys.service";
import ThisComputer from "./system16.service";

let stored: Map<string, string>;
let isFull: boolean;
let hasKeystore: boolean;
const ask = vi.fn(async () => ({}));

beforeEach(() => {
  vi.stubGlobal("navigator", {});
  stored = new Map();
  isFull = false;
  hasKeystore = true;
});

function openNodes(): OwnNodes {
  const place = {
    getItem: (name: string) => stored.get(name) ?? null,
    setItem(name: string, value: string) {
      if (isFull) throw new TypeError("Full");
      stored.set(name, value);
    },
    removeItem: (name: string) => stored.delete(name),
  };
  const protectedStore = {
    get: async () => (hasKeystore ? "a".repeat(64) : Promise.reject(new Error("Locked"))),
    set: async () => {},
  };
  return new OwnNodes({
    deviceStorage: openDeviceStorage(() => place as unknown as Storage),
    sdk: { apiProxy: { api: ask } },
    shell: { plugins: { protectedStore } },
    user: { address: { value: "Nora" } },
  } as never);
}

const node = { host: "10.0.0.1", port: "38081", ws: "8087", nodename: "Attic", rpcuser: "keeper", rpcpwd: "tide" };

test("nodes of this device are kept with their credentials sealed, and changed as people wish", async () => {
  const nodes = openNodes();
  await nodes.createlocally(node);
  await nodes.createlocally({ host: "b" });
  await expect(nodes.createlocally({ host: "10.0.0.1" })).rejects.toMatchObject({ code: "nodethere" });
  await expect(nodes.updatelocally({ host: "c" })).rejects.toMatchObject({ code: "ul100" });
  await nodes.updatelocally({ host: "10.0.0.1", nodename: "Cellar", rpcpwd: "low water" });
  expect(stored.get("usernodes")).not.toMatch(/keeper|tide|low water/);
  const { date } = (await nodes.list())[1] ?? {};
  expect(await openNodes().list()).toEqual([
    { host: "b", addedby: "Nora", date: expect.any(String) as string },
    { ...node, nodename: "Cellar", rpcpwd: "low water", addedby: "Nora", date },
  ]);
  await nodes.revokelocally({ host: "unknown" });
  await nodes.revokelocally({ host: "b" });
  isFull = true;
  await expect(nodes.revokelocally({ host: "10.0.0.1" })).rejects.toMatchObject({ code: "notkept" });
  expect(await openNodes().list()).toHaveLength(1);
});

test("while the keystore can't be reached, a change loses no credentials", async () => {
  const nodes = openNodes();
  await nodes.createlocally(node);
  hasKeystore = false;
  await nodes.updatelocally({ host: node.host, nodename: "Cellar" });
  await expect(nodes.updatelocally({ host: node.host, rpcpwd: "low water" })).rejects.toMatchObject({
    code: "notkept",
  });
  hasKeystore = true;
  expect(await nodes.list()).toMatchObject([{ ...node, nodename: "Cellar" }]);
});

test("what an older version kept in the clear is sealed when somebody first looks", async () => {
  stored.set("usernodes", JSON.stringify({ list: [node, null, {}] }));
  expect(await openNodes().list()).toEqual([node]);
  expect(stored.get("usernodes")).not.toMatch(/keeper|tide/);
  stored.set("usernodes", "{broken");
  expect(await openNodes().list()).toEqual([]);
});

test("a proxy hears of a node without its credentials", async () => {
  await openNodes().createproxy(node);
  await openNodes().updateproxy({ ...node, stable: true, statistic: {} });
  const { rpcuser: _, rpcpwd: __, ...described } = node;
  expect(ask.mock.calls).toEqual([
    ["nodes.create", described],
    ["nodes.update", described],
  ]);
});

test("settings of this computer's proxy: what it says holds, also false and 0; its reports tell whether they are news", async () => {
  const { page, process } = joinedChannels();
  const localization = {
    e: (key: string) => key,
    asked: new Set<string>(),
    async more(piece: string) {
      this.asked.add(piece);
    },
  };
  const computer = new ThisComputer({ localization, shell: { channels: page }, user: {} } as never);
  const { c, o } = await computer.compose("proxy", { captcha: false, ports: { https: 0 } });
  expect([o["captchaEnable"], o["serverPortHttps"], o["iplimiterEnable"]].map((one) => one?.value)).toEqual([
    false,
    0,
    true,
  ]);
  expect(c.map(({ name, options }) => [name, Object.keys(options).length])).toEqual([
    ["e13312", 6],
    ["e13314", 1],
    ["e13315", 3],
  ]);

  const heard = vi.fn();
  await computer.follow("test", heard);
  for (const message of [{ data: 1 }, { data: 1 }, { data: 1, more: 1 }]) process.send("proxy-message-tick", message);
  await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(3), 30_000);
  expect(heard.mock.calls).toEqual([
    [1, true],
    [1, false],
    [1, true],
  ]);
});
