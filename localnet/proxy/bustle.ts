/**
 * How busy the local network's servers seem, which nobody but a few people uses: a quiet night, a full evening, and some chance in between.
 * The same moment always looks the same, so that a day of statistics can be told at any time. Times are milliseconds since 1970.
 */
const DAY = 86_400_000;
const TURN = (2 * Math.PI) / DAY;
/** When fewest people are awake. */
const NIGHT = 4 * 3_600_000;
const [MEAN, SWING] = [0.6, 0.4];

/** From 0.2 at night to 1 in the afternoon. */
export function bustle(time: number): number {
  return MEAN - SWING * Math.cos((time - NIGHT) * TURN);
}

/** How much a server did between two moments, in seconds of the busiest hour. Counters made of it only ever grow. */
export function done(from: number, to: number): number {
  if (to <= from) return 0;
  const swung = Math.sin((to - NIGHT) * TURN) - Math.sin((from - NIGHT) * TURN);
  return (MEAN * (to - from) - (SWING * swung) / TURN) / 1000;
}

const phases = new Map<string, number>();

/** A number between -1 and 1. Each name has its own, which changes over hours, and a little within minutes. */
export function chance(name: string, time: number): number {
  let phase = phases.get(name);
  if (phase === undefined) {
    phase = 0;
    for (const letter of name) phase = (phase * 31 + letter.charCodeAt(0)) % 10_007;
    phases.set(name, phase);
  }
  const hours = (time / 7_200_000) * (1 + (phase % 7) / 9);
  return (
    (2 * Math.sin(hours + phase) + 1.4 * Math.sin(hours * 3.1 + 2 * phase) + 0.6 * Math.sin(hours * 29 + 3 * phase)) / 4
  );
}
