/** Hosts that only this computer or its neighbours reach: nothing that a stranger names may be asked there. */

/** Ranges of addresses, each by its first one and the number of bits that they share. */
const RANGES = [
  ["0.0.0.0", 8],
  ["10.0.0.0", 8],
  ["100.64.0.0", 10],
  ["127.0.0.0", 8],
  ["169.254.0.0", 16],
  ["172.16.0.0", 12],
  ["192.0.0.0", 24],
  ["192.168.0.0", 16],
  ["198.18.0.0", 15],
  ["224.0.0.0", 3],
] as const;
const ENDINGS = /(?:^|\.)(?:localhost|local|localdomain|internal|intranet|lan|home|corp|home\.arpa)$/;

/** Takes `hostname` of a parsed address: the parser has turned numbers such as `0x7f.1` into what they mean. */
export function isPrivateHost(hostname: string): boolean {
  const host = hostname.toLowerCase().replace(/\.$/, "");
  if (host.startsWith("[")) return isPrivateAddress6(host.slice(1, -1));
  if (/^[\d.]+$/.test(host)) return isPrivateAddress(numberOf(host));
  return !host.includes(".") || ENDINGS.test(host);
}

function isPrivateAddress(address: number): boolean {
  return RANGES.some(([first, bits]) => (address ^ numberOf(first)) >>> (32 - bits) === 0);
}

/** Only 2000::/3 is given out to the world. Some ways lead from there to an address of the older kind, which counts then. */
function isPrivateAddress6(host: string): boolean {
  const [first = "", second = "", third = ""] = host.split(":");
  const start = Number.parseInt(first || "0", 16);
  if (start === 0x2002)
    return isPrivateAddress(((Number.parseInt(second || "0", 16) << 16) | Number.parseInt(third || "0", 16)) >>> 0);
  return start >> 13 !== 1;
}

function numberOf(address: string): number {
  return address.split(".").reduce((sum, part) => ((sum << 8) | Number(part)) >>> 0, 0);
}
