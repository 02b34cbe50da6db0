import { beforeEach, expect, test } from "vitest";
import { CodedError, codeOf } from "../../base/coded-error";
import { LocalNodePeertube } from "./video-servers";

const LIST = {
  swarms: {
    first: {
      list: [
        { host: "old.example", old: true, upload: true },
        { host: "a.example", ip: "9.9.9.1", online: true, upload: true },
        "b.example",
      ],
    },
    test: { testnet: true, list: ["test.example"] },
    special: { list: [{ host: "s.example", online: true, upload: true, special: true }] },
    kept: { list: [{ host: "gone.example" }], archived: ["one", "two"] },
    single: { list: [{ host: "lone.example" }], archived: ["two"] },
  },
  archive: {
    one: { host: "keeper1.example" },
    two: { host: "keeper2.example", upload: true, archiveDouble: true },
  },
};

let now: number;
let served: Record<string, unknown>;
let asked: string[];
let stored: Map<string, string>;

function open(): LocalNodePeertube {
  return new LocalNodePeertube({
    list: "https://list.example",
    test: false,
    storage: { getItem: (key) => stored.get(key) ?? null, setItem: (key, text) => (stored.set(key, text), true) },
    async get(address) {
      asked.push(address.replace("https://", ""));
      const answer = served[address.replace("https://", "")] ?? 404;
      if (typeof answer === "number") throw new CodedError(answer);
      return answer;
    },
    now: () => now,
    random: () => 0,
  });
}

beforeEach(() => {
  now = 1_000_000;
  served = { "list.example": LIST };
  asked = [];
  stored = new Map();
});

test("groups answer which of their servers suits the work", async () => {
  const servers = open();
  expect(await Promise.all([servers.roys(), servers.roys({ type: "view" }), servers.roys({ special: true })])).toEqual([
    { 0: "a.example" },
    { 0: "a.example", 1: "keeper1.example", 2: "keeper2.example" },
    { 0: "s.example" },
  ]);
  expect(asked).toEqual(["list.example"]);
  served["b.example/api/v1/videos?count=0"] = { data: [] };
  expect(await servers.best({ roy: "b.example" })).toEqual({ host: "b.example" });
  expect(await servers.best({ roy: "1", type: "upload" })).toEqual({ host: "s.example" });
  expect(await servers.best({ roy: "3", type: "upload" }).catch(codeOf)).toBe("best");
  expect([
    await servers.getHostIp({ host: "a.example" }),
    await servers.getHostIp({ host: "b.example" }).catch(codeOf),
  ]).toEqual(["9.9.9.1", "Host not found"]);
  expect(servers.archivedHosts()).toEqual(["gone.example", "keeper1.example", "keeper2.example", "lone.example"]);
  served["list.example"] = { swarms: { only: { list: ["a.example"] } } };
  expect(await open().roys({ special: true })).toEqual({ 0: "a.example" });
});

test("without its list it goes on with what was stored", async () => {
  await open().ensureList();
  for (const answer of [404, { message: "Try again later" }, null, 404]) {
    served = { "list.example": answer };
    expect(await open().allservers()).toMatchObject({ 0: ["a.example", "b.example"] });
  }
  stored.set("localnode:peertubeListJson", "{");
  const servers = open();
  expect([await servers.roys(), await servers.best().catch(codeOf), servers.archivedHosts().length]).toEqual([
    {},
    "roy",
    4,
  ]);
});

test.each([
  ["peertube://b.example/v", ["b.example", "a.example", "keeper1.example", "keeper2.example"]],
  ["peertube://gone.example/v/stream", ["keeper2.example", "keeper1.example", "gone.example"]],
  ["peertube://unknown.example/v", ["unknown.example", "keeper1.example", "keeper2.example"]],
  // The reader's own router is no video server
  ["peertube://192.168.0.1/v", ["keeper1.example", "keeper2.example"]],
  ["peertube://router/v", ["keeper1.example", "keeper2.example"]],
  ["peertube://a.example@router.local/v", ["keeper1.example", "keeper2.example"]],
])("%s is looked for where it most likely is", async (url, hosts) => {
  const servers = open();
  await servers.ensureList();
  asked = [];
  expect(await servers.videos({ urls: [url] })).toEqual({ errors: [url] });
  expect(asked).toEqual(hosts.map((host) => `${host}/api/v1/videos/v`));
  await servers.videos({ urls: [url] });
  expect(asked).toHaveLength(hosts.length);
});

test("a video is remembered for its own group only, and a live one not for long", async () => {
  const servers = open();
  const planted = "peertube://thief.example/v";
  const real = "peertube://a.example/v/stream";
  served["thief.example/api/v1/videos/v"] = { uuid: "false" };
  served["b.example/api/v1/videos/v"] = { data: { uuid: "v", isLive: true } };
  await servers.videos({ urls: [planted] });
  expect(await servers.videos({ urls: [real], fast: true })).toEqual({});
  const video = { uuid: "v", isLive: true, from: "b.example", aspectRatio: 1.78 };
  expect(await servers.videos({ urls: [real] })).toEqual({ [real]: video });
  now += 19_999;
  expect(await servers.videos({ urls: [real], fast: true })).toEqual({ [real]: video });
  now += 1;
  expect(await servers.videos({ urls: [real], fast: true })).toEqual({});
});
