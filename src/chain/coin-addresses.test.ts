import { expect, test } from "vitest";
import { isCoinAddress, type Currency } from "./coin-addresses";

/** Published examples of each kind. */
const GOOD: readonly (readonly [Currency, string])[] = [
  ["btc", "1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa"],
  ["btc", "3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy"],
  ["btc", "bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4"],
  ["btc", "bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqzk5jj0"],
  ["eth", "0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed"],
  ["usdt|erc20", "0xfb6916095ca1df60bb79ce92ce3ea74c37c5d359"],
  ["usdt|trc20", "TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t"],
];

test.each(GOOD)("%s: %s is one as long as nothing is mistyped, added or left out", (currency, address) => {
  expect(isCoinAddress(currency, address)).toBe(true);
  const place = address.search(/[a-f]\w*$/);
  const other = address.charAt(place) === "a" ? "e" : "a";
  const mistyped = address.slice(0, place) + other + address.slice(place + 1);
  const isWithoutChecksum = address === address.toLowerCase() && address.startsWith("0x");
  const wrong = [...(isWithoutChecksum ? [] : [mistyped]), `${address}a`, ` ${address}`, address.slice(0, -1), ""];
  expect(wrong.filter((text) => isCoinAddress(currency, text))).toEqual([]);
});

test("an address of one coin is none of another", () => {
  expect(isCoinAddress("usdt|trc20", "1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa")).toBe(false);
  expect(isCoinAddress("ltc", "bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4")).toBe(false);
  // Of a later version, with the first one's checksum
  expect(isCoinAddress("btc", "bc1pw508d6qejxtdg4y5r3zarvary0c5xw7kw508d6qejxtdg4y5r3zarvary0c5xw7k7grplx")).toBe(
    false,
  );
});
