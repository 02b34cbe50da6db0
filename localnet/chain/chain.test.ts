import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { beforeEach, expect, test } from "vitest";
import { Refusal, type Act } from "../contract";
import { LocalChain } from "./chain";
import { addressOf, asm, keyScript } from "./scripts";
import { plainDigest, witnessDigest } from "./signatures";
import { spend, type Spending } from "./spending";
import { idOf, readTransaction, writeTransaction } from "./transaction";

const COIN = 100_000_000;
const NOW = 1_767_000_000;
const person = (seed: number) => {
  const privateKey = new Uint8Array(32).fill(seed);
  const hash = createHash("ripemd160")
    .update(createHash("sha256").update(secp256k1.getPublicKey(privateKey)).digest())
    .digest();
  return { privateKey, address: addressOf(Uint8Array.of(0x76, 0xa9, 20, ...hash, 0x88, 0xac)) ?? "" };
};
const ann = person(1);
const bert = person(2);

let now: number;
let chain: LocalChain;
let told: [string, number | undefined][];
let check: (act: Act) => void;
beforeEach(() => {
  now = NOW;
  told = [];
  check = () => {};
  chain = new LocalChain({ clock: () => now, check: (act) => check(act) });
  chain.listeners.act.add(({ tag }, height) => told.push([tag, height]));
  chain.give(ann.address, 10 * COIN);
  chain.mine();
  told = [];
});

const refusal = (work: () => unknown): unknown => {
  try {
    return work();
  } catch (error) {
    return error instanceof Refusal ? error.code : error;
  }
};

// One field in each line, as the network writes it
const plain = [
  "02000000", // version 2
  "40c65269", // time 1767032384
  "02", // two inputs
  `01${"00".repeat(30)}ff`, // transaction, last byte first
  "07000000", // its output 7
  "02 51 52", // script of two bytes
  "feffffff", // sequence
  "ab".repeat(32),
  "00000000",
  "00",
  "ffffffff",
  "02", // two outputs
  "0000000000000000", // nothing
  "04 6a 02 68 69", // data "hi"
  "00e1f50500000000", // 100000000 units
  "00", // no script
  "11000000", // lock time 17
];
const withWitness = [...plain.slice(0, 2), "00 01", ...plain.slice(2, -1), "02 01 aa 00", "01 02 bb cc", "11000000"];
const compact = (fields: readonly string[]) => fields.join("").replaceAll(" ", "");

test("reads transactions as they are written, byte by byte", () => {
  const read = readTransaction(compact(plain));
  expect(read).toMatchObject({ version: 2, time: 1_767_032_384, lockTime: 17 });
  expect(read.inputs).toMatchObject([
    { txid: `ff${"00".repeat(30)}01`, vout: 7, sequence: 0xffff_fffe },
    { txid: "ab".repeat(32), vout: 0, sequence: 0xffff_ffff },
  ]);
  expect(read.outputs.map(({ value, script }) => [value, asm(script)])).toEqual([
    [0, "OP_RETURN 6869"],
    [COIN, ""],
  ]);
  expect(Buffer.from(writeTransaction(read)).toString("hex")).toBe(compact(plain));

  const witnessed = readTransaction(compact(withWitness));
  expect(witnessed.inputs.map(({ witness }) => witness.map((item) => Buffer.from(item).toString("hex")))).toEqual([
    ["aa", ""],
    ["bbcc"],
  ]);
  const once = createHash("sha256").update(compact(plain), "hex").digest();
  const id = Buffer.from(createHash("sha256").update(once).digest().toReversed()).toString("hex");
  expect([idOf(read), idOf(witnessed)]).toEqual([id, id]);
});

test("what is cut off, too long or oddly written is no transaction", () => {
  const whole = compact(withWitness);
  for (let end = 0; end < whole.length; end += 2) expect(refusal(() => readTransaction(whole.slice(0, end)))).toBe(-22);
  const broken = [
    `${whole}00`,
    "zz",
    compact(plain).replace("02010000", "fd0200010000"),
    `${whole.slice(0, 20)}ffffffffffffffffff`,
  ];
  expect(broken.map((text) => refusal(() => readTransaction(text)))).toEqual([-22, -22, -22, -22]);
});

test("old signatures cover the time, those of witnesses cover what is published", () => {
  const transaction = readTransaction(compact(plain));
  const signed = compact([
    ...plain.slice(0, 5),
    `19${Buffer.from(keyScript(ann.address)).toString("hex")}`,
    ...plain.slice(6),
    "01000000",
  ]);
  const once = createHash("sha256").update(signed, "hex").digest();
  expect(Buffer.from(plainDigest(transaction, 0, keyScript(ann.address)))).toEqual(
    createHash("sha256").update(once).digest(),
  );

  const vectors = JSON.parse(readFileSync("tests/vectors/bip143.json", "utf8")) as readonly Vector[];
  for (const { version, lockTime, inputs, outputs, signed: signatures } of vectors.slice(0, 2)) {
    const published = {
      version,
      lockTime,
      time: 0,
      inputs: inputs.map(({ hash, index, sequence }) => ({
        txid: Buffer.from(Buffer.from(hash, "hex").toReversed()).toString("hex"),
        vout: index,
        sequence,
        script: new Uint8Array(),
        witness: [],
      })),
      outputs: outputs.map(({ amount, script }) => ({ value: amount, script: Buffer.from(script, "hex") })),
    };
    for (const { input, scriptCode, amount, digest } of signatures)
      expect(
        Buffer.from(witnessDigest(published, input, Buffer.from(scriptCode.slice(6, 46), "hex"), amount)).toString(
          "hex",
        ),
      ).toBe(digest);
  }
});

interface Vector {
  readonly version: number;
  readonly lockTime: number;
  readonly inputs: readonly { readonly hash: string; readonly index: number; readonly sequence: number }[];
  readonly outputs: readonly { readonly amount: number; readonly script: string }[];
  readonly signed: readonly {
    readonly input: number;
    readonly scriptCode: string;
    readonly amount: number;
    readonly digest: string;
  }[];
}

const post = { tag: "share", record: { u: "", c: "", m: "hello", t: ["first"], i: [], l: "en" } };

test("a payment moves coins once, however often it is sent", () => {
  const payment = spend(chain, ann, { pays: { [bert.address]: 3 * COIN } });
  const txid = chain.send(payment);
  expect([
    chain.send(payment),
    chain.transaction(txid).confirmations,
    chain.unspent([ann.address, bert.address]),
  ]).toEqual([txid, 0, []]);
  chain.mine(2);
  expect(chain.transaction(txid)).toMatchObject({ confirmations: 2, vin: [{ address: ann.address, value: 10 }] });
  expect(chain.unspent([bert.address])).toMatchObject([{ amount: 3, tessarinetx: false }]);
  expect(chain.unspent([ann.address])).toMatchObject([{ amount: 6.99999999 }]);
  expect(told).toEqual([
    ["", undefined],
    ["", chain.height - 1],
  ]);
  expect(["ab", "0".repeat(64)].map((id) => refusal(() => chain.transaction(id)))).toEqual([-8, -5]);
});

test("an act is filed with its record, and only with the one that was signed", () => {
  const hexText = spend(chain, ann, { act: post });
  const changed = { ...post.record, m: "bye" };
  expect([
    refusal(() => chain.send(hexText, changed, "share")),
    refusal(() => chain.send(hexText, post.record, "video")),
    refusal(() => chain.send(hexText)),
  ]).toEqual([21, 21, 21]);
  check = () => {
    throw new Refusal(17);
  };
  expect(refusal(() => chain.send(hexText, post.record, "share"))).toBe(17);
  check = ({ author, burnt }) => expect([author, burnt]).toEqual([ann.address, 1]);
  const txid = chain.send(hexText, post.record, "share");
  expect(chain.transaction(txid).vout[0]?.scriptPubKey).toMatchObject({ type: "nulldata", addresses: [""] });
});

test.each<[string, unknown, (spending: Spending) => string]>([
  ["somebody else's coins", -26, (spending) => spend(chain, { ...bert, address: ann.address }, spending)],
  ["a changed amount", -26, (spending) => spend(chain, ann, spending).replace("00a3e111", "00a2e111")],
  ["a clock that is a day off", -26, (spending) => spend(chain, ann, { ...spending, time: NOW + 86_400 })],
  [
    "coins that do not exist",
    -25,
    (spending) => {
      const other = new LocalChain({ clock: () => now - 1, check });
      other.give(ann.address, 5 * COIN);
      other.mine();
      return spend(other, ann, spending);
    },
  ],
])("%s are refused", (_, code, make) => {
  expect(refusal(() => chain.send(make({ pays: { [bert.address]: 3 * COIN } })))).toBe(code);
  expect(told).toEqual([]);
});

test("coins are spent once: while the first payment waits, and when it is in a block", () => {
  const [first, second] = [1, 2].map((coins) => spend(chain, ann, { pays: { [bert.address]: coins * COIN } }));
  const txid = chain.send(first ?? "");
  expect(refusal(() => chain.send(second ?? ""))).toBe(-26);
  chain.forget(txid);
  expect(refusal(() => chain.transaction(txid))).toBe(-5);
  chain.send(second ?? "");
  chain.mine();
  expect(refusal(() => chain.send(first ?? ""))).toBe(-25);
});

test("a planned post waits for its time", () => {
  const lockTime = NOW + 3600;
  const txid = chain.send(spend(chain, ann, { act: post, time: lockTime, lockTime }), post.record, "share");
  chain.mine();
  expect([told, chain.transaction(txid).confirmations]).toEqual([[], 0]);
  now = lockTime;
  chain.mine();
  expect(told).toEqual([
    ["share", undefined],
    ["share", chain.height],
  ]);
});
