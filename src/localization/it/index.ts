/** Italian. It says "tu" to people. */
import type { Family, Pieces } from "../pieces";

const pieces: Pieces = {
  start: import.meta.glob<Family>("./start/*.ts", { eager: true, import: "texts" }),
  interface: () => import("./interface"),
  pages: () => import("./pages"),
};
export default pieces;
