/** Payments to the hash of a script. What opens the script is a payment of its own, the `redeem`. */
import { equalBytes } from "@noble/curves/utils.js";
import { fromBase58Check, fromBech32, toBase58Check, toBech32 } from "./address";
import { hash160, sha256 } from "./crypto";
import { activeNetwork } from "./networks";
import {
  derive,
  differs,
  expectSeeds,
  expectTypes,
  hashOfAddress,
  NOTHING,
  programOfAddress,
  refuse,
  sameHash,
  sameStacks,
  type Given,
  type Payment,
  type PaymentOptions,
} from "./payment";
import { chunksOf, compile, decompile, isCanonicalPubKey, isPushOnly, toStack, type Chunk } from "./script";
import { classify, payTo, types } from "./templates";

/** Whoever spends has to push the whole script: coins behind a longer one are lost. */
const LONGEST_PUSH = 520;

/**
 * To the hash of a script. The input that spends it pushes what opens the inner script, and then the inner script
 * itself.
 */
export function p2sh(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "address", "hash", "output", "redeem", "input");
  expectTypes(given, { hash: 20, output: 23 });
  const network = given.network ?? given.redeem?.network ?? activeNetwork();
  const payment: Payment = derive(
    { ...given, network },
    {
      name: () => nameWith("p2sh", payment.redeem),
      address: () => payment.hash && toBase58Check(payment.hash, network.scriptHash),
      hash: () => {
        if (given.output) return given.output.slice(2, 22);
        if (given.address) return fromBase58Check(given.address).hash;
        return payment.redeem?.output && hash160(payment.redeem.output);
      },
      output: () => payment.hash && payTo.scriptHash(payment.hash),
      redeem: () => given.input && { network, ...splitInput(given.input), witness: given.witness ?? [] },
      input: () => {
        const { input, output } = given.redeem ?? {};
        return input && output && compile([...chunksOf(input), output]);
      },
      witness: () => payment.redeem?.witness ?? (payment.input ? [] : undefined),
    },
  );
  if (!validate) return payment;

  const check = sameHash();
  if (given.address) check(hashOfAddress(given.address, network.scriptHash));
  if (given.hash) check(given.hash);
  if (given.output) {
    refuse(classify.output(given.output) !== types.P2SH, "Output is invalid");
    check(given.output.slice(2, 22));
  }
  const checkRedeem = ({ output, input, witness }: Payment) => {
    if (output) {
      refuse((decompile(output)?.length ?? 0) === 0, "Redeem.output too short");
      refuse(output.length > LONGEST_PUSH, "Redeem.output too long");
      check(hash160(output));
    }
    if (!input) return;
    const [hasInput, hasWitness] = [input.length > 0, (witness?.length ?? 0) > 0];
    refuse(!hasInput && !hasWitness, "Empty input");
    refuse(hasInput && hasWitness, "Input and witness provided");
    refuse(hasInput && !isPushOnly(decompile(input)), "Non push-only scriptSig");
  };
  if (given.input) {
    const chunks = decompile(given.input) ?? [];
    refuse(chunks.length === 0, "Input too short");
    refuse(!(chunks.at(-1) instanceof Uint8Array), "Input is invalid");
    checkRedeem({ ...splitInput(given.input), witness: given.witness ?? [] });
  }
  if (given.redeem) {
    refuse(given.redeem.network !== undefined && given.redeem.network !== network, "Network mismatch");
    if (given.input) {
      const { output, input } = splitInput(given.input);
      refuse(differs(given.redeem.output, output), "Redeem.output mismatch");
      refuse(differs(given.redeem.input, input), "Redeem.input mismatch");
    }
    checkRedeem(given.redeem);
  }
  if (given.witness && given.redeem?.witness)
    refuse(!sameStacks(given.witness, given.redeem.witness), "Witness and redeem.witness mismatch");
  return payment;
}

/**
 * To the hash of a script, spent by a witness: it holds what opens the inner script, and then the inner script itself.
 */
export function p2wsh(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "address", "hash", "output", "redeem", "witness");
  expectTypes(given, { hash: 32, output: 34, input: 0 });
  const network = given.network ?? given.redeem?.network ?? activeNetwork();
  const { redeem } = given;
  // What a script would push goes into the witness instead
  const pushes = redeem?.output?.length && redeem.input?.length ? decompile(redeem.input) : null;
  const moved = isPushOnly(pushes) && {
    name: redeem?.name,
    network: redeem?.network,
    output: redeem?.output,
    input: NOTHING,
    witness: toStack(pushes),
  };
  const payment: Payment = derive(
    { ...given, network, redeem: moved || redeem },
    {
      name: () => nameWith("p2wsh", payment.redeem),
      address: () => payment.hash && toBech32(payment.hash, 0, network.bech32),
      hash: () => {
        if (given.output) return given.output.slice(2);
        if (given.address) return fromBech32(given.address).data;
        return payment.redeem?.output && sha256(payment.redeem.output);
      },
      output: () => payment.hash && payTo.witness(payment.hash),
      redeem: () => {
        const output = given.witness?.at(-1);
        return output && { output, input: NOTHING, witness: given.witness?.slice(0, -1) ?? [] };
      },
      input: () => (payment.witness ? NOTHING : undefined),
      witness: () => {
        const { output, witness } = moved || (redeem ?? {});
        return output && witness && [...witness, output];
      },
    },
  );
  if (!validate) return payment;

  const check = sameHash();
  if (given.address) check(programOfAddress(given.address, network.bech32, 32));
  if (given.hash) check(given.hash);
  if (given.output) {
    refuse(classify.output(given.output) !== types.P2WSH, "Output is invalid");
    check(given.output.slice(2));
  }
  if (redeem) {
    refuse(redeem.network !== undefined && redeem.network !== network, "Network mismatch");
    const input = redeem.input ?? NOTHING;
    refuse(input.length > 0 && (redeem.witness?.length ?? 0) > 0, "Ambiguous witness source");
    if (redeem.output) {
      refuse((decompile(redeem.output)?.length ?? 0) === 0, "Redeem.output is invalid");
      check(sha256(redeem.output));
    }
    refuse(!isPushOnly(decompile(input)), "Non push-only scriptSig");
    if (given.witness && redeem.witness)
      refuse(!sameStacks(given.witness, redeem.witness), "Witness and redeem.witness mismatch");
    const parts = [input, redeem.output ?? NOTHING].flatMap((part) => decompile(part) ?? []);
    refuse(parts.some(isLongKey), "redeem.input or redeem.output contains uncompressed pubkey");
  }
  const script = given.witness?.at(-1);
  if (script) {
    refuse(redeem?.output !== undefined && !equalBytes(redeem.output, script), "Witness and redeem.output mismatch");
    const parts = [...(given.witness ?? []), ...(decompile(script) ?? [])];
    refuse(parts.some(isLongKey), "Witness contains uncompressed pubkey");
  }
  return payment;
}

function splitInput(input: Uint8Array): Pick<Payment, "output" | "input"> {
  const chunks = chunksOf(input);
  const output = chunks.at(-1);
  return { output: output instanceof Uint8Array ? output : undefined, input: compile(chunks.slice(0, -1)) };
}

function nameWith(name: string, inner: Payment | undefined): string {
  return inner?.name ? `${name}-${inner.name}` : name;
}

/** Witnesses take short keys only. */
function isLongKey(chunk: Chunk): boolean {
  return chunk instanceof Uint8Array && chunk.length === 65 && isCanonicalPubKey(chunk);
}
