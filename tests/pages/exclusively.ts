/** Turns that windows take, within reach of `exclusively.test.ts`. */
import { exclusively } from "../../src/page/exclusively";

const page = { exclusively };
export type ExclusivelyPage = typeof page;
Object.assign(window, page);
