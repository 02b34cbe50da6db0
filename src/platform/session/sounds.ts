/** Short sounds for notices and gifts, made by the browser itself. Phones have their own. */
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
  donate: [
    [660, 0, 0.14],
    [880, 0.1, 0.14],
    [1320, 0.2, 0.4],
  ],
} as const;
const VOLUME = 0.5;

export class Sounds {
  /** Made with the first sound: to open the device's speakers may take seconds, in which the page stands still. */
  #context: AudioContext | undefined;

  play(name: keyof typeof SOUNDS): void {
    const context = (this.#context ??= new AudioContext());
    // Browsers are silent until the person has done something on the page
    void context.resume();
    for (const [pitch, start, length] of SOUNDS[name]) {
      const from = context.currentTime + start;
      const tone = new OscillatorNode(context, { frequency: pitch });
      const volume = new GainNode(context, { gain: 0 });
      volume.gain.setValueAtTime(VOLUME / 2, from);
      volume.gain.exponentialRampToValueAtTime(0.001, from + length);
      tone.connect(volume).connect(context.destination);
      tone.start(from);
      tone.stop(from + length);
    }
  }
}
