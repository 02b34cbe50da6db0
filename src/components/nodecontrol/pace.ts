/** How long a node still needs until it knows the whole chain, by how quickly it has learnt while somebody looked. */
interface Heights {
  readonly height: number;
  readonly goal: number;
}

const HOUR = 3_600_000;
/** So many milliseconds a node has to be watched: sooner the answer would be a wild guess. */
const LEAST = 10_000;

export class Pace {
  #first: { readonly height: number; readonly time: number } | undefined;
  /** Missing while it can't be told, and when there is nothing left to learn. */
  hoursLeft: number | undefined;

  see({ height, goal }: Heights, now: number): void {
    // A node that is switched off, or not installed yet, learns nothing
    if (!this.#first || height < this.#first.height || this.#first.height === 0) this.#first = { height, time: now };
    const [learnt, spent] = [height - this.#first.height, now - this.#first.time];
    const isKnown = learnt > 0 && spent >= LEAST && height < goal;
    this.hoursLeft = isKnown ? ((goal - height) * spent) / learnt / HOUR : undefined;
  }
}
