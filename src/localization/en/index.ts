/** English, the source of all keys. A new text goes into a file of `interface/`, or of `start/` if the first screen shows it. */
import type { Family, Pieces } from "../pieces";

const pieces: Pieces = {
  start: import.meta.glob<Family>("./start/*.ts", { eager: true, import: "texts" }),
  interface: () => import("./interface"),
  pages: () => import("./pages"),
};
export default pieces;
