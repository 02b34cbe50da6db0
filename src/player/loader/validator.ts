/**
 * Compares pieces of a film with the digests that its server publishes, so that neither other viewers nor servers with a copy can slip in
 * something else.
 */
import { bytesToHex } from "../../base/hex-bytes";
import { Scope } from "../../base/scope";
import type { Segment } from "../segment-store";
import type { LoaderWorld, SegmentValidator } from "./contract";
import { request } from "./http-downloads-request";
import { nameOf } from "./redundancy";

type Whole = Segment & { readonly data: ArrayBuffer };
type Digests = Readonly<Record<string, unknown>>;

const ATTEMPTS = 3;
const PAUSE = 1000;
const QUIET = 10_000;
const LONGEST = 60_000;

/**
 * The digests of a long film are heavy, and would be in the way of its first picture: their fetch begins with the first piece that is to be
 * checked, or with `begin`.
 */
export function segmentValidatorFactory(
  world: LoaderWorld,
  hashesUrl: string,
  isLive: boolean,
  log: (message: string) => void = () => {},
): SegmentValidator {
  let [asked, known] = [undefined as Promise<Digests> | undefined, undefined as Digests | undefined];
  let isIncomplete = false;
  const ask = (isAnew = false): Promise<Digests> => {
    if (asked && !isAnew) return asked;
    const asking = (asked = fetchDigests(world, hashesUrl, isAnew));
    asking.then(
      (digests) => (known = digests),
      () => {
        if (asked === asking) asked = undefined;
      },
    );
    return asking;
  };
  const validate = async (segment: Whole, attempt: number): Promise<void> => {
    if (isLive) await pause();
    const name = nameOf(segment.url);
    const digests = await ask();
    if (!Object.hasOwn(digests, name)) {
      if (attempt > ATTEMPTS || isIncomplete) {
        // A recorded film gets no further digests, so its other pieces needn't ask for them again
        isIncomplete = !isLive;
        throw new Error(`Unknown segment name ${name} in segment validator`);
      }
      log(`Refetching sha segments for ${name}`);
      await pause();
      // If this request fails, the next try hears of it: it waits for the same one
      ask(true).catch(() => {});
      return validate(segment, attempt + 1);
    }
    const key = keyOf(segment);
    const expected = expectedOf(digests, segment);
    if (expected === undefined) throw new Error(`Unknown segment name ${name}/${key} in segment validator`);
    const digest = await digestOf(segment.data);
    if (digest !== expected)
      throw new Error(
        `Hashes does not correspond for segment ${name}/${key}(expected: ${expected} instead of ${digest})`,
      );
  };
  return Object.assign((segment: Whole) => validate(segment, 1), {
    begin: async () => {
      await ask();
    },
    // The digests of live pieces come after them: whoever waited would always be behind
    knows: (segment: Segment) => !isLive && known !== undefined && expectedOf(known, segment) !== undefined,
  });
}

async function fetchDigests(world: LoaderWorld, url: string, isAnew: boolean): Promise<Digests> {
  const asking = new Scope();
  const { data } = await request(
    world,
    {
      url,
      priority: "low",
      ...(isAnew && { cache: "no-cache" }),
      hasFailed: (quiet, whole) => quiet >= QUIET || whole >= LONGEST,
    },
    asking,
  );
  const digests: unknown = JSON.parse(new TextDecoder().decode(data));
  if (typeof digests !== "object" || digests === null) throw new Error("The digests can't be read");
  return digests as Digests;
}

/** The digest that the server names for a segment, which may be a whole file or a range of one. */
function expectedOf(digests: Digests, segment: Segment): string | undefined {
  const name = nameOf(segment.url);
  const entry = Object.hasOwn(digests, name) ? digests[name] : undefined;
  const key = keyOf(segment);
  const digest: unknown =
    typeof entry === "object" && entry !== null && Object.hasOwn(entry, key) ? (entry as Digests)[key] : entry;
  return typeof digest === "string" ? digest : undefined;
}

function keyOf({ range }: Segment): string {
  return range?.replace("bytes=", "") ?? "";
}

async function digestOf(data: ArrayBuffer): Promise<string> {
  // Missing where the page came over plain http
  const subtle = globalThis.crypto?.subtle as SubtleCrypto | undefined;
  const digest = subtle
    ? new Uint8Array(await subtle.digest("SHA-256", data))
    : (await import("@noble/hashes/sha2.js")).sha256(new Uint8Array(data));
  return bytesToHex(digest);
}

function pause(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, PAUSE));
}
