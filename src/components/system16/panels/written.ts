/** Figures as the console writes them, in English like its words. */
import { formatBytes } from "../../../base/table-text";

const numbers = new Intl.NumberFormat("en", { maximumFractionDigits: 2 });
const shares = new Intl.NumberFormat("en", { style: "percent", maximumFractionDigits: 1 });

/** Small figures have decimals; of large ones these would say nothing. */
export const written = (figure: number): string => numbers.format(Math.abs(figure) < 100 ? figure : Math.round(figure));
/** 0.52 is "52%". */
export const writtenShare = (part: number): string => shares.format(part);
export const writtenTime = (milliseconds: number): string => `${numbers.format(Math.round(milliseconds))} ms`;
export const writtenSize = (bytes: number): string => formatBytes(Math.max(bytes, 0), 1);
