/** The frame asks by itself, with the first of its files. */
export const luck = Math.random();

export const fetchOnce: typeof fetch = (...question) => fetch(...question);

export function forgetAnswers(): void {}
