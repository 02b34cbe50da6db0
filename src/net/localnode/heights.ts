/**
 * What nodes say of their chain, and what most of them say. Anybody can run a node: a single one's height, time or blocks are a claim, and who
 * differs from most is not asked until it agrees again.
 */

export interface Block {
  readonly height: number;
  readonly hash: string;
}

/** What a node has just said. */
export interface Claim extends Block {
  /** Seconds since 1970; news of blocks don't tell the node's own. */
  readonly time?: number;
  /** Latest blocks, as far as it tells them. */
  readonly blocks?: readonly Block[];
}

interface Voice {
  readonly isSeed: boolean;
  height: number;
  /** Milliseconds since 1970 at which the node has said so. */
  at: number;
  clock: Clock | undefined;
  hashes: Map<number, string>;
  /** It isn't asked any more, so it has no say about the height. The blocks that it has named still count. */
  isResting?: boolean;
}

interface Clock {
  /** Seconds between the node's clock and this device's. */
  readonly ahead: number;
  /**
   * Milliseconds by which the device's clock was ahead of `performance.now()`, which nobody can set. When that changes,
   * somebody has set the clock, or the device has slept.
   */
  readonly lead: number;
}

/** A node whose height differs from that of most by more than this is in the minority. */
export const TOLERANCE = 10;
/** The latest blocks may differ for a while; deeper ones don't. */
const DEEP = 3;
/** With fewer voices nobody is in the minority. */
const QUORUM = 3;
const REMEMBERED = 30;
/**
 * Milliseconds after which a voice doesn't count any more if there are newer ones. Otherwise the first node to answer
 * after a night would be in the minority.
 */
const FRESH = 600_000;
/** Milliseconds by which a clock may drift; whatever is more has been set, or the device has slept. */
const DRIFT = 30_000;

export class Heights {
  readonly #now: () => number;
  readonly #voices = new Map<string, Voice>();

  constructor(now: () => number) {
    this.#now = now;
  }

  note(key: string, claim: Claim, isSeed: boolean): void {
    const known = this.#voices.get(key);
    const voice = voiceOf(claim, isSeed, this.#now());
    // A single block continues what the node has told; a list replaces it
    if (known && !claim.blocks) voice.hashes = recent(new Map([...known.hashes, ...voice.hashes]), claim.height);
    voice.clock ??= known?.clock;
    this.#voices.set(key, voice);
  }

  rest(key: string): void {
    const voice = this.#voices.get(key);
    if (voice) voice.isResting = true;
  }

  forget(key: string): void {
    this.#voices.delete(key);
  }

  /** Whether it has a say about the height. */
  hears(key: string): boolean {
    return this.#voices.get(key)?.isResting === undefined && this.#voices.has(key);
  }

  clear(): void {
    this.#voices.clear();
  }

  get common(): { readonly height: number; readonly hash: string; readonly time: number } | undefined {
    const most = this.#most;
    if (most.length === 0) return undefined;
    const height = middle(most, ({ height: one }) => one);
    const valid = most.filter((voice) => this.#isValid(voice.clock));
    const clocks = valid.length > 0 ? valid : most.filter(({ clock }) => clock !== undefined);
    const ahead = clocks.length > 0 ? middle(clocks, ({ clock }) => clock?.ahead ?? 0) : 0;
    return { height, hash: hashAt(most, height) ?? "", time: Math.floor(this.#now() / 1000 + ahead) };
  }

  /** False when the device's clock has been set since anybody has told the time. */
  get knowsTime(): boolean {
    return this.#most.some(({ clock }) => this.#isValid(clock));
  }

  /**
   * Whether a few agree with each other, a seed among them: the pool begins with those. Without a seed they might be
   * several nodes of one person who was the first to answer.
   */
  get isCertain(): boolean {
    const most = this.#most;
    return most.length >= QUORUM && seedsIn(most) > 0;
  }

  /** Whether the node belongs to most. A stranger is judged by its `claim`, before it has a voice. */
  agrees(key: string, claim?: Claim): boolean {
    const voice = claim ? voiceOf(claim, false, this.#now()) : this.#voices.get(key);
    const voices = this.#fresh;
    if (!voice || voices.length < QUORUM) return true;
    const most = this.#most;
    const height = middle(most, ({ height: one }) => one);
    return Math.abs(voice.height - height) <= TOLERANCE && !isApart(voice, this.#all, height - DEEP);
  }

  #isValid(clock: Clock | undefined): boolean {
    return clock !== undefined && Math.abs(leadOf(this.#now()) - clock.lead) < DRIFT;
  }

  get #all(): readonly Voice[] {
    return [...this.#voices.values()];
  }

  get #fresh(): readonly Voice[] {
    const all = this.#all.filter(({ isResting }) => !isResting);
    const fresh = all.filter(({ at }) => Math.abs(this.#now() - at) < FRESH);
    return fresh.length > 0 ? fresh : all;
  }

  /** The largest group that says nearly the same; of equal ones that with more seeds, then the one further on. */
  get #most(): readonly Voice[] {
    const voices = this.#fresh;
    let best: readonly Voice[] = [];
    for (const { height } of voices.toSorted((one, other) => other.height - one.height)) {
      const near = voices.filter((voice) => Math.abs(voice.height - height) <= TOLERANCE);
      const group = near.filter((voice) => !isApart(voice, this.#all, height - DEEP));
      if (group.length > best.length || (group.length === best.length && seedsIn(group) > seedsIn(best))) best = group;
    }
    return best;
  }
}

function voiceOf({ height, hash, time, blocks = [] }: Claim, isSeed: boolean, now: number): Voice {
  const hashes = new Map([...blocks, { height, hash }].map((block) => [block.height, block.hash]));
  return {
    isSeed,
    height,
    at: now,
    clock: time === undefined ? undefined : { ahead: time - now / 1000, lead: leadOf(now) },
    hashes: recent(hashes, height),
  };
}

function leadOf(now: number): number {
  return now - performance.now();
}

function recent(hashes: ReadonlyMap<number, string>, height: number): Map<number, string> {
  return new Map([...hashes].filter(([one, hash]) => one > height - REMEMBERED && one <= height && hash !== ""));
}

/** Names another hash than most for a deep block that enough of them know. */
function isApart(voice: Voice, voices: readonly Voice[], deepest: number): boolean {
  // Counts steps, not heights: of an absurdly large height one less is the same number, and the loop would never end
  for (let depth = 0; depth < REMEMBERED; depth += 1) {
    const height = deepest - depth;
    const hash = voice.hashes.get(height);
    if (hash === undefined || voices.filter(({ hashes }) => hashes.has(height)).length < QUORUM) continue;
    return hash !== hashAt(voices, height);
  }
  return false;
}

/** What most call the block; seeds decide between equal numbers. */
function hashAt(voices: readonly Voice[], height: number): string | undefined {
  const weights = new Map<string, number>();
  for (const { hashes, isSeed } of voices) {
    const hash = hashes.get(height);
    if (hash !== undefined) weights.set(hash, (weights.get(hash) ?? 0) + 1 + (isSeed ? 1 / 1024 : 0));
  }
  return [...weights].toSorted(([, one], [, other]) => other - one)[0]?.[0];
}

/** What more than half of them reach; where both halves are equal, the one with more seeds decides. */
function middle(voices: readonly Voice[], value: (voice: Voice) => number): number {
  const ordered = voices.toSorted((one, other) => value(other) - value(one));
  const half = ordered.length / 2;
  const upper = ordered.slice(0, half);
  const isEven = Number.isInteger(half);
  const place = isEven && seedsIn(upper) > seedsIn(ordered.slice(half)) ? half - 1 : Math.floor(half);
  const chosen = ordered[place];
  return chosen ? value(chosen) : 0;
}

function seedsIn(voices: readonly Voice[]): number {
  return voices.filter(({ isSeed }) => isSeed).length;
}
