/** Newcomers get their first coins from a proxy. Not every proxy has some. */
import { CodedError } from "../base/coded-error";
import type { Proxy16 } from "./proxy";
import type { ProxyListHost } from "./proxy-list";

/** The first to say that its wallet is ready and filled; fails when none does. */
export async function findProxyWithCoins(proxies: readonly Proxy16[]): Promise<Proxy16> {
  // The gateway to nodes has none to give
  const asked = proxies
    .filter(({ localnodes }) => !localnodes)
    .map(async (proxy) => {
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

/** Stays with the proxy of the last time, as long as any has coins. */
export async function findUsualProxyWithCoins(
  proxies: readonly Proxy16[],
  { storage, busy }: Pick<ProxyListHost, "storage" | "busy">,
  isQuiet: boolean,
): Promise<Proxy16> {
  if (!isQuiet) busy(true);
  try {
    const found = await findProxyWithCoins(proxies);
    const proxy = proxies.find(({ id }) => id === storage.getItem("regproxy")) ?? found;
    storage.setItem("regproxy", proxy.id);
    return proxy;
  } finally {
    if (!isQuiet) busy(false);
  }
}
