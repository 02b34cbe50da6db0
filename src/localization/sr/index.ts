/** Serbian, in Cyrillic. It says "ви" to people; buttons are imperatives. */
import type { Family, Pieces } from "../pieces";

const pieces: Pieces = {
  start: import.meta.glob<Family>("./start/*.ts", { eager: true, import: "texts" }),
  interface: () => import("./interface"),
  pages: () => import("./pages"),
};
export default pieces;
