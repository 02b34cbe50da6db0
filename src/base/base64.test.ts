// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import * as base64 from "./base64";

const { Base64Helper } = base64;

test("texts go to Base64 and back", () => {
  expect(Base64Helper.encode("abc")).toBe("YWJj");
  expect(Base64Helper.encode("a\r\nb")).toBe(Base64Helper.encode("a\nb"));
  expect(Base64Helper.decode(" YW\nJj ")).toBe("abc");
  // Each half of the emoji has a sequence of its own
  expect(Base64Helper.encode("😀")).toBe("7aC97biA");
  for (const text of ["Grüße", "Привет", "漢字 😀", ""])
    expect(Base64Helper.decode(Base64Helper.encode(text))).toBe(text);
  expect(base64.b64_to_utf8(btoa("Gr%C3%BC%C3%9Fe"))).toBe("Grüße");
});

test("bytes go to texts and back", () => {
  // More than a call takes arguments
  const bytes = Uint8Array.from({ length: 200_000 }, (_, index) => index * 7);
  const text = base64.convertArrayBufferToString(bytes.buffer);
  const read = new Uint8Array(base64.convertStringToArrayBuffer(text));
  expect(read).toHaveLength(bytes.length);
  expect(read.every((byte, index) => byte === bytes[index])).toBe(true);
  expect(base64.bufferToHex([0, 15, 255])).toBe("000fff");
  expect(base64.bufferToHex(Uint8Array.of(0, 15, 255).buffer)).toBe("000fff");
});

test("files go to data URLs and back", async () => {
  const address = "data:image/png;base64,AAH/";
  const file = base64.dataURLtoFile(address, "dot.png");
  expect([file.name, file.type, file.size]).toEqual(["dot.png", "image/png", 3]);
  expect(await base64.toDataURL(file)).toBe(address);
  expect(await Base64Helper.fromFileToBase64(file)).toBe("\u0000\u0001\u00ff");
  await expect(Base64Helper.toFile("data:image/png;base64,?")).rejects.toMatchObject({ name: "InvalidCharacterError" });
});

test("files are the page's own, whatever a phone's shell puts in the place of their constructor", async () => {
  vi.stubGlobal("wFile", File);
  vi.stubGlobal("File", Object);
  vi.resetModules();
  const { dataURLtoFile: make } = await import("./base64");
  const made = make("data:image/gif;base64,YWJj", "a.gif");
  vi.unstubAllGlobals();
  expect(made).toBeInstanceOf(File);
});
