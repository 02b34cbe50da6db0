/** Whether a newer release of the phone's application exists. */

export const laterUpdateCheck = (): Promise<{ version: string } | undefined> => Promise.resolve(undefined);
