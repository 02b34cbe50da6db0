/** Korean. It is polite without stiffness: sentences end in -습니다 and -세요, and buttons are nouns. */
import type { Family, Pieces } from "../pieces";

const pieces: Pieces = {
  start: import.meta.glob<Family>("./start/*.ts", { eager: true, import: "texts" }),
  interface: () => import("./interface"),
  pages: () => import("./pages"),
};
export default pieces;
