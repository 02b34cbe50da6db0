/** The ways to give the makers something, in their order. Those without an address on this network aren't there. */
import type { Configuration } from "../../page/configuration";

export interface Way {
  readonly id: string;
  readonly name: string;
  /** What happens when somebody chooses it. */
  readonly leads: "desk" | "fixed" | "wallet" | "letter";
}

/** Coins that the exchange desk takes. */
const DESK: Readonly<Record<string, string>> = {
  BTC: "Bitcoin (BTC)",
  ETH: "Ethereum (ETH)",
  USDT: "Tether (USDT) ERC-20",
  BNB: "Binance Coin (BNB) ERC-20",
  DOGE: "Dogecoin (DOGE)",
  XRP: "XPR (XRP)",
  UNI: "Uniswap (UNI) ERC-20",
  BCH: "Bitcoin Cash (BCH)",
  LTC: "Litecoin (LTC)",
  XLM: "Stellar (XLM)",
  TRX: "TRON (TRX)",
  DAI: "DAI (DAI) ERC-20",
  NEO: "NEO (NEO)",
  BSV: "Bitcoin SV (BSV)",
  DASH: "Dash (DASH)",
  ZEC: "Zcash (ZEC)",
  BAT: "Basic Attention Token (BAT) ERC-20",
  XEM: "New Economy Movement (XEM)",
};

export function waysOf(
  { exchange, makers }: Pick<Configuration, "exchange" | "makers">,
  other: string,
): readonly Way[] {
  const desk = Object.entries(DESK).map(([id, name]): Way => ({ id, name, leads: "desk" }));
  return [
    ...(exchange ? desk : []),
    ...(makers?.monero ? [{ id: "XMR", name: "Monero (XMR)", leads: "fixed" } as const] : []),
    ...(makers?.zelt ? [{ id: "ZELT", name: "Zeltcoin (ZELT)", leads: "wallet" } as const] : []),
    ...(exchange ? [{ id: "other", name: other, leads: "letter" } as const] : []),
  ];
}
