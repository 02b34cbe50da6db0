export const root: string;
export function findTestBrowser(): string | undefined;
