/** A name or an address and nothing else: "good.org@evil.org" reads like the one server and reaches the other. */
export function isHost(host: string): boolean {
  return /^(?:[^\s/?#@\\:[\]%]+|\[[\da-f:.]+\])$/i.test(host) && URL.canParse(`https://${host}`);
}
