import { afterEach, beforeEach, describe, expect, test } from "vitest";
import type { ProxyPaths } from "../../src/net/wire/proxy";
import type { FeedRecord, VideoRecord } from "../../src/net/wire/records";
import { Captchas } from "./captchas";
import { Denial } from "./denial";
import type { Fault } from "./faults";
import { NetworkNode } from "./node";
import { ProxyServer } from "./server";
import { startSmallWorld } from "./small-world";
import { Visitor } from "./visitor";

const nodes = [new NetworkNode(0), new NetworkNode(1), new NetworkNode(2)] as const;
let world: ReturnType<typeof startSmallWorld>;
let proxy: ProxyServer;
let ann: Visitor;

beforeEach(async () => {
  world = startSmallWorld({ clock: () => 1_767_000_000 });
  for (const node of nodes) node.isDead = false;
  proxy = new ProxyServer({
    world,
    nodes,
    pictures: "http://localhost:1/pictures/",
    videoHosts: ["one.example", "two.example"],
    closedHosts: ["closed.example"],
  });
  await proxy.listen(0);
  ann = new Visitor(proxy, "Ann");
});
afterEach(() => proxy.close());

const by = (author: string, pays = {}) => JSON.stringify({ author, pays });
const post = {
  u: "",
  c: "Hello",
  m: "Bread",
  t: ["bread"],
  i: [],
  l: "en",
  s: {},
  p: {},
  txidEdit: "",
  txidRepost: "",
};
const sendPost = () => ann.call("sendrawtransactionwithmessage", by(ann.address), post, "share");

describe("paths", () => {
  const key = (place: 0 | 1 | 2) => nodes[place].key;
  const page = { title: "True a wheel", description: "A page of slowrepair.example" };
  const image = expect.stringMatching(/^http:\/\/localhost:1\/pictures\/\w+\.svg$/);
  const registration = { ready: true, unspents: 1, balance: "1000.00000000" };

  test.each([
    ["ping", {}, { session: expect.stringMatching(/^\w{16}$/), height: 3_900_000, node: key(0) }],
    [
      "info",
      {},
      {
        info: {
          captcha: { hexCaptcha: false },
          wallet: { addresses: { registration } },
          firebase: { useNotifications: true, inited: true },
        },
      },
    ],
    ["stats", {}, { stats: expect.arrayContaining([{ time: expect.any(String), info: expect.any(Object) }]) }],
    ["nodes/select", { fixed: key(2) }, { node: { key: key(2) } }],
    ["nodes/select", { fixed: "" }, { node: { key: key(0) } }],
    ["nodes/canchange", { node: key(1) }, { node: { key: key(2) } }],
    ["nodes/canchange", { node: key(2) }, { node: { key: key(0) } }],
    ["nodes/get", {}, { nodes: nodes.map(({ host, port, wss }) => ({ host, port, wss })) }],
    ["peertubeserversList", {}, { archivedPeertubeServers: ["closed.example"] }],
    ["peertube/roys", { type: "upload", special: false }, { "0": "one.example", "1": "two.example" }],
    ["peertube/best", { roy: "two.example", type: "upload" }, { host: "two.example" }],
    ["peertube/allservers", {}, { "0": ["one.example"], "1": ["two.example"] }],
    ["peertube/getHostIp?host=one.example", undefined, "127.0.0.1"],
    ["urlPreview", { url: "https://slowrepair.example/true-a-wheel?lang=en" }, { og: { ...page, image } }],
    [
      "urlPreviewFormatted",
      { url: "https://slowrepair.example/true-a-wheel" },
      { success: 1, meta: { ...page, image: { url: image } } },
    ],
    ["urlPreviewFormatted", { url: "https://elsewhere.test/" }, { success: 0, meta: {} }],
    ["bitchute", { url: "https://slowrepair.example/true-a-wheel" }, { og: { image }, video: { preview: image } }],
    ["peertube/videos", { urls: ["peertube://nowhere.example/1"] }, { errors: ["peertube://nowhere.example/1"] }],
    ["peertube/videos", { urls: ["peertube://nowhere.example/1"], fast: true }, {}],
    ["firebase/mytokens", { device: "phone" }, { tokens: [] }],
  ])("%s", async (path, request, data) => {
    expect(await ann.prove(path, request)).toMatchObject({ status: 200, body: { data } });
    expect(proxy.requests.get(path.replace(/\?.*/, ""))).toBe(1);
  });

  test("an unknown one and one that finds nothing", async () => {
    expect(await ann.ask("nowhere")).toEqual({ status: 404, body: { error: "notimplemented" } });
    expect(await ann.ask("urlPreview", { url: "no link" })).toEqual({ status: 403, body: { error: "nopreview" } });
  });

  test("the price in each exchange's own words, oldest first, with gaps", async () => {
    const { body } = await ann.ask("exchanges/history");
    const { prices } = (body as { data: ProxyPaths["exchanges/history"]["answer"] }).data;
    const { common = [], mercatox = [] } = prices;
    expect(common[0]).toEqual({
      date: "2025-12-18T09:20:00.000Z",
      prices: { USD: { data: { last: 0.071 } }, USDT: expect.any(Object), BTC: expect.any(Object) },
    });
    expect(common.at(-1)?.prices).not.toHaveProperty("USD");
    expect(mercatox.at(-1)?.prices["USD"]?.data).toEqual({ last_price: 0.079 });
  });

  test("whoever says to be signed in has to prove it; visitors may read", async () => {
    const refused = { status: 500, body: { error: { code: 401, message: "The signature is missing" } } };
    expect(await ann.ask("info")).toMatchObject({ status: 200 });
    expect(await ann.ask("info", { state: 1 })).toEqual(refused);
    expect(await ann.ask("ping", { state: 1 })).toMatchObject({ status: 200 });
    expect(await ann.ask("firebase/info")).toEqual(refused);
  });

  test("devices for push messages", async () => {
    const phone = { device: "phone", token: "t", id: "org.corvella.app", settings: { t: true } };
    const tokens = async () => (await ann.prove("firebase/mytokens", { device: "phone" })).body;
    await ann.prove("firebase/set", phone);
    await ann.prove("firebase/set", phone);
    await new Visitor(proxy, "Ben").prove("firebase/revokedevice", { device: "phone" });
    expect(await tokens()).toEqual({ data: { tokens: [{ token: "t", id: "org.corvella.app" }] } });
    await ann.prove("firebase/revokedevice", { device: "phone" });
    expect(await tokens()).toEqual({ data: { tokens: [] } });
  });

  test("translations are marked", async () => {
    const { body } = await sendPost();
    const txid = (body as { data: string }).data;
    const translated = { txid, c: "%5Bde%5D%20Hello", m: "%5Bde%5D%20Bread" };
    expect(await ann.prove("translate/share", { txid, dl: "de" })).toMatchObject({ body: { data: translated } });
    const comment = { postid: txid, parentid: "", answerid: "", msg: JSON.stringify({ message: "Yes" }) };
    const id = world.chain.send(by("ben"), comment, "comment");
    const { body: answer } = await ann.prove("translate/comment", { id, dl: "de" });
    expect(answer).toMatchObject({ data: { id, msg: '{"message":"[de] Yes"}' } });
  });

  test("browsers may ask from other sites", async () => {
    const { host, port } = proxy.record();
    const response = await fetch(`http://${host}:${port}/ping`, { method: "OPTIONS" });
    expect(response.headers.get("access-control-allow-origin")).toBe("*");
    expect(response.headers.get("access-control-allow-headers")).toBe("accept, content-type");
    expect(proxy.requests.size).toBe(0);
  });
});

describe("calls of nodes", () => {
  test("a transaction goes in and comes back in a feed, with others who have commented and remembered videos", async () => {
    const sent = await sendPost();
    expect(sent).toEqual({ status: 200, body: { data: expect.stringMatching(/^\w{64}$/), node: nodes[0].key } });
    const parameters = [0, "", 20, "", [], [], [], [], []];
    const feed = await ann.ask("rpc-ex/gethierarchicalstrip", { method: "gethierarchicalstrip", parameters });
    expect(feed).toMatchObject({ body: { data: { contents: [{ address: ann.address, c: "Hello" }] } } });
    expect(feed.body).not.toHaveProperty("data.users");
    expect(feed.body).not.toHaveProperty("data.videos");

    const { txid: postid } = (feed.body as { data: FeedRecord }).data.contents[0] ?? {};
    const [known, unknown] = ["peertube://one.example/9", "peertube://one.example/1"] as const;
    for (const link of [known, unknown]) {
      world.records.addVideo(link, { uuid: link.slice(-1) } as VideoRecord);
      world.chain.send(by(ann.address), { ...post, u: link }, "video");
    }
    for (const author of ["ben", ann.address]) world.chain.send(by(author), { n: author }, "userInfo");
    world.chain.send(by("ben"), { postid, parentid: "", answerid: "", msg: "{}" }, "comment");
    const more = async (method: string) =>
      ((await ann.ask(`rpc-ex/${method}`, { method, parameters })).body as { data: FeedRecord }).data;
    const page = await more("gethierarchicalstrip");
    expect(page.users).toMatchObject([{ address: "ben" }]);
    expect(page.videos).toEqual({ [known]: { uuid: "9" } });
    await ann.ask("peertube/videos", { urls: [unknown] });
    expect((await more("gethierarchicalstrip")).videos).toHaveProperty([unknown]);
    expect(await more("gethistoricalstrip")).not.toHaveProperty("users");
    expect(await ann.call("gethierarchicalstrip", ...parameters)).not.toHaveProperty("body.data.users");
    expect(await ann.call("getnodeinfo")).toMatchObject({ body: { data: { chain: "main", time: 1_767_000_000 } } });
  });

  test.each([
    ["a refusal", "getrawtransaction", ["0"], {}, { code: -5, message: "Unknown transaction" }],
    ["a spelling that nodes don't know", "estimateSmartFee", [1], {}, { code: -32_601, message: "methodnotallowed" }],
    ["parameters of another kind", "getuserprofile", [1], {}, { code: -32_602 }],
    ["a call under another's address", "getnodeinfo", [], { method: "getuserprofile" }, { code: 400 }],
    ["the hash of other parameters", "getnodeinfo", [], { cachehash: "0" }, { code: 400, message: "Wrong cachehash" }],
  ])("%s", async (_, method, parameters, more, error) => {
    expect(await ann.ask(`rpc/${method}`, { method, parameters, ...more })).toMatchObject({
      status: 500,
      body: { error },
    });
  });

  test("the hash covers the low byte of each character", async () => {
    const call = { method: "getuseraddress", parameters: ["Дмитрий"], cachehash: "66fb41633338809ac84d990ed77fd7a5" };
    expect(await ann.ask("rpc/getuseraddress", call)).toMatchObject({ status: 200 });
  });

  test("a dead node answers as one, and the proxy names another", async () => {
    nodes[0].isDead = true;
    const call = { method: "getnodeinfo", parameters: [] };
    const asked = (node?: string) => ann.ask("rpc/getnodeinfo", { ...call, options: { node } });
    expect(await asked(nodes[0].key)).toMatchObject({ status: 500, body: { error: { code: 408 } } });
    expect(await ann.ask("nodes/canchange", { node: nodes[2].key })).toMatchObject({
      body: { data: { node: { key: nodes[1].key } } },
    });
    expect(await asked(nodes[1].key)).toMatchObject({ status: 200 });
    expect(await asked()).toMatchObject({ status: 200 });
    for (const node of nodes) node.isDead = true;
    expect(await asked()).toMatchObject({ body: { error: { code: 408 } } });
    expect(await ann.ask("nodes/canchange", { node: nodes[0].key })).toEqual({ status: 200, body: { data: {} } });
  });
});

describe("signatures", () => {
  test("this proxy's session and the text for none are right", async () => {
    const { body } = await ann.ask("ping");
    const context = (body as { data: { session: string } }).data.session;
    expect(await ann.ask("info", { signature: ann.sign({ context }) })).toMatchObject({ status: 200 });
    expect(await ann.ask("info", { signature: ann.sign() })).toMatchObject({ status: 200 });
  });

  const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000);
  test.each([
    ["none", () => undefined, "missing"],
    ["of an old moment", () => ann.sign({ date: minutesAgo(7) }), "too old"],
    ["of the future", () => ann.sign({ date: minutesAgo(-7) }), "future"],
    ["for a foreign session", () => ann.sign({ context: "another proxy" }), "another session"],
    [
      "with a foreign address",
      () => ({ ...ann.sign(), address: new Visitor(proxy, "Ben").address }),
      "another address",
    ],
    ["of another nonce", () => ({ ...ann.sign(), signature: ann.sign({ exp: 300 }).signature }), "does not fit"],
    ["with a high s", () => highS(ann.sign()), "does not fit"],
    ["without a version", () => ({ ...ann.sign(), v: undefined }), "another form"],
  ])("%s", async (_, signature, message) => {
    expect(await ann.ask("captcha", { captcha: null, signature: signature() })).toEqual({
      status: 500,
      body: { error: { code: 401, message: expect.stringContaining(message) } },
    });
  });
});

describe("first coins", () => {
  const captcha = async (known: string | null = null) => {
    const { body } = await ann.prove("captcha", { captcha: known });
    return (body as { data: { id: string; done: boolean; result?: string; img: string } }).data;
  };
  const getCoins = (id: string, address = ann.address) =>
    ann.prove("free/balance", { address, captcha: id, key: "registration" });

  test("a solved captcha brings them once, and again when they got lost", async () => {
    const { id, result } = await captcha();
    expect(await getCoins(id)).toEqual({ status: 403, body: { error: "captcha" } });
    expect(await ann.prove("makecaptcha", { captcha: id, text: result, angles: null })).toEqual({
      status: 200,
      body: { data: { id, done: true } },
    });
    expect(await captcha(id)).toMatchObject({ id, done: true });
    expect(await getCoins(id, "another")).toEqual({ status: 403, body: { error: "error" } });

    const ear = await ann.listen();
    expect(await ear.next()).toMatchObject({ msg: "registered" });
    const { body } = await getCoins(id);
    const txid = (body as { data: string }).data;
    expect(await ear.next()).toMatchObject({ msg: "transaction", txid, amount: "100000000" });
    expect(await getCoins(id)).toEqual({ status: 403, body: { error: "uniq" } });
    world.chain.forget(txid);
    expect(await getCoins(id)).toMatchObject({ status: 200 });
    world.chain.mine();
    expect(await ann.call("txunspent", [ann.address], 1, 9_999_999)).toMatchObject({ body: { data: [{ amount: 1 }] } });
    expect(await getCoins(id)).toEqual({ status: 403, body: { error: "uniq" } });
  });

  test("a person reads the word in the picture and has three tries", async () => {
    const captchas = new Captchas("text");
    const { id, img, ...rest } = captchas.word(null);
    expect(rest).toEqual({ done: false });
    const word = img.replace(/<[^>]*>/g, "");
    const guess = (text: string) => captchas.answer({ captcha: id, text, angles: null });
    expect(() => guess("wrong")).toThrow("captcha");
    expect(captchas.word(id).id).toBe(id);
    expect(guess(word.toUpperCase())).toEqual({ id, done: true });
    const other = captchas.word(null).id;
    for (const error of ["captcha", "captcha", "captchashots", "captcha"])
      expect(() => captchas.answer({ captcha: other, text: "wrong", angles: null })).toThrow(new Denial(error));
  });

  test("tiles have to be turned before the word counts", () => {
    const captchas = new Captchas("told");
    const { id, frames, overlay, result = "", angles = [] } = captchas.hexagons(null);
    expect(frames.map((frame) => frame.length)).toEqual(overlay.map(() => 7));
    expect(() => captchas.answer({ captcha: id, text: result, angles: [] })).toThrow("captchanotequal_angles");
    expect(captchas.answer({ captcha: id, text: result, angles })).toEqual({ id, done: true });
  });
});

describe("faults on order", () => {
  const order = (fault: Fault, times?: number) =>
    proxy.faults.next("sendrawtransactionwithmessage", { accept: true, ...fault }, times);
  const count = () =>
    ann.call("getcontents", ann.address).then(({ body }) => (body as { data: unknown[] | null }).data?.length ?? 0);

  test.each([
    ["a node's refusal", { refuse: 18 }, { status: 500, body: { error: { code: 18 } } }],
    ["code 261", { refuse: 261 }, { status: 261, body: "" }],
    ["a bare status", { status: 503 }, { status: 503, body: "" }],
    ["a proxy's word", { refuse: "iplimit" }, { status: 403, body: { error: "iplimit" } }],
    ["another answer", { data: [] }, { status: 200, body: { data: [] } }],
  ])("%s, then all is well", async (_, fault, answer) => {
    proxy.faults.next("sendrawtransactionwithmessage", fault);
    expect(await sendPost()).toMatchObject(answer);
    expect(await count()).toBe(0);
    expect(await sendPost()).toMatchObject({ status: 200 });
    expect(await count()).toBe(1);
  });

  test("a lost answer, with the transaction taken or not", async () => {
    order({ lose: true, accept: false });
    order({ lose: true });
    order({ refuse: -25 });
    await expect(sendPost()).rejects.toThrow("fetch failed");
    expect(await count()).toBe(0);
    await expect(sendPost()).rejects.toThrow("fetch failed");
    expect(await count()).toBe(1);
    expect(await sendPost()).toMatchObject({ body: { error: { code: -25 } } });
  });

  test("a page in place of JSON", async () => {
    proxy.faults.next("ping", { garbage: true }, 2);
    await expect(ann.ask("ping")).rejects.toThrow(SyntaxError);
    await expect(ann.ask("ping")).rejects.toThrow(SyntaxError);
    expect(await ann.ask("ping")).toMatchObject({ status: 200 });
  });

  test("an answer that begins late or takes its time", async () => {
    const times = async () => {
      const start = performance.now();
      const { host, port } = proxy.record();
      const response = await fetch(`http://${host}:${port}/ping`, { method: "POST" });
      const head = performance.now() - start;
      await response.json();
      return { head, whole: performance.now() - start };
    };
    proxy.faults.next("ping", { late: 60 });
    proxy.faults.next("ping", { slowBody: 60 });
    expect((await times()).head).toBeGreaterThan(50);
    expect((await times()).whole).toBeGreaterThan(50);
  });
});

/** The same signature with its other s, which anybody could make from it. */
function highS(proof: ReturnType<Visitor["sign"]>): ReturnType<Visitor["sign"]> {
  const order = 0xfffffffffffffffffffffffffffffffebaaedce6af48a03bbfd25e8cd0364141n;
  const s = (order - BigInt(`0x${proof.signature.slice(64)}`)).toString(16).padStart(64, "0");
  return { ...proof, signature: proof.signature.slice(0, 64) + s };
}
