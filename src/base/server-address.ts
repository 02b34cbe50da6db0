/** Where video servers are reached. Proxies and video links name them without a scheme. */

export interface ServerAddress {
  /** The one to use. */
  readonly current: string;
  readonly host?: string;
}

/** Servers are secure unless the address says otherwise. Names without a dot are of this computer, where nobody has a certificate. */
export function urlextended(address: string): ServerAddress {
  const [, scheme, rest = ""] = /^(?:([a-z][a-z\d+.-]*):\/\/)?(.*)$/is.exec(address) ?? [];
  const [host = ""] = rest.split("/", 1);
  if (!host.includes(".")) return { current: `${scheme ?? "http"}://${rest}` };
  return { current: `${scheme ?? "https"}://${rest}`, host };
}
