/** What people have said: the part of a node that files acts and answers everything that is not about coins. */
import type { VideoRecord } from "../../src/net/wire/records";
import type { Act, Clock, Filed, Records } from "../contract";
import { answers, type Answers } from "./answers";
import { Archive, type ChainView } from "./archive";
import { check } from "./rules";

export class NetworkRecords implements Records {
  hasLimits = true;
  readonly #clock: Clock;
  readonly #chain: ChainView;
  readonly #videos = new Map<string, VideoRecord>();
  #filed: (readonly [act: Act, height?: number])[] = [];
  #past: (() => void) | undefined;
  #archive: Archive;
  #answers: Answers;

  /** `past` files what people have said before; it is called once, as soon as somebody needs to know. */
  constructor(clock: Clock, chain: ChainView, past?: () => void) {
    this.#past = past;
    this.#clock = clock;
    this.#chain = chain;
    this.#archive = new Archive(clock, chain);
    this.#answers = answers(this.#archive);
  }

  recall(): void {
    const past = this.#past;
    this.#past = undefined;
    past?.();
  }

  check(act: Act): void {
    if (act.tag !== "") this.recall();
    check(this.#archive, act, this.hasLimits);
  }

  file(act: Act, height?: number): void {
    // Payments say nothing
    if (act.tag === "") return;
    this.recall();
    this.#filed.push([act, height]);
    this.#archive.file(act, height);
  }

  /** Does as if the act had never come, by filing all others again. */
  forget(txid: string): void {
    const others = this.#filed.filter(([act]) => act.txid !== txid);
    if (others.length === this.#filed.length) return;
    this.#filed = others;
    this.#archive = new Archive(this.#clock, this.#chain);
    this.#answers = answers(this.#archive);
    for (const [act, height] of this.#filed) this.#archive.file(act, height);
  }

  /** Keeps what a video server would tell of a link. Without `video` the link leads nowhere any more. */
  addVideo(link: string, video: VideoRecord | undefined): void {
    if (video) this.#videos.set(link, video);
    else this.#videos.delete(link);
  }

  answer(method: string, parameters: readonly unknown[]): { readonly data: unknown } | undefined {
    if (!Object.hasOwn(this.#answers, method)) return undefined;
    this.recall();
    const answer = this.#answers[method as keyof Answers] as (...parameters: readonly unknown[]) => unknown;
    return { data: answer(...parameters) };
  }

  since(height: number): readonly Filed[] {
    this.recall();
    const inBlocks = this.#filed.filter((entry): entry is Filed => (entry[1] ?? 0) > height);
    return inBlocks.toSorted(([, one], [, other]) => other - one);
  }

  video(link: string): VideoRecord | undefined {
    this.recall();
    return this.#videos.get(link);
  }
}
