import { equalBytes } from "@noble/curves/utils.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import { expect, test } from "vitest";
import { hash160, sha256 } from "./crypto";
import { ECPair } from "./ecpair";
import { payments } from "./payments";
import { chunksOf, isCanonicalScriptSignature, number, OPS, signature as scriptSignature, toStack } from "./script";
import { classify, payTo, types } from "./templates";
import { Transaction, type Output } from "./transaction";
import { TransactionBuilder } from "./transaction-builder";

type Digest = (hashType: number) => Uint8Array;

/** Runs a script as the network does, as far as payments need it, and throws where the network refuses. */
function run(script: Uint8Array, stack: Uint8Array[], digest: Digest, lockTime: number): void {
  const verify = (holds: boolean, what: string) => {
    if (!holds) throw new Error(`refused: ${what}`);
  };
  const top = () => stack.at(-1) ?? new Uint8Array();
  const pop = () => {
    verify(stack.length > 0, "the stack is empty");
    return stack.pop() ?? new Uint8Array();
  };
  const popList = () => Array.from({ length: number.decode(pop()) }, pop);
  const isTrue = (item: Uint8Array) => item.some((byte) => byte !== 0);
  const isSigned = (key: Uint8Array, bytes: Uint8Array) => {
    const { signature, hashType } = scriptSignature.decode(bytes);
    return ECPair.fromPublicKey(key).verify(digest(hashType), signature);
  };
  const operations = new Map<number, () => unknown>([
    [OPS.OP_DUP, () => stack.push(top())],
    [OPS.OP_DROP, pop],
    [OPS.OP_SHA256, () => stack.push(sha256(pop()))],
    [OPS.OP_HASH160, () => stack.push(hash160(pop()))],
    [OPS.OP_EQUAL, () => stack.push(number.encode(Number(equalBytes(pop(), pop()))))],
    [OPS.OP_EQUALVERIFY, () => verify(equalBytes(pop(), pop()), "not equal")],
    [OPS.OP_CHECKLOCKTIMEVERIFY, () => verify(number.decode(top()) <= lockTime, "locked")],
    [OPS.OP_CHECKSIG, () => stack.push(number.encode(Number(isSigned(pop(), pop()))))],
    [
      OPS.OP_CHECKMULTISIG,
      () => {
        const [keys, signatures] = [popList(), popList()];
        // It takes one item too many, and always will
        pop();
        for (const key of keys) if (signatures[0] && isSigned(key, signatures[0])) signatures.shift();
        stack.push(number.encode(Number(signatures.length === 0)));
      },
    ],
  ]);
  const branches: boolean[] = [];
  for (const chunk of chunksOf(script)) {
    if (chunk === OPS.OP_ENDIF) branches.pop();
    else if (chunk === OPS.OP_ELSE) branches.push(!branches.pop());
    else if (branches.includes(false)) continue;
    else if (chunk === OPS.OP_IF) branches.push(isTrue(pop()));
    else if (chunk instanceof Uint8Array || chunk <= OPS.OP_16) stack.push(...toStack([chunk]));
    else operations.get(chunk)?.();
  }
  verify(isTrue(top()), "no true value is left");
}

function spend(transaction: Transaction, vin: number, spent: Output): void {
  const input = transaction.ins[vin];
  if (!input) throw new Error("There is no such input");
  const plain = (script: Uint8Array, stack: Uint8Array[]) =>
    run(script, stack, (hashType) => transaction.hashForSignature(vin, script, hashType), transaction.locktime);
  const witness = (script: Uint8Array, stack: Uint8Array[]) => {
    const digest: Digest = (hashType) => transaction.hashForWitnessV0(vin, script, spent.value, hashType);
    run(script, stack, digest, transaction.locktime);
  };

  const stack = toStack(input.script);
  let { script } = spent;
  if (classify.output(script) === types.P2SH) {
    plain(script, [...stack]);
    script = stack.pop() ?? script;
  }
  const type = classify.output(script);
  const inner = input.witness.at(-1) ?? new Uint8Array();
  if (type === types.P2WPKH) witness(payTo.keyHash(script.slice(2)), [...input.witness]);
  else if (type !== types.P2WSH) plain(script, stack);
  else if (equalBytes(sha256(inner), script.slice(2))) witness(inner, input.witness.slice(0, -1));
  else throw new Error("refused: another script");
}

const ID = "ab".repeat(32);
const VALUE = 100_000;
const [first, second, third] = [1, 2, 3].map((seed) => ECPair.fromPrivateKey(new Uint8Array(32).fill(seed))) as [
  ECPair,
  ECPair,
  ECPair,
];
const pubkey = first.publicKey;
const { address = "" } = payments.p2pkh({ pubkey });
const lock = { secret: "open sesame", lock: 965_504, reciever: address, sender: address };
const inner = {
  p2pkh: payments.p2pkh({ pubkey }),
  p2pk: payments.p2pk({ pubkey }),
  p2ms: payments.p2ms({ m: 2, pubkeys: [first, second, third].map((pair) => pair.publicKey) }),
  p2wpkh: payments.p2wpkh({ pubkey }),
  htlc: payments.htlc({ htlc: lock }),
} as const;

/** An output of this kind, and the transaction that spends it. */
function pay(kind: string): { spent: Output; transaction: Transaction; scripts: readonly (Uint8Array | undefined)[] } {
  const name = kind.split("-").at(-1) as keyof typeof inner;
  const plain = inner[name];
  const program = kind.includes("p2wsh") ? payments.p2wsh({ redeem: { output: plain.output } }) : plain;
  const outer = kind.startsWith("p2sh") ? payments.p2sh({ redeem: { output: program.output } }) : program;
  const spent = { script: outer.output ?? new Uint8Array(), value: VALUE };

  const builder = new TransactionBuilder();
  builder.addInput(ID, 0, undefined, spent.script, lock);
  builder.addOutput(address, VALUE - 1000);
  const witnessScript = program === plain ? undefined : plain.output;
  const redeemScript = outer === program ? undefined : program.output;
  const witnessValue = witnessScript || name === "p2wpkh" ? VALUE : undefined;
  for (const keyPair of name === "p2ms" ? [third, first] : [first])
    builder.sign({ prevOutScriptType: kind, vin: 0, keyPair, redeemScript, witnessScript, witnessValue });
  return { spent, transaction: builder.build(), scripts: [plain.output, program.output] };
}

const kinds: readonly (readonly [kind: string, script: string, witness: string])[] = [
  ["p2pkh", "signature key", ""],
  ["p2pk", "signature", ""],
  ["p2ms", "nothing signature signature", ""],
  ["p2wpkh", "", "signature key"],
  ["htlc", "signature key secret", ""],
  ["p2sh-p2pkh", "signature key script", ""],
  ["p2sh-p2pk", "signature script", ""],
  ["p2sh-p2ms", "nothing signature signature script", ""],
  ["p2sh-p2wpkh", "script", "signature key"],
  ["p2sh-htlc", "signature key secret script", ""],
  ["p2wsh-p2pkh", "", "signature key script"],
  ["p2wsh-p2pk", "", "signature script"],
  ["p2wsh-p2ms", "", "nothing signature signature script"],
  ["p2sh-p2wsh-p2pkh", "program", "signature key script"],
  ["p2sh-p2wsh-p2pk", "program", "signature script"],
  ["p2sh-p2wsh-p2ms", "program", "nothing signature signature script"],
];

test.each(kinds)("%s is spent by the script (%s) and the witness (%s)", (kind, script, witness) => {
  const { spent, transaction, scripts } = pay(kind);
  const known = new Map<string, string>([
    ["", "nothing"],
    [String(pubkey), "key"],
    [String(utf8ToBytes(lock.secret)), "secret"],
    [String(scripts[1]), "program"],
    [String(scripts[0]), "script"],
  ]);
  const words = (items: readonly Uint8Array[]) =>
    items.map((item) => (isCanonicalScriptSignature(item) ? "signature" : known.get(String(item)))).join(" ");
  const [input = { script: new Uint8Array(), witness: [] }] = transaction.ins;
  expect([words(toStack(input.script)), words(input.witness)]).toEqual([script, witness]);

  spend(transaction, 0, spent);
  // Whoever signs says where the coins go
  transaction.outs = [{ script: spent.script, value: VALUE }];
  expect(() => spend(transaction, 0, spent)).toThrow("refused: no true value is left");

  if (kind.includes("htlc")) return;
  const whole = pay(kind).transaction;
  expect(TransactionBuilder.fromTransaction(whole).build().toHex()).toBe(whole.toHex());
});

test("a lock's coins never go back to the sender, however late it is", () => {
  const script = inner.htlc.output ?? new Uint8Array();
  const builder = new TransactionBuilder();
  builder.setLockTime(lock.lock + 1);
  builder.addInput(ID, 0, 0xffff_fffe, script);
  builder.addOutput(address, VALUE - 1000);
  builder.sign({ prevOutScriptType: "htlc", vin: 0, keyPair: first });
  expect(() => spend(builder.build(), 0, { script, value: VALUE })).toThrow("refused: not equal");
});

test("whatever a stranger's transaction holds, it is read or refused", () => {
  let seed = 7;
  const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below;
  const sources = kinds.map(([kind]) => pay(kind).transaction.toBuffer());
  const outcomes = Array.from({ length: 600 }, (_, round) => {
    const bytes = sources[round % sources.length]?.slice() ?? new Uint8Array();
    for (let change = 1 + random(3); change > 0; change--) bytes[random(bytes.length)] = random(256);
    try {
      return TransactionBuilder.fromTransaction(Transaction.fromBuffer(bytes)).buildIncomplete().ins.length;
    } catch (error) {
      return String(error);
    }
  });
  const stated = /: (?:Expected|Invalid|Transaction has|RangeError: value out of range)|out of bounds/;
  expect(outcomes.filter((outcome) => typeof outcome === "string" && !stated.test(outcome))).toEqual([]);
  expect(new Set(outcomes).size).toBeGreaterThan(5);
});
