/** Plays one burst of particles over an element. */
import { randInt, randNum } from "../../base/random";
import { Particle, placeAt, type Corner, type EffectName, type Look } from "./particles";

export interface Burst {
  readonly color: Look["color"];
  readonly opacity: number;
  /** Pixels by which particles begin and end beside their corners. */
  readonly scatter: number;
  /** In units of 1/600 second. */
  readonly duration: number;
  readonly size?: number;
  readonly from?: Corner;
  readonly to?: Corner;
}

const SIZE = 10;
const LEAST = 10;
const MOST = 20;
const UNITS_A_SECOND = 600;
/** After a pause of the page the effect goes on where it was. */
const LONGEST_STEP = 0.1 * UNITS_A_SECOND;

/** Settles when it is over. The canvas is gone then. */
export function play(el: HTMLElement, name: EffectName, burst: Burst): Promise<void> {
  const { from = { x: "left", y: "bottom" }, to = { x: "right", y: "top" } } = burst;
  const { scatter, duration, size = SIZE, color } = burst;
  const canvas = document.createElement("canvas");
  const box = { width: el.clientWidth, height: el.clientHeight };
  // Sharp on fine screens, too
  const scale = Math.min(devicePixelRatio, 2);
  Object.assign(canvas, { width: box.width * scale, height: box.height * scale });
  canvas.style.cssText = "display: block; width: 100%; height: 100%";
  const context = canvas.getContext("2d");
  if (!context) return Promise.resolve();
  context.scale(scale, scale);
  el.append(canvas);

  const births = Array.from({ length: randInt(LEAST, MOST + 1) }, () => randInt(0, duration / 4 + 1));
  let flying: Particle[] = [];
  let clock = 0;
  const born = () => {
    const opacity = burst.opacity * randNum(0.5, 1.5);
    const life = randInt(duration / 4, duration + 1);
    const place = (corner: Corner) => placeAt(corner, box, scatter, size);
    return new Particle(name, place(from), place(to), { size, color, opacity }, life);
  };

  return new Promise((resolve) => {
    let last = performance.now();
    const frame = (now: number) => {
      const step = Math.min(((now - last) / 1000) * UNITS_A_SECOND, LONGEST_STEP);
      last = now;
      const before = clock;
      clock += Math.max(step, 0);
      if (clock >= duration || !canvas.isConnected) {
        canvas.remove();
        return resolve();
      }
      flying = flying.filter((particle) => particle.update(step));
      for (const birth of births) if (birth >= before && birth < clock) flying.push(born());
      context.clearRect(0, 0, box.width, box.height);
      for (const particle of flying) particle.draw(context);
      requestAnimationFrame(frame);
    };
    requestAnimationFrame(frame);
  });
}
