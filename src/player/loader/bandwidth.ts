/** How much a line to the servers carries: the best four seconds of the last eighty. */

const SMOOTH = 4000;
const MEASURE = 80_000;
const FEWEST = 20;

export class BandwidthApproximator {
  readonly #arrived: { readonly bytes: number; readonly time: number }[] = [];
  #sum = 0;
  readonly #samples: { readonly value: number; readonly time: number }[] = [];

  addBytes(bytes: number, time: number): void {
    this.#arrived.push({ bytes, time });
    this.#sum += bytes;
    while (time - (this.#arrived[0]?.time ?? time) > SMOOTH) this.#sum -= this.#arrived.shift()?.bytes ?? 0;
    this.#samples.push({ value: this.#sum / Math.max(1, Math.min(SMOOTH, time)), time });
    this.#forget(time);
  }

  /** Bytes a millisecond. */
  getBandwidth(now: number): number {
    this.#forget(now);
    return this.#samples.reduce((best, { value }) => Math.max(best, value), 0);
  }

  getSmoothInterval(): number {
    return SMOOTH;
  }

  getMeasureInterval(): number {
    return MEASURE;
  }

  #forget(now: number): void {
    const young = this.#samples.findIndex(({ time }) => now - time <= MEASURE);
    const old = young < 0 ? this.#samples.length : young;
    this.#samples.splice(0, Math.min(old, Math.max(0, this.#samples.length - FEWEST)));
  }
}
