/** In the frame nothing is asked ahead of the application. */
export const luck = Math.random();

export const fetchOnce: typeof fetch = (...question) => fetch(...question);

export function forgetAnswers(): void {}
