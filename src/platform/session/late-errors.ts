/** The error table is long, and no first screen has failures to tell of: it comes with the first other screen, or with the first failure. */
import type { ErrorTable } from "./errors";

/** `bringErrorTable` puts it here. */
export const late: { ErrorTable?: typeof ErrorTable } = {};
