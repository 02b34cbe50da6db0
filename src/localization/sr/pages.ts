/** The texts of the long pages: about, help, boosts, buying and earning. */
import type { Family } from "../pieces";

export default import.meta.glob<Family>("./pages/*.ts", { eager: true, import: "texts" });
