/** Some browsers answer noise to whoever reads a canvas, so that no site can tell their people apart. There pictures stay as they are. */

/** With this code drawing fails there. */
export const NOISE = "noise";
/** How much of a colour browsers change that hide only a little of what tells their people apart. */
const MOST_CHANGE = 16;

/** For workers. */
export function canDraw(): boolean {
  const context = new OffscreenCanvas(4, 4).getContext("2d", { willReadFrequently: true });
  context?.fillRect(0, 0, 4, 4);
  const colours = context?.getImageData(0, 0, 4, 4).data.filter((_, place) => place % 4 < 3);
  return colours?.every((colour) => colour <= MOST_CHANGE) === true;
}
