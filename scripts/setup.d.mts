export const root: string;
export function findTestBrowser(): string | undefined;
export function findChromium(): string | undefined;
