/** Two short sounds for notices, made by the browser itself. Phones have their own. */
const SOUNDS = {
  /** Tones one after the other: hertz, when it begins and how long it lasts in seconds. */
  water_droplet: [
    [420, 0, 0.09],
    [880, 0.07, 0.16],
  ],
  glass: [
    [1320, 0, 0.35],
    [1980, 0.01, 0.25],
  ],
} as const;
const VOLUME = 0.5;

export class Sounds {
  readonly #context = new AudioContext();

  play(name: keyof typeof SOUNDS): void {
    // Browsers are silent until the person has done something on the page
    void this.#context.resume();
    for (const [pitch, start, length] of SOUNDS[name]) {
      const from = this.#context.currentTime + start;
      const tone = new OscillatorNode(this.#context, { frequency: pitch });
      const volume = new GainNode(this.#context, { gain: 0 });
      volume.gain.setValueAtTime(VOLUME / 2, from);
      volume.gain.exponentialRampToValueAtTime(0.001, from + length);
      tone.connect(volume).connect(this.#context.destination);
      tone.start(from);
      tone.stop(from + length);
    }
  }
}
