/** Newcomers get their first coins from a proxy. Not every proxy has some. */
import { CodedError } from "../base/coded-error";
import type { Proxy16 } from "./proxy";

/** The first to say that its wallet is ready and filled; fails when none does. */
export async function findProxyWithCoins(proxies: readonly Proxy16[]): Promise<Proxy16> {
  const asked = proxies.map(async (proxy) => {
    const { info } = await proxy.get.info();
    const wallet = info?.wallet?.addresses?.registration;
    if (!wallet?.ready || !wallet.unspents) throw new CodedError("noproxywithwallet");
    return proxy;
  });
  try {
    return await Promise.any(asked);
  } catch (cause) {
    throw new CodedError("noproxywithwallet", { cause });
  }
}
