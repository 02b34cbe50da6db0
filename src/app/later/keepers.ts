/** Video and chat servers, which keep things of a person's beside the chain. There is nothing on them yet. */

export const laterKeepers = { removePeertube: () => Promise.resolve([]), removeMatrix: () => Promise.resolve([]) };
