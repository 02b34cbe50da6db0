/** Adler-32 as the network's payment links carry it: the sum as a signed number, without its sign. */
export function checksum(text: string): string {
  let [low, high] = [1, 0];
  for (const byte of new TextEncoder().encode(text)) {
    low = (low + byte) % 65_521;
    high = (high + low) % 65_521;
  }
  return String(Math.abs((high << 16) | low));
}
