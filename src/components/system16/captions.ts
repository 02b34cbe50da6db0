/** The console's own words. People who run servers read them in English, whatever they read elsewhere. */

export const CONSOLE = {} as const;

export const NODES = {} as const;

export const SERVICES = {} as const;

export const SERVER = {} as const;

export const WALLETS = {} as const;
