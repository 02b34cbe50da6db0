/**
 * The rules by which the player picks a quality by itself: which one it loads next, and when it gives up a piece that
 * comes too slowly for a smaller one. These are pure functions, so that tests can try them with figures. Times are
 * seconds unless a name says otherwise, rates bits a second.
 */

/** What is used of one of the engine's qualities. */
export interface Quality {
  readonly maxBitrate: number;
  readonly codecSet: string;
  readonly loadError: number;
  readonly details?: QualityDetails | undefined;
}

export interface QualityDetails {
  readonly live: boolean;
  readonly averagetargetduration?: number | undefined;
  readonly partTarget?: number;
}

export interface Situation {
  /** The smallest first. */
  readonly levels: readonly (Quality | undefined)[];
  readonly minAutoLevel: number;
  readonly maxAutoLevel: number;
  /** Index of the quality in which the last piece came. */
  readonly lastLevel: number;
  readonly estimate: number;
  /** Duration of the piece that is being loaded; 0 if there is none. */
  readonly duration: number;
  readonly isPart: boolean;
  /** How long playback goes on with what is there, at its speed. */
  readonly buffer: number;
  /** How long the piece took by which the engine tests the line at the start (`bitrateTest`); 0 if there was none. */
  readonly testDelay: number;
}

export interface Factors {
  /** Which part of the estimated bandwidth counts for qualities up to the present one. */
  readonly factor: number;
  /** The same for higher qualities. It is smaller, so that the picture doesn't jump to and fro between two of them. */
  readonly upFactor: number;
}

const USUAL: Factors = { factor: 0.95, upFactor: 0.3 };
const WHOLE: Factors = { factor: 1, upFactor: 1 };
const maxStarvationDelay = 4;
const maxLoadingDelay = 4;

/** Index of the quality to load next. Where the line is too slow for all of them, it is the lowest one. */
export function automaticLevel(now: Situation): number {
  const { buffer, duration, testDelay } = now;
  const level = bestLevel(now, buffer, USUAL);
  if (level >= 0) return level;
  const wasTried = buffer === 0 && testDelay > 0;
  const longest = wasTried ? maxLoadingDelay : maxStarvationDelay;
  const extra = (duration > 0 ? Math.min(duration, longest) : longest) - (wasTried ? testDelay : 0);
  return Math.max(0, bestLevel(now, buffer + extra, wasTried ? WHOLE : USUAL));
}

/** Index of the quality to begin with, before any piece has come. */
export function firstLevel(now: Situation): number {
  return Math.max(0, bestLevel(now, Infinity, WHOLE));
}

/** Index of the highest quality that the line bears and whose piece comes within `longest` seconds; -1 for none. */
export function bestLevel(now: Situation, longest: number, { factor, upFactor }: Factors): number {
  const { levels, lastLevel, duration, isPart, estimate, testDelay } = now;
  const last = levels[lastLevel];
  const isUntestedLive = last?.details?.live === true && testDelay === 0;
  for (let index = now.maxAutoLevel; index >= now.minAutoLevel; index--) {
    const level = levels[index];
    if (!level || (last?.codecSet && level.codecSet !== last.codecSet)) continue;
    const { details, maxBitrate } = level;
    const usual = (isPart ? details?.partTarget : details?.averagetargetduration) || duration;
    const bandwidth = (index > lastLevel ? upFactor : factor) * estimate;
    const time = (maxBitrate * usual) / bandwidth;
    const isSoon = time === 0 || !Number.isFinite(time) || time < longest || isUntestedLive;
    if (bandwidth > maxBitrate && isSoon) return index;
  }
  return -1;
}

/** A piece on its way. */
export interface Loading {
  readonly level: number;
  readonly duration: number;
  /** Since it was asked for. */
  readonly milliseconds: number;
  readonly hasBegun: boolean;
  readonly loaded: number;
  /** Bytes; 0 while they aren't known. */
  readonly total: number;
}

/**
 * Index of the lower quality to load instead when a piece won't come before the buffer has run out; nothing while the
 * piece may go on loading.
 */
export function levelInstead(
  { level, duration, milliseconds, hasBegun, loaded, total }: Loading,
  {
    levels,
    minAutoLevel,
    buffer,
    estimate,
    rate,
  }: Pick<Situation, "levels" | "minAutoLevel" | "buffer" | "estimate"> & { readonly rate: number },
): number | undefined {
  if (milliseconds <= (500 * duration) / rate) return undefined;
  const bitsOf = (index: number) => duration * (levels[index]?.maxBitrate ?? 0);
  const size = total || Math.max(loaded, Math.round(bitsOf(level) / 8));
  /** Bytes a second. */
  const speed = hasBegun ? (loaded * 1000) / milliseconds : 0;
  const toFinish = speed > 0 ? (size - loaded) / speed : (8 * size) / estimate;
  if (toFinish <= buffer) return undefined;
  let time = Infinity;
  let instead = level - 1;
  for (; instead > minAutoLevel; instead--) {
    // 6.4 is four fifths of the 8 bits in a byte: the measured speed may not last
    time = speed > 0 ? bitsOf(instead) / (6.4 * speed) : bitsOf(instead) / estimate;
    if (time < buffer) break;
  }
  const candidate = Math.max(instead, minAutoLevel);
  return time < toFinish ? candidate : undefined;
}

/** An average in which the newest weighs most. */
class Average {
  readonly halfLife: number;
  readonly #alpha: number;
  #raw: number;
  #weight: number;

  constructor(halfLife: number, value = 0, weight = 0) {
    this.halfLife = halfLife;
    this.#alpha = halfLife === 0 ? 0 : 0.5 ** (1 / halfLife);
    this.#raw = value * (1 - this.#alpha ** weight);
    this.#weight = weight;
  }

  get weight(): number {
    return this.#weight;
  }

  get value(): number {
    const known = 1 - this.#alpha ** this.#weight;
    return this.#alpha === 0 || known === 0 ? this.#raw : this.#raw / known;
  }

  add(weight: number, value: number): void {
    const rest = this.#alpha ** weight;
    this.#raw = value * (1 - rest) + rest * this.#raw;
    this.#weight += weight;
  }

  over(halfLife: number): Average {
    return halfLife === this.halfLife ? this : new Average(halfLife, this.value, this.#weight);
  }
}

const ENOUGH = 0.001;
/** Milliseconds until an answer begins; the engine adds a second for safety. */
const FIRST_BYTE = 100;
/** Milliseconds: whatever comes sooner says nothing of the line. */
const SHORTEST = 50;

/** How fast pieces come from servers. It falls at once and rises slowly. */
export class BandwidthEstimator {
  readonly defaultEstimate: number;
  #slow: Average;
  #fast: Average;

  constructor(slow: number, fast: number, defaultEstimate: number) {
    this.#slow = new Average(slow);
    this.#fast = new Average(fast);
    this.defaultEstimate = defaultEstimate;
  }

  update(slow: number, fast: number): void {
    this.#slow = this.#slow.over(slow);
    this.#fast = this.#fast.over(fast);
  }

  sample(milliseconds: number, bytes: number): void {
    const seconds = Math.max(milliseconds, SHORTEST) / 1000;
    this.#slow.add(seconds, (8 * bytes) / seconds);
    this.#fast.add(seconds, (8 * bytes) / seconds);
  }

  canEstimate(): boolean {
    return this.#fast.weight >= ENOUGH;
  }

  getEstimate(): number {
    return this.canEstimate() ? Math.min(this.#slow.value, this.#fast.value) : this.defaultEstimate;
  }

  getEstimateTTFB(): number {
    return FIRST_BYTE;
  }
}
