import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { afterEach, describe, expect, test, vi } from "vitest";
import vectors from "../../tests/vectors/bip39-english.json";
import { fromSeed } from "./bip32";
import * as bip39 from "./bip39";
import { activeNetwork } from "./networks";

const { russian = [] } = bip39.wordlists;
const valid = "abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about";

afterEach(() => bip39.setDefaultWordlist("english"));

test.each(vectors.filter((row) => row.valid))(
  "$phrase",
  async ({ entropy = "", phrase, passphrase, seed = "", prv }) => {
    expect(bip39.entropyToMnemonic(entropy)).toBe(phrase);
    expect(bip39.entropyToMnemonic(hexToBytes(entropy))).toBe(phrase);
    expect(bip39.mnemonicToEntropy(phrase)).toBe(entropy);
    expect(bytesToHex(bip39.mnemonicToSeedSync(phrase, passphrase))).toBe(seed);
    expect(bytesToHex(await bip39.mnemonicToSeed(phrase, passphrase))).toBe(seed);
    const published = { ...activeNetwork(), bip32: { public: 0x0488b21e, private: 0x0488ade4 } };
    expect(fromSeed(hexToBytes(seed), published).toBase58()).toBe(prv);
  },
);

describe("phrases", () => {
  test.each([
    ["13 words", `${valid} zoo`, "Invalid mnemonic"],
    ["3 words", "abandon abandon abandon", "Invalid entropy"],
    ["27 words", Array.from({ length: 27 }, () => "zoo").join(" "), "Invalid entropy"],
    ["the wrong checksum", valid.replace("about", "zoo"), "Invalid mnemonic checksum"],
    ["a capital", valid.replace("about", "About"), "Invalid mnemonic"],
    ["two blanks", valid.replace(" ", "  "), "Invalid mnemonic"],
    ["a blank at the end", `${valid} `, "Invalid mnemonic"],
    ["a line break", valid.replace(" ", "\n"), "Invalid mnemonic"],
    ["another language's words", bip39.entropyToMnemonic(new Uint8Array(16), russian), "Invalid mnemonic"],
    ["nothing", undefined, "Invalid mnemonic"],
  ])("with %s are refused", (_, phrase, message) => {
    expect(() => bip39.mnemonicToEntropy(phrase)).toThrow(new Error(message));
    expect(bip39.validateMnemonic(phrase)).toBe(false);
  });

  test("are made from the secure source", () => {
    const source = vi.spyOn(crypto, "getRandomValues");
    const phrase = bip39.generateMnemonic();
    expect(source).toHaveBeenCalledOnce();
    expect(phrase.split(" ")).toHaveLength(12);
    expect(bip39.validateMnemonic(phrase)).toBe(true);
    expect(bip39.generateMnemonic()).not.toBe(phrase);
    expect(bip39.generateMnemonic(0, (size) => new Uint8Array(size))).toBe(valid);
    const lengths = [160, 192, 224, 256].map((strength) => bip39.generateMnemonic(strength).split(" ").length);
    expect(lengths).toEqual([15, 18, 21, 24]);
    for (const strength of [96, 100, 288, -32])
      expect(() => bip39.generateMnemonic(strength)).toThrow(new TypeError("Invalid entropy"));
  });

  test("give a seed whatever they are", async () => {
    for (const phrase of [undefined, "", "no phrase", "ｆｕｌｌ　ｗｉｄｔｈ"])
      expect(await bip39.mnemonicToSeed(phrase)).toEqual(bip39.mnemonicToSeedSync(phrase));
    expect(bip39.mnemonicToSeedSync("\u00e9", "\u00e9")).toEqual(bip39.mnemonicToSeedSync("e\u0301", "e\u0301"));
  });
});

describe("Russian phrases", () => {
  const entropy = bytesToHex(new Uint8Array(16).fill(0x03));
  const phrase = bip39.entropyToMnemonic(entropy, russian);

  test("are read with й in one or two parts", () => {
    // The first word is айва
    const withBreve = "0340".repeat(8);
    const stored = bip39.entropyToMnemonic(withBreve, russian);
    const typed = stored.normalize("NFC");
    expect(typed).not.toBe(stored);
    expect(bip39.mnemonicToEntropy(stored, russian)).toBe(withBreve);
    expect(bip39.mnemonicToEntropy(typed, russian)).toBe(withBreve);
    expect(bip39.validateMnemonickWithLangDetection(stored)).toBe(true);
    // The language is found by the words as they were typed
    expect(bip39.validateMnemonickWithLangDetection(typed)).toBe(false);
  });

  test("are told from English ones", () => {
    expect(bip39.validateMnemonickWithLangDetection(phrase)).toBe(true);
    expect(bip39.validateMnemonickWithLangDetection(valid)).toBe(true);
    expect(bip39.validateMnemonickWithLangDetection(phrase.replace(/^./, "ё"))).toBe(false);
    expect(bip39.validateMnemonic(phrase)).toBe(false);
  });

  test("are made once their list is the default", () => {
    expect(() => bip39.setDefaultWordlist("ru")).toThrow('Could not find wordlist for language "ru"');
    expect(() => bip39.setDefaultWordlist("constructor")).toThrow("Could not find wordlist");
    expect(bip39.getDefaultWordlist()).toBe("english");
    bip39.setDefaultWordlist("russian");
    expect(bip39.getDefaultWordlist()).toBe("russian");
    expect(bip39.mnemonicToEntropy(phrase)).toBe(entropy);
    expect(bip39.validateMnemonic(valid)).toBe(false);
    bip39.setDefaultWordlist("EN");
    expect(bip39.getDefaultWordlist()).toBe("english");
  });
});
