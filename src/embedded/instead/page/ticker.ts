/**
 * Browsers draw no frame that is out of sight. This one is drawn all the same, so that it is as tall as it will be before somebody scrolls to it: else
 * the words that they read would jump.
 */
import { RifTicker } from "../../../page/ticker";

export { RifTicker };

/** Milliseconds. */
const PATIENCE = 100;

export const rifticker = new RifTicker((run) => {
  const draw = () => {
    cancelAnimationFrame(frame);
    clearTimeout(instead);
    run(performance.now());
  };
  const frame = requestAnimationFrame(draw);
  const instead = setTimeout(draw, PATIENCE);
  return frame;
});
