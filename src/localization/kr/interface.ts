/** The texts of everything that opens after the first screen. */
import type { Family } from "../pieces";

export default import.meta.glob<Family>("./interface/*.ts", { eager: true, import: "texts" });
