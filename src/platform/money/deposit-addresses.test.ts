import { expect, test } from "vitest";
import { isDepositAddress } from "./deposit-addresses";

test.each([
  ["BTC", "1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu"],
  ["BCH", "bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a"],
  ["XRP", "rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh"],
  ["XLM", "GA7QYNF7SOWQ3GLR2BGMZEHXAVIRZA4KVWLTJJFC7MGXUA74P7UJVSGZ"],
  ["NEO", "AK2nJJpJr6o664CWJKi1QRXjqeic2zRp8y"],
  ["NEO", "NLZ8LNgU1PcT4JjNhUWnA7vLKZ5yHLGuXe"],
  ["ETH", "0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed"],
])("%s is paid only at a whole address", (currency, address) => {
  expect(isDepositAddress(currency, address)).toBe(true);
  const last = address.at(-1) === "a" ? "b" : "a";
  const wrong = [`${address.slice(0, -1)}${last}`, address.slice(1), `<h1>${address}</h1>`, ""];
  expect(wrong.filter((text) => isDepositAddress(currency, text))).toEqual([]);
});
