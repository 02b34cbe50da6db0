import { bytesToHex, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { afterEach, expect, test } from "vitest";
import { LocalChain } from "../../localnet/chain/chain";
import { ECPair } from "../chain/ecpair";
import { payments } from "../chain/payments";
import { TransactionBuilder } from "../chain/transaction-builder";
import { Settings, UserInfo } from "./account";
import { Collection } from "./collection";
import { Comment } from "./comment";
import { fromRecord, kits } from "./kits";
import { digestOf } from "./digest";
import { tagOf, type Payload, type RecordOf } from "./payload";
import { surroundings } from "./surroundings";
import { CScore, ModVote } from "./scores";
import { Share } from "./share";

const { ...alone } = surroundings;
afterEach(() => {
  Object.assign(surroundings, alone);
});

const COIN = 100_000_000;
const key = ECPair.fromPrivateKey(new Uint8Array(32).fill(1));
const address = payments.p2pkh({ pubkey: key.publicKey }).address ?? "";
const id = "ab".repeat(32);
const article = { blocks: [{ type: "paragraph", data: { text: "Привет" } }], version: "2.0" };
const comment = {
  postid: id,
  msgparsed: { message: "100% «да» 👍", url: "", images: ["https://imgur.com/a.jpg"], info: "" },
};
const post = { caption: "Hi", message: "Hello", tags: ["A-B c", "two"], images: [], language: "en" };

// What the queue keeps of each kind, and the word in its transaction
const acts: readonly (readonly [RecordOf, string])[] = [
  ...["subscribe", "subscribePrivate", "unsubscribe", "blocking", "unblocking"].map(
    (type) => [{ type, vsaddress: address }, type] as const,
  ),
  [{ type: "upvoteShare", share: id, value: 5, vsaddress: address }, "upvoteShare"],
  [{ type: "cScore", commentid: id, value: "-1", vsaddress: address }, "cScore"],
  [{ type: "complainShare", share: id, reason: 3 }, "complainShare"],
  [{ type: "modFlag", s2: id, s3: address, i1: 2 }, "modFlag"],
  [{ type: "modVote", s2: id, i1: 0 }, "modVote"],
  [{ type: "contentBoost", txid: id, amount: 2 }, "contentBoost"],
  [{ type: "comment", ...comment, parentid: id, answerid: id }, "comment"],
  [{ type: "comment", ...comment, id }, "commentEdit"],
  [{ type: "comment", postid: id, id, delete: true }, "commentDelete"],
  [{ type: "share", ...post }, "share"],
  [{ type: "share", ...post, txidEdit: id, txidRepost: id }, "share"],
  [{ type: "share", ...post, url: "peertube://video.example/abc/stream" }, "video"],
  [{ type: "share", ...post, url: "peertube://video.example/abc/audio" }, "audio"],
  [{ type: "share", ...post, message: article, settings: { v: "a", version: 2 } }, "article"],
  [
    { type: "collection", c: "Best", i: "https://imgur.com/a.jpg", l: "en", contentIds: [id], s: '{"m":"All"}' },
    "collection",
  ],
  [
    {
      type: "userInfo",
      name: "Ann",
      about: "Me",
      language: "en",
      addresses: '[{"currency":"BTC","address":"1"}]',
      keys: "a,b",
    },
    "userInfo",
  ],
  [{ type: "accDel" }, "accDel"],
  [{ type: "accSet", d: { pin: id, monetization: false, paidsubscription: 5, cover: "" } }, "accSet"],
  [{ type: "contentDelete", txidEdit: id }, "contentDelete"],
  [
    {
      type: "miniapp",
      address,
      id: "app.example",
      name: "App",
      scope: "app.example",
      description: "It",
      tags: ["a"],
      hash: id,
    },
    "miniapp",
  ],
  [{ type: "vdxaccount", address, tags: ["a"], geohash: "u33" }, "vdxaccount"],
  [
    {
      type: "vdxoffer",
      address,
      language: "en",
      caption: "Bike",
      description: "Old",
      tag: "bike",
      tags: [],
      condition: [],
      images: [],
      geohash: "u",
      price: 3,
    },
    "vdxoffer",
  ],
];

test.each(acts.map(([record, tag]) => ({ record, tag, type: String(record["type"]) })))(
  "the node takes $type as $tag, and it survives a restart",
  ({ record, tag }) => {
    const payload = fromRecord(record) as Payload;
    expect([payload.validation(), tagOf(payload)]).toEqual([undefined, tag]);

    const chain = new LocalChain({ clock: () => Math.floor(Date.now() / 1000), check: () => {} });
    const coin = chain.give(address, 10 * COIN);
    chain.mine();
    const data = [utf8ToBytes(tag), digestOf(payload.serialize?.() ?? ""), utf8ToBytes(payload.opreturn?.() ?? "")];
    const builder = new TransactionBuilder();
    builder.addInput(coin, 0, undefined, payments.p2pkh({ address }).output);
    builder.addOutput(payments.embed({ data: data.filter(({ length }) => length > 0) }).output ?? new Uint8Array(), 0);
    builder.addOutput(address, 9 * COIN);
    builder.sign({ prevOutScriptType: "p2pkh", vin: 0, keyPair: key });
    const sent = JSON.parse(JSON.stringify(payload.export())) as RecordOf;
    expect(chain.send(builder.build().toHex(), sent, tag)).toMatch(/^[\da-f]{64}$/);

    const again = fromRecord(JSON.parse(JSON.stringify(payload.export(true))) as RecordOf) as Payload;
    expect([again.serialize?.(), again.export(), again.export(true)]).toEqual([
      payload.serialize?.(),
      payload.export(),
      payload.export(true),
    ]);
  },
);

test("every kind is known by its type; what is no act is none", () => {
  const tried = new Set(acts.map(([record]) => fromRecord(record)?.type));
  const kinds: readonly Payload[] = Object.values(kits.c).map((Kind) => new Kind());
  // Payments alone have no word of their own
  expect(kinds.flatMap((kind) => (kind.serialize && !tried.has(kind.type) ? kind.type : []))).toEqual([]);
  expect(fromRecord({ type: "deleteAccount" })?.type).toBe("accDel");
  expect([fromRecord({ type: "toString" }), fromRecord({ type: "comment", msg: "{" })]).toEqual([undefined, undefined]);
});

const share = (fields: RecordOf) => fromRecord({ type: "share", ...post, ...fields });
test.each<[string | undefined, Payload | undefined]>([
  ["message", share({ caption: "", message: "" })],
  ["message", share({ caption: " ", message: "\n " })],
  ["videocaption", share({ caption: "", url: "peertube://video.example/abc" })],
  ["url", share({ caption: "", message: "a".repeat(29), url: "https://a.example" })],
  [undefined, share({ caption: "", message: "a".repeat(30), url: "https://a.example" })],
  [
    undefined,
    share({
      caption: "",
      message: "",
      url: "https://a.example",
      caption2: "",
      images: ["https://imgur.com/a.jpg"],
      txidRepost: id,
    }),
  ],
  ["ntime1", share({ settings: { t: "1" } })],
  ["tags", share({ tags: [] })],
  [undefined, share({ tags: [], txidRepost: id })],
  [undefined, share({ tags: ["zelt_commerce"] })],
  ["zelt_commerce_tag", share({ tags: ["zelt_commerce", "a"] })],
  ["content", fromRecord({ type: "comment", postid: id })],
  ["messagelength", fromRecord({ type: "comment", postid: id, msgparsed: { message: "a".repeat(916) } })],
  ["share", fromRecord({ type: "upvoteShare", share: id, value: 0 })],
  ["comment", fromRecord({ type: "cScore", commentid: id, value: 1 })],
  ["verdict", fromRecord({ type: "modVote", s2: id, i1: 2 })],
  ["namelength", fromRecord({ type: "userInfo", name: "a".repeat(21) })],
  ["tessarine", fromRecord({ type: "userInfo", name: "Tess-Arine Fan" })],
  ["amount", fromRecord({ type: "contentBoost", txid: id, amount: -2 })],
  ["price", fromRecord({ ...acts.at(-1)?.[0], price: -1 })],
])("%s", (code, payload) => {
  expect(payload?.validation()).toBe(code);
});

test("fields keep only what they may hold", () => {
  const made = new Share("en");
  made.tags.set(Array.from({ length: 15 }, (_, index) => `tag${index}`));
  expect([made.tags.set("one more"), made.tags.v.length]).toEqual([false, 15]);
  made.tags.set(["A-B c", ""]);
  expect(made.tags.v).toEqual(["ab_c"]);
  surroundings.completedTopics = () => 3;
  expect(made.tags.set(["a", "b"])).toBe(false);
  const waiting = new Share("en");
  waiting.import({ t: ["a", "b"] });
  expect(waiting.tags.v).toEqual(["a", "b"]);

  const collection = new Collection("en");
  collection.caption.set(`<b>${"a".repeat(120)}</b>`);
  collection.contentIds.set([id, id.toUpperCase(), id, "ab"]);
  collection.setMessage("b".repeat(1200));
  collection.image.set("https://elsewhere.example/a.jpg");
  expect([collection.caption.v.length, collection.contentIds.v, collection.message.length, collection.image.v]).toEqual(
    [100, [id], 1000, ""],
  );

  const person = new UserInfo();
  const [btc, ltc] = ["BTC", "LTC"].map((currency) => ({ currency, address }));
  person.addresses.set(btc);
  person.addresses.set([btc, ltc] as never);
  expect(person.addresses.v).toEqual([btc, ltc]);
  person.import(person.export());
  expect(person.addresses.v).toEqual([btc, ltc]);

  const settings = new Settings();
  expect(settings.serialize()).toBe('{"pin":"","monetization":"","paidsubscription":"","cover":""}');
  settings.monetization.set("yes");
  settings.paidsubscription.set(NaN);
  expect([settings.monetization.v, settings.paidsubscription.v]).toEqual(["", 0]);
  settings.monetization.set(false);
  expect(settings.monetization.v).toBe(false);

  const vote = new ModVote();
  vote.import({ s2: "case", i1: 0 });
  expect(vote.serialize()).toBe("case0");
  const score = new CScore();
  score.import({ commentid: "c", value: "-1", vsaddress: "P" });
  expect([score.serialize(), score.opreturn(), score.export()]).toEqual([
    "c-1",
    "P -1",
    { commentid: "c", value: "-1" },
  ]);
});

test("a link's picture stays away when its author wants that", () => {
  const made = share({ url: "https://a.example", settings: { image: "r" } }) as Share;
  expect((fromRecord(made.export(true)) as Share).settings.image).toBe("r");
  made.url.set("https://b.example");
  expect(made.settings.image).toBe("");
});

test("pictures are uploaded in their places; one that fails holds the act back", async () => {
  const made = new Comment(id);
  made.images.set(["https://imgur.com/a.jpg", "data:image/png;base64,AA", "data:image/png;base64,BB"]);
  const upload = (image: string) =>
    image.endsWith("BB") ? Promise.reject(new Error("full")) : Promise.resolve("https://new");
  await made.uploadImages(upload);
  expect([made.images.v, made.checkloaded()]).toEqual([
    ["https://imgur.com/a.jpg", "https://new", "data:image/png;base64,BB"],
    true,
  ]);
  const person = new UserInfo();
  person.image.set("data:image/png;base64,BB");
  await expect(person.uploadImages(upload)).rejects.toThrow("full");
});

test("a video waits for its server", async () => {
  const video = share({ url: "peertube://video.example/abc" }) as Share;
  const asked = await Promise.all([
    video.canSend(() => Promise.resolve(true)),
    video.canSend(() => Promise.reject(new Error("silent"))),
    (share({}) as Share).canSend(() => Promise.resolve(false)),
  ]);
  expect(asked).toEqual([true, false, true]);
  expect(bytesToHex(digestOf(""))).toBe(
    bytesToHex(hexToBytes("5df6e0e2761359d30a8275058e299fcc0381534545f55cf43e41983f5d4c9456")),
  );
});
