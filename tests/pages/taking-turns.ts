/** Turns that tabs take, within reach of `taking-turns.test.ts`. */
import { exclusively } from "../../src/page/taking-turns";

const page = { exclusively };
export type TakingTurnsPage = typeof page;
Object.assign(window, page);
