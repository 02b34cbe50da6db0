/** What differs from network to network: version bytes and prefixes of addresses and keys. Every part of the library uses them. */

export interface Network {
  /** Stands in front of signed text messages. */
  readonly messagePrefix: string;
  /** Human-readable part of Bech32 addresses. */
  readonly bech32: string;
  /** Version words of extended keys. */
  readonly bip32: { readonly public: number; readonly private: number };
  readonly pubKeyHash: number;
  readonly scriptHash: number;
  /** Version byte of private keys in Wallet Import Format. */
  readonly wif: number;
}

const MAIN: Network = {
  messagePrefix: "\u0018Bitcoin Signed Message:\n",
  bech32: "bc",
  bip32: { public: 0x043587cf, private: 0x04358394 },
  pubKeyHash: 0x37,
  scriptHash: 0x50,
  wif: 0x21,
};

const TEST: Network = { ...MAIN, pubKeyHash: 0x41, scriptHash: 0x4e, wif: 0x1e };

let active = MAIN;

/** The network of this page: the default wherever a network may be given. Networks are compared by identity. */
export function activeNetwork(): Network {
  return active;
}

/** Called once, before anything else here: addresses and keys that exist already keep their network. */
export function useNetwork(test: boolean): void {
  active = test ? TEST : MAIN;
}

export const networks = {
  get bitcoin(): Network {
    return active;
  },
};
