/** The texts of the long pages: help, boosts, buying and earning. The about pages are English. */
import type { Family } from "../pieces";

export default import.meta.glob<Family>("./pages/*.ts", { eager: true, import: "texts" });
